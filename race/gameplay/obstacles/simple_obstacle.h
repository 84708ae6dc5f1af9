#pragma once

#include <memory>
#include <vector>

#include "platform/content/resources.h"
#include "race/gameplay/collidables/collidable_types.h"
#include "race/gameplay/obstacles/obstacle_flight.h"

// Light props that only the local player ever sees fly, such as cones and boxes. On the track such a prop is a trigger;
// when a car drives into it, ObstacleManager hides the trigger and throws a physical copy from its pool.

namespace zr {

struct SimpleObstacleSettings : Asset {
  bool isChild = false;     // a joined prop, which is never spawned by itself
  bool isFake = false;      // is never thrown, bounced or pulled down
  float lifeTime = 10;      // seconds until a thrown prop returns to the pool
  float respawnDelay = 10;  // seconds after that until its trigger may come back
  ObstacleFlight flight;
  float drag = 0, angularDrag = 0;  // shares of the speed lost per second

  static void Describe(FieldTable& table);
};

// Marks the objects of such props.
class SimpleObstacle : public Component {};

// The prop as it stands on the track.
class SimpleObstacleTrigger : public Component {
 public:
  ObstacleType obstacleType = ObstacleType::Unknown;
  int uid = -1;  // of the pooled prop that stands in for it

  virtual ObstacleType GetObstacleType() const { return obstacleType; }
  const Bounds& GetBounds() const { return _bounds; }
  bool ValidateDistance() const;     // far from the local player's car, or there is none
  bool ValidateOrientation() const;  // behind the local player's car, or there is none

  void OnStarted() override;
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  Bounds _bounds;
};

// The prop as it flies.
class SimpleObstacleActive : public Component {
 public:
  int uid = -1;
  std::shared_ptr<SimpleObstacleSettings> settings;
  std::vector<Ref<SimpleObstacleActive>> childs;  // joined props, thrown with it

  void OnSpawn(const CarController& car);  // throws it away from the car
  void OnDespawn();
  double BreakTime() const { return _breakTime; }

  void OnCreated() override;
  void OnStep() override;
  void OnTriggerEnter(Collider& other) override;
  void OnContactBegin(const Contact& contact) override;
  void OnContactStay(const Contact& contact) override;
  static void Describe(FieldTable& table);

 private:
  void RestoreInitialMotion();
  void AddThrowImpulse(const CarController& car);
  float SecondsSinceBreak() const;

  Ref<Body> _rb;
  Vec3 _initialPosition;  // local
  Quat _initialRotation;
  double _breakTime = -1;  // step time of the last throw
  float _gravityFactor = 1;
};

}  // namespace zr
