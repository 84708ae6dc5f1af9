#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "race/car/controller/car_collision_handler.h"
#include "race/gameplay/damage/destruct_listeners.h"

namespace zr {

class Animator;
class CarController;
class ExplodeCarParts;
class GameplayDestructible;
class VFXParticlesController;

// Flashes a red vignette whenever the local player's car takes damage.
class VFXGetDamageEffect : public Component {
 public:
  void OnEnabled() override { StartRoutine(ListenToPlayer()); }
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine ListenToPlayer();
  void OnGetDamage(Collidable&);
  Routine Flash();

  Ref<SceneObject> _fxHolder;
  Ref<Animator> _animator;
  float _fxDuration = 0;  // seconds

  Ref<GameplayDestructible> _gameplayDestructible;
};

// Plays particles on its car at every hit that the car survives.
class VFXOnCarHit : public Component, public IOnHitListener {
 public:
  void OnHit(Collidable& sender, float damage, DamageType type) override;
  static void Describe(FieldTable& table);

 private:
  Ref<VFXParticlesController> _prefab;
};

// Lets its car explode, as the scene has it or with prototypes of its own.
class VFXOnCarDestruct : public Component, public IOnStartDestructListener, public IOnCarDestructListener {
 public:
  void OnStartDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer,
                       const Contact* contact) override;
  void OnCarDestruct(SceneObject& car) override;
  static void Describe(FieldTable& table);

 private:
  bool _useDefaultSettings = true;
  Ref<VFXParticlesController> _prefab, _prefabBeforeDestruct;
  Ref<ExplodeCarParts> _prefabExplodeParts;
  bool _beforeDestructAttachToCar = false, _explodePartsAttachToCar = false;
};

// Clears the predicted damage of the cars near the local player's, a frame after it has found them there.
class CarDamagePredictionVisualizer : public SingletonDestructible<CarDamagePredictionVisualizer> {
 public:
  float distanceToTarget = 15;  // metres

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<CarController>> _processedCars;
};

}  // namespace zr
