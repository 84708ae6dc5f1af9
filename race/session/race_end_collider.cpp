/*
 * Turns a trigger contact into onFinishColliderEnter, which fires only if the collider is attached
 * to a body that has a CarController.
 */
#include "race/session/race_end_collider.h"

#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"

namespace zr {

void RaceEndCollider::OnTriggerEnter(Collider& other) {
  const Ref<Body> body = other.AttachedBody();
  if (const Ref<CarController> car = body ? body->Get<CarController>() : Ref<CarController>())
    onFinishColliderEnter.SafetyInvoke(*car);
}

template struct Registered<RaceEndCollider>;

}  // namespace zr
