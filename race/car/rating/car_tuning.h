#pragma once

#include <limits>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"
#include "race/track/road_surface_type.h"
#include "schema/enumerations/common.h"

namespace zr {

// What gives the cars of each class their way of driving, and each road surface its. Files in content/settings/cars/.

// Forward acceleration (m/s²) over speed (km/h): crosses 0 at the car's top speed.
class AccelerationCurve : public Asset {
 public:
  Curve accelOverSpeed;

  float AccelBySpeedInMps(float speed) const { return accelOverSpeed.Evaluate(speed * 3.6f); }
  float MaxSpeedInKmph() const;                  // worked out once
  float SpeedByAccel(float acceleration) const;  // km/h
  float InitialAccel() const;                    // of the first key
  float CurveLimitInAccel() const;               // of the last key
  void OnRestored() override { _maxSpeedKmph = unknown; }
  static void Describe(FieldTable& table);

 private:
  static constexpr float unknown = std::numeric_limits<float>::lowest();
  mutable float _maxSpeedKmph = unknown;
};

class HandlingCurve : public Asset {
 public:
  Curve steeringSpeedFactorOverSpeedKmh;
  float GetSteeringSpeed(float speedKmh) const { return steeringSpeedFactorOverSpeedKmh.Evaluate(speedKmh); }
  static void Describe(FieldTable& table);
};

// The handling of one car: its class's curve, shifted by its upgrades.
class CarHandlingProcessor {
 public:
  std::shared_ptr<HandlingCurve> handlingCurve;

  void Init(float handlingOffsetKmph) { _handlingOffsetKmph = handlingOffsetKmph; }
  float GetSteeringFactor(float speedKmh) const {
    return handlingCurve ? handlingCurve->GetSteeringSpeed(speedKmh - _handlingOffsetKmph) : 1;
  }

 private:
  float _handlingOffsetKmph = 0;
};

// How much a surface slows a car, and takes of its steering, over how far the surface is beyond what the car crosses.
struct RoadSurfaceEffects {
  Curve acceleration = Curve::Linear(0, 0, 1, 1), handling = Curve::Linear(0, 0, 1, 1),
        steering = Curve::Linear(0, 0, 1, 1);
  static void Describe(FieldTable& table);
};

struct RoadSurfaceModifier {
  int surfaceFlotation = 1;  // how deep or loose it is
  RoadSurfaceEffects coeff;

  // The car's flotation, and its class's largest effect at its initial acceleration.
  float GetEffect(const Curve& effect, const Curve& largest, float flotation, float initialAccel) const {
    float beyond = (static_cast<float>(surfaceFlotation) - flotation) / static_cast<float>(surfaceFlotation);
    return effect.Evaluate(beyond * largest.Evaluate(initialAccel));
  }
  static void Describe(FieldTable& table);
};

class RoadSurfaceSettings : public Asset {
 public:
  RoadSurfaceEffects maxEffectForTruckClass, maxEffectForMuscleClass, maxEffectForRaceClass,
      maxEffectForSportClass;
  RoadSurfaceModifier street, sand, water, ice, mud, plastic, glass, snow, crackedStreet, standard;

  const RoadSurfaceModifier& operator[](RoadSurfaceType type) const;
  // Throws for a class that no race car belongs to.
  const RoadSurfaceEffects& GetMaxEffectFor(schema::CarClass carClass) const;
  static const RoadSurfaceSettings& Current();  // of all roads
  static void Describe(FieldTable& table);
};

}  // namespace zr
