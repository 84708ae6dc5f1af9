/*
 * Gives the collision, damage, spark and trap settings their field tables and evaluates the curves
 * for wall contact. Each Describe pairs a name with a pointer to the member that holds its value.
 * Structs nested in a larger one bring their own Describe, so their names form a separate level.
 * The two getters only read the curves and change nothing. Fields that have no effect on the game
 * are listed as well, because the settings files still carry them.
 */
#include "foundation/settings/collision_settings.h"

#include "platform/physics/physics.h"

namespace zr {

// Takes km/h but returns m/s², so a speed held in metres per second has to be converted first: 10
// m/s is passed as 36. A curve without keys yields 0, and scraping then costs no speed.
float CollisionSettings::GetWallContinuousDecceleration(float currentSpeedKmph) const {
  return wallContinuousDeccelerationOverCarSpeed.Evaluate(currentSpeedKmph);
}

float CollisionSettings::GetWallHitSpeedDecrease(float angle, float currentSpeedKmph) const {
  // The angle curve is keyed by absolute angle, so hits at -30 and 30 degrees cost the same.
  return wallSpeedReductionOverHitAngle.Evaluate(std::fabs(angle)) *
         wallSpeedReductionOverCarSpeed.Evaluate(currentSpeedKmph);
}

// The names needn't follow the order of the struct, since each line carries its own member
// pointer; wallSoftOffsetRateBot, for one, comes well after wallSoftOffsetRate.
void CollisionSettings::Describe(FieldTable& table) {
  using Settings = CollisionSettings;
  table.Field("wallHitCritAngle", &Settings::wallHitCritAngle);
  table.Field("wallSpeedReductionOverHitAngle", &Settings::wallSpeedReductionOverHitAngle);
  table.Field("wallSpeedReductionOverCarSpeed", &Settings::wallSpeedReductionOverCarSpeed);
  table.Field("wallContinuousDeccelerationOverCarSpeed", &Settings::wallContinuousDeccelerationOverCarSpeed);
  table.Field("stayOnPlaceSecondsForReset", &Settings::stayOnPlaceSecondsForReset);
  // Squared metres: the default of 25 means a radius of 5 m.
  table.Field("stayOnPlaceSqrDistance", &Settings::stayOnPlaceSqrDistance);
  table.Field("wallSoftTurnRate", &Settings::wallSoftTurnRate);
  table.Field("wallSoftTurnRateBot", &Settings::wallSoftTurnRateBot);
  table.Field("wallSoftOffsetRate", &Settings::wallSoftOffsetRate);
  table.Field("wallSoftFilterTime", &Settings::wallSoftFilterTime);
  table.Field("directionMarginCarLateral", &Settings::directionMarginCarLateral);
  table.Field("directionMarginCarLongitudal", &Settings::directionMarginCarLongitudal);
  table.Field("directionMarginWallLateral", &Settings::directionMarginWallLateral);
  table.Field("directionMarginWallLongitudal", &Settings::directionMarginWallLongitudal);
  // Both jam speeds are kept in km/h here and converted by the JamDestruction getters: 20 km/h
  // becomes about 5.56 m/s.
  table.Field("jamDestructionLateralVelocityKmph", &Settings::jamDestructionLateralVelocityKmph);
  table.Field("jamDestructionLongitudalVelocityKmph", &Settings::jamDestructionLongitudalVelocityKmph);
  table.Field("carNoseToSideDestructionAngle", &Settings::carNoseToSideDestructionAngle);
  table.Field("collisionImpactDuration", &Settings::collisionImpactDuration);
  table.Field("wallCollisionResetSpeedLimitKmh", &Settings::wallCollisionResetSpeedLimitKmh);
  table.Field("wallSoftOffsetRateBot", &Settings::wallSoftOffsetRateBot);
  table.Field("boostSideDestructionAngle", &Settings::boostSideDestructionAngle);
  table.Field("collisionImpactForceFactorOverHitAngle", &Settings::collisionImpactForceFactorOverHitAngle);
  table.Field("collisionImpactTorqueFactor", &Settings::collisionImpactTorqueFactor);
}

void CarDestructionSettings::Describe(FieldTable& table) {
  using Settings = CarDestructionSettings;
  // Both material pointers are null in a default-constructed object.
  table.Field("destructedMaterial", &Settings::destructedMaterial);
  table.Field("slipperyCarMaterial", &Settings::slipperyCarMaterial);
  table.Field("deathThrowVelocityMultiplier", &Settings::deathThrowVelocityMultiplier);
  table.Field("deathThrowUpMultiplier", &Settings::deathThrowUpMultiplier);
}

void CarVisualDamageSettings::Entry::Describe(FieldTable& table) {
  using Settings = Entry;
  table.Field("damage", &Settings::damage);
  table.Field("wholeDamage", &Settings::wholeDamage);
  table.Field("area", &Settings::area);
  table.Field("type", &Settings::type);
}

// The victim has a separate dent for a lethal hit, while the attacker has one for both cases.
void CarVisualDamageSettings::Pair::Describe(FieldTable& table) {
  using Settings = Pair;
  table.Field("attacker", &Settings::attacker);
  table.Field("victim", &Settings::victim);
  table.Field("victimLethal", &Settings::victimLethal);
}

// Wall dents are split by lethality into two entries, whereas car contacts use a pair for each
// direction. Four single entries and four pairs of three make 16 dents to tune.
void CarVisualDamageSettings::Describe(FieldTable& table) {
  using Settings = CarVisualDamageSettings;
  table.Field("hitBySmallObstacle", &Settings::hitBySmallObstacle);
  table.Field("hitByBigObstacle", &Settings::hitByBigObstacle);
  table.Field("hitByWallNonLethal", &Settings::hitByWallNonLethal);
  table.Field("hitByWallLethal", &Settings::hitByWallLethal);
  table.Field("carHitDummy", &Settings::carHitDummy);
  table.Field("dummyHitCar", &Settings::dummyHitCar);
  table.Field("carHitAI", &Settings::carHitAI);
  table.Field("aiHitCar", &Settings::aiHitCar);
}

void CarSparksSettings::Describe(FieldTable& table) {
  using Settings = CarSparksSettings;
  table.Field("forwardFactor", &Settings::forwardFactor);
  table.Field("sideFactor", &Settings::sideFactor);
  // Negative values lie below the car's centre, as the default of -0.1 does.
  table.Field("heightFactor", &Settings::heightFactor);
  table.Field("yAngleInDegrees", &Settings::yAngleInDegrees);
  table.Field("continuousSparksWithCarPrefab", &Settings::continuousSparksWithCarPrefab);
  table.Field("collisionEffects", &Settings::collisionEffects);
  table.Field("continuousSparksPrefab", &Settings::continuousSparksPrefab);
  table.Field("concreteSparksPrefab", &Settings::concreteSparksPrefab);
}

void TrapsSettings::BurnerSettings::Describe(FieldTable& table) {
  using Settings = BurnerSettings;
  table.Field("effectDurationSec", &Settings::effectDurationSec);
  table.Field("damagePerSec", &Settings::damagePerSec);
  // The damage is a rate, not an amount per period: 2 per second over 0.1 s comes to 0.2.
  table.Field("damagePeriodicitySec", &Settings::damagePeriodicitySec);
}

void TrapsSettings::FireballSettings::Describe(FieldTable& table) {
  using Settings = FireballSettings;
  table.Field("lifeTimeSec", &Settings::lifeTimeSec);
  table.Field("damage", &Settings::damage);
  table.Field("explosionRadius", &Settings::explosionRadius);
  table.Field("explosionPower", &Settings::explosionPower);
  table.Field("maxActivatedBallsCountPerSource", &Settings::maxActivatedBallsCountPerSource);
  table.Field("ballSpeed", &Settings::ballSpeed);
}

void TrapsSettings::LauncherSettings::Describe(FieldTable& table) {
  using Settings = LauncherSettings;
  table.Field("cooldownSec", &Settings::cooldownSec);
  // An impulse, unlike the fireball's explosionPower, which is a force: 25000 newton seconds
  // change the speed of a 1000 kg body by 25 m/s.
  table.Field("forceAmount", &Settings::forceAmount);
}

void TrapsSettings::NitrogenSettings::Describe(FieldTable& table) {
  using Settings = NitrogenSettings;
  table.Field("effectDurationSec", &Settings::effectDurationSec);
  table.Field("speedFactor", &Settings::speedFactor);
  table.Field("damageFactor", &Settings::damageFactor);
}

// Unlike the burner, the saw has no effect duration, just a rate and a period.
void TrapsSettings::SawSettings::Describe(FieldTable& table) {
  using Settings = SawSettings;
  table.Field("damagePerSec", &Settings::damagePerSec);
  table.Field("damagePeriodicitySec", &Settings::damagePeriodicitySec);
}

void TrapsSettings::Describe(FieldTable& table) {
  using Settings = TrapsSettings;
  table.Field("burner", &Settings::burner);
  table.Field("fireball", &Settings::fireball);
  table.Field("launcher", &Settings::launcher);
  table.Field("nitrogen", &Settings::nitrogen);
  table.Field("saw", &Settings::saw);
}

// These margins are in miles per hour, while the other speed limits here use km/h: 20 mph is about
// 32 km/h.
void CarDamageScaleSettings::Describe(FieldTable& table) {
  using Settings = CarDamageScaleSettings;
  table.Field("noDamageAbsoluteSpeedMarginMph", &Settings::noDamageAbsoluteSpeedMarginMph);
  table.Field("doubleDamageAbsoluteSpeedMarginMph", &Settings::doubleDamageAbsoluteSpeedMarginMph);
}

}  // namespace zr
