#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "foundation/maths/filters.h"
#include "foundation/maths/rigidbody_state.h"
#include "race/car/controller/road_position.h"
#include "race/car/jumps/car_tricks_queue.h"
#include "race/car/jumps/jump_simulation.h"
#include "race/net/codec/filters.h"
#include "race/track/road_surface_type.h"

namespace zr {

struct RoadSurfaceModifier;

enum class SimulationType : uint8_t { Road, Air };

enum class CarAbilityType : uint8_t { None, Lighting, Mines, Ghost };

// Balancing of cars with AI, a part of their state.
struct CarParametersMutator {
  int32_t tickDelay = -1;  // ticks until the desired value applies
  float desiredValue = 1;
  float currentValue = 1;     // multiplies power, nitro and the acceleration curve
  float currentValueInv = 1;  // local
  void Reset() { *this = {}; }
  static void Describe(FieldTable& table);
};

// The whole simulated state of one car at one physics step. Nothing else of a car lasts from step to step, so
// any step can be run again from a saved state. Plain data: copied by assignment, sent by the race server,
// kept in histories.
//
// "Local" fields exist only where the car is simulated and never travel.
struct CarState {
  // Launch after the start minigame.
  struct EngineAcceleration {
    float disableTimeLeft = 0;       // always 0
    float startupAccelDuration = 0;  // seconds left
    float startupAccelValue = 0;     // metres per second squared
    static void Describe(FieldTable& table);
  };

  struct SurfaceFlotation {
    float offset = 0, offsetTimer = 0;
    static void Describe(FieldTable& table);
  };

  struct Engine {
    float amplifyAccel = 1, amplifyMaxSpeed = 1;
    ExpFilterLowFreq surfaceAccelFactor{0, 0.1f, 1};   // acceleration lost to the road surface, m/s²
    ExpFilterLowFreq surfaceStrafeFactor{1, 0.1f, 1};  // steering speed left by the road surface
    static void Describe(FieldTable& table);
  };

  struct Race {
    bool isStartMiniGameUsed = false;  // the launch result was taken over, once per race
    bool isStarted = false;            // stays true
    bool isFinished = false;
    static void Describe(FieldTable& table);
  };

  struct Handle {
    bool isHorizontalInputBlocked = false;  // steering
    bool isVerticalInputBlocked = false;    // drift by swipe
    static void Describe(FieldTable& table);
  };

  // Nitro decisions on their way in, and the nitro that burns.
  struct Boost {
    struct State {
      uint8_t mode = 255;      // 0 none, 1 single, 2 double, 3 triple, 4 minigame; 255 an empty entry
      uint16_t delay = 65535;  // ticks until it starts; of the current one: ticks left to burn
      bool IsDefault() const { return *this == State{}; }
      void Clear() { *this = {}; }
      bool operator==(const State&) const = default;
      static void Describe(FieldTable& table);
    };
    std::array<State, 6> queue;
    State current;
    static void Describe(FieldTable& table);
  };

  // Goals across the road for cars with AI.
  struct LaneAutoSteering {
    struct State {
      uint8_t value = 255;  // goal times 200; 254 no goal
      uint8_t delay = 255;  // ticks until it applies; both 255: an empty entry
      bool IsDefault() const { return *this == State{}; }
      void Clear() { *this = {}; }
      bool operator==(const State&) const = default;
      static void Describe(FieldTable& table);
    };
    std::array<State, 4> queue;
    float current = -1;  // 0..1 across the road, -1 none
    static void Describe(FieldTable& table);
  };

  // Up to four walls touched in the last ticks, by id; 0 marks a free slot.
  struct CollidingWalls {
    struct Slot {
      uint8_t wall = 0;
      uint8_t timeout = 0;  // ticks
      bool operator==(const Slot&) const = default;
      static void Describe(FieldTable& table);
    };
    static constexpr uint8_t wallTimeout = 3;
    std::array<Slot, 4> slots;

    void Set(int wall);  // with all slots taken by others nothing changes
    bool Contains(int wall) const;
    void CountDown();
    void Clear() { *this = {}; }
    static void Describe(FieldTable& table);
  };

