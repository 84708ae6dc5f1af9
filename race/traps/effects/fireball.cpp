/*
 * Flies fireballs at cars and keeps them for reuse. Each frame an active ball makes sure of its
 * target and lets the Pathfinding beside it steer. It reports a hit or the lack of a target
 * through notifications and never returns itself. The pool moves balls between an inactive and an
 * active list, so whoever takes one with GetBall has to hand it back with Release.
 */
#include "race/traps/effects/fireball.h"

#include <algorithm>

#include "foundation/pools/scene_object_pool.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_layers.h"
#include "race/net/u_network.h"
#include "race/traps/effects/pathfinding.h"

namespace zr {

template struct Registered<FireballController>;
template struct Registered<FireballFabric>;

Ref<CarController> FireballController::FindClosestCar() const {
  const std::vector<CarController*>& cars = CarController::Instances();
  const auto closest = std::ranges::min_element(cars, {}, [this](const CarController* car) {
    return Distance(car->Object().Position(), Object().Position());
  });
  // Without cars min_element returns the end, which must not be dereferenced.
  return closest == cars.end() ? nullptr : *closest;
}

void FireballController::OnFrame() {
  // A target that is gone is replaced at once. After targetSearchTime the nearest car is chosen
  // anew in each frame, so the ball may switch cars.
  if (!_target || Time::Now() >= targetSearchTime) _target = FindClosestCar();
  // The listener may put this ball back into the pool, so nothing follows the call.
  if (!_target) return onLost.SafetyInvoke();
  Get<Pathfinding>()->Process(_target->Object(), Time::Delta());
}

void FireballController::OnContactBegin(const Contact& contact) {
  // Contacts without a body are ignored, so the ball doesn't burst on them.
  if (!contact.otherBody || contact.otherBody->Object().layer != CarLayers::Car()) return;
  if (const Ref<PoolObject> burst =
          explosion ? SceneObjectPool::Create(explosion->Get<PoolObject>()) : nullptr)
    burst->Object().SetPosition(Object().Position());
  // It comes last because the effect listening to it returns the ball to the pool.
  onCollision.SafetyInvoke(contact);
}

void FireballController::Describe(FieldTable& table) {
  table.Field("targetSearchTime", &FireballController::targetSearchTime)
      .Field("explosion", &FireballController::explosion);
}

// --- FireballFabric ---

void FireballFabric::Init() {
  SingletonDestructible::Init();
  // A server that is a client too still makes its balls.
  if (!UNetwork::IsServer() || UNetwork::IsClient()) Init(poolCardinality);
}

void FireballFabric::Init(int count) {
  for (int i = 0; i < count; ++i) {
    _inactiveObjects.push_back(Copy(fireballProto, Object()));
    _inactiveObjects.back()->Object().SetActive(false);
  }
}

FireballController& FireballFabric::Get() {
  // An empty pool grows by one. With 3 balls made in advance, a fourth request creates another,
  // which stays in the pool afterwards.
  if (_inactiveObjects.empty()) {
    Init(1);
    LogWarning("Too few objects in pin pool. Instantiating happend.");
  }
  FireballController& ball = *_activeObjects.emplace_back(_inactiveObjects.front());
  _inactiveObjects.erase(_inactiveObjects.begin());
  ball.Object().SetActive(true);
  return ball;
}

FireballController& FireballFabric::GetBall(const SceneObject& spawnPoint) {
  FireballController& ball = Get();
  ball.Object().SetPose(spawnPoint.Position(), spawnPoint.Rotation());
  return ball;
}

void FireballFabric::Release(FireballController& ball) {
  // A ball that isn't active is left alone. Listing it as inactive twice would let Get hand the
  // same ball to two owners.
  if (std::erase(_activeObjects, Ref(ball)) == 0) return;
  ball.Object().SetActive(false);
  _inactiveObjects.push_back(ball);
}

// Each Release shortens the active list, so the loop takes the front one until none is left.
void FireballFabric::ReleaseAll() {
  while (!_activeObjects.empty()) Release(*_activeObjects.front());
}

void FireballFabric::Describe(FieldTable& table) {
  table.Field("fireballProto", &FireballFabric::fireballProto)
      .Field("poolCardinality", &FireballFabric::poolCardinality);
}

}  // namespace zr
