/*
 * Builds the road network and answers where something is on it and how far it is to somewhere
 * else. Collect sorts and numbers the segments and publishes them in the world's Current, which
 * the lane searches read. Init then links the crossroads, lists the edges and hands them to the
 * pathfinder, which the path queries reach through Instance. Lanes, edges and the published span
 * all refer into _segments, so that vector must not change after Collect.
 */
#include "race/track/road.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "platform/core/log.h"
#include "platform/physics/physics.h"
#include "race/track/road_position_static.h"
#include "race/track/track.h"

namespace zr {

template struct Registered<Road>;

void Road::Describe(FieldTable& table) {
  table.Field("track", &Road::track);
  table.Field("distanceToExtrapolate", &Road::distanceToExtrapolate);
  table.Field("moveOnlyForward", &Road::moveOnlyForward);
}

int Road::Layer() {
  static const int layer = Layers::Find(layerName);
  return layer;
}

uint32_t Road::LayerMask() {
  static const uint32_t mask = Layers::Mask({layerName});
  return mask;
}

void Road::SetNetwork(std::vector<RoadSegment> segments, std::vector<CrossRoad> crossRoads) {
  _segments = std::move(segments);
  _crossRoads = std::move(crossRoads);
}

void Road::Collect() {
  if (_isCollected) return;
  if (track) {
    std::vector<RoadSegment> segments = track->BuildSegments();  // first, as it checks the track
    SetNetwork(std::move(segments), track->BuildCrossRoads());
  }
  // Byte by byte, so that every peer gives the same ids.
  std::sort(_segments.begin(), _segments.end(),
            [](const RoadSegment& a, const RoadSegment& b) { return a.name < b.name; });
  // Done before the ids are given out, so that they have no gaps: GetSegmentByIndex takes id - 1
  // as the index.
  std::erase_if(_segments, [](const RoadSegment& segment) {
    if (segment.fastSplines.empty())
      LogError("Fast splines are absent for segment {0}. Regenerate them!", segment.name);
    return segment.fastSplines.empty();
  });
  int id = 0;
  for (RoadSegment& segment : _segments) segment.Init(++id);
  // Comes after the sort and the erase, because both move segments to other places in the vector.
  for (CrossRoad& crossRoad : _crossRoads) crossRoad.Collect(_segments);
  WorldState<Current>().segments = _segments;
  _isCollected = true;
}

void Road::Init() {
  if (_isInitialized) return;
  SingletonDestructible::Init();
  Collect();
  // The crossroads come first, as the pathfinder reads the links of the edges when it is
  // constructed.
  for (CrossRoad& crossRoad : _crossRoads) crossRoad.Init();
  for (RoadSegment& segment : _segments) {
    for (Side side : {Side::Left, Side::Right}) {
      // Gives the segment with id 3 the indices 4 for its left edge and 5 for its right one. The
      // pathfinder relies on these pairs and on the index being the place in _segmentEdges.
      segment.Edge(side).indexInRoad = static_cast<int>(_segmentEdges.size());
      _segmentEdges.push_back(&segment.Edge(side));
    }
  }
  _roadPathfinder = RoadPathFinder(_segmentEdges);
  _isInitialized = true;
}

void Road::OnBeforeDestroy() {
  // Another road may have published its segments since; those must stay.
  if (Current& current = WorldState<Current>(); current.segments.data() == _segments.data()) current = {};
}

RoadSegment* Road::FindSegment(std::string_view name) {
  for (RoadSegment& segment : WorldState<Current>().segments)
    if (segment.name == name) return &segment;
  return nullptr;
}

// The right edge is the end of a segment for whoever drives along it, the left edge for whoever
// drives against it.
const CrossRoad* Road::GetNextCrossRoad(const RoadSegment& segment, bool inverseDirection) {
  return (inverseDirection ? segment.LeftEdge() : segment.RightEdge()).crossRoad;
}

// The best of a segment's lanes, when it is strictly better than `best`. `score` gives a lane's distance from its
// closest point.
template <class Score>
static void FindBetterLane(const RoadSegment& segment, const Vec3& position, bool withUnuseful, Score score,
                           float& best, Road::PositionOnSpline& found) {
  for (const RoadLane& lane : segment.Lanes()) {
    if (!lane.IsUseful() && !withUnuseful) continue;
    const SplineCurve::Closest closest = lane.GetClosestPoint(position);
    const float value = score(closest.point);
    // Strict, so among equally good lanes the first one stays. `best` carries over from segment to
    // segment, which makes the result the best of them all.
    if (value >= best) continue;
    best = value;
    found = {&lane, closest.distance, segment.Id()};
  }
}

Road::PositionOnSpline Road::FindClosestLane(const Vec3& position, float radius, bool withUnuseful) {
  PositionOnSpline found;
  // Compared with squared distances, which saves the roots. With a radius of 5 the limit is 25; a
  // lane 3 m away lowers it to 9. A lane at exactly the radius isn't found.
  float best = radius * radius;
  for (const RoadSegment& segment : EnabledSegments())
    FindBetterLane(
        segment, position, withUnuseful,
        [&](const CurvePointFast& point) { return LengthSquared(point.position - position); }, best, found);
  return found;
}

Road::PositionOnSpline Road::FindClosestLaneWithDirectionSnapping(const Vec3& position, const Vec3& forward,
                                                                  float radius, float maxAnglePenalty,
                                                                  bool withUnuseful) {
  // Scaled so that a right angle costs the full penalty. With a penalty of 4, a lane 3 m away at
  // 45 degrees scores 3 + 2 = 5 and loses to a parallel one at 4.5 m. Both directions have to be
  // of unit length; the limit of 1 below keeps rounding from pushing the cosine out of the range
  // of acos.
  const float penaltyPerRadian = maxAnglePenalty * degreesPerRadian / 90;
  PositionOnSpline found;
  // Leaves room for the penalty, so that a lane near the radius isn't lost for its angle. The
  // radius itself is checked on the plain distance.
  float best = radius + maxAnglePenalty;
  auto score = [&](const CurvePointFast& point) {
    const float distance = Distance(point.position, position);
    if (distance > radius) return std::numeric_limits<float>::infinity();
    // Driving against a lane costs as little as driving with it.
    return distance + penaltyPerRadian * std::acos(std::min(std::fabs(Dot(point.Forward(), forward)), 1.0f));
  };
  for (const RoadSegment& segment : EnabledSegments())
    FindBetterLane(segment, position, withUnuseful, score, best, found);
  return found;
}

Road::PositionOnSpline Road::FindClosestLaneOnSegment(const Vec3& position, const RoadSegment& segment) {
  // The segment's id is set even if no lane is found, so test the lane and not the id.
  PositionOnSpline found{nullptr, 0, segment.Id()};
  float best = std::numeric_limits<float>::infinity();
  FindBetterLane(
      segment, position, false,
      [&](const CurvePointFast& point) { return LengthSquared(point.position - position); }, best, found);
  return found;
}

float Road::GetDistanceTo(const RoadPosition& from, const RoadPosition& to, bool logErrors) {
  return GetDistanceTo(from, RoadPositionStatic::GetCurrentLane(to), to.splineParameter, false, logErrors);
}

// Adds up the rest of the start segment, the whole segments between and the part of the target up
// to the position. From 70 on a segment of 100 m, over one of 50 m, to 20 on the target makes 30 +
// 50 + 20 = 100.
float Road::GetDistanceTo(const RoadPosition& from, const RoadLane& target, float splinePosition,
                          bool logPath, bool logErrors) {
  const RoadLane& start = RoadPositionStatic::GetCurrentLane(from);
  if (start.IsVoid() || target.IsVoid()) return unreachable;
  // Within one segment no path is looked up, and a target behind counts like one ahead.
  if (start.segment == target.segment) return std::fabs(splinePosition - from.splineParameter);
  if (!start.rightEdge || !target.leftEdge) return unreachable;

  const auto path = GetPathTo(*start.rightEdge->segmentEdge, *target.leftEdge->segmentEdge);
  if (path.empty()) {
    const std::pair<int, int> segments{start.segment->Id(), target.segment->Id()};
    // Remembers just the latest pair: asking for it again logs nothing, but after another missing
    // pair it is reported anew.
    if (std::exchange(WorldState<Current>().lastMissingWay, segments) != segments && logErrors)
      LogError("Can't find path from segment {0} to segment {1}", start.segment->name, target.segment->name);
    return unreachable;
  }

  if (logPath) LogInfo("=== Path found:");
  float between = 0;
  const RoadSegment* counted = nullptr;
  // The path from A over B to C reads C left, B right, B left, A right. The last entry belongs to
  // the start and is left out, the target's segment is skipped, and `counted` keeps B from being
  // added for both its edges.
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    const RoadSegment* segment = path[i]->segment;
    if (segment == counted || segment == target.segment) continue;
    counted = segment;
    // The first lane stands for the whole segment, as it does in the pathfinder's weights.
    const float length = segment->Lanes().front().Length();
    between += length;
    if (logPath)
      LogInfo("{0}. {1} : distance = {2}. Total distance = {3}", i, segment->name, length, between);
  }
  const float rest = start.segment->Lanes().front().Length() - from.splineParameter;
  if (logPath) {
    LogInfo("Distance from start: {0}. Total distance = {1}", splinePosition, between + splinePosition);
    LogInfo("Distance from current to EOS: {0}. Total distance = {1}", rest, between + splinePosition + rest);
  }
  return between + splinePosition + rest;
}

