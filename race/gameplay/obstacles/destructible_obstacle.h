#pragma once

#include <vector>

#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/obstacles/delayed_action.h"
#include "race/gameplay/obstacles/obstacle_flight.h"

namespace zr {

class Body;
class CarController;
class DestructibleObstacle;
class OverrideObstacleBehaviour;

enum class DestructibleObstacleType {
  Column = 10,
  Firehydrant,
  Pot,
  LightPost,
  MailBoxBlue,
  MailBoxGreen,
  PedestrianLight,
  Roadworkstick,
  SignOneWay,
  TrafficLight,
  None = 255
};
template <>
struct EnumRange<DestructibleObstacleType> {
  static constexpr int first = 0, last = 255;
};
ObstacleType ToObstacleType(DestructibleObstacleType type);

// For components on an obstacle's own object.
class IOnBrokenObstacleListener {
 public:
  virtual ~IOnBrokenObstacleListener() = default;
  virtual void OnBroken(DestructibleObstacle& obstacle, CarController& car) = 0;
};

class IOnRestoreObstacle {
 public:
  virtual ~IOnRestoreObstacle() = default;
  virtual void OnRestore() = 0;
};

// A street prop. It stands as a trigger until a car touches it; then it gets a body and is flung away, may slow the car
// down, disappears after its destruction delay once nobody sees it, and waits for its delayed action to bring it back.
class DestructibleObstacle : public GameplayDestructible, public IRespawnable {
 public:
  // --- settings ---
  DestructibleObstacleType type = DestructibleObstacleType::None;
  bool undamageable = false;  // is thrown by every touch, and never breaks
  ObstacleFlight flight;
  float scaleMassAndDamageAfterBroken = 0.5f;
  // A heavy one: has the mass of its collision parameters, and dents more.
  bool reduceCarSpeedOnCollision = false;
  float scaleCarSpeed = 1;  // share of the speed that a heavy one may take; acts only below 1
  bool showSparksOnCollision = false;
  bool ignoreStatists = false;        // ambient traffic drives through it
  bool notValidateCollider = false;   // the collider stays as it was set up, and a touch adds no body
  bool notValidateRigidbody = false;  // a body that it has is never removed
  std::vector<Ref<DestructibleObstacle>> joinedObstacles;  // break and come back with this one
  Ref<DelayedAction> delayedAction;                        // enabled when it has been destroyed
  Ref<SceneObject> shadow;                                 // hidden while it is broken

  static inline Notification<CarController&, DestructibleObstacle&> onObstacleDestructByCar;
  static inline Notification<CarController&, DestructibleObstacleType> onObstacleBreakByCar;
  Notification<> onBreak, onRespawn;

  virtual ObstacleType GetObstacleType() const;
  bool IsBroken() const { return _isBroken; }

  void Break(CarController& car);  // as if the car had touched it
  void Respawn() override;
  void ValidateRigidbody();  // makes it physical
  void
  ResetLocalTransform();  // after its parent was moved: it stands, and comes back, where it was placed on it

  static int Layer();
  static void ClearStaticResources();

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnTriggerEnter(Collider& other) override;
  void OnContactBegin(const Contact& contact) override;
  void OnContactStay(const Contact& contact) override;
  void OnContactEnd(const Contact& contact) override;
  void OnInvisible() override;
  static void Describe(FieldTable& table);

 protected:
  void OnAfterDestructed(DestructReason reason, Ref<DamageDealer> dealer) override;

 private:
  void NoteSpawnPose();
  void Reset();
  void SetSolid(bool solid);
  void TouchByCar(CarController& car);
  void BreakProper(CarController& car);
  void SlowDown(CarController& car) const;
  void AddThrowImpulse(const CarController& car);
  Routine AfterBreak();
  Ref<OverrideObstacleBehaviour> FindOverride() const;
  void RespawnIfWaiting();
  float SecondsSinceBreak() const;

  Ref<Body> _rigidbody;
  std::vector<Ref<IOnBrokenObstacleListener>> _onBrokenObstacleListeners;
  std::vector<Ref<IOnRestoreObstacle>> _onRestoreObstacleListeners;
  Vec3 _localPosition, _spawnPosition;
  Quat _localRotation, _spawnRotation;
  bool _isChild = false;  // joined to another
  bool _isBroken = false;
  double _breakTime = -1;  // step time; -1 until a car touches it
};

}  // namespace zr
