/*
 * Boils a contact down to single vectors and the object that was touched; both means share one
 * loop, which is handed the member to average.
 */
#include "race/gameplay/collidables/contacts.h"

#include <span>

namespace zr {

namespace {

Vec3 MeanOf(const Contact& contact, Vec3 ContactPoint::*value) {
  Vec3 sum;
  for (const ContactPoint& point : std::span(contact.points).first(static_cast<size_t>(contact.count)))
    sum += point.*value;
  // An empty contact returns the untouched sum, so nothing is divided by zero.
  return contact.count > 0 ? sum / static_cast<float>(contact.count) : sum;
}

}  // namespace

SceneObject& OtherObjectOf(const Contact& contact) {
  // A collider without a body answers with its own object.
  return contact.otherBody ? contact.otherBody->Object() : contact.other->Object();
}

Vec3 MeanPointOf(const Contact& contact) { return MeanOf(contact, &ContactPoint::point); }
Vec3 MeanNormalOf(const Contact& contact) { return MeanOf(contact, &ContactPoint::normal); }
Vec3 FirstPointOf(const Contact* contact) {
  return contact && contact->count > 0 ? contact->points[0].point : Vec3();
}
Vec3 ImpulseOf(const Contact* contact) { return contact ? contact->impulse : Vec3(); }

}  // namespace zr
