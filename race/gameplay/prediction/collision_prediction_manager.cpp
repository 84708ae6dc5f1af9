/*
 * Simulates the near future of the racing cars in a separate physics scene and feeds the contacts
 * found there to the collision processor. Process first gives a pooled target to each car that
 * might meet another, then steps the scene, switches the targets off and resolves their notes.
 * Destructions registered on the way go to the destruction manager, which runs last. A client has
 * no such scene and only runs that last part. LateInit has to come before OnStarted, which copies
 * the walls into the scene.
 */
#include "race/gameplay/prediction/collision_prediction_manager.h"

#include <algorithm>
#include <span>

#include "foundation/objects/bare_copy.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/prediction/collision_prediction_target.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"

namespace zr {

namespace {

// A car without a participant still counts; one whose participant has finished does not.
bool IsPredicted(const CarController& car) {
  return !car.IsStatist() && !(car.Player() && car.Player()->isRaceEnded);
}

// A wall only takes away the part of a coasting car's velocity that points into it. So the car stays within the ball
// whose diameter is the way that it would have gone straight ahead.
bool CanCoastIntoEachOther(const CarController& a, const CarController& b, float longestWay) {
  constexpr float carLengthAndMargin = 8;  // metres
  const auto centerOfBall = [&](const CarController& car) {
    const Body& body = *car.Physics().Rigidbody();
    return body.Position() +
           body.Rotation() * Vec3::Forward() * (Sign(car.CurrentSpeedMs()) * longestWay / 2);
  };
  // Two balls of equal size touch when their centres are one diameter apart. With a longest way of
  // 12 m, cars that drive forwards from z = 20 and z = 30 have their centres at 26 and 36. These
  // are 10 m apart, less than 12 + 8, so both cars get a target.
  return Distance(centerOfBall(a), centerOfBall(b)) < longestWay + carLengthAndMargin;
}

}  // namespace

void CollisionPredictionManager::LateInit() {
  constexpr int targetsInAdvance = 30;
  if (!UNetwork::IsConnected()) return Object().SetActive(false);
  // A client stays switched on without a scene, since Process still has to carry out the
  // destructions announced to it.
  if (!UNetwork::IsServer()) return;
  _scene = Scene::CreateSeparate("CollisionPrediction");
  _carContainer = CreateRoot("Cars");
  _carContainer->SetActive(true);
  for (int i = 0; i < targetsInAdvance; ++i) AddTarget();
}

// The track builds its walls after the singletons are set up.
void CollisionPredictionManager::OnStarted() {
  if (_scene) CopyWalls();
}

SceneObject& CollisionPredictionManager::CreateRoot(std::string name) {
  SceneObject& root = SceneObject::Create(std::move(name));
  // Switched off before the move, so that nothing under it comes alive until the caller has it
  // ready in the separate scene.
  root.SetActive(false);
  _scene->MoveHere(root);
  return root;
}

void CollisionPredictionManager::CopyWalls() {
  SceneObject& copies = CreateRoot("Collisions");
  if (const Ref<Race> race = Race::Instance()) {
    for (const Ref<SceneObject>& root : race->rootColliders) {
      if (!root) {
        LogError("Race root collider is null!");
        continue;
      }
      for (const Ref<Wall>& wall : root->GetAllInChildren<Wall>()) CopyBare(wall->Object(), copies);
    }
  }
  // The copies come on together, once all the walls are in place.
  copies.SetActive(true);
}

void CollisionPredictionManager::AddTarget() {
  SceneObject& object = SceneObject::Create("Target", _carContainer);
  object.SetActive(false);
  _targets.emplace_back(object.Add<CollisionPredictionTarget>());
}

void CollisionPredictionManager::Process() {
  if (!UNetwork::IsServer()) return _destructionPredictionManager.Process(UNetwork::ClientTick());
  if (!_scene) return;

  const size_t count = PrepareTargets();
  // Taken only after the preparation: AddTarget may move the vector's storage, which would leave
  // an earlier span dangling.
  const auto targets = std::span(_targets).first(count);
  for (int step = 0; step < predictionTicks && count > 0; ++step) {
    // Has to precede the physics step, because a target stamps this number on the contacts that
    // begin during it.
    for (const Ref<CollisionPredictionTarget>& target : targets) target->step = step;
    _scene->Physics().Step(Time::Step());
  }
  // Switching off keeps the notes, as only the next Setup clears them. It also keeps targets that
  // the next look-ahead does not need from standing in the way there.
  for (const Ref<CollisionPredictionTarget>& target : targets) target->Object().SetActive(false);
  for (const Ref<CollisionPredictionTarget>& target : targets) ValidateContacts(*target);
  // Runs after the contacts, so a destruction registered by one of them that is due in this very
  // tick is still carried out now.
  _destructionPredictionManager.Process(UNetwork::ServerTick());
}

// Only contacts between cars count, so a car that no other can reach needs no copy.
size_t CollisionPredictionManager::PrepareTargets() {
  const std::vector<CarController*>& cars = CarController::Instances();
  float topSpeed = 0;  // to which any car may be pushed
  for (const CarController* car : cars)
    if (IsPredicted(*car)) topSpeed = std::fmax(topSpeed, std::fabs(car->CurrentSpeedMs()));
  const float longestWay = topSpeed * static_cast<float>(predictionTicks) * Time::Step();

  size_t count = 0;
  for (CarController* car : cars) {
    const auto isWithinReach = [&](const CarController* other) {
      return other != car && IsPredicted(*other) && CanCoastIntoEachOther(*car, *other, longestWay);
    };
    if (!IsPredicted(*car) || std::ranges::none_of(cars, isWithinReach)) continue;
    // The pool grows when more cars than ever before need a target, and keeps the additional ones
    // for later steps.
    if (count == _targets.size()) AddTarget();
    _targets[count++]->Setup(*car);
  }
  return count;
}

// Both targets of a pair note their contact, so it is resolved once from each side.
void CollisionPredictionManager::ValidateContacts(const CollisionPredictionTarget& target) {
  CollisionProcessor& processor = *CollisionProcessor::Instance();
  for (const CollisionPredictionTarget::CollisionData& met : target.Collisions()) {
    // Asked again for each contact, since resolving an earlier one may have taken either car away.
    if (!target.Car() || !met.otherCar) continue;
    Collidable &car = *target.Car(), &other = *met.otherCar;
    // A contact in step 4 of a look-ahead at server tick 100 gives 104. Registrations made during
    // the two calls below pick this up when they bring no tick of their own.
    _destructionTickCached = UNetwork::ServerTick() + met.step;
    processor.ResolveCollisionCars(car, other, met.collision, &met.myTransform, &met.otherTransform, true);
    processor.ProcessCollisionReactionExperimental(met.collision, car, other, &met.myTransform,
                                                   &met.otherTransform, true);
  }
}

void CollisionPredictionManager::RegisterServerDestructionPrediction(
    DestructionPredictionManager::ServerPrediction prediction) {
  if (prediction.tick < 1) prediction.tick = _destructionTickCached;
  _destructionPredictionManager.ServerAddPrediction(prediction);
}

void CollisionPredictionManager::RegisterClientDestructionPrediction(
    const schema::UPacketDestructCar& packet) {
  if (UNetwork::IsClient()) _destructionPredictionManager.RegisterOnClient(packet);
}

void CollisionPredictionManager::Describe(FieldTable& table) {
  table.Field("predictionTicks", &CollisionPredictionManager::predictionTicks);
}
template struct Registered<CollisionPredictionManager>;

}  // namespace zr
