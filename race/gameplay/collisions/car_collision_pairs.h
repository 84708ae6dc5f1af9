#pragma once

#include <vector>

#include "platform/core/life.h"

namespace zr {

class CarPhysics;
class Collidable;

// The pairs of living cars that touch each other, each with the time at which its contact began.
class CarCollisionPairs {
 public:
  float testTimePeriod = 2;  // seconds for which a contact counts as recent
  float testSpeedDelta = 2;  // m/s

  void ResolveCarColisionEnter(Collidable& lhs, Collidable& rhs);  // nothing unless both are cars
  void ResolveCarColisionExit(const Collidable& lhs, const Collidable& rhs);
  void RemoveInvalidPairs();  // those with a car that is destroyed or gone

  bool IsCollidingWithCar(const CarPhysics& car) const;
  // Step time at which the contact began, -1 without one.
  double GetCollisionTime(const Collidable& lhs, const Collidable& rhs) const;
  double GetCollisionTime(const Collidable& car) const;
  bool HaveRecentCollision(const Collidable& lhs, const Collidable& rhs) const {
    return IsRecent(GetCollisionTime(lhs, rhs));
  }
  bool HaveRecentCollisionWithCar(const Collidable& car) const { return IsRecent(GetCollisionTime(car)); }
  bool HaveEnoughSpeedDelta(float speedDeltaMps) const { return speedDeltaMps >= testSpeedDelta; }

 private:
  struct Pair {
    Ref<Collidable> lhs, rhs;
    double enterTime = 0;
    bool Holds(const Collidable& car) const { return lhs.Get() == &car || rhs.Get() == &car; }
  };
  bool IsRecent(double enterTime) const;

  std::vector<Pair> _pairs;
};

}  // namespace zr
