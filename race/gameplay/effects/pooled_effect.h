#pragma once

#include "foundation/pools/scene_object_pool.h"

namespace zr {

class CarController;

// A pooled object that is busy for as long as it is shown.
class PooledEffect : public PoolObject {
 public:
  void Activate() override { Object().SetActive(true); }
  void Deactivate() override;  // hides it and hands it back
  bool IsActive() const override { return Object().IsActive(); }

  // Turned like the carrier.
  void AttachTo(SceneObject& carrier, const Vec3& localPosition = {}, float scale = 1);
  void AttachToFrontEdge(const CarController& car);  // low on its nose

 protected:
  void HideUnderPool();  // so that it doesn't end with a car that carried it
};

// Marks a pick-up that counts for the running competition.
class PowerUpCompetitionMark : public PooledEffect {};

}  // namespace zr
