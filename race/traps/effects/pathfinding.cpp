/*
 * Steers an object by turning it first and then moving it straight ahead. While a ray reports an
 * obstacle, the object only swerves and disregards the target; once the way is free it turns
 * towards the target again. The seconds passed in scale that turn and the flight, but not the
 * swerve.
 */
#include "race/traps/effects/pathfinding.h"

#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/physics/physics.h"

namespace zr {

template struct Registered<Pathfinding>;

// A car also has colliders for walls and for the road, on layers of their own.
void Pathfinding::OnCreated() { _layerMask = ~Layers::Mask({"Cars", "CarWall", "CarRoad", "CarsJump"}); }

void Pathfinding::Process(const SceneObject& target, float seconds) {
  if (const Vec3 avoidance = CheckObstacles(); avoidance != Vec3::Zero())
    Object().SetRotation(Object().Rotation() * Quat::Euler(avoidance * rotationMultiplier));
  else
    Turn(target, seconds);
  Move(seconds);
}

Vec3 Pathfinding::CheckObstacles() const {
  const SceneObject& object = Object();
  const auto hits = [&](const Vec3& offset, const Vec3& direction, float distance) {
    RayHit hit;
    return PhysicsWorld::Main().RayCast({object.Position() + offset * rayCastOffset, direction}, distance,
                                        _layerMask, hit);
  };
  const auto isBlocked = [&](const Vec3& side) { return hits(side, object.Forward(), detectionDistance); };

  // The left ray is asked first and decides when both sides are blocked.
  const Vec3 avoidance = isBlocked(-object.Right())  ? Vec3::Right()
                         : isBlocked(object.Right()) ? -Vec3::Right()
                                                     : Vec3::Zero();
  // A block above gives a downward share only if no floor lies within minDistanceToFloor.
  // Otherwise the ray below decides: blocked on the left and below but free above, the result is
  // Right plus Up.
  if (isBlocked(object.Up()) && !hits({}, -Vec3::Up(), minDistanceToFloor)) return avoidance - Vec3::Up();
  return isBlocked(-object.Up()) ? avoidance + Vec3::Up() : avoidance;
}

void Pathfinding::Turn(const SceneObject& target, float seconds) {
  const Quat aimed = Quat::LookAlong(target.Position() + Vec3::Up() * targetOffsetY - Object().Position());
  // A frame of 1/60 second covers a third of the remaining turn; at 0.05 seconds the share reaches
  // 1.
  Object().SetRotation(Slerp(Object().Rotation(), aimed, seconds * rotationalSpeed));
}

void Pathfinding::Move(float seconds) {
  Object().SetPosition(Object().Position() +
                       Object().Forward() * (GameplaySettings::Traps().fireball.ballSpeed * seconds));
}

}  // namespace zr
