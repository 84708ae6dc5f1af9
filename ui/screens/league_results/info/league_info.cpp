/*
 * Fills the list of leagues with their ratings and boxes, and keeps two small badges up to date.
 * SetupLeaguesList copies one block for each league; the block works out its texts and copies one
 * box view for each entry of the league's reward groups. The views own their copies through lists
 * that have to be cleared before they are filled anew. The badges work apart from that:
 * LeaguesLogo repaints when the league status changes, TrophyRoadNotification when the profile
 * does.
 */
#include "ui/screens/league_results/info/league_info.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/reward_strings.h"
#include "meta/leagues/trophy_road.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "schema/find_record.h"
#include "schema/types/leagues.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/leagues/info/league_info_screen.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_views/ui_lootbox.h"

namespace zr {

template struct Registered<LootboxRewardInfo>;
template struct Registered<LeagueInfoBlock>;
template struct Registered<LeaguesRewardInfoScreen>;
template struct Registered<LeaguesLogo>;
template struct Registered<TrophyRoadNotification>;

namespace {

// Empties the list first and then destroys what was in it, so the list never holds a copy that is
// being destroyed. Copies that are already gone are passed over, and the whole scene object goes,
// not just the component.
template <class T>
void DestroyCopies(std::vector<Ref<T>>& copies) {
  for (const Ref<T>& copy : std::exchange(copies, {}))
    if (copy) Destroy(Ref<SceneObject>(copy->Object()));
}

}  // namespace

// --- a box ---

void LootboxRewardInfo::Repaint(const std::string& id) {
  // Kept for OnPressed, which opens the details of the box painted last.
  lootboxId = id;
  const auto box = FindRecord(RemotePrefabsManager::Prefabs().lootboxTemplates, &schema::TLootbox::boxId, id);
  // An unknown id hides the view instead of leaving the former box in sight; a later Repaint with
  // a known id shows it again.
  Object().SetActive(box != nullptr);
  if (!box) return;
  lootboxIcon->RepaintReward(id, true, 0);
  carParts->text = std::to_string(*box->totalModelParts);
}

void LootboxRewardInfo::OnPressed() const { Upward<LootboxScreens>::Get().OpenInfo(lootboxId, false, false); }
void LootboxRewardInfo::OnStarted() { button->onClick.Add(this, &LootboxRewardInfo::OnPressed); }

void LootboxRewardInfo::Describe(FieldTable& table) {
  table.Field("lootboxIcon", &LootboxRewardInfo::lootboxIcon);
  table.Field("carParts", &LootboxRewardInfo::carParts);
  table.Field("button", &LootboxRewardInfo::button);
}

// --- a league ---

void LeagueInfoBlock::OnCreated() {
  // Repaint overwrites the position of the icon, so the original must be noted once beforehand.
  // Shifts added to the current position would pile up with each Repaint.
  _defaultLogoPos = leagueIcon->Area().anchoredPosition.x;
  SetActiveSafe(boxProto, false);
}

void LeagueInfoBlock::Repaint(const schema::League& league) {
  title->text = Localize(league.leagueName);
  const size_t position = size_t(LeagueManager::GetLeagueIndexById(league.id));
  // The pages run in the opposite order to the leagues: with 10 leagues, position 2 opens page 7
  // and the last position opens page 0.
  UIHelper::SetAction(button, this, [page = LeagueManager::LeaguesCount() - 1 - int(position)] {
    LeaguesRewardInfoScreen::Close();  // or the way back would end on this popup, with nothing behind it
    LeagueInfoScreen::Show(page);
  });
  // The shifts repeat when there are fewer of them than leagues: with 3 shifts, position 4 takes
  // the one at index 1. An empty list means no shift and also must not reach the modulo, which
  // would divide by zero.
  leagueIcon->Area().anchoredPosition.x =
      _defaultLogoPos +
      (logoShiftByLeague.empty() ? 0 : logoShiftByLeague[position % logoShiftByLeague.size()]);
  IconManager::GetLeagueIconAsync(league.id, IconInto(leagueIcon));
  const LeaguePtr current = LeagueManager::CurrentLeague();
  // There may be no current league, and then no block is marked.
  SetActiveSafe(currentLeagueText, current && current->id == league.id);
  ShowRating(league);
  ShowBoxes(league);
}

void LeagueInfoBlock::ShowRating(const schema::League& league) {
  // The range ends one below the start of the next league: 300 followed by 500 gives "300-499".
  // The last league has no upper end and shows "300+".
  const LeaguePtr next = NextLeague(league);
  ratingRequirements->text =
      next ? Format("{0}-{1}", league.rating, next->rating - 1) : Format("{0}+", league.rating);
}

void LeagueInfoBlock::ShowBoxes(const schema::League& league) {
  // The boxes of the plain group come before those of the enhanced one. A group id without a
  // record adds nothing.
  for (const std::string& groupId : {*league.endRaceRewardGroup, *league.endRaceEnhancedRewardGroup}) {
    const auto group = FindRecord(RemotePrefabsManager::Prefabs().leagueRewardGroups,
                                  &schema::TLeagueRewardGroup::id, groupId);
    if (!group) continue;
    for (const std::string& entry : group->rewardPool) {
      // An entry may be an id with a weight or a bare id. The weight isn't shown, so only the id
      // is passed on.
      const auto weighted = TryParseLootboxWithWeight(entry);
      AddBox(weighted ? weighted->id : entry);
    }
  }
}

void LeagueInfoBlock::AddBox(const std::string& lootboxId) {
  constexpr size_t topListSize = 3;
  // The count runs over both reward groups. Boxes 1 to 3 go to the top row and the fourth and
  // later ones to the bottom row, which is switched on only when a box needs it.
  const Ref<SceneObject> row = boxList.size() < topListSize ? topList : bottomList;
  row->SetActive(true);
  boxList.push_back(Copy(boxProto, row));
  boxList.back()->Repaint(lootboxId);
}

// AddBox only appends, so this must come before a block is filled a second time. The bottom row is
// hidden again because the next league may have three boxes or fewer.
void LeagueInfoBlock::Clear() {
  DestroyCopies(boxList);
  SetActiveSafe(bottomList, false);
}

void LeagueInfoBlock::Describe(FieldTable& table) {
  table.Field("title", &LeagueInfoBlock::title);
  table.Field("leagueIcon", &LeagueInfoBlock::leagueIcon);
  table.Field("ratingRequirements", &LeagueInfoBlock::ratingRequirements);
  table.Field("currentLeagueText", &LeagueInfoBlock::currentLeagueText);
  table.Field("topList", &LeagueInfoBlock::topList);
  table.Field("bottomList", &LeagueInfoBlock::bottomList);
  table.Field("boxProto", &LeagueInfoBlock::boxProto);
  table.Field("logoShiftByLeague", &LeagueInfoBlock::logoShiftByLeague);
  table.Field("button", &LeagueInfoBlock::button);
}

// --- all leagues ---

void LeaguesRewardInfoScreen::SetupLeaguesList() {
  // Without this a second call would add all leagues again below the old ones.
  Clear();
  for (const LeaguePtr& league : RemotePrefabsManager::Prefabs().leagues) {
    list.push_back(Copy(proto, listContent));
    SetActiveSafe(list.back(), true);
    list.back()->Repaint(*league);
  }
}

void LeaguesRewardInfoScreen::Clear() { DestroyCopies(list); }

void LeaguesRewardInfoScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("proto", &LeaguesRewardInfoScreen::proto);
  table.Field("listContent", &LeaguesRewardInfoScreen::listContent);
}

