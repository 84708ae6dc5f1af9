/*
 * Keeps two orbits, the current and the desired one, and in each frame moves the current one a
 * share of the way before it places the camera from it. Init sets both, so nothing is left to
 * fade. SetDesired changes only the goal, and TweenTo calls it again and again with values
 * between, so the camera trails the tween by the fade.
 */
#include "ui/screens/unpack/camera/camera_mover.h"

#include "platform/core/time.h"
#include "platform/drawing/camera.h"

namespace zr {

template struct Registered<CameraMover>;

namespace {
constexpr float fullTurn = 360;
}

void CameraMover::Init(const Vec3& poi, const Orbit& orbit) {
  _poi = _desiredPoi = poi;
  _orbit = _desired = orbit;
}

// Takes a turn out only if both azimuths are beyond it on the same side, and then out of both, so
// their difference and the fade stay as they were: 400 wanted and 370 current become 40 and 10,
// but 400 and 350 stay.
void CameraMover::SetDesired(const Vec3& poi, Orbit& orbit) {
  for (const float sign : {1.0f, -1.0f}) {
    if (orbit.azimuth * sign <= fullTurn || _orbit.azimuth * sign <= fullTurn) continue;
    orbit.azimuth -= sign * fullTurn;
    _orbit.azimuth -= sign * fullTurn;
  }
  _desiredPoi = poi;
  _desired = orbit;
}

void CameraMover::TweenTo(const Vec3& poi, const Orbit& orbit, float seconds) {
  // An older tween would go on calling SetDesired and fight the new one.
  _tween.Kill();
  _tween =
      Tween::Run(this, Vec3{_orbit.distance, _orbit.polar, _orbit.azimuth},
                 Vec3{orbit.distance, orbit.polar, orbit.azimuth}, seconds, [this, poi](const Vec3& values) {
                   Orbit step{values.x, values.y, values.z};
                   SetDesired(poi, step);
                 });
}

void CameraMover::MinimizeAzimuth(float target) {
  // Same direction, but written within half a turn of the target: for a target of 0, an azimuth of
  // 350 becomes -10, and the fade covers 10 degrees instead of 350.
  _orbit.azimuth = target + DeltaAngle(target, _orbit.azimuth);
}

void CameraMover::OnFrame() {
  // A share of what is left, not of the whole way: at 0.02 s a frame and a fade time of 0.5 s, 4
  // percent of the remaining gap closes, so the camera slows down as it nears its goal.
  const float share = Time::Delta() / _positionFadeTime;
  // With _fadeOnlyPolar a share of 1 takes distance and azimuth to their goals at once.
  UpdateCamera(share, _fadeOnlyPolar ? 1 : share);
}

void CameraMover::UpdateCamera(float polarShare, float share) {
  _orbit = {Lerp(_orbit.distance, _desired.distance, share), Lerp(_orbit.polar, _desired.polar, polarShare),
            Lerp(_orbit.azimuth, _desired.azimuth, share)};
  // The orbit has faded on by now even without a camera, so one that is bound later starts from
  // the current state.
  if (!mainCamera) return;
  SceneObject& camera = mainCamera->Object();
  // Points from the camera to the point of interest, hence the subtraction below. At polar 0 and
  // azimuth 0 the camera stands level with the point, to its left by the distance; at polar 90 it
  // is straight above.
  const Vec3 offset = Quat::AngleAxis(_orbit.azimuth, Vec3::Up()) *
                      Quat::AngleAxis(-_orbit.polar, Vec3::Forward()) * Vec3::Right() * _orbit.distance;
  const Vec3 target = _poi - offset;
  camera.SetPosition(_useMoveSpeed ? Lerp(camera.Position(), _desiredPoi - offset, Time::Delta() * _moveSpeed)
                                   : target);

  if (!_rotationCacheTransform) return camera.SetRotation(Quat::LookAlong(_poi - camera.Position()));
  // Turns towards the pose stored by the previous call; only then is the new ideal pose stored for
  // the next one.
  camera.SetRotation(
      Slerp(camera.Rotation(), _rotationCacheTransform->Rotation(), Time::Delta() * _rotationSpeed));
  _rotationCacheTransform->SetPose(target, Quat::LookAlong(_desiredPoi - target));
}

void CameraMover::Describe(FieldTable& table) {
  using T = CameraMover;
  table.Field("mainCamera", &T::mainCamera).Field("positionFadeTime", &T::_positionFadeTime);
  table.Field("fadeOnlyPolar", &T::_fadeOnlyPolar).Field("useMoveSpeed", &T::_useMoveSpeed);
  table.Field("rotationCacheTransform", &T::_rotationCacheTransform);
  table.Field("rotationSpeed", &T::_rotationSpeed).Field("moveSpeed", &T::_moveSpeed);
}

}  // namespace zr
