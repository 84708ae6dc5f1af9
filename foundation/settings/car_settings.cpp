#include "foundation/settings/car_settings.h"

#include <algorithm>

#include "foundation/scenes/race_role.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"

namespace zr {

float CarDynamicsSettings::GetAccelByRoadSlope(float slopeAngle, float carPower) const {
  float factor = 1;
  if (slopeAngle >= 0)
    factor = Clamp01(1 - std::min(carPower, powerFactorElevations) / powerFactorElevations);
  return factor * roadSlopeAccel.Evaluate(slopeAngle);
}

float CarDynamicsSettings::GetAccelBySteerAngle(float steerAngle) const {
  return steeringAccel.Evaluate(std::fabs(steerAngle));
}

float CarNitroSettings::GetSpeedDownZoneAccel(float carSpeedKmph) const {
  return speedDownZoneAccelOverCarSpeedKmph.Evaluate(carSpeedKmph);
}

using Throw = CarPhysicsSettings::CarDestructThrowSettings;

float Throw::GetVerticalEffectPower(float time) const {
  return verticalThrowPowerOverTimeNormalized.Evaluate(time);
}
float Throw::GetLateralEffectPower(float time) const {
  return throwForcePlane * lateralThrowPowerOverTimeNormalized.Evaluate(time);
}
float Throw::GetRotationEffectPower(float time) const {
  return rotationPowerOverTimeNormalized.Evaluate(time);
}
float Throw::GetThrowForceUp(float mass) const {
  return throwForceUp * throwForceScaleOverMass.Evaluate(mass);
}
float Throw::GetThrowTorque(float mass) const {
  return throwTorque * throwTorqueScaleOverMass.Evaluate(mass);
}
float Throw::GetLongitudalTorque(float mass, float hitAngle) const {
  Random& random = Random::Shared();
  if (!(random.Value() < longitudalRotationChanceOverHitAngle.Evaluate(hitAngle))) return 0;
  return random.Range(longitudalRotationTorqueMin, longitudalRotationTorqueMax) *
         throwTorqueScaleOverMass.Evaluate(mass);
}

float CarPhysicsSettings::GetWheelSpeedAfterBounce(float speedBeforeBounce) const {
  return bounceCurve.Evaluate(-speedBeforeBounce);
}
float CarPhysicsSettings::GetLongitudialWeightTransferAccel(float forwardAccel) const {
  return weightTransferLongitudeCurve.Evaluate(forwardAccel);
}
float CarPhysicsSettings::GetMaxWheelSteeringAngle(float speedKmh) const {
  return maxWheelSteeringAngle * wheelMaxSteeringOverCarSpeed.Evaluate(speedKmh);
}
float CarPhysicsSettings::GetMaxBodyToRoadAngleSoftClamp(float carSpeedMps) const {
  return clampScaleOverCarSpeedKmph.Evaluate(carSpeedMps * 3.6f) * maxBodyToRoadAngleSoftClamp;
}
float CarPhysicsSettings::GetRoadAngleLimitFilterTime(float steering) const {
  return roadAngleLimitFilterTimeOverSteeringAngle.Evaluate(steering);
}

float CarJumpSettings::GetAirSteeringSensivity(float carSpeedKmph) const {
  return airSteeringSensivityOverCarSpeedKmph.Evaluate(carSpeedKmph);
}

float CarJumpSettings::GetTrickFactor(bool isLast, float normalizedTime) const {
  return (isLast ? tricksCurveLast : tricksCurve).Evaluate(normalizedTime);
}

Quat CarJumpSettings::GenerateJumpOrientation(const Quat& rotation, float sign) const {
  float side = (sideAngleMin + sideAngleMax) * 0.5f;
  if (!RaceRole::Current().isConnected && !RaceRole::Current().isSimulatingTrack) {
    int seed = 3 * ToInt(rotation.x) + 4 * ToInt(rotation.y) + 5 * ToInt(rotation.z) + 6 * ToInt(rotation.w);
    side = Random(static_cast<uint64_t>(seed)).Range(sideAngleMin, sideAngleMax);
  }
  Vec3 angles = rotation.EulerAngles();
  return Quat::Euler(angles.x + frontAngle, angles.y, side * sign);
}

// clang-format off
#define FIELD(name) table.Field(#name, &Settings::name);

void CarDynamicsSettings::Describe(FieldTable& table) {
  using Settings = CarDynamicsSettings;
  FIELD(powerFactorElevations) FIELD(powerFactorObstacles) FIELD(roadSlopeAccel) FIELD(steeringAccel)
  FIELD(engineSlowdownAccel) FIELD(nitroMaxSpeedBonusInKmph)
}

void CarControllerSettings::Describe(FieldTable& table) {
  using Settings = CarControllerSettings;
  FIELD(trackPredictionDistance) FIELD(carDamageCooldownTime) FIELD(accelSpeedFraction)
  FIELD(opponentTrackDistanceSide) FIELD(opponentTrackDistanceForw) FIELD(opponentTrackDistanceBack)
  FIELD(opponentCollisionSpeedPenaltyMin) FIELD(opponentCollisionSpeedPenaltyMax)
  FIELD(stayTimeSecondsToDestoy) FIELD(wallDamageCooldownTime) FIELD(timeToResetWhenWrongDirection)
}

void CarNitroSettings::RewardSettings::Describe(FieldTable& table) {
  using Settings = RewardSettings;
  FIELD(unitsPerEnemyHit) FIELD(unitsPerEnemyDestroy) FIELD(unitsPerCoinCollect)
  FIELD(unitsPerObstacleDestruct) FIELD(unitsPerNearMiss) FIELD(unitsPerTrick)
  FIELD(driftDistanceForNitroRefill)
}

void CarNitroSettings::ChargeSettings::Describe(FieldTable& table) {
  using Settings = ChargeSettings;
  FIELD(boostSteps) FIELD(superBoostLevel) FIELD(superBoostFakeAdd)
}

void CarNitroSettings::Describe(FieldTable& table) {
  using Settings = CarNitroSettings;
  FIELD(speedUpZoneAccel) FIELD(speedDownZoneAccelOverCarSpeedKmph) FIELD(initialCapacities) FIELD(reward)
  FIELD(charge)
}

void PlayerInputSettings::Describe(FieldTable& table) {
  using Settings = PlayerInputSettings;
  FIELD(timeTap) FIELD(timeSwipe) FIELD(timeHold) FIELD(directionThresholdInCm)
  FIELD(counterDirectionThresholdInCm) FIELD(orthoDirectionThresholdInCm) FIELD(freeTurningThresholdInSec)
  FIELD(freeTurningSwipeDeltaYInCm) FIELD(afterStartDelay) FIELD(blockTurnAfterWallHitTimeInSec)
  FIELD(turnSpeedOverTime)
}

void Throw::Describe(FieldTable& table) {
  using Settings = Throw;
  FIELD(throwEfectDuration) FIELD(verticalThrowPowerOverTimeNormalized)
  FIELD(lateralThrowPowerOverTimeNormalized) FIELD(rotationPowerOverTimeNormalized) FIELD(throwForceUp)
  FIELD(throwForcePlane) FIELD(throwTorque) FIELD(throwForceScaleOverMass) FIELD(throwTorqueScaleOverMass)
  FIELD(longitudalRotationChanceOverHitAngle) FIELD(longitudalRotationTorqueMin)
  FIELD(longitudalRotationTorqueMax) FIELD(rotationPreservationfactor)
}

void CarPhysicsSettings::Describe(FieldTable& table) {
  using Settings = CarPhysicsSettings;
  FIELD(weightTransferLongitudeCurve) FIELD(bounceCurve) FIELD(collisionOffset) FIELD(impactForceScale)
  FIELD(impactForceScaleSideAdditive) FIELD(impactForceClampMin) FIELD(impactForceClampMax)
  FIELD(maxWheelSteeringAngle) FIELD(wheelMaxSteeringOverCarSpeed) FIELD(basicWheelSteeringSpeed)
  FIELD(steeringSmoothingFilt) FIELD(steeringFiltDropRate) FIELD(autoSteeringBodyAngleMax)
  FIELD(autoSteeringSpeed) FIELD(autoSteeringSpeedOnInputReleaseValue)
  FIELD(autoSteeringSpeedOnInputReleaseDuration) FIELD(maxBodyToRoadAngleSoftClamp)
  FIELD(clampScaleOverCarSpeedKmph) FIELD(roadAngleLimitFilterTimeOverSteeringAngle) FIELD(minForwardSpeedKmh)
  FIELD(defaultCarMaterial) FIELD(destructionThrowSettings) FIELD(weightTransferLateralCurve)
  FIELD(wheelSteeringSpeedOverCarSpeed)
}

void CarJumpSettings::Describe(FieldTable& table) {
  using Settings = CarJumpSettings;
  FIELD(gravityFactorNormal) FIELD(gravityFactorJump) FIELD(frontAngle) FIELD(sideAngleMin)
  FIELD(sideAngleMax) FIELD(splineTrajectoryWeight) FIELD(airSteeringSensivityOverCarSpeedKmph)
  FIELD(airSteeringUpFactor) FIELD(airSteeringForwardFactor) FIELD(airSteeringRightSpeed)
  FIELD(airSteeringUpMax) FIELD(airSteeringForwardMax) FIELD(airSteeringRightMax) FIELD(tricksCurve)
  FIELD(tricksCurveLast) FIELD(verticalAccelOnJumpCurve) FIELD(gravityFactorFastLanding)
  FIELD(minForwardSpeedInKmph) FIELD(maxForwardSpeedInKmph) FIELD(forwardSpeedRelaxTime)
  FIELD(orientationFilterTime) FIELD(trickDuration) FIELD(trickDurationLast)
}

void CarSuspensionSettings::Describe(FieldTable& table) {
  using Settings = CarSuspensionSettings;
  FIELD(frontAngleSoftClampMin) FIELD(frontAngleSoftClampMax) FIELD(sideAngleSoftClampMin)
  FIELD(sideAngleSoftClampMax)
}

void CarDriftSettings::Describe(FieldTable& table) {
  using Settings = CarDriftSettings;
  FIELD(duration) FIELD(angleDriftMin) FIELD(angleDriftMax) FIELD(minDriftSpeedKmh) FIELD(driftEndTime)
  FIELD(minRoadAngleToChangeDirection)
}

void NearMissSettings::Describe(FieldTable& table) {
  using Settings = NearMissSettings;
  FIELD(nearMissZone) FIELD(nearMissSpeedKmh)
}

void CarAntiCollisionSettings::Describe(FieldTable& table) {
  using Settings = CarAntiCollisionSettings;
  FIELD(springLength) FIELD(springK) FIELD(springDamperFactor)
}

void CarAISettingsBrawlfield::PowerUpPoints::Describe(FieldTable& table) {
  using Settings = PowerUpPoints;
  FIELD(powerUpType) FIELD(value)
}

void CarAISettingsBrawlfield::Describe(FieldTable& table) {
  using Settings = CarAISettingsBrawlfield;
  FIELD(maxPointsForDamageCar) FIELD(maxPoinsForLeaveDangerZone) FIELD(damagePlayerValueMultiplier)
  FIELD(powerUpPointsByType)
}

void CarSteeringVisualSettings::Describe(FieldTable& table) {
  using Settings = CarSteeringVisualSettings;
  FIELD(bodyStrafeSteering) FIELD(wheelsStrafeSteering)
}

void CarDraftingSettings::Describe(FieldTable& table) {
  using Settings = CarDraftingSettings;
  FIELD(speedActivationBeginInKmh) FIELD(speedActivationEndInKmh) FIELD(maxEffectFactor)
  FIELD(energyUnitsPerSecond)
}

#undef FIELD
// clang-format on

}  // namespace zr
