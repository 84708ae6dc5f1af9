#pragma once

#include <memory>
#include <vector>

#include "platform/content/resources.h"
#include "race/gameplay/effects/player_camera_shake.h"
#include "race/gameplay/effects/vfx_particles_controller.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"

namespace zr {

// A blast of particles whose size can be chosen.
class PowerExplolsionEffect : public VFXParticlesController {
 public:
  float scaleTo1Meter = 0.2f;
  std::vector<Ref<SceneObject>> scaleTargets;

  void SetupScale(float metres) const;
  static void Describe(FieldTable& table);
};

struct CarAbilitySettingsPowerExplosion : Asset {
  float blastRadius = 20;  // metres

  static void Describe(FieldTable& table);
};

// Shows the car's boost for as long as it is active.
class CarAbilityPowerExplosion : public CarAbilityAbstract {
 public:
  std::shared_ptr<CarAbilitySettingsPowerExplosion> settings;

  float Range() const { return settings->blastRadius; }
  bool IsAvailable() const override { return CarAbilityAbstract::IsAvailable() && IsEngineRunning(); }
  void SetupInternal() override;
  void ProcessInternal(float dt) override;

  static void Describe(FieldTable& table);

 protected:
  bool ApplyInternal() override { return true; }
};

// An effect without a template isn't shown.
struct CarAbilitySettingsPowerShake : CarAbilitySettingsPowerExplosion {
  Ref<PowerExplolsionEffect> shakePrefab;
  Ref<VFXParticlesController> frontShieldPrefab;
  std::shared_ptr<PlayerCameraShake> shake;

  static void Describe(FieldTable& table);
};

// Beside the boost, plays a blast that shakes the camera of a player nearby, and wears a shield on its nose. Its
// settings are CarAbilitySettingsPowerShake.
class CarAbilityPowerShake : public CarAbilityPowerExplosion {
 public:
  void ProcessInternal(float dt) override;
  void Terminate() override;

 protected:
  bool ApplyInternal() override;

 private:
  void ReleaseEffects();

  Ref<PowerExplolsionEffect> _blastEffect;
  Ref<VFXParticlesController> _shieldEffect;
};

}  // namespace zr
