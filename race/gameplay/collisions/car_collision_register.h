#pragma once

#include <span>
#include <vector>

#include "platform/core/life.h"
#include "platform/maths/maths.h"
#include "race/gameplay/collidables/collidable_types.h"

namespace zr {

class Collidable;
struct Contact;

// For every car, its lasting contacts with living cars and bounce walls: those of this physics step for the search for
// jams, and those of the step before for the car's physics.
class CarCollisionRegister {
 public:
  struct Item {
    Vec3 contactPoint;
    Vec3 impactDirection;  // of unit length
    Vec3 normal;           // the mean of the contact's normals
    Ref<Collidable> other;
    CarHitDirection hitDirectionOther = CarHitDirection::None;  // None for a wall
    CarHitDirection hitDirectionTarget = CarHitDirection::None;
  };

  static bool IsInputValid(const Collidable& target);  // a living car
  static bool IsInputValid(const Collidable& target, const Collidable& other);

  void RegisterCollision(Collidable& target, Collidable& other, const Contact& contact);
  std::span<const Item> GetData(const Collidable& target) const;        // of this step
  std::span<const Item> GetCachedData(const Collidable& target) const;  // of the step before
  int GetCollisionCountExclusive(const Collidable& target, const Collidable& exclusive) const;
  void ResetRegister();  // at the end of a step; the lists keep their memory

 private:
  struct Contacts {
    Ref<Collidable> car;
    std::vector<Item> current, previous;
  };
  const Contacts* Find(const Collidable& car) const;

  std::vector<Contacts> _cars;
};

}  // namespace zr
