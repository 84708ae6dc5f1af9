#pragma once

#include "foundation/upward.h"

namespace zr {

class CarController;

// The beginning and the end of a car's effects, answered by their registry.
class CarVfxLifetime {
 public:
  class Absent;
  virtual ~CarVfxLifetime() = default;

  virtual void CreateVfxData(CarController& car) = 0;  // once, when the car is created
  virtual void StopBoostEffect(CarController& car) = 0;
  virtual void PlayFadeOutFor(CarController& car) = 0;
  virtual void ReleaseParticles(
      CarController& car) = 0;  // moves running effects out of a car that is removed
};

class CarVfxLifetime::Absent : public CarVfxLifetime {
  void CreateVfxData(CarController&) override {}
  void StopBoostEffect(CarController&) override {}
  void PlayFadeOutFor(CarController&) override {}
  void ReleaseParticles(CarController&) override {}
};

}  // namespace zr
