#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

void PooledEffect::Deactivate() {
  Object().SetActive(false);
  if (const Ref<SceneObjectPool> pool = SceneObjectPool::Instance()) Object().SetParent(pool->Object());
  SceneObjectPool::Destroy(this);
}

template struct Registered<PowerUpCompetitionMark>;

void AttachEffect(Component& effect, SceneObject& carrier, const Vec3& localPosition) {
  effect.Object().SetParent(carrier);
  effect.Object().SetLocalPose(localPosition, {});
  effect.Object().SetLocalScale(Vec3::One());
}

}  // namespace zr
