/*
 * Works out what the player gained between two moments by comparing a stored snapshot with live
 * data. A Save method overwrites its own member, and the matching Fill takes it out with
 * std::exchange, so a second Fill has no snapshot to compare with. The pairs share no state and
 * can be combined freely. Save has to run before the gain reaches the profile, or the difference
 * is lost.
 */
#include "services/analytics/event_cache.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "schema/types/lootboxes.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/analytics/analytics.h"

namespace zr {

namespace {

constexpr std::string_view noCarsInCache = "Don't found list cars in cache!";

// The entries that have risen, each with its gain.
NamedCounts Gains(const NamedCounts& before, const NamedCounts& now) {
  // Losses and unchanged entries are left out: from {a: 2, b: 5} to {a: 3, b: 4} the result is {a:
  // 1}.
  NamedCounts gains;
  for (const auto& [name, count] : now)
    if (count > before[name]) gains[name] = count - before[name];
  return gains;
}

// Lists the timed slots first and the instant boxes after them, so a type can occur more than
// once. FillLootboxSlotObtained depends on this order when it picks the first new one.
std::vector<std::string> GetLootboxState() {
  const schema::LootboxInventory& inventory = *Profile::Server().lootboxInventory;
  std::vector<std::string> types;
  for (const auto& slot : inventory.slots) types.push_back(slot->type);
  for (const auto& slot : inventory.instantBoxes) types.push_back(slot->type);
  return types;
}

NamedCounts GetLootboxCount() {
  NamedCounts counts;
  for (const std::string& type : GetLootboxState()) counts[type]++;
  // The auxiliary slot counts here but isn't in GetLootboxState, so a box that lands there shows
  // in the crate list and not in loot_crate_rarity.
  counts[Profile::Server().lootboxInventory->auxiliarySlot->type]++;
  counts.erase("");
  return counts;
}

}  // namespace

std::string MaterialsToJson(const NamedCounts& materials) {
  return Analytics::JsonArray(materials, "material_name", "count");
}

void FillMaterialsOwned(Json& event) {
  event.Set("materials_owned", MaterialsToJson(Upward<ProgressFacts>::Get().Materials()));
}

// --- cars ---

void EventCache::SaveCarModels() {
  // Creating the empty list first marks the snapshot as taken, so a player without cars isn't
  // mistaken for a missing Save.
  _cars.emplace();
  for (const auto& car : Profile::Server().cars) _cars->push_back(car->baseId);
}

void EventCache::FillCarsObtained(Json& event) {
  const auto before = std::exchange(_cars, {});
  if (!before) return LogError(noCarsInCache);
  Json::Array obtained;
  for (const auto& car : Profile::Server().cars) {
    if (Contains(*before, *car->baseId)) continue;
    const Profile::CarPtr owned = Profile::GetCarById(ToText(car->baseId));
    // A car that GetCarById doesn't find is reported with level 1.
    obtained.push_back(Json::Object{{"model", ToText(CarInfo::TryGetModelByBaseId(car->baseId))},
                                    {"stars", OwnedCar::GetBaseStars(car->carTier)},
                                    {"lvl", owned ? owned->Level() : 1}});
  }
  event.Set("car_obtained_list", Analytics::JsonArray(std::move(obtained)));
}

// Has to be called before FillCarsObtained, which takes the snapshot away.
std::string EventCache::ObtainedCarModel() const {
  if (!_cars) {
    LogError(noCarsInCache);
    return {};
  }
  for (const auto& car : Profile::Server().cars)
    if (!Contains(*_cars, *car->baseId)) return ToText(CarInfo::TryGetModelByBaseId(car->baseId));
  return {};
}

// --- lootboxes ---

void EventCache::SaveLootboxs() { _lootboxs = GetLootboxCount(); }

void EventCache::FillLootboxsObtained(Json& event) {
  const auto before = std::exchange(_lootboxs, {});
  if (!before) return LogError("Don't found list lootboxs in cache!");
  const std::string list = Analytics::JsonArray(Gains(*before, GetLootboxCount()), "crate_id", "crate_count");
  // The list is JSON text already, so it is wrapped by joining text: [] becomes
  // {"loot_crates_array":[]}.
  event.Set("loot_crate_obtained_list", R"({"loot_crates_array":)" + list + "}");
}

void EventCache::SaveLootboxSlots() { _lootboxState = GetLootboxState(); }

// Reports the first slot for which the snapshot has no partner of the same type left.
void EventCache::FillLootboxSlotObtained(Json& event) {
  std::vector<std::string> before = std::exchange(_lootboxState, {});
  for (const std::string& type : GetLootboxState()) {
    // Each current box strikes one equal type from the snapshot, which handles duplicates: with
    // {a, b} before and {a, b, b} now, the second b finds no partner and is reported. Null means
    // that nothing is new.
    const auto partner = std::ranges::find(before, type);
    if (partner == before.end()) return event.Set("loot_crate_rarity", type);
    before.erase(partner);
  }
  event.Set("loot_crate_rarity", nullptr);
}

// --- the rest ---

void EventCache::SaveTickets() { _tickets = Analytics::Tickets(); }

void EventCache::FillTicketsObtained(Json& event) {
  const int now = Analytics::Tickets();
  // Without a snapshot the current number takes its place and the result is 0. From 5 to 8 tickets
  // it is 3.
  event.Set("tickets_obtained", now - std::exchange(_tickets, {}).value_or(now));
}

void EventCache::SaveMaterials() { _materials = Upward<ProgressFacts>::Get().Materials(); }

void EventCache::FillMaterialsObtained(Json& event) {
  const NamedCounts before = std::exchange(_materials, {});
  NamedCounts changes;
  // Without a snapshot no name passes the check, and the list is empty.
  for (const auto& [name, count] : Upward<ProgressFacts>::Get().Materials())
    if (before.contains(name)) changes[name] = count - before[name];
  event.Set("materials_obtained", MaterialsToJson(changes));
}

void EventCache::SaveCarElements() { _carElements = Analytics::CarElements(); }

void EventCache::FillCarElementObtained(Json& event) {
  Analytics::FillCarElementsObtained(event, Gains(std::exchange(_carElements, {}), Analytics::CarElements()));
}

void EventCache::SaveCoilerBonusCategories() {
  _bonusCategories = Upward<ProgressFacts>::Get().BonusCategoryLevels();
}

void EventCache::FillCoilerBonusCategoriesObtained(Json& event) {
  const NamedCounts now = Upward<ProgressFacts>::Get().BonusCategoryLevels();
  const NamedCounts before = std::exchange(_bonusCategories, {}).value_or(now);
  NamedCounts gains;
  // Each current category is listed, even when nothing changed: level 2 to 3 gives 1, and a drop
  // gives 0.
  for (const auto& [category, level] : now) gains[category] = std::max(level - before[category], 0);
  event.Set("collection_bonuses_obtained", Analytics::JsonDictionary(gains));
}

void EventCache::SaveStartTime() { _startTime = UnbiasedTime::Now(); }

void EventCache::FillTimeSpent(Json& event) {
  const DateTime now = UnbiasedTime::Now();
  const auto spent =
      std::chrono::duration_cast<std::chrono::seconds>(now - std::exchange(_startTime, {}).value_or(now));
  // The cast cuts to whole seconds, so 90.7 gives 90. The lower bound keeps the value from going
  // negative if the current time lies before the start.
  event.Set("time_spent", std::max<int64_t>(spent.count(), 0));
}

}  // namespace zr
