#include "race/creatures/common/car_volumes.h"

#include "foundation/containers/lists.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

template struct Registered<AttackDetector>;
template struct Registered<GiantGatorVolume>;
template struct Registered<CrocoContact>;

void AttackDetector::OnTriggerEnter(Collider& other) {
  if (const Ref<CarController> car = other.Get<CarController>()) onEnter.SafetyInvoke(*car);
}

// A collider that is switched off reports no exit, and its car has to be noticed again when it comes back.
void GiantGatorVolume::OnStep() {
  std::erase_if(_cars, [](const Ref<CarController>& car) {
    return !car || !car->Physics().CarCollider()->IsActiveAndEnabled();
  });
}

void GiantGatorVolume::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (car && car->IsAlive() && AddOnce(_cars, car->GetCarController()))
    onEnter.SafetyInvoke(*car->GetCarController());
}

void GiantGatorVolume::OnTriggerExit(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (car && std::erase(_cars, car->GetCarController()) > 0) OnLeave(*car->GetCarController());
}

}  // namespace zr
