/*
 * Builds the figures that a race needs from a car in the profile. CarStats::Of starts from the
 * defaults in the header and overwrites them with what the car and the remote configuration
 * provide, so a missing value leaves its default in place. LaunchDataOf adds the launch settings
 * of the model as shared, read-only data.
 */
#include "race/car/rating/car_stats.h"

#include "foundation/settings/race_settings.h"
#include "schema/types/cars.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"

namespace zr {
namespace {

// Null when the model has no settings of its own, which leaves launchData empty.
std::shared_ptr<const MinigameCarLaunchData> LaunchDataOf(schema::CarModel model) {
  const std::shared_ptr<schema::TMinigameCarLaunchSettings> settings = CarInfo::MinigameCarLaunch(model);
  if (!settings) return nullptr;
  auto data = std::make_shared<MinigameCarLaunchData>();
// Needs the same field name on both sides; the cast narrows the schema's number to float.
#define COPY(field) data->field = static_cast<float>(settings->field)
  COPY(zoneLimitBad);
  COPY(zoneLimitGood);
  COPY(zoneLimitPerfect);
  COPY(riseSpeed);
  COPY(fallSpeed);
  COPY(startupAccel);
  COPY(startupDuration);
  COPY(accelFactorBad);
  COPY(accelFactorGood);
  COPY(accelFactorPerfectFalling);
  COPY(accelFactorPerfectRising);
  COPY(accelFactorOverrev);
#undef COPY
  return data;
}

}  // namespace

CarStats CarStats::Of(const OwnedCar& car) {
  using Parameter = schema::UpgradeParameter;
  // A further upgrade parameter needs just a row here and a float member.
  static constexpr std::pair<Parameter, float CarStats::*> parameters[] = {
      {Parameter::WheelBase, &CarStats::wheelBase},
      {Parameter::Flotation, &CarStats::flotation},
      {Parameter::NitroRestoreTime, &CarStats::nitroRestoreTime},
      {Parameter::NitroActiveRestoreTime, &CarStats::nitroActiveRestoreTime},
      {Parameter::NitroDuration, &CarStats::nitroDuration},
      {Parameter::NitroPower, &CarStats::nitroPower},
      {Parameter::Power, &CarStats::power},
      {Parameter::HandlingLossSpeedKmh, &CarStats::handlingLossSpeedKmh},
      {Parameter::MaxSpeed, &CarStats::maxSpeed},
      {Parameter::Acceleration, &CarStats::acceleration},
  };
  CarStats stats;
  stats.baseId = car.BaseId();
  stats.model = car.ModelId();
  stats.carClass = car.data->carClass;
  stats.pseudoCarClass = car.data->pseudoCarClass;
  stats.isAlive = car.IsAlive();
  // 0 counts as not configured: a car without a maxSpeed keeps 200.
  for (auto [parameter, member] : parameters)
    if (const float value = car.GetParameter(parameter); value != 0) stats.*member = value;
  // Without a configured range, 0 to 10 stays.
  if (const auto range = RemotePrefabsManager::GetUpgradeParameters(Parameter::Flotation)) {
    stats.flotationMin = static_cast<float>(range->min);
    stats.flotationMax = static_cast<float>(range->max);
  }
  // Needs stats.model, so it has to follow the lines that set it.
  stats.launchData = LaunchDataOf(stats.model);
  return stats;
}

}  // namespace zr
