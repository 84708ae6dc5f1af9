/*
 * Holds the pose, height and heading calculations for obstacles that hover over the road and move
 * in physics steps.
 */
#include "race/traffic/obstacles/road_hovering.h"

#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/track/road.h"

namespace zr {

void SteppedPose::Place(SceneObject& object, const Vec3& position, const Quat& rotation) {
  // Both ends of the blend get the same pose, so Show can't slide the object over from its last
  // place.
  object.SetPose(position, rotation);
  *this = {position, position, rotation, rotation};
}

void SteppedPose::BeginStep() {
  previousPosition = desiredPosition;
  previousRotation = desiredRotation;
}

void SteppedPose::Show(SceneObject& object) const {
  // The shown pose runs up to one step behind. With steps of 0.02 seconds, a frame 0.005 seconds
  // after a step shows a quarter of the way.
  const float share = Clamp01(float(Time::Now() - Time::StepNow()) / Time::Step());
  object.SetPose(Lerp(previousPosition, desiredPosition, share),
                 Slerp(previousRotation, desiredRotation, share));
}

void AttachInPlace(RoadPosition& road, const Vec3& position, const Vec3& forward) {
  RoadPositionStatic::AttachToRoad(road, position, forward);
  RoadPositionStatic::TryAttachToSegment(road, position, RoadPositionStatic::GetSegment(road));
}

float GroundCorrection(const SceneObject& object, const Vec3& up, float height) {
  constexpr float above = 1, reach = 20;  // metres
  RayHit hit;
  const bool isHit =
      PhysicsWorld::Main().RayCast({object.Position() + up * above, -up}, reach, Road::LayerMask(), hit);
  // The ray starts 1 metre above the object, which is taken off again. For a height of 0.5, a hit
  // at 1.2 gives 0.3 to rise, and a miss gives 1.5.
  return height - ((isHit ? hit.distance : 0) - above);
}

Quat HeadingTowards(const RoadPositionStatic::Sample& road, const Vec3& position, const Quat& otherwise) {
  constexpr float leastDistance = 0.05f;  // metres; nearer, the direction is noise
  const Vec3 way = ProjectOnPlane(road.position - position, road.up);
  return Length(way) < leastDistance ? otherwise : Quat::LookAlong(way, road.up);
}

}  // namespace zr
