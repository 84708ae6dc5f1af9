#pragma once

#include <string>
#include <vector>

#include "race/car/processor/drift_bonus_data.h"
#include "race/car/state/car_inputs.h"
#include "race/car/state/car_persistent_state.h"
#include "race/car/state/car_state.h"
#include "race/car/state/state_view.h"
#include "race/track/road_position_static.h"

namespace zr {

class CarController;
class CarHandlingProcessor;
class CarJumpVolume;
class CarPhysics;
struct RoadSurfaceEffects;
struct RoadSurfaceModifier;

// The gameplay half of a car's step, before its physics: turns input and requests into new state and into requests to
// the physics. CarController::ProcessInput runs the steps in their order. All that lasts lies in the bound records, so
// the same processor runs past ticks again on other ones.
//
// Gameplay code outside the car changes it through the commands here and reads it through the getters.
class CarNetworkProcessor {
 public:
  using Sample = RoadPositionStatic::Sample;

  // --- bound records; none of them owned ---
  void Bind(CarState& state) { _state = &state; }
  void Bind(CarClientInput& input) { _input = &input; }
  void Bind(CarState& state, CarPersistentState& persistentState, CarClientInput& input,
            CarServerInput& serverInput);
  void PushBinds() { _pushed.push_back({_state, _persistentState, _input, _serverInput}); }
  void PopBinds();
  CarState& State() const { return *_state; }

  // --- race state ---
  void RaceState_Process();
  bool RaceState_IsStarted() const { return _state->race.isStarted; }
  bool RaceState_IsFinished() const { return _state->race.isFinished; }
  void HandleInput_Process();
  bool HandleInput_IsHorizontalInputBlocked() const { return _state->handle.isHorizontalInputBlocked; }
  bool HandleInput_IsVerticalInputBlocked() const { return _state->handle.isVerticalInputBlocked; }
  void Startup_Process(CarController& car, float dt);  // the launch
  bool Startup_IsStartMiniGameUsed() const { return _state->race.isStartMiniGameUsed; }
  bool Startup_IsApplyAccel() const { return _state->engineAcceleration.startupAccelDuration > 0; }
  void ParametersMutator_Process(CarController& car);  // balancing
  void ParametersMutator_Reset() { _state->parametersMutator.Reset(); }

  // --- engine: speeds m/s, accelerations m/s² ---
  void Engine_Process(float dt, bool isPlayer, bool isNotPlayable, bool isAlive, const Sample& road);
  float Engine_SpeedInMps() const;  // of the body, along its nose
  float Engine_Power() const { return _persistentState->power * _state->parametersMutator.currentValue; }
  float Engine_CurveSpeedFactor(bool isPlayer) const;
  float Engine_CurveAccelFactor() const;
  const RoadSurfaceModifier& SurfaceModifier() const;           // what the road below does to cars
  bool EngineAcceleration_IsDisabled() const { return false; }  // nothing disables it
  void SurfaceFlotation_SetOffset(float /*offset*/) {}          // the engine takes no offset
  void EngineSpeedExternal_Add(float mps) { _serverInput->externalSpeedDeltaMps += mps; }
  bool HaveExternalAccel() const { return _serverInput->externalSpeedDeltaMps > 0; }
  float EngineProcessor_EngineAccel(float speed, bool isPlayer) const;
  static float Road_GetRoadSlopeAngle(const Vec3& forward, const Sample& road);  // degrees, uphill positive
  static float Road_GetRoadSlopeAccel(const Vec3& forward, const Sample& road, float power);
  float Road_GetRoadSlopeAcceleration() const;  // here and now; 0 off the road

  // --- steering ---
  void Strafe_Process(CarController& car, float dt, bool isBot, const Sample& road);
  void Strafe_SetStrafe(float value) { _serverInput->strafeValue = value; }
  void Strafe_Init(const CarHandlingProcessor* handling) { _handlingProcessor = handling; }
  void StrafeProcessor_ResetSteering();
  // The player's own, kept as a preference: added to the 100 that touch controls steer, which is full steering already.
  static void SetSensivity(float value);
  static float GetSensivity();
  static int8_t GetStrafeBySensivity(float turn);

  // --- nitro ---
  void Boost_Process(CarController& car, float dt);
  void Boost_Stop();  // for a new driver, who knows nothing of what the last one burns
  float Boost_PhysicsAcceleration() const;
  bool Boost_HaveAcceleration() const { return Boost_PhysicsAcceleration() > 0; }
  float Boost_SpendDuration() const;  // seconds
  float Boost_MinigameDuration() const;
  void Boost_ReleaseListeners();
  StateView<StateChange::OnActivate, CarController&> Boost_OnActivate;
  StateView<StateChange::OnDeactivate, CarController&> Boost_OnDeactivate;

