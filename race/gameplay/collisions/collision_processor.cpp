/*
 * Receives the contacts of a physics step and turns them into damage, marks and notifications.
 * ResolveCollision drops mirrored reports, puts the pair in type order and calls the handler from
 * a table that Init fills. Damage and marks read the shared _collision and _contactPoint, which
 * therefore have to be set first. OnStep clears the pair cache before new contacts come in, and
 * EndEveryStep looks for jams before it resets the register. Kills for lasting contacts and jams
 * enter through OnContinuousProcessorCarKill and may replace the shared contact.
 */
#include "race/gameplay/collisions/collision_processor.h"

#include <algorithm>

#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/collisions/collision_fx_manager.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/camera_shakes.h"

namespace zr {

void CollisionProcessor::Init() {
  SingletonDestructible::Init();
  using enum CollidableType;
  // Every cell gets a handler before the special ones are set, so a pair without a method of its
  // own never calls through a null pointer.
  for (auto& row : _collisionMethods) row.fill(&CollisionProcessor::ResolveCollisionDefault);
  RegisterCollisionMethod(Car, Car, &CollisionProcessor::ResolveCollisionCars);
  RegisterCollisionMethod(Car, Road, &CollisionProcessor::ResolveCollisioRoad);
  RegisterCollisionMethod(Car, Obstacle, &CollisionProcessor::ResolveCollisioObstacles);
  RegisterCollisionMethod(Car, TrapObstacle, &CollisionProcessor::ResolveCollisioObstacles);
  RegisterCollisionMethod(Car, BounceWall, &CollisionProcessor::ResolveCollisionBounceWall);
}

void CollisionProcessor::RegisterCollisionMethod(CollidableType a, CollidableType b,
                                                 ResolveCollisionMethod method) {
  const auto first = static_cast<size_t>(a), second = static_cast<size_t>(b);
  // Both orders are written, so the table gives the same handler whichever type is looked up
  // first.
  _collisionMethods[first][second] = _collisionMethods[second][first] = method;
}

// --- a physics step: OnStep, the cars' ticks, the solver with its contacts, EndEveryStep ---

void CollisionProcessor::OnStarted() { StartRoutine(EndEveryStep()); }

void CollisionProcessor::OnStep() {
  ProcessPlayerWallStayCollisions();
  _carPairs.RemoveInvalidPairs();
  // A pair met as A, B would otherwise be dropped when a later step reports it as B, A.
  _collisionCache.clear();
}

Routine CollisionProcessor::EndEveryStep() {
  for (;;) {
    co_await EndOfStep();
    try {
      if (!isCollisionDestructionDisabled) _collisionJamProcessor.ProcessAll();
    } catch (const std::exception& error) {
      // A failing listener of one kill must not end this routine for the rest of the race.
      LogError("Exception in the search for jammed cars: {0}", error.what());
    }
    // Stands outside the try, so it also runs after a failed search or when jams are switched off.
    // Otherwise this step's contacts would mix with those of the next.
    _carCollisionRegister.ResetRegister();
  }
}

void CollisionProcessor::ResolveCollision(Collidable& lhs, Collidable& rhs, const Contact& contact) {
  if (std::ranges::count(_collisionCache, std::pair{Ref(rhs), Ref(lhs)}) > 0)
    return;  // the other side's report
  // Set before listeners and handlers run, because DoDamage falls back on it when it is given no
  // contact.
  _collision = contact;
  _collisionCache.emplace_back(lhs, rhs);
  onResolveCollisionBegin.SafetyInvoke(lhs, rhs);

  // The lower enum value goes first, and handlers such as the one for obstacles rely on finding
  // the car there. Equal types change places: for two cars, first is rhs and second is lhs.
  Collidable& first = lhs.type < rhs.type ? lhs : rhs;
  Collidable& second = lhs.type < rhs.type ? rhs : lhs;
  (this->*_collisionMethods[static_cast<size_t>(first.type)][static_cast<size_t>(second.type)])(first, second,
                                                                                                contact);
  if (first.IsCar() && (second.type == CollidableType::BounceWall || second.type == CollidableType::TurnWall))
    StorePlayerWallCollision(first, second, contact);
}

void CollisionProcessor::ValidateContactPoint(const Contact& contact) {
  // Sparks and damage events read this point, so a handler has to set it before it deals damage. A
  // contact without points gives the zero vector.
  _contactPoint = MeanPointOf(contact);
}

void CollisionProcessor::ResolveCollisionDefault(Collidable& lhs, Collidable& rhs, const Contact&) {
  // Each party may hurt the other. DoDealerDamage skips a direction in which there is no dealer or
  // nothing destructible.
  DoDealerDamage(lhs, rhs, DamageType::Collision);
  DoDealerDamage(rhs, lhs, DamageType::Collision);
}

// --- obstacles: only a hit head-on hurts; what happens to the obstacle is its own business ---

void CollisionProcessor::ResolveCollisioObstacles(Collidable& car, Collidable& obstacle,
                                                  const Contact& contact) {
  // A contact within the cooldown ends here, without sparks, damage or onCarHit.
  if (!PassesDamageCooldown(obstacle, car, GameplaySettings::CarController().carDamageCooldownTime)) return;
  ValidateContactPoint(contact);
  // These sparks get the hit points the car has before the damage below, and they appear for hits
  // from any direction.
  if (obstacle.Obstacle() && obstacle.Obstacle()->showSparksOnCollision)
    CollisionFxManager::ProcessSparksByDamage(car.Destructible()->Hp(), obstacle, car, _contactPoint);

  const CarHitDirection direction = GetHitDirection(*car.GetCarPhysics(), contact);
  if (direction == CarHitDirection::Front) {
    // Without a param the damage is 0, but DoDamage still runs and its listeners still hear of the
    // hit.
    const Ref<CollisionParam> param = obstacle.GetCollisionParam();
    DoDamage(obstacle, car, DamageType::Collision, param ? param->DamageDestructible() : 0);
    CollisionFxManager::ProcessVisualDamage(obstacle, car, _contactPoint, _collision.impulse);
  }
  onCarHit.SafetyInvoke(car, direction, false);
}

// Contacts that are held back don't lengthen the cooldown.
bool CollisionProcessor::PassesDamageCooldown(Collidable& other, Collidable& car, float cooldownSeconds) {
  // Sweeps the expired stamps of all pairs, not just this one. With a cooldown of 0.5 s, a contact
  // at 10 s holds back the same pair up to and including 10.5 s; another obstacle still passes.
  std::erase_if(_damageTimeStamps, [](const DamageTimeStamp& stamp) { return Time::Now() > stamp.until; });
  for (const DamageTimeStamp& stamp : _damageTimeStamps)
    if (stamp.other == Ref(other) && stamp.car == Ref(car)) return false;
  _damageTimeStamps.push_back({other, car, Time::Now() + cooldownSeconds});
  return true;
}

// --- damage ---

void CollisionProcessor::DoDamage(Ref<Collidable> attacker, Collidable& victim, DamageType type, float damage,
                                  const Contact* contact, bool isPrediction, bool initiateByClient) {
  // A car that is already dead is turned away, so several lethal contacts in one step announce its
  // destruction once.
  if (!victim.IsAlive() || victim.Destructible()->IsUndamageable()) return;
  // A car without a destruction delay loses him in the call.
  const Ref<Participant> victimDriver = victim.Driver();
  victim.Destructible()->DoDamage(damage, attacker ? attacker->GetDamageDealer() : Ref<DamageDealer>(), type,
                                  contact ? contact : &_collision, isPrediction, initiateByClient);
  // A prediction goes no further than the destructible: no attacker is remembered, and no sparks
  // or events follow.
  if (isPrediction) return;

  const CollidableType kind = attacker ? attacker->type : CollidableType::None;
  if (kind == CollidableType::Car || kind == CollidableType::HeavyCar) {
    // Noted before the test for survival, so that the attack that wrecks the victim counts for the
    // takedown below.
    victim.lastAttackByCarTime = Time::Now();
    victim.lastAttacker = attacker->Driver();
  }
  CollisionFxManager::ProcessSparksByDamage(damage, attacker, victim, _contactPoint);

  // Survivors get the damage events and wrecks the destruction events, never both from one call.
  // Damage by a HeavyCar is remembered above but has no event here.
  if (victim.IsAlive()) {
    if (kind == CollidableType::BounceWall)
      onDamageByWall.SafetyInvoke(*attacker, victim, _contactPoint, damage);
    if (kind == CollidableType::Obstacle || kind == CollidableType::TrapObstacle)
      onDamageByObstacle.SafetyInvoke(*attacker, victim, _contactPoint, damage);
    if (kind == CollidableType::Car) onDamageByCar.SafetyInvoke(*attacker, victim, _contactPoint, damage);
    return;
  }
  DoDestructionEffect(victim, attacker, false);
  if (!victimDriver) return;
  // Credits the last car that hit the victim, even if something else finished it. With a cache
  // time of 3 s and a hit at 20 s, a wreck at 22 s is a takedown, while one at 23 s is not.
  if (victim.lastAttacker &&
      Time::Now() < victim.lastAttackByCarTime + GameplaySettings::RaceEvents().lastAttackerCacheTime)
    TakedownByCar(*victim.lastAttacker, *victimDriver);
  if (!victimDriver->isBot) onPlayerDestruct.SafetyInvoke();
}

void CollisionProcessor::DoDealerDamage(Collidable& attacker, Collidable& victim, DamageType type,
                                        bool isPrediction, bool initiateByClient) {
  // The damage comes from the attacker's dealer and goes straight to the destructible, so the
  // attacker memory, sparks and events of DoDamage don't take part.
  const Ref<DamageDealer> dealer = attacker.GetDamageDealer();
  if (dealer && victim.Destructible())
    victim.Destructible()->DoDamage(dealer->Damage(), dealer, type, &_collision, isPrediction,
                                    initiateByClient);
}

void CollisionProcessor::Kill(Ref<Collidable> attacker, Collidable& victim, const Vec3& contactPoint,
                              const Vec3& impulse, CarHitDirection /*hitDirection*/, DamageType type,
                              bool initiateByClient) {
  // A lasting contact, a jam or a mine kills after others have met, whose contact says nothing about this wreck.
  const std::pair pair{attacker, Ref(victim)}, mirrored{Ref(victim), attacker};
  // Only the last cached pair, in either order, still owns _collision; contacts of earlier pairs
  // have been overwritten.
  if (_collisionCache.empty() || (_collisionCache.back() != pair && _collisionCache.back() != mirrored)) {
    _collision = {.impulse = impulse, .count = 1, .points = {{{.point = contactPoint}}}};
    _contactPoint = contactPoint;
  }
  // Deals all the hit points that are left. It comes before the marks, so that ProcessVisualDamage
  // finds the wreck and takes it for the victim.
  DoDamage(attacker, victim, type, victim.Destructible()->Hp(), nullptr, false, initiateByClient);
  if (attacker) CollisionFxManager::ProcessVisualDamage(*attacker, victim, contactPoint, impulse);
}

void CollisionProcessor::DoDestructionEffect(Collidable& victim, Ref<Collidable> attacker, bool isByServer) {
  // Exactly one of the three events goes out. Without an attacker the default is chosen, so the
  // other two can dereference it.
  switch (attacker ? attacker->type : CollidableType::None) {
    case CollidableType::Obstacle: return onDestructedByEnvironment.SafetyInvoke(victim, *attacker);
    case CollidableType::TrapObstacle: return onDestructedByTrapObstacle.SafetyInvoke(victim, *attacker);
    default: return onDestructed.SafetyInvoke(victim, attacker, isByServer);
  }
}

void CollisionProcessor::OnContinuousProcessorCarKill(Collidable& attacker, Collidable& victim,
                                                      const Vec3& contactPoint, const Vec3& impulse,
                                                      CarHitDirection attackerHitDirection,
                                                      CarHitDirection victimHitDirection, DamageType type) {
  // When the ability's shield check accepts this side and damage type, nothing follows: no shake,
  // no hit events, no kill. A victim without a controller skips the check.
  if (const Ref<CarController> car = victim.GetCarController();
      car && car->Ability().ValidateShieldig(victimHitDirection, type))
    return;
  if (attacker.IsPlayerCar() || victim.IsPlayerCar())
    Upward<CameraShakes>::Get().AddCameraShakeCollision(impulse);
  // Both hits are announced before Kill, while the victim still has its hit points and its driver.
  // The flag is true for the attacker.
  onCarHit.SafetyInvoke(attacker, attackerHitDirection, true);
  onCarHit.SafetyInvoke(victim, victimHitDirection, false);
  Kill(attacker, victim, contactPoint, impulse, victimHitDirection, type);
}

void CollisionProcessor::Describe(FieldTable& table) { table.Priority(-100); }  // steps before the cars
template struct Registered<CollisionProcessor>;

}  // namespace zr
