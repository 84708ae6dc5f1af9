/*
 * Keeps one boss car at a time on its course. The frame step spawns a car when none is alive and
 * the pause is over, then gives it hit points, a plate and a BossCarController. The lap trigger
 * counts its rounds, the route queries open the exit segment when the count fits, and the despawn
 * trigger makes it escape. The notifications of escape and destruction both lead to
 * OnBossDestroyed, which forgets the car and starts the next pause.
 */
#include "race/traps/bosses/boss_trap_controller.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "platform/core/time.h"
#include "race/car/controller/car_layers.h"
#include "race/gameplay/collidables/collider_trigger.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/session/events/car_lookup.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/traps/bosses/boss_car_controller.h"
#include "race/upward/car_plates.h"

namespace zr {

template struct Registered<BossTrapController>;

void BossTrapController::OnCreated() {
  LateInit();
  Init();
  lapCounter->onEnter.Add(this, &BossTrapController::OnLapComplete);
  despawnZone->onEnter.Add(this, &BossTrapController::OnExit);
}

void BossTrapController::LateInit() { Race::PrewarmNonPlayable(bossCar, 1); }

Ref<CarController> BossTrapController::ActiveCar() {
  return Instance() && Instance()->IsActive() ? Instance()->Car() : nullptr;
}

bool BossTrapController::IsActive() const {
  // A wreck stays referenced until OnBossDestroyed runs, so the reference alone doesn't prove a
  // living boss.
  return _activeBossCar && _activeBossCar->Destructible()->IsAlive();
}

void BossTrapController::OnFrame() {
  constexpr Vec3 platePosition{0, 1.5f, 0};
  // The time starts at 0, so the first boss needs no pause. With a spawnDelay of 20, a boss that
  // ends at 100 is followed in the first frame from 120 on.
  if (IsActive() || Time::Now() < _timeToSpawn) return;
  CarController& car =
      CarSpawnManager::SpawnNotPlayabe(CarInfo::GetDataById(bossCar), *spawnPoint, RaceType::Boss, 1, 0);
  _activeBossCar = car;
  car.Destructible()->ResetMaxHP(hitPoints);
  Upward<CarPlates>::Get().PlaceHUD(car, platePosition, 1);

  Ref<BossCarController> boss = car.Get<BossCarController>();
  // The listeners are added only along with a new component. Adding them at each spawn would
  // register them again on a reused car.
  if (!boss) {  // The pool hands the same car out again.
    boss = car.Object().Add<BossCarController>();
    boss->onBossArrived.Add(RaceEventsMediator::Instance().Get(), &RaceEventsMediator::OnBossArrived);
    boss->onBossEscaped.Add(RaceEventsMediator::Instance().Get(), &RaceEventsMediator::OnBossEscaped);
    boss->onBossEscaped.Add(this, &BossTrapController::OnBossDestroyed);
    boss->onBossDestructed.Add(this, &BossTrapController::OnBossDestroyed);
  }
  boss->Setup(lastAttackerScore, maxAttackerScore, scoreVsDamagePercents);
  _lapsCurrent = 0;
  // A boss destroyed on its way out still has the shield and the obstacle layer, so both are
  // undone for its next run. This needs _activeBossCar to be set already.
  SetLeaving(false);
}

void BossTrapController::OnBossDestroyed() {
  _activeBossCar = {};
  _timeToSpawn = Time::Now() + spawnDelay;
}

bool BossTrapController::IsBoss(const Collider& collider) const {
  // The first test keeps a collider without a car from matching an empty _activeBossCar.
  return _activeBossCar && CarOf(collider) == _activeBossCar;
}

void BossTrapController::OnLapComplete(Collider& other) {
  if (IsBoss(other)) ++_lapsCurrent;
}

void BossTrapController::OnExit(Collider& other) {
  if (!IsBoss(other)) return;
  // This has to precede Escape: once the escape is announced, OnBossDestroyed clears
  // _activeBossCar and SetLeaving would do nothing.
  SetLeaving(false);
  _activeBossCar->Get<BossCarController>()->Escape();
}

// It is const because it changes the car and not the trap, which lets the const route queries call
// it.
void BossTrapController::SetLeaving(bool isLeaving) const {
  if (!_activeBossCar) return;
  _activeBossCar->Destructible()->ActivateShield(isLeaving);
  _activeBossCar->Object().layer = isLeaving ? DestructibleObstacle::Layer() : CarLayers::HugeCars();
}

bool BossTrapController::LeavesThrough(const RoadSegment& segment) const {
  // The count must match exactly. With a lapsCount of 2 the exit is closed at 0 and 1, open at 2,
  // and closed again at 3.
  if (segment.name != exitSegment || _lapsCurrent != lapsCount) return false;
  SetLeaving(true);
  return true;
}

bool BossTrapController::IsSegmentAllowed(const RoadSegment& segment) const {
  // The exit is asked first, so the boss is shielded even if path lists that segment too.
  return LeavesThrough(segment) || std::ranges::count(path, segment.name, &RouteData::segment) > 0;
}

bool BossTrapController::IsLaneAllowed(const RoadSegment& segment, int laneIndex) const {
  // An invalid index is refused before LeavesThrough, which would otherwise shield the boss for a
  // lane that doesn't exist.
  if (laneIndex < 0 || laneIndex >= std::ssize(segment.Lanes())) return false;
  if (LeavesThrough(segment)) return true;
  const auto route = std::ranges::find(path, segment.name, &RouteData::segment);
  // The first entry for a segment counts. Lanes {0, 2} allow 0 and 2 but refuse 1, and a segment
  // missing from path refuses every lane.
  return route != path.end() && (route->lanes.empty() || Contains(route->lanes, laneIndex));
}

void BossTrapController::RouteData::Describe(FieldTable& table) {
  table.Field("segment", &RouteData::segment).Field("lanes", &RouteData::lanes);
}

void BossTrapController::Describe(FieldTable& table) {
  using Own = BossTrapController;
  table.Field("bossCar", &Own::bossCar)
      .Field("hitPoints", &Own::hitPoints)
      .Field("spawnPoint", &Own::spawnPoint)
      .Field("spawnDelay", &Own::spawnDelay)
      .Field("path", &Own::path)
      .Field("exitSegment", &Own::exitSegment)
      .Field("lapsCount", &Own::lapsCount)
      .Field("lapCounter", &Own::lapCounter)
      .Field("despawnZone", &Own::despawnZone)
      .Field("scoreVsDamagePercents", &Own::scoreVsDamagePercents)
      .Field("lastAttackerScore", &Own::lastAttackerScore)
      .Field("maxAttackerScore", &Own::maxAttackerScore);
}

}  // namespace zr
