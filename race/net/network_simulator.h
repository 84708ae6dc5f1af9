#pragma once

#include <optional>

#include "foundation/startup/singletons.h"
#include "race/net/scattered_simulation.h"

namespace zr {

// On a client of a race server: takes the states of all cars as the server knows them, some ticks late, and has the
// cars simulated from there up to the present, one set after the other. In every other race it removes itself.
class NetworkSimulator : public SingletonDestructible<NetworkSimulator> {
 public:
  // All of these do nothing while there is no simulator.
  static void FixedTick();                                // once per physics step
  static void OnNewServerStates(StatesWithIds&& states);  // replaces a set that still waits
  static void RemoveCarFromSimulation(CarSyncProtocolV2& car);
  static void UpdateSimulationNow(CarSyncProtocolV2& car, int startTick);  // a new car catches up at once
  static void AddCollidersToSimulationSceneFromRoot(SceneObject& root, bool onlyNetworkWalls);

  void LateInit() override;
  static void Describe(FieldTable&) {}

 private:
  void StartIfNeeded();

  std::optional<StatesWithIds> _allStatesInQueue;
};

}  // namespace zr
