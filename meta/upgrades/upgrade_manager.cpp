/*
 * Answers questions about car levels, stars and their prices by combining the loaded prefabs, the
 * car catalogue, the profile and the inventory. Calls that take a model and a tier first look up
 * the base car to form a CarKind, then pass it to the shared rule functions. Level prices go
 * through UpgradePriceCache, and the amounts held are filled in on every call. The checks for what
 * the player can do now build on those prices and on the model parts held. Prices by item come
 * instead from an index that is built once.
 */
#include "meta/upgrades/upgrade_manager.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "foundation/text/enum_parsing.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "meta/inventory/inventory.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/upgrades/item_facts.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/find_record.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

using schema::CarModel;
using schema::CarTier;

template struct Registered<UpgradeManager>;

namespace {

// The tables know a model by the rarity of its base car.
std::optional<CarKind> KindOfModel(CarModel model, CarTier tier) {
  // Only the rarity comes from the base car. The tier stays the caller's, so the kind can pair a
  // model with a tier other than its base car's.
  CarInfo::DataPtr base = CarInfo::GetDataByModel(model);
  return base ? std::optional(CarKind{model, base->rarity, tier}) : std::nullopt;
}

// Both the level and the star checks start here. The profile is asked about the model's base skin,
// so holding another car of the model is not enough. The car's catalogue data must be set.
bool IsUpgradable(const OwnedCar& car) { return Profile::HasBaseSkin(car.ModelId()) && car.data->isPlayable; }

// Parts are counted per model, so cars of one model draw on the same stock. Without an inventory
// the count is 0.
int HeldModelParts(const OwnedCar& car) {
  Ref<Inventory> inventory = Inventory::Instance();
  return inventory ? inventory->upgradeParts.GetCount(ToText(car.ModelId())) : 0;
}

// Keeps the costs in the order of the rows, which TryFindResourceLevelsRange relies on: it takes
// the first match as the lowest level and the last match as the highest. Costs that don't parse
// are left out.
struct LevelCostIndex {
  std::vector<UpgradeManager::LevelUpgradeCost> costs;
  LevelCostIndex() {
    for (const auto& row : RemotePrefabsManager::Prefabs().upgradeCarCommonLevels)
      for (const std::string& cost : row->upgradeCost)
        if (auto item = TryToParseIdCountString(cost))
          costs.push_back({row->level, ToLower(item->id), item->count});
  }
};

}  // namespace

void UpgradeManager::Describe(FieldTable& table) {
  table.Field("classMaterialToLocale", &UpgradeManager::classMaterialToLocale)
      .Field("tierBlueprintToLocale", &UpgradeManager::tierBlueprintToLocale)
      .Field("toolToLocale", &UpgradeManager::toolToLocale);
}

void UpgradeManager::Init() {
  SingletonDontdestroy::Init();
  // The object is handed over by address, so it lives in the world state and not in a local
  // variable.
  Upward<DropItemFacts>::Offer(&WorldState<ItemFacts>());
}

void UpgradeManager::LateInit() { DropItemsInfo::RegisterUpgradeParts(); }

// --- levels and parameters ---

int UpgradeManager::MaxCarLevel() { return GetMaxCarLevel(RemotePrefabsManager::Prefabs()); }

LevelsRange UpgradeManager::GetCarLevelsRange(CarModel model, CarTier tier) {
  const std::optional<CarKind> kind = KindOfModel(model, tier);
  return kind ? zr::GetCarLevelsRange(RemotePrefabsManager::Prefabs(), *kind) : LevelsRange{};
}

float UpgradeManager::GetBaseParameterByLevel(CarModel model, CarTier tier, Parameter type, int level,
                                              int stars) {
  const std::optional<CarKind> kind = KindOfModel(model, tier);
  // A model without a base car has no level table, so none of its upgrades count.
  return GetCarParameter(RemotePrefabsManager::Prefabs(),
                         kind.value_or(CarKind{.model = model, .tier = tier}), type, kind ? level : 0, stars);
}

