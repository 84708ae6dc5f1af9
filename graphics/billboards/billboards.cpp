/*
 * Drives two kinds of trackside sign in the late frame, both from the player's car and the current
 * race camera. BillboardCamera switches its container by distance and visibility, then copies the
 * camera's whole rotation. BillboardSprite keeps an appeared flag that changes with the car's
 * heading and distance, and turns about the vertical only.
 */
#include "graphics/billboards/billboards.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/destroy_for_server.h"
#include "platform/animation/animator.h"
#include "platform/drawing/camera.h"
#include "platform/particles/sprite_renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/session/participants/player_context.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {

template struct Registered<BillboardCamera>;
template struct Registered<BillboardSprite>;

namespace {

Ref<Camera> CurrentRaceCamera() {
  const Ref<SceneObject> rig = Upward<RaceCameras>::Get().CurrentCameraObject();
  return rig ? rig->GetInChildren<Camera>(true) : Ref<Camera>();
}

}  // namespace

void BillboardCamera::OnLateFrame() {
  const Ref<CarController> car = PlayerContext::Car();
  const bool isVisible = car && Distance(Object().Position(), car->Physics().Position()) < _showDistance &&
                         _renderer && _renderer->IsVisible();
  SetActiveSafe(_container, isVisible);
  if (!isVisible) return;
  // The camera is kept between frames and looked up again once it is gone or its object is
  // inactive, as after a change of race camera.
  if (!_camera || !_camera->Object().IsActiveInHierarchy()) _camera = CurrentRaceCamera();
  if (_camera) Object().SetRotation(_camera->Object().Rotation());
}

void BillboardSprite::OnCreated() { DestroyForServer(Object()); }

void BillboardSprite::OnLateFrame() {
  constexpr float aheadAngle = 30, passedAngle = 90;  // degrees from the car's heading
  const Ref<CarController> car = PlayerContext::Car();
  if (!car) return;
  const Vec3 way = Object().Position() - car->Physics().Position();
  // The two limits keep the sign from flickering. At 40 m and 20 degrees it appears, at 60 degrees
  // it stays, and beyond 90 degrees it folds away. Distance counts only for appearing.
  const float angle = Angle(car->Physics().Rotation() * Vec3::Forward(), way);
  if (!_isAppeared) {
    if (angle < aheadAngle && Length(way) < _distanceShowAnimation) SetAppeared(true);
  } else if (angle > passedAngle) {
    SetAppeared(false);
  } else if (const Ref<Camera> camera = CurrentRaceCamera(); camera && _renderer && _renderer->IsVisible()) {
    // Flattening the direction onto the ground plane keeps the sign upright when the camera looks
    // down.
    Object().SetRotation(Quat::LookAlong(ProjectOnPlane(-camera->Object().Forward(), Vec3::Up())));
  }
}

// The flag and the animation change together here, so OnEnabled can bring a reused sign back to
// its waiting state.
void BillboardSprite::SetAppeared(bool appeared) {
  _isAppeared = appeared;
  if (_animator) _animator->Play(appeared ? "CrocoHolo" : "CrocoHolo_wait");
}

void BillboardCamera::Describe(FieldTable& table) {
  using T = BillboardCamera;
  table.Field("renderer", &T::_renderer)
      .Field("container", &T::_container)
      .Field("showDistance", &T::_showDistance);
}

void BillboardSprite::Describe(FieldTable& table) {
  using T = BillboardSprite;
  table.Field("renderer", &T::_renderer)
      .Field("animator", &T::_animator)
      .Field("distanceShowAnimation", &T::_distanceShowAnimation);
}

}  // namespace zr
