/*
 * Runs the timed wave and hit blur and hands the wobble to its material. Play stores a copy of the
 * parameters and restarts the clock, and Update then advances it and samples the curves at the
 * elapsed share. The wave writes its result to a material, while the blur keeps two factors to be
 * read after Update.
 */
#include "rendering/post/distortion_effects.h"

#include "platform/drawing/material.h"
#include "rendering/shaders/snid.h"

namespace zr {
namespace {

// Gives the time as a share of the effect's. The step that passes the end is the last one, and stands at the end.
float AdvanceEffect(float& time, bool& isActive, float dt, float effectTime) {
  time += dt;
  isActive = time <= effectTime;
  // An effect time of 0 gives a share of 1 instead of dividing by zero.
  return isActive && effectTime > 0 ? time / effectTime : 1;
}

}  // namespace

void DistortionWaveEffect::Play(const DistortionWaveEffectParams& params) {
  _params = params;
  _time = 0;
  _isActive = true;
}

void DistortionWaveEffect::Update(float dt) {
  // The step that ends the wave still applies the curves at 1. The next Update finds it inactive
  // and clears the parameters.
  if (_isActive)
    Apply(_params, AdvanceEffect(_time, _isActive, dt, _params.effectTime));
  else
    _material->Set(Snid::Inst().distortionWaveParams, Vec4());
}

void DistortionWaveEffect::Apply(const DistortionWaveEffectParams& params, float normalizedTime) {
  const float distance = params.distance.Evaluate(normalizedTime),
              width = params.width.Evaluate(normalizedTime);
  // Distance 0.5 and width 0.2 give y = 10 and z = -5, so y * r + z runs from -1 at r = 0.4 to 1
  // at r = 0.6. The zero width is caught because both terms divide by it.
  _material->Set(
      Snid::Inst().distortionWaveParams,
      width == 0 ? Vec4() : Vec4{params.amp.Evaluate(normalizedTime), 2 / width, -2 * distance / width, 0});
}

void DistortionBlurEffect::Play(const DistortionBlurEffectParams& params, float speed) {
  _params = params;
  _time = 0;
  // The speed counts only at the moment of the hit; later changes don't alter a running effect.
  _speedScale = params.fineScaleOverSpeed.Evaluate(speed);
  _isActive = true;
}

void DistortionBlurEffect::Update(float dt) {
  // Reset first, so that the update after the last step leaves both factors at 1.
  _distanceFactor = _fineBlurFactor = 1;
  if (!_isActive) return;
  const float share = AdvanceEffect(_time, _isActive, dt, _params.effectTime);
  _distanceFactor = _params.distanceOverTimeNormalized.Evaluate(share);
  _fineBlurFactor = _speedScale * _params.fineOverTimeNormalized.Evaluate(share);
}

void WobblingEffectParams::Apply(Material& material, float intensity) const {
  material.Set(Snid::Inst().wobblingParams, Vec4{scale, frequency, amplitude * intensity, 0});
}

void DistortionWaveEffectParams::Describe(FieldTable& table) {
  using P = DistortionWaveEffectParams;
  table.Field("EffectTime", &P::effectTime)
      .Field("Distance", &P::distance)
      .Field("Width", &P::width)
      .Field("Amp", &P::amp);
}

void DistortionBlurEffectParams::Describe(FieldTable& table) {
  using P = DistortionBlurEffectParams;
  table.Field("DistanceOverTimeNormalized", &P::distanceOverTimeNormalized);
  table.Field("FineOverTimeNormalized", &P::fineOverTimeNormalized);
  table.Field("FineScaleOverSpeed", &P::fineScaleOverSpeed).Field("EffectTime", &P::effectTime);
}

void WobblingEffectParams::Describe(FieldTable& table) {
  using P = WobblingEffectParams;
  table.Field("Scale", &P::scale).Field("Frequency", &P::frequency).Field("Amplitude", &P::amplitude);
}

}  // namespace zr
