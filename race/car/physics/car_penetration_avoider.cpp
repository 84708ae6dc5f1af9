/*
 * Keeps a list of car pairs and measures once per step how far their body boxes overlap, seen
 * along the first car's axes. Add and Remove change the list, and UpdateTick drops pairs with a
 * vanished car before it measures the rest. The result stays in each entry for readers.
 */
#include "race/car/physics/car_penetration_avoider.h"

#include <algorithm>
#include <cmath>

#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

template struct Registered<CarPenetrationAvoider>;

std::vector<CarPenetrationAvoider::Entry>::iterator CarPenetrationAvoider::Find(const Collidable& a,
                                                                                const Collidable& b) {
  const Ref<CarPhysics> first = a.GetCarPhysics(), second = b.GetCarPhysics();
  return std::ranges::find_if(_entries, [&](const Entry& entry) {
    // Both orders match, so a pair added as a and b is also found, or removed, as b and a.
    return (entry.car1 == first && entry.car2 == second) || (entry.car1 == second && entry.car2 == first);
  });
}

void CarPenetrationAvoider::Add(const Collidable& a, const Collidable& b) {
  if (!a.GetCarPhysics() || !b.GetCarPhysics() || Find(a, b) != _entries.end()) return;
  // The order of this first call stays: box1 belongs to car1, whose axes the depth refers to.
  _entries.push_back({a.GetCarPhysics(), b.GetCarPhysics(), a.Get<BoxCollider>(), b.Get<BoxCollider>(), {}});
}

void CarPenetrationAvoider::Remove(const Collidable& a, const Collidable& b) {
  if (const auto entry = Find(a, b); entry != _entries.end()) _entries.erase(entry);
}

void CarPenetrationAvoider::UpdateTick() {
  std::erase_if(_entries, [](const Entry& entry) { return !entry.car1 || !entry.car2; });
  for (Entry& entry : _entries) entry.depth = Measure(entry);
}

// The boxes are switched off while the cars drive, so the physics can't be asked for the closest point.
Vec2 CarPenetrationAvoider::Measure(const Entry& entry) const {
  const BoxCollider &first = *entry.box1, &second = *entry.box2;
  const Vec3 half = second.size / 2;
  const Vec3 centre = first.Object().LocalToWorld().Point(first.center);
  // In the second box's own space the closest point is a plain clamp on each axis. If the first
  // centre lies inside that box, the clamp returns the centre itself and the offset becomes zero.
  const Vec3 way = second.Object().WorldToLocal().Point(centre) - second.center;
  const Vec3 closest = second.center + Vec3{Clamp(way.x, -half.x, half.x), Clamp(way.y, -half.y, half.y),
                                            Clamp(way.z, -half.z, half.z)};
  const Vec3 offset =
      first.Object().WorldToLocal().Point(second.Object().LocalToWorld().Point(closest)) - first.center;
  // For a body 2 m wide, a margin of 0.2 and a point 0.9 m aside, the depth is 1 + 0.2 - 0.9 = 0.3
  // m. Height isn't compared.
  const Vec2 depth{first.size.x / 2 + penetrationThreshold - std::fabs(offset.x),
                   first.size.z / 2 + penetrationThreshold - std::fabs(offset.z)};
  return depth.x > 0 && depth.y > 0 ? depth : Vec2();
}

void CarPenetrationAvoider::Describe(FieldTable& table) {
  table.Field("penetrationThreshold", &CarPenetrationAvoider::penetrationThreshold);
}

}  // namespace zr
