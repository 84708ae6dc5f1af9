#pragma once

#include <string>

#include "foundation/upward.h"
#include "race/car/controller/car_startup_rpm_manager.h"

namespace zr {

class CarController;
struct DriftBonusData;

// What the simulation shows and plays through the layers above it: effects, cameras, sounds and the HUD. Never called
// during a re-simulation. Nobody looks and listens until they answer.
class CarEffects {
 public:
  enum class DriftLook { Hidden, Accumulation, Boost, Fail };

  class Absent;
  virtual ~CarEffects() = default;

  virtual void ShowDrift(CarController&, DriftLook, const DriftBonusData*) = 0;
  virtual void ShowTyreFriction(CarController&) = 0;
  virtual void ShowBottomSpark(CarController&, int wheel, bool isLanding) = 0;
  virtual void ShakeOnFailedLanding(CarController&, float direction, float speedKmh) = 0;
  virtual void ShowNitroMinigame(CarController&) = 0;
  virtual void ShowWheels(CarController&, bool) = 0;
  virtual void ShowCountdown(CarController&, LaunchZone, bool isAccelerating) = 0;
  virtual void EndCountdown(CarController&) = 0;
};

class CarEffects::Absent : public CarEffects {
 public:
  void ShowDrift(CarController&, DriftLook, const DriftBonusData*) override {}
  void ShowTyreFriction(CarController&) override {}
  void ShowBottomSpark(CarController&, int, bool) override {}
  void ShakeOnFailedLanding(CarController&, float, float) override {}
  void ShowNitroMinigame(CarController&) override {}
  void ShowWheels(CarController&, bool) override {}
  void ShowCountdown(CarController&, LaunchZone, bool) override {}
  void EndCountdown(CarController&) override {}
};

inline CarEffects& Effects() { return Upward<CarEffects>::Get(); }

}  // namespace zr
