#pragma once

#include <span>

#include "platform/core/life.h"
#include "race/car/state/car_inputs.h"
#include "race/net/cars/ring_buffer.h"

namespace zr {

class CarController;

// The inputs of one networked car by tick. A client records those of its own car and sends them again and again until the
// race server confirms them, so that a lost packet costs nothing. The server takes one for each of its ticks, makes one up
// where none has come, and relays every change to all clients, which drive the other cars with them.
class NetworkInputStorage {
 public:
  static constexpr int queueSize = 40;  // ticks

  void Init(CarController& car);
  void Clear();

  // --- a client ---
  void Client_UpdateClientInput(int tick);  // records the own car's input; another car takes its stored one
  void SendPlayerInputToServer();
  std::vector<CarClientInput> UnconfirmedInputs() const;
  CarClientInput GetClientInput(int tick) const;  // in force in that tick

  // --- the race server ---
  void ApplyClientInputOnServer(int tick);  // becomes the car's input
  CarClientInput GetInputForServer(int tick);
  void ApplyInputPull(std::span<const CarClientInput> inputs);

  void ApplyInput(int tick, uint32_t inputFlags);  // a single one, from either end
  bool ClientHasDiffInInput() const;  // the newest input is the only one, or differs from the one before

 private:
  int FindInput(int tick) const;  // the last one that isn't later; -1 without one
  bool IsAfterNewest(int tick) const {
    return _clientInputQueue.Length() == 0 || tick > _clientInputQueue.Newest().tick;
  }
  bool IsExpectedOnServer(int tick) const;
  void AddInputToQueue(const CarClientInput& input);
  void Client_ApplyServerInputOnClient(const CarClientInput& input);

  Ref<CarController> _car;
  int _missingInputs = 0;          // in a row, on the race server
  bool _hasMissedRelease = false;  // another driver let go in a tick that had passed when the news came
  // By rising tick: those of the ticks that a re-simulation runs again, and of the present one.
  NetPhysics::RingBuffer<CarClientInput> _clientInputQueue{queueSize + 1};
  NetPhysics::RingBuffer<CarClientInput> _clientInputQueueForSending{queueSize};  // not confirmed yet
};

}  // namespace zr
