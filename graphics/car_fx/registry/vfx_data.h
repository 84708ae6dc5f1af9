#pragma once

#include <vector>

#include "graphics/car_fx/driving/car_zone_effects.h"
#include "graphics/car_fx/registry/car_pool_vfx.h"
#include "race/car/controller/car_controller.h"

namespace zr {

class CarDisolve;
class CarGhost;
class CarProjectedShadow;
class CarShield;
class CarWheelsFrictionVfx;
class DriftWheelVfx;
class OverrevExhaustEffect;
class SplineShadingController;
class VFXParticlesController;

// What one car shows at the moment. The effect objects of the CarVfxManager serve all cars and keep each car's state
// here. It lasts as long as the car's object, across respawns; the instances that it names belong to the object pool.
class VfxData : public Component {
 public:
  struct Abilities {
    Ref<CarPoolVfxWithTimer> lightningCharge, lightningBolt, mineExplosion;

    static Abilities Create() { return {}; }
  };

  Ref<CarDisolve> disolveEffect;  // this and the next two may be none
  Ref<CarGhost> ghostEffect;
  Ref<CarProjectedShadow> shadowEffect;
  Ref<CarShield> shield;
  std::vector<Ref<CarPoolVfx>> boostVfx;
  std::vector<Ref<OverrevExhaustEffect>> overrevExhaust;
  std::vector<Ref<VFXParticlesController>> wheelSmoke;
  Ref<SplineShadingController> splineShading;
  Ref<CarPoolVfx> nitroCollect, nitroMinigame;
  std::vector<Ref<CarPoolVfx>> bottomSparkEffect;
  Abilities abilities = Abilities::Create();
  std::vector<Ref<DriftWheelVfx>> driftReleaseVfx, overDriftVfx;
  Ref<CarWheelsFrictionVfx> frictionVfx;  // stays none: that effect is found by the car's root object
  std::vector<Ref<CarPoolVfxWithTimer>> customVfx;
  CarSpeedUpZoneEffect::EffectData speedUpZoneVfx;

  Routine boostFailFlash, nitroCollectEnd, nitroMinigameEnd;  // each removes its effect after a while

  static VfxData& Create(CarController& car);
  static VfxData& Of(CarController& car);  // creates it for a car that has none

  // Whether the car is switched off, wrecked or faded out, and so has to lose its effects.
  static bool IsSpent(const CarController& car);
  static bool HasFadedOut(const CarController& car);  // its race is over, but its driver goes on unseen

  // Calls `visit` for the living cars and then for the wrecks.
  template <class Visit>
  static void ForAllCars(Visit visit) {
    for (CarController* car : CarController::Instances()) visit(*car);
    for (CarController* car : CarController::DestroyedInstances()) visit(*car);
  }

  Routine Run(Routine routine);  // on the car; nothing while that is switched off
  void ReleaseAll();             // for a car that leaves the race; particles that are under way outlive it
};

}  // namespace zr
