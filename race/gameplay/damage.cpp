/*
 * Keeps an object's hit points and turns the hit that uses them up into a destruction of two
 * stages. DoDamage lowers the points and, once they reach 0, tells the start listeners at once;
 * the Destruct routine then waits and tells the end listeners. ResetMaxHP breaks off that wait and
 * brings the object back. Collidable looks up its object's parts once and is what the listeners
 * get as the sender.
 */
#include "race/gameplay/damage.h"

#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/net/u_network.h"

namespace zr {

template <>
const EnumInfo& EnumOf<DestructReason>() {
  // The numbers repeat those of the enum by hand, so a new reason has to be entered in both
  // places.
  static const EnumInfo info("DestructReason", {{"HitPointsOver", 0},
                                                {"Picking", 10},
                                                {"LifeTimeExpired", 20},
                                                {"Flipped", 30},
                                                {"JamCollision", 40},
                                                {"BoostCollision", 50},
                                                {"VerticalCollision", 60},
                                                {"TrapGator", 70},
                                                {"Ability", 71},
                                                {"None", 10000}});
  return info;
}

namespace {

DestructReason ReasonFor(DamageType type) {
  switch (type) {
    case DamageType::Ability: return DestructReason::Ability;
    case DamageType::JamCollision: return DestructReason::JamCollision;
    case DamageType::BooostCollision: return DestructReason::BoostCollision;
    case DamageType::VerticalCollision: return DestructReason::VerticalCollision;
    case DamageType::TrapGator: return DestructReason::TrapGator;
    // Default, Collision, Trap and Eliminate end up here.
    default: return DestructReason::HitPointsOver;
  }
}

}  // namespace

void GameplayDestructible::DoDamage(float damage, Ref<DamageDealer> dealer, DamageType type,
                                    const Contact* contact) {
  // A dead object takes no more hits, so a second one during the delay can't start a second
  // destruction.
  if (!IsEnabled() || _isUndamageable || !IsAlive() || UNetwork::IsPureClient()) return;
  _hp = std::fmax(_hp - damage, 0);
  if (IsAlive()) return;
  DestructReason reason = ReasonFor(type);
  for (Ref<IOnStartDestructListener> listener : Object().GetAll<IOnStartDestructListener>())
    if (listener) listener->OnStartDestruct(*Get<Collidable>(), reason, dealer, contact);
  // A listener may have switched the object off by now, and then no routine is started.
  if (Object().IsActiveInHierarchy()) StartRoutine(Destruct(reason, dealer));
}

Routine GameplayDestructible::Destruct(DestructReason reason, Ref<DamageDealer> dealer) {
  co_await Seconds(delayBeforeDestroy);
  for (Ref<IOnDestructListener> listener : Object().GetAll<IOnDestructListener>())
    if (listener) listener->OnDestruct(*Get<Collidable>(), reason, dealer);
}

void GameplayDestructible::ResetMaxHP(float value) {
  // Ends a Destruct that is still waiting, which would otherwise report the revived object as
  // destroyed.
  StopAllRoutines();
  maxHp = _hp = value;
  SetEnabled(true);
}

void GameplayDestructible::Describe(FieldTable& table) {
  table.Field("maxHp", &GameplayDestructible::maxHp);
  table.Field("delayBeforeDestroy", &GameplayDestructible::delayBeforeDestroy);
}
template struct Registered<GameplayDestructible>;

void Collidable::OnCreated() {
  // The getters return what is found here; a part added later doesn't show up in them.
  _damageDealer = Get<DamageDealer>();
  _destructible = Get<GameplayDestructible>();
  _carController = Get<CarController>();
  _carPhysics = Get<CarPhysics>();
  _rigidbody = Get<Body>();
}

void Collidable::Describe(FieldTable& table) { table.Priority(-800); }  // before those who ask it
template struct Registered<Collidable>;
template struct Registered<DamageDealer>;

}  // namespace zr
