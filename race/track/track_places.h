#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

class Track;

// Where things stand on a track whose road is built. Every place looks along the road.
struct TrackPlaces {
  struct Place {
    Vec3 position;
    Quat rotation;
    int segmentId = -1;
  };

  Place finish;                 // middle of the finish line
  float finishWidth = 0;        // of the road there, metres
  std::vector<Place> grid;      // first row first, two abreast and staggered
  std::vector<Place> respawns;  // along every segment
  std::vector<Place> ramps;     // lower edge of each ramp, in the track's order

  static TrackPlaces Find(const Track& track);  // throws TrackError when something can't stand there
  // Metres along the segment and from its middle to the right. `what` names the thing in the TrackError.
  static Place On(std::string_view what, const std::string& segment, float distance, float side);
};

}  // namespace zr
