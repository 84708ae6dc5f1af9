#pragma once

#include <functional>
#include <optional>

#include "race/gameplay/collisions/car_collision_register.h"
#include "race/gameplay/damage/damage_types.h"

namespace zr {

// Destroys a car that is squeezed hard enough between two others, or between another and a wall.
class CarCollisionJamProcessor {
 public:
  using KillMethod = std::function<void(Collidable& attacker, Collidable& victim, const Vec3& contactPoint,
                                        const Vec3& impulse, CarHitDirection attackerHitDirection,
                                        CarHitDirection victimHitDirection, DamageType type)>;

  struct Jam {
    CarHitDirection attackerHitDirection, targetHitDirection;
    Vec3 contactPoint;      // with the other party
    Ref<Collidable> other;  // squeezes from the side opposite the attacker
  };

  CarCollisionJamProcessor(const CarCollisionRegister& contacts, KillMethod kill)
      : _register(contacts), _killMethod(std::move(kill)) {}

  void ProcessAll();  // every living car; at the end of a physics step
  void ProcessAllForOneTarget(Collidable& target);
  bool Process(Collidable& target, Collidable& attacker);  // true when the target was jammed
  std::optional<Jam> IsJammed(const Collidable& target, const Collidable& attacker) const;

  static bool CheckLateralJamVelocity(const Collidable& target, const Collidable& left,
                                      const Collidable& right);
  static bool CheckLongitudalJamVelocity(const Collidable& target, const Collidable& rear,
                                         const Collidable& front);
  // Whether `first`, moving along the axis, and `second`, moving against it, close in by `margin` m/s together.
  static bool CheckJamVelocity(const Collidable& first, const Collidable& second, const Vec3& axis,
                               float margin);

 private:
  const CarCollisionRegister& _register;
  KillMethod _killMethod;
  // Of the running pass: a kill takes its car out of the list of living ones.
  std::vector<Ref<Collidable>> _targets;
};

}  // namespace zr
