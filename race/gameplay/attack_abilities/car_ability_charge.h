#pragma once

#include "race/gameplay/collidables/collidable_types.h"
#include "race/gameplay/component_abilities/car_ability_damage_volume.h"
#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class Animator;

// Rams: the car ducks under a cover that shields it from all abilities, damages every car that enters one of its
// volumes, and tells those that enter the other to brake.
class CarAbilityCharge : public ComponentAbility, public ICarShieldAbility {
 public:
  float damage = 0;  // once for every entry
  Ref<CarAbilityDamageVolume> damageVolume, brakeVolume;
  Ref<SceneObject> coverSurface;
  Ref<Animator> visualFx;  // has the flag "Active"

  CarAbilityCharge() { activationCost = consumptionCostPerSecond = 0; }

  ShieldAbilityType ShieldType() const { return ShieldAbilityType::Full; }
  bool IsUndamagable() const override { return IsActive(); }
  bool IsPointShielded(const Vec3&) const override { return IsActive(); }
  bool IsDirectoinShielded(CarHitDirection) const { return IsActive(); }

  void Setup() override;
  void Stop() override;

  void OnCreated() override;
  void OnStep() override { StopWithItsCar(); }
  static void Describe(FieldTable& table);

 protected:
  void Show(bool on) override;
  void ShowFailLook(bool on) override;

 private:
  void OnDamageVolumeEnter(Collider& other);
  void OnBrakeVolumeEnter(Collider& other);

  Vec3 _colliderSizeInitial;  // of the car's box, metres
};

}  // namespace zr
