/*
 * Runs a trap in which breaking an armed trigger releases streams of taxis. The trigger hands
 * itself to StartEvent, which starts one routine per stream and one that ends the event and arms a
 * trigger again. The streams read the active trigger until the end, so it may be cleared only
 * after the last taxi is out. The taxis outlive the event: OnFrame moves them and returns the
 * hidden ones to the pool, and Credit finds the author on the taxi itself.
 */
#include "race/traffic/scripted/taxi_trap.h"

#include <algorithm>
#include <utility>

#include "foundation/containers/lists.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/net/u_network.h"
#include "race/session/events/trap_states.h"
#include "race/session/participants/participant.h"

namespace zr {

template struct Registered<TaxiTrigger>;
template struct Registered<GameplayTaxi>;

// --- TaxiTrigger ---

float TaxiTrigger::TimeLife() const {
  // The streams run side by side, so the longest counts and not the sum. Three taxis with a delay
  // of 2 and an interval of 1.5 give 2 + 1.5 * 2 = 5 seconds; without streams it is 0.
  float longest = 0;
  for (const TaxiSpawnOptions& stream : options)
    longest = std::max(longest, stream.delay + stream.interval * float(stream.count - 1));
  return longest;
}

Ref<TaxiCar> TaxiTrigger::GetRandomTaxi() const { return AtRandom(taxis); }

void TaxiTrigger::Activate(GameplayTaxi& taxi) {
  _taxi = taxi;
  Get<DestructibleObstacle>()->Respawn();
}

void TaxiTrigger::Deactivate() {
  _taxi = {};
  Object().SetActive(false);
}

void TaxiTrigger::OnBroken(DestructibleObstacle&, CarController& author) {
  // Taking the trap out disarms the trigger, so that one arming starts at most one event.
  const Ref<GameplayTaxi> trap = std::exchange(_taxi, {});
  if (!trap) return;
  // Must be set before StartEvent, which reads it through Author().
  _author = author;
  trap->StartEvent(*this);
}

// --- GameplayTaxi ---

void GameplayTaxi::OnStarted() {
  CollisionProcessor& collisions = *CollisionProcessor::Instance();
  collisions.onDestructedByTrapObstacle.Add(this, [](Collidable& victim, Collidable& obstacle) {
    Credit(TaxiEvents::onDestructedByTaxi, victim, obstacle);
  });
  // This notification passes the obstacle first, the one above the victim first; Credit wants the
  // victim first.
  collisions.onDamageByObstacle.Add(this, [](Collidable& obstacle, Collidable& victim, const Vec3&, float) {
    Credit(TaxiEvents::onDamagedByTaxi, victim, obstacle);
  });
  for (const Ref<TaxiTrigger>& trigger : triggers) trigger->Deactivate();
  StartRoutine(ArmTrigger());
}

Routine GameplayTaxi::ArmTrigger() {
  if (timeToStart > 0) co_await Seconds(timeToStart);
  AtRandom(triggers)->Activate(*this);
  // Tells listeners that the trap is ready, at the start of the race as well as after each event.
  TrapStates::onTaxiDeactivate.SafetyInvoke();
}

void GameplayTaxi::StartEvent(TaxiTrigger& trigger) {
  if (UNetwork::IsConnected()) return;
  // Both calls must precede the new event: later, the first would stop its routines and the second
  // would hide its trigger.
  StopAllRoutines();
  StopEvent();
  _activeTrigger = trigger;
  // The routine keeps a reference to its stream, so the options must stay unchanged while it runs.
  for (const TaxiTrigger::TaxiSpawnOptions& stream : trigger.options) StartRoutine(SpawnStream(stream));
  StartRoutine(EndEvent(trigger.TimeLife()));
  TrapStates::onTaxiActivate.SafetyInvoke();
  if (const Ref<CarController> author = trigger.Author(); author && author->Player())
    TaxiEvents::onActivateTrap.SafetyInvoke(*author->Player());
}

// The times count from the start of the event, so that the last taxi isn't late for its end. The curves are measured from
// the trigger's holder, because the trigger itself flies away.
Routine GameplayTaxi::SpawnStream(const TaxiTrigger::TaxiSpawnOptions& stream) {
  const double start = Time::Now();
  TaxiCar::Curves curves;
  for (const DriveCurve& curve : stream.curves)
    curves.push_back(curve.Curve(*_activeTrigger->Object().Parent()));
  for (int i = 0; i < stream.count; ++i) {
    while (Time::Now() < start + stream.delay + stream.interval * float(i)) co_await NextFrame();
    TaxiCar& taxi = *SceneObjectPool::Create(_activeTrigger->GetRandomTaxi());
    taxi.author = _activeTrigger->Author();
    // Each taxi gets its own list, but they share the curves, which are built once per stream.
    taxi.RunDrive(curves);
    // A taxi listed twice would be moved twice in a frame.
    AddOnce(_respawnedCars, Ref(taxi));
  }
}

Routine GameplayTaxi::EndEvent(float delay) {
  co_await Seconds(delay);
  co_await NextFrame();  // every stream has ended by now
  StopEvent();
  co_await ArmTrigger();
}

void GameplayTaxi::StopEvent() {
  if (const Ref<TaxiTrigger> trigger = std::exchange(_activeTrigger, {})) trigger->Deactivate();
}

void GameplayTaxi::OnFrame() {
  std::erase_if(_respawnedCars, [](const Ref<TaxiCar>& taxi) {
    // A taxi that UpdateMove hides stays listed until the next frame, when it counts as gone.
    const bool isGone = !taxi || !taxi->IsActive();
    isGone ? SceneObjectPool::Destroy(taxi) : taxi->UpdateMove(Time::Delta());
    return isGone;
  });
}

void GameplayTaxi::Credit(TrapHit& event, Collidable& victim, const Collidable& obstacle) {
  const Ref<TaxiCar> taxi = obstacle.Get<TaxiCar>();
  // Obstacles other than taxis, taxis without an author and hits on the author's own car earn
  // nothing.
  if (taxi && taxi->author && taxi->author->GetCollidable().Get() != &victim)
    event.SafetyInvoke(victim, taxi->author->GetCollidable());
}

void TaxiTrigger::TaxiSpawnOptions::Describe(FieldTable& table) {
  using Own = TaxiSpawnOptions;
  table.Field("curves", &Own::curves)
      .Field("count", &Own::count)
      .Field("delay", &Own::delay)
      .Field("interval", &Own::interval);
}

void TaxiTrigger::Describe(FieldTable& table) {
  table.Field("taxis", &TaxiTrigger::taxis).Field("options", &TaxiTrigger::options);
}

void GameplayTaxi::Describe(FieldTable& table) {
  table.Field("triggers", &GameplayTaxi::triggers).Field("timeToStart", &GameplayTaxi::timeToStart);
}

}  // namespace zr
