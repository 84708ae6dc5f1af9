#pragma once

#include <vector>

#include "platform/physics/physics.h"
#include "race/gameplay/collisions/hit_direction_processor.h"

namespace zr {

class CarController;

// Stands for one car in the scene of the collision prediction: a capsule that coasts straight on, and notes the other
// cars that it meets.
class CollisionPredictionTarget : public Component {
 public:
  struct CollisionData {
    int step = 0;  // of the look-ahead, in which the contact began
    Contact collision;
    Ref<Collidable> otherCar;
    PredictionTransform myTransform, otherTransform;
  };

  int step = 0;  // that is being simulated

  void Setup(CarController& car);  // switches it on, where the car is
  Ref<Collidable> Car() const { return _car; }
  const std::vector<CollisionData>& Collisions() const { return _collisions; }  // since the set-up, in order

  void OnContactBegin(const Contact& contact) override;

 private:
  Ref<Collidable> _car;
  std::vector<CollisionData> _collisions;
};

}  // namespace zr
