#pragma once

#include "platform/scene/object.h"
#include "race/gameplay/collidables/collidable_types.h"
#include "race/gameplay/collidables/wall.h"

namespace zr {

class Body;
class BoxCollider;
class CarController;
class CarPhysics;
class CollisionParam;
class DamageDealer;
class DestructibleObstacle;
class GameplayDestructible;
class ICarShieldAbility;
class Participant;
class PowerUpReceiver;

// The gameplay identity of everything that collides: cars, the road, walls and obstacles. Says what kind of thing its
// object is, keeps the object's other gameplay components at hand, and hands its contacts to the CollisionProcessor.
class Collidable : public Component {
 public:
  enum class MaterialType { Default, Concrete, Metal, Plastic, Wood, Glass, Air };
  enum class SizeType { Default, Small, Big };

  // --- settings ---
  CollidableType type = CollidableType::None;
  // A wall's follows from its surface when it is left at Default.
  MaterialType material = MaterialType::Default;
  SizeType size = SizeType::Default;  // a wall's becomes Big
  ObstacleType obstacleType = ObstacleType::None;

  // --- the racer whose car damaged it last, and when, in game time ---
  Ref<Participant> lastAttacker;
  double lastAttackByCarTime = 0;

  // --- finding one ---
  static Ref<Collidable> GetCarCollidable(const Collider& collider);            // the car that registered it
  static Ref<Collidable> GetCollidableByGameObject(const SceneObject& object);  // only an enabled one
  void RegisterCarCollider(const Collider& collider);
  static void ClearStaticResources();

  // --- the components of its object; any of them may be missing ---
  Ref<DamageDealer> GetDamageDealer() const { return _damageDealer; }
  Ref<GameplayDestructible> Destructible() const { return _destructible; }
  Ref<CarController> GetCarController() const { return _carController; }
  Ref<CarPhysics> GetCarPhysics() const { return _carPhysics; }
  Ref<CollisionParam> GetCollisionParam() const { return _collisionParam; }
  Ref<Wall> GetWall() const { return _wall; }
  Ref<ICarShieldAbility> ShieldAbility() const { return _shieldAbility; }
  Ref<DestructibleObstacle> Obstacle() const { return _obstacle; }
  Ref<BoxCollider> GetBoxCollider() const { return _boxCollider; }
  Ref<Body> Rigidbody() const { return _rigidbody; }
  void SetRigidbody(Ref<Body> body) { _rigidbody = body; }

  bool IsCar() const { return type == CollidableType::Car; }
  bool IsPlayerCar() const;         // the local player's current car
  Ref<Participant> Driver() const;  // none unless it is a car with a racer
  bool IsAlive() const;             // it has a destructible with hit points left
  bool IsDestroyed() const { return _destructible && !IsAlive(); }
  bool IsOneHit() const;
  bool IsShieldActive() const;  // the shield power-up

  static MaterialType GetMaterialTypeFromSurface(Wall::SurfaceType surface);
  static bool IsCollisionParticipantTrapped(const Collidable& lhs, const Collidable& rhs);
  // The other object's collidable when a contact with it is to be resolved, and none otherwise.
  Ref<Collidable> CanProcessCollision(const SceneObject& other) const;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnContactBegin(const Contact& contact) override;
  void OnContactStay(const Contact& contact) override;
  void OnContactEnd(const Contact& contact) override;
  static void Describe(FieldTable& table);

 private:
  Ref<DamageDealer> _damageDealer;
  Ref<GameplayDestructible> _destructible;
  Ref<Body> _rigidbody;
  Ref<CarController> _carController;
  Ref<CarPhysics> _carPhysics;
  Ref<PowerUpReceiver> _powerUpReceiver;
  Ref<BoxCollider> _boxCollider;
  Ref<CollisionParam> _collisionParam;
  Ref<Wall> _wall;
  Ref<ICarShieldAbility> _shieldAbility;
  Ref<DestructibleObstacle> _obstacle;
};

}  // namespace zr
