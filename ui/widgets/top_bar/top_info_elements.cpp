/*
 * Drives the separate pieces of the top bar, which work without the bar's controller. The two car
 * pieces read the menu selection when they are enabled, prefer an event to the campaign and the
 * campaign to a daily race, and hide the parts that have no value. The two challenge pieces paint
 * on enabling and again whenever their manager reports a change, until they are disabled. The
 * button pieces connect their click once, on creation.
 */
#include "ui/widgets/top_bar/top_info_elements.h"

#include <algorithm>

#include "meta/campaign/active_campaign_chapter.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/active_game_event.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "schema/enumerations/cars.h"
#include "schema/types/campaign.h"
#include "server/profile/profile.h"
#include "services/support/support_manager.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/framework/widgets/widget_collection.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<TopInfoRequiredCar>;
template struct Registered<TopInfoRecommendedCar>;
template struct Registered<TopInfoTripleBonus>;
template struct Registered<TopInfoTotalWeeklyScore>;
template struct Registered<TopInfoHelpShiftButton>;
template struct Registered<WidgetsTopInfoBack>;

void TopInfoRequiredCar::RepaintForEvent(const ActiveGameEvent& event) { Show(event.CarLimitations()); }

void TopInfoRequiredCar::RepaintForCampaign(const ActiveCampaignChapter& chapter) {
  Show(chapter.AllCarLimitations());
}

// Of a daily race only the class is used, wrapped as a limitation so that Show can treat it like
// the others. With nothing selected, the empty list hides the label and both containers.
void TopInfoRequiredCar::OnEnabled() {
  const MenuSelection selected = MenuSelection::Current().OfHighestPage();
  if (selected.gameEvent)
    RepaintForEvent(*selected.gameEvent);
  else if (selected.campaignChapter)
    RepaintForCampaign(*selected.campaignChapter);
  else if (selected.dailyChallengeRace)
    Show({InternalCarLimitation::ForClass(selected.dailyChallengeRace->Class())});
  else
    Show({});
}

// Shows at most one class and one tier, the first of each in the list; limitations of other kinds
// are passed over. A list with just a tier rule for tier 3 gives the label and the tier, and the
// class container is hidden.
void TopInfoRequiredCar::Show(const std::vector<InternalCarLimitation>& limitations) {
  using Kind = schema::TCarLimitation;
  const auto byClass = std::ranges::find(limitations, Kind::CarClass, &InternalCarLimitation::carLimitation);
  // Both kinds of tier rule end in the same label, which shows the tier but not whether a higher
  // one is allowed too.
  const auto byTier = std::ranges::find_if(limitations, [](const InternalCarLimitation& rule) {
    return rule.carLimitation == Kind::CarTierEquality || rule.carLimitation == Kind::CarTierMoreOrEquals;
  });
  const bool hasClass = byClass != limitations.end(), hasTier = byTier != limitations.end();
  SetActiveSafe(_requiredClassContainer, hasClass);
  SetActiveSafe(_requiredTierContainer, hasTier);
  SetActiveSafe(_label, hasClass || hasTier);
  // The iterators may be read only under these checks, since a search without a match returns
  // end().
  if (hasClass) _classIcon->Set(byClass->allowedCarClass);
  if (hasTier) _tierLabel->Set(byTier->allowedCarTier);
}

void TopInfoRequiredCar::Describe(FieldTable& table) {
  table.Field("label", &TopInfoRequiredCar::_label);
  table.Field("requiredClassContainer", &TopInfoRequiredCar::_requiredClassContainer);
  table.Field("requiredTierContainer", &TopInfoRequiredCar::_requiredTierContainer);
  table.Field("classIcon", &TopInfoRequiredCar::_classIcon);
  table.Field("tierLabel", &TopInfoRequiredCar::_tierLabel);
}

void TopInfoRecommendedCar::OnEnabled() {
  const MenuSelection selected = MenuSelection::Current().OfHighestPage();
  if (selected.gameEvent) {
    // An event recommends no rank, and 0 hides that part.
    Show(selected.gameEvent->ClassRecommendation(), 0);
  } else if (selected.campaignRace) {
    const schema::TCampaignRacePrefab& race = selected.campaignRace->Prefab();
    // May find no track. The class is then left out, but the rank from the race is still shown.
    const SceneTracks::Data* track = SceneTracksStorage::Shipped().GetTrackData(*race.scene, *race.track);
    // Where the chapter requires a class, there is none to recommend.
    const bool isFree =
        !selected.campaignChapter || !selected.campaignChapter->CarLimitation().IsHaveLimitations();
    // In a chapter with a limitation, a race with recommended rank 400 calls Show(None, 400), so
    // the rank appears without a class.
    Show(track && isFree ? track->recommendedCarClass : schema::CarClass::None, race.recommendedRank);
  } else {
    // The class of a daily race is a requirement, shown by TopInfoRequiredCar, so only the rank is
    // recommended here.
    Show(schema::CarClass::None,
         selected.dailyChallengeRace ? selected.dailyChallengeRace->RecommendedRank() : 0);
  }
}

