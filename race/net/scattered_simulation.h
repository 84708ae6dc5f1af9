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
// cars with the outcome. Tells the tick that runs by UNetwork::Ticks().simulationTick. Offline there is nothing to correct.
class ScatteredSimulation {
 public:
  class Absent;
  virtual ~ScatteredSimulation() = default;

  // --- a new run: from a tick, with these cars, up to the client's present ---
  virtual void Reset(int startTick) = 0;
  virtual void AddCar(CarSyncProtocolV2&) = 0;
  virtual void CleanUpAfterAllCarsAdded() = 0;
  virtual void Prepare(int clientTick) = 0;

  virtual bool IsIdle() const = 0;
  virtual void FixedUpdate() = 0;  // this step's share
  virtual void AddCarAndResimulateAtOnce(CarSyncProtocolV2&, int startTick, int endTick) = 0;
  virtual void RemoveCar(CarSyncProtocolV2&) = 0;
  virtual void AddColliders(SceneObject& root, bool onlyNetworkWalls) = 0;  // copies of them
};

class ScatteredSimulation::Absent : public ScatteredSimulation {
 public:
  void Reset(int) override {}
  void AddCar(CarSyncProtocolV2&) override {}
  void CleanUpAfterAllCarsAdded() override {}
  void Prepare(int) override {}
  bool IsIdle() const override { return true; }
  void FixedUpdate() override {}
  void AddCarAndResimulateAtOnce(CarSyncProtocolV2&, int, int) override {}
  void RemoveCar(CarSyncProtocolV2&) override {}
  void AddColliders(SceneObject&, bool) override {}
};

}  // namespace zr
