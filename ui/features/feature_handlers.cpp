/*
 * Answers for the challenges, leagues, collections and shop whether they have something for the
 * player, opens them and searches their rewards. A caller enters through OpenActual, which checks
 * the lock and then runs the handler's own Open; that one prepares what its screen needs, such as
 * a fitting car or a league slot, before it brings the screen up. The searches walk the lists of
 * the managers, the profile and the remote prefabs, and leave the comparison of ids to
 * DropItemsInfo.
 */
#include "ui/features/feature_handlers.h"

#include "foundation/containers/lists.h"
#include "foundation/scenes/deep_link_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/lootboxes/possible_drop_list.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/shop/daily_deals.h"
#include "schema/enumerations/cars.h"
#include "schema/find_record.h"
#include "schema/types/achievements.h"
#include "schema/types/challenges.h"
#include "schema/types/collections.h"
#include "schema/types/events.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_limitations.h"
#include "server/cars/car_utils.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

// The way in for callers, as Open itself is not public. The lock is asked again at each call, so a
// button that outlived a change of state can't open a locked place.
void BaseFeatureHandler::OpenActual() const {
  if (IsUnlocked())
    Open();
  else
    LogError("Can`t open locked {0}", _name);
}

void BaseFeatureHandler::Open() const { DeepLinkManager::OpenScreenAndScene(_screen); }

// A new handler has to join this list too, or its type yields null. Unknown yields null because no
// handler carries it.
const BaseFeatureHandler* FeaturesManager::GetFeatureHandler(FeatureHandlerType type) {
  const BaseFeatureHandler* const handlers[] = {&campaign,    &dailyChallenge, &weeklyChallenge, &leagues,
                                                &collections, &shopLootbox,    &shopDailyDeals};
  const auto found = std::ranges::find(handlers, type, &BaseFeatureHandler::Type);
  return found == std::end(handlers) ? nullptr : *found;
}

// Reads the text as the name of a model, in any letter case, and writes that model's default base
// id back as text.
std::string DefaultCarOfModelResource(std::string_view resourceId) {
  const std::optional<schema::CarModel> model = TryParseIgnoreCase<schema::CarModel>(resourceId);
  return model ? ToText(CarUtils::GetDefaultBaseId(*model)) : std::string();
}

// --- the daily challenge ---

bool DailyChallengeFeatureHandler::IsUnlocked() const { return FeaturesLocker::IsUnlocked(Feature::Events); }

// The lock needs no test of its own here, since CanRace begins with it.
bool DailyChallengeFeatureHandler::IsAvailable() const {
  return DailyChallengeManager::Instance()->HasNotification() && CanRace();
}

bool DailyChallengeFeatureHandler::CanRace() const {
  return IsUnlocked() && Profile::Instance()->HasCarClass(DailyChallengeManager::Instance()->ActiveClass());
}

// Without a default race the screen opens with no data. Otherwise the car is selected first, by
// the race's class, and the screen is told the same class and the difficulty.
void DailyChallengeFeatureHandler::Open() const {
  const DailyRacePtr race = DailyChallengeManager::Instance()->GetDefaultRace();
  if (!race) return BaseFeatureHandler::Open();
  SelectAllowedCar(InternalCarLimitation::ForClass(race->Class()));
  DeepLinkManager::OpenScreenAndScene(ScreenClass(), DailyChallengeRaceData{race->Class(), race->difficulty});
}

std::vector<DailyRacePtr> DailyChallengeFeatureHandler::GetAllRaceForResource(
    std::string_view resourceId) const {
  std::vector<RacePtr> found;
  // A challenge that counts as newly unlocked gives no races yet, just like a locked one.
  if (!IsUnlocked() || FeaturesLocker::IsNewUnlock(Feature::Events)) return found;
  const DailyChallengeManager& daily = *DailyChallengeManager::Instance();
  // While the player can't choose a class, only the current one is searched, so the result has one
  // race at most. The current class is recognised by its pointer, not by its contents.
  for (const DailyClassPtr& races : daily.AllClassRaces())
    if (daily.CanSelectClass() || races == daily.CurrentClassRaces())
      TakeAllRaceForResourceTo(found, *races, resourceId);
  return found;
}

void DailyChallengeFeatureHandler::TakeAllRaceForResourceTo(std::vector<RacePtr>& list,
                                                            const ActiveDailyChallengeCarClass& races,
                                                            std::string_view resourceId) {
  if (RacePtr race = GetFirstRaceForResource(races, resourceId)) list.push_back(std::move(race));
}

