#pragma once

#include "platform/content/resources.h"

namespace zr {

// A colour as hue (a share of the full turn), saturation and brightness, all 0..1.
struct HSBColor {
  float h = 0, s = 0, b = 0, a = 1;

  static HSBColor FromColor(const Color& color);
  Color ToColor() const;  // black for a hue above 1
};

// A colour that several things share.
struct ColorAsset : Asset {
  Color color;
  static void Describe(FieldTable& table) { table.Field("color", &ColorAsset::color); }
};

}  // namespace zr
