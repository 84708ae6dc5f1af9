/*
 * Calls Destruct on the touching object directly instead of going through DoDamage, so neither a
 * shield nor remaining hit points hold it back; a destruction already under way isn't started
 * again.
 */
#include "race/gameplay/damage/collider_destructor.h"

#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

void ColliderDestructor::OnContactBegin(const Contact& contact) {
  const SceneObject& other = OtherObjectOf(contact);
  if (const Ref<GameplayDestructible> destructible = other.Get<GameplayDestructible>())
    destructible->Destruct(DestructReason::HitPointsOver, other.Get<DamageDealer>());
}

template struct Registered<ColliderDestructor>;

}  // namespace zr
