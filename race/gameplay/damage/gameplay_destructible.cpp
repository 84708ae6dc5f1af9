/*
 * Takes an object from its first hit to the end of its destruction. DoDamage decides whether a hit
 * counts here and lowers the hit points, while OnClientDamage takes them over as given on a pure
 * client; both go on to ApplyDamage. That tells the hit listeners or, at 0 points, calls Destruct,
 * which leads through StartDestructRoutine and the waiting DestructAsync to DestructNow. The flag
 * _isBeingDestroyed keeps a second destruction from starting meanwhile, and ResetMaxHP clears it
 * to revive the object.
 */
#include "race/gameplay/damage/gameplay_destructible.h"

#include "platform/core/time.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/prediction/collision_prediction_manager.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/upward/looks/car_vfx.h"
#include "race/upward/network/destruction_network.h"

namespace zr {

void GameplayDestructible::OnCreated() {
  _hp = maxHp;
  _collidable = Get<Collidable>();
  _objectRenderer = Get<Renderer>();
  // An obstacle's visibility decides how long DestructAsync waits, so its renderer is also looked
  // for among the children.
  if (!_objectRenderer && Sender().type == CollidableType::Obstacle)
    _objectRenderer = Object().GetInChildren<Renderer>();
  _onHitListeners = Object().GetAll<IOnHitListener>();
  _onStartDestructListeners = Object().GetAll<IOnStartDestructListener>();
  _onDestructListeners = Object().GetAll<IOnDestructListener>();
}

void GameplayDestructible::OnStarted() {
  if (Sender().IsPlayerCar()) SetDestructionDelayForPlayer();
}

void GameplayDestructible::OnDisabled() {
  // A delay that was changed for one destruction doesn't carry over to the next.
  _currentDelayBeforeDestroy = delayBeforeDestroy;
  destructionModifier.removeInstantly = false;
  // Routines end with their object's activity, and so does a destruction that was under way.
  if (!Object().IsActiveInHierarchy()) _isBeingDestroyed = false;
}

// An object without a renderer counts as unseen, so an obstacle of that kind isn't waited for.
bool GameplayDestructible::IsVisible() const { return _objectRenderer && _objectRenderer->IsVisible(); }

void GameplayDestructible::ResetMaxHP(float value) {
  StopAllRoutines();
  // Also tells StartDestructRoutine, when a start listener calls this, that no routine is to
  // follow.
  _isBeingDestroyed = false;
  maxHp = _hp = value;
  SetEnabled(true);
}

void GameplayDestructible::ActivateShield(bool on) {
  _isUndamageable = on;
  if (Ref<CarController> car = Get<CarController>()) Upward<CarVfx>::Get().SetShieldActive(*car, on);
}

// --- damage ---

void GameplayDestructible::DoDamage(float damage, Ref<DamageDealer> dealer, DamageType type,
                                    const Contact* contact, bool isPrediction, bool initiateByClient) {
  if (!IsEnabled()) return;
  // A shielded hit goes on with 0 damage instead of ending here: the hit listeners still hear of
  // it, but onGetDamage isn't invoked.
  if (_isUndamageable) damage = 0;
  // A one-hit car may be destroyed by the client itself, without the server's word.
  if (Sender().IsCar()) initiateByClient |= destructionModifier.isOneHitDestruction;
  // Offline and on the server every hit passes; elsewhere only one that the client may start
  // itself.
  if (UNetwork::IsConnected() && !UNetwork::IsServer() && !initiateByClient) return;
  const Ref<Participant> driver = Sender().Driver();
  // Once its driver's race has ended, a car can only be eliminated.
  if (type != DamageType::Eliminate && driver && driver->isRaceEnded) return;

  // ApplyDamage judges life and death by the new value, so it is set first. With 30 points and a
  // damage of 50, _hp becomes 0 and `before` holds 30.
  const float before = std::exchange(_hp, std::fmax(_hp - damage, 0));
  ApplyDamage(damage, dealer, type, contact, isPrediction, initiateByClient);
  // A prediction is only registered; the points go back to what they were, 30 in the example
  // above.
  if (isPrediction) _hp = before;
}

void GameplayDestructible::OnClientDamage(float currentHp, float damage, Ref<DamageDealer> dealer,
                                          DamageType type) {
  if (!UNetwork::IsPureClient()) return;
  _hp = currentHp;
  // Without initiateByClient the destruction takes the ordinary path and isn't reported back to
  // the network.
  ApplyDamage(damage, dealer, type, nullptr, false, false);
}

void GameplayDestructible::OnClientDamage(bool isAlive, Ref<DamageDealer> dealer, DamageType type) {
  OnClientDamage(isAlive ? 1.0f : 0.0f, isAlive ? 0.0f : 1.0f, dealer, type);
}

void GameplayDestructible::ApplyDamage(float damage, Ref<DamageDealer> dealer, DamageType type,
                                       const Contact* contact, bool isPrediction, bool initiateByClient) {
  if (isPrediction) {
    const Ref<CollisionPredictionManager> prediction = CollisionPredictionManager::Instance();
    // Only a hit that would destroy the object is worth predicting; listeners hear nothing of a
    // prediction either way.
    if (IsAlive() || !prediction) return;
    prediction->RegisterServerDestructionPrediction(
        {.attacker = dealer ? dealer->GetCollidable() : Ref<Collidable>(),
         .victim = _collidable,
         .impulse = ImpulseOf(contact),
         .contact = FirstPointOf(contact),
         .reason = ToDestructReason(type),
         .type = type});
    return;
  }
  if (IsAlive()) {
    for (const Ref<IOnHitListener>& listener : _onHitListeners)
      if (listener) listener->OnHit(Sender(), damage, type);
    onHit.SafetyInvoke(Sender(), damage, type, dealer);
  } else {
    Destruct(ToDestructReason(type), dealer, contact, initiateByClient);
  }
  // Comes last, so after a deadly hit the start listeners have been told before onGetDamage is
  // invoked.
  if (damage > 0) onGetDamage.SafetyInvoke(Sender());
}

// --- destruction ---

void GameplayDestructible::Destruct(DestructReason reason, Ref<DamageDealer> dealer, const Contact* contact,
                                    bool initiateByClient) {
  if (!IsActiveAndEnabled() || _isBeingDestroyed) return;
  StopAllRoutines();
  // Stored before either branch runs the start listeners, so the information is complete when they
  // are called.
  StoreDeathInfoForPlayer(reason, dealer, contact);
  // Offline, a one-hit car also arrives with initiateByClient set, but takes the ordinary path
  // because there is no client.
  if (initiateByClient && UNetwork::IsClient() && Sender().IsCar())
    DestroyCarByClient(reason, dealer, contact);
  else
    StartDestructRoutine(reason, dealer, contact);
}

void GameplayDestructible::StoreDeathInfoForPlayer(DestructReason reason, Ref<DamageDealer> dealer,
                                                   const Contact* contact) {
  if (Sender().IsPlayerCar()) PlayerContext::Player().StoreDestructionInfo(reason, dealer, contact);
}

// The client doesn't wait for the race server: it makes the wreck at once and reports it.
void GameplayDestructible::DestroyCarByClient(DestructReason reason, Ref<DamageDealer> dealer,
                                              const Contact* contact) {
  const Ref<CarController> car = Sender().GetCarController();
  StartDestructRoutine(reason, dealer, contact);
  if (!car || !car->IsActiveAndEnabled()) return;  // a car without a destruction delay is gone already
  car->NetworkClientStartDestuct(Sender(), reason, dealer, contact);
  if (!destructionModifier.isOneHitDestruction)
    Upward<DestructionNetwork>::Get().DestructCarClient(*car, dealer, reason, ImpulseOf(contact),
                                                        FirstPointOf(contact));
}

void GameplayDestructible::StartDestructRoutine(DestructReason reason, Ref<DamageDealer> dealer,
                                                const Contact* contact) {
  // Set before the listeners run: one that deals damage to this object again gets no further than
  // the check in Destruct.
  _isBeingDestroyed = true;
  for (const Ref<IOnStartDestructListener>& listener : _onStartDestructListeners)
    if (listener) listener->OnStartDestruct(Sender(), reason, dealer, contact);
  if (_isBeingDestroyed)
    StartRoutine(DestructAsync(reason, dealer));  // unless a listener revived or hid the object
}

float GameplayDestructible::Delay() const {
  // A current delay of 0 means that none is set: with 3 seconds configured, 1.5 gives 1.5 and 0
  // gives 3.
  return _currentDelayBeforeDestroy > 0 ? _currentDelayBeforeDestroy : delayBeforeDestroy;
}

// 1. Wait for the delay, which may change meanwhile. The modifier may end the wait early, also because the wreck has
//    stopped turning, which is measured over a tenth of a second.
// 2. An obstacle waits on until no camera sees it.
// 3. The destruction ends.
Routine GameplayDestructible::DestructAsync(DestructReason reason, Ref<DamageDealer> dealer) {
  constexpr float measureSeconds = 0.1f;
  DestructionModifier& modifier = destructionModifier;
  const double start = Time::Now();
  modifier.Init(start);

  // Delay is asked anew each time round. Started at 10 with 3 seconds, the wait ends at 13, but if
  // the delay drops to 1 meanwhile, it ends at 11 or as soon as that is noticed.
  while (Time::Now() < start + Delay() && !modifier.removeInstantly) {
    if (modifier.CanRemoveInstantly() && modifier.removeOnAngularVelocity > 0) {
      modifier.SetInstantRemove(false);
      const Quat before = Object().Rotation();
      // The measurement doesn't outlast the delay: begun at 12.95 with the end at 13, it stops at
      // 13.
      const double measuredAt = std::fmin(Time::Now() + measureSeconds, start + Delay());
      while (Time::Now() < measuredAt) co_await NextFrame();
      // A turn of 2 degrees within the tenth of a second makes 20 degrees per second, which is
      // below a limit of 30 and removes the wreck.
      if (Angle(before, Object().Rotation()) / measureSeconds < modifier.removeOnAngularVelocity)
        modifier.SetInstantRemove(true);
    }
    if (modifier.InstantRemove()) break;
    co_await NextFrame();
  }
  while (Sender().type == CollidableType::Obstacle && IsVisible()) co_await NextFrame();
  DestructNow(reason, dealer);
}

void GameplayDestructible::DestructNow(DestructReason reason, Ref<DamageDealer> dealer) {
  // A listener may destroy this very object; the reference shows afterwards whether the members
  // can still be used.
  const Ref<GameplayDestructible> self = this;
  // Done before the listeners are told, so that one which revives the object through ResetMaxHP
  // isn't undone. The running routine goes on, as it depends on the object's activity and not on
  // the component's.
  SetEnabled(false);
  for (const Ref<IOnDestructListener>& listener : _onDestructListeners)
    if (listener) listener->OnDestruct(Sender(), reason, dealer);
  if (!self) return;
  if (autoDestroyObject) Destroy(Ref(Object()));
  _isBeingDestroyed = false;
  OnAfterDestructed(reason, dealer);
}

void GameplayDestructible::Describe(FieldTable& table) {
  table.Field("autoDestroyObject", &GameplayDestructible::autoDestroyObject);
  table.Field("maxHp", &GameplayDestructible::maxHp);
  table.Field("delayBeforeDestroy", &GameplayDestructible::delayBeforeDestroy);
  table.Field("destructionModifier", &GameplayDestructible::destructionModifier);
}
template struct Registered<GameplayDestructible>;

}  // namespace zr
