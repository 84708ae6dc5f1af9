/*
 * Holds the course that abilities share: Apply sets the active flag and shows the look, Stop
 * undoes both, and a short fail display runs as a routine between them. It also picks out victims
 * and deals damage for the abilities built on it.
 */
#include "race/gameplay/component_abilities/component_ability.h"

#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/component_abilities/car_ability_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/scene/race.h"

namespace zr {

void ComponentAbility::Apply() {
  if (_isActive) return;
  // Listeners are called while IsActive is still false.
  onAbilityApplied.SafetyInvoke();
  // A fail display still waiting would otherwise call ShowFailLook(false) later and hide the look
  // of the running ability.
  _falseAnimRoutine.Stop();
  _isActive = true;
  Show(true);
}

void ComponentAbility::Stop() {
  // The flag is cleared before Show runs, so a second Stop, for instance from a contact after the
  // deadline, does nothing.
  if (std::exchange(_isActive, false)) Show(false);
}

void ComponentAbility::ShowFailActivation() {
  if (_isActive) return;  // its end would hide the real thing
  // Restarts the half second when failures follow closely; the older routine would otherwise end
  // the newer display early.
  _falseAnimRoutine.Stop();
  _falseAnimRoutine = StartRoutine(FailDisplay());
}

Routine ComponentAbility::FailDisplay() {
  constexpr float shownSeconds = 0.5f;
  ShowFailLook(true);
  co_await Seconds(shownSeconds);
  ShowFailLook(false);
}

void ComponentAbility::RefuseInit() {
  LogError("i've been told this method is never called from outside of the class");
}

CarController& ComponentAbility::Car() const { return *Get<CarController>(); }
bool ComponentAbility::IsRunningInRace() const { return _isActive && Race::Instance(); }

void ComponentAbility::StopWithItsCar() {
  if (IsRunningInRace() && !Car().Destructible()->IsAlive()) Stop();
}

Ref<Collidable> ComponentAbility::VictimOf(const Collider& collider) const {
  const Ref<Collidable> car = Collidable::GetCarCollidable(collider);
  return car && car != Car().GetCollidable() && car->IsAlive() ? car : nullptr;
}

void ComponentAbility::DealDamage(Collidable& victim, float amount) const {
  Collidable& attacker = *Car().GetCollidable();
  if (&victim == &attacker || !victim.GetCarController() || !victim.IsAlive()) return;
  victim.Destructible()->DoDamage(amount, attacker.GetDamageDealer(), DamageType::Ability);
  // The victim was alive on entry, so if it is not now, this damage destroyed it. Further hits
  // return above, and a wreck is reported once.
  if (!victim.IsAlive()) CarAbilityController::DestroyByAbility(attacker, victim);
}

void ComponentAbility::Describe(FieldTable& table) {
  table.Field("activationCost", &ComponentAbility::activationCost);
  table.Field("consumptionCostPerSecond", &ComponentAbility::consumptionCostPerSecond);
}

}  // namespace zr
