/*
 * Moves a hovering obstacle through its life in the pool. Activate resets it without a place, Init
 * attaches it to the road, and from then on each step computes a desired pose that OnFrame shows.
 * A derived class chooses the movement in ProcessMovement and can hand it to
 * ProcessMovementInternal. Steps and frames do nothing until the road state is valid, and again
 * once the obstacle is broken.
 */
#include "race/traffic/obstacles/moving_obstacle.h"

#include "platform/core/time.h"

namespace zr {

void MovingObstacleAbstract::Activate() {
  PooledVehicle::Activate();
  Destructible().Respawn();
  Get<Collider>()->SetEnabled(false);  // until it is placed
  // The void state keeps IsMoving false, so a reused obstacle can't move from its former place
  // before Init.
  RoadPositionStatic::InitVoidState(_roadState);
  _isBroken = false;
}

void MovingObstacleAbstract::Init(const Vec3& position, const Quat& rotation) {
  constexpr float filterSeconds = 0.1f, integrationStep = 0.005f;
  _isBroken = false;
  _pose.Place(Object(), position, rotation);
  AttachInPlace(_roadState, position, rotation * Vec3::Forward());
  // The models and the filter start afresh at the new place; otherwise motion from an earlier use
  // would carry over.
  targetFollowModel.Init(position, 1);
  lateralTiltModel.Init(Object(), 1);
  if (RoadPositionStatic::IsValid(_roadState)) _roadTracking = RoadPositionStatic::SampleState(_roadState);
  _driveFilter = {0, filterSeconds, integrationStep};
  Get<Collider>()->SetEnabled(true);
}

void MovingObstacleAbstract::OnDisabled() {
  if (const Ref<Collider> collider = Get<Collider>()) collider->SetEnabled(false);
}

void MovingObstacleAbstract::OnBroken(DestructibleObstacle&, CarController& author) {
  // The derived class is called first, while _isBroken is still false.
  OnBeforeBroken(author);
  _isBroken = true;
}

bool MovingObstacleAbstract::IsMoving() const {
  return !_isBroken && Destructible().IsAlive() && RoadPositionStatic::IsValid(_roadState);
}

void MovingObstacleAbstract::OnStep() {
  if (IsMoving()) ProcessMovement(Time::Step());
}

void MovingObstacleAbstract::OnFrame() {
  if (IsMoving()) _pose.Show(Object());
}

// 1. The target hovers above the road's point that the speeds reach in this step.
// 2. A spring follows the target.
// 3. The height above the real ground is corrected: upwards at once, downwards slowly.
// 4. It looks at the road's point, and tilts with its sideways motion.
void MovingObstacleAbstract::ProcessMovementInternal(float seconds, const MovementSettings& movement) {
  constexpr float sinkSeconds = 1;
  _pose.BeginStep();
  const RoadPositionStatic::Sample& road = _roadTracking =
      RoadPositionStatic::Trace(_roadState, movement.speed * seconds, movement.strafeSpeed * seconds);
  const Quat along = Quat::LookAlong(road.forward, road.up);
  const Vec3 up = along * Vec3::Up();
  // A reference into the pose, so the changes to position below reach it directly.
  Vec3& position = _pose.desiredPosition = road.position + up * movement.desiredHeight;

  if (movement.followSpringDamperFactor > 0) {
    // The disturbance acts only through the spring, so it has no effect when the follow factor is
    // 0.
    targetFollowModel.SetInputs(position + movement.positionDisturbance);
    targetFollowModel.Process(seconds);
    position = Lerp(position, targetFollowModel.Output(), movement.followSpringDamperFactor);
  }

  if (movement.keepDistanceAboveGroundFactor > 0) {
    _driveFilter.desired = GroundCorrection(Object(), up, movement.desiredHeight);
    // A correction of +0.5 lifts the obstacle by 0.5 in this very step, so it doesn't sink into
    // rising ground. Once the correction is no longer positive, the filter eases down from there
    // with a time of 1 second.
    if (_driveFilter.desired > 0) _driveFilter.current = _driveFilter.desired;
    _driveFilter.SetT(_driveFilter.desired > 0 ? 0 : sinkSeconds);
    _driveFilter.Apply(seconds);
    position += up * (_driveFilter.current * Clamp01(movement.keepDistanceAboveGroundFactor));
  }

  _pose.desiredRotation = HeadingTowards(road, position, along);
  // Without tilt the heading is final, and the tilt model isn't advanced either.
  if (movement.lateralTiltFactor <= 0) return;
  lateralTiltModel.Process(seconds, movement.strafeSpeed);
  const Quat tilt = Quat::AngleAxis(lateralTiltModel.Output(), _pose.desiredRotation * Vec3::Forward());
  _pose.desiredRotation = _pose.desiredRotation * Slerp(Quat(), tilt, movement.lateralTiltFactor);
}

void MovingObstacleAbstract::ProcessCrossRoad() {
  constexpr double pauseSeconds = 1;
  if (!TryTurnLeft() && !TryTurnRight()) _crossroadEnterDelay = Time::Now() + pauseSeconds;
}

void MovingObstacleAbstract::Describe(FieldTable& table) {
  using Own = MovingObstacleAbstract;
  table.Field("obstacleType", &Own::obstacleType).Field("targetFollowModel", &Own::targetFollowModel);
  table.Field("lateralTiltModel", &Own::lateralTiltModel);
}

}  // namespace zr
