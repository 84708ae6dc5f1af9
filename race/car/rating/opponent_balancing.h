#pragma once

#include "foundation/upward.h"
#include "race/car/state/car_state.h"

namespace zr {

class CarController;

// Makes opponents faster or slower to keep a race close. Without it every car drives as it is.
class OpponentBalancing {
 public:
  virtual ~OpponentBalancing() = default;

  virtual bool IsPresent() const { return false; }
  virtual void UpdateTick() {}                                              // once per physics step
  virtual void GetBonuses(CarController&, CarState::ParametersMutator&) {}  // sets tickDelay and desiredValue
};

inline OpponentBalancing& Balancing() { return Upward<OpponentBalancing>::Get(); }

}  // namespace zr
