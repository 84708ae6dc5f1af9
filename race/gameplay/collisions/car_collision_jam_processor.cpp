/*
 * Goes through the cars and asks, for each registered contact of a target, whether a second
 * contact presses on the opposite side while both parties close in fast enough. A jam calls the
 * kill method given at construction and then resets the steering of the cars that squeezed. The
 * register must still hold this step's contacts when the pass runs.
 */
#include "race/gameplay/collisions/car_collision_jam_processor.h"

#include <algorithm>

#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

void CarCollisionJamProcessor::ProcessAll() {
  _targets.clear();
  for (const CarController* car : CarController::Instances()) _targets.push_back(car->GetCollidable());
  for (const Ref<Collidable>& target : _targets)
    if (target) ProcessAllForOneTarget(*target);
}

void CarCollisionJamProcessor::ProcessAllForOneTarget(Collidable& target) {
  // The first contact that proves a jam ends the walk, so a target gets at most one kill call in a
  // pass.
  for (const CarCollisionRegister::Item& item : _register.GetData(target))
    if (item.other && Process(target, *item.other)) return;
}

bool CarCollisionJamProcessor::Process(Collidable& target, Collidable& attacker) {
  // A one-hit car is passed over as the attacker, but may still be the opposite party in a jam.
  if (!target.IsAlive() || !attacker.IsAlive() || attacker.IsOneHit()) return false;
  const std::optional<Jam> jam = IsJammed(target, attacker);
  if (!jam) return false;
  _killMethod(attacker, target, jam->contactPoint, {}, jam->attackerHitDirection, jam->targetHitDirection,
              DamageType::JamCollision);
  // Either party may be a wall, which has no steering to reset.
  for (const Ref<Collidable>& party : {Ref(attacker), jam->other})
    if (party && party->IsCar())
      party->GetCarController()->NetworkProcessor().StrafeProcessor_ResetSteering();
  return true;
}

std::optional<CarCollisionJamProcessor::Jam> CarCollisionJamProcessor::IsJammed(
    const Collidable& target, const Collidable& attacker) const {
  using Item = CarCollisionRegister::Item;
  // A squeeze takes a second party. The count is also 0 when the pair is not valid input, such as
  // a dead car.
  if (_register.GetCollisionCountExclusive(target, attacker) == 0) return {};
  const std::span<const Item> items = _register.GetData(target);
  const auto attack =
      std::ranges::find_if(items, [&](const Item& item) { return item.other.Get() == &attacker; });
  if (attack == items.end()) return {};

  auto squeezes = [&](const Item& item) {
    using enum CarHitDirection;
    const CarHitDirection side = item.hitDirectionTarget;
    // Sides are seen from the target. With the attacker on the Left, the other contact must be on
    // the Right. The arguments are ordered by place, left before right and rear before front,
    // whichever of them is the attacker.
    switch (attack->hitDirectionTarget) {
      case Left: return side == Right && CheckLateralJamVelocity(target, attacker, *item.other);
      case Right: return side == Left && CheckLateralJamVelocity(target, *item.other, attacker);
      case Front: return side == Rear && CheckLongitudalJamVelocity(target, *item.other, attacker);
      case Rear: return side == Front && CheckLongitudalJamVelocity(target, attacker, *item.other);
      default: return false;
    }
  };
  // Further contacts with the attacker itself are skipped, since one car can't squeeze from both
  // sides.
  for (const Item& item : items)
    if (item.other && item.other != attack->other && squeezes(item))
      return Jam{attack->hitDirectionOther, attack->hitDirectionTarget, item.contactPoint, item.other};
  return {};
}

bool CarCollisionJamProcessor::CheckLateralJamVelocity(const Collidable& target, const Collidable& left,
                                                       const Collidable& right) {
  return CheckJamVelocity(left, right, target.Object().Right(),
                          GameplaySettings::CollisionSettings().JamDestructionLateralVelocityMps());
}

bool CarCollisionJamProcessor::CheckLongitudalJamVelocity(const Collidable& target, const Collidable& rear,
                                                          const Collidable& front) {
  return CheckJamVelocity(rear, front, target.Object().Forward(),
                          GameplaySettings::CollisionSettings().JamDestructionLongitudalVelocityMps());
}

// By the velocities with which the cars drove into this step: the solver leaves a jammed row no closing speed at all.
bool CarCollisionJamProcessor::CheckJamVelocity(const Collidable& first, const Collidable& second,
                                                const Vec3& axis, float margin) {
  auto speedAlong = [](const Collidable& party, const Vec3& direction) {
    // Only motion towards the target counts. A party that moves away, or one without a controller,
    // gives 0. With a margin of 5, speeds of 4 and 2 make a jam; 4 against a wall doesn't.
    const Ref<CarController> car = party.GetCarController();
    return car ? std::fmax(Dot(car->State().physics.rigidbodyOutput.velocity, direction), 0.0f) : 0;
  };
  return margin <= speedAlong(first, axis) + speedAlong(second, -axis);
}

}  // namespace zr
