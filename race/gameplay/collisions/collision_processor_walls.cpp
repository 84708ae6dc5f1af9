/*
 * Turns a car's contact with a wall into destruction, a loss of speed or a reset to the road. The
 * first touch is judged in ResolveCollisionBounceWall. A lasting contact holds a slot in the fixed
 * array _carWallCollisions, where its normal is refreshed while it is checked step by step, and it
 * ends by clearing isActive. Both stages compare the same hit angle with the same critical angle.
 * The loss of speed runs apart from the slots: it goes by the wall ids held in the car's network
 * processor, and can work from a passed state.
 */
#include <algorithm>
#include <ranges>

#include "foundation/maths/math_utils.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/collisions/collision_fx_manager.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/upward/looks/camera_shakes.h"
#include "race/upward/looks/car_sparks.h"

// What happens when a car touches a wall or the road. A steep hit destroys it, a shallow one slows it down, and a car
// that stays stuck is put back on the road.

namespace zr {

namespace {

// A car that has lost the road is measured against the world's axes.
CollisionProcessor::HitAngles AnglesToWall(const CarState::Physics& physics, const Quat& rotation,
                                           Vec3 normal) {
  const RoadPositionStatic::Sample road = RoadPositionStatic::IsValid(physics.roadPosition)
                                              ? RoadPositionStatic::SampleState(physics.roadPosition)
                                              : RoadPositionStatic::Sample();
  const bool isInTheAir = physics.simulationType != SimulationType::Road;
  // During a trick the body may be turned any way, so its own right side says nothing about the
  // path. The road's right is used in its place.
  const bool isInTrick = physics.jumpVolumeId > 0 && isInTheAir && physics.isTrickProcessing;
  // On the road the normal is laid flat into the road's plane, so that a leaning wall doesn't
  // change the angle.
  if (!isInTheAir) normal = ProjectOnPlane(normal, road.up);

  const Vec3 forward = rotation * Vec3::Forward();
  // A wall along the right side has a normal that points left, 180 degrees from the car's right,
  // which folds to 0. With the nose turned 30 degrees into it the angle is 150 and folds to 30; a
  // wall straight ahead gives 90.
  const float angle = Angle(normal, isInTrick ? road.right : rotation * Vec3::Right());
  // The heading without its sideways part serves as the road's direction, and the turn from there
  // to the real heading is the signed angle. It stays within 90 degrees either way, also for a car
  // that faces backwards.
  return {std::fmin(angle, 180 - angle), SignedAngle(ProjectOnPlane(forward, road.right), forward, road.up)};
}

// Degrees. A drifting car stands across the road by design, and gets its widest drift angle and a little more.
float CriticalWallAngle(const CarController& car) {
  constexpr float driftAllowance = 10;
  // With a widest drift angle of 40 a drifting car is allowed 50 degrees, whatever
  // wallHitCritAngle says.
  return car.IsDrifting() ? GameplaySettings::DriftSettings().angleDriftMax + driftAllowance
                          : GameplaySettings::CollisionSettings().wallHitCritAngle;
}

// Passes all hit points the car has left as the damage, so the sparks are those of a deadly hit
// even if the car survives. Call it before the kill, while the hit points are still there.
void ShowLethalSparks(Collidable& wall, const Collidable& car, const Vec3& point) {
  CollisionFxManager::ProcessSparksByDamage(car.Destructible()->Hp(), wall, car, point);
}

}  // namespace

CollisionProcessor::HitAngles CollisionProcessor::GetHitAngles(CarController& car, const Vec3& normal) {
  return AnglesToWall(car.NetworkProcessor().State().physics, car.Physics().Rotation(), normal);
}

// The rotation is taken from the state's own input and not from the live body, so a re-simulated
// step gets the angle of its own moment.
CollisionProcessor::HitAngles CollisionProcessor::GetHitAnglesByState(const CarState& state,
                                                                      const Vec3& normal) {
  return AnglesToWall(state.physics, state.physics.rigidbodyInput.rotation, normal);
}

// A living car gets nothing from touching the road; only a wreck bounces.
void CollisionProcessor::ResolveCollisioRoad(Collidable& car, Collidable&, const Contact&) {
  if (car.IsDestroyed()) car.GetCarPhysics()->AddBouncingToDestroyed(CarThrowProcessor::ContactType::Road);
}

// --- the first touch ---

void CollisionProcessor::ResolveCollisionBounceWall(Collidable& car, Collidable& wall,
                                                    const Contact& contact) {
  constexpr float shakingSpeedChange = 7.5f;  // m/s
  car.GetCarPhysics()->AddBouncingToDestroyed(CarThrowProcessor::ContactType::Wall);
  car.GetCarController()->NetworkProcessor().Drift_Stop();
  // ProcessHitWallOnEnter and the visual damage read _contactPoint, so this has to come first.
  ValidateContactPoint(contact);
  ProcessHitWallOnEnter(wall, car, contact);
  // Impulse over mass is the change of speed: 12000 on 1500 is 8 m/s and shakes the camera, 10500
  // is 7 m/s and doesn't.
  if (car.IsPlayerCar() && Length(contact.impulse) / car.Rigidbody()->mass > shakingSpeedChange)
    Upward<CameraShakes>::Get().AddCameraShakeWallCollision(
        Sign(Dot(MeanNormalOf(contact), car.Object().Right())));
  // The cooldown of this wall and car holds back the visual damage only. Kills and shakes above
  // don't wait for it.
  if (PassesDamageCooldown(wall, car, GameplaySettings::CarController().wallDamageCooldownTime))
    CollisionFxManager::ProcessVisualDamage(wall, car, _contactPoint, _collision.impulse);
}

// 1. A car that has lost the road is destroyed by any wall, and any car by a column or front wall.
// 2. Nothing happens to a car that heads away from the wall.
// 3. Above the critical angle the wall destroys the car, if it can.
// 4. Otherwise the car begins to scrape along.
void CollisionProcessor::ProcessHitWallOnEnter(Collidable& wall, Collidable& car, const Contact& contact) {
  if (!car.IsAlive()) return;
  CarController& controller = *car.GetCarController();
  const Wall& kind = *wall.GetWall();
  // Goes straight to Kill, so neither canDestruct nor the intro race spares a car without a road
  // position.
  if (!controller.NetworkProcessor().Road_PositionIsValid())
    return Kill(wall, car, _contactPoint, {}, CarHitDirection::None, DamageType::Collision);
  if (!kind.isSideWall) return KillFromColumnFrontHit(car, wall);

  const HitAngles angles = GetHitAngles(controller, MeanNormalOf(contact));
  const bool isLeftSide = HitDirectionProcessor::IsPointLeftOrRight(controller.Physics(), _contactPoint);
  // On a left wall the nose must point left: -5 degrees goes on, 5 is a car that is leaving.
  // Exactly 0 counts as leaving on both sides.
  if (!IsMovingTowardsTheWall(isLeftSide, angles.signedHitAngle)) return;

  // A wall that can't destruct shows the deadly sparks too, and then the car goes on to scrape.
  if (angles.hitAngle > CriticalWallAngle(controller)) {
    ShowLethalSparks(wall, car, _contactPoint);
    if (kind.canDestruct) return WallCollisionkill(wall, car, _contactPoint);
  }
  Upward<CarSparks>::Get().StartContinuousCollision(controller, isLeftSide, kind.surfaceType);
  // Asks for walls already stored, so this contact must get its slot only afterwards; otherwise
  // the driver's scraping time would not start. A car that goes from one wall to the next keeps
  // the time that is running.
  if (const Ref<Participant> driver = car.Driver(); driver && !IsCollidingWithWall(car))
    driver->StartWallCollision();
}

void CollisionProcessor::KillFromColumnFrontHit(Collidable& car, Collidable& wall) {
  ShowLethalSparks(wall, car, _contactPoint);
  // Checked after the sparks, so an undamageable car still shows them.
  if (car.Destructible()->IsUndamageable()) return;
  // The kill is placed at the middle of the nose and not at the contact: a body 4.4 m long puts it
  // 2.2 m ahead of the car's position.
  WallCollisionkill(
      wall, car, car.Object().Position() + car.Object().Forward() * (car.GetCarPhysics()->BodySize().z / 2));
}

// A client destroys its own car at once, and tells the race server.
void CollisionProcessor::WallCollisionkill(Collidable& wall, Collidable& car, const Vec3& point) {
  // canDestruct is asked here because the column hit and the lasting contact arrive without having
  // checked it.
  if ((Tutorial().EnableTutorial() && Tutorial().IsIntroRace()) || !wall.GetWall()->canDestruct) return;
  // True only for the living car of this game's player on a client. Bots and other drivers' cars
  // are killed without that flag.
  const bool initiateByClient =
      car.IsAlive() && car.Driver() && PlayerContext::IsPlayer(*car.Driver()) && UNetwork::IsClient();
  Kill(wall, car, point, {}, CarHitDirection::Front, DamageType::Collision, initiateByClient);
}

// --- the speed that a wall takes ---

void CollisionProcessor::ProcessWallCollisionEffects(CarController& car, const Wall& wall,
                                                     const Contact& contact, const CarState* state) {
  const CollisionSettings& settings = GameplaySettings::CollisionSettings();
  CarNetworkProcessor& processor = car.NetworkProcessor();
  // The settings take km/h while the simulation runs in m/s: 20 m/s is passed as 72.
  const float speed = processor.CarPhysics_ForwardSpeed(), speedKmh = speed / mpsPerKmh;
  // Scales both kinds of loss: 1 takes all of it, 0.5 half, and 0 makes walls cost no speed.
  const float friction = car.PersistentState().bonuses.frictionSpeedLoss;

  float acceleration = 0;
  // A wall that is already known brakes steadily; a new one takes its share of the speed within a
  // single step.
  if (processor.CarCollisionProcessor_IsCollidingWithWall(wall.id)) {
    acceleration = -settings.GetWallContinuousDecceleration(speedKmh) * friction;
    processor.Drift_Stop();
  } else {
    const Vec3 normal = MeanNormalOf(contact);
    const HitAngles angles = state ? GetHitAnglesByState(*state, normal) : GetHitAngles(car, normal);
    processor.CarPhysics_AddSuspensionImpactForce(Length(contact.impulse), normal);
    const float kept = 1 - settings.GetWallHitSpeedDecrease(angles.signedHitAngle, speedKmh) * friction;
    // The hit never aims below the minimum speed. A car that is already slower gets a positive
    // acceleration, which the check below drops, so a wall can't speed it up.
    const float target =
        std::fmax(kept * speed, GameplaySettings::CarPhysics().minForwardSpeedKmh * mpsPerKmh);
    // With a decrease of 0.2, a factor of 1 and a speed of 30 m/s the target is 24. At a step of
    // 0.02 s that is (24 - 30) / 0.02 = -300 m/s².
    acceleration = (target - speed) / Time::Step();
  }
  // canSlowDown governs only the loss of speed. The end of a drift and the jolt to the suspension
  // come from any wall.
  if (wall.canSlowDown && acceleration < 0)
    processor.CarCollisionProcessor_AddExternalAcceleration(acceleration);
  // Must stay last: earlier in the method it would make each first hit look like a contact that
  // goes on.
  processor.CarCollisionProcessor_AddCollidingWall(wall.id);
}

void CollisionProcessor::ResolveWallCollisionPrediction(CarController& car, const Contact& contact) {
  car.NetworkProcessor().Drift_Stop();
  ValidateContactPoint(contact);
}

// --- contacts that go on ---

CollisionProcessor::CarWallCollision* CollisionProcessor::FindActiveCarWallCollision(const Collidable& car,
                                                                                     const Collidable& wall) {
  // Returns a pointer into the array, or null if the pair has no active slot. Don't keep it,
  // because the slot is reused once the contact ends.
  for (CarWallCollision& entry : _carWallCollisions)
    if (entry.isActive && entry.car.Get() == &car && entry.wall.Get() == &wall) return &entry;
  return nullptr;
}

void CollisionProcessor::StorePlayerWallCollision(Collidable& car, Collidable& wall, const Contact& contact) {
  // A pair that is already stored keeps its start time and place, so a repeated report can't put
  // off the check for a stuck car.
  if (FindActiveCarWallCollision(car, wall)) return;
  const auto slot = std::ranges::find(_carWallCollisions, false, &CarWallCollision::isActive);
  // With all slots taken the contact is dropped: the lasting checks and IsCollidingWithWall won't
  // know of it.
  if (slot == _carWallCollisions.end()) return LogError("Car-wall collisions array full!");
  *slot = {.car = car,
           .wall = wall,
           .isActive = true,
           .isJustAdded = true,
           .localContactPoint = car.Object().WorldToLocal().Point(MeanPointOf(contact)),
           .normal = MeanNormalOf(contact),
           .timeStarted = Time::Now(),
           .startPosition = car.GetCarPhysics()->Position()};
}

void CollisionProcessor::UpdateCarWallCollision(Collidable& car, Collidable& wall, const Contact& contact) {
  ProcessWallCollisionEffects(*car.GetCarController(), *wall.GetWall(), contact);
  // The normal follows the wall as it bends, while point, time and place stay those of the start.
  // The speed is taken above even if the pair has no slot.
  if (CarWallCollision* entry = FindActiveCarWallCollision(car, wall)) entry->normal = MeanNormalOf(contact);
}

void CollisionProcessor::ProcessPlayerWallStayCollisions() {
  // An object that is switched off reports no end of its contacts.
  auto isThere = [](Ref<Collidable> one) { return one && one->IsActiveAndEnabled(); };
  // Slots are only flagged and never erased, so a kill or reset inside the loop may clear others
  // without upsetting it.
  for (CarWallCollision& entry : std::views::reverse(_carWallCollisions)) {
    // The order matters: the car is asked whether it lives only after it is known to be there.
    entry.isActive = entry.isActive && isThere(entry.car) && isThere(entry.wall) && entry.car->IsAlive();
    // The exchange reads the flag and clears it at once, so the first pass after storing is
    // skipped and the next one checks.
    if (entry.isActive && !std::exchange(entry.isJustAdded, false)) ProcessHitWallOnStay(entry);
  }
}

void CollisionProcessor::ProcessHitWallOnStay(CarWallCollision& entry) {
  Collidable &car = *entry.car, &wall = *entry.wall;
  if (!wall.GetWall()->isSideWall) return KillFromColumnFrontHit(car, wall);
  CarController& controller = *car.GetCarController();
  const bool isTooSteep = GetHitAngles(controller, entry.normal).hitAngle > CriticalWallAngle(controller);

  const CollisionSettings& settings = GameplaySettings::CollisionSettings();
  if (Time::Now() - entry.timeStarted > settings.stayOnPlaceSecondsForReset) {
    const Vec3 position = controller.Physics().Position();
    // The limit is a squared distance: with a value of 4, a car that moved 1.5 m (2.25) is reset,
    // and one that moved 3 m (9) starts a new period. A car still too steep when the period ends,
    // as at a wall that can't destruct, is reset however far it moved.
    if (isTooSteep || Distance2(position, entry.startPosition) < settings.stayOnPlaceSqrDistance)
      return controller.Reset();
    entry.startPosition = position;
    entry.timeStarted = Time::Now();
  }
  if (!isTooSteep) return;
  // The point was stored in the car's frame, so it has travelled with the car and needs no new
  // contact.
  const Vec3 point = car.Object().LocalToWorld().Point(entry.localContactPoint);
  ShowLethalSparks(wall, car, point);
  WallCollisionkill(wall, car, point);
}

// Both objects report the end; the second report finds the contact gone. A car that already
// touches the next wall keeps its sparks and its scraping time.
void CollisionProcessor::ResolveCollisionExit(Collidable& lhs, Collidable& rhs) {
  // The two arrive in either order, so the car is sorted out first. A pair without a slot, such as
  // two cars, finds nothing.
  CarWallCollision* entry = FindActiveCarWallCollision(lhs.IsCar() ? lhs : rhs, lhs.IsCar() ? rhs : lhs);
  if (!entry) return;
  // Cleared before the call below, which asks whether the car still touches a wall. It would find
  // this very slot and never end the sparks.
  entry->isActive = false;
  ResolveCollisionExitWall(*entry);
}

void CollisionProcessor::ResolveCollisionExitWall(const CarWallCollision& entry) const {
  const Collidable& car = *entry.car;
  if (!car.IsAlive() || IsCollidingWithWall(car)) return;
  Upward<CarSparks>::Get().EndContinuousCollision(*car.GetCarController());
  if (const Ref<Participant> driver = car.Driver()) driver->StopWallCollision();
}

void CollisionProcessor::ForceStopCarWallCollisionProcessing(const CarController& car) {
  // Takes the first active slot in array order, which need not be the oldest contact, since freed
  // slots are filled again. Other walls stay stored, and sparks are not ended here.
  const auto first = std::ranges::find_if(_carWallCollisions, [&](const CarWallCollision& entry) {
    return entry.isActive && entry.car == car.GetCollidable();
  });
  if (first != _carWallCollisions.end()) first->isActive = false;
}

void CollisionProcessor::RemoveCarFromCollisions(const Collidable& car) {
  // Clears only the flags; the sparks and the driver's scraping time are left as they are.
  for (CarWallCollision& entry : _carWallCollisions)
    if (entry.car.Get() == &car) entry.isActive = false;
}

bool CollisionProcessor::IsCollidingWithWall(const Collidable& car) const {
  return std::ranges::any_of(_carWallCollisions, [&](const CarWallCollision& entry) {
    return entry.isActive && entry.car.Get() == &car;
  });
}

bool CollisionProcessor::IsCollidingWithWall(const CarPhysics& car) const {
  return IsCollidingWithWall(*car.Get<Collidable>());
}

void CollisionProcessor::ApplyDestructionForces(const Collidable& car) {
  constexpr float speedKept = 0.8f, spinKept = 0.01f;
  Body& body = *car.Rigidbody();
  const Vec3 right = car.Object().Right();
  // Only the sideways part changes sign: 5 m/s to the right and 20 forward become 4 to the left
  // and 16 forward. The result is the same for a wall on either side, as the mirror has no front
  // or back.
  body.SetVelocity(Reflect(body.Velocity(), right) * speedKept);
  // Only a hundredth of the spin is left, so the car slides off the wall almost without turning.
  body.SetAngularVelocity(Reflect(body.AngularVelocity(), right) * spinKept);
}

}  // namespace zr
