#pragma once

#include <memory>
#include <optional>
#include <span>

#include "foundation/startup/singletons.h"
#include "race/car/state/car_state.h"

namespace zr {

class CarSyncProtocolV2;
struct CarClientInput;
class StatesWithIds;

// On a client of a race server: takes the states of all cars as the server knows them, some ticks late, and has the
// cars simulated from there up to the present, one set after the other. In every other race it removes itself.
class NetworkSimulator : public SingletonDestructible<NetworkSimulator> {
 public:
  // All of these do nothing while there is no simulator.
  static void FixedTick();                                     // once per physics step
  static void OnNewServerStates(const StatesWithIds& states);  // replaces a set that still waits
  static void RemoveCarFromSimulation(const CarSyncProtocolV2& car);
  static CarState NewestState(int serverId, const CarState& announced);    // where a new car has got to
  static void UpdateSimulationNow(CarSyncProtocolV2& car, int startTick);  // a new car catches up at once
  static void AddCollidersToSimulationSceneFromRoot(SceneObject& root, bool onlyNetworkWalls);
  static void FixedUpdateSimulation();  // corrects the cars, if a run is complete; FixedTick does it as well
  // None: offline no state comes late, so there is nothing to run again.
  static std::optional<CarState> UpdateTickSinglePlayer(const CarState& /*start*/,
                                                        std::span<const CarClientInput> /*inputs*/,
                                                        int /*frameCount*/) {
    return {};
  }

  NetworkSimulator();
  ~NetworkSimulator() override;
  void LateInit() override;
  void OnStarted() override;
  void OnBeforeDestroy() override;
  static void Describe(FieldTable&) {}

 private:
  struct Machinery;
  static Machinery* Running() { return _instance ? _instance->_machinery.get() : nullptr; }

  std::unique_ptr<Machinery> _machinery;  // only on a client
};

}  // namespace zr
