/*
 * Shows the seconds until the player's car respawns. HUDRespawnTimer picks an online or offline
 * source when it is created, and on each start runs a routine that writes the source's value once
 * a frame until it reaches 0. Both sources work in server ticks and turn them into seconds with
 * the default step.
 */
#include "ui/hud/gauges/respawn_timer.h"

#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/time/slomo_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_persistent_state.h"
#include "race/net/u_network.h"
#include "race/session/participants/player_context.h"

namespace zr {

template struct Registered<HUDRespawnTimer>;

namespace {

int RespawnTickDuration() {
  const Ref<CarController> car = PlayerContext::Car();
  const float bonus = car ? car->PersistentState().bonuses.respawnTime : 0;
  return ToInt(std::max(GameplaySettings::Respawn().respawnDelay - bonus, 0.0f) /
               SloMoManager::DefaultStep());
}

// A car destroyed at tick 1000 with a duration of 125 has 25 ticks left at tick 1100, or 0.5 s
// with a step of 0.02. The result turns negative once the respawn is due, so callers clamp it.
float SecondsToRespawn(int tickDuration) {
  return SloMoManager::DefaultStep() *
         float(PlayerContext::Player().destructTick + tickDuration - UNetwork::ServerTick());
}

class RespawnOfflineTimer : public IRespawnTimer {
 public:
  void Start() override {}
  float Value() override { return std::max(SecondsToRespawn(_respawnTickDuration), 0.0f); }

 private:
  const int _respawnTickDuration = RespawnTickDuration();
};

class RespawnOnlineTimer : public IRespawnTimer {
 public:
  void Start() override { _currentValue = float(_respawnTickDuration) * SloMoManager::DefaultStep(); }

  // Each call moves the stored value on. Without a destruct tick it counts down by itself, slowly
  // at first and then faster. With one it goes halfway to the server's time plus the lead: 2.0
  // shown and 1.5 left give 1.8. Near the end it ignores the server and creeps towards 0.
  float Value() override {
    constexpr float lead = 0.1f, slowBelow = 0.25f, slowestBelow = 0.1f;  // seconds
    constexpr float hurryBelowShare = 0.7f;
    const float step = SloMoManager::DefaultStep();
    if (PlayerContext::Player().destructTick == 0)
      _currentValue -=
          step * (_currentValue > hurryBelowShare * float(_respawnTickDuration) * Time::Step() ? 0.5f : 1.5f);
    else if (_currentValue < slowBelow)
      _currentValue -= step * (_currentValue < slowestBelow ? 0.2f : 0.5f);
    else
      _currentValue =
          Lerp(_currentValue, std::max(SecondsToRespawn(_respawnTickDuration) + lead, 0.0f), 0.5f);
    return _currentValue = std::max(_currentValue, 0.0f);
  }

 private:
  const int _respawnTickDuration = RespawnTickDuration();
  float _currentValue = 0;  // seconds
};

}  // namespace

std::unique_ptr<IRespawnTimer> RespawnTimerFactory::Create() {
  if (UNetwork::IsConnected()) return std::make_unique<RespawnOnlineTimer>();
  return std::make_unique<RespawnOfflineTimer>();
}

void HUDRespawnTimer::OnCreated() {
  // Has to be read before UpdateTimer overwrites the label, which holds the key until then.
  _timerFormat = Localize(text->text);
  _respawnTimer = RespawnTimerFactory::Create();
}

void HUDRespawnTimer::StartTimer() {
  _respawnTimer->Start();
  // A second routine would call Value twice a frame and speed up the online countdown.
  StopAllRoutines();
  StartRoutine(UpdateTimer());
}

Routine HUDRespawnTimer::UpdateTimer() {
  for (float left = 1; left > 0;) {
    left = _respawnTimer->Value();
    text->text = Format(_timerFormat, LocalizeNumber(Format("{0:0.0}", left)));
    co_await NextFrame();
  }
}

void HUDRespawnTimer::Describe(FieldTable& table) { table.Field("text", &HUDRespawnTimer::text); }

}  // namespace zr
