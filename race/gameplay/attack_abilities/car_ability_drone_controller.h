#pragma once

#include "race/gameplay/attack_abilities/drone_movement.h"
#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

class CarAbilityDroneEmitter;

// An attack drone. It flies to its slot over its car and hovers there; once it is sent, it chases a car, damages it and
// blows up. It also blows up when its target or its emitter is gone.
class CarAbilityDroneController : public PooledEffect {
 public:
  // --- settings ---
  DroneMovement atStart, overTheHost, destroyTheTarget;
  float damage = 10;
  float goForwardBeforeBack = 5;  // m/s along its car, added when it is sent
  Ref<PoolObject> explosion;      // template of an effect that ends by itself; may be none

  Ref<SceneObject> target;  // its slot, then the victim
  Ref<CarAbilityDroneEmitter> parent;

  void SetPositionAndVelocity(const Vec3& position, const Vec3& velocity);
  void ActivateDestroyMode();
  void BlowUp();

  void Activate() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Attack(const SceneObject& victimObject);

  DroneMovement::Motion _motion;
  DroneMovement CarAbilityDroneController::*_phase = &CarAbilityDroneController::atStart;
};

}  // namespace zr
