#pragma once

#include "foundation/upward.h"
#include "race/car/input/car_input.h"

namespace zr {

enum class DriveButton { TurnLeft, TurnRight, Brake, Accelerate, Nitro, Ability };

// What driving asks of the race screen's buttons. Without a screen nothing blocks their keys.
class RaceScreenButtons {
 public:
  class Absent;
  virtual ~RaceScreenButtons() = default;
  virtual bool CanPress(DriveButton button) const = 0;  // it is shown, and not blocked
  virtual void Setup(InputType type) = 0;               // shows the buttons of a control scheme
};

class RaceScreenButtons::Absent : public RaceScreenButtons {
  bool CanPress(DriveButton) const override { return true; }
  void Setup(InputType) override {}
};

}  // namespace zr
