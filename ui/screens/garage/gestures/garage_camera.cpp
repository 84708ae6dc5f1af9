/*
 * Turns the garage camera around a fixed point as the player drags, and on release may swing it to
 * a nearby target. OnFrame adds the drag to a desired angle, which Orbit follows through a filter;
 * Release ends the gesture and lets Settle choose the target.
 */
#include "ui/screens/garage/gestures/garage_camera.h"

#include <utility>

#include "platform/core/time.h"

namespace zr {

template struct Registered<GarageCamera>;

void GarageCamera::SetInputEnabled(bool on) {
  _isEnable = on;
  // _input doesn't exist before OnCreated, while the switch may be set earlier.
  if (_input) Release();
}

void GarageCamera::OnCreated() {
  _angle = ExpFilterSimple(0, _rotationTime);
  _input.emplace();
  // Computed once, so a later move of _target doesn't shift the centre of the orbit.
  _viewPoint = _target->Position() + _target->Up() * _pointOfInterestVeticalOffset;
}

void GarageCamera::OnFrame() {
  if (!_isEnable) return;
  Object().SetRotation(Quat::LookAlong(_viewPoint - Object().Position()));
  if (_input->inputStart1) _isFingerHeld = true, _isStopSent = false;
  if (_input->inputEnd1) return Release();
  _input->Update();
  if (_input->Dx() != 0) {
    onRotationStart.SafetyInvoke();
    // Scaled by screen width: with a speed of 180, a drag over a quarter of the screen adds 45.
    _angle.desired += _input->Dx() / float(Screen::Width()) * _dragRotationSpeed;
  } else if (!_isFingerHeld && !std::exchange(_isStopSent, true)) {
    onRotationStop.SafetyInvoke();
  }
  if (_isRotationEnabled) Orbit();
}

void GarageCamera::Orbit() {
  const float before = _angle.Current();
  _angle.Apply(Time::Delta());
  // The filter holds a total angle, so only this frame's change is applied: from 30 to 34 turns by
  // 4.
  const Quat turn = Quat::AngleAxis(_angle.Current() - before, _target->Up());
  Object().SetPose(_viewPoint + turn * (Object().Position() - _viewPoint), turn * Object().Rotation());
}

void GarageCamera::Release() {
  Settle();
  _input->ClearInput();
  _input->inputStart1 = _input->inputEnd1 = false;
  _isFingerHeld = false;
}

void GarageCamera::Settle() {
  if (_targets.empty()) return;
  const auto distanceTo = [this](int index) {
    return Distance(_targets[size_t(index)].transform->Position(), Object().Position());
  };
  // Scales the current target's distance: at a shift of 0.8 and distance 10, another has to be
  // nearer than 8.
  float nearest = distanceTo(_currentTargetIndex) * _magnetShift;
  for (int i = 0, current = _currentTargetIndex; i < int(_targets.size()); i++)
    if (i != current && distanceTo(i) < nearest) nearest = distanceTo(i), _currentTargetIndex = i;
  // The same target as last time leaves the angle where the drag put it.
  if (std::exchange(_lastSelectedIndex, _currentTargetIndex) == _currentTargetIndex) return;
  const float turn = DeltaAngle(_angle.desired, _targets[size_t(_currentTargetIndex)].angle);
  // The threshold decides the turn itself; no sound is played here.
  if (std::fabs(turn) > _minAngleForPlaySelectingSfx) _angle.desired += turn;
}

void GarageCamera::TargetAnglePair::Describe(FieldTable& table) {
  table.Field("transform", &TargetAnglePair::transform).Field("angle", &TargetAnglePair::angle);
}

void GarageCamera::Describe(FieldTable& table) {
  using T = GarageCamera;
  table.Field("targets", &T::_targets).Field("target", &T::_target);
  table.Field("pointOfInterestVeticalOffset", &T::_pointOfInterestVeticalOffset);
  table.Field("dragRotationSpeed", &T::_dragRotationSpeed).Field("rotationTime", &T::_rotationTime);
  table.Field("magnetShift", &T::_magnetShift)
      .Field("minAngleForPlaySelectingSfx", &T::_minAngleForPlaySelectingSfx);
  table.Field("isEnable", &T::_isEnable).Field("isRotationEnabled", &T::_isRotationEnabled);
}

}  // namespace zr
