#include <benchmark/benchmark.h>

#include <cstdio>

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/net/server/race_server.h"
#include "race/net/u_network.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "testing/allocation_counter.h"
#include "testing/world_test.h"

namespace zr {
namespace {

enum class Place { RaceServer, PlayersMachine };

// A race of eight bots with gates, pick-ups, props and tasks, without a picture. The race server sets it up in either
// place, and nobody joins. On a player's machine it then goes on without the network.
class RaceOfBots : public WorldTest {
 public:
  explicit RaceOfBots(Place place) {
    const RaceEventPtr race =
        RaceListAsset::AllRaces().GetRaceByCodeName("NY_Bridge_multi_end_to_City_start_race_cup_MP");
    race->goal.type = schema::TRaceGoalType::ScoreCup_MP;
    race->stuffing = {"pickups", "props", "gates", "tasks"};
    race->withoutStatists = true;
    const RaceServer& server =
        RaceServer::Start({.assignment = {.raceCodeName = race->codeName}, .waitForPlayers = 1e6f});
    while (!server.IsReady()) Step();
    if (place == Place::PlayersMachine) UNetwork::Shutdown();
    RaceEndController::Instance()->SkipStartTimer();
    constexpr float untilDriversSettled = 1.1f;  // seconds after the green light
    while (RaceEndController::RaceTime() < untilDriversSettled) Step();
  }
  [[gnu::noinline]] void Step() { world.Frame(Time::Step()); }  // a function of its own, for profilers

 private:
  void TestBody() override {}
};

// Most of a lap with collisions, statistics and scores. EightBareCars is the same without a race around the cars. Steps in
// which something is collected, destroyed or spawned allocate; steady ones must not. The final positions tell whether a
// change has touched the results.
void Measure(benchmark::State& state, Place place) {
  RaceOfBots race(place);
  int allocatingSteps = 0;
  for (auto _ : state) {
    const size_t before = allocations;
    race.Step();
    allocatingSteps += allocations != before;
  }
  for (const CarController* car : CarController::Instances()) {
    const Vec3 position = car->Object().Position();
    std::printf("%a %a %a\n", position.x, position.y, position.z);
  }
  const auto cars = static_cast<double>(CarController::Instances().size());
  state.counters["s/car step"] =
      benchmark::Counter(static_cast<double>(state.iterations()) * cars,
                         benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
  state.counters["allocating steps"] = allocatingSteps;
}

void EightBotsRace(benchmark::State& state) { Measure(state, Place::PlayersMachine); }
BENCHMARK(EightBotsRace)->Iterations(50 * 25)->Unit(benchmark::kMicrosecond);

// With the prediction of crashes, which looks 15 steps ahead in each.
void EightBotsOnTheServer(benchmark::State& state) { Measure(state, Place::RaceServer); }
BENCHMARK(EightBotsOnTheServer)->Iterations(50 * 25)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zr
