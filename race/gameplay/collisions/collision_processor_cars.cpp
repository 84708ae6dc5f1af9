/*
 * Settles what happens when two cars touch, and sends each destruction through Kill and the softer
 * effects through the cars' network processors. ResolveCollisionCars validates the contact point
 * first, because the hit directions and kills that follow read the shared _contactPoint. A
 * prediction takes the same path but stops before shakes, notifications and suspension.
 * ProcessCollisionReactionExperimental is a separate path that sees the contact from one car's
 * side and relies only on the contact it is given. The air separation works from the register of
 * touching cars, and the detach slowdown from a single pair.
 */
#include <algorithm>

#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/collisions/car_collision_effect_manager.h"
#include "race/gameplay/collisions/collision_fx_manager.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/upward/looks/camera_shakes.h"

// What happens when two cars touch. A contact either destroys a car outright or costs it no hit points at all.

namespace zr {

namespace {

// The boost ram asks this of both cars, so two cars that both have extra acceleration cancel out
// and neither can ram the other.
bool HasExtraAcceleration(const Collidable& car) {
  const CarNetworkProcessor& processor = car.GetCarController()->NetworkProcessor();
  return processor.Boost_HaveAcceleration() || processor.Drift_HaveBonusAccel() ||
         processor.HaveExternalAccel();
}

// Whether a ray comes down on the top of the car's box. The box is switched off while the car drives, so the physics
// can't be asked.
bool HitsRoof(const Ray& ray, const Collidable& car) {
  constexpr float reach = 4, tolerance = 0.1f;  // metres
  const BoxCollider& box = *car.GetBoxCollider();
  const Quat toCar = Inverse(car.Rigidbody()->Rotation());
  // In the box's own frame the box is centred on zero and lies along the axes, so its top is
  // simply the plane y = half.y.
  const Ray local{toCar * (ray.origin - car.Rigidbody()->Position()) - box.center, toCar * ray.direction};
  const Vec3 half = box.size / 2;
  // A level or rising ray can't come down on the top. Leaving here also keeps the division below
  // away from zero.
  if (local.direction.y >= 0 || std::fabs(box.center.y) > tolerance) return false;
  // With half.y 0.6, a start at y 1.6 and a direction of -1 the distance is (0.6 - 1.6) / -1 = 1,
  // a hit if x and z fit. A start at 0.4, already below the top, gives -0.2 and is refused.
  const float distance = (half.y - local.origin.y) / local.direction.y;
  const Vec3 point = local.At(distance);
  return distance >= 0 && distance <= reach && std::fabs(point.x) <= half.x && std::fabs(point.z) <= half.z;
}

}  // namespace

// Reads the stored _contactPoint, not a point of the contact passed in, so ValidateContactPoint
// has to run for the same contact first.
CarHitDirection CollisionProcessor::GetHitDirection(const CarPhysics& target, const Contact& contact,
                                                    Pose pose) const {
  return HitDirectionProcessor::HitDirectionByImpulseCondition(target, contact.impulse, _contactPoint, pose);
}

// Has the signature of ResolveCollisionMethod. Null poses mean the cars as they stand now.
void CollisionProcessor::ResolveCollisionCars(Collidable& lhs, Collidable& rhs, const Contact& contact) {
  ResolveCollisionCars(lhs, rhs, contact, nullptr, nullptr, false);
}

void CollisionProcessor::ResolveCollisionCars(Collidable& lhs, Collidable& rhs, const Contact& contact,
                                              Pose lhsPose, Pose rhsPose, bool isPrediction) {
  if (!lhs.IsAlive() || !rhs.IsAlive()) {
    // The inequality holds only for one living car and one wreck, and then the wreck bounces. Two
    // wrecks are left alone.
    if (lhs.IsAlive() != rhs.IsAlive() && !isPrediction)
      (lhs.IsAlive() ? rhs : lhs)
          .GetCarPhysics()
          ->AddBouncingToDestroyed(CarThrowProcessor::ContactType::Car);
    return;
  }
  ValidateContactPoint(contact);
  ApplyCarToCarCollisionDamageAndVelocity(lhs, rhs, contact, lhsPose, rhsPose, isPrediction);
  if (isPrediction) return;
  const float strength = Length(contact.impulse);
  // One impulse serves both cars: as it is for lhs, negated for rhs. Whoever swaps the cars must
  // also turn the impulse round, or both suspensions are pushed the wrong way.
  lhs.GetCarController()->NetworkProcessor().CarPhysics_AddSuspensionImpactForce(strength, contact.impulse);
  rhs.GetCarController()->NetworkProcessor().CarPhysics_AddSuspensionImpactForce(strength, -contact.impulse);
  CollisionFxManager::ProcessVisualDamage(lhs, rhs, _contactPoint, contact.impulse);
}

// 1. Of a one-hit car and a normal one, the one-hit car is destroyed.
// 2. Otherwise a car that lands on the other's roof crushes it.
// 3. The camera shakes for the player, and both cars' hits are announced.
// A prediction ends after the first step.
void CollisionProcessor::ApplyCarToCarCollisionDamageAndVelocity(Collidable& lhs, Collidable& rhs,
                                                                 const Contact& contact, Pose lhsPose,
                                                                 Pose rhsPose, bool isPrediction) {
  const CarHitDirection lhsSide = GetHitDirection(*lhs.GetCarPhysics(), contact, lhsPose);
  const CarHitDirection rhsSide = GetHitDirection(*rhs.GetCarPhysics(), contact, rhsPose);
  const bool isLhsPlayer = lhs.IsPlayerCar(), isRhsPlayer = rhs.IsPlayerCar();

  // Only a difference counts. Two one-hit cars are treated like two normal ones and go on to the
  // roof test.
  const bool isOneHitKill = lhs.IsOneHit() != rhs.IsOneHit();
  if (isOneHitKill)
    Kill(lhs.IsOneHit() ? rhs : lhs, lhs.IsOneHit() ? lhs : rhs, _contactPoint, contact.impulse,
         CarHitDirection::None, DamageType::Collision);
  if (isPrediction) return;

  // At most one car is crushed: lhs is asked first, and rhs only if lhs did not land on it. After
  // a one-hit kill neither is asked.
  const bool lhsCrushes = !isOneHitKill && IsVerticalCollision(lhs, rhs);
  const bool rhsCrushes = !isOneHitKill && !lhsCrushes && !rhs.IsOneHit() && IsVerticalCollision(rhs, lhs);
  if (lhsCrushes) ProcessVerticalCollision(lhs, rhs);
  if (rhsCrushes) ProcessVerticalCollision(rhs, lhs);

  // One shake for the pair: 1 if lhs is the player's car, otherwise -1.
  if (isLhsPlayer || isRhsPlayer)
    Upward<CameraShakes>::Get().AddCameraCarShakeCollision(isLhsPlayer ? 1 : -1);
  // Raised after the kills, so a listener may receive a car that is already destroyed. The last
  // argument is true only for a car that crushed the other; a one-hit kill reports false for both.
  onCarHit.SafetyInvoke(lhs, lhsSide, lhsCrushes);
  onCarHit.SafetyInvoke(rhs, rhsSide, rhsCrushes);
}

// Looks down from every wheel that is off the ground, and from between two such wheels.
bool CollisionProcessor::IsVerticalCollision(const Collidable& attacker, const Collidable& victim) {
  const std::vector<Ref<CarWheelPhysics>>& wheels = attacker.GetCarPhysics()->wheels;
  // Up to two wheels may still stand on the road, as when a car hangs over the other with one end.
  if (std::ranges::count_if(wheels, [](const auto& wheel) { return wheel->IsOnGround(); }) > 2) return false;

  const CarController &top = *attacker.GetCarController(), &bottom = *victim.GetCarController();
  // The road's normal is preferred to the world's up, because on a tilted road a ray straight down
  // could miss the roof that lies under the wheels.
  const Vec3 up = !top.IsInTheAir()      ? top.NormalToRoad()
                  : !bottom.IsInTheAir() ? bottom.NormalToRoad()
                                         : Vec3::Up();
  // Equal indices probe below the wheel itself, since the mean of a point with itself is that
  // point. The other four go round the ring 0, 1, 3, 2 and find a roof that fits between two
  // wheels. The car must have at least four wheels.
  constexpr std::array<std::pair<size_t, size_t>, 8> probes{
      {{0, 0}, {1, 1}, {2, 2}, {3, 3}, {0, 1}, {1, 3}, {3, 2}, {2, 0}}};
  return std::ranges::any_of(probes, [&](const auto& probe) {
    const CarWheelPhysics &a = *wheels[probe.first], &b = *wheels[probe.second];
    // A grounded wheel rules out each probe it is part of: with wheel 0 down, {0, 0}, {0, 1} and
    // {2, 0} are skipped and five are left.
    return !a.IsOnGround() && !b.IsOnGround() &&
           HitsRoof({(a.WorldAttachPointCached() + b.WorldAttachPointCached()) / 2, -up}, victim);
  });
}

// Point and impulse come from the stored contact, so this may run only while that pair is being
// resolved.
void CollisionProcessor::ProcessVerticalCollision(Collidable& attacker, Collidable& victim) {
  Kill(attacker, victim, _contactPoint, _collision.impulse, CarHitDirection::Up,
       DamageType::VerticalCollision);
  // On a victim that survived under its shield the mark would cut its next destruction short.
  if (victim.IsDestroyed()) victim.Destructible()->destructionModifier.removeInstantly = true;
}

void CollisionProcessor::ProcessCollisionReactionExperimental(const Contact& contact, Collidable& me,
                                                              Collidable& other, Pose myPose, Pose otherPose,
                                                              bool isPrediction) {
  // A one-hit car gets no push here either; its contact with a normal car is settled in
  // ApplyCarToCarCollisionDamageAndVelocity.
  if (!me.IsAlive() || !other.IsAlive() || me.IsOneHit() || other.IsOneHit()) return;
  using Directions = HitDirectionProcessor;
  const CarPhysics &myCar = *me.GetCarPhysics(), &otherCar = *other.GetCarPhysics();
  // Taken from this contact, because _contactPoint may belong to another pair that was resolved
  // later.
  const Vec3 point = FirstPointOf(&contact), push = Normalized(contact.impulse);
  const CarHitDirection mySide =
      Directions::HitDirectionExtended(myCar, otherCar, point, push, myPose, otherPose);
  const CarHitDirection otherSide =
      Directions::HitDirectionExtended(otherCar, myCar, point, push, otherPose, myPose);
  // What is only foreseen must not move the car yet: its driver's game knows nothing of it.
  if (!isPrediction) ProcessCollisionReaction(contact, *me.GetCarController(), mySide);

  const float angle = Angle(myPose ? myPose->rotation * Vec3::Forward() : me.Object().Forward(),
                            otherPose ? otherPose->rotation * Vec3::Forward() : other.Object().Forward());
  // Same and opposite headings both count as parallel: 170 degrees becomes min(170, 10) = 10,
  // while 90 stays 90.
  const float fromParallel = std::fmin(angle, 180 - angle);
  // `me` is the rammer here. The side alone is not enough: the place of the point on the other car
  // is checked too.
  const bool isBoostRam = HasExtraAcceleration(me) && !HasExtraAcceleration(other) &&
                          otherSide == CarHitDirection::Rear &&
                          !Directions::IsPointFrontOrRear(other, point, otherPose);
  // Here `me` is the victim, with the other's nose in its side. The reverse case is found when the
  // call is made for the other car.
  const bool isHitInTheSide =
      otherSide == CarHitDirection::Front && Directions::IsSideHitDirection(mySide) &&
      fromParallel > GameplaySettings::CollisionSettings().carNoseToSideDestructionAngle;
  // The two cases exclude each other, since otherSide can't be both Rear and Front. Unlike the
  // push, the kills also run in a prediction.
  if (isBoostRam)
    Kill(me, other, point, contact.impulse, CarHitDirection::Rear, DamageType::BooostCollision);
  else if (isHitInTheSide)
    Kill(other, me, point, contact.impulse, mySide, DamageType::Collision);
}

void CollisionProcessor::ProcessCollisionReaction(const Contact& contact, CarController& target,
                                                  CarHitDirection hitDirection) {
  // How far the simulated speed follows what the solver has made of the body's.
  constexpr float frontSpeedBlend = 0.35f, rearSpeedBlend = 0.85f;
  CarNetworkProcessor& processor = target.NetworkProcessor();
  if (!UNetwork::IsConnected()) processor.CarCollisionProcessor_ApplyCollisionImpact(contact.impulse);
  processor.CarCollisionProcessor_SynchronizeRbModel();
  processor.CarPhysics_SynchronizeRbModel();
  AddPhysicsBodyImpact(target, contact, 1);
  // A car that hits nose first while boosting gets no speed blend, and neither does one hit in the
  // side.
  if (hitDirection == CarHitDirection::Front && !processor.Boost_HaveAcceleration())
    processor.CarPhysics_SynchronizeRbSpeed(frontSpeedBlend);
  if (hitDirection == CarHitDirection::Rear) processor.CarPhysics_SynchronizeRbSpeed(rearSpeedBlend);
}

void CollisionProcessor::AddPhysicsBodyImpact(CarController& car, const Contact& contact, float power) {
  // Impulse over mass is a change of speed: 6000 on a mass of 1500 gives 4 m/s at power 1. The
  // mass is that of the collision parameters and must not be zero.
  const float speed = Length(contact.impulse) * power / car.GetCollidable()->GetCollisionParam()->mass;
  // The impulse gives only the size; the direction is that of the mean normal. The second argument
  // is the lever from the car's position to the contact, in world axes.
  car.NetworkProcessor().CarPhysics_AddImpactForce(
      Normalized(MeanNormalOf(contact)) * speed, MeanPointOf(contact) - car.Object().Position(),
      GameplaySettings::CollisionSettings().collisionImpactDuration);
}

void CollisionProcessor::ProcessAirJumpSeparation() {
  constexpr float metresPerStep = 0.025f;
  // A flying car follows its jump simulation, so the push goes into that and not into the body. It
  // is added to v0, so the jump's own motion is kept.
  auto push = [](CarController& car, const Vec3& velocity) {
    JumpSimulation& jump = car.NetworkProcessor().CarPhysics_JumpSimulation();
    jump.PatchVelocity(jump.v0 + velocity, car.NetworkProcessor().CarPhysics_JumpSimulationTime());
  };
  const auto& cars = CarController::Instances();
  for (auto car = cars.begin(); car != cars.end(); ++car) {
    if (!(*car)->IsInTheAir()) continue;
    for (const CarCollisionRegister::Item& item : _carCollisionRegister.GetData(*(*car)->GetCollidable())) {
      // Both cars list the contact; the earlier one in the list handles it.
      const auto other =
          std::find(car, cars.end(), item.other ? item.other->GetCarController().Get() : nullptr);
      // Not found means that the other car comes earlier in the list and has had its turn, or is
      // no longer there.
      if (other == cars.end() || !(*other)->IsInTheAir()) continue;
      // Dividing by the step turns a distance into a speed: at a step of 0.02 s each car gets
      // 0.025 / 0.02 = 1.25 m/s, and the two part at 2.5 m/s.
      const Vec3 apart = Normalized((*car)->Object().Position() - (*other)->Object().Position()) *
                         (metresPerStep / Time::Step());
      push(**car, apart);
      push(**other, -apart);
    }
  }
}

void CollisionProcessor::ApplyDetachSlowdown(Collidable& car, Collidable& carCollidingWithWall) {
  constexpr float speedDelta = -0.1f, seconds = 0.2f;
  // Measured along the heading of `car` alone: at 12 m with the other at 10 m the result is 2, so
  // `car` is ahead and the other is slowed. Level cars count `car` as ahead.
  const bool isAhead =
      Dot(car.Object().Forward(), car.Object().Position() - carCollidingWithWall.Object().Position()) >= 0;
  Collidable& behind = isAhead ? carCollidingWithWall : car;
  CarCollisionEffectManager& effects = *CarCollisionEffectManager::Instance();
  // Must come before the start below, or it would end the new effect too. It also keeps repeated
  // slowdowns from adding up.
  effects.TerminateAllEffects(behind, CarCollisionEffectManager::EffectType::Velocity);
  effects.StartForwardVelocityEffect(behind, isAhead ? car : carCollidingWithWall, speedDelta, {}, seconds);
}

// Only the sideways offset counts: a car 20 m ahead and 1 m to the right still gives 1, and one to
// the left -1.
float CollisionProcessor::CheckDirectionDebug(const Collidable& target, const Collidable& other) {
  return Sign(Dot(target.Object().Right(), other.Object().Position() - target.Object().Position()));
}

}  // namespace zr
