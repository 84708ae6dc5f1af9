#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/maths/curve.h"

namespace zr {

class CarController;

// Metres on the road's line of sight between two cars, positive when `from` is ahead in the standings; 0 when either is
// in none.
float GetStandingDistance(const CarController& from, const CarController& to);

// Two ways to work out by how much opponents would have to accelerate to stay near the player. For tuning: nothing
// applies the results. Offline only.
class FollowPlayerSpeedController : public SingletonDestructible<FollowPlayerSpeedController> {
 public:
  struct Result {
    Ref<CarController> car;
    float acceleration = 0;  // m/s²
  };
  const std::vector<Result>& Results() const { return _results; }

  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  Curve _accelOverDistance;  // m/s² by signed metres
  std::vector<Result> _results;
};

class FollowPlayerSpeedControllerV2 : public SingletonDestructible<FollowPlayerSpeedControllerV2> {
 public:
  // Works on the distance by which the player is ahead of one car.
  struct PidSettings {
    float kP = 0.05f, kI = 0, kD = 0.3f;
    float deadZone = 20;                 // metres
    float minAccel = -10, maxAccel = 5;  // m/s²
    // Within these and the dead zone the sum starts anew.
    float minOpponentSpeedKmh = 20, maxOpponentSpeedKmh = 200;
    static void Describe(FieldTable& table);
  };
  struct PidController {
    Ref<CarController> car;
    float previousInput = 0;                                                            // metres
    float sum = 0;                                                                      // metre seconds
    float Process(const PidSettings& settings, float input, float speedKmh, float dt);  // m/s²
  };

  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  PidSettings _settings;
  std::vector<PidController> _controllers;
};

}  // namespace zr
