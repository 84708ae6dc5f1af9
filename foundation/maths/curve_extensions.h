#pragma once

#include <optional>
#include <string>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

float Duration(const Curve& curve);  // from the first key to the last; 0 without keys

// Returns the time at which a rising curve that starts at time 0 reaches the value.
float GetTimeByValue(const Curve& curve, float value, int iterations = 16);
// Returns the first time at which a curve of any shape reaches the value. Logs an error and returns nothing if no key
// or pair of keys encloses the value.
std::optional<float> FindTimeByValue(const Curve& curve, float value, float precision,
                                     int maxIterations = 32);

// For the log: its duration in seconds and its keys.
std::string ToCustomString(const Curve& curve);

// A curve that several things share.
struct AnimationCurveAsset : Asset {
  Curve curve;

  float Evaluate(float time) const { return curve.Evaluate(time); }
  float GetTimeByValue(float value) const { return zr::GetTimeByValue(curve, value); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
