#pragma once

#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class BoxCollider;
class ParticleSystem;

enum class TeleportAbilityType { Forward, Back, None };

// Is meant to move the car along the road at once. It only takes the request: nothing advances it from VALIDATE, so every
// further Apply fails until it is set up again.
class CarAbilityTeleport : public ComponentAbility {
 public:
  enum class TeleportFSMState { IDLE, VALIDATE, SWITCH_EFFECT, MOVE };

  float teleportDistance = 0;            // metres, forward when positive
  Ref<BoxCollider> destinationCollider;  // the room that the car needs there
  float castPrecision = 0.5f;            // share of that box's depth between two tests along the way
  Ref<ParticleSystem> effect;

  Notification<CarAbilityType> onAbilityApply;  // for the camera's effect, once a car is moved

  CarAbilityTeleport() { consumptionCostPerSecond = 0; }

  TeleportAbilityType TeleportType() const {
    return teleportDistance > 0 ? TeleportAbilityType::Forward : TeleportAbilityType::Back;
  }
  TeleportFSMState State() const { return _teleportFSMState; }

  void Setup() override;
  void Apply() override;

  static void Describe(FieldTable& table);

 private:
  TeleportFSMState _teleportFSMState = TeleportFSMState::IDLE;
};

// The flash of a teleport before a camera.
class VFXTeleportEffect : public Component {
 public:
  Ref<ParticleSystem> particleSystem;

  void ShowCamerEffect(CarAbilityType type) const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
