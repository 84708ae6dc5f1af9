/*
 * Checks how NetworkSimulator replays the race from server states, with one fake object that
 * stands for both the simulation and the link to the cars. The fake notes the tick of each
 * restart, counts the cars added and checks that its steps run as a simulation, while its car
 * notes the server ticks it is given. States go in through OnNewServerStates and FixedTick moves a
 * run on. The second test makes no such client and expects no simulator to remain.
 */
#include "race/net/network_simulator.h"

#include <gtest/gtest.h>

#include "platform/scene/world.h"
#include "race/net/car_network_link.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"

namespace zr {
namespace {

struct KnownCar : CarSyncProtocolV2 {
  std::vector<int> serverTicks;
  void SetServerState(int tick, const CarState&) override { serverTicks.push_back(tick); }
};

// Takes two steps for each run, and knows car 1 alone.
class Client : public Living, public ScatteredSimulation::Absent, public CarNetworkLink::Absent {
 public:
  Client() {
    Upward<ScatteredSimulation>::Offer(this);
    Upward<CarNetworkLink>::Offer(this);
    RaceRole::Current().isClient = RaceRole::Current().isConnected = true;
  }
  ~Client() override { RaceRole::Current().isClient = RaceRole::Current().isConnected = false; }
  void Reset(int tick) override { starts.push_back(tick); }
  // Adds one only for the client's own car; another object would leave the count as it is.
  void AddCar(CarSyncProtocolV2& added) override { cars += &added == &car; }
  void Prepare(int) override { stepsLeft = 2; }
  bool IsIdle() const override { return stepsLeft == 0; }
  // Sets the simulated tick and then asks IsSimulation, which the test expects to be false again
  // once FixedTick has returned.
  void FixedUpdate() override {
    UNetwork::Ticks().simulationTick = 5;
    wasSimulation &= UNetwork::IsSimulation();
    stepsLeft -= stepsLeft > 0;
  }
  CarSyncProtocolV2* ProtocolOf(int id) const override { return id == 1 ? &car : nullptr; }

  mutable KnownCar car;
  Participant& player = PlayerContext::Player();
  std::vector<int> starts;
  int cars = 0, stepsLeft = 0;
  bool wasSimulation = true;
};

StatesWithIds StatesOf(int tick) {
  StatesWithIds states{tick, {{1, {}}, {2, {}}}};
  states.entries.front().state.tick = tick;
  return states;
}

TEST(NetworkSimulator, SimulatesTheNewestServerStatesAgain) {
  World world;
  Client client;
  NetworkSimulator& simulator = SceneObject::Create("simulator").Add<NetworkSimulator>();
  simulator.Init();
  simulator.LateInit();
  NetworkSimulator::OnNewServerStates(StatesOf(10));
  NetworkSimulator::FixedTick();
  EXPECT_FALSE(UNetwork::IsSimulation());
  // Both sets reach the car, but 12 is overtaken by 14 before the run from 10 is over, so only 14
  // starts a second run.
  for (int tick : {12, 14}) NetworkSimulator::OnNewServerStates(StatesOf(tick));  // while one runs
  for (int i = 0; i < 5; ++i) NetworkSimulator::FixedTick();
  EXPECT_EQ(client.starts, (std::vector{10, 14}));
  EXPECT_EQ(client.car.serverTicks, (std::vector{10, 12, 14}));
  EXPECT_EQ(client.cars, 2);  // nobody knows the other one
  EXPECT_TRUE(client.wasSimulation);

  client.player.isRaceEnded = true;
  NetworkSimulator::OnNewServerStates(StatesOf(16));
  NetworkSimulator::FixedTick();
  EXPECT_EQ(client.starts.size(), 2u);
}

TEST(NetworkSimulator, IsNotThereOffline) {
  World world;
  NetworkSimulator& simulator = SceneObject::Create("simulator").Add<NetworkSimulator>();
  simulator.Init();
  simulator.LateInit();
  // With no Client to set the role flags, one frame is enough for the instance to be gone.
  world.Frame(0.02);
  EXPECT_FALSE(NetworkSimulator::Instance());
}

}  // namespace
}  // namespace zr
