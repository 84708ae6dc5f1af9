/*
 * Answers questions about a car's handling from tunable numbers and curves, and lists those values
 * by name for a field table. The methods in the first half mostly look up a curve at a speed,
 * angle, mass or time and scale the result; they change no settings. Two of them draw random
 * numbers: the tumbling torque from the shared generator, the lean of a jump from one seeded by
 * the car's rotation. The Describe methods in the second half tie a name to each listed member,
 * and a structure nested in another has a Describe of its own.
 */
#include "foundation/settings/car_settings.h"

#include <algorithm>

#include "foundation/scenes/race_role.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"

namespace zr {

// Power weakens the curve's effect on slopes of 0 and more; negative slopes get the full value.
// With powerFactorElevations at 200, a power of 50 leaves 1 - 50 / 200 = 0.75 of it, and a power
// of 200 or more leaves none.
float CarDynamicsSettings::GetAccelByRoadSlope(float slopeAngle, float carPower) const {
  float factor = 1;
  if (slopeAngle >= 0)
    factor = Clamp01(1 - std::min(carPower, powerFactorElevations) / powerFactorElevations);
  return factor * roadSlopeAccel.Evaluate(slopeAngle);
}

// Left and right count alike: -30 and 30 read the same point, so the curve needs no negative part.
float CarDynamicsSettings::GetAccelBySteerAngle(float steerAngle) const {
  return steeringAccel.Evaluate(std::fabs(steerAngle));
}

// The curve is read in km/h and its value is returned unscaled; a speed in m/s would land on the
// wrong point.
float CarNitroSettings::GetSpeedDownZoneAccel(float carSpeedKmph) const {
  return speedDownZoneAccelOverCarSpeedKmph.Evaluate(carSpeedKmph);
}

using Throw = CarPhysicsSettings::CarDestructThrowSettings;

// The curve alone is the result, whereas the lateral effect below is also multiplied by a force.
// Time is the curve's own normalized time, not seconds.
float Throw::GetVerticalEffectPower(float time) const {
  return verticalThrowPowerOverTimeNormalized.Evaluate(time);
}
// With throwForcePlane at 8, a curve value of 0.5 gives 4.
float Throw::GetLateralEffectPower(float time) const {
  return throwForcePlane * lateralThrowPowerOverTimeNormalized.Evaluate(time);
}
// Unscaled like the vertical effect; the strength of the spin comes from GetThrowTorque.
float Throw::GetRotationEffectPower(float time) const {
  return rotationPowerOverTimeNormalized.Evaluate(time);
}
// The curve over mass is a factor on the base force: 10 with a factor of 0.6 gives 6.
float Throw::GetThrowForceUp(float mass) const {
  return throwForceUp * throwForceScaleOverMass.Evaluate(mass);
}
// Uses a different curve over mass than the upward force, so the two can be tuned apart.
float Throw::GetThrowTorque(float mass) const {
  return throwTorque * throwTorqueScaleOverMass.Evaluate(mass);
}
// Decides by chance, so two calls with the same arguments can differ; a caller that needs one
// value for a whole crash has to keep it.
float Throw::GetLongitudalTorque(float mass, float hitAngle) const {
  Random& random = Random::Shared();
  // The hit angle sets the chance. At 0.3 a draw of 0.2 goes on and a draw of 0.3 returns 0. A
  // miss takes one number from the shared generator and a hit takes a second, so later draws by
  // others shift accordingly.
  if (!(random.Value() < longitudalRotationChanceOverHitAngle.Evaluate(hitAngle))) return 0;
  // The mass curve is the one GetThrowTorque uses, so changing it affects both torques.
  return random.Range(longitudalRotationTorqueMin, longitudalRotationTorqueMax) *
         throwTorqueScaleOverMass.Evaluate(mass);
}

// The curve is read at the negated speed: -4 before the bounce is looked up at 4. The value comes
// back with the curve's own sign.
float CarPhysicsSettings::GetWheelSpeedAfterBounce(float speedBeforeBounce) const {
  return bounceCurve.Evaluate(-speedBeforeBounce);
}
float CarPhysicsSettings::GetLongitudialWeightTransferAccel(float forwardAccel) const {
  return weightTransferLongitudeCurve.Evaluate(forwardAccel);
}
// The curve gives the share of the full angle that is left at this speed: a maximum of 30 with a
// share of 0.4 allows 12. The speed is in km/h here, not in m/s as in the next method.
float CarPhysicsSettings::GetMaxWheelSteeringAngle(float speedKmh) const {
  return maxWheelSteeringAngle * wheelMaxSteeringOverCarSpeed.Evaluate(speedKmh);
}
// Takes m/s, but the curve is laid out in km/h: 20 m/s is looked up at 72. The value scales the
// clamp angle.
float CarPhysicsSettings::GetMaxBodyToRoadAngleSoftClamp(float carSpeedMps) const {
  return clampScaleOverCarSpeedKmph.Evaluate(carSpeedMps * 3.6f) * maxBodyToRoadAngleSoftClamp;
}
// The sign of the steering is kept, unlike in GetAccelBySteerAngle, so the curve can treat the two
// sides differently.
float CarPhysicsSettings::GetRoadAngleLimitFilterTime(float steering) const {
  return roadAngleLimitFilterTimeOverSteeringAngle.Evaluate(steering);
}

float CarJumpSettings::GetAirSteeringSensivity(float carSpeedKmph) const {
  return airSteeringSensivityOverCarSpeedKmph.Evaluate(carSpeedKmph);
}

// The last trick of a jump has its own curve. Both are read at the same normalized time, so they
// have to cover the same span.
float CarJumpSettings::GetTrickFactor(bool isLast, float normalizedTime) const {
  return (isLast ? tricksCurveLast : tricksCurve).Evaluate(normalizedTime);
}

// Gives the orientation for a jump from the car's present one; `sign` picks the side to lean to.
Quat CarJumpSettings::GenerateJumpOrientation(const Quat& rotation, float sign) const {
  // The middle of the range, 15 for 10 to 20, is the fixed answer for a connected race and a
  // simulated track, where the lean must not vary.
  float side = (sideAngleMin + sideAngleMax) * 0.5f;
  if (!RaceRole::Current().isConnected && !RaceRole::Current().isSimulatingTrack) {
    // Below 1 all four count as 0, so jumps lean alike unless the car stands exactly along an axis.
    int seed = 3 * ToInt(rotation.x) + 4 * ToInt(rotation.y) + 5 * ToInt(rotation.z) + 6 * ToInt(rotation.w);
    // A generator of its own gives the same angle for the same seed and leaves the shared sequence
    // untouched. The identity rotation (0, 0, 0, 1) gives seed 6, for example; a negative sum
    // wraps to a large unsigned seed, which is well defined.
    side = Random(static_cast<uint64_t>(seed)).Range(sideAngleMin, sideAngleMax);
  }
  // The front angle is added to x, y is kept, and the present z is replaced rather than added to.
  // From (5, 90, 12) with a front angle of 10, a side of 15 and a sign of -1 comes (15, 90, -15).
  Vec3 angles = rotation.EulerAngles();
  return Quat::Euler(angles.x + frontAngle, angles.y, side * sign);
}

// Pairs names with members. The strings are independent of the code, so renaming a member doesn't
// rename its entry, and a changed string no longer fits data written under the old one.
void CarDynamicsSettings::Describe(FieldTable& table) {
  using Settings = CarDynamicsSettings;
  // GetAccelByRoadSlope divides by this, so it has to be above 0.
  table.Field("powerFactorElevations", &Settings::powerFactorElevations);
  table.Field("powerFactorObstacles", &Settings::powerFactorObstacles);
  table.Field("roadSlopeAccel", &Settings::roadSlopeAccel);
  // Read at the size of the steering angle, so points below 0 have no effect in
  // GetAccelBySteerAngle.
  table.Field("steeringAccel", &Settings::steeringAccel);
  table.Field("engineSlowdownAccel", &Settings::engineSlowdownAccel);
  table.Field("nitroMaxSpeedBonusInKmph", &Settings::nitroMaxSpeedBonusInKmph);
}

void CarControllerSettings::Describe(FieldTable& table) {
  using Settings = CarControllerSettings;
  table.Field("trackPredictionDistance", &Settings::trackPredictionDistance);
  table.Field("carDamageCooldownTime", &Settings::carDamageCooldownTime);
  table.Field("accelSpeedFraction", &Settings::accelSpeedFraction);
  table.Field("opponentTrackDistanceSide", &Settings::opponentTrackDistanceSide);
  table.Field("opponentTrackDistanceForw", &Settings::opponentTrackDistanceForw);
  table.Field("opponentTrackDistanceBack", &Settings::opponentTrackDistanceBack);
  table.Field("opponentCollisionSpeedPenaltyMin", &Settings::opponentCollisionSpeedPenaltyMin);
  table.Field("opponentCollisionSpeedPenaltyMax", &Settings::opponentCollisionSpeedPenaltyMax);
  // The spelling is part of the name: data has to use it exactly as it stands here.
  table.Field("stayTimeSecondsToDestoy", &Settings::stayTimeSecondsToDestoy);
  table.Field("wallDamageCooldownTime", &Settings::wallDamageCooldownTime);
  table.Field("timeToResetWhenWrongDirection", &Settings::timeToResetWhenWrongDirection);
}

// Listed apart from CarNitroSettings, which takes the whole structure in as its field "reward".
void CarNitroSettings::RewardSettings::Describe(FieldTable& table) {
  using Settings = RewardSettings;
  table.Field("unitsPerEnemyHit", &Settings::unitsPerEnemyHit);
  table.Field("unitsPerEnemyDestroy", &Settings::unitsPerEnemyDestroy);
  table.Field("unitsPerCoinCollect", &Settings::unitsPerCoinCollect);
  table.Field("unitsPerObstacleDestruct", &Settings::unitsPerObstacleDestruct);
  table.Field("unitsPerNearMiss", &Settings::unitsPerNearMiss);
  table.Field("unitsPerTrick", &Settings::unitsPerTrick);
  table.Field("driftDistanceForNitroRefill", &Settings::driftDistanceForNitroRefill);
}

// Becomes the field "charge" of CarNitroSettings.
void CarNitroSettings::ChargeSettings::Describe(FieldTable& table) {
  using Settings = ChargeSettings;
  table.Field("boostSteps", &Settings::boostSteps);
  table.Field("superBoostLevel", &Settings::superBoostLevel);
  table.Field("superBoostFakeAdd", &Settings::superBoostFakeAdd);
}

void CarNitroSettings::Describe(FieldTable& table) {
  using Settings = CarNitroSettings;
  table.Field("speedUpZoneAccel", &Settings::speedUpZoneAccel);
  // Its points lie along km/h, as GetSpeedDownZoneAccel looks it up without converting.
  table.Field("speedDownZoneAccelOverCarSpeedKmph", &Settings::speedDownZoneAccelOverCarSpeedKmph);
  table.Field("initialCapacities", &Settings::initialCapacities);
  // Nested structures: their own entries come from the two Describe methods above, so a new reward
  // or charge value is added there.
  table.Field("reward", &Settings::reward);
  table.Field("charge", &Settings::charge);
}

void PlayerInputSettings::Describe(FieldTable& table) {
  using Settings = PlayerInputSettings;
  table.Field("timeTap", &Settings::timeTap);
  table.Field("timeSwipe", &Settings::timeSwipe);
  table.Field("timeHold", &Settings::timeHold);
  table.Field("directionThresholdInCm", &Settings::directionThresholdInCm);
  table.Field("counterDirectionThresholdInCm", &Settings::counterDirectionThresholdInCm);
  table.Field("orthoDirectionThresholdInCm", &Settings::orthoDirectionThresholdInCm);
  table.Field("freeTurningThresholdInSec", &Settings::freeTurningThresholdInSec);
  table.Field("freeTurningSwipeDeltaYInCm", &Settings::freeTurningSwipeDeltaYInCm);
  table.Field("afterStartDelay", &Settings::afterStartDelay);
  table.Field("blockTurnAfterWallHitTimeInSec", &Settings::blockTurnAfterWallHitTimeInSec);
  table.Field("turnSpeedOverTime", &Settings::turnSpeedOverTime);
}

// Base strengths and curves are separate entries that the methods above multiply, so doubling a
// base and halving its curve changes nothing.
void Throw::Describe(FieldTable& table) {
  using Settings = Throw;
  table.Field("throwEfectDuration", &Settings::throwEfectDuration);
  table.Field("verticalThrowPowerOverTimeNormalized", &Settings::verticalThrowPowerOverTimeNormalized);
  table.Field("lateralThrowPowerOverTimeNormalized", &Settings::lateralThrowPowerOverTimeNormalized);
  table.Field("rotationPowerOverTimeNormalized", &Settings::rotationPowerOverTimeNormalized);
  // The base for GetThrowForceUp, scaled over mass, while throwForcePlane is scaled over time.
  table.Field("throwForceUp", &Settings::throwForceUp);
  table.Field("throwForcePlane", &Settings::throwForcePlane);
  table.Field("throwTorque", &Settings::throwTorque);
  table.Field("throwForceScaleOverMass", &Settings::throwForceScaleOverMass);
  // Shared by GetThrowTorque and GetLongitudalTorque.
  table.Field("throwTorqueScaleOverMass", &Settings::throwTorqueScaleOverMass);
  // Its values are chances compared with a random draw, not strengths.
  table.Field("longitudalRotationChanceOverHitAngle", &Settings::longitudalRotationChanceOverHitAngle);
  // The two ends of the random range before the mass factor is applied; equal values make the
  // torque of a hit depend on mass alone.
  table.Field("longitudalRotationTorqueMin", &Settings::longitudalRotationTorqueMin);
  table.Field("longitudalRotationTorqueMax", &Settings::longitudalRotationTorqueMax);
  table.Field("rotationPreservationfactor", &Settings::rotationPreservationfactor);
}

void CarPhysicsSettings::Describe(FieldTable& table) {
  using Settings = CarPhysicsSettings;
  table.Field("weightTransferLongitudeCurve", &Settings::weightTransferLongitudeCurve);
  // GetWheelSpeedAfterBounce negates the speed before the lookup, so the points for negative
  // speeds lie at positive places.
  table.Field("bounceCurve", &Settings::bounceCurve);
  table.Field("collisionOffset", &Settings::collisionOffset);
  table.Field("impactForceScale", &Settings::impactForceScale);
  table.Field("impactForceScaleSideAdditive", &Settings::impactForceScaleSideAdditive);
  table.Field("impactForceClampMin", &Settings::impactForceClampMin);
  table.Field("impactForceClampMax", &Settings::impactForceClampMax);
  // The limit for steering is this angle times the next curve, so a curve of 1 throughout gives
  // the full angle at every speed.
  table.Field("maxWheelSteeringAngle", &Settings::maxWheelSteeringAngle);
  table.Field("wheelMaxSteeringOverCarSpeed", &Settings::wheelMaxSteeringOverCarSpeed);
  table.Field("basicWheelSteeringSpeed", &Settings::basicWheelSteeringSpeed);
  table.Field("steeringSmoothingFilt", &Settings::steeringSmoothingFilt);
  table.Field("steeringFiltDropRate", &Settings::steeringFiltDropRate);
  table.Field("autoSteeringBodyAngleMax", &Settings::autoSteeringBodyAngleMax);
  table.Field("autoSteeringSpeed", &Settings::autoSteeringSpeed);
  table.Field("autoSteeringSpeedOnInputReleaseValue", &Settings::autoSteeringSpeedOnInputReleaseValue);
  table.Field("autoSteeringSpeedOnInputReleaseDuration", &Settings::autoSteeringSpeedOnInputReleaseDuration);
  table.Field("maxBodyToRoadAngleSoftClamp", &Settings::maxBodyToRoadAngleSoftClamp);
  // Laid out in km/h, although the method that reads it is given m/s.
  table.Field("clampScaleOverCarSpeedKmph", &Settings::clampScaleOverCarSpeedKmph);
  table.Field("roadAngleLimitFilterTimeOverSteeringAngle",
              &Settings::roadAngleLimitFilterTimeOverSteeringAngle);
  table.Field("minForwardSpeedKmh", &Settings::minForwardSpeedKmh);
  table.Field("defaultCarMaterial", &Settings::defaultCarMaterial);
  // The whole throw structure, whose entries are listed in the Describe method above.
  table.Field("destructionThrowSettings", &Settings::destructionThrowSettings);
  table.Field("weightTransferLateralCurve", &Settings::weightTransferLateralCurve);
  table.Field("wheelSteeringSpeedOverCarSpeed", &Settings::wheelSteeringSpeedOverCarSpeed);
}

// Holds the inputs of GenerateJumpOrientation and the trick curves along with the other values for
// jumps.
void CarJumpSettings::Describe(FieldTable& table) {
  using Settings = CarJumpSettings;
  table.Field("gravityFactorNormal", &Settings::gravityFactorNormal);
  table.Field("gravityFactorJump", &Settings::gravityFactorJump);
  table.Field("frontAngle", &Settings::frontAngle);
  // The minimum and maximum also set the fixed lean of networked jumps, which is their mean;
  // moving one end by 10 moves that lean by 5.
  table.Field("sideAngleMin", &Settings::sideAngleMin);
  table.Field("sideAngleMax", &Settings::sideAngleMax);
  table.Field("splineTrajectoryWeight", &Settings::splineTrajectoryWeight);
  table.Field("airSteeringSensivityOverCarSpeedKmph", &Settings::airSteeringSensivityOverCarSpeedKmph);
  table.Field("airSteeringUpFactor", &Settings::airSteeringUpFactor);
  table.Field("airSteeringForwardFactor", &Settings::airSteeringForwardFactor);
  table.Field("airSteeringRightSpeed", &Settings::airSteeringRightSpeed);
  table.Field("airSteeringUpMax", &Settings::airSteeringUpMax);
  table.Field("airSteeringForwardMax", &Settings::airSteeringForwardMax);
  table.Field("airSteeringRightMax", &Settings::airSteeringRightMax);
  // GetTrickFactor reads this curve for all tricks but the last, and tricksCurveLast for that one.
  table.Field("tricksCurve", &Settings::tricksCurve);
  table.Field("tricksCurveLast", &Settings::tricksCurveLast);
  table.Field("verticalAccelOnJumpCurve", &Settings::verticalAccelOnJumpCurve);
  table.Field("gravityFactorFastLanding", &Settings::gravityFactorFastLanding);
  table.Field("minForwardSpeedInKmph", &Settings::minForwardSpeedInKmph);
  table.Field("maxForwardSpeedInKmph", &Settings::maxForwardSpeedInKmph);
  table.Field("forwardSpeedRelaxTime", &Settings::forwardSpeedRelaxTime);
  table.Field("orientationFilterTime", &Settings::orientationFilterTime);
  table.Field("trickDuration", &Settings::trickDuration);
  table.Field("trickDurationLast", &Settings::trickDurationLast);
}

// Minimum and maximum are entries of their own for both angles, so the limits need not lie evenly
// around 0.
void CarSuspensionSettings::Describe(FieldTable& table) {
  using Settings = CarSuspensionSettings;
  table.Field("frontAngleSoftClampMin", &Settings::frontAngleSoftClampMin);
  table.Field("frontAngleSoftClampMax", &Settings::frontAngleSoftClampMax);
  table.Field("sideAngleSoftClampMin", &Settings::sideAngleSoftClampMin);
  table.Field("sideAngleSoftClampMax", &Settings::sideAngleSoftClampMax);
}

void CarDriftSettings::Describe(FieldTable& table) {
  using Settings = CarDriftSettings;
  table.Field("duration", &Settings::duration);
  table.Field("angleDriftMin", &Settings::angleDriftMin);
  table.Field("angleDriftMax", &Settings::angleDriftMax);
  table.Field("minDriftSpeedKmh", &Settings::minDriftSpeedKmh);
  table.Field("driftEndTime", &Settings::driftEndTime);
  table.Field("minRoadAngleToChangeDirection", &Settings::minRoadAngleToChangeDirection);
}

void NearMissSettings::Describe(FieldTable& table) {
  using Settings = NearMissSettings;
  table.Field("nearMissZone", &Settings::nearMissZone);
  table.Field("nearMissSpeedKmh", &Settings::nearMissSpeedKmh);
}

void CarAntiCollisionSettings::Describe(FieldTable& table) {
  using Settings = CarAntiCollisionSettings;
  table.Field("springLength", &Settings::springLength);
  table.Field("springK", &Settings::springK);
  table.Field("springDamperFactor", &Settings::springDamperFactor);
}

// Describes one pair of power-up type and value; CarAISettingsBrawlfield lists its own fields
// separately below.
void CarAISettingsBrawlfield::PowerUpPoints::Describe(FieldTable& table) {
  using Settings = PowerUpPoints;
  table.Field("powerUpType", &Settings::powerUpType);
  table.Field("value", &Settings::value);
}

void CarAISettingsBrawlfield::Describe(FieldTable& table) {
  using Settings = CarAISettingsBrawlfield;
  table.Field("maxPointsForDamageCar", &Settings::maxPointsForDamageCar);
  // The missing letter belongs to the name in the table and in the member alike, so correcting one
  // place alone would part them from existing data.
  table.Field("maxPoinsForLeaveDangerZone", &Settings::maxPoinsForLeaveDangerZone);
  table.Field("damagePlayerValueMultiplier", &Settings::damagePlayerValueMultiplier);
  table.Field("powerUpPointsByType", &Settings::powerUpPointsByType);
}

void CarSteeringVisualSettings::Describe(FieldTable& table) {
  using Settings = CarSteeringVisualSettings;
  table.Field("bodyStrafeSteering", &Settings::bodyStrafeSteering);
  table.Field("wheelsStrafeSteering", &Settings::wheelsStrafeSteering);
}

// The names carry the units and nothing here converts: 60 entered for speedActivationBeginInKmh
// means 60 km/h, and code that works in m/s has to divide by 3.6.
void CarDraftingSettings::Describe(FieldTable& table) {
  using Settings = CarDraftingSettings;
  table.Field("speedActivationBeginInKmh", &Settings::speedActivationBeginInKmh);
  table.Field("speedActivationEndInKmh", &Settings::speedActivationEndInKmh);
  table.Field("maxEffectFactor", &Settings::maxEffectFactor);
  table.Field("energyUnitsPerSecond", &Settings::energyUnitsPerSecond);
}

}  // namespace zr
