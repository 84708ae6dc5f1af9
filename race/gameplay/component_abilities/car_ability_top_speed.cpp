/*
 * Switches flames and particles on and off and ends the show by a deadline. The base's Apply calls
 * Show, which sets the deadline, and OnStep compares game time with it.
 */
#include "race/gameplay/component_abilities/car_ability_top_speed.h"

#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "race/session/scene/race.h"

namespace zr {

void CarAbilityTopSpeed::ActivateVisualFail() const {
  for (const Ref<ParticleSystem>& particles : activationParticles) particles->Play();
}

// A garage shows no flames.
void CarAbilityTopSpeed::Show(bool on) {
  // In a race the activation particles play for both values of on, while the other two groups
  // follow it.
  const bool isRace = static_cast<bool>(Race::Instance());
  // Also set when switching off, which does no harm because OnStep reads it only while active.
  // Applied at 10 s with a duration of 2, the show ends in the first step at or after 12 s.
  _activationEnd = Time::Now() + activeDuration;
  for (const Ref<ParticleSystem>& particles : activationParticles)
    isRace ? particles->Play() : particles->Stop();
  for (const Ref<ParticleSystem>& particles : successfulActivationParticles)
    on ? particles->Play() : particles->Stop();
  for (const Ref<Animator>& flame : flameAnimators)
    isRace ? flame->SetBool("FlameBig", on) : flame->Object().SetActive(false);
}

void CarAbilityTopSpeed::OnStep() {
  if (IsRunningInRace() && Time::Now() >= _activationEnd) Stop();
}

void CarAbilityTopSpeed::Describe(FieldTable& table) {
  using T = CarAbilityTopSpeed;
  ComponentAbility::Describe(table);
  table.Field("activeDuration", &T::activeDuration).Field("activationParticles", &T::activationParticles);
  table.Field("successfulActivationParticles", &T::successfulActivationParticles)
      .Field("flameAnimators", &T::flameAnimators);
}
template struct Registered<CarAbilityTopSpeed>;

}  // namespace zr
