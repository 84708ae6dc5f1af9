#pragma once

#include <string>
#include <vector>

#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

namespace zr {

class OwnedCar;

// One row of the upgrade screen. Values are the parameter's own, without scale or bonus.
struct ParameterViewModel {
  schema::UpgradeParameter type = schema::UpgradeParameter::MaxSpeed;
  std::string name;  // a text key
  float value = 0;
  float addValue = 0;     // what the other level and stars would add
  float progress = 0;     // of the bar, 0 to 1
  float addProgress = 0;  // where the bar would then end
  bool showUpgradeDelta = false;
};

// A car's parameters as the garage shows them, by the rows of the CarUpgrade settings. Top speed and acceleration are
// shown as they are, with the collections' bonus; the others on a common scale. Asking for a parameter that has no row
// throws.
class UpgradeDisplay {
 public:
  struct ValueAndGain {
    float value = 0;
    float delta = 0;  // at the next level
  };

  static float CalculateParameter(float value, float min, float max);  // its place on the common scale
  static float GetCarUpgradeParameter(const OwnedCar& car, schema::UpgradeParameter parameter);
  static ValueAndGain GetCarUpgradeParameter(int rowIndex, const OwnedCar& car);
  // A value as players read it; the top speed in miles per hour, as in the race.
  static std::string ValueText(schema::UpgradeParameter parameter, float value);
  // The difference of the two texts; empty without one.
  static std::string GainText(schema::UpgradeParameter parameter, float value, float gain);
  // The share of its bar that a value of GetCarUpgradeParameter fills, 0 to 1.
  static float GetBarFill(int rowIndex, float shownValue);
  static float GetCarUpgradeParameterBonus(schema::CarModel model, schema::UpgradeParameter parameter);
  static float GetMaxSpeedViewValueWithBonus(schema::CarModel model, int level, int stars);
  static float GetAccelerationViewValueWithBonus(schema::CarModel model, int level, int stars);
  static float GetAccelerationViewDeltaValue(float gain);  // how far a gain moves along the common scale

  // The visible rows, comparing the car as it is with the car at another level and star count.
  static std::vector<ParameterViewModel> GetParametersViewModel(const OwnedCar& car, int level, int stars,
                                                                bool upgradeDelta);
  static std::vector<ParameterViewModel> GetParametersViewModel(const OwnedCar& car);
};

}  // namespace zr
