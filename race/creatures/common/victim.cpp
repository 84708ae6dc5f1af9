/*
 * Holds a picked car along with flags for what was done to it, which LetGo reads and clears to
 * undo it. Choose starts listening for cars being released, and Release stops. The calls that hold
 * the car need one to be chosen, as they use it unchecked.
 */
#include "race/creatures/common/victim.h"

#include <utility>

#include "platform/scene/object_tree.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

void Victim::Choose(CarController& car) {
  // Also removes the earlier subscription, so choosing twice doesn't leave two.
  Release();
  _car = car;
  _isChosen = true;
  CarController::onRelease.Add(this, &Victim::OnCarRelease);
}

bool Victim::IsLost() const {
  // _isChosen outlasts the reference: a car that went back to its pool counts as lost, while a
  // victim never chosen doesn't.
  return _isChosen && !(_car && _car->Object().IsActiveInHierarchy() && _car->Destructible()->IsAlive());
}

void Victim::Freeze(bool freezeMovement) {
  _car->Freeze(freezeMovement);
  _isFrozen = _wasHeld = true;
}

void Victim::AttachTo(SceneObject& carrier) {
  _car->Object().SetParent(carrier);
  _isAttached = true;
}

void Victim::CarryAt(SceneObject& carrier) {
  Freeze(false);
  AttachTo(carrier);
  _car->Object().SetLocalPosition({});
}

void Victim::SwitchPhysicsOff() {
  _car->Physics().SetEnabled(false);
  _isPhysicsOff = true;
}

void Victim::LetGo() {
  // The flags are cleared before the early return, so a second call undoes nothing twice.
  const bool wasFrozen = std::exchange(_isFrozen, false), wasAttached = std::exchange(_isAttached, false),
             wasPhysicsOff = std::exchange(_isPhysicsOff, false);
  if (!_car || ObjectTree::IsDying(_car->Object())) return;  // It may go with the creature that carries it.
  if (wasAttached) {
    _car->Object().SetParent({});
    _car->Object().SetLocalScale(Vec3::One());
  }
  if (wasPhysicsOff) {
    _car->Physics().SetEnabled(true);
    _car->Physics().SetPlayer(_car->Player());
  }
  // A wrecked or hidden car is not unfrozen.
  if (wasFrozen && !IsLost()) _car->UnFreeze(true);
}

void Victim::Release() {
  LetGo();
  CarController::onRelease.Remove(this, &Victim::OnCarRelease);
  _car = {};
  _isChosen = _wasHeld = false;
}

void Victim::ReleaseOntoRoad(float metresAhead) {
  constexpr float dropHeight = 1;  // metres
  // _wasHeld survives LetGo, so a car let go earlier is still put on the road here.
  if (_wasHeld && !IsLost() && RoadPositionStatic::IsValid(_car->RoadState())) {
    RoadPositionStatic::Sample road;
    RoadPositionStatic::TraceForward(_car->RoadState(), metresAhead, road);
    _car->Object().SetPose(road.position + road.up * dropHeight, Quat::LookAlong(road.forward, road.up));
    _isFrozen = true;  // unfreezing attaches it to the road at its new place
  }
  Release();
}

void Victim::OnCarRelease(CarController& car) {
  if (_car.Get() != &car) return;
  // Has to come before the reference is cleared, since LetGo needs the car. _isChosen stays set,
  // which makes IsLost true.
  LetGo();
  _car = {};
}

}  // namespace zr
