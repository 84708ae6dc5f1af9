#pragma once

#include <vector>

#include "foundation/pools/scene_object_pool.h"
#include "race/gameplay/damage/destruct_listeners.h"

namespace zr {

class DestructibleObstacle;
class ParticleSystem;

// Removes a spawned effect when its particles have died out.
class VFXAutoDestroy : public Component {
 public:
  enum class DestructionMethod {
    Default,                     // the whole object
    VfxParticlesControllerPool,  // hands its controller back to the pool, and removes only itself
  };

  DestructionMethod method = DestructionMethod::Default;

  void OnCreated() override;
  void OnFrame() override;

 private:
  std::vector<Ref<ParticleSystem>> _particleSystems;
};

// Base of the components that put a copy of an effect into the scene. The race server has none of them.
class VFXSpawner : public Component {
 public:
  Ref<SceneObject> prefab;  // may be none

  void OnCreated() override;
  static void Describe(FieldTable& table);

 protected:
  void Spawn(const Vec3& position, Ref<SceneObject> parent) const;
};

// Where its object is when its destruction begins.
class VFXOnDestruct : public VFXSpawner, public IOnStartDestructListener {
 public:
  void OnStartDestruct() const { Spawn(Object().Position(), Object().Parent()); }
  void OnStartDestruct(Collidable&, DestructReason, Ref<DamageDealer>, const Contact*) override {
    OnStartDestruct();
  }
};

// In the middle of its object's mesh, at every hit that the object survives.
class VFXOnHit : public VFXSpawner, public IOnHitListener {
 public:
  void OnHit(Collidable& sender, float damage, DamageType type) override;
};

// Whenever its object appears again; not the first time.
class VFXOnSpawn : public VFXSpawner {
 public:
  void OnEnabled() override;

 private:
  bool _isRepeatedSpawn = false;
};

// A pooled effect that shows until it is handed back.
class VFXOnObstacleBreakController : public PoolObject {
 public:
  void Activate() override { Object().SetActive(true); }
  void Deactivate() override { Object().SetActive(false); }
  bool IsActive() const override { return Object().IsActive(); }
};

// Such an effect on a car that collects a gate. It leaves the car a frame after it was hidden.
class VFXOnGateEnter : public VFXOnObstacleBreakController {
 public:
  void Deactivate() override;
  void RemoveParents();
};

// Shows an effect for as long as an obstacle lies broken.
class VFXOnObstacleBreak : public Component {
 public:
  void OnCreated() override;
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnBreak();
  void OnRespawn();

  Ref<VFXOnObstacleBreakController> _vfxProto;
  Ref<DestructibleObstacle> _obstacle;
  Ref<VFXOnObstacleBreakController> _vfxInstance;
};

}  // namespace zr
