#pragma once

#include <algorithm>
#include <cmath>

namespace zr {

// Equal but for rounding: within a millionth, or a millionth of the larger value when that is more.
inline bool Approximately(float a, float b) {
  return std::fabs(a - b) <= 1e-6f * std::max({1.0f, std::fabs(a), std::fabs(b)});
}

}  // namespace zr
