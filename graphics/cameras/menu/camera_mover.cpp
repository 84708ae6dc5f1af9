/*
 * Orbits a camera around a centre. Drags change the two angles and a pinch or the wheel changes
 * the distance; both recompute the pivot, towards which OnFrame eases the camera. The shared state
 * keeps drags out while a zoom lasts.
 */
#include "graphics/cameras/menu/camera_mover.h"

#include <utility>

#include "graphics/cameras/menu/screen_coefficient.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"

namespace zr {

template struct Registered<CameraMoverV2>;

void CameraMoverV2::UpdateCameraPivot() {
  // At azimuth 0, polar 30 and distance 10 the pivot lies at about (-8.7, 5, 0) from the centre; a
  // polar of 90 is straight above it.
  const Quat orbit = Quat::AngleAxis(_azimuth, Vec3::Up()) * Quat::AngleAxis(-_polar, Vec3::Forward());
  _cameraPivot = center - orbit * Vec3::Right() * _distance;
}

void CameraMoverV2::OnStarted() {
  if (!_cameraTransform) _cameraTransform = Camera::Main()->Object();
  // The camera's own position serves as the pivot until the first drag or zoom, as ResetOrbit
  // changes only the numbers.
  _cameraPivot = _cameraTransform->Position();
  ResetOrbit();
}

void CameraMoverV2::ResetOrbit() {
  _distance = _distanceStart;
  _polar = _polarStart;
  _azimuth = _azimuthStart;
}

void CameraMoverV2::OnFrame() {
  if (const std::optional<float> pinch = ReadPinch()) {
    _state = States::Zoom;
    _distance =
        Clamp(_distance + *pinch * _zoomSpeed * ScreenCoefficient(), _minMaxDistance.x, _minMaxDistance.y);
    UpdateCameraPivot();
  } else if (_state == States::Zoom) {
    _state = States::None;
  }
  const Quat towardsCenter = Quat::LookAlong(center - _cameraPivot);
  _cameraTransform->SetPose(
      Lerp(_cameraTransform->Position(), _cameraPivot, smoothSpeed * Time::Delta()),
      Lerp(_cameraTransform->Rotation(), towardsCenter, smoothRotation * Time::Delta()));
}

std::optional<float> CameraMoverV2::ReadPinch() {
  constexpr float pixelsPerWheelStep = 40;
  const std::vector<Touch>& touches = Input::Touches();
  if (touches.size() < 2) {
    // Forgets the old gap, so the next pinch starts from zero change.
    _fingersPrevDistance.reset();
    return Input::Scroll() == 0 ? std::nullopt : std::optional(-Input::Scroll() * pixelsPerWheelStep);
  }
  const float distance = Distance(touches[0].position, touches[1].position);
  // Fingers going from 200 to 260 pixels apart give -60, which brings the camera closer. The first
  // frame has no earlier gap and gives 0, which still counts as a pinch.
  return std::exchange(_fingersPrevDistance, distance).value_or(distance) - distance;
}

void CameraMoverV2::OnDisabled() {
  if (_resetOnDisable) ResetOrbit();
}

void CameraMoverV2::OnDrag(PointerEvent& event) {
  if (_state == States::Zoom) return;
  if (Time::Now() > _timer + _deltaMoveDelay) ClassifyDrag(event.position);
  // Without a clear direction a drag turns both angles, unless free navigation is off.
  const bool isFree = _state == States::None && !_disableFreeNavigation;
  const float scale = Time::Delta() * ScreenCoefficient();
  if (isFree || _state == States::Vertical)
    _polar = Clamp(_polar + _polarSpeed * scale * event.delta.y / float(Screen::Height()), _minMaxPolar.x,
                   _minMaxPolar.y);
  if (isFree || _state == States::Horizontal)
    _azimuth = Clamp(_azimuth + _azimuthSpeed * scale * event.delta.x / float(Screen::Width()),
                     _minMaxAzimuth.x, _minMaxAzimuth.y);
  UpdateCameraPivot();
}

void CameraMoverV2::ClassifyDrag(Vec2 position) {
  _timer = Time::Now();
  // The position is stored even when the move proves too short, so each check measures from the
  // last.
  const Vec2 deltaMove = std::exchange(_prevPos, position) - position;
  _state = States::None;
  if (Length(deltaMove) <= _minLength) return;
  // With a range of 30, a slope of 20 is horizontal, 70 is vertical and 45 stays None.
  const float slope = DegreesOffHorizontal(deltaMove);
  if (slope <= _angleRange) _state = States::Horizontal;
  if (90 - slope <= _angleRange) _state = States::Vertical;
}

void CameraMoverV2::Describe(FieldTable& table) {
  using T = CameraMoverV2;
  table.Field("cameraTransform", &T::_cameraTransform, "none").Field("minLength", &T::_minLength);
  table.Field("polarSpeed", &T::_polarSpeed).Field("azimuthSpeed", &T::_azimuthSpeed);
  table.Field("smoothRotation", &T::smoothRotation).Field("smoothSpeed", &T::smoothSpeed);
  table.Field("angleRange", &T::_angleRange).Field("deltaMoveDelay", &T::_deltaMoveDelay);
  // In each of these pairs x is the lower bound and y the upper.
  table.Field("minMaxPolar", &T::_minMaxPolar).Field("minMaxAzimuth", &T::_minMaxAzimuth);
  table.Field("minMaxDistance", &T::_minMaxDistance).Field("zoomSpeed", &T::_zoomSpeed);
  table.Field("distanceStart", &T::_distanceStart).Field("azimuthStart", &T::_azimuthStart);
  table.Field("polarStart", &T::_polarStart).Field("disableFreeNavigation", &T::_disableFreeNavigation);
  table.Field("resetOnDisable", &T::_resetOnDisable);
}

}  // namespace zr
