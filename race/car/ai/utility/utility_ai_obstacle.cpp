/*
 * Answers what the obstacle state asks about a thing on the track: whether it still stands, and
 * where its nearest point and its middle are.
 */
#include "race/car/ai/utility/utility_ai_obstacle.h"

#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

template struct Registered<UtilityAiObstacle>;

void UtilityAiObstacle::Describe(FieldTable& table) { table.Field("type", &UtilityAiObstacle::type); }

void UtilityAiObstacle::OnCreated() { _collider = Get<Collider>(); }

bool UtilityAiObstacle::IsActive() const {
  // Something breakable counts by IsAlive() alone, even if its collider is off.
  const Ref<GameplayDestructible> destructible = Get<GameplayDestructible>();
  return destructible ? destructible->IsAlive() : _collider && _collider->IsEnabled();
}

Vec3 UtilityAiObstacle::GetClosestPoint(const Vec3& point) const {
  return _collider ? _collider->ClosestPoint(point) : Object().Position();
}

Vec3 UtilityAiObstacle::GetCenterPoint() const {
  Vec3 center;
  if (const Ref<BoxCollider> box = Get<BoxCollider>())
    center = box->center;
  else if (const Ref<SphereCollider> sphere = Get<SphereCollider>())
    center = sphere->center;
  else if (const Ref<CapsuleCollider> capsule = Get<CapsuleCollider>())
    center = capsule->center;
  // The collider's center is in the object's own axes, so it is turned before it is added.
  return Object().Position() + Object().Rotation() * center;
}

}  // namespace zr
