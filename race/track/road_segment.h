#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/maths/maths.h"
#include "race/track/road_surface_type.h"
#include "race/track/spline_curve.h"
#include "race/track/spline_surface.h"

namespace zr {

class CrossRoad;
class RoadLane;
class RoadSegment;

// The ends of a segment: it runs from its left edge to its right one.
enum class Side : uint8_t { Left, Right };

// One end of a segment and where a car may go from there.
class RoadSegmentEdge {
 public:
  Side side = Side::Left;
  RoadSegment* segment = nullptr;
  int indexInRoad = -1;  // in Road::SegmentEdges()
  int indexInCrossRoad = -1;
  const CrossRoad* crossRoad = nullptr;              // none where the road ends
  const RoadSegmentEdge* firstSegment = nullptr;     // the crossroad's first other edge
  const RoadSegmentEdge* defaultSegment = nullptr;   // where a car goes that makes no choice
  std::vector<const RoadSegmentEdge*> linkSegments;  // all ways on, the default one first

  int GetIndexLinkSegment(const RoadSegmentEdge& edge) const;  // -1 when absent
};

// One lane of a segment. `VoidLane` stands for no lane; queries answer it in place of none.
class RoadLane {
 public:
  using Node = std::vector<const RoadLane*>;  // the lanes whose ends meet at one point of a crossroad
  struct Edge {
    const RoadLane* lane = nullptr;
    const RoadSegmentEdge* segmentEdge = nullptr;
    std::shared_ptr<const Node> node;
    int indexInNode = 0;
  };

  RoadLane(RoadSegment& segment, const SplineCurve& fastSpline, int indexInSegment)
      : segment(&segment), fastSpline(&fastSpline), indexInSegment(indexInSegment) {}

  static const RoadLane& VoidLane();
  bool IsVoid() const { return this == &VoidLane(); }

  RoadSegment* segment;
  const SplineCurve* fastSpline;
  int indexInSegment;
  std::optional<Edge> leftEdge, rightEdge;  // links at the segment's start and end
  bool isCrossRoadLane = false;             // its segment is a branch of a crossroad

  bool IsUseful() const { return fastSpline->isUseful; }
  bool IsWaySide() const { return fastSpline->isWayside; }
  float Length() const { return fastSpline->Length(); }
  const RoadLane* LeftLane() const { return Neighbour(-1, true); }  // useful ones only; null at the side
  const RoadLane* RightLane() const { return Neighbour(1, true); }
  const RoadLane* LeftLaneIgnoreUseful() const { return Neighbour(-1, false); }
  const RoadLane* RightLaneIgnoreUseful() const { return Neighbour(1, false); }
  const Vec3& LeftEdgePosition() const { return fastSpline->Points().front().position; }
  const Vec3& RightEdgePosition() const { return fastSpline->Points().back().position; }
  SplineCurve::Closest GetClosestPoint(const Vec3& position) const {
    return fastSpline->FindClosestPointOnSpline(position);
  }
  CurvePointFast GetPositionOnSpline(float distance) const {
    return fastSpline->GetPointByDistance(distance);
  }

 private:
  const RoadLane* Neighbour(int step, bool onlyUseful) const;
};

// A stretch of road between two crossroads: lanes side by side and a surface between each two of them. Part of the
// Road, at a fixed address while that lives.
class RoadSegment {
 public:
  std::string name;                      // unique within a track; sorted by bytes it gives the id
  bool isImpassable = false;             // for obstacle cars
  Vec3 mapForward;                       // direction in which the minimap looks at it; zero: straight down
  std::vector<SplineCurve> fastSplines;  // the lanes from left to right

  void Init(int id);  // builds lanes and surfaces; the segment stays where it is from now on

  int Id() const { return _id; }  // 1-based; -1 for the void segment
  const std::vector<RoadLane>& Lanes() const { return _lanes; }
  std::vector<RoadLane>& Lanes() { return _lanes; }
  // Surface i: between lanes i and i + 1.
  const std::vector<SplineSurface>& Surfaces() const { return _surfaces; }
  const RoadSegmentEdge& LeftEdge() const { return _edges[0]; }
  const RoadSegmentEdge& RightEdge() const { return _edges[1]; }
  RoadSegmentEdge& Edge(Side side) { return _edges[static_cast<int>(side)]; }

  RoadSurfaceType surfaceType = RoadSurfaceType::None;  // of the collider registered last, see RoadSurface

  // Switched off for this race: no search finds it. Marks add up.
  bool IsDisabled() const { return _disabledMarks > 0; }
  void MarkDisabled() { ++_disabledMarks; }
  void UnmarkDisabled() { --_disabledMarks; }

  // On the first lane, `offset` metres before its end.
  Vec3 GetEdgePosition(Side side, float offset = 0) const;
  Vec3 MapForward() const;  // of unit length

 private:
  int _id = -1;
  std::vector<RoadLane> _lanes;
  std::vector<SplineSurface> _surfaces;
  RoadSegmentEdge _edges[2];
  int _disabledMarks = 0;
};

// A segment by id, as it travels and is stored. 0 and less name none.
struct RoadSegmentRef {
  int32_t segmentId = -1;

  RoadSegmentRef() = default;
  explicit RoadSegmentRef(int32_t id) : segmentId(id) {}
  RoadSegmentRef(const RoadSegment* segment) : segmentId(segment ? segment->Id() : -1) {}
  RoadSegment* Segment() const;

  bool operator==(const RoadSegmentRef&) const = default;
  bool operator==(const RoadSegment* segment) const { return Segment() == segment; }
};

}  // namespace zr

template <>
struct std::hash<zr::RoadSegmentRef> {
  size_t operator()(const zr::RoadSegmentRef& ref) const { return static_cast<size_t>(ref.segmentId); }
};