  struct Filters {
    ExpFilterLowFreqDirection gravityDirection{Vec3::Up(), 0.1f};
    ExpFilterLowFreqDirection roadForward{Vec3::Forward(), 0.2f};
    ExpFilterLowFreq horizontalDelta{0, 0.1f, 1};
    ExpFilterLowFreq autoTurnDrift{0, 0.1f, 1};
    ExpFilterLowFreq driftInterruption{0, 0.3f, 1};
    ExpFilterLowFreq impactSideSpeed{0, 0.2f, 3};
    ExpFilterLowFreq impactForwardSpeed{0, 0.25f, 3};
    ExpFilterLowFreq impactUpAngularSpeed{0, 0.1f, 3};
    ExpFilterLowFreqExternalForce externalForce{Vec3::Zero(), 0.5f};
    ExpFilterLowFreqExternalForce externalTorque{Vec3::Zero(), 0.5f};
    ExpFilter::State steeringExperimental{0, 0.1f, 0.005f};  // current: the wheels' steering, degrees
    ExpFilterLowFreq autoSteering{0, 0.1f, 2};
    ExpFilterLowFreq bodyAngleMax{90, 0.5f, 1};
    ExpFilterLowFreq bodyAngleMin{-90, 0.5f, 1};
    ExpFilterLowFreq collisionWallAngleFilt{0, 0.2f, 0};
    ExpFilterLowFreq collisionCarSteeringAssistanceFactor{1, 0.1f, 3};
    ExpFilterLowFreq collisionRigidbodySynchronization{1, 1, 3};
    static void Describe(FieldTable& table);
  };

  struct Suspension {
    Quat suspensionOrientation{0, 0, 0, 0};
    Vec3 centerOfMassVelocity;
    float gravityFactor = 0;
    static void Describe(FieldTable& table);
  };

  struct Wheel {
    float upVelocity = 0;                                  // along the body's up, m/s
    float previousSpringLength = 0, currSpringLength = 0;  // metres
    bool isOnGround = true;
    bool applyReflectionOnLanding = false;
    RoadSurfaceType roadSurfaceType = RoadSurfaceType::None;
    RoadPosition::Preferred roadSegments;  // that the surface below it belongs to; local
    Vec3 groundNormal = Vec3::Up();        // local
    ExpFilterLowFreq impactForce{0, 0.1f, 3};
    static void Describe(FieldTable& table);
  };

  struct Physics {
    RigidbodyState rigidbodyInput;   // what the tick starts from
    RigidbodyState rigidbodyOutput;  // what it produced; local
    RoadPosition roadPosition;
    CollidingWalls collidingWalls;
    bool isMovementFreezed = false;
    SimulationType simulationType = SimulationType::Road;
    JumpSimulation jumpSimulation;
    float jumpSimulationTime = 0;  // seconds along the jump
    Vec3 jumpOffsetVector;         // of the body from the jump's path
    Vec3 jumpExitAlignForward = Vec3::Forward();
    int32_t jumpExitAlignTicks = -1;
    ExpFilterLowFreq jumpHandlingOffset;
    int32_t jumpVolumeId = 0;  // 0 none
    ExpFilterLowFreq jumpSteeringForward, jumpSteeringUp, jumpSteeringRight;
    bool jumpOffsetVectorValidated = false;
    bool traceRoad = false;       // the road position follows the car; false while it flies off the road
    float strafeSpeed = 0;        // steering built up by the input, degrees at the wheels
    float forwardSpeed = 0;       // along `forward`, m/s
    float driftAngle = 0;         // of the body to the direction of travel, degrees
    bool driftAngleSign = false;  // it was last not negative
    float driftWeightTransferAccel = 0;
    float horizontalOffset = 0;
    Vec3 forward = Vec3::Forward(), up = Vec3::Up();
    CarTricksQueue tricksQueue;
    bool isJumpStarted = false, isTrickJump = false, isJumpScoring = false;
    float autoSteering = 0;                        // added in this tick; local
    float disableForwardAccelerationDuration = 0;  // seconds
    bool mustClampMinForwardSpeed = false;
    bool isTrickProcessing = false;
    Filters filters;
    Suspension suspension;
    std::array<Wheel, 4> wheels;  // front left, front right, rear left, rear right
    bool applyWheelsAttachPointOffset = false;
    Vec3 collisionTranslation;
    float externalAccel = 0;  // -499..499 m/s²
    float driftRoadHeadingAngle = 0;
    float driftSegmentSwitchFilt = 0;
    uint8_t wallAvoidanceTick = 0;
    float wallAvoidanceDistaceLeft = 0, wallAvoidanceDistaceRight = 0;  // metres
    static void Describe(FieldTable& table);
  };

