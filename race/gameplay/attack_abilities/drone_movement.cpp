/*
 * Moves a drone step by step towards a goal by accelerating, braking and, if set, pulling it
 * there. The caller keeps the Motion between steps, while this object keeps the pull's timer and
 * the wandering offset, so Reset is needed before a new timed pull.
 */
#include "race/gameplay/attack_abilities/drone_movement.h"

#include <utility>

#include "foundation/maths/random_points.h"
#include "platform/core/time.h"

namespace zr {

Vec3 DroneMovement::SmoothRandomValue::Next() {
  // At a frequency of 2, a quarter of a second gives 0.5, halfway to the next point. At 0 the
  // share stays 0 and the point rests.
  const float share = static_cast<float>(Time::Now() - _lastTime) * frequency;
  if (share < 1) return LerpUnclamped(_point0, _point1, share);
  // It goes on from the goal that it has reached. After a pause, going on along the line would throw it far away.
  _point0 = std::exchange(_point1, InsideUnitSphere() * amplitude);
  _lastTime = Time::Now();
  return _point0;
}

bool DroneMovement::Step(Motion& motion, Vec3 goal, float dt) {
  constexpr float longestStep = 0.3f, leastSpeedKept = 0.01f;
  dt = std::fmin(dt, longestStep);
  if (useFloatingRandom) goal += floatingRandom.Next();
  // Measured before the move, so the facing and the arrival test below refer to where the step
  // began.
  const Vec3 way = goal - motion.position;

  Vec3 steering = chasingType == ChasingTypes::Spring ? way : Normalized(way);
  // A rate of 2 gives twice the goal's direction minus the drift's: goal (1, 0) and drift (0, 1)
  // give (2, -1), which cancels sideways motion.
  if (chasingType == ChasingTypes::Prediction)
    steering = LerpUnclamped(Normalized(motion.velocity), steering, trajectoryPredictionRate);
  if (useSpeedByDistance) steering *= speedByDistance.Evaluate(Length(way));
  motion.velocity += steering * (dt * acceleration);
  // With a drag of 4 and a step of 0.3 the factor would be -0.2 and turn the drone round; the
  // floor keeps its direction.
  if (useDrag) motion.velocity *= std::fmax(leastSpeedKept, 1 - dt * drag);
  motion.position += motion.velocity * dt;
  motion.facing = rotateByDirection ? way : motion.velocity;

  if (useLerpToTarget) {
    // The pull acts on the way that remains after this step's move: by the default curve, half of
    // it at 0.5 seconds.
    motion.position = LerpUnclamped(motion.position, goal, lerpCurve.Evaluate(_tForLerp));
    // Time alone counts as arrival here, whatever the distance.
    if ((_tForLerp += dt) >= timeForLerp) return true;
  }
  return Length(way) < requiredDistanceToTarget;
}

void DroneMovement::SmoothRandomValue::Describe(FieldTable& table) {
  table.Field("amplitude", &SmoothRandomValue::amplitude).Field("frequency", &SmoothRandomValue::frequency);
}

void DroneMovement::Describe(FieldTable& table) {
  using T = DroneMovement;
  table.Field("chasingType", &T::chasingType).Field("acceleration", &T::acceleration);
  table.Field("trajectoryPredictionRate", &T::trajectoryPredictionRate)
      .Field("requiredDistanceToTarget", &T::requiredDistanceToTarget);
  table.Field("useSpeedByDistance", &T::useSpeedByDistance).Field("speedByDistance", &T::speedByDistance);
  table.Field("useFloatingRandom", &T::useFloatingRandom).Field("floatingRandom", &T::floatingRandom);
  table.Field("useDrag", &T::useDrag)
      .Field("drag", &T::drag)
      .Field("rotateByDirection", &T::rotateByDirection);
  table.Field("useLerpToTarget", &T::useLerpToTarget)
      .Field("lerpCurve", &T::lerpCurve)
      .Field("timeForLerp", &T::timeForLerp);
}

}  // namespace zr
