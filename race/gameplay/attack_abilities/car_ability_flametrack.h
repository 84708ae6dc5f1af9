#pragma once

#include <vector>

#include "platform/maths/curve.h"
#include "race/gameplay/component_abilities/car_ability_damage_volume.h"
#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class ParticleSystem;

// Leaves a burning trail of damage volumes. A car in the trail is damaged once in a frame, however many of them it
// stands in. The volumes live their own time.
class CarAbilityFlametrack : public ComponentAbility {
 public:
  float damagePerSecond = 0;
  float damageVolumeSpacing = 2;     // metres
  Vec3 damageVolumePlacementOffset;  // in the car's frame
  Ref<CarAbilityDamageVolume> damageVolumePrefab;
  Curve durationOverSpeed;  // seconds that the particles live
  std::vector<Ref<ParticleSystem>> effectsToPlay;
  std::vector<Ref<SceneObject>> effectsToSwitch;

  void SetTrailDuration(float velocity) const;
  void Apply() override;

  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  void Show(bool on) override;
  void ShowFailLook(bool on) override;

 private:
  void DropVolumeWhenDue();
  void OnVolumeStay(Collider& other);
  void OnVolumeDeactivate(CarAbilityDamageVolume& volume);

  Vec3 _previousDamageVolumePlace;
  std::vector<Ref<Collider>> _uniqueObjectsInDamageVolumes;  // since the last frame
};

}  // namespace zr
