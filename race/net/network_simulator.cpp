/*
 * Feeds server states into the shared ScatteredSimulation and drives it from the physics step.
 * Arriving states go to their cars at once, and the set also waits in a queue of one. A later
 * FixedTick takes it when the simulation is idle, sets up a run from it, and advances that run.
 * UpdateSimulationNow goes past the queue for a single car.
 */
#include "race/net/network_simulator.h"

#include "race/net/car_network_link.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"

namespace zr {
namespace {

ScatteredSimulation& Simulation() { return Upward<ScatteredSimulation>::Get(); }

// Whatever happens in a past tick, the present goes on.
struct BackToPresent {
  // As a destructor this also runs on an early return or an exception; otherwise later code would
  // still read a past tick as the current one.
  ~BackToPresent() { UNetwork::Ticks().simulationTick = -1; }
};

}  // namespace

void NetworkSimulator::LateInit() {
  if (UNetwork::IsServer() || !UNetwork::IsConnected()) Destroy(Ref<Component>(*this));
}

void NetworkSimulator::FixedTick() {
  if (!_instance || !UNetwork::IsClient()) return;
  if (PlayerContext::Player().isRaceEnded) return;
  _instance->StartIfNeeded();
  BackToPresent guard;
  Simulation().FixedUpdate();
}

void NetworkSimulator::StartIfNeeded() {
  // A run under way is left to finish, and the set stays queued meanwhile.
  if (!_allStatesInQueue || !Simulation().IsIdle()) return;
  // The exchange empties the queue, so one set starts one run at most, even when it has no
  // entries.
  const StatesWithIds states = *std::exchange(_allStatesInQueue, std::nullopt);
  if (states.entries.empty()) return;
  // The first entry's tick is the start for the whole set. Cars are added after the reset, and
  // Prepare comes once they are all in.
  Simulation().Reset(states.entries.front().state.tick);
  for (const StatesWithIds::Entry& entry : states.entries)
    if (CarSyncProtocolV2* car = NetworkLink().ProtocolOf(entry.serverId)) Simulation().AddCar(*car);
  Simulation().CleanUpAfterAllCarsAdded();
  Simulation().Prepare(UNetwork::ClientTick());
}

void NetworkSimulator::OnNewServerStates(StatesWithIds&& states) {
  if (!_instance) return;
  for (const StatesWithIds::Entry& entry : states.entries)
    if (CarSyncProtocolV2* car = NetworkLink().ProtocolOf(entry.serverId))
      car->SetServerState(states.tick, entry.state);
  // Moved only after the loop, which still reads the entries.
  _instance->_allStatesInQueue = std::move(states);
}

void NetworkSimulator::RemoveCarFromSimulation(CarSyncProtocolV2& car) {
  if (_instance) Simulation().RemoveCar(car);
}

void NetworkSimulator::UpdateSimulationNow(CarSyncProtocolV2& car, int startTick) {
  if (!_instance || !UNetwork::IsClient()) return;
  BackToPresent guard;
  Simulation().AddCarAndResimulateAtOnce(car, startTick, UNetwork::ClientTick() + 1);
}

void NetworkSimulator::AddCollidersToSimulationSceneFromRoot(SceneObject& root, bool onlyNetworkWalls) {
  if (_instance) Simulation().AddColliders(root, onlyNetworkWalls);
}

template struct Registered<NetworkSimulator>;

}  // namespace zr
