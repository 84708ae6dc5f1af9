#pragma once

#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

// Who drives the car that a collidable belongs to; none for anything else.
inline Ref<Participant> ParticipantOf(Ref<Collidable> collidable) {
  const Ref<CarController> car = collidable ? collidable->GetCarController() : nullptr;
  return car ? car->Player() : nullptr;
}

// The car that a collider is a part of; none for anything else.
inline Ref<CarController> CarOf(const Collider& collider) {
  const Ref<Collidable> collidable = Collidable::GetCarCollidable(collider);
  return collidable ? collidable->GetCarController() : nullptr;
}

}  // namespace zr
