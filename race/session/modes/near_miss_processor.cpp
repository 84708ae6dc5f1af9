/*
 * Detects near misses with a trigger box around a human's car. A car that enters the box with
 * enough relative speed becomes a candidate; a hit or a return to the pool strikes it off, and
 * leaving the box while still a candidate raises onNearMiss. Hits and near misses are also noted
 * with their time, and the next entry checks those notes so that the same car can't count again at
 * once.
 */
#include "race/session/modes/near_miss_processor.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_layers.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/session/events/car_lookup.h"
#include "race/session/participants/participant.h"

namespace zr {

Ref<NearMissProcessor> NearMissProcessor::Create(CarController& car) {
  if (!car.IsHumanPlayer()) return {};
  SceneObject& zone = SceneObject::Create("NearMissZone", car.Object());
  // The zone stays inactive until Init has set the car, since the trigger handler uses _car
  // without a check.
  zone.SetActive(false);
  zone.layer = CarLayers::Car();
  const BoxCollider& body = *car.Get<BoxCollider>();
  BoxCollider& box = zone.Add<BoxCollider>();
  box.isTrigger = true;
  box.center = body.center;
  // The size spans the whole box, so the margin goes in twice, once for each side: a margin of 0.5
  // makes a body 2 wide into a zone 3 wide.
  box.size = body.size + Vec3::One() * (2 * GameplaySettings::NearMissSettings().nearMissZone);
  NearMissProcessor& processor = zone.Add<NearMissProcessor>();
  processor.Init(car);
  return processor;
}

void NearMissProcessor::Init(CarController& car) {
  // A pooled car may get a bot as its next driver; the zone then has no car and is switched off
  // rather than destroyed.
  _car = car.IsHumanPlayer() ? Ref(car) : nullptr;
  _nearMissItems.clear();
  _recentEncounters.clear();
  Object().SetActive(static_cast<bool>(_car));
}

void NearMissProcessor::OnEnabled() {
  if (const Ref<CollisionProcessor> collisions = CollisionProcessor::Instance())
    collisions->onCarHit.Add(this, &NearMissProcessor::OnCarHit);
  CarController::onRelease.Add(this, &NearMissProcessor::Forget);
}

void NearMissProcessor::OnDisabled() {
  if (const Ref<CollisionProcessor> collisions = CollisionProcessor::Instance())
    collisions->onCarHit.Remove(this, &NearMissProcessor::OnCarHit);
  CarController::onRelease.Remove(this, &NearMissProcessor::Forget);
}

void NearMissProcessor::OnCarHit(Collidable& hit, CarHitDirection, bool) {
  const Ref<CarController> car = hit.GetCarController();
  if (!car) return;
  Forget(*car);
  _recentEncounters.push_back(
      {car, Time::StepNow()});  // a car that bounces off passes through the zone again
}

void NearMissProcessor::Forget(CarController& other) { std::erase(_nearMissItems, Ref(other)); }

void NearMissProcessor::OnTriggerEnter(Collider& other) {
  constexpr double repeatDelay = 1;  // seconds in which the same car doesn't count again
  // Old encounters go first, so whatever is still found in the list below is younger than the
  // delay.
  std::erase_if(_recentEncounters,
                [](const Encounter& recent) { return Time::StepNow() >= recent.time + repeatDelay; });
  const Ref<CarController> otherCar = CarOf(other);
  if (!otherCar || FindEntry(_recentEncounters, &Encounter::car, otherCar)) return;
  const Vec3 difference = otherCar->Get<Body>()->Velocity() - _car->Get<Body>()->Velocity();
  // Only the difference along the car's own direction counts, with either sign. At 100 km/h, a car
  // ahead at 70 gives 30 and an oncoming one at 70 gives 170, while sideways speed adds nothing.
  if (std::fabs(Dot(difference, _car->Object().Forward())) >=
      GameplaySettings::NearMissSettings().nearMissSpeedKmh * mpsPerKmh)
    _nearMissItems.push_back(otherCar);
}

void NearMissProcessor::OnTriggerExit(Collider& other) {
  const Ref<CarController> otherCar = CarOf(other);
  const auto item = std::ranges::find(_nearMissItems, otherCar);
  // A car that was too slow on entry, or was hit meanwhile, is not in the list, so its exit ends
  // here.
  if (!otherCar || item == _nearMissItems.end()) return;
  _nearMissItems.erase(item);
  _recentEncounters.push_back({otherCar, Time::StepNow()});
  onNearMiss.SafetyInvoke(*_car);
}

template struct Registered<NearMissProcessor>;

}  // namespace zr
