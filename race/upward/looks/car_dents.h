/*
 * Passes dents and their removal to whatever draws a car's body, while Absent ignores both.
 */
#pragma once

#include "foundation/settings/collision_settings.h"
#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

class CarController;

// The visible damage of a car's body, answered by the car's looks.
class CarDents {
 public:
  virtual ~CarDents() = default;
  // The type is nested in CarVisualDamageSettings and can't be declared ahead, so the settings
  // header has to be included.
  virtual void AddDamage(CarController& car, const Vec3& worldPosition,
                         CarVisualDamageSettings::DamageType type, float areaSize, float damage,
                         float wholeCarMinDamage) = 0;
  virtual void ClearDamage(CarController& car) = 0;

  class Absent;
};

class CarDents::Absent : public CarDents {
 public:
  void AddDamage(CarController&, const Vec3&, CarVisualDamageSettings::DamageType, float, float,
                 float) override {}
  void ClearDamage(CarController&) override {}
};

}  // namespace zr
