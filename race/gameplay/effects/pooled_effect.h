#pragma once

#include "foundation/pools/scene_object_pool.h"

namespace zr {

// A pooled object that is busy for as long as it is shown.
class PooledEffect : public PoolObject {
 public:
  void Activate() override { Object().SetActive(true); }
  // Hides it, moves it under the pool's object, so that it doesn't end with a car that carried it, and hands it back.
  void Deactivate() override;
  bool IsActive() const override { return Object().IsActive(); }
};

// Marks a pick-up that counts for the running competition.
class PowerUpCompetitionMark : public PooledEffect {};

// Puts an effect on a car, unturned and unscaled.
void AttachEffect(Component& effect, SceneObject& carrier, const Vec3& localPosition = {});

}  // namespace zr