// --- badges ---

void LeaguesLogo::OnCreated() {
  // The response itself isn't used, since Repaint asks the manager for the status.
  LeagueManager::onUpdateLeagueStatus.Add(this, [this](const schema::TLeagueStatusResponse&) { Repaint(); });
}

void LeaguesLogo::Repaint() {
  // The icon for no league is shown both while there is no status and when the status names a
  // league that isn't in the list, for which the index is negative.
  const auto& status = LeagueManager::Instance()->LeagueStatus();
  const LeaguePtr league = status && LeagueManager::GetLeagueIndexById(status->leagueId) >= 0
                               ? LeagueManager::CurrentLeague()
                               : nullptr;
  IconManager::GetLeagueIconAsync(league ? *league->id : _noLeagueId, IconInto(_logoImage));
}

void LeaguesLogo::Describe(FieldTable& table) {
  table.Field("logoImage", &LeaguesLogo::_logoImage);
  table.Field("noLeagueId", &LeaguesLogo::_noLeagueId);
}

void TrophyRoadNotification::OnCreated() {
  Profile::onProfileUpdate.Add(this, &TrophyRoadNotification::Repaint);
}

void TrophyRoadNotification::Repaint() {
  using enum NotificationTypes;
  // Only the first waiting milestone counts, and of its awards only the first, so one badge stands
  // for the whole reward.
  const auto milestone = TrophyRoad::FirstWaiting();
  const auto reward = milestone && !milestone->awardItemIds.empty()
                          ? DropItemsInfo::GetOneDropItemInfo(milestone->awardItemIds->front())
                          : std::nullopt;
  // Covers three cases: no milestone is waiting, it has no awards, or its award can't be resolved.
  if (!reward) return SetNotification(None);
  switch (reward->type) {
    case DropType::Car: return SetNotification(Cars);
    case DropType::Lootbox: return SetNotification(Lootbox);
    // Currencies have a badge for each kind, so they are sorted out in the second switch. Any type
    // not named here counts as upgrade parts.
    case DropType::Currency: break;
    default: return SetNotification(UpgradeParts);
  }
  // SteelToken has no case below, so an id that yields it ends without a badge.
  switch (reward->IdToEnum(schema::TCashType::SteelToken)) {
    case schema::TCashType::Coin: return SetNotification(Coins);
    case schema::TCashType::Gear: return SetNotification(Vaziruru);
    case schema::TCashType::Exp: return SetNotification(Exp);
    case schema::TCashType::Ticket: return SetNotification(Tickets);
    default: return SetNotification(None);  // tokens have no picture here
  }
}

