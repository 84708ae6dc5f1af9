#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/gameplay/collidables/collidable_types.h"

namespace zr {

class CarController;
class Collidable;

// A trigger a little larger than a human's car. Another car that passes through it at a clearly different speed and
// touches nothing meanwhile is a near miss.
class NearMissProcessor : public Component {
 public:
  static inline Notification<CarController&> onNearMiss;  // with the car that had it

  static Ref<NearMissProcessor> Create(CarController& car);  // below the car; none for a bot
  void Init(CarController& car);                             // when a pooled car gets its next driver

  void OnEnabled() override;
  void OnDisabled() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;

 private:
  struct Encounter {
    Ref<CarController> car;
    double time = 0;  // of the physics step, seconds
  };

  void OnCarHit(Collidable& hit, CarHitDirection direction, bool isAttacker);
  void Forget(CarController& other);

  Ref<CarController> _car;
  std::vector<Ref<CarController>> _nearMissItems;  // inside the zone, and untouched so far
  std::vector<Encounter> _recentEncounters;        // those that it touched or missed
};

}  // namespace zr
