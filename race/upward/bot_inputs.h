#pragma once

#include "foundation/upward.h"

namespace zr {

class CarController;
struct CarClientInput;

// Takes the inputs that a race server has planned for its bots to every client.
class BotInputs {
 public:
  class Absent;
  virtual ~BotInputs() = default;

  virtual void Send(CarController& bot, const CarClientInput& input) = 0;
};

class BotInputs::Absent : public BotInputs {
  void Send(CarController&, const CarClientInput&) override {}
};

}  // namespace zr
