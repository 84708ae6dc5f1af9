#pragma once

#include <functional>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

class NodeSpline;

// A nearly straight stretch of a node spline, as its horizontal chord and a sample for each metre of that. A position is
// located with one projection onto the chord. The segment parameter is 0 at the chord's start and 1 at its end. Sideways
// distances are metres, positive on the left. The chord must have a length.
class LinearPart {
 public:
  struct PointInfo {
    Vec3 p, t;        // the spline's point and its unit tangent
    float d = 0;      // sideways from the chord
    float param = 0;  // the spline position
  };
  using UpdateHeight = std::function<Vec3(const Vec3&)>;  // corrects a sample; may be empty

  // How an authored spline is searched for its nearest point.
  static constexpr int searchIterations = 100;
  static constexpr float searchStep = 0.01f;

  std::vector<int> concurents;  // the parts of the same spline that overlap this one

  LinearPart(float segmentStart, float segmentEnd, const NodeSpline& spline, const UpdateHeight& hmap);
  void BuildCache(const NodeSpline& spline, int steps, const UpdateHeight& hmap, float from);
  // Takes the next part's second sample, so that interpolation follows the spline a little beyond the end.
  void SetSafetyExtensionPoint(const PointInfo& point);
  void InitInternalCaches() { _invSegmentLength = 1 / Originallength(); }

  float SegmentStart() const { return _segmentStart; }  // spline positions
  float SegmentEnd() const { return _segmentEnd; }
  float Originallength() const { return _segmentEnd - _segmentStart; }
  const std::vector<PointInfo>& Points() const { return _points; }
  const PointInfo& SegmentStartP() const { return _points.front(); }
  const PointInfo& SegmentEndP() const { return _points.back(); }  // the extension point
  Vec3 Dir() const { return _v / _l; }

  float ToGlobalPosition(float localPosition) const {
    return Lerp(_segmentStart, _segmentEnd, localPosition);
  }
  float Distance(const Vec3& point) const { return Dot(point, _norm) + _c; }  // sideways from the chord
  float GetParam(const Vec3& point) const { return Dot(OnChordPlane(point) - _a, _v) / _l2; }
  bool IsValidInEpsilon(float param) const { return -_epsilon <= param && param < 1 + _epsilon; }
  bool GetParamWithCheck(const Vec3& point, float& segmentParam) const {
    return IsValidInEpsilon(segmentParam = GetParam(point));
  }

  // The cached point at a segment parameter. `distance` comes in measured from the chord, and leaves measured from the
  // spline. The checked form answers false beyond the tolerance and then writes nothing.
  bool GetExactPosition(float segmentParam, float& distance, Vec3& position, Vec3& tangent) const;
  void GetExactPositionUnsafe(float segmentParam, float& distance, Vec3& position, Vec3& tangent) const;
  // Locates a point. When it lies beyond the part, this answers false with values that are measured on the chord.
  bool GetPositionOnSpline(const Vec3& point, float& distance, Vec3& position, Vec3& tangent,
                           float& segmentParam) const;
  // The cached point at a spline position. Beyond the part it answers false and writes only the parameter.
  bool GetPositionOnSpline(float splinePosition, Vec3& position, Vec3& tangent, float& segmentParam) const;

  size_t GetHashCode() const;

 private:
  Vec3 OnChordPlane(const Vec3& point) const { return point - _norm * Distance(point); }

  float _segmentStart, _segmentEnd;
  Vec3 _a, _v;            // the chord's start and its horizontal vector
  Vec3 _norm;             // to the chord's left, of unit length
  float _c = 0;           // puts the chord at the distance 0
  float _l2 = 0, _l = 0;  // the chord's squared length, and its length
  float _epsilon = 0;     // tolerance of the segment parameter at both ends
  int _steps = 1;         // cells between the samples
  float _cellSize = 1;    // as a segment parameter
  float _invSegmentLength = 0;
  std::vector<PointInfo> _points;  // the samples, and the extension point
};

}  // namespace zr
