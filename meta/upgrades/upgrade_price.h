#pragma once

#include <optional>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"

namespace zr {

enum class DropType;

// One entry of a price: how much of a currency or an upgrade part is needed, and how much the player holds.
struct ResourceWithRatio {
  std::string resourceIdCount;  // "id#count"
  DropType dropType = {};
  std::string id;  // as the configuration writes it
  int currentValue = 0;
  int targetValue = 0;
  schema::TCashType cashType = {};  // of a currency
};
using UpgradePrice = std::vector<ResourceWithRatio>;

// The price of leaving the level, without the amounts held. Items of other kinds are no part of a price.
UpgradePrice ReadLevelUpPrice(schema::CarModel model, int level);
void UpdateCurrentResources(UpgradePrice& price);

// The prices that were read already. Cars only rise, so storing a level drops the lower ones of its model. A new
// configuration empties the cache.
class UpgradePriceCache {
 public:
  static std::optional<UpgradePrice> Get(schema::CarModel model, int level);
  static void Add(schema::CarModel model, int level, UpgradePrice price);
  static void RemoveLowerLevels(schema::CarModel model, int level);
  static void Reset();
};

}  // namespace zr