// Uses the tier of this very car, and gives 0 for an id that the catalogue doesn't know.
float UpgradeManager::GetBaseParameterByLevel(schema::CarBaseId baseId, Parameter type, int level,
                                              int stars) {
  CarInfo::DataPtr data = CarInfo::GetDataById(baseId);
  return data ? GetBaseParameterByLevel(data->model, data->tier, type, level, stars) : 0;
}

// --- the plan ---

std::vector<int32_t> UpgradeManager::GetCarUpgrageParameter(CarModel model, Parameter type) {
  return GetUpgradePlan(RemotePrefabsManager::Prefabs(), model, type);
}

float UpgradeManager::GetCarUpgrageDeltaParameter(CarModel model, Parameter type) {
  return GetUpgradeGain(RemotePrefabsManager::Prefabs(), model, type);
}

int UpgradeManager::GetCarCountUpgrageParametersByLevel(CarModel model, CarTier tier, Parameter type,
                                                        int level) {
  const std::optional<CarKind> kind = KindOfModel(model, tier);
  return kind ? CountUpgradesReached(RemotePrefabsManager::Prefabs(), *kind, type, level) : 0;
}

int UpgradeManager::GetCurrentCarParameterUpgradesCount(CarModel model, Parameter type, int level) {
  if (!Profile::GetPlayerModelUpgradeInfo(model)) return 0;
  // An entry is the level being left, so it counts only once the car is above it. With a plan of
  // 2, 5, 5, level 5 gives 1 and level 6 gives 3.
  return int(
      std::ranges::count_if(GetCarUpgrageParameter(model, type), [&](int32_t at) { return at < level; }));
}

int UpgradeManager::GetCountUpgradesForParameter(CarModel model, Parameter type, int level) {
  // A level can stand in the plan more than once: with 2, 5, 5, leaving level 5 brings two
  // upgrades.
  return int(std::ranges::count(GetCarUpgrageParameter(model, type), level));
}

int UpgradeManager::GetCountUpgradesForParameter(schema::CarBaseId baseId, Parameter type, int level) {
  return GetCountUpgradesForParameter(CarInfo::TryGetModelByBaseId(baseId), type, level);
}

std::vector<UpgradeManager::Parameter> UpgradeManager::GetCarUpgrageParametersByLevel(CarModel model,
                                                                                      int level) {
  std::vector<Parameter> improved;
  // A parameter that grows twice at this level is listed twice in a row, and the order is that of
  // upgradeParameters.
  for (Parameter type : upgradeParameters)
    improved.insert(improved.end(), size_t(GetCountUpgradesForParameter(model, type, level)), type);
  return improved;
}

// --- prices ---

UpgradePrice UpgradeManager::GetLevelUpPrice(CarModel model, int level) {
  // Has to come before UpdateCurrentResources, which uses the inventory without checking it.
  if (!Inventory::Instance()) return {};
  std::optional<UpgradePrice> price = UpgradePriceCache::Get(model, level);
  if (!price) {
    price = ReadLevelUpPrice(model, level);
    // Stored before the amounts held are filled in, so the cache never carries old ones. An empty
    // price is stored too and counts as read.
    UpgradePriceCache::Add(model, level, *price);
  }
  // Runs for cached prices as well, because the player's holdings change between calls.
  UpdateCurrentResources(*price);
  return *price;
}

bool UpgradeManager::EnoughResourcesToLevelUp(CarModel model, int level) {
  return std::ranges::all_of(GetLevelUpPrice(model, level), [](const ResourceWithRatio& entry) {
    return entry.currentValue >= entry.targetValue;
  });
}

std::shared_ptr<schema::CarUpgradeLevels> UpgradeManager::GetCostCarUpgradeByLevel(CarModel model,
                                                                                   CarTier tier, int level) {
  const std::optional<CarKind> kind = KindOfModel(model, tier);
  return kind ? zr::GetCostCarUpgradeByLevel(RemotePrefabsManager::Prefabs(), *kind, level) : nullptr;
}

