#pragma once

#include "platform/maths/maths.h"

// Colours as amounts of light: every operator works on all four channels, and nothing is clamped.

namespace zr {

inline Color operator+(const Color& a, const Color& b) {
  return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}
inline Color operator-(const Color& a, const Color& b) {
  return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
}
inline Color operator*(const Color& a, const Color& b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}
inline Color operator*(const Color& c, float factor) { return c * Color{factor, factor, factor, factor}; }

// 0 gives the grey of the same luminance, 1 the colour itself, and more a stronger one. Alpha stays.
inline Color Saturate(const Color& color, float saturation) {
  const float luminance = 0.2126f * color.r + 0.7152f * color.g + 0.0722f * color.b;
  return LerpUnclamped(Color{luminance, luminance, luminance, color.a}, color, saturation);
}

}  // namespace zr