  // --- drift ---
  struct DriftRequest {
    float setAngle = 0;   // degrees; below 2 the road ahead decides
    float duration = 10;  // seconds
    bool restart = false;
    bool checkSpeed = true;  // ends when too slow
    bool clearAngleOnCurvedRoad = false;
    bool applyAccel = true;  // slows the car
    bool isInput = false;    // the player's own
  };
  void Drift_Process(CarController& car, float dt, const Sample& road);
  void Drift_Start(CarController& car, const DriftRequest& request);
  void StartDriftEffect(CarController& car);                      // the skid of an over-revved launch
  void Drift_Stop() { _state->externalInput.drift.stop = true; }  // without a bonus
  void Drift_PayOut(CarController& car);                          // ends it at once, as the driver would
  void Drift_ActivateDriftOnFinish() { _state->externalInput.drift.finishApply = true; }
  void Drift_ForceReset(CarController& car);
  bool Drift_IsOver() const { return _state->drift.time >= _state->drift.duration; }
  bool Drift_IsFailed() const { return _state->drift.fail; }
  bool Drift_IsDrifting() const { return _state->drift.isDrifting; }
  float Drift_AngleOverTime() const { return _state->drift.angleOverTime; }
  float Drift_DriftAngle() const { return _state->physics.driftAngle; }
  bool Drift_HaveBonusAccel() const { return _state->drift.bonusAcceleration > 0; }
  float Drift_BonusTime() const { return _state->drift.bonusTime; }
  bool Drift_IsApplyStartupSkidding() const { return _state->drift.applyStartupSkidding; }
  float Drift_Time() const { return _state->drift.time; }
  const DriftBonusData* Drift_CurrentBonus(const CarController& car) const;  // null below the first stage
  int Drift_BonusLevel(const CarController& car) const;                      // -1 below the first stage

  // --- road and jumps ---
  void Road_Process(CarController& car);
  Sample Road_SampleCurrentState() const;  // needs a valid position
  bool Road_PositionIsValid() const;
  RoadSurfaceType Road_SurfaceType() const { return _state->roadSurfaceType; }
  void Jump_Process(CarController& car);

  // --- collisions ---
  void Collision_Process();
  void CarCollisionProcessor_ApplyCollisionImpact(const Vec3& impulse);
  void CarCollisionProcessor_AddExternalAcceleration(float acceleration);
  void CarCollisionProcessor_AddCollidingWall(int wall) { _state->physics.collidingWalls.Set(wall); }
  bool CarCollisionProcessor_IsCollidingWithWall(int wall) const {
    return _state->physics.collidingWalls.Contains(wall);
  }
  void CarCollisionProcessor_SynchronizeRbModel() { _state->externalInput.impact.collisionRbSync = true; }

  // --- commands to the physics of this tick; how several combine ---
  void CarPhysics_AddForwardAccel(float acceleration) { Request().forwardAccel += acceleration; }  // sum
  void CarPhysics_StartRoadTracking() { Request().startTraceRoad = true; }
  void CarPhysics_ApplyRoadAlignment(float seconds);  // longest
  void CarPhysics_EnableForwardAcceleration() { Request().enableForwardAcceleration = true; }
  void CarPhysics_DisableForwardAcceleration(float seconds);  // longest, at most 10
  void CarPhysics_FreezeMovement() { Request().freezeMovement = true; }
  void CarPhysics_SetDisableAutoSteeringByTime(float seconds);  // longest
  void CarPhysics_SetForwardSpeed(float mps) { Request().forwardSpeedDesired = mps; }
  void CarPhysics_FailTrick() { Request().failTrick = true; }
  void CarPhysics_FailJumpEntry() { Request().failJumpEntry = true; }
  void CarPhysics_SetAutoSteeringRate(float rate) { Request().autoSteeringRate = rate; }
  void CarPhysics_SetFLaneGoal(float goal);  // 0..1 across the road
  void CarPhysics_ClearFLaneGoal();
  void CarPhysics_SetSteering(float steering);  // -1..1, in place of the driver's
  void CarPhysics_AddSuspensionImpactForce(float impulse, const Vec3& direction);                  // last
  void CarPhysics_AddImpactForce(const Vec3& velocity, const Vec3& localPosition, float seconds);  // sum
  void CarPhysics_SynchronizeRbModel() { _state->externalInput.impact.synchronizeRbModel = true; }
  void CarPhysics_SynchronizeRbSpeed(float blend) { _state->externalInput.impact.synchronizeRbSpeed = blend; }