// None and a rank of 0 or less mean that there is nothing to recommend. If both are missing, the
// label goes as well.
void TopInfoRecommendedCar::Show(schema::CarClass carClass, int rank) {
  const bool hasClass = carClass != schema::CarClass::None, hasRank = rank > 0;
  SetActiveSafe(_recommendedClassContainer, hasClass);
  SetActiveSafe(_recommendedRankContainer, hasRank);
  SetActiveSafe(_label, hasClass || hasRank);
  if (hasClass) _carClass->Set(carClass);
  if (hasRank) _carRank->Set(CarRankView::Numbers{.rank = rank});
}

void TopInfoRecommendedCar::Describe(FieldTable& table) {
  table.Field("label", &TopInfoRecommendedCar::_label);
  table.Field("recommendedClassContainer", &TopInfoRecommendedCar::_recommendedClassContainer);
  table.Field("recommendedRankContainer", &TopInfoRecommendedCar::_recommendedRankContainer);
  table.Field("carClass", &TopInfoRecommendedCar::_carClass);
  table.Field("carRank", &TopInfoRecommendedCar::_carRank);
}

void TopInfoTripleBonus::OnEnabled() {
  DailyChallengeManager::onProgressUpdated.Add(this, &TopInfoTripleBonus::Repaint);
  // Progress made while this was disabled was not heard, so the text is brought up to date at
  // once.
  Repaint();
}

void TopInfoTripleBonus::OnDisabled() {
  DailyChallengeManager::onProgressUpdated.Remove(this, &TopInfoTripleBonus::Repaint);
}

void TopInfoTripleBonus::Repaint() {
  const Ref<DailyChallengeManager> daily = DailyChallengeManager::Instance();
  // Passes two numbers in the order the text expects: with 2 of 3 triple rewards left, 2 and then
  // 3. The manager must exist while this is enabled.
  _format->SetText(daily->TripleRewardsLeft(), daily->TripleRewardsMaxCount());
}

void TopInfoTripleBonus::Describe(FieldTable& table) { table.Field("format", &TopInfoTripleBonus::_format); }

void TopInfoTotalWeeklyScore::OnEnabled() {
  WeeklyChallengeManager::onUpdateState.Add(this, &TopInfoTotalWeeklyScore::Repaint);
  // Catches up with points gained while this was not subscribed.
  Repaint();
}

void TopInfoTotalWeeklyScore::OnDisabled() {
  WeeklyChallengeManager::onUpdateState.Remove(this, &TopInfoTotalWeeklyScore::Repaint);
}

void TopInfoTotalWeeklyScore::Repaint() {
  _format->SetText(WeeklyChallengeManager::Instance()->TotalPoints());
}

void TopInfoTotalWeeklyScore::Describe(FieldTable& table) {
  table.Field("format", &TopInfoTotalWeeklyScore::_format);
}

// Added on creation and not in OnEnabled, which can run many times and would add the click again
// each time.
void TopInfoHelpShiftButton::OnCreated() { _button->onClick.Add(this, &SupportManager::ShowFAQs); }

void TopInfoHelpShiftButton::OnEnabled() {
  // Only ever switches the object off. Something else has to activate it again before the two
  // conditions are tested anew.
  if (!SupportManager::IsAvailable() || Profile::IsChild()) Object().SetActive(false);
}

void TopInfoHelpShiftButton::Describe(FieldTable& table) {
  table.Field("button", &TopInfoHelpShiftButton::_button);
}

void WidgetsTopInfoBack::OnCreated() {
  _button->onClick.Add(this, [this] {
    // The parent is looked up at the tap, so the button follows its object to another bar. Under
    // the top bar this reaches WidgetsTopInfoController::Back; without a parent that handles back,
    // the tap does nothing.
    if (const Ref<IBackAction> bar = Object().GetInParents<IBackAction>()) bar->Back();
  });
}

void WidgetsTopInfoBack::Describe(FieldTable& table) { table.Field("button", &WidgetsTopInfoBack::_button); }

}  // namespace zr
