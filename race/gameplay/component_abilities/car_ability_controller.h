#pragma once

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/gameplay/component_abilities/car_ability.h"

namespace zr {

class Collidable;

// Of a car without an ability of its own.
class CarAbilityEmpty : public ICarAbility {
 public:
  bool IsAvailable() const override { return false; }
  bool IsActive() const override { return false; }
  void Setup() override {}
};

// Finds the component ability on its car's object, sets it up, and reports its state to the HUD.
class CarAbilityController : public Component {
 public:
  bool disableActivation = false;  // for whoever applies abilities

  static inline Notification<Collidable& /*attacker*/, Collidable& /*victim*/> onTakedownByAbility;
  static void DestroyByAbility(Collidable& attacker, Collidable& victim) {
    onTakedownByAbility.SafetyInvoke(attacker, victim);
  }

  void Init();
  const ICarAbility& Ability() const {
    return _ability ? *_ability : static_cast<const ICarAbility&>(_empty);
  }
  CarAbilityType GetType() const { return Ability().GetType(); }
  bool IsAvailable() const { return Ability().IsAvailable(); }
  bool IsActive() const { return Ability().IsActive(); }

  void OnCreated() override { Init(); }
  static void Describe(FieldTable& table);

 private:
  Ref<ICarAbility> _ability;
  CarAbilityEmpty _empty;
};

// Prepares a volume on a car from which its ability could be set off, then switches its own object off.
class CarAbilityActivationTrigger : public Component {
 public:
  enum class TargetType { None, Car, Random };

  TargetType activatorType = TargetType::None;
  float minRandomActivationPeriod = 0, maxRandomActivationPeriod = 0;  // seconds

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  double _nextRandomActivationTime = 0;
};

}  // namespace zr
