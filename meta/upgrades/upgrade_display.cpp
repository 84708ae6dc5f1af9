/*
 * Turns a car's parameters into the numbers, gains and bar fills that the upgrade screens show.
 * Max speed and acceleration keep their own unit and include the collection bonus; the others go
 * through CalculateParameter onto a common scale set by minMaxCoef. GetCarUpgradeParameter yields
 * a value and its gain on that footing, ValueText and GainText put them into words, and GetBarFill
 * places the value between the ends of its bar. GetParametersViewModel takes another path: it
 * works with unscaled values without the bonus and can fold several rows into one.
 */
#include "meta/upgrades/upgrade_display.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/cars/car_utils.h"

namespace zr {
namespace {

using schema::UpgradeParameter;
using StatRow = CarUpgradeSettings::CarStatData;

// Null when the settings have no such row. Callers that can't go on without it use StatRowOf,
// which throws.
const StatRow* FindStatRow(UpgradeParameter parameter) {
  return FindEntry(GameplaySettings::CarUpgrade().data, &StatRow::statType, parameter);
}

const StatRow& StatRowOf(UpgradeParameter parameter) {
  if (const StatRow* row = FindStatRow(parameter)) return *row;
  throw std::invalid_argument(Format("The CarUpgrade settings have no row for {0}", parameter));
}

// The one place that decides who skips the common scale. The value, the bonus and the ends of the
// bar all ask here, so they have to agree on the answer.
bool IsShownUnscaled(UpgradeParameter parameter) {
  return parameter == UpgradeParameter::MaxSpeed || parameter == UpgradeParameter::Acceleration;
}

// Nitro lasts two or three seconds, to which a level adds a few hundredths. On the common scale tenths do for it too.
bool ShowsHundredths(UpgradeParameter parameter, float value) {
  // On the common scale a value within its bounds is at least minMaxCoef.x, so a smaller one is
  // taken to be still in seconds.
  return parameter == UpgradeParameter::NitroDuration && value < GameplaySettings::CarUpgrade().minMaxCoef.x;
}

// Rounded as the player reads it.
double ShownNumber(UpgradeParameter parameter, float value) {
  constexpr float milesPerKilometre = 0.621371f;
  const int steps = ShowsHundredths(parameter, value) ? 100 : 10;
  // A speed of 100 km/h becomes 62.1371 mph, is rounded to 621 tenths and comes out as 62.1. A
  // nitro time of 2.346 shown in hundredths becomes 2.35.
  return RoundToInt(value * (parameter == UpgradeParameter::MaxSpeed ? milesPerKilometre : 1) *
                    float(steps)) /
         double(steps);
}

// The value chooses the decimals and the number is what gets printed. A gain is thus written as
// finely as the value that it belongs to, however small it is itself.
std::string NumberText(UpgradeParameter parameter, float value, double number) {
  return LocalizeNumber(Format(ShowsHundredths(parameter, value) ? "{0:0.00}" : "{0:0.0}", number));
}

float ValueWithBonus(schema::CarModel model, UpgradeParameter parameter, int level, int stars) {
  // Reads the model's default car, so the figure depends on model, level and stars and not on the
  // skin.
  return UpgradeManager::GetBaseParameterByLevel(CarUtils::GetDefaultBaseId(model), parameter, level, stars) +
         UpgradeDisplay::GetCarUpgradeParameterBonus(model, parameter);
}

// Handling is shown as the mean of its own parameter and the wheel base, of which more is worse.
float ScaledValue(const OwnedCar& car, const StatRow& row, float gain) {
  // The gain is added in the parameter's own unit, before scaling. For handling only this half of
  // the mean carries it, so a gain that is worth 4 on the scale shows as 2.
  const float scaled =
      UpgradeDisplay::CalculateParameter(car.GetParameter(row.statType) + gain, row.min, row.max);
  if (row.statType != UpgradeParameter::HandlingLossSpeedKmh) return scaled;
  const StatRow& wheelBase = StatRowOf(UpgradeParameter::WheelBase);
  return (scaled + UpgradeDisplay::CalculateParameter(car.GetParameter(UpgradeParameter::WheelBase),
                                                      wheelBase.max, wheelBase.min)) /
         2;
}

ParameterViewModel RowViewModel(const StatRow& row, const OwnedCar& car, int level, int stars,
                                bool upgradeDelta) {
  const float current = car.GetParameter(row.statType);
  const float target = UpgradeManager::GetBaseParameterByLevel(car.BaseId(), row.statType, level, stars);
  const float span = row.viewMax - row.viewMin;
  // addValue is the difference, while addProgress is the whole way to the target. On a bar from
  // 100 to 300 with a current 200 and a target 220, addValue is 20, progress 0.5 and addProgress
  // 0.6.
  return {.type = row.statType,
          .name = row.stateName,
          .value = current,
          .addValue = target - current,
          .progress = (current - row.viewMin) / span,
          .addProgress = (target - row.viewMin) / span,
          .showUpgradeDelta = upgradeDelta && target > current};
}

}  // namespace

float UpgradeDisplay::CalculateParameter(float value, float min, float max) {
  const Vec2 scale = GameplaySettings::CarUpgrade().minMaxCoef;
  // Equal bounds would divide by zero, so a range narrower than 1 counts as 1. With bounds of 100
  // and 300, a value of 200 lands halfway between scale.x and scale.y. Values outside the bounds
  // aren't clamped and land outside the scale.
  const float span = std::abs(max - min) < 1 ? 1 : max - min;
  return scale.x + (value - min) / span * (scale.y - scale.x);
}

float UpgradeDisplay::GetCarUpgradeParameter(const OwnedCar& car, UpgradeParameter parameter) {
  return IsShownUnscaled(parameter) ? ValueWithBonus(car.ModelId(), parameter, car.Level(), car.Stars())
                                    : ScaledValue(car, StatRowOf(parameter), 0);
}

UpgradeDisplay::ValueAndGain UpgradeDisplay::GetCarUpgradeParameter(int rowIndex, const OwnedCar& car) {
  // An index outside the settings' rows throws; a negative one turns into a huge size_t and throws
  // too.
  const StatRow& row = GameplaySettings::CarUpgrade().data.at(size_t(rowIndex));
  const float value = GetCarUpgradeParameter(car, row.statType);
  if (!UpgradeManager::IsCanUpgradeParameter(car.ModelId(), row.statType, car.Level())) return {value, 0};
  // The next value is worked out the same way as the present one, so the bonus cancels out and the
  // gain is in the unit that the player sees.
  const float next =
      IsShownUnscaled(row.statType)
          ? ValueWithBonus(car.ModelId(), row.statType, car.Level() + 1, car.Stars())
          : ScaledValue(car, row, UpgradeManager::GetCarUpgrageDeltaParameter(car.ModelId(), row.statType));
  return {value, next - value};
}

std::string UpgradeDisplay::ValueText(UpgradeParameter parameter, float value) {
  const std::string number = NumberText(parameter, value, ShownNumber(parameter, value));
  return parameter == UpgradeParameter::MaxSpeed ? number + " " + Localize("mph") : number;
}

std::string UpgradeDisplay::GainText(UpgradeParameter parameter, float value, float gain) {
  constexpr double leastShown = 0.01;
  // The difference of the two rounded numbers, so that the gain matches what the player will read
  // after the upgrade. In tenths, 10.04 plus 0.04 goes from 10.0 to 10.1 and shows 0.1, while
  // 10.01 plus 0.02 stays at 10.0 and gives an empty text.
  const double shown = ShownNumber(parameter, value + gain) - ShownNumber(parameter, value);
  // Compared with half of the smallest step and not with 0, as subtracting doubles may leave a
  // tiny remainder.
  return std::abs(shown) < leastShown / 2 ? "" : "+" + NumberText(parameter, value, shown);
}

// The ends of a bar are set in the parameter's own unit, so they go onto the common scale whenever its value does.
float UpgradeDisplay::GetBarFill(int rowIndex, float shownValue) {
  const StatRow& row = GameplaySettings::CarUpgrade().data.at(size_t(rowIndex));
  // An end that equals row.min lands on minMaxCoef.x, just as a value of row.min does.
  const auto shown = [&](float end) {
    return IsShownUnscaled(row.statType) ? end : CalculateParameter(end, row.min, row.max);
  };
  return InverseLerp(shown(row.viewMin), shown(row.viewMax), shownValue);
}

float UpgradeDisplay::GetCarUpgradeParameterBonus(schema::CarModel model, UpgradeParameter parameter) {
  // Parameters on the common scale get no bonus, so ValueWithBonus adds 0 for them.
  if (!IsShownUnscaled(parameter)) return 0;
  const auto type = parameter == UpgradeParameter::MaxSpeed ? schema::TCollectionBonusType::TopSpeed
                                                            : schema::TCollectionBonusType::Acceleration;
  // A scene without a city's bonus.
  return BonusManager::Instance().GetBonusProduct(model, SceneName::Init, type);
}

float UpgradeDisplay::GetMaxSpeedViewValueWithBonus(schema::CarModel model, int level, int stars) {
  return ValueWithBonus(model, UpgradeParameter::MaxSpeed, level, stars);
}

float UpgradeDisplay::GetAccelerationViewValueWithBonus(schema::CarModel model, int level, int stars) {
  return ValueWithBonus(model, UpgradeParameter::Acceleration, level, stars);
}

float UpgradeDisplay::GetAccelerationViewDeltaValue(float gain) {
  const StatRow& row = StatRowOf(UpgradeParameter::Acceleration);
  // The difference of two points on the scale, so its offset drops out. With a range of 10 and a
  // scale 80 wide, a gain of 0.5 gives 4.
  return CalculateParameter(row.min + gain, row.min, row.max) - CalculateParameter(row.min, row.min, row.max);
}

std::vector<ParameterViewModel> UpgradeDisplay::GetParametersViewModel(const OwnedCar& car, int level,
                                                                       int stars, bool upgradeDelta) {
  std::vector<ParameterViewModel> models;
  for (const StatRow& row : GameplaySettings::CarUpgrade().data) {
    // A hidden row gets no bar of its own but can still be folded into a visible one, since
    // FindStatRow doesn't look at the flag.
    if (!row.visible) continue;
    ParameterViewModel model = RowViewModel(row, car, level, stars, upgradeDelta);
    // Rows that are folded into this one add their values; the bar shows the mean of all.
    float rows = 1;
    for (UpgradeParameter folded : row.additionalStatType) {
      const StatRow* other = FindStatRow(folded);
      // A folded parameter without a row is passed over and not counted, so it doesn't pull the
      // mean down.
      if (!other) continue;
      const ParameterViewModel part = RowViewModel(*other, car, level, stars, upgradeDelta);
      model.value += part.value;
      model.addValue += part.addValue;
      model.progress += part.progress;
      model.addProgress += part.addProgress;
      // One part that gains is enough to show the gain for the whole row.
      model.showUpgradeDelta |= part.showUpgradeDelta;
      rows++;
    }
    // Only the bar is averaged: fills of 0.4 and 0.6 give 0.5, while value and addValue stay sums.
    model.progress /= rows;
    model.addProgress /= rows;
    models.push_back(std::move(model));
  }
  return models;
}

std::vector<ParameterViewModel> UpgradeDisplay::GetParametersViewModel(const OwnedCar& car) {
  // The car's present level and stars serve as the target, and the false keeps the gain from being
  // shown.
  return GetParametersViewModel(car, car.Level(), car.Stars(), false);
}

}  // namespace zr
