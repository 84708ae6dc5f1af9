#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "platform/maths/random.h"
#include "race/tests/race_rules_fixture.h"
#include "race/tests/show_nothing.h"
#include "race/traffic/ambient/statist_car_spawner.h"

namespace zr {
namespace {

// Eight racers on a whole route, with so many cars of ambient traffic.
class RaceInTraffic : public RaceRulesTest {
 public:
  struct Cost {
    double secondsPerStep = 0;  // of the processor
    double cars = 0;            // of the traffic, on average
  };

  Cost Measure(int countDesired) {
    constexpr float firstSecond = 12;  // the traffic has built up by then
    constexpr int steps = 50 * 50;
    Random::Shared() = Random(1);
    const RaceEventPtr race = RaceListAsset::AllRaces().GetRaceByCodeName("NY_Park_race_cup");
    Tune(*race).statistSpawnSettings = {.carId = schema::CarBaseId::Statist,
                                        .countDesired = countDesired,
                                        .spawnOffsetOverPositionNormalized = Curve::Linear(0, 400, 1, 100)};
    Start(race);
    ShowNothing();
    // The traffic appears far ahead and never leaves, so that it is full nearly all the time.
    StatistCarSpawner::Instance()->despawnDistance = 1e6f;
    RunUntil(firstSecond);
    int cars = 0;
    const std::clock_t start = std::clock();
    for (int step = 0; step < steps; ++step) {
      world.Frame(frameSeconds);
      cars += StatistCarSpawner::GetActiveCarsCount();
    }
    return {static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / steps,
            static_cast<double>(cars) / steps};
  }

 private:
  void TestBody() override {}
};

// What a step costs with traffic, as a multiple of one without. With the five cars that the cities keep on the road it should
// stay below 1.5; twelve is the default of a race definition's own settings. The cheapest of several runs counts.
void StepWithTraffic(benchmark::State& state) {
  double without = 1, with = 1;  // seconds
  for (auto _ : state) {
    without = std::min(without, RaceInTraffic().Measure(0).secondsPerStep);
    const RaceInTraffic::Cost cost = RaceInTraffic().Measure(static_cast<int>(state.range(0)));
    with = std::min(with, cost.secondsPerStep);
    state.counters["traffic cars"] = cost.cars;
  }
  state.counters["ratio"] = with / without;
  state.counters["s/step without"] = without;
}
BENCHMARK(StepWithTraffic)->Arg(5)->Arg(12)->Iterations(6)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zr