int UpgradeManager::GetPartsForNextStar(int stars) {
  return zr::GetPartsForNextStar(RemotePrefabsManager::Prefabs(), stars);
}

int UpgradeManager::GetMaxUpgradePartsCount(const OwnedCar& car) {
  if (!RemotePrefabsManager::Prefabs().starupCosts.IsSet()) return -1;
  int needed = 0;
  // The clamp keeps the -1 of a star without a price from lowering the sum. If the remaining stars
  // cost 10 and 20 and 12 parts are held, the result is 18; with 35 held it is -5.
  for (int stars = car.Stars(); stars < maxStars; stars++) needed += std::max(0, GetPartsForNextStar(stars));
  return needed - HeldModelParts(car);
}

UpgradeManager::PartsForCar UpgradeManager::ConvertParts(const OwnedCar& car, int count) {
  // A surplus or the -1 for missing star prices becomes 0 here, so that all the parts turn into
  // gears. If the car needs 18 and gets 25, 18 stay parts and 7 are exchanged.
  const int parts = std::min(count, std::max(0, GetMaxUpgradePartsCount(car)));
  const auto tier = FindRecord(RemotePrefabsManager::Prefabs().carTierSettings,
                               &schema::TCarTierSettings::tier, car.data->tier);
  if (!tier) LogError("Tier not found");
  // The fraction goes before the multiplication: at 2.9 gears per part, 10 spare parts give 20
  // gears, not 29. Without settings for the tier, each part gives one gear.
  const double gearsPerPart = tier ? std::trunc(*tier->gearsPerPart) : 1;  // as the server pays
  return {parts, ToInteger<int>((count - parts) * gearsPerPart)};
}

const std::vector<UpgradeManager::LevelUpgradeCost>& UpgradeManager::GetUpgradeLevelsCost() {
  return WorldState<LevelCostIndex>().costs;
}

LevelsRange UpgradeManager::TryFindResourceLevelsRange(const EnumInfo& kind, std::string_view itemId) {
  // The index holds its ids in lower case, so the search must use the same form.
  const std::string id = ToLower(itemId);
  LevelsRange reached;
  if (!FindPartialName(kind, id)) return reached;
  const int maxLevel = MaxCarLevel();
  for (const LevelUpgradeCost& cost : GetUpgradeLevelsCost()) {
    // The row of the last level only marks where levels end: nobody pays it.
    if (cost.itemId != id || cost.level >= maxLevel) continue;
    // A minimum of 0 means that nothing was found yet. The cost names the level being left, hence
    // the added 1: an item spent at levels 3, 4 and 7 gives 4 to 8.
    if (reached.min == 0) reached.min = cost.level + 1;
    reached.max = cost.level + 1;
  }
  return reached;
}

// --- what the player can do now ---

bool UpgradeManager::CanUpgradeLevel(const OwnedCar& car, bool checkCost) {
  // The price comes last, so it is read only for a car that can still rise.
  return IsUpgradable(car) && car.Level() < MaxCarLevel() &&
         (!checkCost || EnoughResourcesToLevelUp(car.ModelId(), car.Level()));
}

bool UpgradeManager::CanUpgradeStar(const OwnedCar& car, bool checkCost) {
  // Stars are paid in the model's own parts alone, so neither currency nor the level price plays a
  // part.
  return IsUpgradable(car) && car.Stars() < maxStars &&
         (!checkCost || HeldModelParts(car) >= GetPartsForNextStar(car.Stars()));
}

int UpgradeManager::GetCountUpgradesAvailableForProfileCars() {
  std::set<CarModel> seen;
  return int(std::ranges::count_if(Profile::Instance()->CarList(), [&](const Profile::CarPtr& car) {
    // The insertion comes first, so a model is marked as seen whatever the check then says. Only
    // its first car in the list is asked.
    return seen.insert(car->ModelId()).second && IsAnyUpgradesAvailable(*car);
  }));
}

}  // namespace zr