// Takes the first match in the order of the list, up to the highest difficulty of the class: if
// that has order 2, races of order 0 to 2 are looked at and one of order 3 is skipped even if it
// gives the resource. A race without a goal has no rewards to search.
DailyRacePtr DailyChallengeFeatureHandler::GetFirstRaceForResource(const ActiveDailyChallengeCarClass& races,
                                                                   std::string_view resourceId) {
  const int limit = DailyChallengeHelper::GetDifficultyOrder(races.MaxDifficulty());
  for (const RacePtr& race : races.Races())
    if (DailyChallengeHelper::GetDifficultyOrder(race->difficulty) <= limit && race->Goal() &&
        DropItemsInfo::ContainsItem(race->Goal()->rewards, resourceId))
      return race;
  return nullptr;
}

// --- the weekly challenge ---

namespace {

// CanRace and Open share this limitation, so the car that is selected meets the same condition as
// the one that was looked for.
InternalCarLimitation TodaysTier() {
  const schema::CarTier tier = WeeklyChallengeManager::Instance()->ActiveTier();
  return {.carLimitation = schema::TCarLimitation::CarTierEquality, .allowedCarTier = tier};
}

}  // namespace

bool WeeklyChallengeFeatureHandler::IsUnlocked() const {
  return FeaturesLocker::IsUnlocked(Feature::WeeklyChallenges);
}

bool WeeklyChallengeFeatureHandler::IsAvailable() const {
  return WeeklyChallengeManager::Instance()->HasNotification() && CanRace();
}

bool WeeklyChallengeFeatureHandler::CanRace() const {
  return IsUnlocked() && WeeklyChallengeManager::Instance()->IsChallengeActive() &&
         FindAllowedCar(TodaysTier()) != nullptr;
}

void WeeklyChallengeFeatureHandler::Open() const {
  SelectAllowedCar(TodaysTier());
  BaseFeatureHandler::Open();
}

// Looks in three places: the instant rewards, which list their items directly, then the rewards
// for absolute and for percentage ranks, which are only ids of records and need a lookup each. The
// race is tested for null before any of them is read.
bool WeeklyChallengeFeatureHandler::IsTodayRaceForResource(std::string_view resourceId) const {
  const WeeklyChallengeManager& weekly = *WeeklyChallengeManager::Instance();
  const GameEventPtr& race = weekly.TodayRace();
  if (!IsUnlocked() || !weekly.IsChallengeActive() || !race) return false;
  for (const WeeklyChallengeInstantReward& instant : race->InstantRewards())
    if (DropItemsInfo::ContainsItem(instant.rewards, resourceId)) return true;
  const auto givesIt = [&](const std::string& id) { return IsRankRewardsForResource(id, resourceId); };
  return std::ranges::any_of(*race->EventPrefab()->weeklyChallengeRankAbsRewardIds, givesIt) ||
         std::ranges::any_of(*race->EventPrefab()->weeklyChallengeRankPercentRewardIds, givesIt);
}

// An id without a record counts as giving nothing.
bool WeeklyChallengeFeatureHandler::IsRankRewardsForResource(const std::string& rankRewardsId,
                                                             std::string_view resourceId) {
  const auto record = FindRecord(RemotePrefabsManager::Prefabs().weeklyChallengeRankRewards,
                                 &schema::TWeeklyChallengeRankRewards::id, rankRewardsId);
  return record && DropItemsInfo::ContainsItem(record->rewards, resourceId);
}

// --- the leagues ---

bool LeaguesFeatureHandler::IsUnlocked() const { return FeaturesLocker::IsUnlocked(Feature::Leagues); }

bool LeaguesFeatureHandler::IsAvailable() const {
  return IsUnlocked() && LeagueManager::Instance()->GetLeagueSlotManager().HasRewards();
}

// Slots are numbered from 1, and the maximum is included. If slots 1 to 3 are available and only 2
// has a reward, the result is {2} with the flag and {1, 2, 3} without it.
std::vector<int> LeaguesFeatureHandler::GetLeaguesSlots(bool hasReward) {
  const LeagueSlotManager& manager = LeagueManager::Instance()->GetLeagueSlotManager();
  std::vector<int> slots;
  for (int slot = 1; slot <= LeagueSlotManager::GetMaximumSlots(); slot++)
    if (LeagueSlotManager::IsSlotAvailable(slot) && (!hasReward || manager.HasReward(slot)))
      slots.push_back(slot);
  return slots;
}

