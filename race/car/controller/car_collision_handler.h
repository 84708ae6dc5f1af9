#pragma once

#include "platform/scene/object.h"
#include "race/gameplay/damage/destruct_listeners.h"

namespace zr {

class CarController;

// A component of a bot's car that wants to hear of its destruction.
class IOnCarDestructListener {
 public:
  virtual ~IOnCarDestructListener() = default;
  virtual void OnCarDestruct(SceneObject& car) = 0;
};

// Turns a car's finished destruction into a respawn: the wreck lies for a while, then goes, and after the respawn delay
// its driver gets a new car.
class CarCollisionHandler : public Component, public IOnDestructListener {
 public:
  void OnDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer) override;
  float RespawnDelay() const;  // seconds, with the car's bonus

  // For traps that kill a car later: shows the crash cameras after the delay, in real seconds.
  static void PlayCrashAnimation(CarController& victim, Ref<CarController> dealer, float delay);

  void OnDestroyed() override { _respawn.Stop(); }
  void OnEnabled() override { _isRespawnInProgress = false; }
  static void Describe(FieldTable&) {}

 private:
  Routine _respawn;
  bool _isRespawnInProgress = false;
};

}  // namespace zr
