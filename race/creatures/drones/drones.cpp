/*
 * Sends drones along curves laid over the road ahead of the player's car. Launch waits, picks a
 * kind of flight, lets GetDronePath turn the road into points, and gives them to a fresh copy of
 * the prefab. Init must come before Start, which builds a FlightPath from the stored points and
 * moves the drone along it with a tween until it is removed.
 */
#include "race/creatures/drones/drones.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "platform/animation/animator.h"
#include "platform/animation/tween.h"
#include "platform/maths/catmull_rom.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/player_context.h"
#include "race/track/curves/node_spline.h"

namespace zr {
namespace {

// A Catmull-Rom curve through some points, as short straight pieces, so that it can be followed at an even speed.
class FlightPath {
 public:
  // Needs at least one point. Three points give 21 samples; a single one gives a path of no
  // length, on which At returns that point.
  explicit FlightPath(const std::vector<Vec3>& points) : _samples{points.front()}, _distances{0} {
    constexpr int samplesPerSegment = 10;
    const int last = static_cast<int>(points.size()) - 1;
    // The curve needs a neighbour on both sides of a segment, so the end points stand in for those
    // beyond the ends.
    const auto at = [&](int i) { return points[static_cast<size_t>(std::clamp(i, 0, last))]; };
    for (int i = 0; i < last; ++i)
      for (int step = 1; step <= samplesPerSegment; ++step) {
        const Vec3 sample =
            CatmullRom(at(i - 1), at(i), at(i + 1), at(i + 2), static_cast<float>(step) / samplesPerSegment);
        // The distance goes in first, while the last sample is still the previous one.
        _distances.push_back(_distances.back() + Distance(_samples.back(), sample));
        _samples.push_back(sample);
      }
  }

  Vec3 At(float share) const {
    const float distance = Clamp01(share) * _distances.back();
    // With distances 0, 4 and 10, a share of 0.7 means 7 m and finds the third sample, halfway
    // from the second. The clamped share never exceeds the last distance, so there is always a
    // sample to find.
    const auto next =
        static_cast<size_t>(std::ranges::lower_bound(_distances, distance) - _distances.begin());
    // At the start there is no sample before. Further on, the previous distance is strictly
    // smaller than the one sought, so InverseLerp never divides by zero, even where points
    // coincide.
    if (next == 0) return _samples.front();
    return Lerp(_samples[next - 1], _samples[next],
                InverseLerp(_distances[next - 1], _distances[next], distance));
  }

 private:
  std::vector<Vec3> _samples;
  std::vector<float> _distances;  // metres from the start to each sample
};

}  // namespace

template struct Registered<DroneSettings>;
template struct Registered<DroneController>;
template struct Registered<DronesController>;

void DroneController::Init(std::vector<Vec3> path) {
  _path = std::move(path);
  Object().SetPosition(_path.front());
  animator->Play(AtRandom(animations));
}

void DroneController::Start(float duration, const Curve& easing) {
  constexpr float removalDelay = 0.1f;  // seconds
  Tween::Run(this, 0.0f, 1.0f, duration,
             [this, easing, path = FlightPath(_path)](float time) {
               // An easing value outside 0 to 1 is clamped by At, so the drone never leaves the
               // ends of its path.
               Object().SetPosition(path.At(easing.Evaluate(time)));
             })
      .SetEase(Ease::Linear)
      .OnComplete([this] { Destroy(Ref(Object()), removalDelay); });
}

Routine DronesController::Launch() {
  for (;;) {
    // Waiting comes first, so a round skipped for want of a car costs a whole new interval instead
    // of spinning within one frame.
    co_await Seconds(Random::Shared().Range(instantiationRate.x, instantiationRate.y));
    const std::shared_ptr<DroneSettings> settings = AtRandom(droneSettings);
    const Ref<CarController> car = PlayerContext::Car();
    if (!car || !RoadPositionStatic::IsValid(car->RoadState())) continue;
    // GetDronePath uses the car unchecked. Nothing is awaited since the test above, so that test
    // still holds.
    std::vector<Vec3> path = GetDronePath(settings->pathRange[0], settings->pathRange[1], *settings);
    DroneController& drone = *Copy(dronePrefab, Object());
    // Has to read the first point before the path is moved away below.
    drone.Object().SetPose(path.front(), {});
    drone.Init(std::move(path));
    drone.Start(Random::Shared().Range(settings->durationRange.x, settings->durationRange.y),
                settings->pathEasing);
  }
}

std::vector<Vec3> DronesController::GetDronePath(int start, int end, const DroneSettings& settings) const {
  // A range of 50 to 250 gives 200 m and shares 0 to 0.9, so points from 50 to 230 m; the end
  // itself gets none. With equal ends the step is infinite and one point remains, so a path is
  // never empty.
  const auto length = static_cast<float>(std::abs(start - end));
  std::vector<Vec3> path;
  // The share is summed in single precision; in double precision 200 m would get an eleventh point.
  for (float share = 0; share < 1; share += 1 / (length / minSplineStep)) {
    RoadPositionStatic::Sample road;
    RoadPositionStatic::TraceForward(PlayerContext::Car()->RoadState(),
                                     share * length + static_cast<float>(start), road);
    const Vec3 point = road.position + Vec3{settings.strafeCurve.Evaluate(share) * settings.strafeRange,
                                            settings.dronesHeight * settings.heightCurve.Evaluate(share), 0};
    path.push_back(point);
    // The height of the road counts here, not that of the drone. With a gap of 5, a road at -6
    // ends the path; its last point is added twice, so even a path cut at once has two points.
    if (std::fabs(road.position.y) <= maxSplineGap) continue;
    path.push_back(point);
    break;
  }
  return path;
}

void DroneSettings::Describe(FieldTable& table) {
  using T = DroneSettings;
  table.Field("dronesHeight", &T::dronesHeight).Field("strafeRange", &T::strafeRange);
  table.Field("heightCurve", &T::heightCurve).Field("strafeCurve", &T::strafeCurve);
  table.Field("durationRange", &T::durationRange)
      .Field("pathEasing", &T::pathEasing)
      .Field("pathRange", &T::pathRange);
}

void DroneController::Describe(FieldTable& table) {
  table.Field("model", &DroneController::model)
      .Field("spline", &DroneController::spline)
      .Field("targetRotation", &DroneController::targetRotation);
  table.Field("animator", &DroneController::animator).Field("animations", &DroneController::animations);
}

void DronesController::Describe(FieldTable& table) {
  using T = DronesController;
  table.Field("dronePrefab", &T::dronePrefab).Field("instantiationRate", &T::instantiationRate);
  table.Field("maxSplineGap", &T::maxSplineGap)
      .Field("droneSettings", &T::droneSettings)
      .Field("random", &T::random);
}

}  // namespace zr
