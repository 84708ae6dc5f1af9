/*
 * Turns a trigger sphere into a timed burn. The first car to enter starts the clock; from then on
 * a frame works out which share of the life has passed, and takes both the damage and the new
 * radius from it. The list of victims is filled and emptied by trigger events, and pruned again
 * when the sphere changes size. The end of the life puts the first radius back, so that the fog
 * can be set off again.
 */
#include "race/creatures/phantom_dog/phantom_dog_fog.h"

#include <utility>

#include "foundation/containers/lists.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/track_events.h"
#include "race/session/participants/participant.h"

namespace zr {

template struct Registered<PhantomDogFogController>;

void PhantomDogFogController::OnStarted() {
  _damageCollider = Get<SphereCollider>();
  // The burn overwrites the collider's radius, so Deactivate needs this copy to restore it.
  _activationRadius = _damageCollider->radius;
  _startTime = -lifeTime;
  fogEffect->startLifetime = lifeTime;
  CarController::onRelease.Add(this, &PhantomDogFogController::OnCarRelease);
}

void PhantomDogFogController::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (!car || !car->IsCar()) return;
  // Does nothing while the fog is active, so a later car becomes a victim but does not take over
  // the credit for kills.
  Activate(car->GetDamageDealer());
  // A rebuilt sphere may report a car that was inside already; listed twice, it would burn at
  // double the rate.
  AddOnce(_victims, car);
}

void PhantomDogFogController::OnTriggerExit(Collider& other) {
  std::erase(_victims, Collidable::GetCarCollidable(other));
}

// A car that goes back to its pool reports no exit, and would burn on after its respawn.
void PhantomDogFogController::OnCarRelease(CarController& car) { std::erase(_victims, car.GetCollidable()); }

void PhantomDogFogController::Activate(Ref<DamageDealer> dealer) {
  if (_isActive) return;
  onFogActivate.SafetyInvoke();
  fogEffect->Play();
  _isActive = true;
  _startTime = Time::Now();
  _dealer = dealer;
}

void PhantomDogFogController::Deactivate() {
  fogEffect->Stop();
  _isActive = false;
  _victims.clear();
  SetRadius(_activationRadius);
  onFogDeactivate.SafetyInvoke();
}

void PhantomDogFogController::OnFrame() {
  if (!_isActive) return;
  // Share of the life: with a lifeTime of 5, 2 seconds give 0.4, and both curves are read there.
  const float age = static_cast<float>(Time::Now() - _startTime) / lifeTime;
  if (age >= 1) return Deactivate();
  const float damage = damagePerSecondOverLifeTime.Evaluate(age) * Time::Delta();
  for (const Ref<Collidable>& victim : std::vector(_victims))  // a kill may release its car
    if (victim) Burn(*victim, damage);
  SetRadius(volumeExpansionOverLifeTime.Evaluate(age));
}

void PhantomDogFogController::Burn(Collidable& victim, float damage) const {
  // A car without a playable driver can set the fog off, but is not burned by it.
  if (!victim.IsAlive() || !victim.Driver() || victim.Driver()->isNotPlayable) return;
  victim.Destructible()->DoDamage(damage, _dealer, DamageType::Trap);
  if (!victim.IsAlive())
    PhantomDogEvents::onDestructedByFog.SafetyInvoke(victim, _dealer ? _dealer->GetCollidable() : nullptr);
}

// A collider that changes its size forgets who was inside, and reports no exit of those who have left meanwhile.
void PhantomDogFogController::SetRadius(float metres) {
  // Stores the new radius and compares the old one, so an unchanged size costs no rebuild.
  if (std::exchange(_damageCollider->radius, metres) == metres) return;
  _damageCollider->Rebuild();
  const Vec3 centre = Object().LocalToWorld().Point(_damageCollider->center);
  std::erase_if(_victims, [&](const Ref<Collidable>& car) {
    // Measured to the nearest point of the car's collider, so a car with only its bumper inside
    // stays a victim.
    return !car || Distance(car->GetCarPhysics()->CarCollider()->ClosestPoint(centre), centre) > metres;
  });
}

void PhantomDogFogController::Describe(FieldTable& table) {
  using T = PhantomDogFogController;
  table.Field("fogEffect", &T::fogEffect).Field("lifeTime", &T::lifeTime);
  table.Field("volumeExpansionOverLifeTime", &T::volumeExpansionOverLifeTime);
  table.Field("damagePerSecondOverLifeTime", &T::damagePerSecondOverLifeTime);
}

}  // namespace zr
