#pragma once

#include "platform/core/notification.h"
#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;
class Collidable;

// Decides which marks a resolved collision leaves on cars: sparks, and who gets which dent.
struct CollisionFxManager {
  struct Attackers {
    bool lhs = false, rhs = false;
  };

  static inline Notification<CarController&, float /*strength*/> onDented;  // 0..1

  static void ProcessSparksByDamage(float damage, Ref<Collidable> attacker, const Collidable& victim,
                                    const Vec3& contactPoint);
  static void ProcessVisualDamage(const Collidable& lhs, const Collidable& rhs, const Vec3& contactPoint,
                                  const Vec3& impulse);
  // Which of two cars ran into the other. Both or neither may have.
  static Attackers ResolveAttackerAndVictim(const Collidable& lhs, const Collidable& rhs,
                                            const Vec3& contactPoint, const Vec3& impulse);
};

}  // namespace zr
