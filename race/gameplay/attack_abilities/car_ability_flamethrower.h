#pragma once

#include <vector>

#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class CapsuleCollider;

enum class FalmethrowerAbilityType { Front, Side, Rear, None };

// Shoots flames that damage every car they touch, for as long as they touch it.
class CarAbilityFlamethrower : public ComponentAbility {
 public:
  struct Flame {
    Ref<SceneObject> flameFx;
    Ref<CapsuleCollider> flameVolume;  // only its shape is used, along its up axis; it stays disabled
    static void Describe(FieldTable& table);
  };

  FalmethrowerAbilityType flamethrowerType = FalmethrowerAbilityType::Front;  // informative
  std::vector<Flame> flames;
  float damagePerSecond = 0;  // of each flame

  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  void Show(bool on) override;

 private:
  void Burn(const CapsuleCollider& volume) const;
};

}  // namespace zr
