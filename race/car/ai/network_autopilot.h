#pragma once

#include "platform/scene/object.h"

namespace zr {

class CarController;

// Drives the player's car in an online race, to try one without a player. The race server hears only what a human could
// do, so unlike a bot it does nothing but steer, drift and ask for nitro.
class NetworkAutopilot : public Component {
 public:
  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  static void Steer(CarController& car);
  void Drift(CarController& car);

  bool _isHoldingDrift = false;
};

}  // namespace zr
