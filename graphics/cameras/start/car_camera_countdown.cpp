/*
 * Holds the camera at a fixed offset from the car and shakes its yaw by the engine's rpm.
 * Attaching subscribes to the accelerator and the rpm, opens the start display and begins a
 * countdown; detaching ends the subscriptions. In between, the rpm events only store a value,
 * which UpdateCamera turns into the strength and pace of the shake.
 */
#include "graphics/cameras/start/car_camera_countdown.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/input/drive_buttons.h"
#include "race/session/flow/race_end_controller.h"
#include "race/upward/looks/car_vfx.h"
#include "race/upward/race_hud.h"
#include "rendering/post/post_processor.h"
#include "rendering/wireframe/wireframe_post_effect.h"
#include "rendering/wireframe/wireframe_post_effect_animator.h"

namespace zr {

template struct Registered<CarCameraCountdown>;

void CarCameraCountdown::UpdateCamera(float dt, float) {
  // Adds up the phase in periods instead of dividing the total time, so the wave doesn't jump when
  // the rpm changes its period. A frame of 0.02 s at a period of 0.1 s advances it by 0.2.
  _time += dt / shakePeriodOverRpm.Evaluate(_rpm);
  const float yaw =
      shakeAmpOverRpm.Evaluate(_rpm) * waveCurve.Evaluate(std::fmod(_time, waveCurve.Duration()));
  _cameraState.position = _target.Position() + _target.Rotation() * positionOffset;
  // The yaw is multiplied last, so it turns about the camera's own up axis, after the fixed
  // rotation.
  _cameraState.rotation = _target.Rotation() * Quat::Euler(rotation) * Quat::AngleAxis(yaw, Vec3::Up());
}

void CarCameraCountdown::OnCarAttach() {
  DriveButtons::onAccelerationButton.Add(this, &CarCameraCountdown::OnAccelerateButton);
  CarStartupRpmManager::onPlayerRpmChanged.Add(this, &CarCameraCountdown::SetRpm);
  // A camera attached again starts with a still engine and at the start of the wave.
  _rpm = _time = 0;
  RaceHud& hud = Upward<RaceHud>::Get();
  hud.ActivateRpmMinigame();
  hud.ActivateRace();
  RaceEndController::StartCountdownForAllCars(GameplaySettings::RaceJoinSettings().countdownAfterSkip);

  const Ref<PostProcessor> post = PostProcessor::Instance();
  if (LoadingSceneManager::ShowWireFrameAtStart() && post && post->wireframePostEffect)
    if (const auto animator = post->wireframePostEffect->Get<WireframePostEffectAnimator>())
      animator->StartEffect();
  // Covers each car in the race, not only the one attached.
  for (CarController* car : CarController::Instances()) Upward<CarVfx>::Get().SetDissolveActive(*car, false);
}

// Has to mirror the subscriptions of OnCarAttach; a handler left behind would let the accelerator
// start a countdown after this camera has gone.
void CarCameraCountdown::OnCarDetach() {
  DriveButtons::onAccelerationButton.Remove(this, &CarCameraCountdown::OnAccelerateButton);
  CarStartupRpmManager::onPlayerRpmChanged.Remove(this, &CarCameraCountdown::SetRpm);
}

// Doesn't read the flag, so each event of the button asks for the short countdown, for all cars
// and not just the player's.
void CarCameraCountdown::OnAccelerateButton(bool) {
  constexpr float shortCountdown = 3;  // seconds
  RaceEndController::StartCountdownForAllCars(shortCountdown);
}

void CarCameraCountdown::Describe(FieldTable& table) {
  using T = CarCameraCountdown;
  table.Field("positionOffset", &T::positionOffset);
  table.Field("rotation", &T::rotation);
  table.Field("shakeAmpOverRpm", &T::shakeAmpOverRpm);
  table.Field("shakePeriodOverRpm", &T::shakePeriodOverRpm);
  table.Field("waveCurve", &T::waveCurve);
}

}  // namespace zr
