/*
 * Looks up upgrade prices in the configuration's tables and writes them out for a car's class.
 * GetResourcesToLevelUp gets the written row from GetCostFromPrefab and passes each entry to
 * SubstituteVarsWithClassMaterialId, which parses it and asks GetMaterialByClass for the material.
 * Nothing is kept between calls.
 */
#include "server/rules/upgrade_costs.h"

#include "foundation/text/reward_entries.h"
#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "schema/rows.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"

namespace zr {
namespace {

// Takes the first match in table order. A row with tier None fits every tier, so it wins over a
// row of the exact tier that comes later.
std::shared_ptr<schema::CarUpgradeLevels> FindCostRow(
    const std::vector<std::shared_ptr<schema::CarUpgradeLevels>>& table, schema::CarTier tier, int level) {
  for (const auto& row : table)
    if (row->level == level && (row->tier == tier || row->tier == schema::CarTier::None)) return row;
  return nullptr;
}

schema::ClassMaterial BasicMaterialOf(schema::CarClass carClass) {
  switch (carClass) {
    case schema::CarClass::Racing: return schema::ClassMaterial::RacingBasic;
    case schema::CarClass::Sport: return schema::ClassMaterial::SportBasic;
    case schema::CarClass::Experimental: return schema::ClassMaterial::ExperimentalBasic;
    case schema::CarClass::Truck: return schema::ClassMaterial::TruckBasic;
    default: return schema::ClassMaterial::MuscleBasic;
  }
}

}  // namespace

std::vector<std::string> GetResourcesToLevelUp(const schema::Prefabs& prefabs, schema::CarTier tier,
                                               schema::CarClass carClass, int level) {
  const std::vector<std::string>* written = GetCostFromPrefab(prefabs, tier, level);
  if (!written) {
    LogError("Can't find data for level {0} and tier {1} in UpgradeCarCommonLevels prefab!", level, tier);
    return {};
  }
  std::vector<std::string> costs;
  for (const std::string& cost : *written) costs.push_back(SubstituteVarsWithClassMaterialId(cost, carClass));
  return costs;
}

const std::vector<std::string>* GetCostFromPrefab(const schema::Prefabs& prefabs, schema::CarTier tier,
                                                  int level) {
  auto row = FindCostRow(prefabs.upgradeCarCommonLevels, tier, level);
  // Points into the row that the configuration holds, so it is good only as long as the table
  // keeps that row.
  return row ? &*row->upgradeCost : nullptr;
}

std::shared_ptr<schema::CarUpgradeLevels> GetCostCarUpgradeByLevel(const schema::Prefabs& prefabs,
                                                                   const CarKind& car, int level) {
  return FindCostRow(GetLevelTable(prefabs, car.rarity), car.tier, level);
}

std::string SubstituteVarsWithClassMaterialId(const std::string& cost, schema::CarClass carClass) {
  const std::optional<RewardEntry> item = ParseRewardEntry(cost);
  // A malformed entry stays in the price as it is written, so the list keeps its length.
  if (!item) {
    LogError("Upgrade cost parse error. Invalid item format: '{0}'", cost);
    return cost;
  }
  const auto grade = ParseEnum<schema::ClassMaterialType>(item->id);
  // Only the id is replaced and the amount stays: "Special#3" for a truck becomes
  // "TruckSpecial#3".
  return grade ? ReplaceAll(cost, item->id, ToText(GetMaterialByClass(carClass, *grade))) : cost;
}

// Counts on from the basic material of the class by the value of the grade. This needs the
// materials of each class to stand together in the enumeration, in the order of the grades.
schema::ClassMaterial GetMaterialByClass(schema::CarClass carClass, schema::ClassMaterialType grade) {
  return static_cast<schema::ClassMaterial>(int(BasicMaterialOf(carClass)) + int(grade));
}

int GetPartsForNextStar(const schema::Prefabs& prefabs, int stars) {
  auto row = FindRow(prefabs.starupCosts, &schema::StarupCost::stars, stars);
  return row ? *row->starupCost : -1;
}

}  // namespace zr
