/*
 * Turns distances along a curve into points, and positions or cross-sections back into distances.
 * Because the points are evenly spaced, one multiplication turns a distance into an index, and the
 * searches use the same spacing to jump over points that cannot matter. NarrowDown is the coarse
 * search behind FindClosestPointOnSpline and FindInvertedClosestPointOnSpline, and Between blends
 * two stored points into one result. Queries need at least one point and keep nothing between
 * calls, while Reverse rewrites the points in place.
 */
#include "race/track/spline_curve.h"

#include <algorithm>
#include <cmath>

#include "platform/core/log.h"
#include "rendering/codecs/quaternion_compressor.h"

namespace zr {

namespace {

// The share isn't held to 0..1: GetPointByDistanceUnsafe passes negative ones, down to just above
// -1, to run on before the start.
CurvePointFast Between(const CurvePoint& a, const CurvePoint& b, float t) {
  // Neighbours mostly share their packed rotation.
  const Quat rotation = a.HasRotationOf(b) ? a.Rotation() : BlendRotations(a.Rotation(), b.Rotation(), t);
  return {rotation, LerpUnclamped(a.position, b.position, t)};
}

}  // namespace

CurvePoint::CurvePoint(const Vec3& position, const Quat& rotation)
    : position(position), _rotationCompressed(QuaternionCompressor::Compress(rotation)) {}

Quat CurvePoint::Rotation() const { return QuaternionCompressor::Decompress(_rotationCompressed); }

// The size is read from _points because `points` has been moved from by then. Counting at least 2
// keeps the divisor from reaching zero for an empty list or a single point. 101 points on 50 m
// give pieces of 0.5 m.
SplineCurve::SplineCurve(std::vector<CurvePoint> points, float length)
    : _points(std::move(points)),
      _length(length),
      _segmentLength(length / static_cast<float>(std::max<size_t>(_points.size(), 2) - 1)),
      _segmentLengthInv(1 / _segmentLength) {}

void SplineCurve::Reverse() {
  std::reverse(_points.begin(), _points.end());
  // Swapping the order alone would leave forward pointing against the new direction. Multiplied
  // from the right, the half turn acts in each point's own frame, so up stays as it was.
  const Quat halfTurn{0, 1, 0, 0};  // about its own up axis
  for (CurvePoint& point : _points) point = {point.position, point.Rotation() * halfTurn};
}

CurvePointFast SplineCurve::GetPointByDistanceUnsafe(float distance) const {
  const float place = distance * _segmentLengthInv;
  const bool atStart = !(place > -1);
  if (atStart || place >= static_cast<float>(LastIndex())) {
    const CurvePoint& end = atStart ? _points.front() : _points.back();
    return {end.Rotation(), end.position};
  }
  // The cast cuts towards zero: place 2.25 is piece 2 with share 0.25, and place -0.5 is piece 0
  // with share -0.5. Places from the last index on were handled above, so i + 1 exists.
  const int i = static_cast<int>(place);
  return Between(_points[i], _points[i + 1], place - static_cast<float>(i));
}

CurvePointFast SplineCurve::GetPointByDistance(float distance) const {
  return GetPointByDistanceUnsafe(std::max(distance, 0.0f));
}

// Cuts the range down from the end that lies farther away.
SplineCurve::Narrowed SplineCurve::NarrowDown(const Vec3& position) const {
  // Metres along the curve from point i to the foot of the position on the line to the next point.
  auto project = [&](int i) {
    const Vec3& from = _points[i].position;
    return ProjectPointOnLine(from, (_points[i + 1].position - from) * _segmentLengthInv, position);
  };
  int best = 0, low = 0, high = LastIndex();
  Narrowed found{};
  // Each round drops about 40 percent at the farther end rather than half, which leaves room for a
  // closest point somewhat past the middle: 0..100 becomes 0..60 or 40..100. From a range of two
  // or more the rounding takes off at least one point, so the loop ends. It runs at least once, so
  // the squared distance is set for very short curves too.
  do {
    const float atLow = LengthSquared(position - _points[low].position);
    const float atHigh = LengthSquared(position - _points[high].position);
    const float range = static_cast<float>(high - low);
    if (atLow < atHigh) {
      best = low;
      found.squaredDistance = atLow;
      high = low + static_cast<int>(range * 0.6f);
    } else {
      best = high;
      found.squaredDistance = atHigh;
      low += static_cast<int>(std::ceil(range * 0.4f));
    }
  } while (high - low >= 2);

  bool isSettled = false;
  // The foot may lie on either side of the stored point. The piece that starts there is tried
  // first; a foot before point 0 stays negative, as there is no earlier piece.
  if (best < LastIndex() - 1) {
    const float along = project(best);
    found.distance = _segmentLength * static_cast<float>(best) + along;
    isSettled = along >= 0 && !(best >= 1 && along > _segmentLength);
  }
  // With best 5, pieces of 0.5 m and the foot 0.125 m before that point on a straight: 4 * 0.5 +
  // 0.375 = 2.375 m.
  if (!isSettled && best > 0)
    found.distance = _segmentLength * static_cast<float>(best - 1) + project(best - 1);
  return found;
}

SplineCurve::Closest SplineCurve::FindClosestPointOnSpline(const Vec3& position) const {
  const Narrowed narrowed = NarrowDown(position);
  const float place = narrowed.distance * _segmentLengthInv;
  const int piece = ToInt(place);
  // Past the end both indices clamp to the last point, so the point stays there while the returned
  // distance runs on.
  const CurvePoint& nearest = _points[std::clamp(piece, 0, LastIndex())];
  const CurvePoint& next = _points[std::clamp(piece + 1, 0, LastIndex())];
  const float share = place - static_cast<float>(piece);
  return {{BlendRotations(nearest.Rotation(), next.Rotation(), share),
           Lerp(nearest.position, next.position, share)},
          narrowed.distance,
          narrowed.squaredDistance};
}

SplineCurve::Nearest SplineCurve::FindClosestPointOnSplineNew(const Vec3& position,
                                                              float searchDistance) const {
  const int last = LastIndex();
  auto squared = [&](int i) { return LengthSquared(position - _points[std::clamp(i, 0, last)].position); };
  auto distance = [&](int i) { return std::sqrt(squared(i)); };
  int best = distance(0) > distance(last) ? last : 0;
  float radius = std::min({distance(0), distance(last), searchDistance});
  for (int start = 0; last > 0;) {
    // The first point within the radius, from where the search stands.
    int entry = start;
    // A point 5 m away with a radius of 3 m and pieces of 0.5 m rules out the next three points,
    // so the walk jumps by four. Moving by at least one keeps it from standing still.
    while (entry <= last && distance(entry) > radius)
      entry += std::max(ToInt((distance(entry) - radius) * _segmentLengthInv), 1);
    // The last one: ever smaller steps, forward inside the sphere and back outside of it.
    int outlet = last;
    if (entry <= last) {
      int at = entry;
      // For a radius of 10 m and pieces of 0.5 m the steps are about 18 points, then 16, and so on
      // until they fall below 2. `outlet` keeps the latest probe outside the sphere, or the last
      // index if there was none.
      for (float factor = 0.9f;;) {
        const int step = std::clamp(ToInt(factor * radius * _segmentLengthInv), -last, last);
        at = std::min(at + step, last);
        if (std::abs(step) < 2) break;
        const bool isInside = distance(at) < radius;
        if (!isInside) outlet = at;
        factor = std::fabs(factor) * (isInside ? 0.9f : -0.9f);
      }
    }
    const bool isStretch = entry <= last && outlet > entry;
    if (!isStretch) entry = 0, outlet = last;
    // Starting over here loses nothing. After the first round the radius is the distance of the
    // best point so far: the entry of a stretch lies within it, and a walk over the whole curve
    // meets the old best again.
    best = entry;
    for (int i = entry + 1; i <= outlet; ++i)
      if (squared(i) < squared(best)) best = i;
    radius = distance(best);
    start = outlet;
    if (!isStretch || start >= last) break;
  }

  Nearest found{{_points[best].Rotation(), _points[best].position},
                _segmentLength * static_cast<float>(best),
                squared(best),
                best};
  const bool hasBefore = best > 0, hasBehind = best < last;
  // Also the way out for a single point: `squared` clamps both indices to it, so the division
  // below is never reached.
  if (hasBefore == hasBehind && squared(best - 1) == squared(best + 1)) return found;
  const int neighbour =
      !hasBehind || (hasBefore && squared(best - 1) < squared(best + 1)) ? best - 1 : best + 1;
  const Vec3 way = _points[neighbour].position - _points[best].position;
  const float share = Clamp01(Dot(position - _points[best].position, way) / LengthSquared(way));
  found.point = Between(_points[best], _points[neighbour], share);
  found.squaredDistance = LengthSquared(position - found.point.position);
  // The share counts from `best` towards the neighbour, hence the sign: best 10, neighbour 9,
  // share 0.25 and pieces of 0.5 m give 5 - 0.125 = 4.875 m.
  found.distance += static_cast<float>(neighbour - best) * share * _segmentLength;
  return found;
}

float SplineCurve::FindInvertedClosestPointOnSplineConservative(const CurvePointFast& from,
                                                                float radius) const {
  const Plane plane{from.position, from.Forward()};
  const int last = LastIndex();
  float found = -1;
  auto offer = [&](const Vec3& point, float distance) {
    const float away = LengthSquared(point - from.position);
    // Each hit tightens the radius, so a later one can replace it only by being nearer. A hit
    // exactly at the radius is refused, so callers have to allow a little more.
    if (away >= radius * radius) return;
    radius = std::sqrt(away);
    found = distance;
  };
  for (int i = 0; i < last; ++i) {
    const Vec3 &a = _points[i].position, &b = _points[i + 1].position;
    const float before = plane.Distance(a), behind = plane.Distance(b);
    const float nearest = std::min(std::fabs(before), std::fabs(behind));
    const float place = static_cast<float>(i);
    // The loop's own ++i adds the one taken off here: 3.25 m from the plane with pieces of 0.5 m
    // moves on by 5 + 1 points.
    if (nearest > _segmentLength) {
      // The plane is at least this many points away.
      i += std::max(static_cast<int>(nearest * _segmentLengthInv), 1) - 1;
    } else if (std::fabs(before) < 0.0001f && std::fabs(behind) < 0.0001f) {
      // The whole piece lies in the plane, where the share below would divide by almost nothing,
      // so its nearer end stands for it.
      const bool first = LengthSquared(a - from.position) < LengthSquared(b - from.position);
      offer(first ? a : b, _segmentLength * (first ? place : place + 1));
    } else if ((before >= 0 && behind <= 0) || (before <= 0 && behind >= 0)) {
      const float share = -before / (behind - before);
      offer(a * (1 - share) + b * share, (place + share) * _segmentLength);
    }
  }
  if (found >= 0) return found;
  const bool atStart = LengthSquared(_points.front().position - from.position) <
                       LengthSquared(_points.back().position - from.position);
  return atStart ? 0 : _length;
}

bool SplineCurve::FindInvertedClosestPointOnSpline(const CurvePointFast& from, float radius,
                                                   CurvePointFast& found, float& distance) const {
  const Plane plane{from.position, from.Forward()};
  const int last = LastIndex();
  auto fromPlane = [&](int i) { return plane.Distance(_points[std::clamp(i, 0, last)].position); };

  // Walk towards the plane from the closest point.
  const float closest = NarrowDown(from.position).distance;
  // `before` stays -1 until a step is taken. The walk runs only strictly between the ends, so
  // starting on the first or last point leads to the false result below.
  int at = std::clamp(ToInt(closest * _segmentLengthInv), 0, last), before = -1;
  float rest = fromPlane(at);
  const float restBefore = fromPlane(at - 1), restBehind = fromPlane(at + 1);
  // The plane lies back towards the start if it separates this point from the previous one, or if
  // it separates neither neighbour and the previous one is nearer to it.
  const bool isBehind =
      rest * restBefore < 0 || (rest * restBehind >= 0 && std::fabs(restBefore) < std::fabs(restBehind));
  const int direction = isBehind ? -1 : 1;
  bool isMet = false;
  while (at >= 1 && at < last && !isMet) {
    const float here = fromPlane(at);
    if (std::fabs(here) > radius) break;
    isMet = rest * here < 0;
    if (isMet) break;
    if (std::fabs(here) > std::fabs(rest)) {
      LogError("something gone wrong");
      break;
    }
    // At 3.25 m in front of the plane, pieces of 0.5 m allow 6 points without passing it. Only the
    // smallest step, one point, can pass it, so a change of sign places the plane on the piece
    // just walked.
    const int next = at + direction * std::clamp(ToInt(here * _segmentLengthInv), 1, 100);
    isMet = next < 1;
    if (isMet) break;
    before = at;
    at = next;
    rest = here;
  }
  if (!isMet) at = before;
  if (at < 0) {
    const bool isEnd = closest > _length * 0.5f;
    const CurvePoint& end = isEnd ? _points.back() : _points.front();
    found = {end.Rotation(), end.position};
    distance = isEnd ? _length : 0;
    return false;
  }

  // The tangent there, where it passes nearest to the line across the road.
  const int first = std::clamp(isBehind ? at : at - 1, 0, last), second = std::clamp(first + 1, 0, last);
  const CurvePoint& start = _points[first];
  const Vec3 across = from.Right(), tangent = start.Rotation() * Vec3::Forward(),
             way = from.position - start.position;
  // Solves for the nearest places of two lines, one along the tangent and one sideways through
  // `from`. At a right angle the cosine is 0 and what remains is the plain projection Dot(tangent,
  // way).
  const float cosine = Dot(across, tangent), square = 1 - cosine * cosine;
  Vec3 crossing;
  if (square != 0)
    crossing = start.position + tangent * ((Dot(tangent, way) - cosine * Dot(across, way)) / square);
  else
    LogError("we must not be here!");
  const float along = Distance(crossing, start.position);
  distance = along + _segmentLength * static_cast<float>(first);
  found = Between(start, _points[second], along * _segmentLengthInv);
  return true;
}

std::optional<Vec3> SplineCurve::LineLineIntersection(const Vec3& linePoint1, const Vec3& lineVec1,
                                                      const Vec3& linePoint2, const Vec3& lineVec2) {
  // `across` is perpendicular to both lines, so its product with `way` vanishes when they lie in
  // one plane. For unit directions its squared length is the squared sine of their angle: 0.0001
  // is about 0.6 degrees.
  const Vec3 way = linePoint2 - linePoint1, across = Cross(lineVec1, lineVec2);
  const float squared = LengthSquared(across);
  if (std::fabs(Dot(way, across)) >= 0.0001f || squared <= 0.0001f) return {};
  // A line through the origin along x and one through (3, -2, 0) along y: both crosses point along
  // z, the product is 3, and they meet at (3, 0, 0).
  return linePoint1 + lineVec1 * (Dot(Cross(way, lineVec2), across) / squared);
}

}  // namespace zr
