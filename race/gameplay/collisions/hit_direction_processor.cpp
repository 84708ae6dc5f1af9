/*
 * Works out which side of a car was hit by turning positions into bearings from the car's nose, or
 * by comparing a push with the car's axes. The bearing tests share one rule for ends and sides and
 * may answer None, so the callers chain them from the other car's centre to the contact point, and
 * in the extended form to the impulse, which settles what is left. Walls go straight to the
 * contact point. Nothing is stored between calls, so a caller can test predicted poses and present
 * ones in any order.
 */
#include "race/gameplay/collisions/hit_direction_processor.h"

#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

namespace {

// The pointer is read during the call and not kept, so a temporary pose is enough. Null selects
// the rigidbody's pose.
PredictionTransform BodyPose(const CarPhysics& car, HitDirectionProcessor::Pose pose) {
  return pose ? *pose : PredictionTransform{car.Rigidbody()->Position(), car.Rigidbody()->Rotation()};
}

// Degrees from the car's nose to the point, to the right positive.
float BearingOf(const Vec3& point, const PredictionTransform& car) {
  return SignedAngle(car.rotation * Vec3::Forward(), point - car.position, car.rotation * Vec3::Up());
}

// The ends and the sides of a car each take so many degrees to either side of their axis.
CarHitDirection SideAtBearing(float bearing, float endHalfAngle, float sideHalfAngle) {
  const float away = std::fabs(bearing);
  // The ends are tested before the sides, so where wide angles make them overlap, the end wins.
  if (away <= endHalfAngle) return CarHitDirection::Front;
  if (away >= 180 - endHalfAngle) return CarHitDirection::Rear;
  // Measured from straight sideways: a bearing of 40 is 50 away from 90, which is more than 40, so
  // it belongs to no side.
  if (std::fabs(away - 90) > sideHalfAngle) return CarHitDirection::None;
  return bearing > 0 ? CarHitDirection::Right : CarHitDirection::Left;
}

// Of two opposite faces, a point is nearer to the one on whose side of the box's centre it lies.
Vec3 FromBoxCenter(const Vec3& point, const CarPhysics& car, const PredictionTransform& pose) {
  // The collider's centre is given in the car's own axes and has to be rotated before it is added.
  // With a centre 0.5 ahead of the pivot, a point 0.3 ahead of the pivot still counts as behind.
  return point - (pose.position + pose.rotation * car.GetCollider()->center);
}

}  // namespace

CarHitDirection HitDirectionProcessor::HitDirectionByCenterMassCondition(const CarPhysics& target,
                                                                         const CarPhysics& other,
                                                                         Pose targetPose, Pose otherPose) {
  // Both are well short of meeting, so a car standing off a corner gives None and leaves the
  // decision to a later test.
  constexpr float endHalfAngle = 15, sideHalfAngle = 40;
  return SideAtBearing(BearingOf(BodyPose(other, otherPose).position, BodyPose(target, targetPose)),
                       endHalfAngle, sideHalfAngle);
}

CarHitDirection HitDirectionProcessor::HitDirectionByContactPointCondition(const CarPhysics& target,
                                                                           const Vec3& point,
                                                                           float marginLateral,
                                                                           float marginLongitudal,
                                                                           Pose targetPose) {
  // The half angles are those under which the corners are seen from the middle. For a body 2 wide
  // and 4 long they are about 26.6 for the ends and 63.4 for the sides. They add up to 90, so
  // margins of 1 cover the whole circle, and smaller ones open gaps at the corners where the
  // answer is None.
  const Vec3& size = target.BodySize();
  return SideAtBearing(BearingOf(point, BodyPose(target, targetPose)),
                       std::atan2(size.x, size.z) * degreesPerRadian * marginLongitudal,
                       std::atan2(size.z, size.x) * degreesPerRadian * marginLateral);
}

