#pragma once

#include "foundation/pools/scene_object_pool.h"

namespace zr {

// The base of pooled vehicles that move by themselves, without the car simulation.
class PooledVehicle : public PoolObject {
 public:
  void Activate() override {
    Object().SetParent({}, false);
    Object().SetLocalScale(Vec3::One());
    Object().SetActive(true);
  }
  void Deactivate() override {
    Object().SetActive(false);
    SceneObjectPool::Destroy(*this);
  }
  bool IsActive() const override { return Object().IsActive(); }
};

}  // namespace zr
