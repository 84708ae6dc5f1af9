#pragma once

namespace zr {

class CarController;
struct CarClientInput;

// Takes the inputs that a race server has planned for its bots to every client.
class BotInputs {
 public:
  virtual ~BotInputs() = default;
  virtual void Send(CarController&, const CarClientInput&) {}
};

}  // namespace zr
