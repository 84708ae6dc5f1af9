#pragma once

#include <optional>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

float Duration(const Curve& curve);  // from the first key to the last; 0 without keys

// Where a rising curve that starts at time 0 reaches the value.
float GetTimeByValue(const Curve& curve, float value, int iterations = 16);
// Where any curve first reaches the value, between two keys that lie on either side of it or at a key. None, with an
// error, when no keys do.
std::optional<float> FindTimeByValue(const Curve& curve, float value, float precision,
                                     int maxIterations = 32);

// A curve that several things share.
struct AnimationCurveAsset : Asset {
  Curve curve;

  float Evaluate(float time) const { return curve.Evaluate(time); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
