#pragma once

#include <memory>
#include <vector>

#include "foundation/settings/power_up_reward.h"
#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

struct SurfaceMaterial;

// Tuning of the car simulation. Seconds, metres and degrees, unless a name says otherwise; speeds in km/h where it says
// Kmh or Kmph. Curves without keys are 0 throughout.

struct CarDynamicsSettings : Asset {
  float powerFactorElevations = 10;  // car power from which slopes no longer slow the car
  float powerFactorObstacles = 10;   // car power from which breaking obstacles no longer slows it
  Curve roadSlopeAccel;              // m/s² over the slope's angle, uphill positive
  Curve steeringAccel;               // factor over the absolute steering angle
  // The game does not read these fields; they are kept for the settings files:
  float engineSlowdownAccel = 1;
  float nitroMaxSpeedBonusInKmph = 20;

  float GetAccelByRoadSlope(float slopeAngle, float carPower) const;
  float GetAccelBySteerAngle(float steerAngle) const;
  static void Describe(FieldTable& table);
};

struct CarControllerSettings : Asset {
  float trackPredictionDistance = 5;   // how far the car looks ahead along the road
  float carDamageCooldownTime = 0.2f;  // between two damages from car collisions
  // The game does not read these fields; they are kept for the settings files:
  std::vector<float> accelSpeedFraction{0, 0.5f, 0.8f, 1};
  float opponentTrackDistanceSide = 5;
  float opponentTrackDistanceForw = 7;
  float opponentTrackDistanceBack = 10;
  float opponentCollisionSpeedPenaltyMin = 0.3f;
  float opponentCollisionSpeedPenaltyMax = 0.6f;
  float stayTimeSecondsToDestoy = 2;
  float wallDamageCooldownTime = 0.05f;
  float timeToResetWhenWrongDirection = 5;

  static void Describe(FieldTable& table);
};

struct CarNitroSettings : Asset {
  // Nitro units earned.
  struct RewardSettings {
    float unitsPerEnemyHit = 10;
    float unitsPerEnemyDestroy = 25;
    float unitsPerCoinCollect = 2;
    float unitsPerObstacleDestruct = 2;
    float unitsPerNearMiss = 10;
    // The game does not read these fields; they are kept for the settings files:
    float unitsPerTrick = 10;
    float driftDistanceForNitroRefill = 50;
    static void Describe(FieldTable& table);
  };
  struct ChargeSettings {
    std::vector<float> boostSteps;  // acceleration factor of nitro mode 1, 2, ...
    float superBoostLevel = 0;      // won with the launch minigame; also scales that boost's duration
    float superBoostFakeAdd = 0;    // extra fill of the nitro bars on the screen
    static void Describe(FieldTable& table);
  };

  float speedUpZoneAccel = 5;                // m/s²
  Curve speedDownZoneAccelOverCarSpeedKmph;  // m/s²
  int initialCapacities = 1;                 // charges of a new player's car
  RewardSettings reward;
  ChargeSettings charge;

  float GetSpeedDownZoneAccel(float carSpeedKmph) const;
  static void Describe(FieldTable& table);
};

// Touch gestures.
struct PlayerInputSettings : Asset {
  float timeTap = 0.25f;                        // longest touch that counts as a tap
  float timeSwipe = 0.2f;                       // least time between two swipes
  float timeHold = 0.3f;                        // from here on a touch is held
  float directionThresholdInCm = 0.4f;          // finger travel that fixes a first direction
  float counterDirectionThresholdInCm = 0.25f;  // travel that reverses it
  float orthoDirectionThresholdInCm = 0.5f;     // travel across it
  float afterStartDelay = 0.5f;                 // the delay before the controls react
  // The game does not read these fields; they are kept for the settings files:
  float freeTurningThresholdInSec = 0.05f, freeTurningSwipeDeltaYInCm = 0.3f;
  float blockTurnAfterWallHitTimeInSec = 0.7f;
  Curve turnSpeedOverTime;

  static void Describe(FieldTable& table);
};

struct CarPhysicsSettings : Asset {
  // How a destroyed car flies. Powers over the normalised time of the throw.
  struct CarDestructThrowSettings {
    float throwEfectDuration = 0.5f;
    Curve verticalThrowPowerOverTimeNormalized;
    Curve lateralThrowPowerOverTimeNormalized;
    Curve rotationPowerOverTimeNormalized;
    float throwForceUp = 300;
    float throwForcePlane = 100;
    float throwTorque = 85;
    Curve throwForceScaleOverMass;
    Curve throwTorqueScaleOverMass;
    Curve longitudalRotationChanceOverHitAngle;  // 0..1, of a roll about the long axis
    float longitudalRotationTorqueMin = 50;
    float longitudalRotationTorqueMax = 50;
    // The game does not read these fields; they are kept for the settings files:
    float rotationPreservationfactor = 10;

    float GetVerticalEffectPower(float time) const;
    float GetLateralEffectPower(float time) const;
    float GetRotationEffectPower(float time) const;
    float GetThrowForceUp(float mass) const;
    float GetThrowTorque(float mass) const;
    float GetLongitudalTorque(float mass, float hitAngle) const;  // random
    static void Describe(FieldTable& table);
  };

  Curve weightTransferLongitudeCurve;  // body pitch acceleration over the forward acceleration
  Curve bounceCurve;                   // wheel speed after a bounce over the one before it
  float collisionOffset = 0.25f;       // how far a wheel's contact point lies below its attach point
  float impactForceScale = 10;
  float impactForceScaleSideAdditive = 3;
  float impactForceClampMin = 75;
  float impactForceClampMax = 100;

