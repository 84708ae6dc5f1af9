#pragma once

#include <cmath>
#include <cstdint>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

// One sample of a curve as it is stored: 16 bytes, because a track holds tens of thousands of them.
class CurvePoint {
 public:
  CurvePoint() = default;
  CurvePoint(const Vec3& position, const Quat& rotation);

  Vec3 position;
  bool HasRotationOf(const CurvePoint& other) const {
    return _rotationCompressed == other._rotationCompressed;
  }
  Quat Rotation() const;  // forward along the curve, up away from the road; exact to about 0.2 degrees

 private:
  uint32_t _rotationCompressed = 0;
};

struct CurvePointFast {
  Quat rotation;
  Vec3 position;

  // The axes of the rotation, written out: they are asked for all the time.
  Vec3 Forward() const {
    const Quat& q = rotation;
    return {2 * (q.x * q.z + q.y * q.w), 2 * (q.y * q.z - q.x * q.w), 1 - 2 * (q.x * q.x + q.y * q.y)};
  }
  Vec3 Up() const {
    const Quat& q = rotation;
    return {2 * (q.x * q.y - q.z * q.w), 1 - 2 * (q.x * q.x + q.z * q.z), 2 * (q.y * q.z + q.x * q.w)};
  }
  Vec3 Right() const {
    const Quat& q = rotation;
    return {1 - 2 * (q.y * q.y + q.z * q.z), 2 * (q.x * q.y + q.z * q.w), 2 * (q.x * q.z - q.y * q.w)};
  }
};

// Between two rotations that differ by less than half a turn: component by component along the shorter way, to unit
// length. Goes on beyond 0 and 1.
inline Quat BlendRotations(const Quat& a, const Quat& b, float t) {
  const auto dot = [](const Quat& p, const Quat& q) { return p.x * q.x + p.y * q.y + p.z * q.z + p.w * q.w; };
  const float cosine = dot(a, b);
  const float first = 1 - t, second = cosine < 0 ? -t : t;
  const Quat mixed{a.x * first + b.x * second, a.y * first + b.y * second, a.z * first + b.z * second,
                   a.w * first + b.w * second};
  if (std::fabs(cosine) < 0.999f) return Normalized(mixed);
  // So near to unit length that one step towards it is enough: no root, no division.
  const float factor = 1.5f - 0.5f * dot(mixed, mixed);
  return {mixed.x * factor, mixed.y * factor, mixed.z * factor, mixed.w * factor};
}

// The line of one road lane (or of traffic and traps): points at equal distances along it. Places on it are named by
// their distance from its start in metres, the spline parameter. Queries allocate nothing; they lean on the straight
// distance between neighbouring points never exceeding their spacing.
class SplineCurve {
 public:
  SplineCurve() = default;
  SplineCurve(std::vector<CurvePoint> points, float length);

  static constexpr float targetSegmentLength = 0.04f;  // spacing of a lane's points in metres

  bool isUseful = true;    // drivable; the others only bound surfaces
  bool isWayside = false;  // runs along the side of the road

  std::span<const CurvePoint> Points() const { return _points; }
  float Length() const { return _length; }
  float SegmentLength() const { return _segmentLength; }
  void Reverse();

  // --- by distance ---
  // The unchecked forms run on along the first piece for up to one spacing before the start.
  Vec3 SamplePositionByDistanceUnsafe(float distance) const {
    const float place = distance * _segmentLengthInv;
    if (!(place > -1)) return _points.front().position;  // also for what is no number
    if (place >= static_cast<float>(LastIndex())) return _points.back().position;
    const int i = static_cast<int>(place);
    return LerpUnclamped(_points[i].position, _points[i + 1].position, place - static_cast<float>(i));
  }
  CurvePointFast GetPointByDistanceUnsafe(float distance) const;
  CurvePointFast GetPointByDistance(float distance) const;  // held at the ends

  // --- by nearness ---
  struct Closest {
    CurvePointFast point;
    float distance = 0;  // along the curve; before the start and behind the end it runs on, it is not clamped
    float squaredOffset = 0;  // from the position to the nearest stored point, not to `point`
  };
  // Assumes that the curve comes near only once, which holds while it bends by less than half a turn.
  Closest FindClosestPointOnSpline(const Vec3& position) const;
  // The same without that assumption, for positions within the radius: it walks through all stretches that come near.
  struct Nearest {
    CurvePointFast point;
    float distance = 0;         // along the curve
    float squaredDistance = 0;  // from the position to `point`
    int index = 0;              // of the nearest stored point
  };
  Nearest FindClosestPointOnSplineNew(const Vec3& position, float searchDistance) const;

  // Where the curve crosses the plane through `from` across its forward axis, nearest to it and within the radius;
  // the nearer end of the curve when there is no such place. Gives the distance along the curve.
  float FindInvertedClosestPointOnSplineConservative(const CurvePointFast& from, float radius) const;
  // The same by the curve's tangent, starting at the closest point: quicker, and fit for places beside the curve only.
  // False, with the nearer end, when the plane isn't met within the radius.
  bool FindInvertedClosestPointOnSpline(const CurvePointFast& from, float radius, CurvePointFast& found,
                                        float& distance) const;

  // --- lines and planes; directions are of unit length ---
  struct Plane {
    Vec3 p, n;  // a point on it, and across it
    float d = -Dot(p, n);
    float Distance(const Vec3& point) const { return Dot(n, point) + d; }  // metres, positive in front
  };
  // Metres along the line to the foot of the point.
  static float ProjectPointOnLine(const Vec3& linePoint, const Vec3& lineVec, const Vec3& point) {
    return Dot(point - linePoint, lineVec);
  }
  // Where two lines meet; none when they are parallel or pass each other.
  static std::optional<Vec3> LineLineIntersection(const Vec3& linePoint1, const Vec3& lineVec1,
                                                  const Vec3& linePoint2, const Vec3& lineVec2);

 private:
  struct Narrowed {
    float distance;         // along the curve, not clamped
    float squaredDistance;  // to the stored point at which the search ended
  };
  Narrowed NarrowDown(const Vec3& position) const;
  int LastIndex() const { return static_cast<int>(_points.size()) - 1; }

  std::vector<CurvePoint> _points;
  float _length = 0;
  float _segmentLength = 0;  // metres between neighbouring points
  float _segmentLengthInv = 0;
};

}  // namespace zr
