/*
 * Turns reward strings into typed records, works out what the player would gain from them, and
 * shows them on screens. The readers parse item by item and skip what doesn't match, so an answer
 * can be shorter than its input. The forecasts of gains compare the items with the current
 * profile, and their answer can change once the rewards are granted. ShowManyRewards filters and
 * stacks the items, then runs a coroutine that opens one screen after another.
 */
#include "meta/rewards/rewards_manager.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/rewards/item_handlers.h"
#include "meta/upgrades/upgrade_manager.h"
#include "meta/upward/text_tags.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/cars.h"
#include "schema/types/economy.h"
#include "schema/types/events.h"
#include "schema/types/lootboxes.h"
#include "schema/types/mail.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_utils.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/upward/reward_screens.h"

namespace zr {

using schema::CarBaseId;
using schema::CarModel;

// The explicit instantiation makes the compiler emit the template's members here, although nothing
// else in this file uses them.
template struct Registered<RewardsManager>;

// After the base class has initialised, this object is offered as the ItemReceiver, so that code
// which knows just that interface can reach Add.
void RewardsManager::Init() {
  SingletonDontdestroy::Init();
  Upward<ItemReceiver>::Offer(this);
}

// Passes the item on to the handler of its kind. The id goes through unchanged: a count written
// into it is not split off here, so the amount has to come separately.
void RewardsManager::Add(std::string_view itemId, int amount, std::string_view productId) {
  DropItemsInfo::GetHandler(itemId).Add(itemId, amount, productId);
}

// --- cars ---

std::optional<RewardCar> RewardsManager::TryGetRewardCar(std::string_view item, bool useDefaultBaseId) {
  const std::optional<RewardItem> parsed = TryToParseIdCountString(item);
  if (!parsed) return std::nullopt;
  // A level below 1 is raised to 1, so an item with level 0 still gives a car of level 1.
  RewardCar car{.level = std::max(parsed->level, 1)};
  // Base ids are tried before models. A name that is both is therefore read as a base id, and the
  // exact skin is kept.
  if (const std::optional<CarBaseId> baseId = TryParseIgnoreCase<CarBaseId>(parsed->id)) {
    car.baseId = *baseId;
    car.model = CarInfo::TryGetModelByBaseId(*baseId);
  } else if (const std::optional<CarModel> model = TryParseIgnoreCase<CarModel>(parsed->id)) {
    car.model = *model;
    if (useDefaultBaseId) car.baseId = CarUtils::GetDefaultBaseId(*model);
  }
  // One of the two is enough. A bare model passes with base id None when no default was asked for,
  // so callers that need a base id must test it themselves.
  if (car.model == CarModel::None && car.baseId == CarBaseId::None) return std::nullopt;
  return car;
}

std::vector<RewardCar> RewardsManager::TryGetRewardCars(const ItemList& items, bool useDefaultBaseId) {
  std::vector<RewardCar> cars;
  for (const std::string& item : items)
    if (const std::optional<RewardCar> car = TryGetRewardCar(item, useDefaultBaseId)) cars.push_back(*car);
  return cars;
}

CarBaseId RewardsManager::GetRewardCarBaseId(std::string_view item) {
  return TryGetRewardCar(item, true).value_or(RewardCar()).baseId;
}

std::vector<CarBaseId> RewardsManager::TryGetRewardCarBaseIds(const ItemList& items) {
  // Bare model names count here, because they are resolved to their default base id first.
  std::vector<CarBaseId> ids;
  for (const RewardCar& car : TryGetRewardCars(items, true))
    if (car.baseId != CarBaseId::None) ids.push_back(car.baseId);
  return ids;
}

std::vector<CarModel> RewardsManager::GetWholeCars(const ItemList& items) {
  // Passing false keeps a bare model name from turning into its default car. An item has to name a
  // base id itself to reach the skin test with one.
  std::vector<CarModel> models;
  for (const RewardCar& car : TryGetRewardCars(items, false))
    if (CarInfo::IsBaseSkin(car.baseId)) models.push_back(car.model);
  return models;
}

std::vector<schema::CarTier> RewardsManager::TryGetRewardCarTiers(const ItemList& items) {
  std::vector<schema::CarTier> tiers;
  // The whole item is read as the tier's name, with no count split off first.
  for (const std::string& item : items)
    if (const auto tier = ParseEnum<schema::CarTier>(item)) tiers.push_back(*tier);
  return tiers;
}

bool RewardsManager::IsSkin(std::string_view itemId) {
  const std::optional<CarBaseId> car =
      TryParseIgnoreCase<CarBaseId>(itemId);  // stacked ids are in lower case
  // Converting back to text restores the enumeration's own spelling, whatever letter case the item
  // id came in.
  return car && CarInfo::IsNonBaseSkin(ToText(*car));
}

ItemList RewardsManager::FilterCars(const ItemList& items) {
  ItemList others = items;
  std::erase_if(
      others, [](const std::string& item) { return DropItemsInfo::GetDropItemType(item) == DropType::Car; });
  return others;
}

// --- upgrade parts ---

std::vector<UpgradePartDrop> RewardsManager::TryGetRewardUpgradeParts(const ItemList& items) {
  std::vector<UpgradePartDrop> parts;
  for (const std::string& item : items) {
    // An item that can't be parsed becomes a default RewardItem and goes through the same type
    // test as the rest, which is expected to find it Unknown.
    const RewardItem parsed = TryToParseIdCountString(item).value_or(RewardItem());
    const UpgradePartType type = GetItemTypeByName(parsed.id);
    if (type != UpgradePartType::Unknown) parts.push_back({type, parsed.id, parsed.count});
  }
  return parts;
}

UpgradePartDrop RewardsManager::TryGetRewardUpgradePart(const std::string& item) {
  // At gives a default UpgradePartDrop when the list came back empty.
  return At(TryGetRewardUpgradeParts({item}), 0);
}

std::vector<CarModelParts> RewardsManager::TryGetRewardCarParts(const ItemList& items) {
  std::vector<CarModelParts> parts;
  for (const UpgradePartDrop& part : TryGetRewardUpgradeParts(items)) {
    // Other kinds of parts are skipped silently. A part that is typed as a car model's but names
    // no known model is logged, since the two lookups then disagree.
    if (part.type != UpgradePartType::CarModel) continue;
    if (const std::optional<CarModel> model = ParseEnum<CarModel>(part.id))
      parts.push_back({*model, part.count});
    else
      LogError("Can't find id for '{0}'", part.id);
  }
  return parts;
}

std::optional<CarModelParts> RewardsManager::IsCarPartReward(std::string_view item) {
  const std::vector<std::string_view> fields = Split(item, "#");
  const std::optional<CarModel> model = ParseEnum<CarModel>(fields[0]);
  if (!model) return std::nullopt;
  // A missing count means one part, and an unreadable count means none: "X" gives 1, "X#5" gives 5
  // and "X#abc" gives 0, where X is a model's name.
  return CarModelParts{*model, fields.size() > 1 ? ParseInt(fields[1]).value_or(0) : 1};
}

std::vector<CarModelParts> RewardsManager::GetMailUpgradeParts(const schema::Mail& mail) {
  std::vector<CarModelParts> parts;
  // Names that aren't models are skipped without a log entry, unlike in TryGetRewardCarParts.
  for (const auto& [name, count] : mail.attachment->upgradeModelParts)
    if (const std::optional<CarModel> model = ParseEnum<CarModel>(name)) parts.push_back({*model, count});
  return parts;
}

ItemList RewardsManager::GetGainedParts(CarModel model, int count) {
  const std::vector<Profile::CarPtr>& cars = Profile::Instance()->CarList();
  const auto car = std::ranges::find(cars, model, &OwnedCar::ModelId);
  // A model that the profile lacks takes the full count as parts. For an owned car ConvertParts
  // splits the count into parts and gears.
  const auto [parts, gears] =
      car == cars.end() ? UpgradeManager::PartsForCar{count} : UpgradeManager::ConvertParts(**car, count);
  ItemList gained;
  // Zero amounts are left out, so the list has two items, one, or none. An answer of 6 parts and
  // 200 gears gives two, while 6 parts and no gears gives one.
  if (parts > 0) gained.push_back(ComposeIdCountString(ToText(model), parts));
  if (gears > 0) gained.push_back(ComposeIdCountString(ToText(schema::TCashType::Gear), gears));
  return gained;
}

ItemList RewardsManager::ConvertRevardsWithUVP(const ItemList& items, CarModel model) {
  ItemList converted;
  for (const DropItem& item : DropItemsInfo::SplitByDropType(items, {})) {
    // The universal part's own tier is not compared with the model. Its count alone is turned into
    // parts, so the caller has to choose a model that the part suits.
    const bool isUniversal = item.type == DropType::UniversalPart;
    std::ranges::copy(isUniversal ? GetGainedParts(model, item.count) : ItemList{item.reward},
                      std::back_inserter(converted));
  }
  return converted;
}

std::vector<CarBaseId> RewardsManager::CarsToUnpack(const ItemList& items) {
  std::vector<CarBaseId> ids;
  // Bare model names drop out here because they keep the base id None. A car listed twice comes
  // back twice, since the profile doesn't change between the two checks.
  for (const RewardCar& car : TryGetRewardCars(items, false))
    if (car.baseId != CarBaseId::None && !Profile::HasCar(car.baseId)) ids.push_back(car.baseId);
  return ids;
}

ItemList RewardsManager::PartsForOwnedCars(const ItemList& items) {
  ItemList parts;
  for (const RewardCar& car : TryGetRewardCars(items, false)) {
    const auto tier = FindRecord(RemotePrefabsManager::Prefabs().carTierSettings,
                                 &schema::TCarTierSettings::tier, CarInfo::GetTierByCarModel(car.model));
    // A car whose tier has no settings record yields nothing, as does one that the player doesn't
    // have yet.
    if (!tier || !Profile::HasCar(car.baseId)) continue;
    // The tier's amount for a duplicate goes through the same split as other parts. If it is 20,
    // the car gets what it can use of the 20 and the rest becomes gears.
    std::ranges::copy(GetGainedParts(car.model, tier->partsForDuplicate), std::back_inserter(parts));
  }
  return parts;
}

// --- random drops ---

std::optional<RandomDrop<CarModel>> RewardsManager::TryGetDropRewardCar(std::string_view entry) {
  const std::optional<RewardDrop> drop = TryToParseIdProbabilityCountString(entry);
  if (!drop) return std::nullopt;
  const std::optional<CarBaseId> baseId = ParseEnum<CarBaseId>(drop->id);
  // A base id is reduced to its model, so entries for two skins of one model promise the same
  // thing here. An id that isn't a base id is read as a model.
  const CarModel model =
      baseId ? CarInfo::TryGetModelByBaseId(*baseId) : ParseEnum<CarModel>(drop->id).value_or(CarModel::None);
  if (model == CarModel::None) return std::nullopt;
  return RandomDrop<CarModel>{model, drop->probability, drop->min.count, drop->max.count};
}

std::vector<RandomDrop<CarModel>> RewardsManager::TryGetDropRewardCars(const ItemList& entries) {
  std::vector<RandomDrop<CarModel>> cars;
  for (const std::string& entry : entries)
    if (const auto car = TryGetDropRewardCar(entry)) cars.push_back(*car);
  return cars;
}

std::vector<RandomDrop<std::string>> RewardsManager::TryGetDropRewardUpgradeParts(const ItemList& entries) {
  std::vector<RandomDrop<std::string>> parts;
  for (const std::string& entry : entries) {
    // An unreadable entry becomes a default RewardDrop and is left to the type test below.
    const RewardDrop drop = TryToParseIdProbabilityCountString(entry).value_or(RewardDrop());
    if (GetItemTypeByName(drop.id) != UpgradePartType::Unknown)
      parts.push_back({drop.id, drop.probability, drop.min.count, drop.max.count});
  }
  return parts;
}

std::vector<RandomDrop<std::string>> RewardsManager::TryGetDropRewardCurrency(const ItemList& entries) {
  std::vector<RandomDrop<std::string>> currencies;
  for (const std::string& entry : entries) {
    const RewardDrop drop = TryToParseIdProbabilityCountString(entry).value_or(RewardDrop());
    // The name must both map to a cash type and be registered as a currency. The result carries
    // the enumeration's spelling of the type, not the entry's.
    const std::optional<schema::TCashType> type = CurrencyNameToType::GetTypeByName(drop.id);
    if (type && CurrencyItemsHandler::IsCurrency(drop.id))
      currencies.push_back({ToText(*type), drop.probability, drop.min.count, drop.max.count});
    else
      LogError("Can't find id for '{0}'", drop.id);
  }
  return currencies;
}

// --- lootboxes ---

std::vector<std::shared_ptr<schema::TLootbox>> RewardsManager::TryGetRewardLootboxes(const ItemList& items) {
  std::vector<std::shared_ptr<schema::TLootbox>> boxes;
  // The templates are searched by the item's id, not by the whole item text. Boxes that are known
  // just from the profiles or the unified list are left out.
  for (const std::string& item : items)
    if (auto box = FindRecord(RemotePrefabsManager::Prefabs().lootboxTemplates, &schema::TLootbox::boxId,
                              DropItemsInfo::GetItemId(item)))
      boxes.push_back(box);
  return boxes;
}

bool RewardsManager::IsMvp(std::string_view lootboxId) {
  // Lowering the id first makes the match ignore letter case, and "mvp" may stand anywhere in it,
  // as in "Box_MVP_2".
  return ToLower(lootboxId).find("mvp") != std::string::npos;
}

// --- showing rewards ---

std::optional<RewardsManager::TextView> RewardsManager::TryGetRewardTextView(std::string_view item) {
  const std::optional<RewardItem> parsed = TryToParseIdCountString(item);
  if (!parsed) return std::nullopt;
  const TextTags& tags = Upward<TextTags>::Get();
  // Currencies and other items take their sprite tags from different lookups, so the kind has to
  // be settled first.
  return TextView{CurrencyItemsHandler::IsCurrency(item) ? tags.GetCurrencySpriteTag(parsed->id)
                                                         : tags.GetResourceSpriteTag(parsed->id),
                  parsed->count};
}

ItemList RewardsManager::GetGainedItems(const schema::TConvertibleItem& reward) {
  return reward.converted.empty() ? ItemList{*reward.original} : *reward.converted;
}

ItemList RewardsManager::StackRewards(const ItemList& items) {
  ItemList lowerCase;
  // Lower case lets different spellings of one id merge: "Gear#5" and "gear#10" become a single
  // item. Whoever reads the result must ignore letter case, as TryGetRewardCar and IsSkin do.
  for (const std::string& item : items) lowerCase.push_back(ToLower(item));
  return DropItemsInfo::AddAllRewards({lowerCase});
}

// This is a list of what is allowed, so ShowManyRewards silently drops items of a new kind until
// the kind is added here.
bool RewardsManager::IsRewardValid(DropType type) {
  return type == DropType::Currency || type == DropType::UpgradePart || type == DropType::CashPack ||
         type == DropType::Car;
}

void RewardsManager::ShowManyRewards(const ItemList& items, std::function<void()> onComplete) {
  ItemList shown = items;
  // Kinds are looked up before stacking, while the ids still have their original letter case.
  std::erase_if(shown,
                [](const std::string& item) { return !IsRewardValid(DropItemsInfo::GetDropItemType(item)); });
  StartRoutine(ShowInBatches(StackRewards(shown), std::move(onComplete)));
}

// Both parameters are taken by value because the coroutine can outlive its caller's frame, where
// references would dangle. The callback must not be empty: it is called without a test, and
// calling an empty std::function throws.
Routine RewardsManager::ShowInBatches(ItemList items, std::function<void()> onComplete) {
  while (!items.empty()) {
    // The smaller of the two sizes keeps the end within the list, so ten items are shown as 4, 4
    // and 2.
    const auto batchEnd = items.begin() + std::ptrdiff_t(std::min(items.size(), rewardsPerScreen));
    // The batch is copied before the erase, which invalidates the iterators. The copy lives in the
    // coroutine's frame and so stays valid while the screen is open.
    const ItemList batch(items.begin(), batchEnd);
    items.erase(items.begin(), batchEnd);
    const Wait collected = WaitForCallback([&](auto done) { ShowRewardSequenceScreen(batch, done); });
    // The next screen waits until this one has been collected, so the screens never open on top of
    // each other.
    co_await collected;
  }
  onComplete();
}

void RewardsManager::ShowRewardSequenceScreen(const ItemList& items, std::function<void()> onComplete) {
  // Cars are not filtered out by the screen, because IsRewardValid lets them into the batches.
  Upward<RewardScreens>::Get().Open({.rewards = items,
                                     .rewardType = RewardScreens::RewardType::Events,
                                     .onCollect = std::move(onComplete),
                                     .filterCars = false});
}

// --- goals of game events ---

std::vector<std::shared_ptr<schema::TGameEventRaceGoal>> RewardsManager::GetEventRaceGoals(
    const schema::TGameEventPrefab& event) {
  std::vector<std::shared_ptr<schema::TGameEventRaceGoal>> goals;
  // A goal without a record is logged and skipped. The answer can then be shorter than the event's
  // list of ids, so don't match the two by index.
  for (const std::string& id : event.raceGoalIds) {
    if (auto goal =
            FindRecord(RemotePrefabsManager::Prefabs().gameEventGoals, &schema::TGameEventRaceGoal::id, id))
      goals.push_back(goal);
    else
      LogError("Race event goal prefab not found, Id::{0}", id);
  }
  return goals;
}

// Without `isPlace` the value is a percentage and `isSpecific` is ignored: 10 reads "Be in the top
// 10%". With it, 3 reads "3rd place" when specific and "Finish in the top 3" otherwise, each after
// the position icon.
std::string RewardsManager::GetEventChampionshipGoalText(bool isPlace, bool isSpecific, int value) {
  const std::string icon = Upward<TextTags>::Get().GetSpriteTag("icn_position");
  if (!isPlace)
    return Format("{0} {1} {2}", icon, Localize("Be in the top"), LocalizeNumber(Format("{0}%", value)));
  if (isSpecific) return Format("{0} {1}{2} {3}", icon, value, GetEnding(value), Localize("place"));
  return Format("{0} {1} {2}", icon, Localize("Finish in the top"), value);
}

std::string RewardsManager::GetEnding(int place) {
  // The list counts from zero, so place 2 looks up index 1 and gets "nd". Place 4 looks up index
  // 3, which is past the end, and falls back to "th". The ending is itself a localisation key.
  return Localize(At<std::string>({"st", "nd", "rd"}, place - 1, "th"));
}

}  // namespace zr
