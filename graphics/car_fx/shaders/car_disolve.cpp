/*
 * Sweeps a cutting line along a car to show or hide it, together with its shadow and particles.
 * EnableEffect and FadeOut lead to Restart, which sets the moment of effect time 0; OnFrame then
 * has Advance turn the time into shader values until the turn-off time has passed. Switching off
 * runs OnDisabled, where turnOffAtTheEnd decides whether the car stays hidden, and ResetMesh
 * brings it back. Settings are shared between cars, so a fade-out swaps the pointer and doesn't
 * change their values.
 */
#include "graphics/car_fx/shaders/car_disolve.h"

#include <algorithm>
#include <utility>

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/driving/car_boost_effects.h"
#include "graphics/car_fx/driving/car_drift_effect.h"
#include "graphics/car_fx/hits/car_sparks_controller.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "graphics/car_look/renderer_hiding.h"
#include "graphics/car_look/shadow/car_projected_shadow.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/light.h"
#include "platform/drawing/shader.h"
#include "platform/drawing/textures/texture.h"
#include "race/car/controller/car_events.h"
#include "race/gameplay/effects/vfx_particles_controller.h"

namespace zr {

template struct Registered<DissolveSettings>;
template struct Registered<CarDisolve>;
template struct Registered<CarDissolveDefaults>;

namespace {

const ShaderId disolveKeyword("CAR_DISOLVE"), effectPositionID("_EffectPosition"),
    effectDirectionID("_EffectDirection");

// If this is stopped during the wait the shadow stays off, so whoever stops it must switch the
// shadow on or start the wait anew.
Routine ShowShadowLater(Ref<CarProjectedShadow> shadow) {
  constexpr float hiddenSeconds = 0.5f;
  shadow->Enabled(false);
  co_await Seconds(hiddenSeconds);
  shadow->Enabled(true);
}

Routine DeactivateNextFrame(Ref<VFXParticlesController> effect) {
  co_await NextFrame();
  if (effect) effect->Deactivate();
}

}  // namespace

// Called in each frame of a running dissolve: the first call starts the particles, later ones only
// let go of an instance that has finished, so that Reset won't touch it.
void VFXHolder::Step(Ref<VFXParticlesController> prototype, SceneObject& car) {
  if (_started) {
    if (_vfxInstance && !_vfxInstance->IsPlaying()) _vfxInstance = {};
    return;
  }
  _vfxInstance = TakeFromPool(prototype);
  // _started stays false here, so the next frame tries again.
  if (!_vfxInstance) return;
  _vfxInstance->AttachTo(car, prototype->Object().LocalPosition());
  _vfxInstance->Play();
  _vfxInstance->Deactivate();
  _started = true;
}

// The effect leaves the car a frame later, because the car may be in the middle of its destruction.
void VFXHolder::Reset() {
  const Ref<SceneObjectPool> pool = SceneObjectPool::Instance();
  if (_vfxInstance) {
    _vfxInstance->Stop();
    // The pool runs the wait, because the car's own routines may end with the car.
    if (pool && pool->IsActiveAndEnabled()) pool->StartRoutine(DeactivateNextFrame(_vfxInstance));
  }
  *this = {};
}

void CarDisolve::EnableEffect(float delaySeconds, std::function<void()> onComplete) {
  _delay = delaySeconds;
  _onComplete = std::move(onComplete);
  // Switching on leads to Restart through OnEnabled; an effect that is already running has to be
  // restarted directly.
  IsActiveAndEnabled() ? Restart() : SetEnabled(true);
}

void CarDisolve::FadeOut(std::shared_ptr<DissolveSettings> fadeOut) {
  // Only the first fade-out saves the settings. A second one before ResetMesh would otherwise save
  // the fade-out's own as the car's normal look.
  if (!turnOffAtTheEnd) _settingsBeforeFadeOut = settings;
  settings = std::move(fadeOut);
  turnOffAtTheEnd = true;
  EnableEffect(0);
}

void CarDisolve::ResetMesh() {
  if (std::exchange(turnOffAtTheEnd, false) && _settingsBeforeFadeOut)
    settings = std::exchange(_settingsBeforeFadeOut, {});
  ShowCar(true);
  SetShadowAlpha(1);
}

void CarDisolve::Rehearse(bool dissolves) {
  if (!settings) return;
  CollectRenderers();
  Set(effectNoiseTextureID, settings->noiseTexture);
  SetKeyword(disolveKeyword, dissolves);
  DrawUnseen();
  // Puts the keyword back to what a dissolve that may be running needs.
  SetKeyword(disolveKeyword, IsEnabled());
}

void CarDisolve::InitializeManualControl() {
  constexpr float never = 1e18f;  // seconds
  _timeOffset = never;
  // The callback is passed along because EnableEffect would otherwise replace it with an empty
  // one. With so long a delay the effect time is hugely negative, which puts the line far below
  // the car for a sweep that rises, and all above it is cut.
  EnableEffect(never, _onComplete);
}

void CarDisolve::SetTime(float seconds, bool onlyIfNotSet) {
  constexpr double farFuture = 1000;  // seconds
  // At time 100, SetTime(0.25, true) turns a start in the far future into 99.75, so the effect is
  // 0.25 seconds in. A repeat at time 101 finds 99.75, which isn't far ahead, and changes nothing.
  if (!onlyIfNotSet || _timeOffset - Time::Now() > farFuture) _timeOffset = Time::Now() - seconds;
}

void CarDisolve::Restart() {
  if (!settings || !settings->noiseTexture) return;
  CollectRenderers();
  if (const auto shadow = Object().GetInChildren<CarProjectedShadow>(true))
    _shadow = shadow->Get<MeshRenderer>();
  // With a delay of 2 the effect's seconds run from -2, and the particles wait until they pass 0.
  _timeOffset = Time::Now() + _delay;
  SetKeyword(disolveKeyword, true);
  SetShadowAlpha(1);
  _vfxHolder.Reset();
  if (const Ref<CarController> car = Get<CarController>()) car->Events().onDisolveEffect.SafetyInvoke();
  _awaitsFirstFrame = true;
  // Sets the values at once, so that the car isn't drawn with those of an earlier run.
  Advance();
}

// A new car gets its outline only when it starts, which may be after its dissolve has.
void CarDisolve::OnFrame() {
  if (std::exchange(_awaitsFirstFrame, false)) {
    CollectRenderers();
    SetKeyword(disolveKeyword, true);
  }
  Advance();
}

void CarDisolve::Advance() {
  if (!settings) return;
  const std::shared_ptr<const DissolveSettings> look = settings;  // the callback may replace them
  const auto seconds = static_cast<float>(Time::Now() - _timeOffset);
  const float t = seconds * look->curveTimeScale;
  // Not clamped, so the line keeps its speed outside 0 to 1. With the default settings it stands
  // at 0.3 after half a second, and at -1.5 one second before the start.
  const float height = LerpUnclamped(look->lineHeightAtStart, look->lineHeightAtEnd, t);
  Set(effectColorID, look->color);
  Set(effectNoiseTextureID, look->noiseTexture);
  Set(effectValuesID, Vec4{height, look->lineWidth, look->noiseScale, seconds * look->noizeSpeed});
  Set(effectPositionID, Object().Position());
  Set(effectDirectionID, -Object().Up());
  RenewShadow();

  if (t > look->relativeTurnOffTime) {
    // Calls a copy, because the callback may start the effect again and so replace _onComplete
    // while it runs.
    if (const std::function<void()> onComplete = _onComplete) onComplete();
    SetEnabled(false);
    // Asked after switching off, since HasFadedOut is false while the effect is enabled. Only a
    // car that is now hidden has to lose its flames and sparks.
    const Ref<CarController> car = HasFadedOut() ? Get<CarController>() : nullptr;
    if (car) CarBoostEffect::Validate(*car);
    if (const auto sparks = car ? car->Get<CarSparksController>() : nullptr) sparks->EndContinuousCollision();
  } else if (t > 0) {
    _vfxHolder.Step(look->vfx, Object());
  }
  // Must come last: OnDisabled has just set the alpha to 1, and a finished dissolve is to leave
  // the shadow at its end value. The clamp covers the delay, when the time is negative.
  SetShadowAlpha(Clamp01(t >= look->relativeTurnOffTime
                             ? look->shadowAlphaAtEnd
                             : LerpUnclamped(look->shadowAlphaAtStart, look->shadowAlphaAtEnd, t)));
}

void CarDisolve::OnDisabled() {
  // A later plain switching on then starts without the old delay.
  _delay = 0;
  SetKeyword(disolveKeyword, false);
  // Without the keyword the shader no longer cuts the car, so after a fade-out its renderers have
  // to be hidden instead.
  if (turnOffAtTheEnd) ShowCar(false);
  SetShadowAlpha(1);
  _vfxHolder.Reset();
}

void CarDisolve::RenewShadow() const {
  // One renderer that isn't moving is enough to renew the sun's shadows.
  if (std::ranges::any_of(_meshRenderers, [](const Ref<MeshRenderer>& renderer) {
        return renderer && !renderer->IsMoving();
      }))
    Sun::RenewShadows();
}

void CarDisolve::ShowCar(bool shown) const {
  RenewShadow();
  // The list is empty until a first start or rehearsal, so before that no renderer changes.
  for (const Ref<MeshRenderer>& renderer : _meshRenderers)
    if (renderer) SetHidden(*renderer, HideReason::Dissolved, !shown);
  SetActiveSafe(Object().GetAllInChildren<DriftWheelVfx>(true), shown);
}

// A whole shadow takes its strength from its material, where the light of the road sets it.
void CarDisolve::SetShadowAlpha(float alpha) const {
  if (!_shadow) return;
  if (alpha < 1)
    _shadow->properties.Set(Shader::MainColorId(), Color{1, 1, 1, alpha});
  else
    _shadow->properties.Remove(Shader::MainColorId());
}

void CarDisolveEffect::Start(CarController& car) const {
  const VfxData& data = VfxData::Of(car);
  if (!data.disolveEffect) return;
  // Ends an earlier wait for the shadow, which would otherwise switch it on too early in this run.
  data.disolveEffect->StopAllRoutines();
  data.disolveEffect->EnableEffect(0);
  if (data.shadowEffect && car.Object().IsActiveInHierarchy())
    data.disolveEffect->StartRoutine(ShowShadowLater(data.shadowEffect));
}

void CarDisolveEffect::Stop(CarController& car) const {
  const VfxData& data = VfxData::Of(car);
  if (data.disolveEffect) {
    data.disolveEffect->StopAllRoutines();
    data.disolveEffect->SetEnabled(false);
  }
  // The wait that would have switched the shadow on may just have been stopped.
  if (data.shadowEffect) data.shadowEffect->Enabled(true);
}

void CarDissolveDefaults::PlayFadeOutFor(CarController& car) {
  if (!_instance) return LogMissing();
  GetOrCreate<CarDisolve>(Ref(car))->FadeOut(_instance->_fadeOut);
}

void CarDissolveDefaults::LogMissing() { LogInfo("there's no CarDissolveDefaults in scene"); }

void DissolveSettings::Describe(FieldTable& table) {
  using T = DissolveSettings;
  table.Field("noiseTexture", &T::noiseTexture);
  table.Field("noizeSpeed", &T::noizeSpeed);
  table.Field("noiseScale", &T::noiseScale);
  table.Field("color", &T::color);
  table.Field("lineWidth", &T::lineWidth);
  table.Field("curveTimeScale", &T::curveTimeScale);
  table.Field("lineHeightAtStart", &T::lineHeightAtStart);
  table.Field("lineHeightAtEnd", &T::lineHeightAtEnd);
  table.Field("shadowAlphaAtStart", &T::shadowAlphaAtStart);
  table.Field("shadowAlphaAtEnd", &T::shadowAlphaAtEnd);
  table.Field("relativeTurnOffTime", &T::relativeTurnOffTime);
  table.Field("vfx", &T::vfx);
}

// It runs after the shield and the ghost, whose values have the same names: a car that dissolves must be cut at the
// right height.
void CarDisolve::Describe(FieldTable& table) {
  table.Priority(1);
  table.Field("settings", &CarDisolve::settings);
}

void CarDissolveDefaults::Describe(FieldTable& table) {
  table.Field("fadeOut", &CarDissolveDefaults::_fadeOut);
}

}  // namespace zr
