#pragma once

#include <limits>
#include <memory>
#include <ranges>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/core/world_state.h"
#include "platform/maths/maths.h"
#include "race/car/controller/road_position.h"
#include "race/track/cross_road.h"
#include "race/track/road_path_finder.h"
#include "race/track/road_segment.h"

namespace zr {

class Track;

// The road network of the race that is on: segments of parallel lanes, joined by crossroads. Cars, standings, AI,
// traffic, cameras and the minimap all say by it where something is. Built once from the scene's track; the ids
// travel in packets, so every peer has to build the same network. All queries are static and find nothing while
// there is no road.
class Road final : public SingletonDestructible<Road> {
 public:
  // --- settings ---
  std::shared_ptr<Track> track;
  float distanceToExtrapolate = 3;  // metres
  bool moveOnlyForward = true;

  // In place of a track, before Init.
  void SetNetwork(std::vector<RoadSegment> segments, std::vector<CrossRoad> crossRoads);

  // Makes the segments and the crossroads' ends known, for those who need them before Init. Does nothing the second time.
  void Collect();
  void Init() override;  // links them; does nothing the second time
  void OnBeforeDestroy() override;
  static void Describe(FieldTable& table);

  static constexpr std::string_view layerName = "Road";
  static int Layer();  // of road colliders
  static uint32_t LayerMask();

  // --- the network ---
  static RoadSegment* GetSegmentByIndex(int id) {  // null when there is none
    const std::span<RoadSegment> segments = WorldState<Current>().segments;
    return id > 0 && id <= std::ssize(segments) ? &segments[static_cast<size_t>(id - 1)] : nullptr;
  }
  static RoadSegment* FindSegment(std::string_view name);
  static int GetSegmentIndex(const RoadSegment& segment) { return segment.Id(); }
  const std::vector<CrossRoad>& CrossRoads() const { return _crossRoads; }
  // Left and right of each segment.
  const std::vector<RoadSegmentEdge*>& SegmentEdges() const { return _segmentEdges; }
  static const CrossRoad* GetNextCrossRoad(const RoadSegment& segment, bool inverseDirection);

  // --- the closest lane ---
  struct PositionOnSpline {
    const RoadLane* lane = nullptr;  // null when nothing was found
    float splinePosition = 0;        // metres along the lane
    int segmentId = -1;
    explicit operator bool() const { return lane != nullptr; }
  };
  static PositionOnSpline FindClosestLane(const Vec3& position, float radius, bool withUnuseful = false);
  // Lanes across the direction count as up to `maxAnglePenalty` metres farther away.
  static PositionOnSpline FindClosestLaneWithDirectionSnapping(const Vec3& position, const Vec3& forward,
                                                               float radius, float maxAnglePenalty,
                                                               bool withUnuseful = false);
  static PositionOnSpline FindClosestLaneOnSegment(const Vec3& position, const RoadSegment& segment);

  // --- ways along the road ---
  static constexpr float unreachable = std::numeric_limits<float>::max();
  // Metres that a car has to drive from one position to the other; unreachable when there is no way.
  static float GetDistanceTo(const RoadPosition& from, const RoadPosition& to, bool logErrors = false);
  static float GetDistanceTo(const RoadPosition& from, const RoadLane& target, float splinePosition,
                             bool logPath = false, bool logErrors = false);
  static float GetDistanceTo(const RoadSegmentEdge& target);  // from the edge whose ways were found last
  // From the target back to the start; empty when there is no way. Holds until the next call.
  static std::span<const RoadSegmentEdge* const> GetPathTo(const RoadSegmentEdge& start,
                                                           const RoadSegmentEdge& target);
  // A point every `step` metres.
  static std::vector<Vec3> GetPointsPathTo(const RoadLane& start, float startSplinePosition,
                                           const RoadLane& target, float targetSplinePosition, float step);

 private:
  // What the static queries read: the segments of the road that was collected last.
  struct Current {
    std::span<RoadSegment> segments;
    // Ids of the two segments; reported once, because whoever asks goes on asking.
    std::pair<int, int> lastMissingWay;
  };

  static auto EnabledSegments() {
    return std::span<const RoadSegment>(WorldState<Current>().segments) |
           std::views::filter([](const RoadSegment& segment) { return !segment.IsDisabled(); });
  }

  bool _isCollected = false;
  bool _isInitialized = false;
  std::vector<RoadSegment> _segments;
  std::vector<CrossRoad> _crossRoads;
  std::vector<RoadSegmentEdge*> _segmentEdges;
  RoadPathFinder _roadPathfinder;
};

}  // namespace zr