float Road::GetDistanceTo(const RoadSegmentEdge& target) {
  const Ref<Road> road = Instance();
  return road ? road->_roadPathfinder.GetDistanceTo(target) : unreachable;
}

std::span<const RoadSegmentEdge* const> Road::GetPathTo(const RoadSegmentEdge& start,
                                                        const RoadSegmentEdge& target) {
  const Ref<Road> road = Instance();
  return road ? road->_roadPathfinder.GetPathTo(start, target) : std::span<const RoadSegmentEdge* const>();
}

static Vec3 GetPositionFromLane(const RoadLane& lane, float splinePosition) {
  const std::vector<SplineSurface>& surfaces = lane.segment->Surfaces();
  if (surfaces.empty()) return lane.GetPositionOnSpline(splinePosition).position;
  // Lanes run along the borders of the surfaces. With two surfaces, lanes 0 and 1 take the near
  // border of their own surface, and lane 2 takes the far border of the last one.
  return lane.indexInSegment < static_cast<int>(surfaces.size())
             ? surfaces[lane.indexInSegment].EvaluatePosition(splinePosition, 0)
             : surfaces.back().EvaluatePosition(splinePosition, 1);
}

std::vector<Vec3> Road::GetPointsPathTo(const RoadLane& start, float startSplinePosition,
                                        const RoadLane& target, float targetSplinePosition, float step) {
  // Written as a negation so that NaN is refused too; a step of zero would never end the loop in
  // `fill`.
  if (!(step > 0)) throw std::invalid_argument("FillPathPoints: Step can't less or equal than zero!");
  std::vector<Vec3> points;
  if (start.IsVoid() || target.IsVoid()) return points;

  float cursor = startSplinePosition;
  // With a step of 10, a lane of 25 m gets points at 0, 10 and 20; the cursor ends at 30, so the
  // next lane starts at 5.
  auto fill = [&](const RoadLane& lane, float length) {
    for (; cursor < length; cursor += step) points.push_back(GetPositionFromLane(lane, cursor));
    cursor -= length;  // the spacing carries over into the next lane
  };
  // A target ahead on the same segment needs no path. One that is level or behind can only be
  // reached by leaving the segment and coming round to its left edge.
  if (start.segment != target.segment || targetSplinePosition <= startSplinePosition) {
    if (!start.rightEdge || !target.leftEdge) return points;
    const auto path = GetPathTo(*start.rightEdge->segmentEdge, *target.leftEdge->segmentEdge);
    if (path.empty()) return points;
    // The right edge of each segment that is driven to its end.
    for (int i = static_cast<int>(path.size()) - 1; i >= 0; i -= 2) {
      const std::vector<RoadLane>& lanes = path[i]->segment->Lanes();
      // The middle lane is followed even on the start segment, whichever lane the start is on. Of
      // four lanes it is the one with index 2.
      const RoadLane& middle = lanes[lanes.size() / 2];
      fill(middle, middle.Length());
    }
  }
  // The target's segment is followed on the target lane itself. The target position gets no point
  // of its own, since `fill` stops short of the length.
  fill(target, targetSplinePosition);
  return points;
}

}  // namespace zr
