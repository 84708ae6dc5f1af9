#pragma once

#include <vector>

#include "foundation/upward.h"
#include "race/car/state/car_state.h"

namespace zr {

class SceneObject;

// A client's side of a car that the race server simulates too.
class CarSyncProtocolV2 {
 public:
  virtual ~CarSyncProtocolV2() = default;
  virtual void SetServerState(int tick, const CarState& state) = 0;
};

// What the race server says about all cars in one tick.
struct StatesWithIds {
  struct Entry {
    int serverId;
    CarState state;
  };
  int tick = -1;
  std::vector<Entry> entries;
};

// Runs past ticks of cars once more, in a physics world of their own and a share of them in each step, and corrects the
// cars with the outcome. Tells the tick that runs by UNetwork::simulationTick. Offline there is nothing to correct.
class ScatteredSimulation {
 public:
  virtual ~ScatteredSimulation() = default;

  // --- a new run: from a tick, with these cars, up to the client's present ---
  virtual void Reset(int /*startTick*/) {}
  virtual void AddCar(CarSyncProtocolV2&) {}
  virtual void CleanUpAfterAllCarsAdded() {}
  virtual void Prepare(int /*clientTick*/) {}

  virtual bool IsIdle() const { return true; }
  virtual void FixedUpdate() {}  // this step's share
  virtual void AddCarAndResimulateAtOnce(CarSyncProtocolV2&, int /*startTick*/, int /*endTick*/) {}
  virtual void RemoveCar(CarSyncProtocolV2&) {}
  virtual void AddColliders(SceneObject& /*root*/, bool /*onlyNetworkWalls*/) {}  // copies of them
};

}  // namespace zr
