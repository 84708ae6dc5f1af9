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

  virtual ~CarEffects() = default;

  virtual void ShowDrift(CarController&, DriftLook, const DriftBonusData*) {}
  virtual void ShowTyreFriction(CarController&) {}
  virtual void ShowBottomSpark(CarController&, int /*wheel*/, bool /*isLanding*/) {}
  virtual void ShakeOnFailedLanding(CarController&, float /*direction*/, float /*speedKmh*/) {}
  virtual void ShowNitroMinigame(CarController&) {}
  virtual void ShowWheels(CarController&, bool) {}
  virtual void ShowCountdown(CarController&, LaunchZone, bool /*isAccelerating*/) {}
  virtual void EndCountdown(CarController&) {}
  virtual void PlaySound(CarController&, const std::string& /*event*/) {}
  virtual void StopSound(CarController&, const std::string& /*event*/) {}
};

inline CarEffects& Effects() { return Upward<CarEffects>::Get(); }

}  // namespace zr
