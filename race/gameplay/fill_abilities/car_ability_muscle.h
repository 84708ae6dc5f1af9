#pragma once

#include <memory>

#include "platform/content/resources.h"
#include "race/gameplay/effects/vfx_particles_controller.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/gameplay/trails/power_drive_ground_effect.h"

namespace zr {

struct CarAbilitySettingsMuscle : Asset {
  Ref<VFXParticlesController> burstPrefab;  // may be none
  Ref<PowerDriveGroundEffect> groundEffectPrefab;
  float trailFlotation = 0;  // the offset that the trail asks for its victims

  static void Describe(FieldTable& table);
};

// Plays a burst, and lays a power-drive trail for as long as it is active.
class CarAbilityMuscle : public CarAbilityAbstract {
 public:
  std::shared_ptr<CarAbilitySettingsMuscle> settings;

  void SetupInternal() override { TerminateOnSpawn(); }
  void ProcessInternal(float dt) override;
  void Terminate() override;

  static void Describe(FieldTable& table);

 protected:
  bool ApplyInternal() override;

 private:
  Ref<PowerDriveGroundEffect> _groundEffect;  // made on first use, and kept
  Ref<VFXParticlesController> _burstEffect;
};

}  // namespace zr
