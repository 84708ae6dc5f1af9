#include <benchmark/benchmark.h>

#include "platform/maths/random.h"
#include "race/tests/bot_race.h"

namespace zr {
namespace {

// Eight cars with AI and physics on the track, without a race around them, as fast as it goes. Always the same race: a
// change that must not touch the results has to print the same lines, down to the last bit of the final positions.
void EightBareCars(benchmark::State& state) {
  Random::Shared() = Random(1);
  BotRace race(8);
  for (auto _ : state) race.Step();
  race.Print();
  for (const auto& bot : race.bots) {
    const Vec3& position = bot->car->Object().Position();
    std::printf("%a %a %a\n", position.x, position.y, position.z);
  }
  const double steps = static_cast<double>(state.iterations() * race.bots.size());
  state.counters["car seconds/s"] = benchmark::Counter(steps * Time::Step(), benchmark::Counter::kIsRate);
  state.counters["s/car step"] =
      benchmark::Counter(steps, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(EightBareCars)->Iterations(50 * 100)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zr
