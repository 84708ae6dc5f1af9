/*
 * Describes a ramp's lip as a launch frame and turns the speed and heading of an arriving car into
 * the start values of a ballistic jump. A car is first judged by its entry angle.
 * InitJumpSimulation then limits its speed, pitch and yaw to the ramp's ranges and writes
 * position, velocity and acceleration into the simulation. The angles are in degrees and are taken
 * between the object's own axes and the car's direction.
 */
#include "race/car/jumps/jump_spline.h"

#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_state.h"

namespace zr {

void JumpSpline::OnCreated() {
  // Worked out once from the rotation at creation, so turning the object later doesn't turn the
  // default plane.
  _planeNormal = Object().Rotation() * Quat::AngleAxis(angleToAxisYDefault, Vec3::Up()) * Vec3::Right();
}

Vec3 JumpSpline::ClosestOnDefaultPlane(const Vec3& point) const {
  return point - _planeNormal * Dot(point - Object().Position(), _planeNormal);
}

bool JumpSpline::IsInsideEntryAngle(const CarController& car) const {
  if (!isCanMiss) return true;
  Vec3 up = Object().Up();
  // Flattened onto the plane across the ramp's up, so the car's pitch doesn't count. Left is
  // negative: with limits of 90 and 90, -95 is refused.
  float angle = SignedAngle(Object().Forward(), ProjectOnPlane(car.State().physics.forward, up), up);
  return angle >= -axisYEntryAngleLeft && angle <= axisYEntryAngleRight;
}

void JumpSpline::InitJumpSimulation(JumpSimulation& simulation, float speedKmh,
                                    const Vec3& carForward) const {
  Vec3 forward = Object().Forward(), up = Object().Up(), right = Object().Right();
  // The inner fmax keeps the upper bound from falling below the lower one.
  float launchKmh = Clamp(speedKmh, startSpeedMinKmph, std::fmax(startSpeedMinKmph, startSpeedMaxKmph));
  float pitch = Clamp(SignedAngle(forward, ProjectOnPlane(carForward, right), right), angleToHorizonMin,
                      angleToHorizonMax) *
                radiansPerDegree;
  float yaw =
      Clamp(SignedAngle(forward, ProjectOnPlane(carForward, up), up), -angleToAxisYLeft, angleToAxisYRight) *
      radiansPerDegree;
  float speed = launchKmh / 3.6f;
  simulation.active = true;
  // The speed that was clamped away returns as playback rate: at 360 km/h and a maximum of 300 the
  // arc is that of 300, run 1.2 times as fast.
  simulation.timeScale = speedKmh / launchKmh;
  simulation.p0 = Object().Position();
  simulation.v0 = right * (speed * std::cos(pitch) * std::sin(yaw)) + up * (speed * std::sin(pitch)) +
                  forward * (speed * std::cos(pitch) * std::cos(yaw));
  simulation.a = up * (-9.8f * gravityMultiplierOverCarSpeedKmph.Evaluate(launchKmh));
}

float JumpSpline::JumpDurationEstimate() const {
  // Zero means that no estimate was set.
  if (jumpDurationEstimate != 0) return jumpDurationEstimate;
  LogError("jump spline {0}have incorrect juimp time", Name());
  return 0.5f;
}

void JumpSpline::Describe(FieldTable& table) {
  table.Field("angleToAxisYDefault", &JumpSpline::angleToAxisYDefault);
  table.Field("angleToAxisYLeft", &JumpSpline::angleToAxisYLeft);
  table.Field("angleToAxisYRight", &JumpSpline::angleToAxisYRight);
  table.Field("angleToHorizonMin", &JumpSpline::angleToHorizonMin);
  table.Field("angleToHorizonMax", &JumpSpline::angleToHorizonMax);
  table.Field("gravityMultiplierOverCarSpeedKmph", &JumpSpline::gravityMultiplierOverCarSpeedKmph);
  table.Field("startSpeedMinKmph", &JumpSpline::startSpeedMinKmph);
  table.Field("startSpeedMaxKmph", &JumpSpline::startSpeedMaxKmph);
  table.Field("isPrimary", &JumpSpline::isPrimary).Field("isCanMiss", &JumpSpline::isCanMiss);
  table.Field("axisYEntryAngleLeft", &JumpSpline::axisYEntryAngleLeft);
  table.Field("axisYEntryAngleRight", &JumpSpline::axisYEntryAngleRight);
  table.Field("jumpDurationEstimate", &JumpSpline::jumpDurationEstimate);
}
template struct Registered<JumpSpline>;

}  // namespace zr
