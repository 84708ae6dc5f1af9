#pragma once

#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class ParticleSystem;

// Is meant to charge in the sun and to blind the drivers around. It never becomes active: every Apply fails.
class CarAbilitySunflare : public ComponentAbility, public ICarSunflareAbility {
 public:
  float brightnessMargin = 0.5f;  // of the road's light, 0..1, from which it charges
  float blindingDistance = 0;     // metres
  Ref<ParticleSystem> chargeEffect, activationEffect, failActivationEffect;

  bool IsAvailable() const override { return false; }
  void Setup() override;
  void Apply() override;
  void ProcessCharging(float dt) const;  // ends the look of charging in the shade

  static void Describe(FieldTable& table);

 protected:
  void Show(bool on) override;
};

// The glare of a sun flare before a camera. As no flare becomes active, it only ever stops.
class VFXBlindingEffect : public Component {
 public:
  Ref<ParticleSystem> particleSystem;

  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
