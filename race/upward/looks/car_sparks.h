#pragma once

#include "foundation/upward.h"
#include "platform/maths/maths.h"
#include "race/gameplay/collidables/wall.h"

namespace zr {

class CarController;
class Collidable;

// The sparks of a car's collisions, answered by the car effects.
class CarSparks {
 public:
  virtual ~CarSparks() = default;
  virtual void AddDamageSparks(CarController& car, float damage, const Vec3& point,
                               Ref<Collidable> source) = 0;
  // While the car scrapes along a wall.
  virtual void StartContinuousCollision(CarController& car, bool isLeftSide, Wall::SurfaceType surface) = 0;
  virtual void EndContinuousCollision(CarController& car) = 0;
  virtual void ShowBottomSpark(CarController& car, int wheel, bool isLanding) = 0;
  virtual void DeInit(CarController& car) = 0;  // ends all its sparks

  class Absent;
};

class CarSparks::Absent : public CarSparks {
 public:
  void AddDamageSparks(CarController&, float, const Vec3&, Ref<Collidable>) override {}
  void StartContinuousCollision(CarController&, bool, Wall::SurfaceType) override {}
  void EndContinuousCollision(CarController&) override {}
  void ShowBottomSpark(CarController&, int, bool) override {}
  void DeInit(CarController&) override {}
};

}  // namespace zr
