#pragma once

#include <optional>

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

// Where on the road network of the race a point lies.
class RoadPlaces {
 public:
  struct Place {
    int segmentId;
    float splineParameter;  // metres along the closest lane
    float lanePosition;     // that lane's index, plus the point's interpolation across the surface there
  };

  class Absent;
  virtual ~RoadPlaces() = default;

  // Of the useful lanes.
  virtual std::optional<Place> FindClosest(const Vec3& position, float radius) const = 0;
};

class RoadPlaces::Absent : public RoadPlaces {
  std::optional<Place> FindClosest(const Vec3&, float) const override { return {}; }
};

}  // namespace zr
