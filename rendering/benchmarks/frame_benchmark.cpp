#include <benchmark/benchmark.h>
#include <malloc.h>

#include <ctime>

#include "platform/core/time.h"
#include "platform/drawing/device.h"
#include "platform/drawing/shader.h"
#include "platform/scene/world.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race_starter.h"
#include "race/session/scene/race_trial.h"
#include "rendering/post/post_processor.h"
#include "rendering/quality/quality_profile.h"

namespace zr {
namespace {

// Processor time of all threads, which a busy machine changes far less than the time on the clock.
double MillisecondsPerFrame(World& world) {
  constexpr int warmUp = 2, frames = 5;
  const auto run = [&](int count) {
    const std::clock_t start = std::clock();
    for (int frame = 0; frame < count; ++frame) world.Frame();
    Device::ReadScreen();  // waits for the renderer
    return static_cast<double>(std::clock() - start) * 1000 / CLOCKS_PER_SEC / count;
  };
  run(warmUp);
  return run(frames);
}

// One moment of a race at full speed blur: drawn straight to the screen, and through the post-processor with the
// device's default profile and with the lowest one.
void RaceFrame(benchmark::State& state) {
  using ZRQualitySettings::Profile;
  mallopt(M_TRIM_THRESHOLD, 256 << 20);  // as the game does
  mallopt(M_MMAP_THRESHOLD, 64 << 20);
  World world({.drawing = true});
  RaceStarter::SetAutopilot(true);
  RaceTrial::Request("NY_Bridge_multi_end_to_City_start_race_cup", true);
  world.LoadScene("Init");
  while (!RaceEndController::Instance() || RaceEndController::RaceTime() < 3) world.Frame();
  Time::SetScale(0);
  const auto height = static_cast<int>(state.range(0));
  Device::Open({.width = height * 16 / 9, .height = height, .window = false, .title = ""});

  const Ref<PostProcessor> post = PostProcessor::Instance();
  post->Context().speedOffset = 200;
  double direct = 0, full = 0, lowest = 0;
  for (auto _ : state) {
    Profile{.textureResolutionDownsample = 2, .resolutionMultiplier = 0.5f}.Apply();
    lowest += MillisecondsPerFrame(world);
    Profile::GenerateDefault().Apply();
    full += MillisecondsPerFrame(world);
    state.counters["draw calls"] = Device::LastFrame().drawCalls;
    post->SetEnabled(false);
    Shader::Globals().SetKeyword("ENVIRONMENT_MAP", false);
    direct += MillisecondsPerFrame(world);
    post->SetEnabled(true);
  }
  state.counters["direct ms"] = direct / static_cast<double>(state.iterations());
  state.counters["default/direct"] = full / direct;
  state.counters["lowest/direct"] = lowest / direct;
  Device::Close();
}
BENCHMARK(RaceFrame)->Arg(360)->Arg(720)->Iterations(4)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zr
