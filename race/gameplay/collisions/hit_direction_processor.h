#pragma once

#include "platform/maths/maths.h"
#include "race/gameplay/collidables/collidable_types.h"

namespace zr {

class CarPhysics;
class Collidable;
class Wall;

// Where a car will be, as the collision prediction or a re-simulation sees it.
struct PredictionTransform {
  Vec3 position;
  Quat rotation;
};

// Finds the side of a car that a contact concerns. A pose, where one is given, stands for the car's present one.
// No test gives Up, and None means no side in particular.
struct HitDirectionProcessor {
  enum class CheckCondition { None, MassCenter, ContactPoint, ImpulseDirection };
  using Pose = const PredictionTransform*;

  // By where the other car is.
  static CarHitDirection HitDirectionByCenterMassCondition(const CarPhysics& target, const CarPhysics& other,
                                                           Pose targetPose = nullptr,
                                                           Pose otherPose = nullptr);
  // By where the point is. The margins are the shares of the car's faces that count.
  static CarHitDirection HitDirectionByContactPointCondition(const CarPhysics& target, const Vec3& point,
                                                             float marginLateral, float marginLongitudal,
                                                             Pose targetPose = nullptr);
  // By the axis along which the car is pushed; always gives a side.
  static CarHitDirection HitDirectionByImpulseCondition(const CarPhysics& target, const Vec3& impulse,
                                                        const Vec3& point, Pose targetPose = nullptr);

  static CarHitDirection HitDirection(const CarPhysics& target, const CarPhysics& other, const Vec3& point,
                                      const Vec3& impulse, CheckCondition condition,
                                      Pose targetPose = nullptr, Pose otherPose = nullptr);
  // The first answer of the mass centre and the contact point, and in the extended form of the impulse as well.
  static CarHitDirection HitDirection(const CarPhysics& target, const CarPhysics& other, const Vec3& point,
                                      const Vec3& impulse);
  static CarHitDirection HitDirectionExtended(const CarPhysics& target, const CarPhysics& other,
                                              const Vec3& point, const Vec3& impulse,
                                              Pose targetPose = nullptr, Pose otherPose = nullptr);
  static CarHitDirection HitDirection(const CarPhysics& target, const Wall& wall, const Vec3& point,
                                      const Vec3& impulse);

  static bool IsSideHitDirection(CarHitDirection direction) {
    return direction == CarHitDirection::Left || direction == CarHitDirection::Right;
  }
  // true: front.
  static bool IsPointFrontOrRear(const Collidable& target, const Vec3& point, Pose targetPose = nullptr);
  static bool IsPointLeftOrRight(const CarPhysics& target, const Vec3& point);  // true: left
};

}  // namespace zr
