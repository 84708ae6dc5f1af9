/*
 * Runs the launch minigame: the accelerator moves a needle during the countdown, and the zone
 * where it ends sets the launch acceleration. After Setup has bound the car, Process moves the
 * needle until the race state has started, and then SetStart settles the launch once. Between
 * server and client the zone travels by SendLaunchZone and comes in through SynchronizeState.
 * CanApply says when the launch from GetResultAccel may be used.
 */
#include "race/car/controller/car_startup_rpm_manager.h"

#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/drive_buttons.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/rating/car_stats.h"
#include "race/car/state/tell_others.h"
#include "race/net/cars/u_network_cars.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"

namespace zr {
namespace {

constexpr float needleFloor = 0.08f;
// Of the jitter's period in seconds, and of its size.
constexpr float deviationLow = 0.005f, deviationHigh = 0.03f;

}  // namespace

// Both are shared by all managers, but only the local player's car raises them.
Notification<float> CarStartupRpmManager::onPlayerRpmChanged;
Notification<LaunchZone> CarStartupRpmManager::onPlayerLaunched;

void CarStartupRpmManager::Setup(CarController& car) {
  _car = car;
  _rpmPositionNormalized = 0;
  _isAccelerate = _isStarted = _isReceivedStartResult = false;
  // Removed first, so that a repeated Setup leaves one subscription, and none if the car is now a
  // bot's.
  DriveButtons::onAccelerationButton.Remove(this, &CarStartupRpmManager::OnAccelerateButton);
  if (car.IsPlayer())
    DriveButtons::onAccelerationButton.Add(this, &CarStartupRpmManager::OnAccelerateButton);
  else
    _botDriver.Init();
}

// Starts from fresh data each time, so bonuses don't pile up over repeated calls. Must run before
// the needle moves, since its speeds are in the same data.
void CarStartupRpmManager::SetupMinigameDataAndBonuses() {
  const CarStats& stats = _car->Stats();
  _minigameData = stats.launchData ? *stats.launchData
                                   : GameplaySettings::LaunchMinigameSettings().GetData(stats.carClass);
  const CollectionBonuses& bonuses = _car->PersistentState().bonuses;
  if (bonuses.launchReduceWhiteZone >= 1 && bonuses.launchReduceYellowZone >= 1) return;
  float &bad = _minigameData.zoneLimitBad, &good = _minigameData.zoneLimitGood;
  bad *= bonuses.launchReduceWhiteZone;
  // Measured from the limit already lowered. Limits 0.4 and 0.8 with both bonuses 0.5 give bad =
  // 0.2 and good = 0.2 + 0.6 * 0.5 = 0.5; the perfect zone keeps its upper limit and so grows
  // downwards.
  good = bad + (good - bad) * bonuses.launchReduceYellowZone;
}

void CarStartupRpmManager::Process(float dt) {
  if (!_car) return;
  if (!_car->NetworkProcessor().RaceState_IsStarted()) return CountdownStep(dt);
  if (_isStarted) return;
  Ref<Participant> player = _car->Player();
  // A playable bot's zone is drawn once at the start, wherever the bot is decided: offline or on
  // the server.
  if (!UNetwork::IsPureClient() && player && player->isBot && !player->isNotPlayable)
    _zone = GetRandomLaunchZone();
  SetStart();
}

void CarStartupRpmManager::CountdownStep(float dt) {
  onUpdate.SafetyInvoke();
  bool isHuman = _car->IsHumanPlayer();
  // A human's needle moves at his own device only.
  bool isElsewhere = isHuman && UNetwork::IsConnected() && (UNetwork::IsServer() || !UNetwork::IsClient());
  if (_isStarted || _isReceivedStartResult || isElsewhere) return;
  // The goal "perfect start" is judged at the race's start, a step before the launch is.
  if (!RaceEndController::IsGameStarted()) MoveNeedle(dt, _car->IsPlayer());
  // Still read after the needle has stopped, so its last place counts.
  if (_car->IsPlayer()) _zone = GetCurrentZone();
}

void CarStartupRpmManager::MoveNeedle(float dt, bool isOwnPlayer) {
  float& needle = _rpmPositionNormalized;
  needle += (_isAccelerate ? _minigameData.riseSpeed : -_minigameData.fallSpeed) * dt;
  needle = Clamp(needle, needleFloor, 1);
  if (isOwnPlayer) onPlayerRpmChanged.SafetyInvoke(RpmFactor());
  _deviationTimer += dt;
  // A jitter that switches between an offset and none after random delays. At needle 0.5 and size
  // 0.02 the offset is 0.01, then 0; a needle below 0.25 counts as 0.25. The needle itself is
  // untouched, so the zone doesn't depend on it.
  if (_deviationTimer <= _deviationDelay) return;
  _deviationTimer = 0;
  const float high = RaceRole::Current().isSimulatingTrack ? deviationLow : deviationHigh;
  _deviationDelay = Random::Shared().Range(deviationLow, high);
  const float size = Random::Shared().Range(deviationLow, high);
  _deviation = _deviation == 0 ? Clamp(needle, 0.25f, 1) * size : 0;
}

// A needle exactly on a limit belongs to the zone above. Between the good and the perfect limit
// the accelerator decides which of the two perfect zones it is.
LaunchZone CarStartupRpmManager::GetCurrentZone() const {
  float needle = _rpmPositionNormalized;
  if (needle < _minigameData.zoneLimitBad) return LaunchZone::Bad;
  if (needle < _minigameData.zoneLimitGood) return LaunchZone::Good;
  if (needle >= _minigameData.zoneLimitPerfect) return LaunchZone::Overrev;
  return _isAccelerate ? LaunchZone::PerfectRise : LaunchZone::PerfectFall;
}

void CarStartupRpmManager::SetStart() {
  // Each side speaks for the cars it decides: the server for bots, a client for its own player.
  const bool isOwn = UNetwork::IsServer() ? _car->Player() && _car->Player()->isBot : _car->IsPlayer();
  if (UNetwork::IsConnected() && isOwn && _car->ServerId()) {
    _isReceivedStartResult = true;
    UNetworkCars::SendLaunchZone(*_car, _zone);
  }
  onStart.SafetyInvoke();
  _isStarted = true;
}

// The first result stands; later ones, and those for a car that has sent its own, are ignored. A
// server passes the zone on.
void CarStartupRpmManager::SynchronizeState(LaunchZone zone) {
  if (_isReceivedStartResult) return;
  _zone = zone;
  if (UNetwork::IsServer()) UNetworkCars::SendLaunchZone(*_car, zone);
  _isReceivedStartResult = true;
}

bool CarStartupRpmManager::CanApply() const {
  // A re-simulation may still be in the countdown when the car has long started.
  if (!_isStarted || !_car->NetworkProcessor().RaceState_IsStarted()) return false;
  // The processor's state remembers the use, so a launch is applied once.
  if (_car->NetworkProcessor().Startup_IsStartMiniGameUsed()) return false;
  // A pure client also waits for the zone to be settled and for its tick to pass the start tick.
  return !UNetwork::IsPureClient() ||
         (_isReceivedStartResult && UNetwork::ClientTick() > UNetwork::Ticks().startGameTick);
}

CarStartupRpmManager::Launch CarStartupRpmManager::GetResultAccel() {
  if (_car->IsStatist()) return {};
  TellOthers([&] {
    if (_car->IsPlayer()) onPlayerLaunched.SafetyInvoke(_zone);
  });
  // The launch is decided, so the button no longer has to move the needle.
  DriveButtons::onAccelerationButton.Remove(this, &CarStartupRpmManager::OnAccelerateButton);
  return {GetAccel(_zone) * _car->PersistentState().bonuses.launchAcceleration, _minigameData.startupDuration,
          _zone == LaunchZone::Overrev};
}

float CarStartupRpmManager::GetAccel(LaunchZone zone) const {
  switch (zone) {
    case LaunchZone::Bad: return _minigameData.startupAccel * _minigameData.accelFactorBad;
    case LaunchZone::Good: return _minigameData.startupAccel * _minigameData.accelFactorGood;
    case LaunchZone::PerfectFall: return _minigameData.startupAccel * _minigameData.accelFactorPerfectFalling;
    case LaunchZone::PerfectRise: return _minigameData.startupAccel * _minigameData.accelFactorPerfectRising;
    case LaunchZone::Overrev: return _minigameData.startupAccel * _minigameData.accelFactorOverrev;
  }
  LogError("Unknown rpm zone");
  return 0;
}

// Relies on the zones being numbered from 0 with Overrev last; the upper bound is exclusive, hence
// the + 1.
LaunchZone CarStartupRpmManager::GetRandomLaunchZone() {
  return static_cast<LaunchZone>(Random::Shared().Range(0, static_cast<int>(LaunchZone::Overrev) + 1));
}

bool CarStartupRpmManager::IsStarted() const { return _isStarted || RaceEndController::IsGameStarted(); }

// The notification is static, so this drops the listeners for every car, not just this one.
void CarStartupRpmManager::Clear() { onPlayerRpmChanged.RemoveAll(); }

}  // namespace zr
