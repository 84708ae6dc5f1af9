#pragma once

#include <memory>

#include "graphics/scenery/city_plan.h"

namespace zr {

class Land;
class RoadSegment;

// A segment of the road with the style that the city gives it.
struct StyledStreet {
  // The road from wall to wall at one distance.
  struct Section {
    Vec3 middle;
    Vec3 across;          // from the middle to the right wall
    Vec3 forward, right;  // level, of unit length

    float HalfWidth() const { return zr::Length(across); }
    // `side` is 1 on the right and -1 on the left; `offset` is metres outwards from that wall, and upwards.
    Vec3 Beside(float side, Vec2 offset) const {
      return middle + (across + right * offset.x) * side + Vec3::Up() * offset.y;
    }
  };

  const RoadSegment* segment = nullptr;
  CityPlan::Style style;

  float Length() const;  // metres
  Section At(float distance) const;

  // The style's strips, except where they would lie on one of the other streets.
  std::shared_ptr<Mesh> BuildStrips(const Land& land) const;
};

}  // namespace zr
