#pragma once

#include <vector>

#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class Animator;
class ParticleSystem;

// A short show of flames, until its time is over or the car touches anything. The car is no faster for it.
class CarAbilityTopSpeed : public ComponentAbility {
 public:
  float activeDuration = 0.05f;                          // seconds
  std::vector<Ref<ParticleSystem>> activationParticles;  // at its start and its end, and when it fails
  std::vector<Ref<ParticleSystem>> successfulActivationParticles;
  std::vector<Ref<Animator>> flameAnimators;  // have the flag "FlameBig"

  CarAbilityTopSpeed() { activationCost = consumptionCostPerSecond = 0; }

  void ActivateVisualFail() const;

  void OnStep() override;
  void OnContactBegin(const Contact&) override { Stop(); }
  static void Describe(FieldTable& table);

 protected:
  void Show(bool on) override;

 private:
  double _activationEnd = 0;  // game time
};

}  // namespace zr
