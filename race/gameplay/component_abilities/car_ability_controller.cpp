/*
 * Prepares a car's ability when its controller starts, and sets up the volumes that activate
 * abilities, either by contact or at a random time.
 */
#include "race/gameplay/component_abilities/car_ability_controller.h"

#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"

namespace zr {

void CarAbilityController::Init() {
  // A car may have no ability; the pointer then stays null and nothing is set up.
  _ability = Get<ICarAbility>();
  if (_ability) _ability->Setup();
}

void CarAbilityController::Describe(FieldTable& table) {
  table.Field("disableActivation", &CarAbilityController::disableActivation);
  table.Priority(100);  // after the car and its ability have been created
}
template struct Registered<CarAbilityController>;

void CarAbilityActivationTrigger::OnEnabled() {
  // The object must carry a collider, as it is used without a check.
  Collider& volume = *Get<Collider>();
  volume.SetTrigger(true);
  // Random activation goes by time, so its volume is switched off and a moment between the two
  // periods from now is drawn instead.
  volume.SetEnabled(activatorType != TargetType::Random);
  if (activatorType == TargetType::Random)
    _nextRandomActivationTime =
        Time::Now() + Random::Shared().Range(minRandomActivationPeriod, maxRandomActivationPeriod);
  Object().SetActive(false);
}

void CarAbilityActivationTrigger::Describe(FieldTable& table) {
  using T = CarAbilityActivationTrigger;
  table.Field("activatorType", &T::activatorType)
      .Field("minRandomActivationPeriod", &T::minRandomActivationPeriod);
  table.Field("maxRandomActivationPeriod", &T::maxRandomActivationPeriod);
}
template struct Registered<CarAbilityActivationTrigger>;

}  // namespace zr
