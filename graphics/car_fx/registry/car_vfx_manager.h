/*
 * Gives other code one static way to reach the effects of cars, and reacts to cars that join or
 * leave the scene. Init subscribes to the events of CarController; from then on
 * OnCompleteInitialization ties a car's nitro to the boost handlers and OnCarDisabled unties it.
 * The getters hand out const references, so an effect keeps what it knows of a car in that car's
 * VfxData and not in itself.
 */
#pragma once

#include "foundation/startup/singletons.h"
#include "graphics/car_fx/driving/car_boost_effects.h"
#include "graphics/car_fx/driving/car_countdown_effect.h"
#include "graphics/car_fx/driving/car_drift_effect.h"
#include "graphics/car_fx/driving/car_zone_effects.h"
#include "graphics/car_fx/hits/car_ability_effects.h"
#include "graphics/car_fx/hits/car_explosion_effect.h"
#include "graphics/car_fx/hits/car_sparks_particles.h"
#include "graphics/car_fx/shaders/car_disolve.h"
#include "graphics/car_fx/shaders/car_ghost.h"
#include "graphics/car_fx/shaders/car_shield.h"
#include "platform/core/world_state.h"

namespace zr {

class VfxData;

// Holds one effect object for each kind of effect that a car can show, and wires the flames to the cars' nitro. An effect
// object has the prototypes of its kind and serves all cars of the scene. In a scene without a manager the getters give
// objects without prototypes, which show nothing.
class CarVfxManager : public SingletonDestructible<CarVfxManager> {
 public:
  using VfxData = zr::VfxData;

  static const CarDisolveEffect& DisolveEffect() { return Effect(&CarVfxManager::_disolveEffect); }
  static const CarBoostEffect& BoostEffect() { return Effect(&CarVfxManager::_boostEffect); }
  static const CarCountdownEffect& CountdownEffect() { return Effect(&CarVfxManager::_countdownEffect); }
  static const CarShieldEffect& ShieldEffect() { return Effect(&CarVfxManager::_shieldEffect); }
  static const CarNitroCollectEffect& NitroCollectEffect() {
    return Effect(&CarVfxManager::_nitroCollectEffect);
  }
  static const CarNitroMinigameEffect& NitroMinigameEffect() {
    return Effect(&CarVfxManager::_nitroMinigameEffect);
  }
  static const CarBottomSparkEffect& BottomSparkEffect() {
    return Effect(&CarVfxManager::_carBottomSparkEffect);
  }
  static const CarAbilityLightningEffect& AbilityLightningEffect() {
    return Effect(&CarVfxManager::_abilityLightningEffect);
  }
  static const CarAbilityMineEffect& AbilityMineEffect() {
    return Effect(&CarVfxManager::_abilityMineDropEffect);
  }
  static const CarAbilityGhostModeEffect& AbilityGhostModeEffect() {
    return Effect(&CarVfxManager::_abilityGhostModeEffect);
  }
  static const CarDriftEffect& DriftEffect() { return Effect(&CarVfxManager::_driftEffect); }
  static const CarCustomEffect& CustomEffect() { return Effect(&CarVfxManager::_customEffect); }
  // The type needs its namespace here, because inside the class this method's name hides it.
  static const zr::CarExplosionEffect& CarExplosionEffect() {
    return Effect(&CarVfxManager::_explosionEffect);
  }
  static const CarSpeedUpZoneEffect& SpeedUpZoneEffect() {
    return Effect(&CarVfxManager::_speedUpZoneEffect);
  }

  // The boost handlers serve two sources: the network processor on the server and for other cars,
  // the boost manager for the player's own car. A car is tied to one of them at a time, or its
  // flames would be switched twice.
  void OnBoostActivate(CarController& car) { _boostEffect.SetActive(car, true); }
  void OnBoostDeactivate(CarController& car) { _boostEffect.SetActive(car, false); }
  void OnBoostFail(CarController& car) { _boostEffect.SetFailed(car); }

  void Init() override;
  void OnBeforeDestroy() override;
  static void Describe(FieldTable& table);

 private:
  // Takes a pointer to the member, so that the check for a missing manager stands in one place.
  // What WorldState returns has to outlive the call, as the caller gets a reference to it.
  template <class T>
  static const T& Effect(T CarVfxManager::*member) {
    return Instance() ? (*Instance()).*member : WorldState<T>();
  }

  void OnCompleteInitialization(CarController& car);
  void OnCarDisabled(CarController& car);
  // Takes a Ref because the car may be gone after any of the waits; it is checked again after
  // each.
  Routine Rehearse(Ref<CarController> car);

  // Shared by the rehearsals of all cars, so that they take turns. If three cars wake in frame 50,
  // the first finds an older number and draws, while the others find 50 and wait for frame 51.
  int64_t _lastRehearsal = 0;  // its frame
  // Not in Describe, since it holds no prototypes: each car's CarDisolve has its own settings.
  CarDisolveEffect _disolveEffect;
  CarBoostEffect _boostEffect;
  CarCountdownEffect _countdownEffect;
  CarShieldEffect _shieldEffect;
  CarNitroCollectEffect _nitroCollectEffect;
  CarNitroMinigameEffect _nitroMinigameEffect;
  CarBottomSparkEffect _carBottomSparkEffect;
  CarAbilityLightningEffect _abilityLightningEffect;
  CarAbilityMineEffect _abilityMineDropEffect;
  CarAbilityGhostModeEffect _abilityGhostModeEffect;
  CarDriftEffect _driftEffect;
  CarCustomEffect _customEffect;
  zr::CarExplosionEffect _explosionEffect;
  CarSpeedUpZoneEffect _speedUpZoneEffect;
};

}  // namespace zr
