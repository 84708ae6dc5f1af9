#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"
#include "server/rules/car_upgrades.h"

// What levels and stars cost. The game shows these prices and the game server takes them.
namespace zr {

// The price of leaving the level, as reward items with the materials of the car's class. Prices always come from the
// common table, whatever the car's rarity. Empty, with an error, when the table has no such row.
std::vector<std::string> GetResourcesToLevelUp(const schema::Prefabs& prefabs, schema::CarTier tier,
                                               schema::CarClass carClass, int level);
// The same row as it is written, with grades in the place of materials; none when there is none.
const std::vector<std::string>* GetCostFromPrefab(const schema::Prefabs& prefabs, schema::CarTier tier,
                                                  int level);
// The row of the level in the table of the car's rarity; none when there is none.
std::shared_ptr<schema::CarUpgradeLevels> GetCostCarUpgradeByLevel(const schema::Prefabs& prefabs,
                                                                   const CarKind& car, int level);

// "Basic#40" becomes "SportBasic#40" for a sports car. Anything that isn't exactly a grade's name stays as it is.
std::string SubstituteVarsWithClassMaterialId(const std::string& cost, schema::CarClass carClass);
// Classes without materials of their own use those of the muscle cars.
schema::ClassMaterial GetMaterialByClass(schema::CarClass carClass, schema::ClassMaterialType grade);

// The parts of the car's model that take it from `stars` to one more; -1 when the configuration doesn't say.
int GetPartsForNextStar(const schema::Prefabs& prefabs, int stars);

}  // namespace zr
