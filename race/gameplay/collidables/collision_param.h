#pragma once

#include "platform/scene/object.h"

namespace zr {

// The mass of an object and the damage that its touch deals, in hit points. A car has one hit point.
class CollisionParam : public Component {
 public:
  float mass = 1;         // kilograms
  float scaleDamage = 1;  // multiplies every damage below

  virtual float DamageFrontHit() const { return 0; }
  virtual float DamageSideHit() const { return 0; }
  virtual float DamageDestructible() const { return 0; }  // to a car that hits this obstacle head-on
  virtual float DamageDefault() const { return 0; }       // through its DamageDealer
  float DamageUndestructible() const { return 0; }

  static void Describe(FieldTable& table);

 protected:
  void ApplyMass() const;  // to the object's body, when it has one
};

class CollisionParamCar : public CollisionParam {
 public:
  void SetupCarStats() { SetupCarStats(mass, 0, 0, 0); }  // a racing car deals no damage by its touch
  void SetupCarStats(float newMass, float damageFront, float damageSide, float damageDestructible);

  float DamageFrontHit() const override { return _damageFront * scaleDamage; }
  float DamageSideHit() const override { return _damageSide * scaleDamage; }
  float DamageDefault() const override { return _damageDestructible * scaleDamage; }

  static void Describe(FieldTable& table);

 private:
  float _damageFront = 0, _damageSide = 0, _damageDestructible = 0;
};

class CollisionParamDestructible : public CollisionParam {
 public:
  float damage = 0;

  float DamageDestructible() const override { return damage * scaleDamage; }

  void OnCreated() override { ApplyMass(); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
