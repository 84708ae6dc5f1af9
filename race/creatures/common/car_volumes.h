#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

// The trigger volumes through which creatures notice cars.
namespace zr {

class CarController;

// Reports every car that enters.
class AttackDetector : public Component {
 public:
  Notification<CarController&> onEnter;

  void OnTriggerEnter(Collider& other) override;
};

// A volume that starts a bite, and may also tell when a car leaves it.
class BiteVolume : public Component {
 public:
  Notification<CarController&> onEnter, onExit;
};

// Lists the living cars inside it, and reports each when it enters.
class GiantGatorVolume : public BiteVolume {
 public:
  const std::vector<Ref<CarController>>& Cars() const { return _cars; }

  void OnEnabled() override { _cars.clear(); }
  void OnDisabled() override { _cars.clear(); }
  void OnStep() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;

 protected:
  virtual void OnLeave(CarController&) {}

 private:
  std::vector<Ref<CarController>> _cars;
};

// Also reports the cars that leave.
class CrocoContact : public GiantGatorVolume {
 protected:
  void OnLeave(CarController& car) override { onExit.SafetyInvoke(car); }
};

}  // namespace zr
