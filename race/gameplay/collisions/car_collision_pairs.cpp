/*
 * Keeps a list of touching car pairs that grows on contact enter and shrinks on exit or when a car
 * drops out of the race. Lookups accept the two cars in either order.
 */
#include "race/gameplay/collisions/car_collision_pairs.h"

#include "platform/core/time.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

void CarCollisionPairs::ResolveCarColisionEnter(Collidable& lhs, Collidable& rhs) {
  // A repeated enter keeps the first time and adds no second entry.
  if (lhs.IsCar() && rhs.IsCar() && GetCollisionTime(lhs, rhs) < 0)
    _pairs.push_back({lhs, rhs, Time::StepNow()});
}

void CarCollisionPairs::ResolveCarColisionExit(const Collidable& lhs, const Collidable& rhs) {
  std::erase_if(_pairs, [&](const Pair& pair) { return pair.Holds(lhs) && pair.Holds(rhs); });
}

void CarCollisionPairs::RemoveInvalidPairs() {
  auto isRacing = [](Ref<Collidable> car) { return car && car->IsActiveAndEnabled() && car->IsAlive(); };
  std::erase_if(_pairs, [&](const Pair& pair) { return !isRacing(pair.lhs) || !isRacing(pair.rhs); });
}

bool CarCollisionPairs::IsCollidingWithCar(const CarPhysics& car) const {
  return GetCollisionTime(*car.Get<Collidable>()) >= 0;
}

double CarCollisionPairs::GetCollisionTime(const Collidable& lhs, const Collidable& rhs) const {
  for (const Pair& pair : _pairs)
    if (pair.Holds(lhs) && pair.Holds(rhs)) return pair.enterTime;
  return -1;
}

// Given the same car twice, the search accepts any partner and returns the time of the oldest pair
// in the list.
double CarCollisionPairs::GetCollisionTime(const Collidable& car) const { return GetCollisionTime(car, car); }

bool CarCollisionPairs::IsRecent(double enterTime) const {
  // The -1 for no contact fails the first test. With a period of 2 s, a contact begun at 10 s is
  // recent until just before 12 s.
  return enterTime > 0 && Time::StepNow() - enterTime < testTimePeriod;
}

}  // namespace zr
