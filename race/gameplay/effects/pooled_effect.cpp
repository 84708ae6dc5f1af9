#include "race/gameplay/effects/pooled_effect.h"

#include "platform/scene/object_tree.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"

namespace zr {

void PooledEffect::Deactivate() {
  HideUnderPool();
  SceneObjectPool::Destroy(this);
}

void PooledEffect::HideUnderPool() {
  if (ObjectTree::IsDying(Object())) return;  // it goes with the car that carries it
  Object().SetActive(false);
  if (const Ref<SceneObjectPool> pool = SceneObjectPool::Instance()) Object().SetParent(pool->Object());
}

void PooledEffect::AttachTo(SceneObject& carrier, const Vec3& localPosition, float scale) {
  // Colliders take their scale and their body when they are enabled.
  Object().SetParent(carrier);
  Object().SetLocalPose(localPosition, {});
  Object().SetLocalScale(Vec3::One() * scale);
  for (const Ref<Collider>& collider : Object().GetAllInChildren<Collider>()) collider->Rebuild();
}

void PooledEffect::AttachToFrontEdge(const CarController& car) {
  const Vec3& size = car.Physics().BodySize();
  AttachTo(car.Object(), {0, -size.y / 2, size.z / 2});
}

template struct Registered<PowerUpCompetitionMark>;

}  // namespace zr
