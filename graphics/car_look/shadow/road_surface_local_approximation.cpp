/*
 * Solves a least-squares fit for the four factors of the road height. One pass over the points
 * sums the normal equations, Gauss-Jordan elimination leaves a diagonal, and dividing each
 * right-hand side by its diagonal entry gives the factors.
 */
#include "graphics/car_look/shadow/road_surface_local_approximation.h"

#include <algorithm>
#include <limits>

namespace zr {

float RoadSurfaceLocalApproximation::BuildFromPoints(std::span<const Vec3> points) {
  constexpr int size = 4;
  constexpr double smallestPivot = 1e-6;
  double equations[size][size + 1] = {};  // the right-hand sides last
  for (const Vec3& point : points) {
    const double x = point.x, zz = static_cast<double>(point.z) * point.z;
    const double terms[] = {x * zz, (1 - x) * zz, x, 1 - x, point.y};
    for (int row = 0; row < size; ++row)
      for (int column = 0; column <= size; ++column) equations[row][column] += terms[row] * terms[column];
  }
  // Normal equations are positive semi-definite, so elimination needs no exchange of rows.
  for (int pivot = 0; pivot < size; ++pivot) {
    // With every x at 0.5 the terms for x and 1 - x coincide and a pivot shrinks to about 0;
    // returning here leaves splineFactors as they were.
    if (equations[pivot][pivot] < smallestPivot) return std::numeric_limits<float>::infinity();
    for (int row = 0; row < size; ++row) {
      const double factor = row == pivot ? 0 : equations[row][pivot] / equations[pivot][pivot];
      for (int column = 0; column <= size; ++column)
        equations[row][column] -= factor * equations[pivot][column];
    }
  }
  const auto solved = [&](int row) { return static_cast<float>(equations[row][size] / equations[row][row]); };
  splineFactors = {solved(0), solved(1), solved(2), solved(3)};
  // These are the heights at (x, z) = (0, 0), (1, 1) and (0, 1).
  const auto [lowest, highest] = std::minmax({B2(), A1() + B1(), A2() + B2()});
  return highest - lowest;
}

}  // namespace zr