CarHitDirection HitDirectionProcessor::HitDirectionByImpulseCondition(const CarPhysics& target,
                                                                      const Vec3& impulse, const Vec3& point,
                                                                      Pose targetPose) {
  // Without a pose, this takes the object's transform and not the rigidbody's as the bearing tests
  // do, and the forward and right axes come from the network processor. With a pose, everything
  // comes from that pose.
  const PredictionTransform pose =
      targetPose ? *targetPose : PredictionTransform{target.Object().Position(), target.Object().Rotation()};
  const CarNetworkProcessor& simulated = target.Get<CarController>()->NetworkProcessor();
  const Vec3 forward = targetPose ? pose.rotation * Vec3::Forward() : simulated.CarPhysics_Forward();
  const Vec3 right = targetPose ? pose.rotation * Vec3::Right() : simulated.CarPhysics_Right();

  // The vertical part is dropped, so that a car pressed down or thrown up is still judged by its
  // push along the ground plane.
  const Vec3 push = Normalized(ProjectOnPlane(impulse, pose.rotation * Vec3::Up()));
  const Vec3 offset = FromBoxCenter(point, target, pose);
  // The push only chooses the axis, and its sign plays no part; which end of that axis was hit
  // follows from the point. A push to the right with a point right of the centre gives Right, and
  // so does a push to the left. Ties go to the ends, and a point level with the centre counts as
  // Front or Right.
  if (std::fabs(Dot(push, right)) <= std::fabs(Dot(push, forward)))
    return Dot(offset, forward) >= 0 ? CarHitDirection::Front : CarHitDirection::Rear;
  return Dot(offset, right) >= 0 ? CarHitDirection::Right : CarHitDirection::Left;
}

CarHitDirection HitDirectionProcessor::HitDirection(const CarPhysics& target, const CarPhysics& other,
                                                    const Vec3& point, const Vec3& impulse,
                                                    CheckCondition condition, Pose targetPose,
                                                    Pose otherPose) {
  const CollisionSettings& settings = GameplaySettings::CollisionSettings();
  switch (condition) {
    case CheckCondition::MassCenter:
      return HitDirectionByCenterMassCondition(target, other, targetPose, otherPose);
    case CheckCondition::ContactPoint:
      return HitDirectionByContactPointCondition(target, point, settings.directionMarginCarLateral,
                                                 settings.directionMarginCarLongitudal, targetPose);
    case CheckCondition::ImpulseDirection:
      return HitDirectionByImpulseCondition(target, impulse, point, targetPose);
    // CheckCondition::None ends here too, so it is an error to pass it and not a way to skip the
    // test.
    default:
      LogError("unknown collision direction check condition: {0}", ToText(condition));
      return CarHitDirection::None;
  }
}

CarHitDirection HitDirectionProcessor::HitDirection(const CarPhysics& target, const CarPhysics& other,
                                                    const Vec3& point, const Vec3& impulse) {
  // Looks at the present poses only. The impulse is handed on but does not affect this form, which
  // can therefore still return None.
  const CarHitDirection found = HitDirectionByCenterMassCondition(target, other);
  return found != CarHitDirection::None
             ? found
             : HitDirection(target, other, point, impulse, CheckCondition::ContactPoint);
}

CarHitDirection HitDirectionProcessor::HitDirectionExtended(const CarPhysics& target, const CarPhysics& other,
                                                            const Vec3& point, const Vec3& impulse,
                                                            Pose targetPose, Pose otherPose) {
  // The order matters: the contact point is asked only when the other car stands off a corner, and
  // the impulse must come last because it leaves nothing undecided.
  for (CheckCondition condition : {CheckCondition::MassCenter, CheckCondition::ContactPoint}) {
    const CarHitDirection found =
        HitDirection(target, other, point, impulse, condition, targetPose, otherPose);
    if (found != CarHitDirection::None) return found;
  }
  return HitDirectionByImpulseCondition(target, impulse, point, targetPose);
}

CarHitDirection HitDirectionProcessor::HitDirection(const CarPhysics& target, const Wall&, const Vec3& point,
                                                    const Vec3&) {
  // A wall has no centre that would tell a side, so only the point counts, with margins of its
  // own. None remains possible near the corners.
  const CollisionSettings& settings = GameplaySettings::CollisionSettings();
  return HitDirectionByContactPointCondition(target, point, settings.directionMarginWallLateral,
                                             settings.directionMarginWallLongitudal);
}

bool HitDirectionProcessor::IsPointFrontOrRear(const Collidable& target, const Vec3& point, Pose targetPose) {
  // The target has to be a car, as its physics are used without a check.
  const CarPhysics& car = *target.GetCarPhysics();
  const PredictionTransform pose = BodyPose(car, targetPose);
  // A point exactly level with the centre counts as rear here, while the impulse test calls it
  // Front.
  return Dot(FromBoxCenter(point, car, pose), pose.rotation * Vec3::Forward()) > 0;
}

bool HitDirectionProcessor::IsPointLeftOrRight(const CarPhysics& target, const Vec3& point) {
  const PredictionTransform pose = BodyPose(target, nullptr);
  return Dot(FromBoxCenter(point, target, pose), pose.rotation * Vec3::Right()) < 0;
}

}  // namespace zr
