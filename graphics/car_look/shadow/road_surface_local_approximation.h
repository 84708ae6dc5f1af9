#pragma once

#include <span>

#include "platform/maths/maths.h"

namespace zr {

// The road below a car as height = a1 * x * z² + a2 * (1 - x) * z² + b1 * x + b2 * (1 - x): a parabola along z that
// changes evenly from the edge at x = 0 to that at x = 1.
struct RoadSurfaceLocalApproximation {
  Vec4 splineFactors;

  float A1() const { return splineFactors.x; }
  float A2() const { return splineFactors.y; }
  float B1() const { return splineFactors.z; }
  float B2() const { return splineFactors.w; }

  // Fits the points by least squares and returns how far the heights at three corners lie apart. Where the points don't
  // determine a surface, that is infinite and the factors stay.
  float BuildFromPoints(std::span<const Vec3> points);
};

}  // namespace zr
