#pragma once

#include <span>
#include <string>

#include "race/track/track.h"

namespace zr {

// What has become of a street. Lengths are metres.
struct LaidStreet {
  struct Branch {
    std::string segment;  // empty: the street has no short cut
    float length = 0;
  };
  // Metres before a fork in which the road is as wide as both branches, so that cars can choose one and drive straight on.
  static constexpr float forkApproach = 60;

  const Track::Street* street = nullptr;
  float straight = 0;  // from its segment's start to the bend or fork
  float length = 0;    // of its segment
  float inside = 1;    // the side towards which it bends: 1 right, -1 left
  Branch bend, cut;
  float noseSide = 0;  // from the road's middle to the nose of the fork, to the right positive
};

// Adds what every route needs for all kinds of races: ramps, lap markers, zones, pick-ups, props, gates, goals,
// challenges and tasks. The same streets always get the same objects.
void FurnishStreets(Track& track, std::span<const LaidStreet> streets);

}  // namespace zr
