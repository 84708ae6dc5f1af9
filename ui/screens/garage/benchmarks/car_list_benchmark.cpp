#include <benchmark/benchmark.h>

#include <ctime>

#include "platform/canvas/canvas.h"
#include "platform/controls/scroll_view.h"
#include "platform/drawing/device.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/tests/garage_fixture.h"

namespace zr {
namespace {

double ThreadMilliseconds() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// Borrows the tests' fixture for its game and game server.
struct CarListScroller : Garage {
  void TestBody() override {}

  void Measure(benchmark::State& state) {
    constexpr int frames = 120;
    StartInMenu();
    Pass(4);  // The menu paints the cars' pictures meanwhile.
    CarListScreen::OpenCommon();
    Await<CarListScreen>();
    ScrollView& list = *Find("CarListScrollView.scroll")->Get<ScrollView>();
    double worst = 0, sum = 0;
    for (auto _ : state)
      for (int frame = 0; frame <= frames; frame++) {
        const double start = ThreadMilliseconds();
        list.SetNormalizedPosition(Axis::Horizontal, float(frame) / frames);
        world.Frame();
        for (const Ref<Canvas>& canvas : Canvas::Shown()) canvas->Drawing();
        const double spent = ThreadMilliseconds() - start;
        worst = std::max(worst, spent);
        sum += spent;
      }
    state.counters["worst ms"] = worst;
    state.counters["ms/frame"] = sum / (frames + 1);
  }
};

// The list of all cars, scrolled to its end for the first time: everything but the graphics card.
void ScrollCarList(benchmark::State& state) {
  Device::Open({.width = 1280, .height = 720, .window = false, .title = ""});
  Device::SetPaused(true);
  CarListScroller().Measure(state);
  Device::Close();
}
BENCHMARK(ScrollCarList)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zr
