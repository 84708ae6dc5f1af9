/*
 * Turns a settled collision into dents and sparks on cars. ProcessVisualDamage first decides who
 * was hit: a wreck, the only car of the two, or whomever ResolveAttackerAndVictim leaves as victim
 * between two cars. DentVictim then picks the dent settings by the kind of attacker, and Dent
 * applies them and notifies the listeners. No state is kept, and whether a car is alive is read at
 * the time of the call, so damage has to be dealt first for the lethal settings to be chosen.
 */
#include "race/gameplay/collisions/collision_fx_manager.h"

#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/hit_direction_processor.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/car_dents.h"
#include "race/upward/looks/car_sparks.h"

namespace zr {

namespace {

void Dent(const Collidable& car, const CarVisualDamageSettings::Entry& dent, const Vec3& point) {
  const Ref<CarController> controller = car.GetCarController();
  // A party without a controller gets neither a mark nor a notification.
  if (!controller) return;
  Upward<CarDents>::Get().AddDamage(*controller, point, dent.type, dent.area, dent.damage, dent.wholeDamage);
  CollisionFxManager::onDented.SafetyInvoke(*controller, dent.damage);
}

// Null for two bots, who don't dent each other.
const CarVisualDamageSettings::Pair* DentsOfTwoCars(const Collidable& attacker, const Collidable& victim) {
  const CarVisualDamageSettings& settings = GameplaySettings::CarVisualDamage();
  auto isBot = [](const Collidable& car) { return car.Driver() && car.Driver()->isBot; };
  // The order decides: a statist attacker settles it even if the victim is a statist too, and bots
  // are looked at last. A car without a driver counts as no bot. So a human who hits a bot or
  // another human gets carHitAI, and a bot that hits a human gets aiHitCar.
  if (attacker.GetCarController()->IsStatist()) return &settings.dummyHitCar;
  if (victim.GetCarController()->IsStatist()) return &settings.carHitDummy;
  if (!isBot(attacker)) return &settings.carHitAI;
  return isBot(victim) ? nullptr : &settings.aiHitCar;
}

void DentVictim(const Collidable& attacker, const Collidable& victim, const Vec3& point) {
  const CarVisualDamageSettings& settings = GameplaySettings::CarVisualDamage();
  // Undestructible things dent like walls, and this test comes before the one for obstacles.
  if (attacker.type == CollidableType::Undestructible || attacker.GetWall()) {
    Dent(victim, victim.IsAlive() ? settings.hitByWallNonLethal : settings.hitByWallLethal, point);
  } else if (const Ref<DestructibleObstacle> obstacle = attacker.Obstacle()) {
    Dent(victim,
         obstacle->reduceCarSpeedOnCollision ? settings.hitByBigObstacle : settings.hitBySmallObstacle,
         point);
  } else if (attacker.IsCar() && victim.IsCar()) {
    const CarVisualDamageSettings::Pair* dents = DentsOfTwoCars(attacker, victim);
    if (!dents) return;
    // The attacker is marked as well, and its dent doesn't depend on whether the victim survived.
    Dent(attacker, dents->attacker, point);
    Dent(victim, victim.IsAlive() ? dents->victim : dents->victimLethal, point);
  }
}

bool SteersTowards(const Collidable& car, CarHitDirection side) {
  // Any side but Left is compared with the right strafe, so the caller must first make sure that
  // the hit is a lateral one.
  return car.GetCarController()->StrafeState() ==
         (side == CarHitDirection::Left ? CarController::Strafe::Left : CarController::Strafe::Right);
}

}  // namespace

void CollisionFxManager::ProcessSparksByDamage(float damage, Ref<Collidable> attacker,
                                               const Collidable& victim, const Vec3& contactPoint) {
  // Victims that are no cars throw no sparks.
  if (victim.IsCar())
    Upward<CarSparks>::Get().AddDamageSparks(*victim.GetCarController(), damage, contactPoint, attacker);
}

void CollisionFxManager::ProcessVisualDamage(const Collidable& lhs, const Collidable& rhs,
                                             const Vec3& contactPoint, const Vec3& impulse) {
  // Of the two, a wreck is the victim. A prop is none: it breaks at the first touch, before the car gets its dent.
  if (lhs.IsCar() && lhs.IsDestroyed()) return DentVictim(rhs, lhs, contactPoint);
  // With two wrecks the test above has already taken lhs as the victim, so DentVictim runs once.
  if (rhs.IsCar() && rhs.IsDestroyed()) return DentVictim(lhs, rhs, contactPoint);
  if (lhs.IsCar() && rhs.IsCar()) {
    const Attackers attackers = ResolveAttackerAndVictim(lhs, rhs, contactPoint, impulse);
    // {true, false} makes rhs the only victim. {true, true} and {false, false} both run the two
    // calls, so that each car takes a turn as victim.
    if (attackers.lhs || !attackers.rhs) DentVictim(lhs, rhs, contactPoint);
    if (attackers.rhs || !attackers.lhs) DentVictim(rhs, lhs, contactPoint);
  } else if (rhs.IsCar()) {
    DentVictim(lhs, rhs, contactPoint);
  } else if (lhs.IsCar()) {
    DentVictim(rhs, lhs, contactPoint);
  }
}

// Later rules overrule earlier ones: a one-hit car is the victim; the one car that hits with its nose attacks; side by
// side, whoever steers into the other attacks as well.
CollisionFxManager::Attackers CollisionFxManager::ResolveAttackerAndVictim(const Collidable& lhs,
                                                                           const Collidable& rhs,
                                                                           const Vec3& contactPoint,
                                                                           const Vec3& impulse) {
  using Directions = HitDirectionProcessor;
  const CarHitDirection lhsSide =
      Directions::HitDirectionExtended(*lhs.GetCarPhysics(), *rhs.GetCarPhysics(), contactPoint, impulse);
  const CarHitDirection rhsSide =
      Directions::HitDirectionExtended(*rhs.GetCarPhysics(), *lhs.GetCarPhysics(), contactPoint, impulse);
  const bool isLhsNose = lhsSide == CarHitDirection::Front, isRhsNose = rhsSide == CarHitDirection::Front;

  Attackers attackers;
  if (lhs.IsOneHit()) attackers = {false, true};
  if (rhs.IsOneHit()) attackers = {true, false};
  // Overrules the one-hit result only when exactly one car hits with its nose: Front against Rear
  // gives {true, false}. Nose to nose, the earlier result stands.
  if (isLhsNose != isRhsNose) attackers = {isLhsNose, isRhsNose};
  if (Directions::IsSideHitDirection(lhsSide) && Directions::IsSideHitDirection(rhsSide)) {
    // Steering can only add an attacker here, so one that was named above stays named.
    attackers.lhs |= SteersTowards(lhs, lhsSide);
    attackers.rhs |= SteersTowards(rhs, rhsSide);
  }
  return attackers;
}

}  // namespace zr
