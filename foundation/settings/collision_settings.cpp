#include "foundation/settings/collision_settings.h"

#include "platform/physics/physics.h"

namespace zr {

float CollisionSettings::GetWallContinuousDecceleration(float currentSpeedKmph) const {
  return wallContinuousDeccelerationOverCarSpeed.Evaluate(currentSpeedKmph);
}

float CollisionSettings::GetWallHitSpeedDecrease(float angle, float currentSpeedKmph) const {
  return wallSpeedReductionOverHitAngle.Evaluate(std::fabs(angle)) *
         wallSpeedReductionOverCarSpeed.Evaluate(currentSpeedKmph);
}

// clang-format off
#define FIELD(name) table.Field(#name, &Settings::name);

void CollisionSettings::Describe(FieldTable& table) {
  using Settings = CollisionSettings;
  FIELD(wallHitCritAngle) FIELD(wallSpeedReductionOverHitAngle) FIELD(wallSpeedReductionOverCarSpeed)
  FIELD(wallContinuousDeccelerationOverCarSpeed) FIELD(stayOnPlaceSecondsForReset)
  FIELD(stayOnPlaceSqrDistance) FIELD(wallSoftTurnRate) FIELD(wallSoftTurnRateBot) FIELD(wallSoftOffsetRate)
  FIELD(wallSoftFilterTime) FIELD(directionMarginCarLateral) FIELD(directionMarginCarLongitudal)
  FIELD(directionMarginWallLateral) FIELD(directionMarginWallLongitudal)
  FIELD(jamDestructionLateralVelocityKmph) FIELD(jamDestructionLongitudalVelocityKmph)
  FIELD(carNoseToSideDestructionAngle) FIELD(collisionImpactDuration) FIELD(wallCollisionResetSpeedLimitKmh)
  FIELD(wallSoftOffsetRateBot) FIELD(boostSideDestructionAngle) FIELD(collisionImpactForceFactorOverHitAngle)
  FIELD(collisionImpactTorqueFactor)
}

void CarDestructionSettings::Describe(FieldTable& table) {
  using Settings = CarDestructionSettings;
  FIELD(destructedMaterial) FIELD(slipperyCarMaterial) FIELD(deathThrowVelocityMultiplier)
  FIELD(deathThrowUpMultiplier)
}

void CarVisualDamageSettings::Entry::Describe(FieldTable& table) {
  using Settings = Entry;
  FIELD(damage) FIELD(wholeDamage) FIELD(area) FIELD(type)
}

void CarVisualDamageSettings::Pair::Describe(FieldTable& table) {
  using Settings = Pair;
  FIELD(attacker) FIELD(victim) FIELD(victimLethal)
}

void CarVisualDamageSettings::Describe(FieldTable& table) {
  using Settings = CarVisualDamageSettings;
  FIELD(hitBySmallObstacle) FIELD(hitByBigObstacle) FIELD(hitByWallNonLethal) FIELD(hitByWallLethal)
  FIELD(carHitDummy) FIELD(dummyHitCar) FIELD(carHitAI) FIELD(aiHitCar)
}

void CarSparksSettings::Describe(FieldTable& table) {
  using Settings = CarSparksSettings;
  FIELD(forwardFactor) FIELD(sideFactor) FIELD(heightFactor) FIELD(yAngleInDegrees)
  FIELD(continuousSparksWithCarPrefab) FIELD(collisionEffects) FIELD(continuousSparksPrefab)
  FIELD(concreteSparksPrefab)
}

void TrapsSettings::BurnerSettings::Describe(FieldTable& table) {
  using Settings = BurnerSettings;
  FIELD(effectDurationSec) FIELD(damagePerSec) FIELD(damagePeriodicitySec)
}

void TrapsSettings::FireballSettings::Describe(FieldTable& table) {
  using Settings = FireballSettings;
  FIELD(lifeTimeSec) FIELD(damage) FIELD(explosionRadius) FIELD(explosionPower)
  FIELD(maxActivatedBallsCountPerSource) FIELD(ballSpeed)
}

void TrapsSettings::LauncherSettings::Describe(FieldTable& table) {
  using Settings = LauncherSettings;
  FIELD(cooldownSec) FIELD(forceAmount)
}

void TrapsSettings::NitrogenSettings::Describe(FieldTable& table) {
  using Settings = NitrogenSettings;
  FIELD(effectDurationSec) FIELD(speedFactor) FIELD(damageFactor)
}

void TrapsSettings::SawSettings::Describe(FieldTable& table) {
  using Settings = SawSettings;
  FIELD(damagePerSec) FIELD(damagePeriodicitySec)
}

void TrapsSettings::Describe(FieldTable& table) {
  using Settings = TrapsSettings;
  FIELD(burner) FIELD(fireball) FIELD(launcher) FIELD(nitrogen) FIELD(saw)
}

void CarDamageScaleSettings::Describe(FieldTable& table) {
  using Settings = CarDamageScaleSettings;
  FIELD(noDamageAbsoluteSpeedMarginMph) FIELD(doubleDamageAbsoluteSpeedMarginMph)
}

#undef FIELD
// clang-format on

}  // namespace zr
