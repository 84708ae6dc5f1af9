#pragma once

#include <bit>
#include <cmath>
#include <cstdint>

#include "platform/maths/maths.h"

// Whether numbers of two car states differ enough to be sent: by their bits, so that the receiver computes on with
// exactly the sender's numbers, or by more than can be seen.

namespace zr {

enum class FloatMatch { Close, Bits };

inline bool Differ(float a, float b, FloatMatch match) {
  return match == FloatMatch::Bits ? std::bit_cast<uint32_t>(a) != std::bit_cast<uint32_t>(b)
                                   : std::fabs(a - b) > 0.0001f;
}
inline bool Differ(const Vec3& a, const Vec3& b, FloatMatch match) {
  return Differ(a.x, b.x, match) || Differ(a.y, b.y, match) || Differ(a.z, b.z, match);
}
inline bool Differ(const Quat& a, const Quat& b, FloatMatch match) {
  return Differ(a.x, b.x, match) || Differ(a.y, b.y, match) || Differ(a.z, b.z, match) ||
         Differ(a.w, b.w, match);
}

}  // namespace zr
