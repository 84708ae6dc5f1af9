#pragma once

#include "platform/core/notification.h"
#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

// A sphere that reports what is inside it, through which abilities and traps find their victims. One from the pool
// expires after its lifetime; one that is part of a car is shown and hidden by its ability.
class CarAbilityDamageVolume : public PooledEffect {
 public:
  bool dontDestroy = false;  // part of a car
  float radius = 1;          // metres
  float lifeTime = 1;        // seconds

  Notification<Collider&> onDamageVolumeEnter, onDamageVolumeStay, onDamageVolumeLeave;
  Notification<CarAbilityDamageVolume&> onDamageVolumeDeactivate;

  void Setup();  // shows it with its radius, for its whole lifetime

  void Activate() override { Setup(); }
  void Deactivate() override;
  bool IsActive() const override { return dontDestroy || (IsActiveAndEnabled() && _timeToDeactivation > 0); }

  void OnFrame() override;
  void OnTriggerEnter(Collider& other) override { onDamageVolumeEnter.SafetyInvoke(other); }
  void OnTriggerStay(Collider& other) override { onDamageVolumeStay.SafetyInvoke(other); }
  void OnTriggerExit(Collider& other) override { onDamageVolumeLeave.SafetyInvoke(other); }
  static void Describe(FieldTable& table);

 private:
  float _timeToDeactivation = 0;  // seconds
};

}  // namespace zr
