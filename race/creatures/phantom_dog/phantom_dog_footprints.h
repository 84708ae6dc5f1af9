#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class CarAbilityDamageVolume;
class DamageDealer;
class ParticleSystem;
class SphereCollider;

// A paw, which reports each time that its sphere comes down on the road.
class PhantomDogFootTrailActivator : public Component {
 public:
  static inline Notification<PhantomDogFootTrailActivator&> onFootOnRoad;

  Ref<SphereCollider> collider;

  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool _isOnRoad = false;
};

// Leaves a burning footprint wherever a paw comes down.
class PhantomDogFootprintController : public Component {
 public:
  Ref<CarAbilityDamageVolume> damageVolumePrefab;
  Ref<ParticleSystem> footprintEmitter;
  float footprintDamagePerSecond = 0;
  float footprintLifetime = 1;  // seconds
  std::vector<Ref<PhantomDogFootTrailActivator>> foots;

  void Activate(bool state) const;
  void SpawnFootPrint(PhantomDogFootTrailActivator& foot);

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnDamageVolumeStay(Collider& other) const;
  void OnDamageVolumeDeactivate(CarAbilityDamageVolume& volume);

  Ref<DamageDealer> _damageDealer;
};

}  // namespace zr
