/*
 * Draws one random place ahead of a racer and accepts it only if a chain of tests passes.
 * GetSpawnPoint traces the place along the road and keeps the trace in _spawnTraceState, which the
 * lane and crossroad tests read afterwards. PlaceOnRoad then moves the shared spawn point there
 * and drops it onto the road's collider. A failed try is not repeated here; the caller has to ask
 * again.
 */
#include "race/traffic/ambient/statist_spawn_point_processor.h"

#include <algorithm>
#include <array>

#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/traffic/ambient/statist_car_spawner.h"

namespace zr {

// The settings are copied, so later changes arrive only through SetSettings. The two distances
// stay as they are given here.
StatistSpawnPointProcessor::StatistSpawnPointProcessor(CarSpawnPoint& spawnPoint,
                                                       const StatistSpawnSettings& settings,
                                                       float spawnSpaceRequired,
                                                       float spawnSpaceToNearestStatistRequired)
    : _spawnPoint(spawnPoint),
      _settings(settings),
      _spawnSpaceRequired(spawnSpaceRequired),
      _spawnSpaceToNearestStatistRequired(spawnSpaceToNearestStatistRequired),
      _checkSpawnLayerMask(Layers::Mask({"Cars", "CarsJump", "PhantomCars", "Obstacles"})) {}

// The order matters: GetSpawnSample fills the trace that IsLaneValid and PlaceOnRoad read, and the
// last test looks at the pose that PlaceOnRoad has set. The spawn point may have moved even when
// the result is false, so its pose counts only after true.
bool StatistSpawnPointProcessor::GetSpawnPoint(int spawnIndex, const CarController& targetCar) {
  if (!RoadPositionStatic::IsValid(targetCar.RoadState())) return false;
  const Sample sample = GetSpawnSample(spawnIndex, targetCar);
  return IsLaneValid() && !IsTooCloseToAnotherCar(sample.position, targetCar) &&
         !IsOverlappingWithImportantColliders(sample) && PlaceOnRoad(sample) &&
         !IsSpawnTooCloseToCrossroad() && !IsSpawnPointAttachedToUnexpectedSegment(targetCar);
}

RoadPositionStatic::Sample StatistSpawnPointProcessor::GetSpawnSample(int spawnIndex,
                                                                      const CarController& targetCar) {
  constexpr float forwardSpread = 20, sideSpread = 5;  // metres
  // Runs from 0 for the first to 1 for the last: in a field of 8, index 7 gives 7 / 7. The lower
  // limit of 1 avoids a division by zero when a racer is alone.
  const float rank = float(spawnIndex) / float(std::max(RaceLeaderBoard::Current()->GetCount() - 1, 1));
  // With a required space of 10 and a curve value of 100, the place lies 90 to 130 metres ahead.
  const float forward = _spawnSpaceRequired + _settings.spawnOffsetOverPositionNormalized.Evaluate(rank) +
                        Random::Shared().Range(-forwardSpread, forwardSpread);
  return RoadPositionStatic::Trace(targetCar.RoadState(), forward,
                                   Random::Shared().Range(-sideSpread, sideSpread), &_spawnTraceState);
}

bool StatistSpawnPointProcessor::IsLaneValid() const {
  const RoadLane& lane = _spawnTraceState.Lane();
  if (lane.IsVoid() || !lane.IsUseful() || lane.IsWaySide()) return false;
  const auto lanes = std::ssize(lane.segment->Lanes());
  // Of five lanes, only those with index 1 and 2 pass. Segments with fewer than three lanes skip
  // this test.
  return lanes < 3 || (lane.indexInSegment != 0 && lane.indexInSegment < lanes - 2);
}

bool StatistSpawnPointProcessor::IsTooCloseToAnotherCar(const Vec3& position,
                                                        const CarController& targetCar) const {
  constexpr float spaceToHumans = 30;  // metres
  // The list of cars also holds the target car, and each car is measured with the limit for its
  // own kind. A car at exactly the limit doesn't block the place.
  return Race::IsHumanNear(position, spaceToHumans, targetCar.Player()) ||
         std::ranges::any_of(CarController::Instances(), [&](const CarController* car) {
           return Distance(car->Object().Position(), position) <
                  (car->IsStatist() ? _spawnSpaceToNearestStatistRequired : _spawnSpaceRequired);
         });
}

// Props are triggers while they stand.
bool StatistSpawnPointProcessor::IsOverlappingWithImportantColliders(const Sample& sample) const {
  constexpr Vec3 halfSize{2, 5, 3};  // metres
  // One slot is enough, as it only matters whether anything is hit. The box measures 4 by 10 by 6
  // metres in full.
  std::array<Ref<Collider>, 1> found;
  return PhysicsWorld::Main().OverlapBox(sample.position, halfSize,
                                         Quat::LookAlong(sample.forward, sample.up), _checkSpawnLayerMask,
                                         found, true) > 0;
}

bool StatistSpawnPointProcessor::PlaceOnRoad(const Sample& sample) const {
  constexpr float outermostLane = 0.2f;
  constexpr float farthestFromRoad = 15;  // metres
  SceneObject& point = _spawnPoint->Object();
  if (IsFirstTutorialRace()) {  // the lesson's car appears where the scene has put the spawner
    RoadPosition road;
    // The pose is left alone here; only the road state is derived from where the point stands.
    RoadPositionStatic::AttachToRoad(road, point.Position(), point.Forward());
    _spawnPoint->SetRoadState(RoadSegmentRef(road.segmentId), road.splineParameter, road.LanePosition(),
                              road);
    return true;
  }

  const float lane = _spawnTraceState.laneInterpolator;
  if (lane < outermostLane || lane > 1 - outermostLane) return false;
  // The pose has to be set first, because the road lookup and the ray casts below start from the
  // point's position.
  point.SetPose(sample.position, Quat::LookAlong(sample.forward, sample.up));
  _spawnPoint->SetTraceState(_spawnTraceState.segment, _spawnTraceState.splineParameter, lane);
  try {
    const Sample road = CarSpawnManager::GetRoadSampleByPosition(point.Position());
    return Distance(road.position, point.Position()) <= farthestFromRoad && PlaceOnRoadCollider(road.up);
  } catch (const std::exception& error) {
    // An exception from the road lookup counts as a failed try, so it doesn't reach the caller.
    LogError("statist spawn error: {0} ", error.what());
    return false;
  }
}

bool StatistSpawnPointProcessor::PlaceOnRoadCollider(const Vec3& up) const {
  constexpr float reach = 20, clearance = 0.2f;  // metres
  SceneObject& point = _spawnPoint->Object();
  // The first ray covers 1 metre above the point to 19 below, the second 21 to 1 above. The lower
  // one goes first, so a road overhead is used only when there is none at or under the point.
  for (const float above : {1.0f, 1 + reach}) {
    RayHit hit;
    if (!PhysicsWorld::Main().RayCast({point.Position() + up * above, -up}, reach, Road::LayerMask(), hit))
      continue;
    point.SetPosition(hit.point + hit.normal * clearance);
    return true;
  }
  return false;
}

bool StatistSpawnPointProcessor::IsSpawnTooCloseToCrossroad() const {
  constexpr float margin = 20;  // metres
  const std::vector<RoadLane>& lanes = _spawnTraceState.segment.Segment()->Lanes();
  // The shorter of the first two lanes decides: with lengths of 100 and 90, only parameters
  // between 20 and 70 pass.
  return _spawnTraceState.splineParameter <= margin ||
         _spawnTraceState.splineParameter >= std::min(lanes[0].Length(), lanes[1].Length()) - margin;
}

// Finds a road that runs above or below the racer's.
bool StatistSpawnPointProcessor::IsSpawnPointAttachedToUnexpectedSegment(
    const CarController& targetCar) const {
  constexpr float reach = 5, leastAgreement = 0.75f;  // metres, and the cosine between the up axes
  const SceneObject& point = _spawnPoint->Object();
  const Ref<CarSpawnPoint> other =
      CarSpawnPoint::GetSpawnPoint(point.Position(), reach, targetCar.RoadState().segmentId);
  // A cosine of 0.75 is an angle of about 41 degrees. When no other spawn point is found, the
  // place is accepted.
  return other && Dot(other->Object().Up(), point.Up()) < leastAgreement;
}

bool StatistSpawnPointProcessor::IsFirstTutorialRace() {
  return StatistCarSpawner::IsOnTutorialTrack(RaceEndController::TargetRaceEvent().get()) &&
         Tutorial().IsStepComplete(TutorialStepName::Step1PrepareRace) &&
         Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step2Statist) &&
         StatistCarSpawner::GetActiveCarsCount() == 0;
}

}  // namespace zr
