#include <benchmark/benchmark.h>

#include "race/tests/race_fixture.h"

namespace zr {
namespace {

// What race servers spend their time on: eight cars with physics on the track, without a screen.
void EightCars(benchmark::State& state) {
  TrackRace race;
  for (int i = 0; i < 8; ++i) race.AddCar(true);
  double steps = 0;
  for (auto _ : state) {
    steps += static_cast<double>(CarController::instances.size());
    race.world.Frame(Time::Step());
  }
  state.counters["microseconds per car step"] =
      benchmark::Counter(steps * 1e-6, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
  state.counters["car-seconds per second"] =
      benchmark::Counter(steps * Time::defaultStep, benchmark::Counter::kIsRate);
}
BENCHMARK(EightCars)->Unit(benchmark::kMicrosecond)->MinTime(3);

}  // namespace
}  // namespace zr
