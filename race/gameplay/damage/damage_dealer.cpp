/*
 * Looks up the object's other components at each call and keeps none of them, so a CollisionParam
 * that is added, changed or removed later counts from the next call on.
 */
#include "race/gameplay/damage/damage_dealer.h"

#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/collision_param.h"

namespace zr {

Ref<Collidable> DamageDealer::GetCollidable() const { return Get<Collidable>(); }

float DamageDealer::Damage() const {
  const Ref<CollisionParam> param = Get<CollisionParam>();
  return param ? param->DamageDefault() : 0;
}

float DamageDealer::DamageSide() const {
  const Ref<CollisionParam> param = Get<CollisionParam>();
  return param ? param->DamageSideHit() : 0;
}

float DamageDealer::DamageFront() const {
  const Ref<CollisionParam> param = Get<CollisionParam>();
  return param ? param->DamageFrontHit() : 0;
}

template struct Registered<DamageDealer>;

}  // namespace zr
