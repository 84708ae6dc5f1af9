#pragma once

#include <memory>

#include "platform/content/resources.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/gameplay/fill_abilities/emp_effects.h"

namespace zr {

// An effect without a template isn't shown.
struct CarAbilitySettingsEmp : Asset {
  float waveRadius = 20;            // metres
  float engineEffectDuration = 10;  // seconds
  float victimDeccelerationKmphPerSecond = 0;
  float shieldRadius = 10;  // the shield's scale
  Ref<EmpBlastEffect> wavePrefab;
  Ref<EmpEngineDisableEffect> engineDisableEffect;
  Ref<EmpShieldEffect> shieldPrefab;

  static void Describe(FieldTable& table);
};

// Sends out a wave that slows the opponents around the car, then wears a shield, which slows those who touch it and
// collects pick-ups. While it is active, it takes lethal hits from behind.
class CarAbilityEmpBlast : public CarAbilityAbstract {
 public:
  std::shared_ptr<CarAbilitySettingsEmp> settings;

  static inline Notification<CarController& /*victim*/, float /*seconds*/> onShocked;

  float Range() const { return settings->waveRadius; }
  bool IsAvailable() const override { return CarAbilityAbstract::IsAvailable() && IsEngineRunning(); }
  void SetupInternal() override;
  void ProcessInternal(float) override {}
  void Terminate() override;
  bool ValidateShieldig(CarHitDirection hitDirection, DamageType damageType) override;

  static void Describe(FieldTable& table);

 protected:
  bool ApplyInternal() override;

 private:
  void ApplyEngineEffects(CarController& victim) const;
  void OnShieldTouched(Collider& other);
  void OnShieldGone(EmpShieldEffect& shield);
  void OnSpawn();

  Ref<EmpShieldEffect> _shieldEffect;
};

}  // namespace zr
