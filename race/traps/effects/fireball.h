#pragma once

#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class CarController;

// A ball of fire that chases the nearest car. It stands beside a Pathfinding, and belongs to the effect that took it from
// the pool.
class FireballController : public Component {
 public:
  // --- settings ---
  double targetSearchTime = 0;  // game time until which it keeps its first target
  Ref<SceneObject> explosion;   // a pooled effect that it leaves on a car

  Notification<const Contact&> onCollision;  // with a driven car
  Notification<> onLost;                     // no car is left to chase

  Ref<CarController> FindClosestCar() const;

  void OnEnabled() override { _target = {}; }
  void OnFrame() override;
  void OnContactBegin(const Contact& contact) override;
  static void Describe(FieldTable& table);

 private:
  Ref<CarController> _target;
};

// The pool of a scene's fireballs. A dedicated race server makes none.
class FireballFabric : public SingletonDestructible<FireballFabric> {
 public:
  // --- settings ---
  Ref<FireballController> fireballProto;
  int poolCardinality = 0;  // balls made in advance

  FireballController& Get();
  FireballController& GetBall(const SceneObject& spawnPoint);
  void Release(FireballController& ball);  // harmless for one that is back already
  void ReleaseBall(FireballController& ball) { Release(ball); }
  void ReleaseAll();

  void Init(int count);
  void Init() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<FireballController>> _activeObjects, _inactiveObjects;
};

}  // namespace zr
