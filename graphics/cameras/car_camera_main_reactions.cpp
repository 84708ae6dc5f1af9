/*
 * Bends the chase camera's pose to what the car does and mirrors its boosts in the picture.
 * Wobble, AirSwing and WithJitter return values for the caller to apply, while LiftOutOfRoad also
 * moves the position filter. UpdateJitter has to come before WithJitter in a frame, since it sets
 * the strength used there. Boost and zone events only set the targets of two filters;
 * UpdateBoostScreenEffects moves the filters towards them and writes the result to the
 * post-processor, whose speed offset UpdateJitter reads back.
 */
#include "foundation/objects/object_extensions.h"
#include "graphics/cameras/car_camera_main.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/physics/physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/track/road.h"
#include "rendering/post/post_processor.h"

// How the chase camera reacts to what its car does.

namespace zr {

// --- pose ---

void CarCameraMain::UpdateJitter(float dt) {
  constexpr int segmentsPerFrame = 5;
  constexpr float stillTimeScale = 0.1f;  // in a slower motion the picture doesn't tremble
  const PlayerCameraJitter* settings = nullptr;
  if (_car->IsInTheAir()) {
    settings = _airJitter.get();
  } else {
    const auto entry = std::ranges::find(_surfaceJitters, _car->NetworkProcessor().Road_SurfaceType(),
                                         &SurfaceJitter::surface);
    if (entry != _surfaceJitters.end()) settings = entry->cameraJitter.get();
  }
  float step = 0;
  _jitterFactor = _jitterAmp = 0;
  if (settings) {
    const Ref<PostProcessor> post = PostProcessor::Instance();
    // A boost's speed offset counts as speed here: 200 km/h with an offset of 50 jitters like 250.
    _jitterFactor = settings->GetAmount((post ? post->Context().speedOffset : 0) + _car->CurrentSpeedKmh());
    _jitterAmp = settings->Amp();
    // The step shrinks with the time scale: a factor of 0.9 at scale 1, 0.4 at 0.5, and none at
    // 0.1 or slower, where the bound at 0 keeps it from running backwards.
    step = std::fmax(0.0f, Time::Scale() - stillTimeScale) * _jitterFactor * settings->Speed() * dt;
  }
  _jitter.Update(step, segmentsPerFrame);
}

// Shifts the look direction on a plane one unit ahead, so an offset of 0.01 turns the view by
// about 0.57 degrees. The up vector is still that of the rotation without jitter.
Quat CarCameraMain::WithJitter(const Quat& rotation) const {
  const Vec2 offset = _jitter.Position() * (_jitterFactor * _jitterAmp);
  return Quat::LookAlong(rotation * Vec3{offset.x, offset.y, 1}, rotation * Vec3::Up());
}

Vec3 CarCameraMain::Wobble(float dt) {
  _wobbler.FixedUpdate(dt);
  return TargetRight() * _wobbler.OffsetX() + TargetUp() * _wobbler.OffsetY();
}

// Runs on unscaled time, so the rotation keeps its pace while the race is slowed. An inactive
// rotation leaves both arguments as they came.
void CarCameraMain::ApplySloMoRotation(float dtUnscaled, Vec3& position, Quat& rotation) {
  if (!_sloMoRotation.IsActive()) return;
  _sloMoRotation.Process(dtUnscaled, rotation, position);
  position = _sloMoRotation.Position();
  rotation = _sloMoRotation.Rotation();
}

// The phase restarts with each period: with 2 s a period, 2.5 s in the air read the curve at 0.25.
// The period must not be 0.
Vec3 CarCameraMain::AirSwing(const Quat& rotation) const {
  if (!_car->IsInTheAir()) return {};
  return rotation * Vec3::Right() * _horSwingScale *
         _horSwingInTheAir.Evaluate(Repeat(_timeInAir / _horSwingDuration, 1));
}

// Looks for the road behind, below and ahead of the camera. The lift also goes into the position's filter, so that it
// lasts into the next frames.
Vec3 CarCameraMain::LiftOutOfRoad(const Vec3& position, const Quat& rotation) {
  constexpr float backOff = 0.2f;  // metres: the rays also find a road that the camera has just dipped into
  const float reach = roadIntersectionCheckDistance;
  const PhysicsWorld& physics = PhysicsWorld::Main();
  Ref<Collider> touched[1];
  if (physics.OverlapSphere(position, reach, Layers::allButIgnored, touched) == 0) return {};

  float push = 0;
  // These angles point down and back, straight down, and down and ahead in the camera's own frame.
  // The sine is negative, so -sine takes the vertical share of how far the road reaches into the
  // range: with the defaults a hit 0.35 m from the camera gives 0.35 straight down but about 0.25
  // aslant.
  for (const float degrees : {225.0f, 270.0f, 315.0f}) {
    const float sine = std::sin(degrees * radiansPerDegree);
    const Vec3 direction = rotation * Vec3{0, sine, std::cos(degrees * radiansPerDegree)};
    RayHit hit;
    if (physics.RayCast({position - direction * backOff, direction}, reach + backOff, Road::LayerMask(), hit))
      push = std::fmax(push, -sine * (reach - (hit.distance - backOff)));
  }
  if (push <= 0) return {};
  // Squaring makes the lift set in gently: with the defaults a push of 0.35 m out of 0.7 lifts by
  // a quarter of 0.35 m, about 0.09 m, and a push of 0.7 m by 0.35 m.
  const Vec3 shift = rotation * Vec3::Up() * (push * push / (reach * reach) * roadIntersectionMinDistance);
  _filteredCameraPosition.SetCurrent(_filteredCameraPosition.Current() + shift);
  _filteredCameraPosition.desired += shift;
  return shift;
}

// --- screen effects of boosts and speed-up zones ---

void CarCameraMain::UpdateBoostScreenEffects(float dt) {
  // The filters advance before the early return, so a boost keeps fading while its effects can't
  // be shown.
  _nitroEffectFactorInner.Apply(dt);
  _nitroEffectFactorOuter.Apply(dt);
  const Ref<PostProcessor> post = PostProcessor::Instance();
  if (!post || (_carCamera && !_carCamera->IsEnabled())) return;  // a crash camera has a look of its own
  _affectedPost = post;
  const float inner = _nitroEffectFactorInner.current, outer = _nitroEffectFactorOuter.current;
  CameraContext& context = post->Context();
  context.colorizeLayer1Factor = context.vignetteLayer1Factor = outer;
  context.colorizeLayer1 = Lerp(colorizeOnSingleNitro, colorizeOnDoubleNitro, inner);
  // With the layer at full strength during the rotation, the boost's share must be mixed in by
  // hand first: at outer 0.4 the colour lies 40% of the way from the location's to the boost's.
  if (_sloMoRotation.IsActive()) {
    // Only this layer is written anew in each frame: `colorize` belongs to the location and to the zones in it.
    context.colorizeLayer1 = _sloMoRotation.Colorize(Lerp(context.colorize, context.colorizeLayer1, outer));
    context.colorizeLayer1Factor = 1;
  }
  context.vignetteLayer1 = VignetteParams::Lerp(vignetteOnSingleNitro, vignetteOnDoubleNitro, inner);
  context.speedOffset = LerpUnclamped(speedOffsetOnSingleNitro, speedOffsetOnDoubleNitro, inner) * outer;
}

// The next camera has no boost to show. During a wreck another post-processor is current.
void CarCameraMain::OnDisabled() {
  if (!_affectedPost) return;
  CameraContext& context = _affectedPost->Context();
  context.colorizeLayer1Factor = context.vignetteLayer1Factor = context.speedOffset = 0;
}

void CarCameraMain::PlayDistortionWave() const {
  const Ref<PostProcessor> post = PostProcessor::Instance();
  if (!post || !post->ActiveCamera()) return;
  const Ref<Camera> camera = post->SceneCamera();
  if (!camera) return;
  // The viewport runs from 0 to 1 and the effect from -1 to 1, so the middle at 0.5 becomes 0.
  const Vec3 seen = camera->WorldToViewport(_pointOfInterest.position);
  post->PlayDistortionWaveEffect({seen.x * 2 - 1, seen.y * 2 - 1});
}

void CarCameraMain::OnNitroActivate(CarController&) {
  // Double leaves the outer factor where an earlier event put it and only changes the look; Single
  // leaves the inner one.
  const CarBoostInputManager::Mode mode = _car->BoostManager().BoostMode();
  if (mode == CarBoostInputManager::Mode::Double) _nitroEffectFactorInner.desired = 1;
  if (mode == CarBoostInputManager::Mode::Single) _nitroEffectFactorOuter.desired = 1;
  PlayDistortionWave();
}

void CarCameraMain::OnNitroDeactivate(CarController&) {
  _nitroEffectFactorInner.desired = _nitroEffectFactorOuter.desired = 0;
}

void CarCameraMain::OnSpeedUpZoneActivate(PowerUpReward type) {
  if (type != PowerUpReward::SpeedUpZone) return;
  // A zone goes straight to the look of a double boost. It shares both targets with the nitro, so
  // the latest event decides.
  _nitroEffectFactorInner.desired = _nitroEffectFactorOuter.desired = 1;
  PlayDistortionWave();
}

void CarCameraMain::OnSpeedUpZoneDeactivate(PowerUpReward type) {
  if (type == PowerUpReward::SpeedUpZone)
    _nitroEffectFactorInner.desired = _nitroEffectFactorOuter.desired = 0;
}

// --- the car ---

// The camera listens to one car at a time.
void CarCameraMain::Subscribe() {
  Unsubscribe();
  // The car is kept apart from _car, because _car may already name the next one when the handlers
  // have to come off the old.
  _subscribedCar = _car;
  CarBoostInputManager& boost = _car->BoostManager();
  boost.onActivate.Add(this, &CarCameraMain::OnNitroActivate);
  boost.onMinigameActivate.Add(this, &CarCameraMain::OnNitroActivate);
  boost.onDeactivate.Add(this, &CarCameraMain::OnNitroDeactivate);
  PowerUpReceiver& powerUps = *_car->GetPowerUpReceiver();
  powerUps.onPowerUpActivation.Add(this, &CarCameraMain::OnSpeedUpZoneActivate);
  powerUps.onPowerUpDeactivation.Add(this, &CarCameraMain::OnSpeedUpZoneDeactivate);
}

void CarCameraMain::Unsubscribe() {
  // Emptied first, so a second call does nothing. Each handler added in Subscribe needs its
  // removal here, or a car would go on calling this camera.
  const Ref<CarController> car = std::exchange(_subscribedCar, {});
  if (!car) return;
  CarBoostInputManager& boost = car->BoostManager();
  boost.onActivate.Remove(this, &CarCameraMain::OnNitroActivate);
  boost.onMinigameActivate.Remove(this, &CarCameraMain::OnNitroActivate);
  boost.onDeactivate.Remove(this, &CarCameraMain::OnNitroDeactivate);
  PowerUpReceiver& powerUps = *car->GetPowerUpReceiver();
  powerUps.onPowerUpActivation.Remove(this, &CarCameraMain::OnSpeedUpZoneActivate);
  powerUps.onPowerUpDeactivation.Remove(this, &CarCameraMain::OnSpeedUpZoneDeactivate);
}

void CarCameraMain::AttachEffects() {
  const auto attach = [this](Ref<SceneObject> object, bool isEnabled) {
    // A disabled effect is switched off here; an enabled one is attached but not switched on.
    if (!isEnabled) return SetActiveSafe(object, false);
    if (object) object->Get<CameraCarEffect>()->AttachToCar(*_car, *this);
  };
  attach(_vfxSpeedEffectObj, _enableSpeedEffect);
  attach(_vfxRoadSurfaceEffect, _enableRoadSurfaceEffect);
}

void CarCameraMain::SurfaceJitter::Describe(FieldTable& table) {
  table.Field("surface", &SurfaceJitter::surface).Field("cameraJitter", &SurfaceJitter::cameraJitter);
}

void CarCameraMain::DescribeReactions(FieldTable& table) {
  using T = CarCameraMain;
  table.Field("surfaceJitters", &T::_surfaceJitters);
  table.Field("airJitter", &T::_airJitter);
  table.Field("wobbler", &T::_wobbler);
  table.Field("horSwingInTheAir", &T::_horSwingInTheAir);
  table.Field("horSwingScale", &T::_horSwingScale);
  table.Field("horSwingDuration", &T::_horSwingDuration);
  table.Field("roadIntersectionCheckDistance", &T::roadIntersectionCheckDistance);
  table.Field("roadIntersectionMinDistance", &T::roadIntersectionMinDistance);
  table.Field("jumpFailLandingEffect", &T::_jumpFailLandingEffect);
  table.Field("nitroEffectFadeTime", &T::nitroEffectFadeTime);
  table.Field("colorizeOnSingleNitro", &T::colorizeOnSingleNitro);
  table.Field("colorizeOnDoubleNitro", &T::colorizeOnDoubleNitro);
  table.Field("vignetteOnSingleNitro", &T::vignetteOnSingleNitro);
  table.Field("vignetteOnDoubleNitro", &T::vignetteOnDoubleNitro);
  table.Field("speedOffsetOnSingleNitro", &T::speedOffsetOnSingleNitro);
  table.Field("speedOffsetOnDoubleNitro", &T::speedOffsetOnDoubleNitro);
  table.Field("vfxSpeedEffectObj", &T::_vfxSpeedEffectObj);
  table.Field("enableSpeedEffect", &T::_enableSpeedEffect);
  table.Field("vfxRoadSurfaceEffect", &T::_vfxRoadSurfaceEffect);
  table.Field("enableRoadSurfaceEffect", &T::_enableRoadSurfaceEffect);
  table.Field("shakeLanding", &T::_shakeLanding);
  table.Field("shakeCollision", &T::_shakeCollision);
  table.Field("shakeWallCollision", &T::_shakeWallCollision);
}

}  // namespace zr
