/*
 * Gathers events from cars, obstacles, traps, collisions and the race flow and raises them again
 * as events of one bus. Init subscribes to class-wide sources, LateInit mainly to those that
 * belong to other singletons. Many pass straight through a RelayTo listener; others go through a
 * handler that finds the participant behind a collider, informs the network or tidies the obstacle
 * chains. OnFrame adds the checks that run without a source event.
 */
#include "race/session/events/race_events_mediator.h"

#include "race/car/processor/car_drift_manager.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/gameplay/obstacles/obstacle_manager.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/session/events/car_lookup.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/near_miss_processor.h"
#include "race/session/modes/vantor_runer_manager.h"
#include "race/session/nemesis/nemesis_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/tasks/goal_triggers.h"
#include "race/session/tasks/instant_tasks_manager.h"
#include "race/upward/network/destruction_network.h"

namespace zr {

namespace {

// A listener that raises the event with the source's first arguments, and drops any further ones.
template <class... Arguments>
auto RelayTo(Notification<Arguments...>& event) {
  // The listener refers to the event itself, a member of the bus, so it must not run once the bus
  // is gone. The target's type sets how many arguments go on: for a Notification<> such as
  // onRaceOn, whatever the source passes is dropped.
  return [&event](Arguments... arguments, auto&&...) { event.SafetyInvoke(arguments...); };
}

}  // namespace

void RaceEventsMediator::Init() {
  SingletonDestructible::Init();
  SubscribeToPickUpsAndObstacles();
  RaceStats::onStatsChange.Add(this, &RaceEventsMediator::OnRaceStatChange);
  RaceStats::onUpdatesStatsInProgress.Add(this, &RaceEventsMediator::OnStatUpdateInProgress);
  SubscribeToRaceAndCars();
  SubscribeToTraps();
  // Not a subscription through a notification's Add, so OnBeforeDestroy has to undo it.
  CarController::Subscribe(*this);
}

void RaceEventsMediator::SubscribeToPickUpsAndObstacles() {
  PowerUpReceiver::onCollectPowerUp.Add(this, &RaceEventsMediator::OnCollectPowerUp);
  DestructibleObstacle::onObstacleDestructByCar.Add(this, RelayTo(onObstacleDestructByCar));
  DestructibleObstacle::onObstacleBreakByCar.Add(this, &RaceEventsMediator::OnObstacleBreakByCar);
  ObstacleManager::onObstacleDestructByCar.Add(this, RelayTo(onSimpleObstacleDestructByCar));
  GoalVolumeTrigger::onEnter.Add(this, RelayTo(onEnterGoalVolume));
  HiddenObjectTrigger::onEnter.Add(this, RelayTo(onEnterHiddenObject));
}

void RaceEventsMediator::SubscribeToRaceAndCars() {
  // This and OnReplaceOpponent are handlers instead of relays because obstacle chains have to be
  // removed as well.
  Race::onDisable.Add(this, &RaceEventsMediator::OnRaceDisable);
  Race::onSwitchStateToOn.Add(this, RelayTo(onRaceOn));
  Race::onSwitchStateToPause.Add(this, RelayTo(onRacePause));
  Race::onSwitchStateToOff.Add(this, RelayTo(onRaceOff));
  RaceEndController::onRaceStart.Add(this, RelayTo(onRaceStart));
  CarSpawnManager::onReplaceOpponent.Add(this, &RaceEventsMediator::OnReplaceOpponent);
  CarSpawnManager::onRespawnCar.Add(this, RelayTo(onRespawnCar));
  CarController::onAttachParticipant.Add(this, RelayTo(onAttachParticipantToCar));
  CarController::onTickSimulated.Add(this, RelayTo(onCarTickSimulated));
  CarDriftManager::onStartDrift.Add(this, RelayTo(onStartDrift));
  CarDriftManager::onStopDrift.Add(this, RelayTo(onStopDrift));
  VFXZoneEvents::onEnter.Add(this, RelayTo(onCarEnterVFXZone));
  VFXZoneEvents::onExit.Add(this, RelayTo(onCarExitVFXZone));
  StatistEvents::onStatistTakeDown.Add(this, &RaceEventsMediator::OnDestroyStatist);
  // The event carries a reference to a participant, so a car without one has to be skipped.
  NearMissProcessor::onNearMiss.Add(this, [this](CarController& car) {
    if (car.Player()) onNearMiss.SafetyInvoke(*car.Player());
  });
}

void RaceEventsMediator::SubscribeToTraps() {
  // Builds a listener that raises the general event and then the trap's own one. Capturing
  // ownEvent by reference is valid after the return because it refers to a member of the bus.
  const auto activation = [this](Notification<Participant&>& ownEvent) {
    return [this, &ownEvent](Participant& activator) {
      onActivateTrap.SafetyInvoke(activator);
      ownEvent.SafetyInvoke(activator);
    };
  };
  // The victim has to belong to a participant, since the result of the lookup is dereferenced. The
  // attacker is handed on as a Ref, so listeners must cope with an empty one.
  const auto damage = [this](Collidable& victim, Ref<Collidable> attacker) {
    onDamagedByTrap.SafetyInvoke(*ParticipantOf(victim), ParticipantOf(attacker));
  };
  const auto destruction = [this](TrapTypes trap) {
    return [this, trap](Collidable& victim, Ref<Collidable> attacker) {
      onDestructedByTrap.SafetyInvoke(trap, *ParticipantOf(victim), ParticipantOf(attacker));
    };
  };

  GorvakEvents::onActivateTrap.Add(this, activation(onActivateGorvakTrap));
  GorvakEvents::onDamagedByGorvak.Add(this, damage);
  GorvakEvents::onDestructedByGorvak.Add(this, destruction(TrapTypes::Gorvak));
  TaxiEvents::onActivateTrap.Add(this, activation(onActivateTaxiTrap));
  TaxiEvents::onDamagedByTaxi.Add(this, damage);
  PhantomDogEvents::onDestructedByFog.Add(this, destruction(TrapTypes::PhantomDog));
  // This source reports a car instead of a participant, so it is unwrapped before the shared
  // activation listener runs. Without a car or a participant in it, neither activation event is
  // raised.
  GiantGatorEvents::onActivated.Add(
      this, [activate = activation(onActivateGiantGatorTrap)](Component&, Ref<CarController> car) {
        if (car && car->Player()) activate(*car->Player());
      });
  // The gator's events name only the victim, so the attacker is passed on empty.
  GiantGatorEvents::onDamagedByGator.Add(
      this, [this](Participant& victim) { onDamagedByTrap.SafetyInvoke(victim, {}); });
  GiantGatorEvents::onDestructedByGator.Add(this, [this](Participant& victim) {
    onDestructedByTrap.SafetyInvoke(TrapTypes::GiantGator, victim, {});
  });
}

void RaceEventsMediator::LateInit() {
  // Dereferenced without a check, so a collision processor must exist wherever the bus runs. The
  // three managers below are optional, and without one its events just stay silent.
  CollisionProcessor& collisions = *CollisionProcessor::Instance();
  collisions.onDamageByCar.Add(this, &RaceEventsMediator::OnDamageInflicted);
  collisions.onDestructed.Add(this, &RaceEventsMediator::OnDestructed);
  collisions.onTakedownByCar.Add(this, &RaceEventsMediator::OnTakedownByCar);
  collisions.onDestructedByEnvironment.Add(this, RelayTo(onTakedownByEvironment));
  if (const Ref<NemesisManager> nemesis = NemesisManager::Instance())
    nemesis->onNemesisPotencialChange.Add(this, &RaceEventsMediator::OnNemesisPotencialChange);
  if (const Ref<InstantTasksManager> tasks = InstantTasksManager::Instance())
    tasks->onTaskComplete.Add(this, RelayTo(onInstantTaskComplete));
  if (const Ref<VantorRunerManager> laps = VantorRunerManager::Instance())
    laps->onLapComplete.Add(this, RelayTo(onCarLapComplete));
  // Unlike the relay of onRaceStart, this one exists only from LateInit on, so an end raised
  // earlier isn't republished.
  RaceEndController::onRaceEnd.Add(this, RelayTo(onRaceEndByCondition));
}

void RaceEventsMediator::OnFrame() {
  CheckLeadership();
  CloseObstacleChains();
}

// The bus's own subscriptions, and those to it, end with its life.
void RaceEventsMediator::OnBeforeDestroy() { CarController::Unsubscribe(*this); }

// The car must have a participant, because the pointer is dereferenced.
void RaceEventsMediator::OnPitStopEnter(CarController& car) { onPitStopEnter.SafetyInvoke(*car.Player()); }

void RaceEventsMediator::OnRaceDisable() {
  // Listeners are told first, while the chains still exist. Chains still open are then dropped
  // without an event of their own.
  onRaceDisable.SafetyInvoke();
  _obstacleChains.clear();
}

void RaceEventsMediator::OnReplaceOpponent(const std::string& previousId, Participant& newParticipant) {
  // Chains are matched by id, as the event gives only the id of the participant who left. This
  // happens before the event is raised, so its listeners run with the old chains gone.
  std::erase_if(_obstacleChains, [&](const ObstacleChain& chain) {
    return chain.participant && chain.participant->id == previousId;
  });
  onReplaceOpponentInRace.SafetyInvoke(previousId, newParticipant);
}

void RaceEventsMediator::OnDestructed(Collidable& victim, Ref<Collidable> attacker, bool isByServer) {
  // A destruction that came from the server isn't sent back to the network, but listeners on the
  // bus hear of both sorts.
  if (!isByServer) Upward<DestructionNetwork>::Get().SendCarDestructionEvent(victim, attacker);
  onDestructed.SafetyInvoke(victim, attacker);
}

// The explicit instantiation makes the compiler emit the members of Registered for this class,
// though nothing else here uses them.
template struct Registered<RaceEventsMediator>;

}  // namespace zr
