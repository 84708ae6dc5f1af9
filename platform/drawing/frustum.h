#pragma once

#include <array>

#include "platform/maths/maths.h"

namespace zr {

// The space that a camera sees, as six planes that face inwards.
class Frustum {
 public:
  explicit Frustum(const Matrix& worldToClip) {
    const auto& m = worldToClip.m;
    for (int i = 0; i < 6; ++i) {
      const int row = i / 2;
      const float sign = i % 2 ? -1.0f : 1.0f;
      _planes[i] = {m[0][3] + sign * m[0][row], m[1][3] + sign * m[1][row], m[2][3] + sign * m[2][row],
                    m[3][3] + sign * m[3][row]};
    }
  }

  // May be true for a box just outside a corner.
  bool Sees(const Bounds& box) const {
    for (const Vec4& p : _planes) {
      const float reach =
          std::fabs(p.x) * box.extents.x + std::fabs(p.y) * box.extents.y + std::fabs(p.z) * box.extents.z;
      if (p.x * box.center.x + p.y * box.center.y + p.z * box.center.z + p.w + reach < 0) return false;
    }
    return true;
  }

 private:
  std::array<Vec4, 6> _planes;
};

}  // namespace zr
