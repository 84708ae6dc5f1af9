#pragma once

#include <memory>

#include "platform/drawing/meshes/mesh.h"
#include "race/track/track.h"
#include "race/track/track_places.h"

namespace zr {

class RoadSegment;

// The meshes that are drawn out along a segment of road, in the coordinates of the track. Their sections name the
// materials "road", "kerb" and "wall", or those of other surfaces; texture coordinates are metres (across, along).
std::shared_ptr<Mesh> BuildRoadMesh(const RoadSegment& segment, RoadSurfaceType type);
std::shared_ptr<Mesh> BuildBorderMesh(const RoadSegment& segment,
                                      Wall::SurfaceType type);  // kerbs, lines and walls
// What cars meet at the border: far higher than the wall that is seen.
std::shared_ptr<Mesh> BuildBarrierMesh(const RoadSegment& segment);

// Rises ever more steeply, so that cars are not thrown at its foot. Of the material "ramp".
std::shared_ptr<Mesh> BuildRampMesh(const Track::Ramp& ramp, const TrackPlaces::Place& place);
// A chequered band across the road, in coordinates of its own. Of the material "finish_line".
std::shared_ptr<Mesh> BuildFinishLineMesh(float width);

}  // namespace zr
