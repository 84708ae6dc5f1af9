/*
 * Runs the looks of the sun flare: charging, activation and failure. Apply replaces the base
 * version without calling it, so a request ends in the failure signal and its effect, and the
 * base's active flag is left alone. Show is still reached through the base's fail display, which
 * starts and stops the activation effect.
 */
#include "race/gameplay/component_abilities/car_ability_sunflare.h"

#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "rendering/spline_shading/segment_shading.h"

namespace zr {

void CarAbilitySunflare::Setup() { chargeEffect->Stop(); }

void CarAbilitySunflare::Apply() {
  if (IsActive()) return;
  onAbilityFailed.SafetyInvoke();
  failActivationEffect->Play();
}

void CarAbilitySunflare::Show(bool on) { on ? activationEffect->Play() : activationEffect->Stop(); }

// Can stop the charge effect but does not start it. A road segment without shading data leaves the
// effect as it is.
void CarAbilitySunflare::ProcessCharging(float) const {
  constexpr Vec3 greyWeights{0.299f, 0.587f, 0.114f};
  const RoadPosition& place = Car().RoadState();
  const Ref<SegmentShading> shading = SegmentShading::Of(place.segmentId);
  if (!shading) return;
  const Color light = shading->SampleColors(place.splineParameter, place.LanePosition()).light;
  // The weights add up to 1, so brightness stays on the scale of the margin: a light of 0.4 in
  // each channel gives 0.4, which is below a margin of 0.5 and stops the effect.
  const float brightness = Dot(Vec3{light.r, light.g, light.b}, greyWeights);
  if (IsActive() || brightness < brightnessMargin || Car().NetworkProcessor().EngineAcceleration_IsDisabled())
    chargeEffect->Stop();
}

void CarAbilitySunflare::Describe(FieldTable& table) {
  using T = CarAbilitySunflare;
  ComponentAbility::Describe(table);
  table.Field("brightnessMargin", &T::brightnessMargin).Field("blindingDistance", &T::blindingDistance);
  table.Field("chargeEffect", &T::chargeEffect)
      .Field("activationEffect", &T::activationEffect)
      .Field("failActivationEffect", &T::failActivationEffect);
}
template struct Registered<CarAbilitySunflare>;

void VFXBlindingEffect::OnFrame() {
  if (particleSystem->IsPlaying()) particleSystem->Stop();
}

void VFXBlindingEffect::Describe(FieldTable& table) {
  table.Field("particleSystem", &VFXBlindingEffect::particleSystem);
}
template struct Registered<VFXBlindingEffect>;

}  // namespace zr
