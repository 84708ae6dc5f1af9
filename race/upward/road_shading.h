#pragma once

#include <optional>

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

struct RoadPosition;

// The light that has been baked along the road, answered by whoever loads a track's baked shading.
class RoadShading {
 public:
  class Absent;
  virtual ~RoadShading() = default;

  // None off the road, and on a segment without baked shading.
  virtual std::optional<Color> SampleLight(const RoadPosition& position) const = 0;
};

class RoadShading::Absent : public RoadShading {
  std::optional<Color> SampleLight(const RoadPosition&) const override { return {}; }
};

}  // namespace zr
