/*
 * Turns a stretch of spline into a horizontal chord with samples along it, so that a query needs
 * one projection and one interpolation between two samples. The constructor fixes the chord first,
 * because BuildCache places and measures the samples by it. Both kinds of query reduce their input
 * to a segment parameter and meet in GetExactPosition, which checks the tolerance.
 */
#include "race/track/curves/linear_part.h"

#include <algorithm>

#include "race/track/curves/node_spline.h"

namespace zr {

LinearPart::LinearPart(float segmentStart, float segmentEnd, const NodeSpline& spline,
                       const UpdateHeight& hmap)
    : _segmentStart(segmentStart), _segmentEnd(segmentEnd), _a(spline.Position(segmentStart)) {
  constexpr float tolerance = 0.25f;  // metres
  constexpr float epsilonWithoutLength = 0.0025f;
  _v = spline.Position(segmentEnd) - _a;
  _v.y = 0;
  _norm = Normalized(Vec3{-_v.z, 0, _v.x});
  _c = -Dot(_a, _norm);
  _l2 = LengthSquared(_v);
  _l = Length(_v);
  // The tolerance is the same in metres for every chord that has a length: 10 m gives 0.025, and
  // 0.1 m gives 2.5.
  _epsilon = _l > 0 ? tolerance / _l : epsilonWithoutLength;
  BuildCache(spline, std::max(1, ToInt(_l)), hmap, segmentStart);
}

// Each search starts at the sample before, so the samples never go backwards.
void LinearPart::BuildCache(const NodeSpline& spline, int steps, const UpdateHeight& hmap, float from) {
  _steps = steps;
  _cellSize = 1 / static_cast<float>(steps);
  const Vec3 cell = _v / static_cast<float>(steps);
  _points.clear();
  for (int i = 0; i <= steps; ++i) {
    from = spline.ClosestParameter(_a + cell * static_cast<float>(i), searchIterations, from, _segmentEnd,
                                   searchStep);
    const Vec3 point = spline.Position(from);
    _points.push_back({hmap ? hmap(point) : point, spline.Tangent(from), Distance(point), from});
  }
  // A parameter at or just past 1 reads the sample after the last, so one more must exist. Its
  // param stays 0.
  _points.push_back({_points.back().p, _points.back().t, _points.back().d});
}

void LinearPart::SetSafetyExtensionPoint(const PointInfo& point) {
  // The sideways distance is measured anew, because point.d refers to the next part's chord.
  _points.back() = {point.p, point.t, Distance(point.p)};
}

bool LinearPart::GetExactPosition(float segmentParam, float& distance, Vec3& position, Vec3& tangent) const {
  if (!IsValidInEpsilon(segmentParam)) return false;
  GetExactPositionUnsafe(segmentParam, distance, position, tangent);
  return true;
}

void LinearPart::GetExactPositionUnsafe(float segmentParam, float& distance, Vec3& position,
                                        Vec3& tangent) const {
  const auto steps = static_cast<float>(_steps);
  // On a chord of a few centimetres the tolerance is wider than a cell.
  const int cell = std::clamp(ToInt(steps * segmentParam), 0, _steps);
  // With 10 steps, 0.32 gives cell 3 and share 0.2, and 1.02 gives cell 10 and share 0.2 towards
  // the extension point.
  const float share = (segmentParam - _cellSize * static_cast<float>(cell)) * steps;
  const PointInfo &from = _points[cell], &to = _points[cell + 1];
  position = Lerp(from.p, to.p, share);
  tangent = Lerp(from.t, to.t, share);
  distance -= from.d;
}

bool LinearPart::GetPositionOnSpline(const Vec3& point, float& distance, Vec3& position, Vec3& tangent,
                                     float& segmentParam) const {
  // The chord's values are written first, so they remain when GetExactPosition refuses the
  // parameter.
  distance = Distance(point);
  position = OnChordPlane(point);
  segmentParam = GetParam(point);
  tangent = _points[segmentParam > 0 ? _steps : 0].t;
  return GetExactPosition(segmentParam, distance, position, tangent);
}

bool LinearPart::GetPositionOnSpline(float splinePosition, Vec3& position, Vec3& tangent,
                                     float& segmentParam) const {
  // InitInternalCaches must have run; until then the factor is 0 and each position gives parameter
  // 0. In a part from 0.2 to 0.6, 0.3 gives 0.25.
  segmentParam = (splinePosition - _segmentStart) * _invSegmentLength;
  float distance = 0;
  return GetExactPosition(segmentParam, distance, position, tangent);
}

size_t LinearPart::GetHashCode() const {
  size_t hash = std::hash<int>()(_steps);
  for (const float value : {_norm.x, _norm.y, _norm.z, _a.x, _a.y, _a.z, _v.x, _v.y, _v.z, _c, _l2, _l,
                            _cellSize, Originallength(), _segmentStart, _segmentEnd, _invSegmentLength})
    hash ^= std::hash<float>()(value);
  return hash;
}

}  // namespace zr
