#include <benchmark/benchmark.h>

#include "race/tests/race_rules_fixture.h"
#include "race/tests/show_nothing.h"
#include "testing/allocation_counter.h"

namespace zr {
namespace {

class ScoreCup : public RaceRulesTest {
 public:
  ScoreCup() {
    StandOnGrid(Goal::ScoreCup_MP, [](RaceEvent& race) {
      race.stuffing = {"pickups", "props", "gates", "tasks"};
    });
    Pass(1.1);  // the bots' drivers take over
    Drive();
    Frames(2);
    ShowNothing();
  }
  [[gnu::noinline]] void Step() { world.Frame(frameSeconds); }  // a function of its own, for profilers

 private:
  void TestBody() override {}
};

// What a race server lives by: most of a lap in the real race scene, with eight cars that the AI drives, collisions,
// pick-ups, gates, statistics and scores. EightBareCars is the same without a race around the cars. Steps in which
// something is collected, destroyed or spawned allocate; steady ones must not.
void EightBotsRace(benchmark::State& state) {
  constexpr int cars = 8;
  ScoreCup race;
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
