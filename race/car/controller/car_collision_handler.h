#pragma once

#include "platform/scene/object.h"
#include "race/gameplay/damage/destruct_listeners.h"

namespace zr {

// Turns a car's finished destruction into a respawn: the wreck lies for a while, then goes, and after the respawn delay
// its driver gets a new car.
class CarCollisionHandler : public Component, public IOnDestructListener {
 public:
  void OnDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer) override;
  float RespawnDelay() const;  // seconds, with the car's bonus

  void OnEnabled() override { _isRespawnInProgress = false; }
  static void Describe(FieldTable&) {}

 private:
  bool _isRespawnInProgress = false;
};

}  // namespace zr
