#pragma once

#include <vector>

#include "race/gameplay/collidables/collidable_types.h"
#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class BoxCollider;

// Keeps the damage of other abilities off the whole car, or off the regions that its boxes mark.
class CarAbilityShield : public ComponentAbility, public ICarShieldAbility {
 public:
  ShieldAbilityType shieldType = ShieldAbilityType::Front;
  std::vector<Ref<SceneObject>> shieldFx;
  std::vector<Ref<BoxCollider>> shieldVolume;  // only their shapes are used; they stay disabled

  bool IsUndamagable() const override { return IsActive() && shieldType == ShieldAbilityType::Full; }
  bool IsPointShielded(const Vec3& worldPoint) const override;
  bool IsDirectoinShielded(CarHitDirection hitDirection) const;

  void OnFrame() override { StopWithItsCar(); }
  static void Describe(FieldTable& table);

 protected:
  void Show(bool on) override;
};

}  // namespace zr
