#pragma once

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

class Material;

// The S-shaped tone curve of the final compose. It leads from 0 at black to `brightness` at twice white.
struct HDRController {
  float position = 0;  // the input at which the curve is steepest
  float scale = 1;     // lower is steeper
  float brightness = 1;

  float cachedBrightness = 0;  // what the next Set uses; volumes overwrite it for one frame

  void Set(Material& material);
  // The shader maps x to z / (1 + exp(x * X + Y)) + W.
  static Vec4 GetConstantsSigmoid(float position, float scale, float range, float brightness);

  static void Describe(FieldTable& table);
};

}  // namespace zr
