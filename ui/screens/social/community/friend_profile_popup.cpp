/*
 * Shows another player's profile with a sorted list of that player's cars, and offers to add or
 * remove the player as a friend. Opening by id first fetches the preview and then joins the path
 * that opens with one; the popup stores the preview and paints everything from it. The header
 * takes its figures straight from the preview, while each car becomes a copy of a prototype row
 * whose rank includes the owner's bonus for that model. Both friendship buttons close the popup
 * before they hand the profile id to FriendList.
 */
#include "ui/screens/social/community/friend_profile_popup.h"

#include <algorithm>
#include <cmath>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "server/cars/rating_manager.h"
#include "server/rules/generated_name.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/social/community/community_screen.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"

namespace zr {

void FriendProfileInfo::Describe(FieldTable& table) {
  CollectorLevelLabels::Describe(table);
  table.Field("avatar", &FriendProfileInfo::avatar);
  table.Field("playerNameLabel", &FriendProfileInfo::playerNameLabel);
  table.Field("trophyLabel", &FriendProfileInfo::trophyLabel);
  table.Field("trophyLabelTemplate", &FriendProfileInfo::trophyLabelTemplate);
  table.Field("maxTrophiesLabel", &FriendProfileInfo::maxTrophiesLabel);
  table.Field("maxMVPLabel", &FriendProfileInfo::maxMVPLabel);
  table.Field("leaguesWinsLabel", &FriendProfileInfo::leaguesWinsLabel);
  table.Field("carsUnlockedLabel", &FriendProfileInfo::carsUnlockedLabel);
}
template struct Registered<FriendProfileInfo>;

void FriendProfileInfo::Repaint(const schema::TProfilePreview& profile) {
  SetCollectorLevel(profile);
  IconManager::GetHelmetIconAsync(profile.icon, avatar);
  playerNameLabel->text = EscapeRichText(NameText(profile.generatedName));
  trophyLabel->text = Format(trophyLabelTemplate, *profile.trophies);
  maxTrophiesLabel->text = std::to_string(*profile.maxTrophies);
  maxMVPLabel->text = std::to_string(*profile.leagueMvp);
  leaguesWinsLabel->text = std::to_string(*profile.leagueWins);
  // There is no separate counter for this: the number of entries in the car list is the number of
  // unlocked cars.
  carsUnlockedLabel->text = std::to_string(profile.modelInfoList.size());
}

void FriendProfileInfo::SetCollectorLevel(const schema::TProfilePreview& profile) {
  // Values below the minimum are raised before display, so a level of 0 shows as 1 and negative
  // points show as 0.
  ShowCollectorLevel(std::max(*profile.collectorLevel, 1), std::max(*profile.collectorPoints, 0));
}

void FriendProfileCarListItem::Describe(FieldTable& table) {
  table.Field("carClassWidget", &FriendProfileCarListItem::_carClassWidget);
  table.Field("carView", &FriendProfileCarListItem::_carView);
  table.Field("carRank", &FriendProfileCarListItem::_carRank);
  table.Field("carStars", &FriendProfileCarListItem::_carStars);
}
template struct Registered<FriendProfileCarListItem>;

void FriendProfileCarListItem::Repaint(const schema::TPlayerModelInfo& car, int bonusRankGain) {
  const CarInfo::DataPtr data = CarInfo::GetDataByModel(car.model);
  // A model without car data returns before the row is filled or activated. The sort in
  // SetupCarList puts such cars last.
  if (!data) return;
  _carView->Set(data);
  // This sum must stay the same as the one in SetupCarList's sort key, or the rows would seem out
  // of order by the ranks they show.
  _carRank->Set({.rank = bonusRankGain + RatingManager::GetRating(car.model, car.level, car.stars)});
  _carClassWidget->Set(data->carClass);
  _carStars->Repaint(*car.stars);
  Object().SetActive(true);
}

void FriendProfilePopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("closeArea", &FriendProfilePopup::closeArea);
  table.Field("closeButton", &FriendProfilePopup::closeButton);
  table.Field("removeButton", &FriendProfilePopup::removeButton);
  table.Field("removeButtonDesc", &FriendProfilePopup::removeButtonDesc);
  table.Field("addButton", &FriendProfilePopup::addButton);
  table.Field("addButtonDesc", &FriendProfilePopup::addButtonDesc);
  table.Field("descLabel", &FriendProfilePopup::descLabel);
  table.Field("profileInfo", &FriendProfilePopup::profileInfo);
  table.Field("carListContent", &FriendProfilePopup::carListContent);
  table.Field("carProto", &FriendProfilePopup::carProto);
}
template struct Registered<FriendProfilePopup>;

