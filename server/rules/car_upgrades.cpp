/*
 * Works out a car's parameters from the configuration's tables. GetCarParameter takes the point in
 * the parameter's range that the model's row gives, adds a share of the range for stars, then one
 * equal gain for each upgrade that the level has passed. parameterColumns tells which columns
 * belong to a parameter, so the functions share one lookup. The car's rarity and tier decide which
 * levels exist, and upgrades outside them don't count. Missing rows give zero, an empty list or a
 * fallback plan.
 */
#include "server/rules/car_upgrades.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/maths/maths.h"
#include "schema/rows.h"
#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"

namespace zr {

using schema::CarUpgradeParametersLevel;
using schema::Field;
using schema::UpgradeParameter;
using schema::UpgradeParameterCar;

namespace {

// Where the tables keep what belongs to one parameter.
struct ParameterColumns {
  UpgradeParameter parameter;
  Field<double> UpgradeParameterCar::*fraction;  // 0..1 of the parameter's range
  // none: it doesn't grow with levels.
  Field<std::vector<int32_t>> CarUpgradeParametersLevel::*levels = nullptr;
  Field<double> CarUpgradeParametersLevel::*delta = nullptr;  // over all those levels
};

// A parameter that grows with levels needs both pointers: GetUpgradeGain tests only levels before
// it reads delta. Parameters left out of the table are unsupported, and ColumnsOf gives null for
// them.
constexpr ParameterColumns parameterColumns[] = {
    {UpgradeParameter::MaxSpeed, &UpgradeParameterCar::maxSpeed, &CarUpgradeParametersLevel::levelsMaxSpeed,
     &CarUpgradeParametersLevel::deltaMaxSpeed},
    {UpgradeParameter::Acceleration, &UpgradeParameterCar::acceleration,
     &CarUpgradeParametersLevel::levelsAcceleration, &CarUpgradeParametersLevel::deltaAcceleration},
    {UpgradeParameter::HandlingLossSpeedKmh, &UpgradeParameterCar::handlingSpeedFactor,
     &CarUpgradeParametersLevel::levelsVelocitySlow, &CarUpgradeParametersLevel::deltaVelocitySlow},
    {UpgradeParameter::NitroPower, &UpgradeParameterCar::nitroPower,
     &CarUpgradeParametersLevel::levelsNitroPower, &CarUpgradeParametersLevel::deltaNitroPower},
    {UpgradeParameter::NitroDuration, &UpgradeParameterCar::nitroDuration,
     &CarUpgradeParametersLevel::levelsNitroDuration, &CarUpgradeParametersLevel::deltaNitroDuration},
    {UpgradeParameter::WheelBase, &UpgradeParameterCar::wheelBase},
    {UpgradeParameter::NitroRestoreTime, &UpgradeParameterCar::nitroRestoreTime},
    {UpgradeParameter::Flotation, &UpgradeParameterCar::flotation},
    {UpgradeParameter::Power, &UpgradeParameterCar::power},
    {UpgradeParameter::NitroActiveRestoreTime, &UpgradeParameterCar::nitroActiveRestoreTime},
};

const ParameterColumns* ColumnsOf(UpgradeParameter parameter) {
  auto found = std::ranges::find(parameterColumns, parameter, &ParameterColumns::parameter);
  return found == std::end(parameterColumns) ? nullptr : found;
}

}  // namespace

const CarUpgradeParametersLevel& GetCarUpgradeParameters(const schema::Prefabs& prefabs,
                                                         schema::CarModel model) {
  // Static because the function returns a reference, which must stay valid after the call.
  static const CarUpgradeParametersLevel none;
  auto plan = FindRow(prefabs.upgradeCarParametersLevels, &CarUpgradeParametersLevel::carModel, model);
  if (!plan)
    plan = FindRow(prefabs.upgradeCarParametersLevels, &CarUpgradeParametersLevel::carModel,
                   schema::CarModel::None);
  return plan ? *plan : none;
}

std::optional<double> TryToGetStarInfluence(const schema::Prefabs& prefabs, schema::CarTier tier, int stars) {
  using Row = schema::StarsInfluence;
  // Star 1 is at index 0, so 3 stars read s3. The check below keeps the index inside the array,
  // which has to grow along with maxStars.
  constexpr Field<double> Row::*columns[] = {&Row::s1, &Row::s2, &Row::s3, &Row::s4,
                                             &Row::s5, &Row::s6, &Row::s7};
  if (stars < 1 || stars > maxStars) {
    LogError("Wrong stars number (must be between 1 and 7): {0}", stars);
    return std::nullopt;
  }
  if (auto row = FindRow(prefabs.starInfluences, &Row::tier, tier)) return *((*row).*columns[stars - 1]);
  LogError("Can't get star influence data for tier: {0}", tier);
  return std::nullopt;
}

int GetMaxCarLevel(const schema::Prefabs& prefabs) {
  // Only the common table is read; without rows the answer is 1.
  int highest = 1;
  for (const auto& row : prefabs.upgradeCarCommonLevels) highest = std::max(highest, *row->level);
  return highest;
}

const std::vector<std::shared_ptr<schema::CarUpgradeLevels>>& GetLevelTable(const schema::Prefabs& prefabs,
                                                                            schema::CarRarity rarity) {
  // Rarities other than Epic and Rare share the common table.
  return rarity == schema::CarRarity::Epic   ? *prefabs.upgradeCarEpicLevels
         : rarity == schema::CarRarity::Rare ? *prefabs.upgradeCarRareLevels
                                             : *prefabs.upgradeCarCommonLevels;
}

LevelsRange GetCarLevelsRange(const schema::Prefabs& prefabs, const CarKind& car) {
  const auto& table = GetLevelTable(prefabs, car.rarity);
  if (table.empty()) return {};
  // If no row fits the tier, the range stays 15 to 0. No level lies in it, so CountUpgradesReached
  // finds nothing.
  LevelsRange range{15, 0};
  for (const auto& row : table) {
    // A row of tier None holds for every tier.
    if (row->tier != car.tier && row->tier != schema::CarTier::None) continue;
    range = {std::min(range.min, int(row->level)), std::max(range.max, int(row->level))};
  }
  return range;
}

std::vector<int32_t> GetUpgradePlan(const schema::Prefabs& prefabs, schema::CarModel model,
                                    UpgradeParameter parameter) {
  const ParameterColumns* columns = ColumnsOf(parameter);
  if (!columns || !columns->levels) return {};
  return *(GetCarUpgradeParameters(prefabs, model).*columns->levels);
}

float GetUpgradeGain(const schema::Prefabs& prefabs, schema::CarModel model, UpgradeParameter parameter) {
  const ParameterColumns* columns = ColumnsOf(parameter);
  if (!columns || !columns->levels) return 0;
  const CarUpgradeParametersLevel& plan = GetCarUpgradeParameters(prefabs, model);
  // The delta covers the whole plan: 12 over four entries gives 3 for each. The max avoids
  // dividing by zero when the plan is empty.
  return float((plan.*columns->delta) / double(std::max<size_t>(1, (plan.*columns->levels).size())));
}

int CountUpgradesReached(const schema::Prefabs& prefabs, const CarKind& car, UpgradeParameter parameter,
                         int level) {
  const LevelsRange levels = GetCarLevelsRange(prefabs, car);
  return int(std::ranges::count_if(GetUpgradePlan(prefabs, car.model, parameter), [&](int32_t at) {
    // An upgrade counts once its level has been left, hence level - 1. With the plan 1, 3, 3, 5, a
    // range of 1 to 10 and level 4, the bound is 3 and three entries count, the repeated one
    // twice.
    return at >= levels.min && at <= std::min(levels.max, level - 1);
  }));
}

float GetCarParameter(const schema::Prefabs& prefabs, const CarKind& car, UpgradeParameter parameter,
                      int level, int stars) {
  auto own = FindRow(prefabs.upgradeParametersByCarModel, &UpgradeParameterCar::carModel, car.model);
  if (!own) {
    LogError(
        "UpgradeManager: GetBaseParameterByLevel: car model [{0}] is ABSENT in prefab UpgradeParametersByCarModel! ",
        car.model);
    return 0;
  }
  auto range =
      FindRow(prefabs.upgradeParametersBase, &schema::UpgradeParameterSettings::parameter, parameter);
  const ParameterColumns* columns = ColumnsOf(parameter);
  if (!range || !columns) {
    LogError("Unsupported param type: {0}!", int(parameter));
    return 0;
  }

  double fraction = (*own).*columns->fraction;
  // A fraction of zero or less means the top of the range for this parameter.
  if (parameter == UpgradeParameter::NitroActiveRestoreTime && fraction <= 0) fraction = 1;
  const double span = range->max - range->min;
  float value = float(range->min + span * fraction);
  // Rounded before the stars and levels are added, so their shares keep their fractions.
  if (parameter == UpgradeParameter::Flotation) value = Round(value);
  // A wrong star count or tier costs only the stars' share. With a range of 100 to 200, a fraction
  // of 0.5, a star share of 0.1 and two upgrades of 3, the result is 150 + 10 + 6 = 166.
  value += float(TryToGetStarInfluence(prefabs, car.tier, stars).value_or(0) * span);
  return value + GetUpgradeGain(prefabs, car.model, parameter) *
                     float(CountUpgradesReached(prefabs, car, parameter, level));
}

}  // namespace zr
