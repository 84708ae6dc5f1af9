#pragma once

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/gameplay/component_abilities/car_ability.h"

namespace zr {

class CarController;
class Collidable;

// What the component abilities have in common. Each stands on its car's object beside a CarAbilityController, is
// inactive after Setup, and runs from Apply until Stop or until its car is destroyed. Nothing in a race applies one, and
// nothing draws on the costs.
class ComponentAbility : public Component, public virtual ICarAbility {
 public:
  float activationCost = 50;  // energy
  float consumptionCostPerSecond = 20;

  Notification<> onAbilityApplied, onAbilityFailed;

  bool IsAvailable() const override { return !IsActive(); }
  bool IsActive() const override { return _isActive; }
  void Setup() override { Show(false); }
  virtual void Init() { Setup(); }  // prepares it again

  virtual void Apply();       // nothing while it is active
  virtual void Stop();        // nothing while it is inactive
  void ShowFailActivation();  // its look for half a second; Apply cuts that short

  // How every ability damages: nothing for its own car and for a wreck; a takedown is reported.
  void DealDamage(Collidable& victim, float amount) const;

  static void Describe(FieldTable& table);

 protected:
  virtual void Show(bool /*on*/) {}  // everything that is on while it is active
  virtual void ShowFailLook(bool on) { Show(on); }

  static void RefuseInit();  // for abilities that can be prepared only once
  CarController& Car() const;
  bool IsRunningInRace() const;                              // active, and not in a garage
  void StopWithItsCar();                                     // in a race, once the car is destroyed
  Ref<Collidable> VictimOf(const Collider& collider) const;  // the living car of another that it belongs to

 private:
  Routine FailDisplay();

  bool _isActive = false;
  Routine _falseAnimRoutine;
};

}  // namespace zr
