#pragma once

#include <array>
#include <cstdint>

#include "platform/content/fields.h"

namespace zr {

// Where a car is on the road network: part of its simulated state, copied with it and moved by road tracing
// (race/track/). Plain data; segments are named by id so that it can travel.
struct RoadPosition {
  // Ids of the segments that the car prefers at the next crossroads, in order. Holds at most four.
  struct Preferred {
    std::array<uint8_t, 4> ids{};
    uint8_t count = 0;
    static void Describe(FieldTable& table) {
      table.Field("ids", &Preferred::ids).Field("count", &Preferred::count);
    }
    bool operator==(const Preferred&) const = default;
  };

  bool isInsideCrossroad = false;
  int32_t segmentId = -1;  // 1-based; -1 on no road
  int32_t laneIndex = 0;
  float laneInterpolator = 0;  // 0..1 between laneIndex and the next lane
  float splineParameter = 0;   // metres along the lane
  int32_t laneIndexDesired = 0;
  int32_t desiredCrossSegmentId = -1;  // segment chosen for the next crossroad
  Vec3 targetPosition;
  Vec3 targetForward = Vec3::Forward();
  Preferred preferredSegmentIds;

  float LanePosition() const { return static_cast<float>(laneIndex) + laneInterpolator; }
  bool operator==(const RoadPosition&) const = default;
  static void Describe(FieldTable& table);
};

}  // namespace zr
