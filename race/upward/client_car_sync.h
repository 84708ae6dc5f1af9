#pragma once

#include <memory>
#include <string_view>

#include "foundation/upward.h"

namespace zr {

class CarController;
class OwnedCar;
class Participant;
struct CarState;

// What keeps a client's cars in step with the race server.
class ClientCarSync {
 public:
  class Absent;
  virtual ~ClientCarSync() = default;

  virtual void SetCar(
      CarController& car, int netId, int channel,
      int respawnTick) = 0;  // the networked object takes the car and becomes its driver's sync
  // To its reconciliation.
  virtual void ApplyFullState(CarController& car, const CarState& state, int tick) = 0;
  virtual void OnSpawn(CarController& car, const CarState& state, int tick) = 0;  // tells its sync protocol
  // Of a remote player.
  virtual std::shared_ptr<OwnedCar> GetCar(const Participant& player, std::string_view carId) const = 0;
};

class ClientCarSync::Absent : public ClientCarSync {
  void SetCar(CarController&, int, int, int) override {}
  void ApplyFullState(CarController&, const CarState&, int) override {}
  void OnSpawn(CarController&, const CarState&, int) override {}
  std::shared_ptr<OwnedCar> GetCar(const Participant&, std::string_view) const override { return {}; }
};

}  // namespace zr
