#pragma once

#include <array>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/physics/physics.h"
#include "race/gameplay/collisions/car_collision_jam_processor.h"
#include "race/gameplay/collisions/car_collision_pairs.h"
#include "race/gameplay/collisions/hit_direction_processor.h"

namespace zr {

class CarController;
class Participant;
struct CarState;

// Decides what a contact between two collidables means. Every touching pair is resolved once in a physics step, through
// a table of methods by the two kinds. All damage and kills by collisions go through here, and so do their
// notifications. It works the same in every network role: the victim's destructible decides whether damage counts.
class CollisionProcessor : public SingletonDestructible<CollisionProcessor> {
 public:
  // Receives the collidable of the lower kind first.
  using ResolveCollisionMethod = void (CollisionProcessor::*)(Collidable& lhs, Collidable& rhs,
                                                              const Contact&);
  using Pose = HitDirectionProcessor::Pose;
  using DamageEvent =
      Notification<Collidable& /*attacker*/, Collidable& /*victim*/, const Vec3& /*point*/, float /*damage*/>;
  using DestructedByObstacle = Notification<Collidable& /*victim*/, Collidable& /*obstacle*/>;

  bool isCollisionDestructionDisabled = false;  // jams destroy nobody

  Notification<Collidable&, Collidable&> onResolveCollisionBegin;
  Notification<Collidable& /*car*/, CarHitDirection, bool /*isAttacker*/> onCarHit;
  DamageEvent onDamageByCar, onDamageByObstacle, onDamageByWall;  // the victim survived
  DamageEvent onRoadCollision;                                    // not raised: the road does no damage
  Notification<Collidable& /*victim*/, Ref<Collidable> /*attacker*/, bool /*isByServer*/> onDestructed;
  DestructedByObstacle onDestructedByEnvironment, onDestructedByTrapObstacle;  // in place of onDestructed
  Notification<Participant& /*attacker*/, Participant& /*victim*/> onTakedownByCar;
  Notification<> onPlayerDestruct;  // the car of anybody who is no bot

  // --- dispatch, damage and kills: collision_processor.cpp ---
  void RegisterCollisionMethod(CollidableType a, CollidableType b, ResolveCollisionMethod method);
  // Lhs received the contact.
  void ResolveCollision(Collidable& lhs, Collidable& rhs, const Contact& contact);
  void ValidateContactPoint(const Contact& contact);

  // Without a contact, that of the pair resolved last is used. A mine's attacker may have no car.
  void DoDamage(Ref<Collidable> attacker, Collidable& victim, DamageType type, float damage,
                const Contact* contact = nullptr, bool isPrediction = false, bool initiateByClient = false);
  // The damage of the attacker's DamageDealer, without sparks and notifications.
  void DoDealerDamage(Collidable& attacker, Collidable& victim, DamageType type, bool isPrediction = false,
                      bool initiateByClient = false);
  // Always real damage, also when a prediction finds it.
  void Kill(Ref<Collidable> attacker, Collidable& victim, const Vec3& contactPoint, const Vec3& impulse,
            CarHitDirection hitDirection, DamageType type, bool initiateByClient = false);
  void DoDestructionEffect(Collidable& victim, Ref<Collidable> attacker, bool isByServer);
  void TakedownByCar(Participant& attacker, Participant& victim) {
    onTakedownByCar.SafetyInvoke(attacker, victim);
  }

  CarCollisionRegister& Register() { return _carCollisionRegister; }
  CarCollisionPairs& CarPairs() { return _carPairs; }

  // --- two cars: collision_processor_cars.cpp ---
  CarHitDirection GetHitDirection(const CarPhysics& target, const Contact& contact,
                                  Pose pose = nullptr) const;
  void ResolveCollisionCars(Collidable& lhs, Collidable& rhs, const Contact& contact, Pose lhsPose,
                            Pose rhsPose, bool isPrediction);
  // Run for each of the two cars, for as long as they touch: pushes `me`, and finds boost rams and side impacts.
  void ProcessCollisionReactionExperimental(const Contact& contact, Collidable& me, Collidable& other,
                                            Pose myPose = nullptr, Pose otherPose = nullptr,
                                            bool isPrediction = false);
  static void ProcessCollisionReaction(const Contact& contact, CarController& target,
                                       CarHitDirection hitDirection);
  static void AddPhysicsBodyImpact(CarController& car, const Contact& contact, float power);
  static bool IsVerticalCollision(const Collidable& attacker, const Collidable& victim);  // lands on its roof
  void ProcessAirJumpSeparation();  // moves cars apart that touch in the air
  static void ApplyDetachSlowdown(Collidable& car, Collidable& carCollidingWithWall);  // slows the one behind
  static float CheckDirectionDebug(const Collidable& target, const Collidable& other);  // 1: to its right