void FriendProfilePopup::Open(const schema::Bytes& profileId) {
  // A null preview may be passed on as it is, because the other overload then opens nothing.
  FriendList::GetProfile(profileId, [](const FriendList::Preview& preview) { Open(preview); });
}

void FriendProfilePopup::Open(std::shared_ptr<schema::TProfilePreview> preview) {
  // The screen is opened only when there is a preview, and the profile is stored before Repaint,
  // which dereferences it without a check.
  const Ref<FriendProfilePopup> popup = preview ? SimpleScreen::Open() : nullptr;
  if (!popup) return;
  popup->profile = std::move(preview);
  popup->Repaint();
}

void FriendProfilePopup::OnCreated() {
  UIHelper::SetAction({closeArea, closeButton}, this, [] { Close(); });
  UIHelper::SetAction(removeButton, this, [this] { RemoveFriend(); });
  UIHelper::SetAction(addButton, this, [this] { AddFriend(); });
}

void FriendProfilePopup::Repaint() {
  profileInfo->Repaint(*profile);
  SetupCarList();
  const bool isFriend = FriendList::Find(FriendList::GetFriendsList(), profile->profileId) != nullptr;
  removeButton->Object().SetActive(isFriend);
  addButton->Object().SetActive(!isFriend);
  descLabel->text = Localize(isFriend ? removeButtonDesc : addButtonDesc);
}

int FriendProfilePopup::GetOverallBonusCarRankGain(schema::CarModel model) const {
  // The first entry for the model decides, and its gain is rounded up: 2.1 counts as 3. A model
  // with no entry gains 0.
  for (const auto& [each, gain] : *profile->carsRankGain)
    if (each == model) return ToInt(std::ceil(gain));
  return 0;
}

void FriendProfilePopup::SetupCarList() {
  ClearCarList();
  // This is a copy of the list, so sorting it leaves the order inside the stored profile alone.
  auto models = *profile->modelInfoList;
  // Sorts in descending order by tier first and by rank with bonus second, so a car of tier 3 and
  // rank 10 comes before one of tier 2 and rank 50. A model without data gets tier -1 and goes to
  // the end. Cars equal in both keep the order in which they came.
  std::ranges::stable_sort(models, std::greater(), [this](const auto& car) {
    const CarInfo::DataPtr data = CarInfo::GetDataByModel(car->model);
    return std::pair(data ? int(data->tier) : -1,
                     RatingManager::GetRating(car->model, car->level, car->stars) +
                         GetOverallBonusCarRankGain(car->model));
  });
  for (const auto& car : models) {
    // Each row is remembered here so that the next ClearCarList can destroy it; otherwise a second
    // Repaint would add the cars again below the old ones.
    cars.push_back(Copy(carProto, carListContent));
    cars.back()->Repaint(*car, GetOverallBonusCarRankGain(car->model));
  }
}

void FriendProfilePopup::ClearCarList() { DestroyAndClear(cars); }

void FriendProfilePopup::RemoveFriend() {
  Close();
  // The redraw is passed along as a callback because the community screen may lie under this popup
  // and still list the friend.
  FriendList::OpenRemoveFriendPopup(profile->profileId, &CommunityScreen::RedrawIfInStack);
}

// It closes first, so that a notice about a full list lies on top of what is left.
void FriendProfilePopup::AddFriend() {
  Close();
  FriendList::SendInvite(profile->profileId);
}

}  // namespace zr
