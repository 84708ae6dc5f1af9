/*
 * Reads top speed and end values from a class's acceleration curve, and picks the modifiers and
 * class limits that belong to a road surface and a car class. Top speed is the speed at which the
 * curve reaches zero acceleration, so it depends on the search in SpeedByAccel and is cached on
 * the asset. The surface settings are one shared object, loaded on first use. The Describe
 * functions give the field keys of the content files.
 */
#include "race/car/rating/car_tuning.h"

#include <stdexcept>

#include "foundation/maths/curve_extensions.h"
#include "platform/core/log.h"

namespace zr {

float AccelerationCurve::MaxSpeedInKmph() const {
  // The mark for an unknown speed is the lowest float and not 0, because 0 is a real result, for
  // example of a curve without keys. OnRestored brings the mark back; a curve changed in another
  // way keeps the old top speed.
  if (_maxSpeedKmph == unknown) _maxSpeedKmph = SpeedByAccel(0);
  return _maxSpeedKmph;
}

float AccelerationCurve::SpeedByAccel(float acceleration) const {
  constexpr float precision = 0.001f;
  constexpr int iterations = 50;
  // Evaluate goes from speed to acceleration, and this searches the other way. The result is in
  // km/h because the curve's time axis is.
  if (const auto speed = FindTimeByValue(accelOverSpeed, acceleration, precision, iterations)) return *speed;
  LogError("The acceleration curve {0} never reaches {1}", path, acceleration);
  const std::vector<CurveKey>& keys = accelOverSpeed.Keys();
  // A curve whose last key is 2 m/s² at 200 km/h never reaches 0, so its top speed becomes 200,
  // where its keys end.
  return keys.empty() ? 0 : keys.back().time;
}

float AccelerationCurve::InitialAccel() const {
  // The check comes first because front() of an empty vector is undefined.
  return accelOverSpeed.Keys().empty() ? 0 : accelOverSpeed.Keys().front().value;
}
float AccelerationCurve::CurveLimitInAccel() const {
  return accelOverSpeed.Keys().empty() ? 0 : accelOverSpeed.Keys().back().value;
}

const RoadSurfaceModifier& RoadSurfaceSettings::operator[](RoadSurfaceType type) const {
  switch (type) {
    case RoadSurfaceType::Street: return street;
    case RoadSurfaceType::Sand: return sand;
    case RoadSurfaceType::Water: return water;
    case RoadSurfaceType::Ice: return ice;
    case RoadSurfaceType::Mud: return mud;
    case RoadSurfaceType::Plastic: return plastic;
    case RoadSurfaceType::Glass: return glass;
    case RoadSurfaceType::Snow: return snow;
    case RoadSurfaceType::CrackedStreet: return crackedStreet;
    // A surface type without a case drives like the standard one, so a forgotten case shows up
    // neither as an error nor in the log.
    default: return standard;
  }
}

const RoadSurfaceEffects& RoadSurfaceSettings::GetMaxEffectFor(schema::CarClass carClass) const {
  switch (carClass) {
    case schema::CarClass::Racing: return maxEffectForRaceClass;
    case schema::CarClass::Sport:
    // Regular cars have no limits of their own and share those of the sport class.
    case schema::CarClass::Regular: return maxEffectForSportClass;
    case schema::CarClass::Muscle: return maxEffectForMuscleClass;
    case schema::CarClass::Truck: return maxEffectForTruckClass;
    default: throw std::invalid_argument("Wrong car class: " + ToText(carClass));
  }
}

const RoadSurfaceSettings& RoadSurfaceSettings::Current() {
  // The static is initialised once, at the first call, and later calls return the same object.
  // Default settings stand in when loading gives null, so the dereference below always has an
  // object.
  static const std::shared_ptr<RoadSurfaceSettings> current = [] {
    auto loaded = Resources::Load<RoadSurfaceSettings>("settings/cars/road_surfaces");
    return loaded ? loaded : std::make_shared<RoadSurfaceSettings>();
  }();
  return *current;
}

void AccelerationCurve::Describe(FieldTable& table) {
  table.Field("accelOverSpeed", &AccelerationCurve::accelOverSpeed);
}
void HandlingCurve::Describe(FieldTable& table) {
  table.Field("steeringSpeedFactorOverSpeedKmh", &HandlingCurve::steeringSpeedFactorOverSpeedKmh);
}
void RoadSurfaceEffects::Describe(FieldTable& table) {
  table.Field("acceleration", &RoadSurfaceEffects::acceleration)
      .Field("handling", &RoadSurfaceEffects::handling);
  table.Field("steering", &RoadSurfaceEffects::steering);
}
void RoadSurfaceModifier::Describe(FieldTable& table) {
  table.Field("surfaceFlotation", &RoadSurfaceModifier::surfaceFlotation)
      .Field("coeff", &RoadSurfaceModifier::coeff);
}
void RoadSurfaceSettings::Describe(FieldTable& table) {
  // A new surface needs a member, a key here and a case in operator[]; a new class limit needs the
  // same with GetMaxEffectFor.
  table.Field("maxEffectForTruckClass", &RoadSurfaceSettings::maxEffectForTruckClass);
  table.Field("maxEffectForMuscleClass", &RoadSurfaceSettings::maxEffectForMuscleClass);
  table.Field("maxEffectForRaceClass", &RoadSurfaceSettings::maxEffectForRaceClass);
  table.Field("maxEffectForSportClass", &RoadSurfaceSettings::maxEffectForSportClass);
  table.Field("street", &RoadSurfaceSettings::street).Field("sand", &RoadSurfaceSettings::sand);
  table.Field("water", &RoadSurfaceSettings::water).Field("ice", &RoadSurfaceSettings::ice);
  table.Field("mud", &RoadSurfaceSettings::mud).Field("plastic", &RoadSurfaceSettings::plastic);
  table.Field("glass", &RoadSurfaceSettings::glass).Field("snow", &RoadSurfaceSettings::snow);
  table.Field("crackedStreet", &RoadSurfaceSettings::crackedStreet)
      .Field("standard", &RoadSurfaceSettings::standard);
}

template struct Registered<AccelerationCurve>;
template struct Registered<HandlingCurve>;
template struct Registered<RoadSurfaceSettings>;

}  // namespace zr
