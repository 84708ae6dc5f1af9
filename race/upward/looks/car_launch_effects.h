#pragma once

#include "foundation/upward.h"
#include "race/car/controller/car_startup_rpm_manager.h"

namespace zr {

class CarController;

// What a car shows while it revs on the grid, answered by the car effects.
class CarLaunchEffects {
 public:
  class Absent;
  virtual ~CarLaunchEffects() = default;

  virtual void StartCountdownEffects(CarController& car) = 0;  // switches an existing one on
  virtual void ShowCountdown(CarController& car, LaunchZone zone, bool isAccelerating) = 0;
  virtual void EndCountdown(CarController& car) = 0;
};

class CarLaunchEffects::Absent : public CarLaunchEffects {
  void StartCountdownEffects(CarController&) override {}
  void ShowCountdown(CarController&, LaunchZone, bool) override {}
  void EndCountdown(CarController&) override {}
};

}  // namespace zr
