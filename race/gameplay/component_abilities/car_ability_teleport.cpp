/*
 * Takes a teleport request by stepping from IDLE to VALIDATE, and answers a request it cannot take
 * with the failure signal and an effect. Setup returns it to IDLE.
 */
#include "race/gameplay/component_abilities/car_ability_teleport.h"

#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

void CarAbilityTeleport::Setup() {
  _teleportFSMState = TeleportFSMState::IDLE;
  effect->Object().SetActive(false);
}

void CarAbilityTeleport::Apply() {
  // A request is taken silently: neither onAbilityApplied nor the base's active flag is touched. A
  // kinematic body fails even from IDLE.
  if (_teleportFSMState == TeleportFSMState::IDLE && !Car().GetCollidable()->Rigidbody()->isKinematic) {
    _teleportFSMState = TeleportFSMState::VALIDATE;
    return;
  }
  onAbilityFailed.SafetyInvoke();
  // Setup switched this object off, so it has to be on again before the effect plays.
  effect->Object().SetActive(true);
  effect->Play();
}

void CarAbilityTeleport::Describe(FieldTable& table) {
  using T = CarAbilityTeleport;
  ComponentAbility::Describe(table);
  table.Field("teleportDistance", &T::teleportDistance).Field("destinationCollider", &T::destinationCollider);
  table.Field("castPrecision", &T::castPrecision).Field("effect", &T::effect);
}
template struct Registered<CarAbilityTeleport>;

void VFXTeleportEffect::ShowCamerEffect(CarAbilityType) const { particleSystem->Play(); }

void VFXTeleportEffect::Describe(FieldTable& table) {
  table.Field("particleSystem", &VFXTeleportEffect::particleSystem);
}
template struct Registered<VFXTeleportEffect>;

}  // namespace zr
