#pragma once

#include "foundation/upward.h"

namespace zr {

class CarController;
struct DriftBonusData;

// What a sliding car shows, answered by the car effects. Never called during a re-simulation.
class CarDriftEffects {
 public:
  enum class DriftLook { Hidden, Accumulation, Boost, Fail };

  class Absent;
  virtual ~CarDriftEffects() = default;

  virtual void ShowDrift(CarController& car, DriftLook look, const DriftBonusData* bonus) = 0;
  virtual void ShowTyreFriction(CarController& car) = 0;
};

class CarDriftEffects::Absent : public CarDriftEffects {
  void ShowDrift(CarController&, DriftLook, const DriftBonusData*) override {}
  void ShowTyreFriction(CarController&) override {}
};

}  // namespace zr
