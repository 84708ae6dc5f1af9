#pragma once

#include "graphics/car_fx/registry/car_pool_vfx.h"

namespace zr {

// The charge, the bolt and the stray bolts of the lightning ability.
class CarAbilityLightningEffect {
 public:
  bool HaveChargeVfx(const CarController& car) const;
  bool HaveBoltVfx(const CarController& car) const;
  void ActivateCharge(CarController& car) const;
  void ActivateBolt(CarController& car) const;
  void ActivateBolt(const Vec3& position, const Quat& rotation) const;
  void ActivateMiss(CarController& car) const;  // bolts that hit the road ahead of it
  static void Describe(FieldTable& table);

 private:
  static Routine Miss(Ref<CarController> car, Ref<CarPoolVfxWithTimer> prototype, float delay, float seconds);

  Ref<CarPoolVfxWithTimer> _lightningBoltVfx, _lightningChargeVfx, _lightningBoltCarMissVfx;
  float _boltDuration = 1, _missDuration = 0.5f, _missDelayMax = 0.3f;  // seconds
  int _missVfxCountDesired = 0;
};

// The puff behind a car that lays a mine, and the blast on one that runs over it.
class CarAbilityMineEffect {
 public:
  void ActivateDrop(CarController& car) const;
  void ActivateExplosion(CarController& car) const;
  static void Describe(FieldTable& table);

 private:
  Ref<CarPoolVfxWithTimer> _dropVfx, _explosionVfx;
  float _offsetFromCarCenter = 2;  // metres backwards
};

}  // namespace zr