  struct Drift {
    bool isDrifting = false;
    bool restart = false;     // a start is asked for in this tick
    bool applyAccel = false;  // the drift slows the car
    float duration = 0;       // seconds
    float setAngle = 0;       // requested, degrees
    bool clearAngleOnCurvedRoad = false;
    float time = 0;           // seconds drifted
    bool checkSpeed = false;  // end it when too slow
    bool fail = false;
    float bonusAcceleration = 0;        // m/s²
    float bonusAccelerationTime = 0;    // seconds left
    float bonusTime = 0;                // seconds of bonus collected
    float angleOverTime = 0;            // weight of the drift curve in this tick; local
    bool applyStartupSkidding = false;  // a launch skid runs; local
    bool isByInput = false;             // started by the player's swipe; local

    void Reset() { *this = {}; }
    void ResetPhysics();  // all but the bonus
    void ResetBonus() { bonusAcceleration = bonusAccelerationTime = bonusTime = 0; }
    static void Describe(FieldTable& table);
  };

  using ParametersMutator = CarParametersMutator;

  struct Ability {
    struct Effects {
      int32_t lightningTickDuration = 0, mineImpactDuration = 0, ghostModeDuration = 0;  // ticks
      static void Describe(FieldTable& table);
    };
    CarAbilityType type = CarAbilityType::None;
    bool isAvailable = false, isActive = false;
    int32_t cooldown = 0, counter = 0;
    bool applyInput = false;
    int32_t team = 0;
    Effects effects;
    static void Describe(FieldTable& table);
  };

  // Asked for by gameplay code during a tick, used up by the steps of the same tick.
  struct ExternalInput {
    struct Drift {
      bool stop = false;
      bool finishApply = false;  // the drift behind the finish line
      static void Describe(FieldTable& table);
    };
    struct Impact {
      Vec3 suspensionHorizontal;
      bool synchronizeRbModel = false;
      float synchronizeRbSpeed = 0;  // m/s, -1 none
      bool collisionRbSync = false;
      Vec3 bodyImpactVelocity;       // sum, m/s
      Vec3 bodyImpactPosition;       // sum, local
      float bodyImpactDuration = 0;  // sum, seconds
      static void Describe(FieldTable& table);
    };
    struct Physics {
      float steering = 0;          // -1..1
      bool applySteering = false;  // in place of the driver's
      static void Describe(FieldTable& table);
    };
    Drift drift;
    Impact impact;
    Physics physics;

    void Clear();  // at the end of every tick; impacts go on adding up
    void ForceClear();
    static void Describe(FieldTable& table);
  };

  int32_t tick = 0;
  bool isWrongDirection = false;  // faces against the road
  RoadSurfaceType roadSurfaceType = RoadSurfaceType::None;
  EngineAcceleration engineAcceleration;
  SurfaceFlotation surfaceFlotation;  // local
  Engine engine;
  Race race;
  Handle handle;
  Boost boost;
  LaneAutoSteering laneAutoSteering;
  Physics physics;
  Drift drift;
  ParametersMutator parametersMutator;
  Ability ability;
  ExternalInput externalInput;

  // Takes over everything but the three local fields of the drift, which belong to the running tick.
  void CopyFrom(const CarState& other);
  // After the state came from the network: local fields that follow from others.
  void PostDeserialize() { physics.rigidbodyOutput = physics.rigidbodyInput; }

  static void Describe(FieldTable& table);
};

// One field of the state with its place, whatever record it lies in.
struct CarStateField {
  std::string_view path;  // "physics.wheels[1].upVelocity"
  const ValueType* type;
  uint32_t offset;  // bytes from the start of CarState
};
// The fields that travel, in the order in which they travel: filters, the jump and the tricks as one field
// each.
std::span<const CarStateField> CarStateWireFields();

}  // namespace zr
