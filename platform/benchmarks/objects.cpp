/*
 * Measures what 10,000 scene objects with two components each cost: one benchmark times a frame in
 * which they run, the other a round of copying, running and destroying them. Both set up a World
 * first and then take their copies from a single inactive original.
 */
#include <benchmark/benchmark.h>

#include "platform/scene/world.h"
#include "testing/allocation_counter.h"

namespace zr {
namespace {

struct Mover : Component {
  Vec3 speed{1, 0, 0};
  static void Describe(FieldTable& table) { table.Field("speed", &Mover::speed); }
  void OnFrame() override { Object().SetLocalPosition(Object().LocalPosition() + speed * 0.01f); }
};
struct Follower : Component {
  Ref<Mover> mover;
  float height = 0;
  static void Describe(FieldTable& table) {
    table.Field("mover", &Follower::mover).Field("height", &Follower::height);
  }
  void OnFrame() override { height = mover->Object().LocalPosition().y; }
};

constexpr int count = 10000;

// The original stays inactive, so the benchmarks switch on each copy themselves.
SceneObject& Original() {
  SceneObject& original = SceneObject::Create("original");
  original.SetActive(false);
  Mover& mover = original.Add<Mover>();
  original.Add<Follower>().mover = mover;
  return original;
}

// A frame with 10,000 objects, each with two components that run in it.
void Frame(benchmark::State& state) {
  World world;
  SceneObject& original = Original();
  for (int i = 0; i < count; ++i) Copy(Ref(original))->SetActive(true);
  // These frames run before the count is read, so that what they allocate is left out. The counter
  // then shows the sum over all measured iterations, not an average.
  for (int i = 0; i < 3; ++i) world.Frame(0.02);
  size_t before = allocations;
  for (auto _ : state) world.Frame(0.02);
  state.counters["allocations"] = benchmark::Counter(static_cast<double>(allocations - before));
}
BENCHMARK(Frame)->Unit(benchmark::kMillisecond);

// Copies 10,000 such objects from one, lets them live for a frame and destroys them.
void CopyAndDestroy(benchmark::State& state) {
  World world;
  SceneObject& original = Original();
  std::vector<Ref<SceneObject>> copies;
  for (auto _ : state) {
    // Clearing keeps the vector's capacity, so only the first round pays for its growth.
    copies.clear();
    for (int i = 0; i < count; ++i) copies.push_back(Copy(Ref(original)));
    for (Ref<SceneObject> copy : copies) {
      copy->SetActive(true);
      Destroy(copy);
    }
    world.Frame(0.02);
  }
  // The flags turn the counter into time divided by count and iterations: a round of 20 ms shows
  // as 2 µs for each object.
  state.counters["each"] =
      benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(CopyAndDestroy)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zr
