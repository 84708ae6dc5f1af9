/*
 * Builds lanes, surfaces and edges from a segment's curves and answers simple questions about
 * them. Init has to run once the curves are complete, because lanes refer to them by address.
 * VoidLane supplies a stand-alone lane for queries that find none.
 */
#include "race/track/road_segment.h"

#include <algorithm>

#include "race/track/cross_road.h"
#include "race/track/road.h"

namespace zr {

int RoadSegmentEdge::GetIndexLinkSegment(const RoadSegmentEdge& edge) const {
  const auto found = std::find(linkSegments.begin(), linkSegments.end(), &edge);
  return found == linkSegments.end() ? -1 : static_cast<int>(found - linkSegments.begin());
}

// Far away from every track, and never freed: it is compared by address until the process ends.
const RoadLane& RoadLane::VoidLane() {
  static RoadSegment& segment = *[] {
    auto* built = new RoadSegment;
    built->name = "VoidSegment";
    built->fastSplines.emplace_back(
        std::vector<CurvePoint>{{{100000, 0, 0}, Quat()}, {{110000, 0, 0}, Quat()}}, 10000.0f);
    built->Init(-1);
    auto* crossRoad = new CrossRoad;
    crossRoad->name = built->name;
    // The crossroad joins the segment's own two ends.
    crossRoad->ends = {{built->name, Side::Left}, {built->name, Side::Right}};
    crossRoad->Collect({built, 1});
    crossRoad->Init();
    return built;
  }();
  return segment.Lanes().front();
}

// Looks at one lane only: a neighbour that is not useful gives null, and the lane beyond it is not
// tried.
const RoadLane* RoadLane::Neighbour(int step, bool onlyUseful) const {
  const int index = indexInSegment + step;
  if (index < 0 || index >= static_cast<int>(segment->Lanes().size())) return nullptr;
  const RoadLane& lane = segment->Lanes()[index];
  return onlyUseful && !lane.IsUseful() ? nullptr : &lane;
}

// Call it once, as a second call would append the lanes again. Four curves give four lanes and
// three surfaces; a single curve gives no surface.
void RoadSegment::Init(int id) {
  _id = id;
  for (size_t i = 0; i < fastSplines.size(); ++i)
    _lanes.emplace_back(*this, fastSplines[i], static_cast<int>(i));
  for (size_t i = 0; i + 1 < fastSplines.size(); ++i)
    _surfaces.emplace_back(fastSplines[i], fastSplines[i + 1]);
  for (Side side : {Side::Left, Side::Right}) {
    Edge(side).side = side;
    Edge(side).segment = this;
  }
}

// `offset` counts for the right end only; the left one is always the curve's start.
Vec3 RoadSegment::GetEdgePosition(Side side, float offset) const {
  const SplineCurve& curve = fastSplines.front();
  return curve.GetPointByDistance(side == Side::Left ? 0 : curve.Length() - offset).position;
}

Vec3 RoadSegment::MapForward() const {
  return mapForward == Vec3::Zero() ? -Vec3::Up() : Normalized(mapForward);
}

RoadSegment* RoadSegmentRef::Segment() const { return Road::GetSegmentByIndex(segmentId); }

}  // namespace zr
