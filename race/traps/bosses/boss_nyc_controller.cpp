/*
 * Runs a boss trial in which the boss car falls after a set number of collisions with players'
 * cars. OnStarted picks a place and spawns the car, whose hit counter turns contacts into hits and
 * reports the half and the end of its health. Those reports move the phase from Guard to Attack
 * and then to None, which the minions read in each frame. OnStep meanwhile fits the boss's speed
 * to the player's once the race is running.
 */
#include "race/traps/bosses/boss_nyc_controller.h"

#include <algorithm>
#include <cmath>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/events/car_lookup.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/track/road.h"
#include "race/upward/car_plates.h"
#include "race/upward/looks/car_dents.h"

namespace zr {

template struct Registered<BossNYCController>;

// --- BossNYCHitCounter ---

void BossNYCHitCounter::OnCreated() { _car = Get<CarController>(); }

void BossNYCHitCounter::OnEnabled() {
  // Ordinary damage is shut out, so that health follows the hit count alone.
  _car->Destructible()->SetUndamageable(true);
  _lastHitTime = Time::StepNow();
}

void BossNYCHitCounter::OnDisabled() {
  // Spawn reuses a counter that the car already has and adds its handlers again. Old ones left in
  // place would be called as well.
  onHealthHalf.RemoveAll();
  onHealthOver.RemoveAll();
}

void BossNYCHitCounter::OnContactBegin(const Contact& contact) {
  const Ref<CarController> other = contact.other ? CarOf(*contact.other) : nullptr;
  if (!other || !other->Player() || other->Player()->isNotPlayable) return;
  // Noted even during the cooldown, because any touch by a player makes the boss pull away for a
  // moment.
  _lastTouchTime = Time::StepNow();
  if (_hitsLeft < 1 || Time::StepNow() < _lastHitTime + hitCooldown) return;
  --_hitsLeft;
  _lastHitTime = Time::StepNow();
  // Integer division: of 5 hits, the half is reported with 2 left. With a single hit both reports
  // come from the same contact, the half first.
  if (_hitsLeft == _hitsInitial / 2) onHealthHalf.SafetyInvoke();
  if (_hitsLeft == 0) onHealthOver.SafetyInvoke();

  GameplayDestructible& life = *_car->Destructible();
  if (_hitsLeft < 1 && life.IsAlive()) {
    // The protection has to be lifted for the last blow. It takes all the health that is left and
    // names the other car's dealer, so the destruction can be credited.
    life.SetUndamageable(false);
    life.DoDamage(life.Hp(), other->Get<DamageDealer>(), DamageType::Collision);
  }
  life.InitHP(static_cast<float>(_hitsLeft));
}

// --- BossNYCController ---

void BossNYCController::OnStarted() {
  // Only an offline boss trial has this encounter; in any other race the object switches itself
  // off.
  if (RaceEndController::GetRaceType() != schema::TRaceGoalType::BossTrial || UNetwork::IsConnected())
    return Object().SetActive(false);
  Race::PrewarmNonPlayable(bossCar, 1);
  _phase = BehaviourPhase::None;
  if (spawnPoints.empty()) {
    LogError("Cant find position for boss spawn!");
    return Object().SetActive(false);
  }
  const Vec3 grid = CarSpawnManager::GetBasePoint().Object().Position();
  // The point nearest to the starting grid is taken. Squared distances give the same order, and
  // the minimum needs the non-empty list checked above.
  Spawn(*std::ranges::min(spawnPoints, {}, [&grid](const Ref<CarSpawnPoint>& point) {
    return LengthSquared(point->Object().Position() - grid);
  }));
  RaceEndController::onCountdownChanged.Add(this, &BossNYCController::OnRaceConuntdownChanged);
}

void BossNYCController::Spawn(CarSpawnPoint& point) {
  constexpr float mass = 100000;  // kilograms
  constexpr Vec3 platePosition{0, 0.6f, 0};
  constexpr float plateScale = 2;
  CarController& car =
      CarSpawnManager::SpawnNotPlayabe(CarInfo::GetDataById(bossCar), point, RaceType::Boss, 1, 0);
  _car = car;
  Upward<CarDents>::Get().ClearDamage(car);
  car.Get<CollisionParamCar>()->SetupCarStats(mass, 0, 0, 0);
  _phase = BehaviourPhase::Guard;

  const int hits = ToInt(RaceEndController::Goal()->need);
  // One hit point per required hit, which lets the plate and the bar show the count as plain
  // health.
  car.Destructible()->ResetMaxHP(static_cast<float>(hits));
  Upward<CarPlates>::Get().SetupHealthBarOnly(car, hits);
  Upward<CarPlates>::Get().PlaceHUD(car, platePosition, plateScale);

  BossNYCHitCounter& counter =
      car.Get<BossNYCHitCounter>() ? *car.Get<BossNYCHitCounter>() : car.Object().Add<BossNYCHitCounter>();
  counter.SetHitCount(hits);
  counter.onHealthHalf.Add(this, &BossNYCController::OnHealthHalf);
  counter.onHealthOver.Add(this, &BossNYCController::OnHealthOver);

  if (!escort) return;
  escort->SetParent(car.Object(), false);
  escort->SetActive(true);
}

int BossNYCController::GetCurrentHits() const {
  const Ref<BossNYCHitCounter> counter = _car ? _car->Get<BossNYCHitCounter>() : nullptr;
  return counter ? counter->MaxHits() - counter->HitsLeft() : 0;
}

void BossNYCController::OnHealthHalf() {
  _phase = BehaviourPhase::Attack;
  _car->Get<BossNYCHitCounter>()->onHealthHalf.Remove(this, &BossNYCController::OnHealthHalf);
}

// The race's flow takes this kind of end for a trial that was won.
void BossNYCController::OnHealthOver() {
  // None ends the boss's drive and makes the minions leave on their next frame.
  _phase = BehaviourPhase::None;
  _car->Get<BossNYCHitCounter>()->onHealthOver.Remove(this, &BossNYCController::OnHealthOver);
  Upward<CarPlates>::Get().ShowHUD(*_car, false);
  PlayerContext::Player().StopRaceTime();
  RaceEndController::Instance()->EndRace(PlayerContext::Player(), RaceEndType::AllPlayerCarsDestroyed);
}

void BossNYCController::OnRaceConuntdownChanged(int count) {
  constexpr int firstShownSecond = 4;
  if (count > firstShownSecond) return;
  RaceEndController::onCountdownChanged.Remove(this, &BossNYCController::OnRaceConuntdownChanged);
  _enablePlayerFollow = true;
}

void BossNYCController::OnStep() {
  constexpr float strongest = 20;  // m/s²
  if (healthBar && _car)
    healthBar->SetLocalScale({_car->Destructible()->Hp() / _car->Destructible()->maxHp, 1, 1});
  if (!_enablePlayerFollow || _phase == BehaviourPhase::None || !_car) return;
  const Ref<CarController> player = PlayerContext::Car();
  const bool isPlayerDriving = player && player->Destructible()->IsAlive();
  const std::optional<RoadPosition>& grid = CarSpawnManager::GetBasePoint().RoadState();
  // Positive when the boss is ahead: 130 m from the grid against the player's 100 m gives 30.
  // While the player is wrecked, the last value stands.
  if (isPlayerDriving && grid)
    _lead = Road::GetDistanceTo(*grid, _car->RoadState()) - Road::GetDistanceTo(*grid, player->RoadState());
  if (!useClampSpeedDeltaOverDistance || RaceEndController::RaceTime() <= 0) return;
  const float wanted = isPlayerDriving ? SpeedToFollow(*player) : 0;  // it waits for a wrecked player
  const float change = strongest * Time::Step();
  // A car that is pushed on wrecks whomever it touches from behind, as with nitro.
  const float mostPush = isPlayerDriving && IsRightBehind(*player) ? 0 : change;
  // With a step of 0.02 s the change is at most 0.4 m/s, so a wanted 30 at a present 25 adds 0.4.
  // Right behind the player the boss may still brake but is not pushed on.
  _car->NetworkProcessor().EngineSpeedExternal_Add(Clamp(wanted - _car->CurrentSpeedMs(), -change, mostPush));
}

bool BossNYCController::IsRightBehind(const CarController& player) const {
  constexpr float closeBehind = 6, sideways = 2.5f;  // metres between the middles of the cars
  const SceneObject& boss = _car->Object();
  // In the boss's own frame z points ahead and x sideways. A player 4 m ahead and 1 m aside
  // counts, one 3 m aside doesn't.
  const Vec3 way = Inverse(boss.Rotation()) * (player.Object().Position() - boss.Position());
  return way.z > 0 && way.z < closeBehind && std::fabs(way.x) < sideways;
}

// The boss keeps a little ahead, and only nitro reaches it. After each touch it gets clear of the player, who could
// otherwise push it along without another hit.
float BossNYCController::SpeedToFollow(const CarController& player) const {
  constexpr float clearSeconds = 1, clearSpeed = 12, nitroSpeed = 12;
  const bool isGettingClear =
      Time::StepNow() < _car->Get<BossNYCHitCounter>()->LastTouchTime() + clearSeconds;
  float difference = clampSpeedDeltaOverDistance.Evaluate(_lead);
  // The boss widens the gap on the side where it already is: 12 m/s faster than the player when
  // ahead, 12 slower when behind.
  if (isGettingClear)
    difference = Sign(_lead) * clearSpeed;
  else if (_lead > 0 && player.NetworkProcessor().Boost_HaveAcceleration())
    difference = std::min(difference, -nitroSpeed);
  // A player who chases with nitro at 40 m/s meets a boss held to 28 or less. At 5 m/s the sum
  // would be -7, and the boss is told to stop, not to reverse.
  return std::max(0.0f, player.CurrentSpeedMs() + difference);
}

void BossNYCController::Describe(FieldTable& table) {
  using Own = BossNYCController;
  table.Field("bossCar", &Own::bossCar)
      .Field("spawnPoints", &Own::spawnPoints)
      .Field("escort", &Own::escort)
      .Field("healthBar", &Own::healthBar)
      .Field("useClampSpeedDeltaOverDistance", &Own::useClampSpeedDeltaOverDistance)
      .Field("clampSpeedDeltaOverDistance", &Own::clampSpeedDeltaOverDistance);
}

}  // namespace zr
