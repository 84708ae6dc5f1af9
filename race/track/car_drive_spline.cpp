/*
 * Answers where a traffic car should be at a given time, from a short list of timed places.
 * AddPoint extends the list, FindLeg picks the two places around a time, and the getters
 * interpolate or measure between them. Places have to be added in rising order of time, because
 * the search takes neighbours as a leg.
 */
#include "race/track/car_drive_spline.h"

#include <cmath>

#include "platform/core/log.h"

namespace zr {

int CarDriveSpline::GetCapacityAvailable(float time) const {
  int later = 0;
  // Strictly later: with places due at 1, 2 and 3 s, time 2 leaves one.
  for (int i = 0; i < _points.Length(); ++i) later += _points[i].time > time;
  return later;
}

void CarDriveSpline::AddPoint(int segmentId, float splineParam, float fLane, float time,
                              const CurvePointFast& place) {
  // Two places at almost the same time would make a leg so short that GetSpeed gives absurd
  // values.
  if (std::fabs(GetLastSplinePoint().time - time) <= 0.01f) {
    LogError("Drive spline point time error");
    return;
  }
  _points.Add({segmentId, splineParam, fLane, place.position, place.rotation, time});
}

CarDriveSpline::Leg CarDriveSpline::FindLeg(float time) const {
  for (int i = 0; i + 1 < _points.Length(); ++i) {
    const SplinePoint &from = _points[i], &to = _points[i + 1];
    // The end is excluded, so a shared place belongs to the leg it starts, and the last place to
    // none. With places at 1, 2 and 4 s, time 3 gives the second leg with share 0.5. The condition
    // also rules out a division by zero.
    if (from.time <= time && time < to.time) return {&from, &to, (time - from.time) / (to.time - from.time)};
  }
  return {};
}

CarDriveSpline::Leg CarDriveSpline::NeedLeg(float time) const {
  const Leg leg = FindLeg(time);
  if (!leg.from) LogError("err");
  return leg;
}

Vec3 CarDriveSpline::GetPosition(float time) const {
  const Leg leg = NeedLeg(time);
  return leg.from ? Lerp(leg.from->position, leg.to->position, leg.share) : Vec3();
}

Quat CarDriveSpline::GetRotation(float time) const {
  const Leg leg = NeedLeg(time);
  return leg.from ? Slerp(leg.from->rotation, leg.to->rotation, leg.share) : Quat();
}

float CarDriveSpline::GetSpeed(float time) const {
  const Leg leg = NeedLeg(time);
  // Constant along a leg: 10 m in 0.5 s give 20.
  return leg.from ? Distance(leg.from->position, leg.to->position) / (leg.to->time - leg.from->time) : -1;
}

Vec3 CarDriveSpline::GetTangentSmooth(float time) const {
  const Leg leg = NeedLeg(time);
  return leg.from ? leg.to->position - leg.from->position : Vec3();
}

Vec3 CarDriveSpline::GetNormalDistance(float time, const Vec3& point) const {
  const Leg leg = NeedLeg(time);
  // Drops the part along the leg and keeps the sideways vector: for a leg along z from the origin,
  // the point (2, 0, 5) gives (2, 0, 0).
  return leg.from ? ProjectOnPlane(point - leg.from->position, leg.to->position - leg.from->position)
                  : Vec3();
}

}  // namespace zr