  // --- walls and the road: collision_processor_walls.cpp ---
  struct HitAngles {
    float hitAngle = 0;        // degrees: 0 when the wall runs along the car's side, 90 across its path
    float signedHitAngle = 0;  // degrees of the car's heading against the road, to the right positive
  };
  static HitAngles GetHitAngles(CarController& car, const Vec3& normal);
  static HitAngles GetHitAnglesByState(const CarState& state, const Vec3& normal);
  // The speed that a wall takes. A re-simulation passes its state.
  static void ProcessWallCollisionEffects(CarController& car, const Wall& wall, const Contact& contact,
                                          const CarState* state = nullptr);
  void ResolveWallCollisionPrediction(CarController& car, const Contact& contact);
  void UpdateCarWallCollision(Collidable& car, Collidable& wall, const Contact& contact);
  void ResolveCollisionExit(Collidable& lhs, Collidable& rhs);
  void ForceStopCarWallCollisionProcessing(const CarController& car);  // forgets its first wall contact
  void RemoveCarFromCollisions(const Collidable& car);                 // forgets all of them
  bool IsCollidingWithWall(const Collidable& car) const;
  bool IsCollidingWithWall(const CarPhysics& car) const;
  static bool IsMovingTowardsTheWall(bool isLeftSide, float signedHitAngle) {
    return isLeftSide ? signedHitAngle < 0 : signedHitAngle > 0;
  }
  static void ApplyDestructionForces(const Collidable& car);  // mirrors its motion at a wall beside it

  void Init() override;
  void OnStarted() override;
  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr size_t kindCount = static_cast<size_t>(CollidableType::TrapObstacle) + 1;
  static constexpr size_t carWallCollisionsCapacity = 40;

  // A contact of a car with a wall that goes on.
  struct CarWallCollision {
    Ref<Collidable> car, wall;
    bool isActive = false;
    bool isJustAdded = false;  // the checks of a lasting contact begin a step later
    Vec3 localContactPoint;    // in the car's frame
    Vec3 normal;
    double timeStarted = 0;  // when and where the running check for a stuck car began
    Vec3 startPosition;
  };
  // A contact that passed the cooldown of its pair.
  struct DamageTimeStamp {
    Ref<Collidable> other, car;
    double until = 0;  // game time
  };

  Routine EndEveryStep();
  void ResolveCollisionDefault(Collidable& lhs, Collidable& rhs, const Contact& contact);
  void OnContinuousProcessorCarKill(Collidable& attacker, Collidable& victim, const Vec3& contactPoint,
                                    const Vec3& impulse, CarHitDirection attackerHitDirection,
                                    CarHitDirection victimHitDirection, DamageType type);
  bool PassesDamageCooldown(Collidable& other, Collidable& car, float cooldownSeconds);
  void ResolveCollisioObstacles(Collidable& car, Collidable& obstacle, const Contact& contact);

  void ResolveCollisionCars(Collidable& lhs, Collidable& rhs, const Contact& contact);
  void ApplyCarToCarCollisionDamageAndVelocity(Collidable& lhs, Collidable& rhs, const Contact& contact,
                                               Pose lhsPose, Pose rhsPose, bool isPrediction);
  void ProcessVerticalCollision(Collidable& attacker, Collidable& victim);

  void ResolveCollisioRoad(Collidable& car, Collidable& road, const Contact& contact);
  void ResolveCollisionBounceWall(Collidable& car, Collidable& wall, const Contact& contact);
  void ProcessHitWallOnEnter(Collidable& wall, Collidable& car, const Contact& contact);
  void ProcessHitWallOnStay(CarWallCollision& entry);
  void ResolveCollisionExitWall(const CarWallCollision& entry) const;
  void KillFromColumnFrontHit(Collidable& car, Collidable& wall);
  void WallCollisionkill(Collidable& wall, Collidable& car, const Vec3& point);
  void StorePlayerWallCollision(Collidable& car, Collidable& wall, const Contact& contact);
  CarWallCollision* FindActiveCarWallCollision(const Collidable& car, const Collidable& wall);
  void ProcessPlayerWallStayCollisions();

  std::array<std::array<ResolveCollisionMethod, kindCount>, kindCount> _collisionMethods{};
  std::vector<std::pair<Ref<Collidable>, Ref<Collidable>>> _collisionCache;  // resolved in this step
  Contact _collision;  // of the pair that is resolved, or was last
  Vec3 _contactPoint;  // the mean of its points
  std::vector<DamageTimeStamp> _damageTimeStamps;
  std::array<CarWallCollision, carWallCollisionsCapacity> _carWallCollisions;
  CarCollisionPairs _carPairs;
  CarCollisionRegister _carCollisionRegister;
  CarCollisionJamProcessor _collisionJamProcessor{
      _carCollisionRegister, std::bind_front(&CollisionProcessor::OnContinuousProcessorCarKill, this)};
};

}  // namespace zr
