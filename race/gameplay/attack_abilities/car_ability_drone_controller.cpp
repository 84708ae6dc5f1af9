/*
 * Flies a pooled drone by stepping one of three movements each frame, with _phase naming the
 * current one. Arrival leads from the start phase to hovering; ActivateDestroyMode can switch to
 * the chase from either, and arrival then means the attack. The emitter supplies target and
 * parent, and BlowUp clears both, which is how the emitter notices a lost drone.
 */
#include "race/gameplay/attack_abilities/car_ability_drone_controller.h"

#include "platform/core/time.h"
#include "race/gameplay/attack_abilities/car_ability_drone_emitter.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

void CarAbilityDroneController::Activate() {
  _motion = {Object().Position(), {}, {}};
  // A pointer to member names a field, not an address, so each drone steps its own movements.
  _phase = &CarAbilityDroneController::atStart;
  for (DroneMovement* phase : {&atStart, &overTheHost, &destroyTheTarget}) phase->Reset();
  PooledEffect::Activate();
}

// Must follow Activate, which zeroes the velocity. _motion is set as well as the object, because
// OnFrame overwrites the object's position from it.
void CarAbilityDroneController::SetPositionAndVelocity(const Vec3& position, const Vec3& velocity) {
  _motion = {position, velocity, {}};
  Object().SetPosition(position);
}

void CarAbilityDroneController::ActivateDestroyMode() {
  // Adds to the current velocity: a drone moving at 20 m/s along the car leaves at 25 with the
  // default of 5.
  _motion.velocity += parent->Object().Forward() * goForwardBeforeBack;
  _phase = &CarAbilityDroneController::destroyTheTarget;
}

// A car that waits in the car pool is gone, too.
void CarAbilityDroneController::OnFrame() {
  if (!target || !target->IsActiveInHierarchy() || !parent || !parent->IsActiveAndEnabled()) return BlowUp();
  const bool hasArrived = (this->*_phase).Step(_motion, target->Position(), Time::Delta());
  Object().SetPosition(_motion.position);
  // A zero facing gives no direction to look along, so the drone keeps its rotation.
  if (_motion.facing != Vec3()) Object().SetRotation(Quat::LookAlong(_motion.facing, parent->Object().Up()));

  if (!hasArrived) return;
  if (_phase == &CarAbilityDroneController::destroyTheTarget)
    Attack(*target);
  else
    _phase = &CarAbilityDroneController::overTheHost;
}

void CarAbilityDroneController::Attack(const SceneObject& victimObject) {
  if (const Ref<Collidable> victim = victimObject.Get<Collidable>()) {
    if (!(victim->ShieldAbility() && victim->ShieldAbility()->IsPointShielded(_motion.position)))
      parent->DealDamage(*victim, damage);
    // Released even if the shield held, so that another drone can be sent at this car.
    parent->ReleaseTarget(victim->GetCarController());
  }
  BlowUp();
}

void CarAbilityDroneController::BlowUp() {
  if (const Ref<PoolObject> effect = explosion ? SceneObjectPool::Create(explosion) : nullptr) {
    // Placed before it is activated, so the effect starts where the drone was.
    effect->Object().SetPose(Object().Position(), Object().Rotation());
    effect->Activate();
  }
  target = {};
  parent = {};
  Deactivate();
}

void CarAbilityDroneController::Describe(FieldTable& table) {
  using T = CarAbilityDroneController;
  table.Field("atStart", &T::atStart)
      .Field("overTheHost", &T::overTheHost)
      .Field("destroyTheTarget", &T::destroyTheTarget);
  table.Field("damage", &T::damage)
      .Field("goForwardBeforeBack", &T::goForwardBeforeBack)
      .Field("explosion", &T::explosion);
}
template struct Registered<CarAbilityDroneController>;

}  // namespace zr
