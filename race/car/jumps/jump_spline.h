#pragma once

#include "platform/maths/curve.h"
#include "platform/scene/object.h"
#include "race/car/jumps/jump_simulation.h"

namespace zr {

class CarController;

// The lip of a ramp: from which side cars may come, and how it launches them. Its object's axes are the launch frame.
class JumpSpline : public Component {
 public:
  using Simulation = JumpSimulation;

  float angleToAxisYDefault = 0;                         // yaw of the plane that bots keep to, degrees
  float angleToAxisYLeft = 10, angleToAxisYRight = 10;   // launch yaw
  float angleToHorizonMin = 20, angleToHorizonMax = 20;  // launch pitch
  Curve gravityMultiplierOverCarSpeedKmph = Curve::Constant(1);
  float startSpeedMinKmph = 30, startSpeedMaxKmph = 300;
  bool isPrimary = false;  // of its ramp
  bool isCanMiss = true;   // false: every entry is accepted
  float axisYEntryAngleLeft = 90, axisYEntryAngleRight = 90;
  float jumpDurationEstimate = 0;  // seconds of flight, to time tricks

  bool IsInsideEntryAngle(const CarController& car) const;
  void InitJumpSimulation(JumpSimulation& simulation, float speedKmh, const Vec3& carForward) const;
  float JumpDurationEstimate() const;
  // The nearest point of the default plane.
  Vec3 ClosestOnDefaultPlane(const Vec3& point) const;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Vec3 _planeNormal = Vec3::Right();
};

}  // namespace zr
