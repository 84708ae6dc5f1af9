#include "race/track/track_places.h"

#include "platform/core/format.h"
#include "race/track/road.h"
#include "race/track/track.h"

namespace zr {

static float LaneDistance(const RoadSegment& segment, float distance) {
  const SplineSurface& surface = segment.Surfaces().front();
  return Distance(surface.EvaluatePosition(distance, 0), surface.EvaluatePosition(distance, 1));
}

// `side` is measured from the road's middle to the right.
static TrackPlaces::Place PlaceOn(const RoadSegment& segment, float distance, float side) {
  const SplineSurface& surface = segment.Surfaces().front();
  const CurvePointFast point = surface.Evaluate(distance, 0.5f + side / LaneDistance(segment, distance));
  return {point.position, point.rotation, segment.Id()};
}

static const RoadSegment& SegmentWith(std::string_view what, const std::string& name, float from, float to) {
  const RoadSegment* segment = Road::FindSegment(name);
  if (!segment)
    throw TrackError(Format("The {0} lies on segment '{1}', which the track doesn't have", what, name));
  if (from < 0 || to > segment->Lanes().front().Length())
    throw TrackError(Format("Segment '{0}': the {1} would begin or end beyond it", name, what));
  return *segment;
}

TrackPlaces::Place TrackPlaces::On(std::string_view what, const std::string& segment, float distance,
                                   float side) {
  return PlaceOn(SegmentWith(what, segment, distance, distance), distance, side);
}

TrackPlaces TrackPlaces::Find(const Track& track) {
  constexpr float rowLength = 7, firstRow = 6, fromMiddle = 2.6f;  // metres
  TrackPlaces places;
  const float gridLength = firstRow + rowLength * static_cast<float>(track.gridSize - 1) / 2;
  const RoadSegment& start =
      SegmentWith("starting grid", track.startSegment, track.startDistance - gridLength, track.startDistance);
  const RoadSegment& finish =
      SegmentWith("finish line", track.finishSegment, track.finishDistance, track.finishDistance);
  if (&start == &finish && track.startDistance > track.finishDistance)
    throw TrackError(
        Format("Segment '{0}': the grid can't stand behind the finish line on its segment", start.name));
  places.finish = PlaceOn(finish, track.finishDistance, 0);
  places.finishWidth = LaneDistance(finish, track.finishDistance) + 2 * Track::laneInset;
  for (int i = 0; i < track.gridSize; ++i) {
    const float behind = firstRow + rowLength * static_cast<float>(i) / 2;
    places.grid.push_back(
        PlaceOn(start, track.startDistance - behind, i % 2 == 0 ? -fromMiddle : fromMiddle));
  }
  for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id)
    for (float share : {0.1f, 0.7f})
      places.respawns.push_back(PlaceOn(*segment, segment->Lanes().front().Length() * share, 0));
  for (const Track::Ramp& ramp : track.ramps)
    places.ramps.push_back(
        PlaceOn(SegmentWith("ramp", ramp.segment, ramp.distance, ramp.distance + ramp.length), ramp.distance,
                ramp.side));
  return places;
}

}  // namespace zr
