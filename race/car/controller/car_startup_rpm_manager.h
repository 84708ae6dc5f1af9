#pragma once

#include "foundation/settings/race_settings.h"
#include "platform/core/notification.h"
#include "platform/maths/maths.h"
#include "race/car/ai/countdown_bot_driver.h"

namespace zr {

class CarController;

enum class LaunchZone : uint8_t { Bad, Good, PerfectFall, PerfectRise, Overrev };

// The start minigame of one car: while the countdown runs, its driver holds a needle in the right zone, which then
// decides the launch.
class CarStartupRpmManager : public Living {
 public:
  static Notification<float> onPlayerRpmChanged;  // the local player's needle as shown
  static Notification<LaunchZone> onPlayerLaunched;
  Notification<> onUpdate;  // every step of the countdown
  Notification<> onStart;

  void Setup(CarController& car);  // with the car's stats
  void SetupMinigameDataAndBonuses();
  void Process(float dt);  // once per physics step until the launch is used
  void OnAccelerateButton(bool pressed) { _isAccelerate = pressed; }
  bool IsAccelerate() const { return _isAccelerate; }

  struct Launch {
    float acceleration = 0;  // m/s²
    float duration = 0;      // seconds
    bool isSkidding = false;
  };
  bool CanApply() const;  // the result may be taken over in this tick
  Launch GetResultAccel();
  void SynchronizeState(LaunchZone zone);  // from the race network

  LaunchZone GetCurrentZone() const;
  float RpmFactor() const { return _rpmPositionNormalized + _deviation; }
  bool IsStarted() const;
  const MinigameCarLaunchData& MinigameData() const { return _minigameData; }
  float GetAccel(LaunchZone zone) const;  // m/s²
  static LaunchZone GetRandomLaunchZone();
  static void Clear();  // with the race scene

 private:
  void CountdownStep(float dt);
  void MoveNeedle(float dt, bool isOwnPlayer);
  void SetStart();

  Ref<CarController> _car;
  MinigameCarLaunchData _minigameData;
  CountdownBotDriver _botDriver;     // of cars that aren't the local player's
  float _rpmPositionNormalized = 0;  // 0.08..1
  bool _isAccelerate = false;
  bool _isStarted = false;
  bool _isReceivedStartResult = false;  // the zone is settled for the network
  LaunchZone _zone = LaunchZone::Bad;
  float _deviation = 0;                            // jitter of the needle as shown
  float _deviationTimer = 0, _deviationDelay = 0;  // seconds
};

}  // namespace zr
