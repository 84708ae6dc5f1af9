/*
 * Runs a light prop through its two lives, standing and flying. The standing trigger passes a car
 * that enters it to ObstacleManager, provided the local player is near. The flying copy is thrown
 * by OnSpawn, pulled down by its own gravity in OnStep and pushed on by later contacts until
 * OnDespawn switches it off. OnCreated has to run before the first OnSpawn, because it stores the
 * body and the resting pose that each throw relies on.
 */
#include "race/gameplay/obstacles/simple_obstacle.h"

#include <ranges>

#include "foundation/maths/math_utils.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/obstacles/obstacle_manager.h"
#include "race/gameplay/obstacles/override_obstacle_behaviour.h"
#include "race/session/participants/player_context.h"

namespace zr {

void SimpleObstacleSettings::Describe(FieldTable& table) {
  using T = SimpleObstacleSettings;
  table.Field("isChild", &T::isChild).Field("isFake", &T::isFake).Field("flight", &T::flight);
  table.Field("lifeTime", &T::lifeTime).Field("respawnDelay", &T::respawnDelay);
  table.Field("drag", &T::drag).Field("angularDrag", &T::angularDrag);
}
template struct Registered<SimpleObstacleSettings>;
template struct Registered<SimpleObstacle>;

// --- standing ---

void SimpleObstacleTrigger::OnStarted() { _bounds = Get<Collider>()->WorldBounds(); }

// Compares squares to spare a root: a prop 60 m away gives 3600, which is below 10000, so the
// answer is false.
bool SimpleObstacleTrigger::ValidateDistance() const {
  constexpr float near = 100;  // metres
  const Ref<CarController> car = PlayerContext::Car();
  return !car || Distance2(car->Object().Position(), Object().Position()) > near * near;
}

// The dot product is the distance in metres along the car's forward axis: 5 m behind gives -5 and
// passes, while a prop level with the car gives 0 and does not.
bool SimpleObstacleTrigger::ValidateOrientation() const {
  constexpr float behind = -0.1f;  // metres
  const Ref<CarController> car = PlayerContext::Car();
  return !car || Dot(car->Object().Forward(), Object().Position() - car->Object().Position()) < behind;
}

void SimpleObstacleTrigger::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  const Ref<ObstacleManager> manager = ObstacleManager::Instance();
  // Nearness is measured from the local player's car, not from the one that entered, so an
  // opponent who hits a prop far from the player leaves it standing.
  if (car && manager && !ValidateDistance()) manager->ActivateTrigger(*this, *car->GetCarController());
}

void SimpleObstacleTrigger::Describe(FieldTable& table) {
  table.Field("obstacleType", &SimpleObstacleTrigger::obstacleType).Field("uid", &SimpleObstacleTrigger::uid);
}
template struct Registered<SimpleObstacleTrigger>;

// --- flying ---

void SimpleObstacleActive::OnCreated() {
  _rb = Get<Body>();
  _rb->useGravity = false;  // it applies its own
  _initialPosition = Object().LocalPosition();
  _initialRotation = Object().LocalRotation();
}

void SimpleObstacleActive::OnSpawn(const CarController& car) {
  if (settings->isChild) return LogError("Obstacle error: child cannot be spawned!");
  Object().SetActive(true);
  // Old velocities must be cleared before the impulse is added, or the last flight would carry
  // over into this throw.
  RestoreInitialMotion();
  _breakTime = Time::StepNow();
  settings->flight.PlayCameraShake(car);
  AddThrowImpulse(car);
  for (const Ref<SimpleObstacleActive>& child : std::views::reverse(childs)) {
    // The last flight moved the joined prop away from its parent, so it is put back to its resting
    // pose before it is thrown again.
    child->Object().SetLocalPose(child->_initialPosition, child->_initialRotation);
    child->RestoreInitialMotion();
    child->_breakTime = _breakTime;
    child->AddThrowImpulse(car);
  }
}

void SimpleObstacleActive::OnDespawn() {
  if (settings->isChild) return LogError("Obstacle error: child cannot be despawned!");
  Object().SetActive(false);
}

// Damping and gravity are reset as well, since OnTriggerEnter may have changed them during the
// previous flight.
void SimpleObstacleActive::RestoreInitialMotion() {
  _rb->SetVelocity({});
  _rb->SetAngularVelocity({});
  _rb->linearDamping = settings->drag;
  _rb->angularDamping = settings->angularDrag;
  _gravityFactor = settings->flight.gravityMultiplier;
}

void SimpleObstacleActive::AddThrowImpulse(const CarController& car) {
  if (!settings->isFake) settings->flight.AddThrowImpulse(*_rb, car);
}

float SimpleObstacleActive::SecondsSinceBreak() const {
  return static_cast<float>(Time::StepNow() - _breakTime);
}

void SimpleObstacleActive::OnStep() {
  if (!settings->isFake)
    _rb->Add(Object().InScene().Physics().gravity * _gravityFactor, Body::Push::Acceleration);
}

void SimpleObstacleActive::OnContactBegin(const Contact& contact) {
  // Just after the throw the prop may still touch the car that hit it; without this pause that
  // contact could add a second impulse.
  if (SecondsSinceBreak() < ObstacleFlight::graceSeconds) return;
  if (const Ref<Collidable> car = Collidable::GetCarCollidable(*contact.other))
    AddThrowImpulse(*car->GetCarController());
  else if (!settings->isFake)
    settings->flight.ProcessRoadBouncing(*_rb, SecondsSinceBreak());
}

void SimpleObstacleActive::OnContactStay(const Contact& contact) {
  if (const Ref<Collidable> car = Collidable::GetCarCollidable(*contact.other))
    ObstacleFlight::PushAside(*_rb, car->Object(), SecondsSinceBreak());
}

void SimpleObstacleActive::OnTriggerEnter(Collider& other) {
  const Ref<OverrideObstacleBehaviour> volume = OverrideObstacleBehaviour::Check(other);
  if (!volume) return;
  // Nothing here undoes these values when the prop leaves the volume; they last until another
  // volume or the next throw replaces them.
  volume->ApplyDrag(*_rb);
  _gravityFactor = volume->gravityFactor;
}

void SimpleObstacleActive::Describe(FieldTable& table) {
  using T = SimpleObstacleActive;
  table.Field("uid", &T::uid).Field("settings", &T::settings).Field("childs", &T::childs);
}
template struct Registered<SimpleObstacleActive>;

}  // namespace zr
