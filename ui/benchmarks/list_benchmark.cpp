/*
 * Measures what a frame costs while a long list scrolls and while it rests, in time, draw calls
 * and allocations.
 */
#include <benchmark/benchmark.h>

#include "platform/canvas/canvas.h"
#include "platform/canvas/painter.h"
#include "platform/controls/scroll_view.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"
#include "testing/allocation_counter.h"
#include "ui/framework/lists/tests/long_list.h"

namespace zr {
namespace {

// A list of a thousand rows scrolled through in 600 frames, everything but the graphics card. `moving` 0: it rests.
void ScrollList(benchmark::State& state) {
  World world;
  Screen::Set(1280, 720);
  ScrollView& list = *OpenLongList().Get<ScrollView>();
  // These frames run before the allocations are first read, so the work of setting up the list
  // isn't counted.
  for (int i = 0; i < 10; ++i) world.Frame();
  size_t before = allocations, drawCalls = 0, frames = 0;
  for (auto _ : state)
    for (int frame = 0; frame < 600; ++frame, ++frames) {
      // Goes from 1 at frame 0 through 0.5 at frame 300 to just above 0.
      if (state.range(0)) list.SetNormalizedPosition(Axis::Vertical, 1 - static_cast<float>(frame) / 600);
      world.Frame();
      // Starts again in each frame, so the counter shows the last frame, not a sum.
      drawCalls = 0;
      for (const Ref<Canvas>& canvas : Canvas::Shown()) drawCalls += canvas->Drawing().batches.size();
    }
  // The inverted rate is time divided by thousands of frames: 600 frames in 1.2 seconds give 1.2 /
  // 0.6 = 2 ms.
  state.counters["ms/frame"] = benchmark::Counter(static_cast<double>(frames) / 1000,
                                                  benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
  state.counters["draw calls"] = static_cast<double>(drawCalls);
  state.counters["allocations/frame"] =
      static_cast<double>(allocations - before) / static_cast<double>(frames);
}
BENCHMARK(ScrollList)->Arg(1)->Arg(0)->ArgName("moving")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zr
