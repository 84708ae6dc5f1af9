/*
 * Affine matrix product, heading angle and random draw with exclusions, independent of each other.
 */
#include "foundation/maths/math_utils.h"

#include <algorithm>
#include <vector>

#include "platform/core/log.h"
#include "platform/maths/random.h"

namespace zr {

Matrix MatrixMultiply4x3(const Matrix& lhs, const Matrix& rhs) {
  Matrix result;
  for (int column = 0; column < 4; column++)
    for (int row = 0; row < 3; row++) {
      result.m[column][row] = lhs.m[0][row] * rhs.m[column][0] + lhs.m[1][row] * rhs.m[column][1] +
                              lhs.m[2][row] * rhs.m[column][2];
      // Columns 0 to 2 are directions, so only the fourth takes up the translation of lhs.
      if (column == 3) result.m[column][row] += lhs.m[3][row];
    }
  return result;
}

float Angle(Vec2 direction) {
  // Passing x before y measures from the y axis: (1, 0) gives 90.
  float degrees = std::atan2(direction.x, direction.y) * degreesPerRadian;
  if (direction.x < 0) degrees += 360;
  return degrees < 360 ? degrees : 0;  // a tiny negative x rounds up to 360
}

int RandomRangeWithExceptions(int low, int high, std::span<const int> exclude) {
  if (high < low) {
    LogError("(RandomUtils) The rangeMin is greater than the rangeMax.");
    return low;
  }
  std::vector<int> candidates;
  // The 64-bit counter can pass high even when high is the largest int, so the loop ends.
  for (int64_t value = low; value <= high; value++)
    if (std::ranges::find(exclude, value) == exclude.end()) candidates.push_back(static_cast<int>(value));
  Random& random = Random::Shared();
  // The upper bound of Range is exclusive, so the size itself is never drawn as an index.
  if (!candidates.empty()) return candidates[random.Range(0, static_cast<int>(candidates.size()))];
  LogError("(RandomUtils) Exclusive values leave no options for randomness.");
  return random.Range(low, high + 1);
}

}  // namespace zr
