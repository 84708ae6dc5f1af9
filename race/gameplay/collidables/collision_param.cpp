/*
 * Holds mass and touch damage as plain settings. The mass reaches the physics body only through
 * ApplyMass, so a later change of the field needs another call.
 */
#include "race/gameplay/collidables/collision_param.h"

#include "platform/physics/physics.h"

namespace zr {

void CollisionParam::ApplyMass() const {
  if (const Ref<Body> body = Get<Body>()) body->SetMass(mass);
}

void CollisionParam::Describe(FieldTable& table) {
  table.Field("mass", &CollisionParam::mass).Field("scaleDamage", &CollisionParam::scaleDamage);
}

void CollisionParamCar::SetupCarStats(float newMass, float damageFront, float damageSide,
                                      float damageDestructible) {
  _damageFront = damageFront;
  _damageSide = damageSide;
  _damageDestructible = damageDestructible;
  // Setting up drops any multiplier in force. The damages are stored unscaled and multiplied when
  // read: 2 at a scale of 1.5 gives 3.
  scaleDamage = 1;
  // Set before ApplyMass, which reads the field.
  mass = newMass;
  ApplyMass();
}

void CollisionParamCar::Describe(FieldTable& table) {
  CollisionParam::Describe(table);
  table.Field("damageFront", &CollisionParamCar::_damageFront)
      .Field("damageSide", &CollisionParamCar::_damageSide);
  table.Field("damageDestructible", &CollisionParamCar::_damageDestructible);
}
template struct Registered<CollisionParamCar>;

void CollisionParamDestructible::Describe(FieldTable& table) {
  CollisionParam::Describe(table);
  table.Field("damage", &CollisionParamDestructible::damage);
}
template struct Registered<CollisionParamDestructible>;

}  // namespace zr
