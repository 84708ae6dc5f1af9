#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/localization/localization.h"
#include "foundation/startup/singletons.h"
#include "meta/upgrades/upgrade_part_type.h"
#include "meta/upgrades/upgrade_price.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"
#include "server/rules/upgrade_costs.h"

namespace zr {

class OwnedCar;

// What levels and stars make of the catalogue's cars, what they cost, and whether the player can have the next one.
// The formulas are those of server/rules/, which the game server shares; this applies them to the current configuration,
// the catalogue and the inventory. It keeps no tables, so a new configuration holds at once. The server alone raises
// levels and stars. How parameters are shown is in upgrade_display.h.
class UpgradeManager : public SingletonDontdestroy<UpgradeManager> {
 public:
  using Parameter = schema::UpgradeParameter;
  struct LevelUpgradeCost {
    int level = 0;       // that the car leaves
    std::string itemId;  // in lower case; materials go by their grade
    int count = 0;
  };

  struct PartsForCar {
    int parts = 0, gears = 0;
  };

  // --- settings: the text keys of the things that upgrades cost ---
  LocalizationEnum<schema::ClassMaterial> classMaterialToLocale;
  LocalizationEnum<schema::TierBlueprint> tierBlueprintToLocale;
  LocalizationEnum<schema::Tool> toolToLocale;

  // --- set by the upgrade lesson, read by the garage screens ---
  bool isTutorial = false;
  bool showFingerOnSelectButton = false;

  // --- levels and parameters ---
  static int MaxCarLevel();
  // 0 to 0 without a base car.
  static LevelsRange GetCarLevelsRange(schema::CarModel model, schema::CarTier tier);
  static int GetMinLevel(schema::CarModel model, schema::CarTier tier) {
    return GetCarLevelsRange(model, tier).min;
  }
  static float GetBaseParameterByLevel(schema::CarModel model, schema::CarTier tier, Parameter type,
                                       int level, int stars);
  static float GetBaseParameterByLevel(schema::CarBaseId baseId, Parameter type, int level, int stars);

  // --- the plan: which parameter grows on leaving which level ---
  static std::vector<int32_t> GetCarUpgrageParameter(schema::CarModel model, Parameter type);  // the levels
  // The gain of one upgrade.
  static float GetCarUpgrageDeltaParameter(schema::CarModel model, Parameter type);
  // How many upgrades count at the level.
  static int GetCarCountUpgrageParametersByLevel(schema::CarModel model, schema::CarTier tier, Parameter type,
                                                 int level);
  // The same without a lower bound, and 0 for a model that the profile has no upgrades of.
  static int GetCurrentCarParameterUpgradesCount(schema::CarModel model, Parameter type, int level);
  // What leaving exactly this level brings.
  static int GetCountUpgradesForParameter(schema::CarModel model, Parameter type, int level);
  static int GetCountUpgradesForParameter(schema::CarBaseId baseId, Parameter type, int level);
  // One entry each.
  static std::vector<Parameter> GetCarUpgrageParametersByLevel(schema::CarModel model, int level);
  static bool IsCanUpgradeParameter(schema::CarModel model, Parameter type, int level) {
    return GetCountUpgradesForParameter(model, type, level) > 0;
  }
  static bool IsHasParametersForUpgrade(schema::CarModel model, int level) {
    return !GetCarUpgrageParametersByLevel(model, level).empty();
  }

  // --- prices ---
  static UpgradePrice GetLevelUpPrice(schema::CarModel model, int level);  // with what the player holds now
  // Also when the level has no price.
  static bool EnoughResourcesToLevelUp(schema::CarModel model, int level);
  static std::shared_ptr<schema::CarUpgradeLevels> GetCostCarUpgradeByLevel(schema::CarModel model,
                                                                            schema::CarTier tier, int level);
  static int GetPartsForNextStar(int stars);  // -1 when the configuration doesn't say
  // The parts that the car's remaining stars still need; negative for a surplus, and -1 without any star prices.
  static int GetMaxUpgradePartsCount(const OwnedCar& car);
  // What the car gets for universal parts: its own, as many as it needs, and the server's price for the rest.
  static PartsForCar ConvertParts(const OwnedCar& car, int count);
  // Every item of every level's price. Read once, so a later configuration doesn't change it.
  static const std::vector<LevelUpgradeCost>& GetUpgradeLevelsCost();
  // The first and the last level that a car reaches by spending the item, which has to be named like a member of
  // `kind` (ClassMaterial, TierBlueprint or Tool). 0 to 0 when no level takes it.
  static LevelsRange TryFindResourceLevelsRange(const EnumInfo& kind, std::string_view itemId);

  // --- what the player can do now ---
  static bool CanUpgradeLevel(const OwnedCar& car, bool checkCost);
  static bool CanUpgradeStar(const OwnedCar& car, bool checkCost);
  static bool IsAnyUpgradesAvailable(const OwnedCar& car) {
    return CanUpgradeLevel(car, true) || CanUpgradeStar(car, true);
  }
  static bool IsAnyUpgradeLeft(const OwnedCar& car) {  // whatever it costs
    return CanUpgradeLevel(car, false) || CanUpgradeStar(car, false);
  }
  static int GetCountUpgradesAvailableForProfileCars();  // each model counts once
  static bool IsAnyUpgradeAvailableForProfileCars() { return GetCountUpgradesAvailableForProfileCars() > 0; }

  void Init() override;
  void LateInit() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
