#pragma once

#include "platform/scene/object.h"

namespace zr {

class CarController;

// The car that a creature has picked. It remembers what the creature did to the car, so that one call undoes all of it.
// Cars are pooled, so a car that returns to its pool is forgotten before it gets another driver.
class Victim : public Living {
 public:
  void Choose(CarController& car);  // releases the one before
  const Ref<CarController>& Car() const { return _car; }
  CarController* operator->() const { return &*_car; }
  explicit operator bool() const { return static_cast<bool>(_car); }
  // The chosen car has been wrecked, hidden or removed since.
  bool IsLost() const;

  void Freeze(bool freezeMovement);  // see CarController::Freeze
  void AttachTo(SceneObject& carrier);
  // Holds it still at the carrier's position, and takes it along.
  void CarryAt(SceneObject& carrier);
  void SwitchPhysicsOff();

  void LetGo();    // it drives on from where it is, and stays chosen
  void Release();  // lets it go and forgets it
  // The same, but a surviving car that was held is put on the road, so many metres ahead of its place there.
  void ReleaseOntoRoad(float metresAhead = 0);

 private:
  void OnCarRelease(CarController& car);

  Ref<CarController> _car;
  bool _isChosen = false, _wasHeld = false;
  bool _isFrozen = false, _isAttached = false, _isPhysicsOff = false;
};

}  // namespace zr
