#pragma once

#include <memory>
#include <string>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

struct SurfaceMaterial;

// Tuning of contacts, damage, traps and their looks. Seconds, metres and degrees, unless a name says otherwise.

struct CollisionSettings : Asset {
  float wallHitCritAngle = 55;                    // a wall hit at this angle destroys the car
  Curve wallSpeedReductionOverHitAngle;           // share of the speed lost, over the absolute angle
  Curve wallSpeedReductionOverCarSpeed;           // scales it, over km/h
  Curve wallContinuousDeccelerationOverCarSpeed;  // m/s² while scraping along, over km/h
  // A colliding car that stays in one place for this long is reset.
  float stayOnPlaceSecondsForReset = 0.01f;
  // The squared distance within which it counts as staying in one place.
  float stayOnPlaceSqrDistance = 25;
  float wallSoftTurnRate = 1, wallSoftTurnRateBot = 1;  // how fast scraping turns a car away from the wall
  float wallSoftOffsetRate = 1, wallSoftOffsetRateBot = 1;  // how fast scraping pushes a car off the wall
  float wallSoftFilterTime = 0.2f;
  // Thresholds above which a contact with a car counts as lateral or longitudinal.
  float directionMarginCarLateral = 0.75f, directionMarginCarLongitudal = 0.75f;
  // The same thresholds for a contact with a wall.
  float directionMarginWallLateral = 0.75f, directionMarginWallLongitudal = 0.75f;
  // Two cars that close in at this speed destroy the one between them.
  float jamDestructionLateralVelocityKmph = 2;
  float jamDestructionLongitudalVelocityKmph = 20;
  float carNoseToSideDestructionAngle = 50;  // a hit into the side above this angle destroys
  float collisionImpactDuration = 0.1f;
  // The game does not read these fields; they are kept for the settings files:
  float wallCollisionResetSpeedLimitKmh = 50;
  float boostSideDestructionAngle = 40;
  Curve collisionImpactForceFactorOverHitAngle;
  float collisionImpactTorqueFactor = 5;

  float GetWallContinuousDecceleration(float currentSpeedKmph) const;
  float GetWallHitSpeedDecrease(float angle, float currentSpeedKmph) const;
  float JamDestructionLateralVelocityMps() const { return jamDestructionLateralVelocityKmph * mpsPerKmph; }
  float JamDestructionLongitudalVelocityMps() const {
    return jamDestructionLongitudalVelocityKmph * mpsPerKmph;
  }
  static constexpr float mpsPerKmph = 0.2777778f;
  static void Describe(FieldTable& table);
};

struct CarDestructionSettings : Asset {
  std::shared_ptr<SurfaceMaterial> destructedMaterial;  // the surface material of a destroyed car
  // The surface material of a car that was destroyed against a pillar and slides.
  std::shared_ptr<SurfaceMaterial> slipperyCarMaterial;
  // The fraction of its speed with which a destroyed car is thrown back.
  float deathThrowVelocityMultiplier = 0.1f;
  float deathThrowUpMultiplier = 0.1f;  // and up
  static void Describe(FieldTable& table);
};

// Dents.
struct CarVisualDamageSettings : Asset {
  enum class DamageType { Square, Linear };  // how a dent runs out; square is cheaper
  struct Entry {
    float damage = 0;       // 0..1, depth at the hit
    float wholeDamage = 0;  // 0..1, all over the car
    float area = 0;         // metres
    DamageType type = DamageType::Square;
    static void Describe(FieldTable& table);
  };
  struct Pair {
    Entry attacker, victim, victimLethal;
    static void Describe(FieldTable& table);
  };
  Entry hitBySmallObstacle, hitByBigObstacle, hitByWallNonLethal, hitByWallLethal;
  Pair carHitDummy, dummyHitCar, carHitAI, aiHitCar;  // "car" is the player's
  static void Describe(FieldTable& table);
};

// Where sparks leave a car: shares of the way from its centre to the nose, side and top.
struct CarSparksSettings : Asset {
  float forwardFactor = 0.6f;
  float sideFactor = 0.8f;
  float heightFactor = -0.1f;
  float yAngleInDegrees = 6;                  // turn of the emitter towards the nose
  std::string continuousSparksWithCarPrefab;  // template of the effect between two cars
  std::string collisionEffects;               // asset with the effects of each wall surface
  // The game does not read these fields; they are kept for the settings files:
  std::string continuousSparksPrefab, concreteSparksPrefab;
  static void Describe(FieldTable& table);
};

struct TrapsSettings : Asset {
  struct BurnerSettings {
    float effectDurationSec = 10;
    float damagePerSec = 2;
    float damagePeriodicitySec = 0.1f;
    static void Describe(FieldTable& table);
  };
  struct FireballSettings {
    float lifeTimeSec = 30;
    float damage = 20;
    float explosionRadius = 20;
    float explosionPower = 900000;  // newtons
    int maxActivatedBallsCountPerSource = 3;
    float ballSpeed = 20;  // metres per second
    static void Describe(FieldTable& table);
  };
  struct LauncherSettings {
    float cooldownSec = 1;
    float forceAmount = 25000;  // newton seconds
    static void Describe(FieldTable& table);
  };
  struct NitrogenSettings {
    float effectDurationSec = 10;
    float speedFactor = 0.6f, damageFactor = 1.5f;  // without effect
    static void Describe(FieldTable& table);
  };
  struct SawSettings {
    float damagePerSec = 15;
    float damagePeriodicitySec = 0.1f;
    static void Describe(FieldTable& table);
  };
  BurnerSettings burner;
  FireballSettings fireball;
  LauncherSettings launcher;
  NitrogenSettings nitrogen;
  SawSettings saw;
  static void Describe(FieldTable& table);
};

// Without effect on the game so far: speeds below which a hit does no damage and above which it does twice as much.
struct CarDamageScaleSettings : Asset {
  float noDamageAbsoluteSpeedMarginMph = 2, doubleDamageAbsoluteSpeedMarginMph = 20;
  static void Describe(FieldTable& table);
};

}  // namespace zr
