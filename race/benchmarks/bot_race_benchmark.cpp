#include <benchmark/benchmark.h>

#include "race/tests/bot_race.h"

namespace zr {
namespace {

// What a race server lives by: eight cars with AI and physics on the track, as fast as it goes.
void EightBotsRace(benchmark::State& state) {
  BotRace race(8);
  for (auto _ : state) race.Step();
  race.Print();
  const double steps = static_cast<double>(state.iterations() * race.bots.size());
  state.counters["car seconds/s"] = benchmark::Counter(steps * Time::Step(), benchmark::Counter::kIsRate);
  state.counters["s/car step"] =
      benchmark::Counter(steps, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(EightBotsRace)->Iterations(50 * 100)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zr
