#pragma once

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

// A colour that closes in from the edges of the picture. Radii are in half screens from its centre.
struct VignetteParams {
  float beginRadius = 0;
  float expandRadius = 0;  // from where it begins to where it is full
  Color color{0, 0, 0, 0};

  // The radii go on beyond t = 0..1, the colour does not.
  static VignetteParams Lerp(const VignetteParams& a, const VignetteParams& b, float t) {
    return {(1 - t) * a.beginRadius + t * b.beginRadius, (1 - t) * a.expandRadius + t * b.expandRadius,
            zr::Lerp(a.color, b.color, t)};
  }

  static void Describe(FieldTable& table) {
    table.Field("beginRadius", &VignetteParams::beginRadius)
        .Field("expandRadius", &VignetteParams::expandRadius);
    table.Field("color", &VignetteParams::color);
  }
};

}  // namespace zr
