/*
 * Moves the menu camera between stored poses and blends the location's fog to match. MoveToState
 * takes the lead from whichever state moved the camera before, starts separate tweens for position
 * and rotation, and then passes the wanted fog to SetFog. The leading state is kept in WorldState,
 * so all CameraState components share it, and the fog is shared through the cached values of
 * LocationRenderSettings. The field of view takes no part in these tweens: MenuCameraFraming
 * writes it each frame from the CameraState on the same object.
 */
#include "graphics/cameras/menu/camera_state.h"

#include <utility>

#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "rendering/location/location_render_settings.h"

namespace zr {

template struct Registered<CameraState>;
template struct Registered<MenuCameraFraming>;

namespace {

// The state whose MoveToState last ran with a camera; the next one to move uses it to find whose
// tweens to stop.
struct LeadingCameraState {
  Ref<CameraState> state;
};

// The location's authored fog is its default; the cached values are those that the shaders get.
void ShowFog(const Color& color, float start, float end) {
  const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance();
  if (!location) return;
  location->cachedFogColor = color;
  location->cachedLinearFogStart = start;
  location->cachedLinearFogEnd = end;
}

}  // namespace

// A null camera changes nothing, not even which state leads. Both tweens start from the object's
// present pose, so a move that interrupts another carries on from wherever the camera is.
void CameraState::MoveToState(Ref<Camera> camera) {
  if (!camera) return;
  // The previous state may be this one. Its own tweens are then stopped before new ones start, so
  // two tweens never pull the same camera.
  if (const Ref<CameraState> previous = std::exchange(WorldState<LeadingCameraState>().state, this))
    previous->StopMoving();
  const CameraStateData& pose = _cameraStateData;
  SceneObject& object = camera->Object();
  _moveTween = Tween::Run(camera.Get(), object.Position(), pose.position, pose.moveDuration,
                          [&object](const Vec3& position) { object.SetPosition(position); })
                   .SetEase(pose.moveEase);
  _rotateTween = Tween::Run(camera.Get(), object.Rotation(), Quat::Euler(pose.rotation), pose.rotateDuration,
                            [&object](const Quat& rotation) { object.SetRotation(rotation); })
                     .SetEase(pose.rotateEase);
  const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance();
  if (!location) return;
  // A state without fog of its own still blends, towards the location's authored values; otherwise
  // the fog of the previous state would stay.
  if (fog)
    SetFog(fogColor, fogStart, fogEnd);
  else
    SetFog(location->fogColor, location->linearFogStart, location->linearFogEnd);
}

// Needs a camera, unlike MoveToState. It sets only the pose: the fog and the leading state stay as
// they are.
void CameraState::SetState(Ref<Camera> camera) {
  camera->Object().SetPose(_cameraStateData.position, Quat::Euler(_cameraStateData.rotation));
}

// Scales the angle in inverse proportion to the aspect. With 60 degrees stored, a 4:3 display gets
// 60 * 1.778 / 1.333 = 80, and a 2:1 display about 53. Without a main camera the stored angle is
// returned unscaled.
float CameraState::GetNeedFOV() const {
  constexpr float usualAspect = 16 / 9.0f;
  const Ref<Camera> camera = Camera::Main();
  return camera ? Fov() * usualAspect / camera->Aspect() : Fov();
}

// Starts from the cached values, which are the fog now on show, so a blend that cuts another short
// doesn't jump. The old tween has to go first, or both would write the same values.
void CameraState::SetFog(const Color& color, float start, float end) {
  _fogTween.Kill();
  const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance();
  if (!location) return;
  // Everything is captured by value, so the start colours and distances stay fixed while ShowFog
  // overwrites the cached ones.
  const auto blend = [=, fromColor = location->cachedFogColor, fromStart = location->cachedLinearFogStart,
                      fromEnd = location->cachedLinearFogEnd](float way) {
    ShowFog(Lerp(fromColor, color, way), Lerp(fromStart, start, way), Lerp(fromEnd, end, way));
  };
  _fogTween = Tween::Run(this, 0.0f, 1.0f, fogTransitionDuration, blend).SetEase(fogTransitionEasing);
}

void CameraState::ClearFog(Ref<Camera> camera) {
  const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance();
  if (camera && location) ShowFog(location->fogColor, location->linearFogStart, location->linearFogEnd);
}

// Includes the fog, so that a state that has lost the lead can't write over the fog of its
// successor.
void CameraState::StopMoving() {
  for (Tween* tween : {&_moveTween, &_rotateTween, &_fogTween}) tween->Kill();
}

void CameraState::OnDisabled() { StopMoving(); }

void CameraState::CameraStateData::Describe(FieldTable& table) {
  using T = CameraStateData;
  table.Field("position", &T::position)
      .Field("moveDuration", &T::moveDuration)
      .Field("moveEase", &T::moveEase);
  table.Field("rotation", &T::rotation).Field("rotateDuration", &T::rotateDuration);
  table.Field("rotateEase", &T::rotateEase);
  table.Field("fov", &T::fov).Field("fovDuration", &T::fovDuration).Field("fovEase", &T::fovEase);
}

void CameraState::Describe(FieldTable& table) {
  using T = CameraState;
  table.Field("cameraStateData", &T::_cameraStateData).Field("fog", &T::fog).Field("fogColor", &T::fogColor);
  table.Field("fogStart", &T::fogStart).Field("fogEnd", &T::fogEnd);
  table.Field("fogTransitionDuration", &T::fogTransitionDuration)
      .Field("fogTransitionEasing", &T::fogTransitionEasing);
}

// Needs both a CameraState and a Camera on the object. Taking the larger angle means that displays
// wider than 16:9 keep the stored one, so 60 stays 60 where GetNeedFOV gives 53.
void MenuCameraFraming::OnFrame() {
  const CameraState& state = *Get<CameraState>();
  Get<Camera>()->fieldOfView = std::max(state.Fov(), state.GetNeedFOV());
}

}  // namespace zr
