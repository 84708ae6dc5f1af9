/*
 * Holds a car still, puts its step state and body back on the road, and turns it into a wreck. A
 * player's respawn goes from Reset through a freeze and a half-second wait to ResetPlayerCar,
 * while a bot's car is placed at once. Destruction enters through OnStartDestruct, or through
 * NetworkClientStartDestuct where a client is told of it; both turn back once _isDestroy is set,
 * and ApplyDestruct is what sets it. The step state and the physics body describe the same car, so
 * the resets here change both together.
 */
#include "foundation/settings/car_settings.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_events.h"
#include "race/car/controller/car_layers.h"
#include "race/car/controller/car_step.h"
#include "race/car/physics/car_physics.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/session/u_network_players.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_point.h"
#include "race/traffic/ambient/statist_car_spawner.h"
#include "race/upward/looks/car_sparks.h"
#include "race/upward/looks/car_visuals.h"
#include "race/upward/network/destruction_network.h"

// Holding a car still, putting it back on the road, and its end.

namespace zr {
namespace {

// The contact may be null, as when damage alone ends the car; the contact point is then the zero
// vector.
CarThrowProcessor::ThrowStartSettings ExtractThrowSettings(const Contact* contact, Ref<DamageDealer> dealer,
                                                           DestructReason reason) {
  return {dealer, CarThrowProcessor::DestructReasonToThrowType(reason, dealer),
          contact ? MeanPointOf(*contact) : Vec3(), ImpulseOf(contact)};
}

}  // namespace

// Two ways to hold the car, both with its collider off. With freezeMovement the step processor
// holds it and _isPause stays false; without, the body turns kinematic and _isPause is set.
void CarController::Freeze(bool freezeMovement) {
  _carPhysics->CarCollider()->SetEnabled(false);
  if (freezeMovement) {
    _step->processor.CarPhysics_FreezeMovement();
    _isPause = false;
  } else {
    _carPhysics->Rigidbody()->SetKinematic(true);
    _isPause = true;
  }
}

// Gives the body back to the physics before ResetState, which clears its velocities and sets its
// pose.
void CarController::UnFreeze(bool waitForEndOfFrame) {
  _isPause = false;
  _carPhysics->CarCollider()->SetEnabled(true);
  _carPhysics->Rigidbody()->SetKinematic(false);
  ResetState(true);
  _carPhysics->ResetState(_step->state);
  // ResetState has attached the car already. Waiting repeats this at the end of the frame, so that
  // the road position fits wherever the rest of the frame has moved the car.
  if (waitForEndOfFrame)
    StartRoutine(AttachAtEndOfFrame());
  else
    AttachToRoad();
}

void CarController::AttachToRoad() {
  RoadPositionStatic::AttachToRoad(_step->state.physics.roadPosition, _carPhysics->Position(),
                                   _carPhysics->Rotation() * Vec3::Forward());
}

Routine CarController::AttachAtEndOfFrame() {
  co_await EndOfFrame();
  AttachToRoad();
}

// Clears what the last life left in the engine, the mutators, the input and the body. With
// attachToRoad false the pose and the road position stay as they are, which a client's spawn needs
// because the server's packet sets both.
void CarController::ResetState(bool attachToRoad) {
  SceneObject& object = Object();
  CarState::Physics& physics = _step->state.physics;
  _step->processor.Bind(_step->state, _step->persistentState, _step->clientInput, _step->serverInput);
  draftingFactor = 1;
  Ref<Body> body = Get<Body>();
  if (body) {
    body->useGravity = false;  // a wreck had it
    body->angularDamping = _originalAngularDamping;
    body->SetVelocity({});
    body->SetAngularVelocity({});
  }
  _step->state.surfaceFlotation = {};
  _step->state.engine.surfaceAccelFactor.Reset(0);
  _step->state.engine.surfaceStrafeFactor.Reset(1);
  _step->state.engineAcceleration.disableTimeLeft = 0;
  physics.disableForwardAccelerationDuration = -1;
  physics.traceRoad = true;
  physics.simulationType = SimulationType::Road;
  if (attachToRoad) {
    // An ambient car on the server takes the road position that its spawn point names and keeps
    // its rotation; only the target is worked out from the pose. For other cars the road is looked
    // up from where the object stands.
    const Ref<CarSpawnPoint> statistPoint =
        _isStatist && UNetwork::IsServer() ? StatistCarSpawner::SpawnPoint() : nullptr;
    if (statistPoint) {
      physics.roadPosition = statistPoint->StatistRoadPosition();
      RoadPositionStatic::UpdateTarget(physics.roadPosition, object.Position(), object.Forward());
    } else {
      RoadPositionStatic::AttachToRoad(physics.roadPosition, object.Position(), object.Forward());
      // Only a valid road position can be sampled; where no road is found the car keeps its
      // rotation.
      if (RoadPositionStatic::IsValid(physics.roadPosition)) {
        RoadPositionStatic::Sample road = RoadPositionStatic::SampleState(physics.roadPosition);
        object.SetRotation(Quat::LookAlong(road.forward, road.up));
      }
    }
    // The object may just have been turned, so the body has to take the new pose before the car's
    // physics is reset.
    if (body) body->SetPose(object.Position(), object.Rotation());
    _carPhysics->ResetState(_step->state);
  }
  // Read after the turn above, so that the state's axes agree with the pose.
  physics.forward = object.Forward();
  physics.up = object.Up();
  _step->state.parametersMutator.Reset();
  _step->serverInput.Clear();
}

void CarController::ResetMutators() { _step->processor.ParametersMutator_Reset(); }
void CarController::ResetPhysicsState() { _carPhysics->ResetState(_step->state); }
void CarController::ResetPhysicsSuspension() { _carPhysics->ResetSuspension(_step->state); }

void CarController::SetSpeedAfterRespawn() { SetSpeedAfterRespawn(_player, _step->state); }
// Works on a state passed in, so that a client can prepare a copy before applying it. The speed is
// zeroed first, which leaves the car standing when there is no participant or car, or the race has
// ended for him. Otherwise it gets just over the minimum: with 50 km/h and a bonus of 1 that is
// 50.1 km/h, about 13.9 m/s.
void CarController::SetSpeedAfterRespawn(Ref<Participant> participant, CarState& state) {
  state.physics.disableForwardAccelerationDuration = 0;
  state.externalInput.ForceClear();
  state.physics.forwardSpeed = 0;
  if (!participant || participant->isRaceEnded || !participant->currentCarController) return;
  state.physics.forwardSpeed = (GameplaySettings::CarPhysics().minForwardSpeedKmh + 0.1f) * mpsPerKmh *
                               participant->currentCarController->PersistentState().bonuses.speedAfterRespawn;
}

void CarController::RemoveFromCollisions() {
  if (const Ref<CollisionProcessor> processor = CollisionProcessor::Instance())
    processor->RemoveCarFromCollisions(*_collidable);
  Upward<CarSparks>::Get().DeInit(*this);
}

// A player's car stays kinematic and paused until ResetPlayerCar lets it go; a bot's car is
// neither frozen nor delayed.
void CarController::Reset() {
  RemoveFromCollisions();
  if (!IsPlayer()) return ResetBotCar();
  _destructible->ActivateShield(false);
  Freeze(false);
  StartRoutine(ResetPlayerCar());
}

void CarController::ResetBotCar() {
  _destructible->ActivateShield(false);
  if (_player) Race::ResetCarPosition(*_player);
}

Routine CarController::ResetPlayerCar() {
  co_await Seconds(0.5f);
  if (_isDestroy) co_return;  // the race server doesn't wait, and a wreck must stay one
  UnFreeze(false);
  RemoveFromCollisions();
  // Must follow UnFreeze, whose ResetState stops the body and sets
  // disableForwardAccelerationDuration to -1; here it becomes 0.
  SetSpeedAfterRespawn();
  // Last, because releasing the car would make a car that nobody steers out of the wreck.
  Race::ResetCarPosition(*_player);
}

// Unlike Reset this neither freezes nor waits: the car is moved in the same call, and the camera
// is set up again only for the local player.
void CarController::ResetCarWhenWrongDirection() {
  RemoveFromCollisions();
  Race::ResetCarPosition(*_player);
  if (IsPlayer()) Race::Instance()->SetupCamera();
}

// A pure client leaves the damage to the server and hears of the wreck from it. Elsewhere the
// shield is lifted first, then the largest float is dealt, more than any hit points.
void CarController::DestroyCar(Ref<DamageDealer> dealer) {
  RemoveFromCollisions();
  if (UNetwork::IsPureClient()) return;
  _destructible->ActivateShield(false);
  _destructible->DoDamage(std::numeric_limits<float>::max(), dealer);
}

// A pure client only resets the drift and announces here; the wreck itself is made in
// NetworkClientStartDestuct. A server sends the destruction out before it applies its own.
void CarController::OnStartDestruct(Collidable&, DestructReason reason, Ref<DamageDealer> dealer,
                                    const Contact* contact) {
  if (_isDestroy) return;
  _step->processor.Drift_ForceReset(*this);
  const CarThrowProcessor::ThrowStartSettings settings = ExtractThrowSettings(contact, dealer, reason);
  // Without a contact the clients are told HitPointsOver whatever the reason was, while the throw
  // settings were worked out from the reason given.
  if (UNetwork::IsServer())
    Upward<DestructionNetwork>::Get().DestructCar(*this, dealer,
                                                  contact ? reason : DestructReason::HitPointsOver,
                                                  settings.impulse, settings.contactPoint, -1);
  if (!UNetwork::IsPureClient()) ApplyDestruct(settings);
  AnnounceDestruction(reason, dealer, contact);
}

void CarController::NetworkClientStartDestuct(Collidable&, DestructReason reason, Ref<DamageDealer> dealer,
                                              const Contact* contact) {
  if (_isDestroy) return;
  if (IsBoostNetworkValidPlayer()) _step->boost.ResetState();
  ApplyDestruct(ExtractThrowSettings(contact, dealer, reason));
  AnnounceDestruction(reason, dealer, contact);
}

void CarController::AnnounceDestruction(DestructReason reason, Ref<DamageDealer> dealer,
                                        const Contact* contact) {
  Events().onStartDestruct.SafetyInvoke(*_collidable, reason, dealer, contact);
  Upward<CarVisuals>::Get().ShowWheels(*this, false);
}

// The one place where a car becomes a wreck. It takes the car out of Instances, so a loop over
// that list must not destroy cars as it goes.
void CarController::ApplyDestruct(const CarThrowProcessor::ThrowStartSettings& settings) {
  if (const auto player = UNetwork::IsPureClient() ? UNetworkPlayers::GetPlayerByCar(*this) : nullptr)
    player->carSync->ResetCar();
  if (_isDestroy) return;
  std::erase(Instances(), this);
  DestroyedInstances().push_back(this);
  Upward<CarSparks>::Get().DeInit(*this);
  // The car may be wrecked while Freeze holds it, and a kinematic body would not answer to the
  // throw.
  _carPhysics->CarCollider()->SetEnabled(true);
  _carPhysics->Rigidbody()->SetKinematic(false);
  // Set before the throw and the participant's notice, so that whatever they call already finds a
  // wreck.
  _isPause = _isDestroy = true;
  // This layer is not in CarLayers::LayerMask, so queries with that mask pass over wrecks.
  Object().layer = CarLayers::CrashCars();
  AddThrowImpulse(settings);
  if (_player) _player->OnCarWrecked();
}

// A directed throw needs both a dealer and a throw type; a car that ends without either is pushed
// up and back instead.
void CarController::AddThrowImpulse(const CarThrowProcessor::ThrowStartSettings& settings) {
  if (settings.dealer && settings.throwType != CarThrowProcessor::ThrowType::None)
    _carPhysics->ThrowCar(settings);
  else
    ThrowDeadCarWithPushUp();
}

// The speed reached from rest over a distance at a constant acceleration, the root of 2 * distance
// * acceleration: 10 and 5 give sqrt(1) * 10 = 10. Zero is caught because it would divide by zero,
// and the two need the same sign, or the root is not a number.
float CarController::GetVelocityFor(float acceleration, float distance) {
  return acceleration == 0 || distance == 0 ? 0 : std::sqrt(2 * distance / acceleration) * acceleration;
}

void CarController::ThrowDeadCarWithPushUp() {
  const CarDestructionSettings& settings = GameplaySettings::CarDestructionSettings();
  if (settings.slipperyCarMaterial) _carPhysics->CarCollider()->SetMaterial(settings.slipperyCarMaterial);
  Body& body = *_carPhysics->Rigidbody();
  // Living cars drive without the body's gravity; ResetState takes this and the damping back.
  body.useGravity = true;
  body.angularDamping = 10;
  // From rest, so that the impulses below alone decide how the wreck flies.
  body.SetVelocity({});
  // A car rolling backwards counts as standing, which makes the push back and the lift start from
  // 0.
  float speed = std::fmax(CurrentSpeedMs(), 0);
  Vec3 velocity = _step->processor.CarPhysics_Velocity();
  float back = settings.deathThrowVelocityMultiplier * speed;
  body.Add(velocity * -GetImpulseFor(body.mass, back, back) +
               Vec3::Up() * GetImpulseFor(body.mass, gravityAccel, settings.deathThrowUpMultiplier * speed),
           Body::Push::Impulse);
  // Share of the top speed, which is in km/h. The spin grows with it from 0.05 to 0.3 of the mass:
  // at half the top speed the factor is 0.05 + 0.25 * 0.5 = 0.175. The axis lies level, across the
  // direction of travel.
  float share = Clamp01(speed / (MaxSpeed() * mpsPerKmh));
  body.AddTorque(Cross(velocity, Vec3::Up()) * (-(0.05f + 0.25f * share) * body.mass), Body::Push::Impulse);
}

}  // namespace zr
