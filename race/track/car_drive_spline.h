#pragma once

#include "foundation/containers/containers.h"
#include "platform/maths/maths.h"
#include "race/track/spline_curve.h"

namespace zr {

// The next stretch of a traffic car's route: places with the time at which the car is due there, straight lines between
// them. Holds a fixed number of places; a new one replaces the oldest. The server and every client build the same.
class CarDriveSpline {
 public:
  static constexpr int oldPointBufferLength = 2;  // places behind the car, on top of the capacity

  explicit CarDriveSpline(int capacity) : _points(capacity + oldPointBufferLength) {}

  struct SplinePoint {
    int segmentId = 0;
    float splineParam = 0;  // metres along the segment's surface
    float fLane = 0;        // lane index and the way to the next lane
    Vec3 position;
    Quat rotation;
    float time = 0;  // seconds
  };

  int GetCapacityAvailable(float time) const;  // places that are due later
  const SplinePoint& GetLastSplinePoint() const { return _points[_points.Length() - 1]; }
  void AddPoint(int segmentId, float splineParam, float fLane, float time, const CurvePointFast& place);

  // Outside the time that the route covers these log an error and answer nothing useful: ask IsValid first.
  bool IsValid(float time) const { return FindLeg(time).from != nullptr; }
  Vec3 GetPosition(float time) const;
  Quat GetRotation(float time) const;
  float GetSpeed(float time) const;                             // metres per second; -1 outside
  Vec3 GetTangentSmooth(float time) const;                      // to the next place, not of unit length
  Vec3 GetNormalDistance(float time, const Vec3& point) const;  // how far the point lies beside the route

 private:
  struct Leg {
    const SplinePoint* from = nullptr;
    const SplinePoint* to = nullptr;
    float share = 0;  // of the time between them
  };
  Leg FindLeg(float time) const;
  Leg NeedLeg(float time) const;

  RingBuffer<SplinePoint> _points;
};

}  // namespace zr
