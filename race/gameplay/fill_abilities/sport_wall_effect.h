#pragma once

#include <vector>

#include "race/gameplay/effects/pooled_effect.h"
#include "sound/sound_event.h"

namespace zr {

class Animator;
class DestructibleObstacle;
class ParticleSystem;

// One column of the sport ability's wall. What a car meets comes from its colliders and its obstacle.
class SportWallColumn : public Component {
 public:
  Ref<DestructibleObstacle> destructionRoot;
  std::vector<Ref<Collider>> obstacleColliders;

  void Init();  // stands it up whole, with its obstacle colliders off
  void ActivateColumnCollision(bool on) const;
  void ActivateObstacleCollision(bool on) const;

  void OnEnabled() override { ActivateColumnCollision(true); }
  static void Describe(FieldTable& table);
};

// A row of columns that rises behind a car in a cloud of smoke, stands for a while and sinks again.
class SportWallEffect : public PooledEffect {
 public:
  Ref<Animator> wallAnim;
  Ref<ParticleSystem> vfx;  // the smoke; may be none
  float despawnDelay = 5;   // seconds from the end of wall and smoke until it returns to the pool
  std::vector<Ref<SportWallColumn>> walls;

  // Times in seconds.
  static SportWallEffect& Raise(CarController& car, float smokeLifeTime, float wallLifeTime,
                                Ref<SportWallEffect> prefab);

  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  void Launch(CarController& car);

  CarSoundEvent _soundEvent{"ability_sport_roadblock"};
  float _smokeDuration = 0, _wallDuration = 0;
  double _activationTime = 0;  // step time
  bool _wallIsActive = false, _smokeIsActive = false;
};

}  // namespace zr
