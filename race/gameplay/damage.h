#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class BoxCollider;
class Body;
class CarController;
class CarPhysics;
class Collidable;
class DamageDealer;
struct Contact;

// What dealt the damage.
enum class DamageType {
  Default,
  Collision,
  Ability,
  Trap,
  JamCollision,
  BooostCollision,
  Eliminate,
  VerticalCollision,
  TrapGator,
};

// Why an object was destroyed. Travels.
enum class DestructReason {
  HitPointsOver = 0,
  Picking = 10,
  LifeTimeExpired = 20,
  Flipped = 30,
  JamCollision = 40,
  BoostCollision = 50,
  VerticalCollision = 60,
  TrapGator = 70,
  Ability = 71,
  None = 10000,
};
template <>
const EnumInfo& EnumOf<DestructReason>();

// Components of an object that want to hear of its destruction: when it starts, and when it is complete.
class IOnStartDestructListener {
 public:
  virtual ~IOnStartDestructListener() = default;
  virtual void OnStartDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer,
                               const Contact* contact) = 0;
};
class IOnDestructListener {
 public:
  virtual ~IOnDestructListener() = default;
  virtual void OnDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer) = 0;
};

// Hit points. Damage is dealt offline and on the race server only.
class GameplayDestructible : public Component {
 public:
  float maxHp = 1;
  float delayBeforeDestroy = 0;  // seconds from the start of a destruction to its end

  bool IsAlive() const { return _hp > 0; }
  float Hp() const { return _hp; }
  void DoDamage(float damage, Ref<DamageDealer> dealer = {}, DamageType type = DamageType::Default,
                const Contact* contact = nullptr);
  void ResetMaxHP(float value);  // revives
  void InitHP(float value) { _hp = value; }
  void ActivateShield(bool on) { _isUndamageable = on; }
  void SetDestructionDelayForPlayer() { delayBeforeDestroy = 0.01f; }

  void OnCreated() override { _hp = maxHp; }
  static void Describe(FieldTable& table);

 private:
  Routine Destruct(DestructReason reason, Ref<DamageDealer> dealer);

  float _hp = 1;
  bool _isUndamageable = false;
};

// Who an object is when things collide, and a quick way to its parts.
class Collidable : public Component {
 public:
  Ref<DamageDealer> GetDamageDealer() const { return _damageDealer; }
  Ref<GameplayDestructible> Destructible() const { return _destructible; }
  Ref<CarController> GetCarController() const { return _carController; }
  Ref<CarPhysics> GetCarPhysics() const { return _carPhysics; }
  Ref<Body> Rigidbody() const { return _rigidbody; }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<DamageDealer> _damageDealer;
  Ref<GameplayDestructible> _destructible;
  Ref<CarController> _carController;
  Ref<CarPhysics> _carPhysics;
  Ref<Body> _rigidbody;
};

// Makes an object's touch hurt.
class DamageDealer : public Component {
 public:
  std::string opponentName = "Unknown";
  Ref<Collidable> GetCollidable() const { return Object().Get<Collidable>(); }
};

}  // namespace zr
