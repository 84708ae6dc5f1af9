/*
 * Keeps an orbit of its own, changes it by the frame's gestures, holds it within the configured
 * limits and passes it to the camera mover as the desired one. The mover does the smoothing, so a
 * change here shows up gradually, except in Rewind and on enabling, which can set the mover at
 * once. Switching input off or fixing the view stops the reading of gestures, while the mover goes
 * on fading to the last orbit it was given.
 */
#include "ui/screens/unpack/camera/free_view_camera_controller.h"

namespace zr {

template struct Registered<FreeViewCameraController>;

void FreeViewCameraController::OnStarted() {
  OnEnabled();
  // An empty hook in this class, called after the setup so that a derived class has the last word.
  DisableViewController();
}

void FreeViewCameraController::OnEnabled() {
  // Each enabling drops the player's view and returns to the initial one, which
  // SaveCurrentPositionToInitial can replace beforehand.
  _orbit = {_distanceInitial, _polarInitial, _azimuthInitial};
  if (_cameraMover && _initCameraMover) _cameraMover->Init(pointOfInterest->Position(), _orbit);
}

void FreeViewCameraController::OnFrame() {
  if (_fixedOnPoint || !_isEnable) return;
  _inputWrapper.Update();
  // Two fingers that land in the same frame still raise one notification.
  if (_inputWrapper.inputStart1 || _inputWrapper.inputStart2) onStartFreeView.SafetyInvoke();
  if (_inputWrapper.inputEnd1) onEndFreeView.SafetyInvoke();

  constexpr float pixelsPerWheelStep = 40;
  // Adds the wheel to the pinch as if the fingers had spread by 40 pixels a step, so both share
  // one formula.
  const float spread = _inputWrapper.dz + Input::Scroll() * pixelsPerWheelStep;
  const Vec2 screen{float(Screen::Width()), float(Screen::Height())};
  // During a pinch the default limits of 2 and 12 metres widen to 1 and 13. Once it ends, the next
  // frame clamps the orbit back to 2 to 12, and the mover's fade makes that a soft return.
  const float rubber = _inputWrapper.IsZoomGesture() ? config.distanceRubber : 0;
  _orbit.distance = Clamp(_orbit.distance - spread / Length(screen) * config.distanceSpeed,
                          config.distanceMin - rubber, config.distanceMax + rubber);
  // With equal limits, as by default, the polar angle is pinned to them.
  _orbit.polar = Clamp(_orbit.polar - _inputWrapper.Dy() / screen.y * config.polarSpeed, config.polarMin,
                       config.polarMax);
  // Scaled by the screen, so half its width at a speed of 10 turns 5 degrees at any resolution.
  _orbit.azimuth += _inputWrapper.Dx() / screen.x * config.azimuthSpeed;
  if (!config.azimuthUnbound) _orbit.azimuth = Clamp(_orbit.azimuth, config.azimuthMin, config.azimuthMax);
  // Hands over its own orbit by reference, so whole turns the mover takes out vanish here too and
  // the two azimuths stay comparable.
  _cameraMover->SetDesired(pointOfInterest->Position(), _orbit);
}

void FreeViewCameraController::SetInputEnabled(bool on) {
  _isEnable = on;
  // Cleared on switching off as well as on, so neither starts with old gesture state.
  _inputWrapper.ClearInput();
}

// The orbit is a copy: _orbit stays untouched, and after Unfix the next frame steers back to it.
void FreeViewCameraController::FixOnPosition(const Vec3& point, Orbit orbit) {
  _fixedOnPoint = true;
  _cameraMover->SetDesired(point, orbit);
}

void FreeViewCameraController::ResetToInitPos() {
  _orbit = {_distanceInitial, _polarInitial, _azimuthInitial};
  // Rewrites only the mover's current azimuth; the new orbit reaches it with the next frame that
  // reads input.
  _cameraMover->MinimizeAzimuth(_azimuthInitial);
}

void FreeViewCameraController::SaveCurrentPositionToInitial() {
  _distanceInitial = _orbit.distance;
  _polarInitial = _orbit.polar;
  _azimuthInitial = _orbit.azimuth;
}

void FreeViewCameraController::Rewind() {
  _orbit = {config.distanceMin, config.polarMin, config.azimuthMin};
  _cameraMover->Init(pointOfInterest->Position(), _orbit);
}

void FreeViewCameraController::ClearEvntSubscribers() {
  // Drops the subscribers of everyone, not just the caller's.
  onStartFreeView.RemoveAll();
  onEndFreeView.RemoveAll();
}

void FreeViewCameraController::Config::Describe(FieldTable& table) {
  using T = Config;
  table.Field("distanceMin", &T::distanceMin).Field("distanceRubber", &T::distanceRubber);
  table.Field("distanceMax", &T::distanceMax).Field("distanceSpeed", &T::distanceSpeed);
  table.Field("polarMin", &T::polarMin).Field("polarMax", &T::polarMax).Field("polarSpeed", &T::polarSpeed);
  table.Field("azimuthUnbound", &T::azimuthUnbound).Field("azimuthMin", &T::azimuthMin);
  table.Field("azimuthMax", &T::azimuthMax).Field("azimuthSpeed", &T::azimuthSpeed);
}

void FreeViewCameraController::Describe(FieldTable& table) {
  using T = FreeViewCameraController;
  table.Field("isEnable", &T::_isEnable).Field("cameraMover", &T::_cameraMover);
  table.Field("pointOfInterest", &T::pointOfInterest).Field("config", &T::config);
  table.Field("distanceInitial", &T::_distanceInitial).Field("polarInitial", &T::_polarInitial);
  table.Field("azimuthInitial", &T::_azimuthInitial).Field("initCameraMover", &T::_initCameraMover);
}

}  // namespace zr
