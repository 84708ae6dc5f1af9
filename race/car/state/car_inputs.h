#pragma once

#include <cstdint>

#include "platform/content/fields.h"

namespace zr {

class BitInputStream;
class BitOutputStream;

// What a driver, human or not, asks of the car in one tick. Small, because clients send it to the race
// server.
struct CarClientInput {
  static constexpr int size = 1;  // 32-bit words of its word form
  static constexpr uint8_t noBoost = 255;

  int32_t tick = 0;
  int8_t strafeValue = 0;                    // steering: negative left, 100 full; more with sensitivity
  bool turnLeft = false, turnRight = false;  // lane switch
  bool onRelease = false;                    // the steering touch ended
  bool activateAbility = false;
  bool onSwipeDown = false;      // start a drift
  uint8_t boost = noBoost;       // nitro mode in bits 5..7, ticks until it starts in bits 0..4
  int32_t deisredSegmentId = 0;  // to take at the next crossroads, 0 none

  void Clear();  // the tick stays
  void ClearOneTimeEvents() { onRelease = activateAbility = false; }
  bool Equal(const CarClientInput& other) const;  // in what the packed form carries
  bool IsDefault() const { return Equal({}); }
  void DecreaseStrafeValue(float factor);

  // All but the tick in one word.
  uint32_t Encode() const;
  void Decode(uint32_t word);

  // One bit for a default input. Carries neither turns nor the ability.
  void PackToBits(BitOutputStream& bits) const;
  void UnpackFromBits(BitInputStream& bits);

  static void Describe(FieldTable& table);
};

// What race logic, zones, gameplay objects and the car's own steps ask of the car in one tick. Never travels;
// cleared after every tick.
struct CarServerInput {
  // Read by the car physics. How requests combine is said at each.
  struct Physics {
    float forwardAccel = 0;  // sum, m/s²
    bool startTraceRoad = false;
    float roadAlignmentDuration = -1;               // largest, seconds
    bool enableForwardAcceleration = false;         // ends a disabled period
    float disableForwardAccelerationDuration = -1;  // seconds
    bool freezeMovement = false;
    float disableAutoSteeringDuration = -1;  // largest, seconds
    float forwardSpeedDesired = -1;          // set the speed, m/s; negative none
    bool failTrick = false;
    bool failJumpEntry = false;
    bool isTouching = false;      // a contact pushes the body
    float autoSteeringRate = -1;  // while nobody steers; negative none
    bool setFLaneGoalDesired = false;
    float fLaneGoalDesired = -1;  // 0..1 across the road, -1 clears the goal
  };

  int32_t tick = 0;
  float strafeValue = 0;            // of the driver times 0.01, or an external steering
  float speedUpZoneAccel = 0;       // m/s²
  float externalSpeedDeltaMps = 0;  // sum, m/s
  bool disableHorizontalInput = false, disableVerticalInput = false;
  bool startRace = false, finishRace = false;
  bool applyStartMiniGame = false;  // the launch result is ready
  bool startMiniGameSkidding = false;
  float startMiniGameAccel = 0;     // m/s²
  float startMinigameDuration = 0;  // seconds
  Physics physics;
  int32_t abilityPickup = -1;
  int32_t jumpVolumeId = -1;  // volume entered in this tick, -1 none
  bool exitJumpVolume = false;
  bool failJump = false;

  void Clear() { *this = {}; }
};

}  // namespace zr