void TrophyRoadNotification::SetNotification(NotificationTypes kind) {
  // The place in this table must equal the numeric value of the kind. The empty first entry stands
  // for None.
  const Ref<SceneObject> byKind[] = {{},
                                     leagueNotification,
                                     coinsNotification,
                                     vaziruruNotification,
                                     expNotification,
                                     ticketsNotification,
                                     upgradePartsNotification,
                                     carsNotification,
                                     lootboxNotification};
  // Sets every badge on each call, so the former one goes out as the new one comes on. Kind 2, for
  // example, lights coinsNotification alone, and None turns all of them off.
  for (int i = 0; const Ref<SceneObject>& badge : byKind) SetActiveSafe(badge, i++ == int(kind));
}

void TrophyRoadNotification::Describe(FieldTable& table) {
  table.Field("leagueNotification", &TrophyRoadNotification::leagueNotification);
  table.Field("coinsNotification", &TrophyRoadNotification::coinsNotification);
  table.Field("vaziruruNotification", &TrophyRoadNotification::vaziruruNotification);
  table.Field("expNotification", &TrophyRoadNotification::expNotification);
  table.Field("ticketsNotification", &TrophyRoadNotification::ticketsNotification);
  table.Field("upgradePartsNotification", &TrophyRoadNotification::upgradePartsNotification);
  table.Field("carsNotification", &TrophyRoadNotification::carsNotification);
  table.Field("lootboxNotification", &TrophyRoadNotification::lootboxNotification);
}

}  // namespace zr
