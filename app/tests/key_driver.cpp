#include "app/tests/key_driver.h"

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/gates/gate_score.h"
#include "race/session/participants/player_context.h"

namespace zr {
namespace {

using Sample = RoadPositionStatic::Sample;

Sample RoadAhead(const CarController& car, float seconds) {
  Sample ahead;
  RoadPositionStatic::TraceForward(car.RoadState(), car.CurrentSpeedMs() * seconds, ahead);
  return ahead;
}

// Degrees by which the road turns to the right.
float TurnAhead(const CarController& car, float seconds) {
  const Sample here = car.GetRoadSample();
  return SignedAngle(here.forward, RoadAhead(car, seconds).forward, here.up);
}

// Within the next moment, to either side.
float BendAhead(const CarController& car) { return std::fabs(TurnAhead(car, 0.8f)); }

// Metres to the right of the car at which the next nitro or gate lies; 0 when none is near enough to the way.
float SideOfNextPrize(const CarController& car) {
  constexpr float latest = 0.5f, earliest = 1.6f, widest = 6;  // seconds, seconds, metres
  const Sample road = car.GetRoadSample();
  float side = 0, nearest = earliest * car.CurrentSpeedMs();
  const auto consider = [&](const Vec3& position) {
    const Vec3 way = position - car.Object().Position();
    const float ahead = Dot(way, road.forward), aside = Dot(way, road.right);
    if (ahead < latest * car.CurrentSpeedMs() || ahead > nearest || std::fabs(aside) > widest) return;
    nearest = ahead;
    side = aside;
  };
  for (const PowerUp* pickup : PowerUp::ActiveInstances())
    if (pickup->data.reward == PowerUpReward::Nitro) consider(pickup->Position());
  for (const GateScore* gate : GateScore::ActiveGates()) consider(gate->Object().Position());
  return side;
}

}  // namespace

KeyDriver::KeyDriver(const DrivingSkills& skills, uint32_t seed)
    : _skills(skills),
      _random(seed),
      _reactionSeconds(skills.isClumsy ? 0.5 : 0.25),
      _misjudgement(_random.Range(-0.1f, 0.1f)) {}

KeyDriver::~KeyDriver() {
  for (const auto& [key, isHeld] : _isHeld) Input::PushKey(key, false);
}

void KeyDriver::OnFrame() {
  constexpr float secondsBetweenLapses = 8;
  constexpr double lapseSeconds = 0.5;
  const double now = Time::Now();
  if (now >= _looksBackFrom) {
    _looksAwayFrom = now + _random.Range(0.0f, 2 * secondsBetweenLapses);
    _looksBackFrom = _looksAwayFrom + lapseSeconds;
  }
  const Ref<CarController> car = PlayerContext::Car();
  if (car && RoadPositionStatic::IsValid(car->RoadState()) && now < _looksAwayFrom) Decide(*car);
  for (; !_presses.empty() && _presses.front().time <= now; _presses.pop_front())
    Input::PushKey(_presses.front().key, _presses.front().isDown);
}

void KeyDriver::Hold(Key key, bool isDown) {
  if (std::exchange(_isHeld[key], isDown) != isDown)
    _presses.push_back({Time::Now() + _reactionSeconds, key, isDown});
}

void KeyDriver::Decide(CarController& car) {
  if (!RaceEndController::IsGameStarted()) return Rev(car);
  if (_skills.charges > 0) BurnNitro(car.BoostManager());
  if (_skills.isClumsy)
    DriftAtRandom();
  else if (_skills.drifts)
    DriftThroughBends(car);
  if (_skills.steersThroughBends)
    SteerThroughBends(car);
  else if (_skills.isClumsy || _skills.seeksPrizes)
    Steer(car);
}

// Whoever knows how has the needle rise into the middle of the best zone just when the race starts.
void KeyDriver::Rev(CarController& car) {
  const CarStartupRpmManager& start = car.LaunchGameStartupManager();
  const MinigameCarLaunchData& launch = start.MinigameData();
  const float best = (launch.zoneLimitGood + launch.zoneLimitPerfect) / 2 - start.RpmFactor();
  const double wait = RaceEndController::CountdownTime() + _misjudgement - _reactionSeconds;
  if (_skills.startsWell && wait <= best / launch.riseSpeed) Hold(Key::Up, true);
}

void KeyDriver::BurnNitro(CarBoostInputManager& nitro) {
  constexpr double tapSeconds = 0.2;
  constexpr float longestForgotten = 4;  // seconds
  const double now = Time::Now();
  if (now < _tapsEnd) return Hold(Key::Up, std::fmod(_tapsEnd - now, tapSeconds) > tapSeconds / 2);
  Hold(Key::Up, false);
  if (now < _tapsEnd + _reactionSeconds + tapSeconds) return;  // the last tap shows no effect yet
  if (_skills.flashesNitro && nitro.CanActivateMinigame())
    _tapsEnd = now + tapSeconds;
  else if (nitro.IsActive() || nitro.AvailableCapacities() < _skills.charges)
    _nitroFrom = now + (_skills.isClumsy ? _random.Range(0.0f, longestForgotten) : 0);
  else if (now >= _nitroFrom)
    _tapsEnd = now + _skills.charges * tapSeconds;
}

// Until the best bonus is reached or the bend is over.
void KeyDriver::DriftThroughBends(const CarController& car) {
  constexpr float startAngle = 20, endAngle = 8, slowestKmh = 90;
  constexpr int bestStage = 3;
  const float bend = BendAhead(car);
  const int stage = car.NetworkProcessor().Drift_BonusLevel(car);
  Hold(Key::Down, _isHeld[Key::Down]
                      ? stage < bestStage && (stage < 1 || bend > endAngle) && !car.State().drift.fail
                      : bend > startAngle && car.CurrentSpeedKmh() > slowestKmh && !car.IsInTheAir() &&
                            !car.IsDrifting());
}

void KeyDriver::DriftAtRandom() {
  const double now = Time::Now();
  if (now > _driftsUntil) {
    _driftsFrom = now + _random.Range(3.0f, 12.0f);
    _driftsUntil = _driftsFrom + _random.Range(0.3f, 3.0f);
  }
  Hold(Key::Down, now > _driftsFrom);
}

// From the moment in which he sees the bend until it lies behind him.
void KeyDriver::SteerThroughBends(const CarController& car) {
  constexpr float lookAhead = 1.5f, startAngle = 5, endAngle = 3;  // seconds, degrees, degrees
  const float turn = TurnAhead(car, lookAhead);
  const auto isToHold = [&](Key key, float angle) { return angle > (_isHeld[key] ? endAngle : startAngle); };
  Hold(Key::Left, isToHold(Key::Left, -turn));
  Hold(Key::Right, isToHold(Key::Right, turn));
}

// A tap towards the next nitro or gate, the longer the farther it lies to the side. A beginner steers for the middle of the road,
// as if cars didn't by themselves, and too much.
void KeyDriver::Steer(const CarController& car) {
  constexpr double pauseSeconds = 0.7;
  constexpr float closeEnough = 1.5f;  // metres
  const double now = Time::Now();
  Hold(Key::Left, now < _steersUntil && _steersTo < 0);
  Hold(Key::Right, now < _steersUntil && _steersTo > 0);
  if (now < _steersUntil + pauseSeconds || car.IsDrifting()) return;
  if (_skills.isClumsy)
    _steersTo = Dot(RoadAhead(car, 0.6f).position - car.Object().Position(), car.GetRoadSample().right);
  else
    _steersTo = BendAhead(car) < 15 ? SideOfNextPrize(car) : 0;
  const float secondsPerMetre = _skills.isClumsy ? 0.1f : 0.07f;
  if (std::fabs(_steersTo) > closeEnough) _steersUntil = now + std::fabs(_steersTo) * secondsPerMetre;
}

}  // namespace zr
