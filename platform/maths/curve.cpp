/*
 * Builds curves from keys or points and evaluates them as cubic Hermite pieces. Each factory ends
 * in the constructor and so in SetKeys, which sorts by time. Evaluate depends on that order for
 * its binary search.
 */
#include "platform/maths/curve.h"

#include <algorithm>
#include <cmath>

namespace zr {

void CurveKey::Describe(FieldTable& table) {
  table.Field("time", &CurveKey::time)
      .Field("value", &CurveKey::value)
      .Field("inTangent", &CurveKey::inTangent)
      .Field("outTangent", &CurveKey::outTangent);
}

void Curve::Describe(FieldTable& table) { table.Field("keys", &Curve::_keys); }

Curve::Curve(std::vector<CurveKey> keys) { SetKeys(std::move(keys)); }

Curve Curve::Constant(float value) { return Curve({{0, value, 0, 0}}); }

Curve Curve::Linear(float time0, float value0, float time1, float value1) {
  // Keys at the same time have no slope between them; 0 avoids the division by zero.
  float slope = time1 == time0 ? 0 : (value1 - value0) / (time1 - time0);
  return Curve({{time0, value0, slope, slope}, {time1, value1, slope, slope}});
}

Curve Curve::Lines(const std::vector<Vec2>& points) {
  std::vector<CurveKey> keys;
  for (Vec2 point : points) keys.push_back({point.x, point.y});
  // Sorted by the constructor first, so the slopes below join neighbours in time, whatever the
  // order of the points.
  Curve curve(std::move(keys));
  for (size_t i = 1; i < curve._keys.size(); ++i) {
    CurveKey &from = curve._keys[i - 1], &to = curve._keys[i];
    from.outTangent = to.inTangent =
        to.time == from.time ? 0 : (to.value - from.value) / (to.time - from.time);
  }
  return curve;
}

Curve Curve::Smooth(std::vector<Vec2> points) {
  std::sort(points.begin(), points.end(), [](Vec2 a, Vec2 b) { return a.x < b.x; });
  std::vector<CurveKey> keys;
  for (size_t i = 0; i < points.size(); ++i) {
    // An end point stands in for its own missing neighbour, which makes the slope there one-sided:
    // (0,0), (1,2), (2,0) get slopes 2, 0 and -2.
    Vec2 before = points[i > 0 ? i - 1 : 0], after = points[std::min(i + 1, points.size() - 1)];
    float slope = after.x == before.x ? 0 : (after.y - before.y) / (after.x - before.x);
    keys.push_back({points[i].x, points[i].y, slope, slope});
  }
  return Curve(std::move(keys));
}

void Curve::SetKeys(std::vector<CurveKey> keys) {
  _keys = std::move(keys);
  // Stable, so keys at the same time keep their given order and form a jump from the first one's
  // value to the last one's.
  std::stable_sort(_keys.begin(), _keys.end(),
                   [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

float Curve::Evaluate(float time) const {
  if (_keys.empty()) return 0;
  // Negated so that a not-a-number time ends here too; the search below would return the end for
  // it.
  if (!(time > _keys.front().time)) return _keys.front().value;
  if (time >= _keys.back().time) return _keys.back().value;
  // The checks above leave a key on either side of time, with a.time <= time < b.time, so span is
  // above 0.
  auto next = std::upper_bound(_keys.begin(), _keys.end(), time,
                               [](float t, const CurveKey& k) { return t < k.time; });
  const CurveKey &a = next[-1], &b = *next;
  // An infinite tangent would turn the sum below into infinity or not-a-number.
  if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;
  // Tangents are slopes per unit of time, while t runs from 0 to 1, hence the factor span.
  float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent +
         (3 * t2 - 2 * t3) * b.value + (t3 - t2) * span * b.inTangent;
}

}  // namespace zr
