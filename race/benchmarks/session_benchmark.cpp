#include <benchmark/benchmark.h>

#include "platform/core/time.h"
#include "race/net/server/race_server.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "testing/allocation_counter.h"
#include "testing/world_test.h"

namespace zr {
namespace {

// A race server that nobody joins, with a race of eight bots, gates, pick-ups, props and tasks.
class BotsOnTheServer : public WorldTest {
 public:
  BotsOnTheServer() {
    const RaceEventPtr race =
        RaceListAsset::AllRaces().GetRaceByCodeName("NY_Bridge_multi_end_to_City_start_race_cup_MP");
    race->goal.type = schema::TRaceGoalType::ScoreCup_MP;
    race->stuffing = {"pickups", "props", "gates", "tasks"};
    race->withoutStatists = true;
    const RaceServer& server =
        RaceServer::Start({.assignment = {.raceCodeName = race->codeName}, .waitForPlayers = 1e6f});
    constexpr float untilDriversSettled = 1.1f;  // seconds after the green light
    while (!server.IsReady() || RaceEndController::RaceTime() < untilDriversSettled)
      world.Frame(Time::Step());
  }
  [[gnu::noinline]] void Step() { world.Frame(Time::Step()); }  // a function of its own, for profilers

 private:
  void TestBody() override {}
};

// What a race server lives by: most of a lap with collisions, statistics and scores. EightBareCars is the same without a
// race around the cars. Steps in which something is collected, destroyed or spawned allocate; steady ones must not.
void EightBotsRace(benchmark::State& state) {
  constexpr int cars = 8;
  BotsOnTheServer race;
  int allocatingSteps = 0;
  for (auto _ : state) {
    const size_t before = allocations;
    race.Step();
    allocatingSteps += allocations != before;
  }
  state.counters["s/car step"] =
      benchmark::Counter(static_cast<double>(state.iterations() * cars),
                         benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
  state.counters["allocating steps"] = allocatingSteps;
}
BENCHMARK(EightBotsRace)->Iterations(50 * 25)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zr
