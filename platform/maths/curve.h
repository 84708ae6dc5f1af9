#pragma once

#include <vector>

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

struct CurveKey {
  float time = 0, value = 0;
  float inTangent = 0, outTangent = 0;  // slopes; infinity holds the left value up to the next key

  static void Describe(FieldTable& table);
};

// A cubic curve through keys with tangents. Outside its keys it holds the end values; without keys it is 0.
class Curve {
 public:
  Curve() = default;
  explicit Curve(std::vector<CurveKey> keys);  // in any order
  static Curve Constant(float value);
  static Curve Linear(float time0, float value0, float time1, float value1);
  static Curve Lines(const std::vector<Vec2>& points);  // straight from one to the next
  static Curve Smooth(std::vector<Vec2> points);        // tangents follow the neighbours

  float Evaluate(float time) const;
  float Duration() const { return _keys.empty() ? 0 : _keys.back().time - _keys.front().time; }
  const std::vector<CurveKey>& Keys() const { return _keys; }  // in ascending time
  void SetKeys(std::vector<CurveKey> keys);

  static void Describe(FieldTable& table);  // a list of keys

 private:
  std::vector<CurveKey> _keys;
};

}  // namespace zr