// Slots with a reward go first: with rewards in 2 and 3, one of these two is drawn, and only its
// reward is collected. If no open slot has one, the draw is among all open slots and nothing is
// collected. The slot is selected before the screen opens.
void LeaguesFeatureHandler::Open() const {
  LeagueSlotManager& manager = LeagueManager::Instance()->GetLeagueSlotManager();
  const std::vector<int> withReward = GetLeaguesSlots(true);
  const int slot = AtRandom(withReward.empty() ? GetLeaguesSlots(false) : withReward);
  if (manager.HasReward(slot)) manager.CollectReward(slot);
  manager.SelectSlot(slot);
  BaseFeatureHandler::Open();
}

// --- the collections ---

bool CollectionsFeatureHandler::IsUnlocked() const {
  return FeaturesLocker::IsUnlocked(Feature::Collections);
}

bool CollectionsFeatureHandler::IsAvailable() const {
  return CollectionsManager::Instance().NotificationInfo().HasNotifications();
}

std::vector<CollectionsFeatureHandler::AchievementResourceData>
CollectionsFeatureHandler::GetAllAchievementResourceData(std::string_view resourceId) const {
  std::vector<AchievementResourceData> found;
  if (!IsUnlocked()) return found;
  // Only the current stage of an achievement is searched. Each matching item gives an entry of its
  // own: two matches with counts of 10 and 20 stay two entries and are not added up to 30.
  for (const AchievementPtr& achievement : CollectionsManager::Instance().Achievements().Achievements())
    for (const auto& [id, count] : DropItemsInfo::GetItemsFromDrop(achievement->Stage().dropItemsIds))
      if (DropItemsInfo::IsRewardEqualItem(id, resourceId)) found.push_back({achievement, id, count});
  return found;
}

// --- the shop ---

void ShopLootboxFeatureHandler::Open() const {
  // The daily deals name the same screen class, so the context data is what brings the player to
  // the lootboxes.
  CommonScreensManager::Instance()->GotoGarage(
      ScreenClass(), ShopScreens::ContextData{.centeredOn = ShopScreens::CenteredOn::MaterialLootbox});
}

// Material boxes come before vehicle boxes in the result. A box that several shop items sell is
// listed once for each of them.
ShopLootboxFeatureHandler::Boxes ShopLootboxFeatureHandler::FindAllLootboxPrefabForResource(
    std::string_view resourceId) {
  const LootboxService& service = *ServicesManager::GetLootboxService();
  Boxes found;
  AddBoxForResourceTo(found, service.MaterialBoxes(), resourceId);
  AddBoxForResourceTo(found, service.VehicleBoxes(), resourceId);
  return found;
}

void ShopLootboxFeatureHandler::AddBoxForResourceTo(Boxes& list, const std::vector<ShopItemPtr>& boxItems,
                                                    std::string_view resourceId) {
  for (const ShopItemPtr& item : boxItems) {
    // The first drop id of a shop item names its box. An item whose box has no record gets no drop
    // list and is skipped.
    const auto box = FindRecord(RemotePrefabsManager::Prefabs().lootboxesWithUnifiedDrop,
                                &schema::LootboxWithUnifiedDrop::boxId, At(*item->dropItemsIds, 0));
    const auto drops = box ? PossibleDropList::CreateSortedListForDropPreview(*box) : std::nullopt;
    const auto isResource = [&](const PossibleDropList::Item& drop) {
      return DropItemsInfo::IsRewardEqualItem(drop.itemId, resourceId);
    };
    if (drops && std::ranges::any_of(*drops, isResource)) list.push_back(box);
  }
}

bool ShopDailyDealsFeatureHandler::IsUnlocked() const {
  return FeaturesLocker::IsUnlocked(Feature::ShopDailyDeals);
}

void ShopDailyDealsFeatureHandler::Open() const {
  ShopScreenWithTabs::Open(ShopScreens::CenteredOn::DailyReward);
}

std::shared_ptr<schema::TGeneratedDailyItem> ShopDailyDealsFeatureHandler::FindDailyItemForResource(
    std::string_view resourceId) const {
  if (!IsUnlocked()) return nullptr;
  // All deals are tried with the id itself before any is tried with the default car, so a direct
  // match wins. For a model's name that no deal carries, the second round finds the deal that
  // sells its default car. Purchased deals are passed over in both rounds.
  for (const std::string& id : {std::string(resourceId), DefaultCarOfModelResource(resourceId)})
    for (const DailyDeal& deal : ListDailyDeals(*Profile::Server().dailyItems))
      if (!deal.item->purchased && DropItemsInfo::IsRewardEqualItem(deal.item->item, id)) return deal.item;
  return nullptr;
}

}  // namespace zr
