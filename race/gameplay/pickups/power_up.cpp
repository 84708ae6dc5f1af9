/*
 * Carries a pick-up from the track to the car and back. A trigger contact leads to Collect, which
 * offers the data to the car's receiver and, if that accepts, destroys the pick-up through its
 * destructible. OnDestruct then hides it and starts its delayed action, or returns the crash coin
 * around it to the pool, and Respawn puts it back. Two lists in the world state follow along: one
 * of started pick-ups, hidden ones included, and one of enabled ones.
 */
#include "race/gameplay/pickups/power_up.h"

#include "foundation/maths/math_utils.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/on_crash_coins_pool.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats_change_trigger.h"

namespace zr {

namespace {

struct PowerUpLists {
  std::vector<PowerUp*> started, active;
};

}  // namespace

const std::vector<PowerUp*>& PowerUp::Instances() { return WorldState<PowerUpLists>().started; }
const std::vector<PowerUp*>& PowerUp::ActiveInstances() { return WorldState<PowerUpLists>().active; }
int PowerUp::Layer() { return Layers::Find("Powerups"); }
GameplayInteractableType PowerUp::InteractableType() { return GameplayInteractableType::PowerUp; }

CarAbilityType PowerUp::PowerUpToAbility(PowerUpReward reward) {
  switch (reward) {
    case PowerUpReward::AbilityLightning: return CarAbilityType::Lighting;
    case PowerUpReward::AbilityMines: return CarAbilityType::Mines;
    case PowerUpReward::AbilityGhost: return CarAbilityType::Ghost;
    default: return CarAbilityType::None;
  }
}

void PowerUp::OnCreated() {
  _spawnPosition = Position();
  RaceEndController::onParticipantReachedFinish.Add(this, &PowerUp::OnParticipantReachFinish);
}

void PowerUp::OnEnabled() {
  // Leaves before the list is touched, so an ability never counts as active.
  if (IsAbility()) return Object().SetActive(false);
  SetEnableComponentSafety<GameplayDestructible>(Object(), true);
  WorldState<PowerUpLists>().active.push_back(this);
}

void PowerUp::OnStarted() {
  WorldState<PowerUpLists>().started.push_back(this);
  // Taken again, since it may have been moved after its creation.
  _spawnPosition = Position();
}

void PowerUp::OnDisabled() { std::erase(WorldState<PowerUpLists>().active, this); }
void PowerUp::OnDestroyed() { std::erase(WorldState<PowerUpLists>().started, this); }

// The finish cameras see only what lies near, and its own animator turns that from now on.
void PowerUp::OnParticipantReachFinish(Participant& participant) {
  constexpr float near = 50;  // metres
  if (!PlayerContext::IsPlayer(participant)) return;
  const Ref<CarController> car = PlayerContext::Car();
  const Ref<Animator> animator = Get<Animator>();
  // Compares squares: a car 30 m ahead and 40 m aside gives 900 + 1600 = 2500, which is no longer
  // near. Without a car or an animator the pick-up is switched off as well.
  if (car && animator && Distance2(car->Object().Position(), Position()) < near * near)
    return animator->SetEnabled(true);
  Object().SetActive(false);
  if (delayedAction) delayedAction->SetEnabled(false);  // one that has been collected stays away, too
}

void PowerUp::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  // Collect dereferences the receiver unchecked, so it is tested here.
  if (car && car->IsAlive() && car->GetCarController()->GetPowerUpReceiver())
    Collect(*car->GetCarController());
}

void PowerUp::Collect(CarController& car) {
  PowerUpReceiver& receiver = *car.GetPowerUpReceiver();
  // A refusal leaves the pick-up on the track, with no event and no sound.
  if (!receiver.CollectPowerUp(data)) return;
  onPowerUpReciveEvent.SafetyInvoke(*this, receiver);
  collectSound.Play(car);
  const Ref<GameplayDestructible> destructible = Get<GameplayDestructible>();
  // Comes last because it switches the pick-up off; a speed-up zone skips it and can serve the
  // next car.
  if (destructible && data.reward != PowerUpReward::SpeedUpZone)
    destructible->Destruct(DestructReason::Picking, car.GetCollidable()->GetDamageDealer());
}

void PowerUp::OnDestruct(Collidable&, DestructReason, Ref<DamageDealer>) {
  // A disposable one never waits for its delayed action. The pool switches off the whole coin,
  // which is the parent, and ignores a parent that it hasn't handed out.
  if (isDisposable) {
    if (IsAbility()) {
      if (delayedAction) delayedAction->SetEnabled(false);
      Object().SetActive(false);
      std::erase(WorldState<PowerUpLists>().started, this);
    }
    if (const Ref<OnCrashCoinsPool> pool = OnCrashCoinsPool::Instance())
      pool->ReleaseCoin(*Object().Parent());
    return;
  }
  Object().SetActive(false);
  if (!delayedAction) return;
  if (delayedAction->actionType == DelayedAction::ActionType::DESTRUCTION)
    std::erase(WorldState<PowerUpLists>().started, this);
  delayedAction->SetEnabled(true);
}

void PowerUp::Respawn() {
  // Moved back first, as a magnet may have dragged it away; switching it on then runs OnEnabled,
  // which lists it as active again.
  Object().SetPosition(_spawnPosition);
  Object().SetActive(true);
  SetEnableComponentSafety<GameplayDestructible>(Object(), true);
}

void PowerUp::Describe(FieldTable& table) {
  table.Field("data", &PowerUp::data).Field("isDisposable", &PowerUp::isDisposable);
  table.Field("delayedAction", &PowerUp::delayedAction).Field("shadow", &PowerUp::shadow);
  table.Field("collectSound", &PowerUp::collectSound);
}
template struct Registered<PowerUp>;

}  // namespace zr
