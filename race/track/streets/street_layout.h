#pragma once

namespace zr {

class Track;

// Turns a track's streets into segments, puts the grid on the first street and the finish line on the last, and
// furnishes them. A street with a short cut becomes three segments: "NAME", "NAME bend" and "NAME cut". Throws
// TrackError when a street is too short for its bends, leads straight back or crosses another one.
void LayOutStreets(Track& track);

}  // namespace zr
