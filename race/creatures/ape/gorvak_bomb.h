#pragma once

#include "foundation/pools/scene_object_pool.h"
#include "race/gameplay/damage/destruct_listeners.h"

namespace zr {

class Body;
class ParticleSystem;

// The blast of a bomb that lands. It only shows, and returns to the pool by itself.
class GorvakBombExplosion : public PoolObject {
 public:
  float lifeTime = 5;  // seconds

  void Play();

  void Activate() override;
  void Deactivate() override;
  bool IsActive() const override;
  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  double _deadTime = 0;  // game time
  Ref<ParticleSystem> _particleSystemMain;
};

// A breakable obstacle that flies to its target in an arc, and lies where it meets the road until a car smashes it.
class GorvakBomb : public PoolObject, public IOnDestructListener {
 public:
  static inline Notification<const Vec3& /*point*/> onBombHitTheGround;

  Ref<GorvakBombExplosion> explosionParticle;  // a template

  void Throw(Ref<Collidable> activator, const Vec3& from, const Vec3& to, float timeFlying);
  const Ref<Collidable>& Activator() const { return _activator; }  // the car that set the trap off

  void Activate() override;
  void Deactivate() override { Object().SetActive(false); }
  bool IsActive() const override { return Object().IsActive(); }
  void OnDestruct(Collidable&, DestructReason, Ref<DamageDealer>) override { SceneObjectPool::Destroy(this); }
  void OnContactBegin(const Contact& contact) override;
  static void Describe(FieldTable& table);

 private:
  Ref<Body> _rigidBody;
  Ref<Collidable> _activator;
  Vec3 _fromPos, _toPos, _velocity;  // of the last throw
  float _timeFlying = 0;             // seconds
};

}  // namespace zr