  float maxWheelSteeringAngle = 15;    // of the front wheels from the car's heading
  Curve wheelMaxSteeringOverCarSpeed;  // scales it, over the speed in km/h
  float basicWheelSteeringSpeed = 5;   // degrees per second, scaled per car
  float steeringSmoothingFilt = 0.05f;
  float steeringFiltDropRate = 0.2f;    // 0..1, how fast a longer smoothing time drops back
  float autoSteeringBodyAngleMax = 20;  // from the road's direction
  float autoSteeringSpeed = 30;         // degrees per second
  float autoSteeringSpeedOnInputReleaseValue = 90;
  float autoSteeringSpeedOnInputReleaseDuration = 0.5f;
  float maxBodyToRoadAngleSoftClamp = 45;  // no steering beyond this angle to the road
  Curve clampScaleOverCarSpeedKmph;        // scales it
  Curve roadAngleLimitFilterTimeOverSteeringAngle;

  float minForwardSpeedKmh = 30;  // of a driving car, also after a respawn and along a wall
  std::shared_ptr<SurfaceMaterial> defaultCarMaterial;
  CarDestructThrowSettings destructionThrowSettings;
  // The game does not read these fields; they are kept for the settings files:
  Curve weightTransferLateralCurve;
  Curve wheelSteeringSpeedOverCarSpeed;

  float GetWheelSpeedAfterBounce(float speedBeforeBounce) const;
  float GetLongitudialWeightTransferAccel(float forwardAccel) const;
  float GetMaxWheelSteeringAngle(float speedKmh) const;
  float GetMaxBodyToRoadAngleSoftClamp(float carSpeedMps) const;
  float GetRoadAngleLimitFilterTime(float steering) const;
  static void Describe(FieldTable& table);
};

struct CarJumpSettings : Asset {
  float gravityFactorNormal = 2;
  float gravityFactorJump = 1;
  float frontAngle = 0;                        // pitch added to the body in a jump
  float sideAngleMin = 20, sideAngleMax = 25;  // its roll
  float splineTrajectoryWeight = 0.75f;        // 0..1, of the road in the flight path
  Curve airSteeringSensivityOverCarSpeedKmph;
  float airSteeringUpFactor = 0.5f;  // turning about the up axis, -1..1
  float airSteeringForwardFactor = 0.5f;
  float airSteeringRightSpeed = 60;  // degrees per second
  float airSteeringUpMax = 15, airSteeringForwardMax = 15, airSteeringRightMax = 15;
  Curve tricksCurve, tricksCurveLast;  // progress of a trick, and of a jump's last, over its normalised time
  // The game does not read these fields; they are kept for the settings files:
  Curve verticalAccelOnJumpCurve;
  float gravityFactorFastLanding = 8;
  float minForwardSpeedInKmph = 0, maxForwardSpeedInKmph = 0;
  float forwardSpeedRelaxTime = 0.5f;
  float orientationFilterTime = 1;
  float trickDuration = 1, trickDurationLast = 1;

  float GetAirSteeringSensivity(float carSpeedKmph) const;
  float GetTrickFactor(bool isLast, float normalizedTime) const;
  // Returns the car's orientation in the air, rolled to the side of `sign`. The angle is random but seeded by the
  // rotation; where server and clients must agree, the middle angle is used.
  Quat GenerateJumpOrientation(const Quat& rotation, float sign) const;
  static void Describe(FieldTable& table);
};

// Soft limits of the body's pitch and roll.
struct CarSuspensionSettings : Asset {
  float frontAngleSoftClampMin = 30, frontAngleSoftClampMax = 45;
  float sideAngleSoftClampMin = 30, sideAngleSoftClampMax = 45;
  static void Describe(FieldTable& table);
};

struct CarDriftSettings : Asset {
  float duration = 3;
  float angleDriftMin = 15, angleDriftMax = 65;
  float minDriftSpeedKmh = 60;
  float driftEndTime = 1;                   // a drift that is too slow ends after this time
  float minRoadAngleToChangeDirection = 8;  // road curvature that turns the drift round
  static void Describe(FieldTable& table);
};

struct NearMissSettings : Asset {
  float nearMissZone = 0.5f;   // the zone's width around the car, on every side
  float nearMissSpeedKmh = 5;  // least difference of the speeds
  static void Describe(FieldTable& table);
};

// --- without effect on the game so far ---

// A spring that keeps cars apart.
struct CarAntiCollisionSettings : Asset {
  float springLength = 1.5f, springK = 100, springDamperFactor = 20;
  static void Describe(FieldTable& table);
};

// How the AI drivers of the battle mode rate their targets.
struct CarAISettingsBrawlfield : Asset {
  struct PowerUpPoints {
    PowerUpReward powerUpType = PowerUpReward::None;
    float value = 0;
    static void Describe(FieldTable& table);
  };
  float maxPointsForDamageCar = 100;
  float maxPoinsForLeaveDangerZone = 200;
  float damagePlayerValueMultiplier = 2;
  std::vector<PowerUpPoints> powerUpPointsByType;
  static void Describe(FieldTable& table);
};

struct CarSteeringVisualSettings : Asset {
  Curve bodyStrafeSteering, wheelsStrafeSteering;
  static void Describe(FieldTable& table);
};

// Slipstream.
struct CarDraftingSettings : Asset {
  float speedActivationBeginInKmh = 10, speedActivationEndInKmh = 20;
  float maxEffectFactor = 1.2f;
  float energyUnitsPerSecond = 20;
  static void Describe(FieldTable& table);
};

}  // namespace zr
