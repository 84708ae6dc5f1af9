/*
 * Collects the server's newest state of each car and turns them into re-simulation runs on a
 * client. OnNewServerStates stores a set and marks it as new; the first FixedTick that finds the
 * simulation idle plans a run from it and simulates the first share in the same step. A set that
 * arrives during a run waits, and a later one overwrites it car by car. Calls that need the
 * machinery reach it through Running(), which is null until LateInit has made it and again after
 * OnBeforeDestroy.
 */
#include "race/net/resim/network_simulator.h"

#include <algorithm>
#include <functional>
#include <map>
#include <ranges>

#include "race/car/controller/car_controller.h"
#include "race/net/blocks/states_with_ids.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/resim/scattered_simulation.h"
#include "race/net/resim/simulation_scene.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"

namespace zr {

struct NetworkSimulator::Machinery {
  SimulationScene scene;
  SimulationSampleStorage samples;
  // Keeps references to the two members above, so it must stay below them: members are destroyed
  // in reverse order.
  ScatteredSimulation simulation{scene, samples};
  // By server id, in the order of the grid. A block may lack cars, whose last states then still count.
  std::map<int, CarState, std::greater<>> newestStates;
  bool areStatesNew = false;

  void StartIfNeeded();
};

// Both are defined here because the unique_ptr needs the complete Machinery to delete it.
NetworkSimulator::NetworkSimulator() = default;
NetworkSimulator::~NetworkSimulator() = default;

void NetworkSimulator::LateInit() {
  if (UNetwork::IsServer() || !UNetwork::IsConnected()) return Destroy(Ref<Component>(*this));
  _machinery = std::make_unique<Machinery>();
  _machinery->scene.Init();
  _machinery->samples.Init(_machinery->scene.GetScene());
}

// The track builds its walls after the singletons are set up.
void NetworkSimulator::OnStarted() {
  const Ref<Race> race = Race::Instance();
  if (!race) return;
  for (const Ref<SceneObject>& root : race->rootColliders)
    if (root) AddCollidersToSimulationSceneFromRoot(*root, false);
}

void NetworkSimulator::OnBeforeDestroy() {
  if (_machinery) _machinery->simulation.Destroy();
  _machinery = nullptr;
}

void NetworkSimulator::FixedTick() {
  if (!Running() || !UNetwork::IsClient() || PlayerContext::Player().isRaceEnded) return;
  Running()->StartIfNeeded();
  Running()->simulation.FixedUpdate();
}

void NetworkSimulator::Machinery::StartIfNeeded() {
  if (!areStatesNew || !simulation.IsIdle()) return;
  // Cleared before the old states are filtered out, so a set that is entirely too old isn't tried
  // again.
  areStatesNew = false;
  // Nobody keeps the inputs of older ticks, and catching up would stall the game.
  const int oldestTick = UNetwork::ClientTick() - CarSyncProtocolV2::CLIENT_QUEUE_SIZE;
  std::erase_if(newestStates, [&](const auto& entry) { return entry.second.tick < oldestTick; });
  if (newestStates.empty()) return;
  // The run starts at the oldest state, and cars with newer ones wait for their tick. With states
  // of ticks 100 and 103 it starts at 100, and the second car joins at 103.
  simulation.Reset(std::ranges::min(newestStates | std::views::values, {}, &CarState::tick).tick);
  for (const auto& [id, state] : newestStates)
    if (const Ref<CarSyncProtocolV2> car = UNetworkCars::GetCarProtocolByServerId(id))
      simulation.AddCar(*car);
  simulation.CleanUpAfterAllCarsAdded();
  simulation.Prepare(UNetwork::ClientTick());
}

void NetworkSimulator::OnNewServerStates(const StatesWithIds& states) {
  if (!Running()) return;
  for (int i = 0; i < states.Count(); ++i) {
    const int id = states.GetId(i);
    if (const Ref<CarSyncProtocolV2> car = UNetworkCars::GetCarProtocolByServerId(id))
      car->SetServerState(states.GetTick(), states.GetState(i));
    // Stored even if the car isn't known here yet, so that NewestState can place it once it
    // appears.
    Running()->newestStates[id] = states.GetState(i);
  }
  Running()->areStatesNew = true;
}

void NetworkSimulator::RemoveCarFromSimulation(const CarSyncProtocolV2& car) {
  if (Running()) Running()->simulation.RemoveCar(car);
}

// States overtake an announcement that was lost on its way. They know where the car has got to since.
CarState NetworkSimulator::NewestState(int serverId, const CarState& announced) {
  if (!Running()) return announced;
  const auto newest = Running()->newestStates.find(serverId);
  // On equal ticks the stored state wins. Against an announcement of tick 118, a stored 120 is
  // used and a stored 110 is not.
  return newest != Running()->newestStates.end() && newest->second.tick >= announced.tick ? newest->second
                                                                                          : announced;
}

void NetworkSimulator::UpdateSimulationNow(CarSyncProtocolV2& car, int startTick) {
  if (!Running() || !UNetwork::IsClient()) return;
  // The end tick itself is not simulated, hence the + 1: at client tick 500 the last tick to run
  // is 500, and the car ends in the state of 501.
  Running()->simulation.AddCarAndResimulateAtOnce(car, startTick, UNetwork::ClientTick() + 1);
}

void NetworkSimulator::AddCollidersToSimulationSceneFromRoot(SceneObject& root, bool onlyNetworkWalls) {
  if (Running()) Running()->scene.AddCollidersFromSource(root, onlyNetworkWalls);
}

void NetworkSimulator::FixedUpdateSimulation() {
  if (Running()) Running()->simulation.ApplyIfNeeded();
}

template struct Registered<NetworkSimulator>;

}  // namespace zr
