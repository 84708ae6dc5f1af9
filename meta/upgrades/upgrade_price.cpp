/*
 * Turns the configuration's cost strings into price entries and caches them by model and level.
 * Reading a price and filling in what the player holds are separate steps: the cache is meant for
 * prices without amounts, and UpdateCurrentResources then completes the caller's own copy.
 */
#include "meta/upgrades/upgrade_price.h"

#include <map>

#include "foundation/text/reward_strings.h"
#include "meta/inventory/inventory.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/upgrade_costs.h"

namespace zr {
namespace {

struct CachedPrices : Living {
  std::map<std::pair<schema::CarModel, int>, UpgradePrice> byModelAndLevel;
  // Subscribes as soon as the cache exists, so nobody else has to arrange for the reset.
  CachedPrices() { RemotePrefabsManager::onPrefabsUpdated.Add(this, UpgradePriceCache::Reset); }
};

}  // namespace

UpgradePrice ReadLevelUpPrice(schema::CarModel model, int level) {
  const schema::CarTier tier = CarInfo::GetTierByCarModel(model);
  if (tier == schema::CarTier::None) {
    LogError("Car tier for model {0} is NONE. Looks like something went wrong!", model);
    return {};
  }
  UpgradePrice price;
  for (const std::string& cost : GetResourcesToLevelUp(RemotePrefabsManager::Prefabs(), tier,
                                                       CarInfo::GetClassByCarModel(model), level)) {
    const std::optional<RewardItem> item = TryToParseIdCountString(cost);
    if (!item) continue;
    const DropType type = DropItemsInfo::GetDropItemType(item->id);
    const auto cashType = TryParseIgnoreCase<schema::TCashType>(item->id);
    // Lets through upgrade parts, and currencies whose id is also a TCashType, since the balance
    // is later looked up by that type.
    if (type != DropType::UpgradePart && (type != DropType::Currency || !cashType)) continue;
    price.push_back({.resourceIdCount = Format("{0}#{1}", item->id, item->count),
                     .dropType = type,
                     .id = item->id,
                     .targetValue = item->count,
                     .cashType = cashType.value_or(schema::TCashType{})});
  }
  return price;
}

void UpdateCurrentResources(UpgradePrice& price) {
  // Anything that isn't a currency is looked up among the upgrade parts, which fits the two kinds
  // that ReadLevelUpPrice lets through. Such entries need an existing inventory.
  for (ResourceWithRatio& entry : price)
    entry.currentValue = entry.dropType == DropType::Currency
                             ? Profile::GetCashByType(entry.cashType)
                             : Inventory::Instance()->upgradeParts.GetCount(entry.id);
}

// Gives a copy, so amounts that the caller fills in don't reach the cache. No value means not read
// yet, unlike an empty price.
std::optional<UpgradePrice> UpgradePriceCache::Get(schema::CarModel model, int level) {
  const auto& prices = WorldState<CachedPrices>().byModelAndLevel;
  auto found = prices.find({model, level});
  return found == prices.end() ? std::nullopt : std::optional(found->second);
}

void UpgradePriceCache::Add(schema::CarModel model, int level, UpgradePrice price) {
  auto& prices = WorldState<CachedPrices>().byModelAndLevel;
  // Only a new key clears lower levels. Adding level 6 drops 4 and 5 of the same model, while
  // adding 5 leaves a stored 7 alone.
  if (!prices.contains({model, level})) RemoveLowerLevels(model, level);
  prices[{model, level}] = std::move(price);
}

void UpgradePriceCache::RemoveLowerLevels(schema::CarModel model, int level) {
  std::erase_if(WorldState<CachedPrices>().byModelAndLevel,
                [&](const auto& entry) { return entry.first.first == model && entry.first.second < level; });
}

void UpgradePriceCache::Reset() { WorldState<CachedPrices>().byModelAndLevel.clear(); }

}  // namespace zr
