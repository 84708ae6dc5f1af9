/*
 * Times the road-position work of eight cars in a world that holds only a road. Setup attaches the
 * cars at different places; every iteration then moves each of them one step on, so the
 * measurement travels along the road.
 */
#include <benchmark/benchmark.h>

#include <array>

#include "platform/scene/world.h"
#include "race/track/road.h"
#include "race/track/road_position_static.h"
#include "race/track/track.h"

namespace zr {
namespace {

// What the road costs for each car and physics step: its position is found anew, and it looks ahead twice.
void UpdateRoadPositions(benchmark::State& state) {
  World world;
  Road& road = SceneObject::Create("road").Add<Road>();
  road.track = Resources::Load<Track>("tracks/first");
  road.Init();
  struct Car {
    RoadPosition position;
    float speed;  // metres in a step
  };
  std::array<Car, 8> cars;
  for (int i = 0; i < 8; ++i) {
    const CurvePointFast start = Road::GetSegmentByIndex(1)->Surfaces().front().Evaluate(
        10 * static_cast<float>(i), 0.1f * static_cast<float>(i + 1));
    // From 0.6 up to 0.95 metres a step.
    cars[i].speed = 0.6f + 0.05f * static_cast<float>(i);
    RoadPositionStatic::AttachToRoad(cars[i].position, start.position, start.Forward());
  }
  for (auto _ : state) {
    for (Car& car : cars) {
      RoadPositionStatic::Sample next, ahead;
      RoadPositionStatic::TraceState reached;
      // Both traces start from the car's present position, so they must come before UpdateTarget
      // moves it.
      RoadPositionStatic::TraceForward(car.position, car.speed, next, false, &reached);
      RoadPositionStatic::TraceForward(car.position, 20, ahead);
      // Nothing else reads this result, and without the call the compiler could drop the work of
      // the second trace.
      benchmark::DoNotOptimize(ahead);
      RoadPositionStatic::UpdateTarget(car.position, next.position, next.forward);
      RoadPositionStatic::SetSegments(car.position, {{static_cast<uint8_t>(reached.segment.segmentId)}, 1});
      RoadPositionStatic::Validate(car.position);
    }
  }
  state.counters["updates/s"] =
      benchmark::Counter(static_cast<double>(state.iterations() * cars.size()), benchmark::Counter::kIsRate);
  // Inverting the rate gives the time for one car: 1000 iterations are 8000 updates, which in 4 ms
  // makes 0.5 microseconds each.
  state.counters["s/update"] = benchmark::Counter(static_cast<double>(state.iterations() * cars.size()),
                                                  benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(UpdateRoadPositions);

}  // namespace
}  // namespace zr