  // --- what the physics say ---
  float CarPhysics_CurrentWheelSteering() const {
    return _state->physics.filters.steeringExperimental.current;
  }
  SimulationType CarPhysics_SimulationType() const { return _state->physics.simulationType; }
  bool CarPhysics_IsInTheAir() const { return CarPhysics_SimulationType() == SimulationType::Air; }
  bool CarPhysics_IsInTheTrick() const {
    return CarPhysics_IsInTheAir() && _state->physics.isTrickProcessing;
  }
  Vec3 CarPhysics_Velocity() const { return _state->physics.forward * _state->physics.forwardSpeed; }
  float CarPhysics_ForwardSpeed() const { return _state->physics.forwardSpeed; }
  float CarPhysics_StrafeSpeed() const { return _state->physics.strafeSpeed; }
  const Vec3& CarPhysics_Forward() const { return _state->physics.forward; }
  const Vec3& CarPhysics_Up() const { return _state->physics.up; }
  Vec3 CarPhysics_Right() const { return Cross(_state->physics.up, _state->physics.forward); }
  bool CarPhysics_TraceRoad() const { return _state->physics.traceRoad; }
  const Vec3& CarPhysics_GravityDirection() const { return _state->physics.filters.gravityDirection.current; }
  bool CarPhysics_IsTrickJump() const { return _state->physics.isTrickJump; }
  JumpSimulation& CarPhysics_JumpSimulation() { return _state->physics.jumpSimulation; }
  float CarPhysics_JumpSimulationTime() const { return _state->physics.jumpSimulationTime; }  // seconds
  const CarTricksQueue& CarPhysics_TricksQueue() const { return _state->physics.tricksQueue; }
  int CarPhysics_JumpVolumeId() const { return _state->physics.jumpVolumeId; }
  const Vec3& CarPhysics_Position() const { return _state->physics.rigidbodyOutput.position; }
  const Quat& CarPhysics_Rotation() const { return _state->physics.rigidbodyOutput.rotation; }

  // --- the pick-up ability that the car holds ---
  CarAbilityType Ability_Type() const { return _state->ability.type; }
  bool Ability_IsAvailable() const {
    return _state->ability.isAvailable && Ability_Type() != CarAbilityType::None;
  }
  bool Ability_IsActive() const { return _state->ability.isActive; }
  bool Ability_IsGhostModeActive() const {
    return Ability_Type() == CarAbilityType::Ghost && Ability_IsActive();
  }
  bool Ability_TryPickup(CarAbilityType ability);
  void Ability_Activate() {}

 private:
  struct Binds {
    CarState* state = nullptr;
    CarPersistentState* persistentState = nullptr;
    CarClientInput* input = nullptr;
    CarServerInput* serverInput = nullptr;
  };
  CarServerInput::Physics& Request() { return _serverInput->physics; }
  float SurfaceEffect(Curve RoadSurfaceEffects::*kind) const;  // of the road on this car
  float EngineProcessor_BoostAccel(bool isPlayer) const;
  float EngineProcessor_RoadSlopeAccel(float normalizedSpeed, const Sample& road) const;
  float EngineProcesor_RoadSurfaceTypeAccel(bool isNotPlayable);
  float EngineProcessor_SteeringAccel(float normalizedSpeed) const;
  void UpdateDesiredSpeed(float dt);
  void UpdateAutoSteering(CarController& car, const Sample& road);
  void UpdateFlaneAutoSteering(CarController& car, bool isBot);
  void StartDriftOnFinish(CarController& car);
  float GetDriftAngle(CarController& car) const;
  void Start(CarController& car);
  void Stop(CarController& car);
  void DriftPhysics_Update(CarController& car, float dt, const Sample& road);
  void Drift_UpdateStop(CarController& car);
  float GetCarDriftAngle(const Sample& road);
  float GetRoadAngle(const Sample& road) const;
  float CalculateDriftAngle(float roadAngle) const;
  void DriftBonus_Update(CarController& car, float dt);
  void DriftBonus_StopDriftAndActivateBonusAcceleration(CarController& car);
  void ValidateVfx(CarController& car);
  void SaveRoadPositionForParticipant(CarController& car);
  void StartJump(CarController& car, CarJumpVolume& volume);

  CarState* _state = nullptr;
  CarPersistentState* _persistentState = nullptr;
  CarClientInput* _input = nullptr;
  CarServerInput* _serverInput = nullptr;
  std::vector<Binds> _pushed;
  const CarHandlingProcessor* _handlingProcessor = nullptr;
  const DriftBonusData* _lastBonusData = nullptr;  // shown last
};

// Binds a processor to another state for as long as it lives, and then restores all its bindings.
class ScopedStateBinding {
 public:
  ScopedStateBinding(CarNetworkProcessor& processor, CarState& state) : _processor(processor) {
    processor.PushBinds();
    processor.Bind(state);
  }
  ScopedStateBinding(const ScopedStateBinding&) = delete;
  ~ScopedStateBinding() { _processor.PopBinds(); }

 private:
  CarNetworkProcessor& _processor;
};

}  // namespace zr
