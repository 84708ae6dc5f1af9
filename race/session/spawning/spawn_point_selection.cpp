/*
 * Answers where a car should start or respawn, and what the road is like at a position.
 * PrepareSpawnPoints has to run first: it ties base and respawn points to the road and files the
 * respawn points by segment. A respawn then looks along the segments that the participant last
 * drove and, failing that, for the nearest point in a straight line. Other requests go by type,
 * and among equals the order in which points were switched on decides.
 */
#include <ranges>

#include "foundation/objects/object_extensions.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/session/spawning/car_spawn_manager.h"

// Where cars start and respawn.

namespace zr {
namespace {

using PointType = CarSpawnPoint::Type;
using Points = std::vector<Ref<CarSpawnPoint>>;

CarSpawnPoint& FirstPoint() {
  if (CarSpawnPoint::Instances().empty()) throw std::out_of_range("The scene has no spawn point");
  return *CarSpawnPoint::Instances().front();
}

// A lazy view of the live list, so points must not be switched on or off while it is being read.
auto PointsOfType(PointType type) {
  return CarSpawnPoint::Instances() |
         std::views::filter([type](const Ref<CarSpawnPoint>& point) { return point->spawnType == type; });
}

// Returns in the first round of the reversed loop, which gives the point that was switched on
// last.
Ref<CarSpawnPoint> LastPointOfType(PointType type) {
  for (const Ref<CarSpawnPoint>& point : PointsOfType(type) | std::views::reverse) return point;
  return {};
}

std::optional<RoadPosition> Probe(const Vec3& position, const Vec3& forward) {
  RoadPosition road;
  RoadPositionStatic::AttachToRoad(road, position, forward);
  return RoadPositionStatic::IsValid(road) ? std::optional(road) : std::nullopt;
}

// The active point that lies closest behind the position; of equals the last.
Ref<CarSpawnPoint> GetNearestPointBySpline(const Points& points, float splinePosition) {
  Ref<CarSpawnPoint> nearest;
  for (const Ref<CarSpawnPoint>& point : points) {
    // The map can still hold points that have been destroyed or switched off since it was filled.
    // With points at 10, 40, 40 and 90, a position of 60 gives the second 40, and a position of
    // exactly 40 gives 10.
    if (!point || !point->Object().IsActiveInHierarchy() || point->SplinePosition() >= splinePosition)
      continue;
    if (!nearest || point->SplinePosition() >= nearest->SplinePosition()) nearest = point;
  }
  return nearest;
}

}  // namespace

void CarSpawnManager::PrepareSpawnPoints() {
  ClearRespawnPointsMap();
  // Goes through a copy because switching a point off takes it out of Instances(). The map was
  // cleared above, so a repeated call lists no point twice.
  for (const Ref<CarSpawnPoint>& point : Points(CarSpawnPoint::Instances())) {
    if (point->spawnType != Type::Base && point->spawnType != Type::Respawn) continue;
    const std::optional<RoadPosition> road = Probe(point->Object().Position(), Vec3::Forward());
    if (!road) {
      point->Object().SetActive(false);
      continue;
    }
    const RoadSegmentRef segment(road->segmentId);
    point->SetRoadState(segment, road->splineParameter, road->LanePosition(), *road);
    if (point->spawnType == Type::Respawn) _respawnPointsMap[segment].push_back(point);
  }
}

void CarSpawnManager::ClearRespawnPointsMap() {
  if (const Ref<CarSpawnManager> manager = Instance()) manager->_respawnPointsMap.clear();
}

// All start points go off first and the chosen ones come on afterwards, as both are in the same
// list. Only direct children are switched on, so a start point that lies deeper and has been
// switched off itself stays off.
void CarSpawnManager::SetActiveStart(SceneObject& startParent) {
  for (const Ref<CarSpawnPoint>& point : Points(CarSpawnPoint::Instances()))
    if (point->spawnType == Type::Base || point->spawnType == Type::SpawnOpponentAtOnTime)
      point->Object().SetActive(false);
  startParent.SetActive(true);
  for (SceneObject* child : startParent.Children()) child->SetActive(true);
}

// 1. A request for a one-time point falls back to the base point once all are used.
// 2. The first point of the type that needs no comparison is taken.
// 3. Otherwise the one that is farthest from all cars is, and the scene's first point when cars stand on all of them.
CarSpawnPoint& CarSpawnManager::SelectSpawnPoint(Type type, bool skipDistanceCheckingForOneTimeSpawn) {
  CarSpawnPoint* best = &FirstPoint();
  // all_of is also true for an empty range. That matters here, because used one-time points are
  // switched off and drop out of the view, and a scene without such points falls back to the base
  // in the same way.
  if (type == Type::SpawnOpponentAtOnTime &&
      std::ranges::all_of(PointsOfType(type), &CarSpawnPoint::IsSpawnFirstTime))
    type = Type::Base;
  if (type == Type::Base && PointsOfType(type).empty())
    throw std::logic_error("The scene has no base spawn point");

  float bestScore = 0;
  for (const Ref<CarSpawnPoint>& point : PointsOfType(type)) {
    if (type == Type::Base || type == Type::Debug_Reset ||
        (type == Type::SpawnOpponentAtOnTime && skipDistanceCheckingForOneTimeSpawn) ||
        (type == Type::PitStopGarage && !point->IsCooldown()))
      return *point;
    // The score must be greater than the best so far, so with distances of 12, 30 and 30 m the
    // first 30 wins. A point with a car exactly on it scores 0 and can't replace the default.
    // Garage points get here only while they cool down, and a later one that is ready still ends
    // the loop.
    if (const float score = DistanceToNearestCar(point->Object().Position()); score > bestScore) {
      bestScore = score;
      best = point.Get();
    }
  }
  return *best;
}

// Takes the last base point, while SelectSpawnPoint takes the first, so the two differ in a scene
// with several. A scene without a base point gets its first point here instead of an exception.
CarSpawnPoint& CarSpawnManager::GetBasePoint() {
  const Ref<CarSpawnPoint> base = LastPointOfType(Type::Base);
  return base ? *base : FirstPoint();
}

Ref<CarSpawnPoint> CarSpawnManager::GetDebugResetPoint() { return LastPointOfType(Type::Debug_Reset); }

// An unknown name silently gives the scene's first point; among equal names the one switched on
// first wins.
CarSpawnPoint& CarSpawnManager::GetSpawnPointByName(std::string_view name) {
  for (const Ref<CarSpawnPoint>& point : CarSpawnPoint::Instances())
    if (point->Name() == name) return *point;
  return FirstPoint();
}

CarSpawnPoint& CarSpawnManager::GetNearestRespawnPoint(const Participant& player) {
  if (const Ref<CarSpawnManager> manager = Instance(); manager && player.HasLastRoadPosition()) {
    // If the player is at 20 on its latest segment and the first respawn point there is at 50,
    // none lies behind it, and the segment saved before that is tried. A segment with no respawn
    // points at all ends the search at once, and the world position decides.
    for (const Participant::SavedRoadPosition& saved : {player.LastSaved(), player.PreviousSaved()}) {
      const auto points = manager->_respawnPointsMap.find(saved.segment);
      if (points == manager->_respawnPointsMap.end()) break;
      if (const Ref<CarSpawnPoint> point = GetNearestPointBySpline(points->second, saved.splinePosition))
        return *point;
    }
  }
  return player.LastWorldPosition() ? GetNearestRespawnPoint(*player.LastWorldPosition()) : FirstPoint();
}

CarSpawnPoint& CarSpawnManager::GetNearestRespawnPoint(const Vec3& position) {
  // Not const, because a filter view can only be iterated when it is mutable.
  auto points = PointsOfType(Type::Respawn);
  const auto nearest = std::ranges::min_element(points, {}, [&](const Ref<CarSpawnPoint>& point) {
    return Distance(point->Object().Position(), position);
  });
  if (nearest != points.end()) return **nearest;
  LogError("Couldn't find spawn point!");
  return FirstPoint();
}

// Without cars the result is the largest float, so in SelectSpawnPoint the first point compared
// wins.
float CarSpawnManager::DistanceToNearestCar(const Vec3& position) {
  float nearest = std::numeric_limits<float>::max();
  for (const CarController* car : CarController::Instances())
    nearest = std::min(nearest, Distance(car->Object().Position(), position));
  return nearest;
}

RoadPositionStatic::Sample CarSpawnManager::GetRoadSampleByPosition(const Vec3& position) {
  const std::optional<RoadPosition> road = Probe(position, Vec3::Forward());
  if (!road)
    throw std::invalid_argument(
        Format("There is no road near ({0}, {1}, {2})", position.x, position.y, position.z));
  return RoadPositionStatic::SampleState(*road);
}

// Nothing is returned both when the position has no road and when TraceForward fails; the caller
// can't tell these apart.
std::optional<RoadPositionStatic::Sample> CarSpawnManager::Trace(float offset, const Vec3& position,
                                                                 const Vec3& forward) {
  const std::optional<RoadPosition> road = Probe(position, forward);
  RoadPositionStatic::Sample sample;
  return road && RoadPositionStatic::TraceForward(*road, offset, sample) ? std::optional(sample)
                                                                         : std::nullopt;
}

// Tests enabled points of every type with their own forward direction. Those that
// PrepareSpawnPoints has switched off are no longer listed, so they are not reported afterwards.
void CarSpawnManager::Debug_CheckSpawnPoints() {
  LogInfo("=== Checking spawn points ===");
  bool areAllFine = true;
  for (const Ref<CarSpawnPoint>& point : CarSpawnPoint::Instances()) {
    if (Probe(point->Object().Position(), point->Object().Forward())) continue;
    LogInfo("====> Bad point: {0}", point->Name());
    areAllFine = false;
  }
  if (areAllFine) LogInfo("All points are fine!");
}

}  // namespace zr
