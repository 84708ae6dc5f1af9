/*
 * Works out where cars, respawns, ramps and the finish line stand on a built road. Find checks the
 * track's contents first and then turns the file's distances into places: SegmentWith refuses a
 * stretch that leaves its segment, and PlaceOn reads position and rotation from the lane surface.
 * Refuse throws, so the first problem ends the search and no half-filled result gets out. On gives
 * single places by the same route, with the track taken from the current road.
 */
#include "race/track/track_places.h"

#include <algorithm>
#include <array>
#include <set>

#include "platform/core/format.h"
#include "platform/core/json.h"
#include "race/track/road.h"
#include "race/track/track.h"

namespace zr {

// Metres straight across between the surface's two sides, 0 and 1. It is measured anew at each
// distance, so the width may change along a segment.
static float LaneDistance(const RoadSegment& segment, float distance) {
  const SplineSurface& surface = segment.Surfaces().front();
  return Distance(surface.EvaluatePosition(distance, 0), surface.EvaluatePosition(distance, 1));
}

// `side` is measured from the road's middle to the right.
static TrackPlaces::Place PlaceOn(const RoadSegment& segment, float distance, float side) {
  const SplineSurface& surface = segment.Surfaces().front();
  // The surface counts from 0 to 1 across. With sides 10 m apart, 2 m to the right gives 0.7, and
  // no offset gives the middle, 0.5.
  const CurvePointFast point = surface.Evaluate(distance, 0.5f + side / LaneDistance(segment, distance));
  return {point.position, point.rotation, segment.Id()};
}

// Both ends may touch the segment's own. Refuse has to throw, since the code after the first check
// uses the segment. For a single point, callers pass the same distance twice.
static const RoadSegment& SegmentWith(const Track& track, std::string_view what, const std::string& name,
                                      float from, float to) {
  const RoadSegment* segment = Road::FindSegment(name);
  if (!segment)
    track.Refuse(Format("The {0} lies on segment '{1}', which the track doesn't have", what, name));
  if (from < 0 || to > segment->Lanes().front().Length())
    track.Refuse(Format("Segment '{0}': the {1} would begin or end beyond it", name, what));
  return *segment;
}

// Only by the file's shape: its components may be those of higher layers, which tools don't have.
static void CheckTemplate(const Track& track, const std::string& path) {
  if (!Resources::Exists(path + ".json")) track.Refuse(Format("There is no template '{0}'", path));
  try {
    const Json file = Json::Parse(*Resources::ReadFile(path + ".json"));
    if (!file.Has("template") && !file.Has("components") && !file.Has("children"))
      track.Refuse(Format("'{0}' isn't a template", path));
  } catch (const JsonError& error) {
    track.Refuse(Format("The template '{0}' can't be read: {1}", path, error.what()));
  }
}

static void CheckContents(const Track& track) {
  constexpr int mostInRow = 200;
  std::set<std::string> templates;
  for (const Track::Object& line : track.objects) {
    if (std::ranges::count(Track::groups, line.group) == 0)
      track.Refuse(Format("There is no group '{0}' for '{1}'", line.group, line.templatePath));
    if (line.count < 1 || line.count > mostInRow)
      track.Refuse(Format("A row of '{0}' has {1} of them: 1 to {2} are possible", line.templatePath,
                          line.count, mostInRow));
    // Negative spacing makes a row run backwards, so its ends are sorted before the check: 4
    // objects from 50 m at -5 m reach -15 m and need the stretch from 35 to 50 m.
    const float reach = line.spacing * static_cast<float>(line.count - 1);
    SegmentWith(track, line.templatePath, line.segment, line.distance + std::min(reach, 0.0f),
                line.distance + std::max(reach, 0.0f));
    // The set lets a template's file be read once, however many rows use it.
    if (templates.insert(line.templatePath).second) CheckTemplate(track, line.templatePath);
  }
  if (std::ranges::count(track.landmarks, nullptr, &Track::Landmark::mesh) > 0)
    track.Refuse("A landmark has no mesh");
}

// Close together, so that a wreck costs its driver time and hardly any way. None lies on a ramp or at a junction.
static void AddRespawns(const Track& track, const RoadSegment& segment,
                        std::vector<TrackPlaces::Place>& places) {
  constexpr float first = 15, spacing = 35, fromEnd = 25, fromRamp = 5;  // metres
  // A segment of 100 m gets respawns at 15 and 50 m, since 85 isn't below 75. One of 40 m or less
  // gets none.
  for (float distance = first; distance < segment.Lanes().front().Length() - fromEnd; distance += spacing) {
    // A ramp of 10 m that begins at 60 m rules out distances between 55 and 75 m. A ramp on an
    // unknown segment matches nothing here; Find refuses it afterwards.
    const bool isOnRamp = std::ranges::any_of(track.ramps, [&](const Track::Ramp& ramp) {
      return Road::FindSegment(ramp.segment) == &segment && distance > ramp.distance - fromRamp &&
             distance < ramp.distance + ramp.length + fromRamp;
    });
    if (!isOnRamp) places.push_back(PlaceOn(segment, distance, 0));
  }
}

TrackPlaces::Place TrackPlaces::On(std::string_view what, const std::string& segment, float distance,
                                   float side) {
  const Track& track = *Road::Instance()->track;
  return PlaceOn(SegmentWith(track, what, segment, distance, distance), distance, side);
}

TrackPlaces TrackPlaces::Find(const Track& track) {
  constexpr float rowLength = 7, firstRow = 6;  // metres
  // Shares of the road's width from its middle. In four files nobody starts within a nitro's reach of a rear bumper.
  constexpr std::array files{-0.12f, 0.36f, -0.36f, 0.12f};
  CheckContents(track);
  if (track.gridSize < 1) track.Refuse("The grid has no places");
  TrackPlaces places;
  // Must agree with the loop below, whose last car stands exactly this far behind the start: 8
  // cars need 6 + 7 * 7 / 2 = 30.5 m.
  const float gridLength = firstRow + rowLength * static_cast<float>(track.gridSize - 1) / 2;
  const RoadSegment& start = SegmentWith(track, "starting grid", track.startSegment,
                                         track.startDistance - gridLength, track.startDistance);
  const RoadSegment& finish =
      SegmentWith(track, "finish line", track.finishSegment, track.finishDistance, track.finishDistance);
  // Distances can be compared only within one segment, as each segment counts from its own start.
  if (&start == &finish && track.startDistance > track.finishDistance)
    track.Refuse(
        Format("Segment '{0}': the grid can't stand behind the finish line on its segment", start.name));
  places.finish = PlaceOn(finish, track.finishDistance, 0);
  places.finishWidth = LaneDistance(finish, track.finishDistance) + 2 * Track::laneInset;
  for (int i = 0; i < track.gridSize; ++i) {
    // Half a row per car staggers the pairs: 6, 9.5, 13 and 16.5 m behind the start. The fifth car
    // gets the first one's file again, 14 m behind it.
    const float distance = track.startDistance - firstRow - rowLength * static_cast<float>(i) / 2;
    const float side = files[static_cast<size_t>(i) % files.size()] * LaneDistance(start, distance);
    places.grid.push_back(PlaceOn(start, distance, side));
  }
  // Indices begin at 1, and the first one without a segment ends the loop.
  for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id)
    AddRespawns(track, *segment, places.respawns);
  for (const Track::Ramp& ramp : track.ramps)
    places.ramps.push_back(
        PlaceOn(SegmentWith(track, "ramp", ramp.segment, ramp.distance, ramp.distance + ramp.length),
                ramp.distance, ramp.side));
  return places;
}

}  // namespace zr
