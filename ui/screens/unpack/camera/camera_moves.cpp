#include "ui/screens/unpack/camera/camera_moves.h"

#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/maths/random.h"
#include "ui/screens/unpack/gift/gift_cube.h"

namespace zr {

template struct Registered<CinematicCameraController>;
template struct Registered<CameraShaker>;
template struct Registered<CameraProxy>;

CinematicCameraController::Pose CinematicCameraController::ViewpointOf(const SceneObject& target) {
  // The target's right is taken as the picture's up, so the view is rolled a quarter turn against
  // the target.
  return {target.Position() - target.Forward(), Quat::LookAlong(target.Forward(), target.Right())};
}

// Ends when the flight back begins, not when it lands: out for 0.5 s, standing for 0.4 s, then
// this routine is done while the return takes another 0.5 s. IsMoving tells when the camera is
// home.
Routine CinematicCameraController::FocusOn(Ref<SceneObject> target) {
  // Both poses are taken once, so a target that moves meanwhile isn't followed.
  const Pose home = CameraPose(), viewpoint = ViewpointOf(*target);
  StartRoutine(MoveObject(cameraTransform, false, home, viewpoint, effectDurationSeconds));
  co_await Seconds(effectDurationSeconds + cameraStandingDurationSeconds);
  StartRoutine(MoveObject(cameraTransform, true, viewpoint, home, effectDurationSeconds));
}

void CinematicCameraController::MoveTo(const SceneObject& target) {
  StartRoutine(MoveObject(cameraTransform, true, CameraPose(), ViewpointOf(target), effectDurationSeconds));
}

Routine CinematicCameraController::MoveObject(Ref<SceneObject> object, bool isLastMove, Pose start, Pose end,
                                              float seconds) {
  _isMoving = true;
  // The object is tested again after every wait, since it may be gone by then; the flag below is
  // still settled.
  for (float way = 0; way < 1 && object; co_await NextFrame()) {
    // Advanced before the pose is set, so the last step is made with a way of 1 or more and none
    // stops short of the end.
    way += Time::Delta() / seconds;
    object->SetPose(Lerp(start.position, end.position, way), Slerp(start.rotation, end.rotation, way));
  }
  // After a move that isn't the last, the flag stays up and so covers the pause before the flight
  // back.
  _isMoving = !isLastMove;
}

// --- the shake ---

void CameraShaker::OnCreated() {
  GiftCube::onBoxClick.Add(this, &CameraShaker::Shake);
  _giftCube->onDestoyCube.Add(this, &CameraShaker::Disable);
}

void CameraShaker::Shake() {
  constexpr float durationSeconds = 0.1f, magnitude = 0.1f;  // metres
  // A new tap replaces the running shake, so two never push the camera at once.
  _shake.Stop();
  if (cameraTransform) _shake = StartRoutine(ShakeCamera(durationSeconds, magnitude));
}

Routine CameraShaker::ShakeCamera(float seconds, float magnitude) {
  constexpr float stepSeconds = 0.025f;
  const Vec3 home = cameraTransform->Position();
  for (float elapsed = 0; elapsed < seconds; co_await Seconds(stepSeconds)) {
    elapsed += Time::Delta();
    // Of 0.1 s, the first 0.075 s have the full reach of 0.1 m; at 0.0875 s it is 0.05 m, and at
    // 0.1 s nothing.
    const float reach = magnitude * (1 - Clamp01(4 * elapsed / seconds - 3));  // fades in the last quarter
    const auto offset = [reach] { return Random::Shared().Range(-reach, reach); };
    cameraTransform->SetPosition(cameraTransform->Position() + Vec3{offset(), offset(), offset()});
  }
  // The jolts add up on the current position rather than on home, so without this line the camera
  // would stay displaced.
  cameraTransform->SetPosition(home);
}

void CameraShaker::Describe(FieldTable& table) { table.Field("giftCube", &CameraShaker::_giftCube); }

// --- the proxy ---

void CameraProxy::OnStarted() {
  // A camera from the scene's settings wins; the main one only fills the gap.
  if (!_mainCamera) _mainCamera = Camera::Main();
}

void CameraProxy::OnLateFrame() {
  // With a point of interest the proxy's own rotation is overwritten, and this has to happen
  // before the pose is copied to the camera below.
  if (_poi) _proxy->SetRotation(Quat::LookAlong(_poi->Position() - _proxy->Position()));
  if (_mainCamera) _mainCamera->Object().SetPose(_proxy->Position(), _proxy->Rotation());
}

void CameraProxy::Describe(FieldTable& table) {
  table.Field("mainCamera", &CameraProxy::_mainCamera)
      .Field("proxy", &CameraProxy::_proxy)
      .Field("poi", &CameraProxy::_poi);
}

}  // namespace zr
