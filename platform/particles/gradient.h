#pragma once

#include <vector>

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

struct GradientColorKey {
  float time = 0;  // 0..1
  Color color;     // its alpha is not used
  bool operator==(const GradientColorKey&) const = default;
  static void Describe(FieldTable& table);
};

struct GradientAlphaKey {
  float time = 0;  // 0..1
  float alpha = 1;
  bool operator==(const GradientAlphaKey&) const = default;
  static void Describe(FieldTable& table);
};

// A colour that changes over a time from 0 to 1. Colour and alpha have separate keys, so that one can be replaced
// without the other. Outside its keys it holds the end values; without keys it is opaque white.
//
// Content files give both kinds of keys at once: [[0, "#FFE080FF"], [0.6, "#FF4000C0"], [1, "#40404000"]].
class Gradient {
 public:
  Gradient() = default;
  Gradient(const Color& first, const Color& last);

  std::vector<GradientColorKey> colorKeys;  // in ascending time
  std::vector<GradientAlphaKey> alphaKeys;  // in ascending time

  Color Evaluate(float time) const;
  bool operator==(const Gradient&) const = default;

  static void Describe(FieldTable& table);
};

}  // namespace zr
