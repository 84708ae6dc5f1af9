#include <benchmark/benchmark.h>

#include <ctime>
#include <fstream>

#include "race/net/u_network.h"
#include "race/tests/online_race.h"

namespace zr {
namespace {

double ProcessorSeconds() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

double Megabytes(std::string_view label) {
  std::ifstream status("/proc/self/status");
  double kilobytes = 0;
  for (std::string word; status >> word;)
    if (word == label) status >> kilobytes;
  return kilobytes / 1024;
}

// The race server with eight clients that are 50 ms away, from the green light on. Its times are those of the processor,
// so the machine's load hardly counts. The bytes are UDP payload.
void RaceServerWithEightClients(benchmark::State& state) {
  constexpr int clients = 8;
  constexpr double seconds = 20;
  const auto afterFrame = [atGo = 0.0, before = UdpHost::Traffic()](int peer, Json& notes) mutable {
    if (peer != OnlineRace::server) return;
    if (!notes.Has("s to ready")) notes.Set("s to ready", ProcessorSeconds());
    const UdpHost::Traffic traffic = UNetwork::Instance().Traffic();
    const double time = RaceEndController::RaceTime();
    if (time <= 0) atGo = OnlineRace::SecondsInFrames(), before = traffic;
    if (time < seconds) return;
    notes.Set("% of a core", (OnlineRace::SecondsInFrames() - atGo) / time * 100);
    notes.Set("MB resident", Megabytes("VmHWM:"));
    notes.Set("MB of its own", Megabytes("RssAnon:"));  // without the code, which all race servers share
    notes.Set("B/s to a client", static_cast<double>(traffic.sent - before.sent) / time / clients);
    notes.Set("B/s from a client", static_cast<double>(traffic.received - before.received) / time / clients);
  };
  for (auto _ : state) {
    OnlineRace race({.link = {.delay = 0.05}, .clients = clients, .afterFrame = afterFrame});
    if (!race.RunTo(seconds)) return state.SkipWithError("The race did not run");
    const Json report = race.Report(OnlineRace::server);
    for (const auto& [name, figure] : report["notes"].Members()) state.counters[name] = figure.AsNumber();
  }
}
BENCHMARK(RaceServerWithEightClients)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace zr
