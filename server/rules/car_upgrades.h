#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

// What levels and stars make of a car, by the configuration's tables.

namespace zr::schema {
struct CarUpgradeLevels;
struct CarUpgradeParametersLevel;
struct Prefabs;
}  // namespace zr::schema

namespace zr {

struct CarKind {
  schema::CarModel model = schema::CarModel::None;
  schema::CarRarity rarity = schema::CarRarity::Common;  // of the model's base skin
  schema::CarTier tier = schema::CarTier::None;
};

struct LevelsRange {
  int min = 0, max = 0;
};

inline constexpr int maxStars = 7;

// The parameters that grow with levels, in the order in which screens and team packets list them. Stars change all.
inline constexpr schema::UpgradeParameter upgradeParameters[] = {
    schema::UpgradeParameter::MaxSpeed, schema::UpgradeParameter::Acceleration,
    schema::UpgradeParameter::HandlingLossSpeedKmh, schema::UpgradeParameter::NitroPower,
    schema::UpgradeParameter::NitroDuration};

int GetMaxCarLevel(const schema::Prefabs& prefabs);  // at least 1

// The levels that a car can have, and the rows that tell what each of them takes.
LevelsRange GetCarLevelsRange(const schema::Prefabs& prefabs, const CarKind& car);
const std::vector<std::shared_ptr<schema::CarUpgradeLevels>>& GetLevelTable(const schema::Prefabs& prefabs,
                                                                            schema::CarRarity rarity);

// The value that the simulation drives with. Unknown models have 0.
float GetCarParameter(const schema::Prefabs& prefabs, const CarKind& car, schema::UpgradeParameter parameter,
                      int level, int stars);

// The levels on leaving which the parameter grows, one entry for each time. None for parameters that only stars change.
std::vector<int32_t> GetUpgradePlan(const schema::Prefabs& prefabs, schema::CarModel model,
                                    schema::UpgradeParameter parameter);
float GetUpgradeGain(const schema::Prefabs& prefabs, schema::CarModel model,
                     schema::UpgradeParameter parameter);

// The model's own plan, else that of the model None.
const schema::CarUpgradeParametersLevel& GetCarUpgradeParameters(const schema::Prefabs& prefabs,
                                                                 schema::CarModel model);
// The upgrades of the parameter that count at the level: those listed below it and inside the car's range.
int CountUpgradesReached(const schema::Prefabs& prefabs, const CarKind& car,
                         schema::UpgradeParameter parameter, int level);
// The share of every parameter's range that the stars add; none, with an error, for a wrong count or tier.
std::optional<double> TryToGetStarInfluence(const schema::Prefabs& prefabs, schema::CarTier tier, int stars);

}  // namespace zr
