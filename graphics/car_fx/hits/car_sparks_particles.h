#pragma once

#include "graphics/car_fx/registry/car_pool_vfx.h"
#include "platform/content/resources.h"
#include "race/gameplay/collidables/wall.h"

namespace zr {

class Animator;
class Gradient;
class ParticleSystem;

// A pooled burst or stream of sparks. The frozen pose of its animator's state "idle" sets how strong it is: the state's
// beginning is full power. Powers are 0..1.
class CarSparksParticles : public PooledEffect {
 public:
  static constexpr float MaxLifeTime = 10;  // seconds after which a stream ends, whatever its owner does

  // Names one use of an instance, and is empty once that has gone back to the pool.
  class Lease {
   public:
    Lease() = default;
    explicit Lease(Ref<CarSparksParticles> sparks) : _sparks(sparks), _use(sparks ? sparks->_uses : 0) {}
    explicit operator bool() const { return _sparks && _sparks->_uses == _use; }
    CarSparksParticles* operator->() const { return &*_sparks; }

   private:
    Ref<CarSparksParticles> _sparks;
    int _use = 0;
  };

  void Play(float power, bool debris, bool flash);
  void Play(float power, const Gradient& debrisColors, int debrisCount);
  void StartContinuous(float power, bool debris);
  void StopContinuous();  // it dies out over its life time
  void StopImmediate();
  void StopAndDestroy();

  void Activate() override;
  void Deactivate() override;
  bool IsActive() const override;
  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Start(float power, bool debris);

  float _lifeTime = 2;          // seconds
  Ref<ParticleSystem> _debris;  // this and the next may be none
  Ref<SceneObject> _flash;

  Ref<ParticleSystem> _particleSystemMain;
  Ref<Animator> _animator;
  double _deadTime = 0, _startTime = 0;  // game time
  bool _isContinous = false, _isDeadContinuous = false;
  int _uses = 0;
};

// The sparks of a wreck that hits the road.
class CarDestroyedSparksParticles : public PooledEffect {
 public:
  void Activate() override;
  void Deactivate() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _lifeTime = 2;   // seconds
  double _deadTime = 0;  // game time
};

// The stream that each kind of wall gives a car that scrapes along it.
class WallCollisionEffectSettings : public Asset {
 public:
  Ref<CarSparksParticles> operator[](Wall::SurfaceType surface) const;  // none for soft walls
  static void Describe(FieldTable& table);

 private:
  Ref<CarSparksParticles> _concreteParticles, _metalParticles;
};

// Sparks under a wheel that touches down.
class CarBottomSparkEffect {
 public:
  void Activate(CarController& car, int wheelIndex, bool large) const;
  static void Describe(FieldTable& table);

 private:
  Ref<CarPoolVfxWithTimer> _bottomSparkVfxLarge, _bottomSparkVfxSmall;
};

}  // namespace zr
