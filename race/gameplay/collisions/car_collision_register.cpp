/*
 * Collects the contacts of each target car, with the hit directions worked out on entry.
 * RegisterCollision fills the current list during a step and GetData reads it; ResetRegister then
 * turns it into the previous list, which GetCachedData serves in the next step. The spans point
 * into these lists, so they must not be kept across a registration or a reset.
 */
#include "race/gameplay/collisions/car_collision_register.h"

#include <algorithm>

#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/collisions/hit_direction_processor.h"

namespace zr {

bool CarCollisionRegister::IsInputValid(const Collidable& target) {
  return target.GetCarController() && target.IsAlive();
}

bool CarCollisionRegister::IsInputValid(const Collidable& target, const Collidable& other) {
  // Another car must be alive; of everything else, only a bounce wall is accepted.
  return IsInputValid(target) && (other.IsCar() ? other.IsAlive() : other.type == CollidableType::BounceWall);
}

void CarCollisionRegister::RegisterCollision(Collidable& target, Collidable& other, const Contact& contact) {
  if (!IsInputValid(target, other)) return;
  Item item{MeanPointOf(contact), Normalized(contact.impulse), MeanNormalOf(contact), other};
  const CarPhysics& car = *target.GetCarPhysics();
  if (other.IsCar()) {
    const CarPhysics& otherCar = *other.GetCarPhysics();
    item.hitDirectionOther =
        HitDirectionProcessor::HitDirection(otherCar, car, item.contactPoint, item.impactDirection);
    item.hitDirectionTarget =
        HitDirectionProcessor::HitDirection(car, otherCar, item.contactPoint, item.impactDirection);
  } else {
    // Only bounce walls get here, and each needs a Wall component beside its Collidable.
    item.hitDirectionTarget =
        HitDirectionProcessor::HitDirection(car, *other.GetWall(), item.contactPoint, item.impactDirection);
  }

  auto contacts = std::ranges::find(_cars, Ref(target), &Contacts::car);
  // The result of insert replaces the old iterator, which is invalid once the vector has grown.
  if (contacts == _cars.end()) contacts = _cars.insert(contacts, {target, {}, {}});
  contacts->current.push_back(item);
}

const CarCollisionRegister::Contacts* CarCollisionRegister::Find(const Collidable& car) const {
  for (const Contacts& contacts : _cars)
    if (contacts.car.Get() == &car) return &contacts;
  return nullptr;
}

std::span<const CarCollisionRegister::Item> CarCollisionRegister::GetData(const Collidable& target) const {
  const Contacts* contacts = Find(target);
  return contacts ? contacts->current : std::span<const Item>();
}

std::span<const CarCollisionRegister::Item> CarCollisionRegister::GetCachedData(
    const Collidable& target) const {
  const Contacts* contacts = Find(target);
  return contacts ? contacts->previous : std::span<const Item>();
}

int CarCollisionRegister::GetCollisionCountExclusive(const Collidable& target,
                                                     const Collidable& exclusive) const {
  if (!IsInputValid(target, exclusive)) return 0;
  // Counts contacts, not parties: two items with the same third car make 2.
  return static_cast<int>(std::ranges::count_if(
      GetData(target), [&](const Item& item) { return item.other.Get() != &exclusive; }));
}

void CarCollisionRegister::ResetRegister() {
  std::erase_if(_cars, [](const Contacts& contacts) { return !contacts.car; });
  for (Contacts& contacts : _cars) {
    // The swap hands this step's items over without copying, and the older buffer is emptied for
    // reuse. A car without contacts in this step ends up with an empty previous list too.
    contacts.previous.swap(contacts.current);
    contacts.current.clear();
  }
}

}  // namespace zr
