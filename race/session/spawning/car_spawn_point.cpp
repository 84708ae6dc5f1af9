/*
 * Keeps the lists of spawn points that the selection code searches, and spawns cars at a single
 * point. Points enter and leave the enabled list as they are switched on and off, so a point that
 * is off can't be found. CarSpawnManager writes each prepared point's place on the road, which the
 * searches by segment and the ambient cars then read. The two box components use the same list to
 * find the respawn points they switch.
 */
#include "race/session/spawning/car_spawn_point.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/session/spawning/car_spawn_manager.h"

namespace zr {
namespace {

struct SpawnPointLists {
  // A used one-time point is switched off and so leaves the first list; the second still holds it
  // until it is destroyed.
  std::vector<Ref<CarSpawnPoint>> enabled, used;
};

// Takes the first match in list order, not the nearest. With points at 8 m and then 3 m and a
// distance of 10, the one at 8 m is returned.
Ref<CarSpawnPoint> FirstPointNear(const Vec3& position, float distance, auto fits) {
  for (const Ref<CarSpawnPoint>& point : CarSpawnPoint::Instances())
    if (Distance(point->Object().Position(), position) < distance && fits(*point)) return point;
  return {};
}

// Those inside the box and within half of its largest size, in metres, from its centre.
std::vector<Ref<CarSpawnPoint>> RespawnPointsIn(const BoxCollider& box) {
  const SceneObject& object = box.Object();
  const Vec3 scale = object.WorldScale(),
             size{box.size.x * scale.x, box.size.y * scale.y, box.size.z * scale.z};
  const Vec3 centre = object.Position() + object.Rotation() * box.center;
  const float radius = std::max({size.x, size.y, size.z}) / 2;
  std::vector<Ref<CarSpawnPoint>> inside;
  for (const Ref<CarSpawnPoint>& point : CarSpawnPoint::Instances()) {
    // Turning the offset into the box's own axes lets a rotated box be tested by plain comparison.
    // The radius also cuts corners: in a box of 10 by 4 by 20 a point at (4.9, 0, 9.8) is inside
    // the sides but about 10.96 from the centre, beyond the radius of 10.
    const Vec3 local = Inverse(object.Rotation()) * (point->Object().Position() - centre);
    if (point->spawnType == CarSpawnPoint::Type::Respawn && Length(local) <= radius &&
        std::fabs(local.x) < size.x / 2 && std::fabs(local.y) < size.y / 2 && std::fabs(local.z) < size.z / 2)
      inside.push_back(point);
  }
  return inside;
}

}  // namespace

template struct Registered<CarSpawnPoint>;
template struct Registered<CarSpawnPointActivator>;
template struct Registered<CarSpawnPointDeactivator>;

// This is the live list. A caller that switches points on or off while going through it must work
// on a copy, as SetActiveStart does.
const std::vector<Ref<CarSpawnPoint>>& CarSpawnPoint::Instances() {
  return WorldState<SpawnPointLists>().enabled;
}
const std::vector<Ref<CarSpawnPoint>>& CarSpawnPoint::UsedStartPoints() {
  return WorldState<SpawnPointLists>().used;
}

void CarSpawnPoint::OnEnabled() { WorldState<SpawnPointLists>().enabled.push_back(this); }
void CarSpawnPoint::OnDisabled() { std::erase(WorldState<SpawnPointLists>().enabled, Ref(this)); }
void CarSpawnPoint::OnDestroyed() { std::erase(WorldState<SpawnPointLists>().used, Ref(this)); }

// A point without a road state fits any segment. As only base points store one, the id rules out
// nothing but prepared base points on other segments.
Ref<CarSpawnPoint> CarSpawnPoint::GetSpawnPoint(const Vec3& position, float distance, int segmentId) {
  return FirstPointNear(position, distance, [&](const CarSpawnPoint& point) {
    return segmentId < 0 || !point._roadState || point._roadState->segmentId == segmentId;
  });
}

Ref<CarSpawnPoint> CarSpawnPoint::GetPawnPoint(const Vec3& position, float distance,
                                               const RoadSegment* preferSegment) {
  return FirstPointNear(position, distance, [&](const CarSpawnPoint& point) {
    return !preferSegment || point.Segment() == preferSegment;
  });
}

CarController& CarSpawnPoint::SpawnCar(const CarInfo::Data& data, bool usePool, CarPlacement placement) {
  _isSpawnFirstTime = true;
  CarController& car =
      CarSpawnManager::SpawnCar(data, Object().Position(), Object().Rotation(), usePool, placement);
  // CarSpawnManager::SpawnCar has already initialised the car with the road position it found; an
  // ambient car is initialised again with the place stored in this point.
  if (car.IsStatist()) car.Init(StatistRoadPosition());
  if (spawnType == Type::SpawnOpponentAtOnTime) {
    AddOnce(WorldState<SpawnPointLists>().used, Ref(this));
    Object().SetActive(false);
  }
  // With a cooldown of 5 s, a spawn at 100 s blocks the point until 105 s, and at exactly 105 s it
  // is free again.
  _nextSpawnTime = Time::Now() + cooldownSeconds;
  return car;
}

bool CarSpawnPoint::IsCooldown() const { return _nextSpawnTime > Time::Now(); }

void CarSpawnPoint::SetTraceState(RoadSegmentRef segment, float splineParameter, float fLaneIndex) {
  _segment = segment;
  _splinePosition = splineParameter;
  _fLaneIndex = fLaneIndex;
}

// The full state is stored for base points only; for the others just the segment, spline position
// and lane are kept.
void CarSpawnPoint::SetRoadState(RoadSegmentRef segment, float splineParameter, float fLaneIndex,
                                 const RoadPosition& state) {
  SetTraceState(segment, splineParameter, fLaneIndex);
  if (spawnType == Type::Base) _roadState = state;
}

RoadPosition CarSpawnPoint::StatistRoadPosition() const {
  return {.segmentId = SegmentId(),
          .laneInterpolator = _fLaneIndex,
          .splineParameter = _splinePosition,
          .targetPosition = Object().Position(),
          .targetForward = Object().Forward()};
}

void CarSpawnPoint::Describe(FieldTable& table) {
  table.Field("type", &CarSpawnPoint::spawnType).Field("cooldownSeconds", &CarSpawnPoint::cooldownSeconds);
}

// May run early through SetSpawnPointsActive, hence the check. The list must be looked up once and
// kept: points that have been switched off are no longer in Instances(), so a second search
// couldn't find them to switch them on again.
void CarSpawnPointActivator::OnStarted() {
  if (_affectedSpawnPoints) return;
  BoxCollider& box = *Get<BoxCollider>();
  _affectedSpawnPoints = RespawnPointsIn(box);
  box.SetEnabled(false);
}

void CarSpawnPointActivator::SetSpawnPointsActive(bool active) {
  OnStarted();
  SetActiveSafe(*_affectedSpawnPoints, active);
}

// No list is kept here, so this component never switches the points back on. An activator that
// looks them up afterwards won't find them either.
void CarSpawnPointDeactivator::OnStarted() {
  BoxCollider& box = *Get<BoxCollider>();
  SetActiveSafe(RespawnPointsIn(box), false);
  box.SetEnabled(false);
}

}  // namespace zr
