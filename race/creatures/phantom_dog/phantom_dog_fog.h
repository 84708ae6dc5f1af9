#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;
class Collidable;
class DamageDealer;
class ParticleSystem;
class SphereCollider;

// The fog that follows the phantom dog. The first car that enters its sphere sets it off; then it grows and burns every
// racer inside until its time is over. Its kills are credited to that first car, through PhantomDogEvents.
class PhantomDogFogController : public Component {
 public:
  // --- settings ---
  Ref<ParticleSystem> fogEffect;
  float lifeTime = 5;                 // seconds
  Curve volumeExpansionOverLifeTime;  // radius in metres, over the share of its life
  Curve damagePerSecondOverLifeTime;  // over the same

  Notification<> onFogActivate, onFogDeactivate;

  void Activate(Ref<DamageDealer> dealer);
  void Deactivate();

  void OnStarted() override;
  void OnFrame() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  void Burn(Collidable& victim, float damage) const;
  void SetRadius(float metres);
  void OnCarRelease(CarController& car);

  Ref<SphereCollider> _damageCollider;
  float _activationRadius = 0;  // metres, until it is set off
  bool _isActive = false;
  double _startTime = 0;  // game time
  std::vector<Ref<Collidable>> _victims;
  Ref<DamageDealer> _dealer;
};

}  // namespace zr
