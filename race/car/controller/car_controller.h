#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "race/car/jumps/car_throw_processor.h"
#include "race/gameplay/damage/destruct_listeners.h"
#include "race/track/road_position_static.h"
#include "schema/enumerations/common.h"

namespace zr {

class AccelerationCurve;
class CarAbilityAbstract;
class CarBoostInputManager;
class CarDriftBonusManager;
class CarEvents;
class CarInput;
class CarNetworkErrorCompensator;
class CarNetworkProcessor;
class CarPhysics;
class CarPlayerInput;
class CarStartupRpmManager;
class Collidable;
class Curve;
class GameplayDestructible;
class HandlingCurve;
class NearMissProcessor;
class OwnedCar;
class Participant;
class PowerUpReceiver;
class RaceEventsMediator;
class Renderer;
class RigidbodyModel;
class SurfaceOverrideEffect;
class UNetworkCarReconciliation;
enum class LaunchZone : uint8_t;
struct CarClientInput;
struct CarParametersMutator;
struct CarPersistentState;
struct CarServerInput;
struct CarState;
struct CarStats;
struct RoadSurfaceModifier;

// Every car of a race: the player's, other humans', bots, bosses and ambient traffic. Owns the car's records and runs its
// step once per physics step, and again on other records when a client runs past ticks again: car_step.cpp.
//
// A car lives: created, spawned (Init, OnSpawn), given a driver and his car's figures (CompleteInitialization), racing,
// destroyed to a wreck, removed; a pooled one is spawned again.
class CarController : public Component, public IOnStartDestructListener {
 public:
  // --- settings ---
  std::shared_ptr<AccelerationCurve> accelerationCurve;
  std::shared_ptr<HandlingCurve> handlingCurve;
  // Skins share a template, so the pool sets it in each copy.
  schema::CarBaseId carBaseId = schema::CarBaseId::None;

  // --- all cars ---
  static std::vector<CarController*>& Instances();           // alive, in the order in which they were enabled
  static std::vector<CarController*>& DestroyedInstances();  // wrecks that still fall
  static Notification<CarController&> onCarDisabled;
  static Notification<CarController&> onCompleteInitialization;
  static Notification<CarController&> onRelease;                  // back to the pool
  static Notification<CarController&, bool> onAttachParticipant;  // at a pit stop?
  static Notification<> onChangeInstancesCount;
  static Notification<CarController&> onTickSimulated;  // not when past ticks are run again

  // Raised inside a car's tick. For cars that no human drives: their AI sets the client input.
  static Notification<CarController&, float> onUpdateAI;

  // Cars earn nitro for what the event bus reports: car_nitro_rewards.cpp.
  static void Subscribe(RaceEventsMediator& bus);
  static void Unsubscribe(RaceEventsMediator& bus);

  // --- this car ---
  Notification<> onCarStarted, onSpawn, onAttachParticipantToCar;

  // --- setting up: car_controller_init.cpp ---
  void Init(const RoadPosition& position);  // its object has been placed there
  virtual void OnSpawn();
  // The local player's car gets the bonuses of the player's collections. Without a profile car the figures stay.
  void CompleteInitialization(Participant& participant, std::shared_ptr<OwnedCar> profileCar);
  // With the bonuses that the race server has sent.
  void CompleteInitialization(Participant& participant, std::shared_ptr<OwnedCar> profileCar,
                              std::span<const float> bonuses);
  void SetPlayerAndCarProfile(Participant& participant, std::shared_ptr<OwnedCar> profileCar);
  void SetupBonusesOnGameServer();  // those of its driver's row in the line-up
  void StartCountdownEffects();
  static Ref<CarPlayerInput> PlayerInput();  // of the scene; none before the first SetupInput
  static void ClearInput();
  void OnAttachParticipant(bool resetHitPoints, bool isPitStop);
  void SetupInput();        // the player at this device drives it from now on
  void OnBonusesChanged();  // works the persistent bonuses into the car's figures
  void OnRelease() { onRelease.SafetyInvoke(*this); }

  // --- the step: car_step.cpp ---
  virtual void UpdateTick(float dt);
  void UpdateTickDestroyed(float dt);
  void SimulateTick(CarState& state, CarClientInput& input, RigidbodyModel& model, float dt);
  // Runs one tick from a copy of another state; nothing of the car itself changes.
  void SimulateFromStateAndInput(const CarState& from, CarClientInput& input, RigidbodyModel& model,
                                 CarState& result);
  void ProcessInput(const CarClientInput& input, float dt);
  void CollectInput();  // makes the client input that of this tick; a second call in the tick changes nothing

  // --- pause, reset, destruction: car_controller_state.cpp ---
  void Freeze(bool freezeMovement);  // holds it still, ticking or not
  void UnFreeze(bool waitForEndOfFrame);
  void ResetState(bool attachToRoad);
  void Reset();        // a stuck car goes back to a respawn point
  void ResetBotCar();  // the same for a car that isn't the local player's, without a pause
  void ResetCarWhenWrongDirection();
  void ResetMutators();
  void ResetPhysicsState();
  void ResetPhysicsSuspension();
  void SetSpeedAfterRespawn();
  static void SetSpeedAfterRespawn(Ref<Participant> participant, CarState& state);
  void DestroyCar(Ref<DamageDealer> dealer = {});
  void OnStartDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer,
                       const Contact* contact) override;
  // A client that destroys a car itself doesn't wait for the race server.
  void NetworkClientStartDestuct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer,
                                 const Contact* contact);
  void ApplyDestruct(const CarThrowProcessor::ThrowStartSettings& settings);
  virtual void AddThrowImpulse(const CarThrowProcessor::ThrowStartSettings& settings);

  // The speed (m/s) and the impulse (N s) that cover a distance under an acceleration; 0 when either is 0.
  static float GetVelocityFor(float acceleration, float distance);
  static float GetImpulseFor(float mass, float acceleration, float distance) {
    return GetVelocityFor(acceleration, distance) * mass;
  }

  // --- records ---
  // The present state, or the one of a past tick while that is run again.
  CarState& State();
  const CarState& State() const;
  const CarState& PreviousState() const;
  void CopyState(CarState& target, bool previous) const;
  void OverrideState(const CarState& state);
  void ForceApplyState(const CarState& state);            // also gives the body its pose and motion
  const CarParametersMutator& ParametersMutator() const;  // balancing, for cars with AI
  const RoadSurfaceModifier& TyreModifiers() const;       // what the surface under its wheels does to cars
  CarPersistentState& PersistentState();
  const CarPersistentState& PersistentState() const;
  CarClientInput& ClientInput();  // written by players and AI before the step
  CarClientInput& LastClientInput();
  CarServerInput& ServerInput();
  const CarServerInput& LastServerInput() const;
  CarNetworkProcessor& NetworkProcessor();  // reads the state and asks things of the step
  const CarNetworkProcessor& NetworkProcessor() const;

  // --- parts ---
  Ref<Participant> Player() const { return _player; }
  CarPhysics& Physics() const { return *_carPhysics; }
  Ref<Collidable> GetCollidable() const { return _collidable; }
  Ref<GameplayDestructible> Destructible() const { return _destructible; }
  Ref<PowerUpReceiver> GetPowerUpReceiver() const { return _powerUpReceiver; }
  CarAbilityAbstract& Ability() const { return *_ability; }
  SurfaceOverrideEffect& OverrideSurfaceEffect();
  CarInput& Input();
  CarBoostInputManager& BoostManager();
  CarStartupRpmManager& LaunchGameStartupManager();
  CarDriftBonusManager& DriftBonusManager();
  const CarDriftBonusManager& DriftBonusManager() const;
  UNetworkCarReconciliation& UNetReconciliation() const;
  // Only on a client of a race server.
  Ref<CarNetworkErrorCompensator> NetworkErrorCompensator() const { return _carNetworkErrorCompensator; }
  CarEvents& Events();  // added on first use
  const std::shared_ptr<OwnedCar>& CarProfile() const { return _carProfile; }
  const CarStats& Stats() const;

  // --- what it is and does ---
  bool IsPlayer() const;  // the local player's
  bool IsHumanPlayer() const;
  std::optional<int> ServerId() const;           // of its driver in an online race
  bool IsStatist() const { return _isStatist; }  // ambient traffic
  bool IsVisible() const;                        // to some camera
  Bounds CarSize() const;                        // of its body, in the world
  float Flotation() const;
  bool IsPause() const { return _isPause; }
  bool IsDestroy() const { return _isDestroy; }
  bool IsCarTrapped() const;  // a trap or creature holds it
  const RoadPosition& RoadState() const;
  RoadPositionStatic::Sample GetRoadSample() const { return RoadPositionStatic::SampleState(RoadState()); }
  bool IsDrifting() const;
  bool IsInTheAir() const;
  bool IsApplyStartupSkidding() const;
  bool IsWrongDirection() const;
  bool InGhostMode() const;
  const Vec3& NormalToRoad() const;
  float SteeringAngle() const;
  virtual float CurrentSpeedMs() const;
  float CurrentSpeedKmh() const { return CurrentSpeedMs() * 3.6f; }
  int CurrentSpeedometerValueMph() const;
  static float MinSpeed() { return 0; }
  float MaxSpeed() const;             // km/h
  float InitialAcceleration() const;  // m/s²
  float MaxDecceleration() const;
  bool IsJumpRequestedAtCurrentFrame() const;

  enum class Strafe { Left, Right, None };
  Strafe StrafeState() const;  // to which side the driver steers

  // --- quick turns ---
  enum class Turn { None, Left, Right, TurningLeft, TurningRight, Back, TurningBack };
  Turn TurnState() const { return _turnState; }
  void SetTurnState(Turn value);

  // --- requests ---
  void SetJumpVolume(int id);
  void ExitJumpVolume(bool fail);
  void SimulateJump(int volumeId, bool exit, bool fail);
  void BeginStrafe(float value);  // -1..1
  // Neither is supported: steering follows the input alone, and speed the acceleration curve. The second logs an error.
  void OverrideInputStrafe(float /*speed*/, float /*seconds*/) {}
  void SetVelocityCurve(const Curve& curve);
  void SynchronizeAccelerateMiniGame(LaunchZone zone);
  void BlastedByMine() { _blastedByMine = true; }
  void ClearBlastedByMine() { _blastedByMine = false; }
  void ConsumeLastClientInput();
  void AddBoostEnergy(float units);  // shares of a capacity
  void AddBoostCharge(int count);
  float draftingFactor = 1;
  uint32_t lastStep = 0;  // of CarControllerManager in which it had its tick

  // --- looks, every frame ---
  void UpdateWheelsVisiblePosition(float factor);  // between the last two steps
  void ApplyNetworkErrorCompensator();
  Matrix NetworkErrorMatrix() const;                 // the correction that is shown now; the identity offline
  void ReportRenderingError(const CarState& state);  // the pose to which the race server has corrected it

  // Whether this program decides about the car's nitro, and whether this is a tick that counts.
  bool IsBoostNetworkValidPlayer() const;
  bool IsNonSimulationCar() const;
  bool CanProcessBoost() const { return IsBoostNetworkValidPlayer() && IsNonSimulationCar(); }

  CarController();
  ~CarController() override;
  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  struct Step;  // the records of the step, and the parts that run it: car_step.h

  void StartRaceIfNeeded();
  void UpdateAI(float dt);
  void CreateErrorCompensator();
  void CollectServerInput(const CarState& state, float dt);
  void EnableCarCollider(bool enable);
  void SetupDriver(Participant& participant, std::shared_ptr<OwnedCar> profileCar);
  void SetTutorialCarIfNeeded();
  void SetupBonuses(std::span<const float> values);
  void FinishInitialization();
  void SetupCarStats();
  void InitBoostCharge();
  void UpdateGameObjectName();
  Ref<Renderer> BodyRenderer() const;
  void RemoveFromCollisions();
  void AnnounceDestruction(DestructReason reason, Ref<DamageDealer> dealer, const Contact* contact);
  void ThrowDeadCarWithPushUp();
  void AttachToRoad();
  Routine AttachAtEndOfFrame();
  void ShowCountdown();
  void EndCountdown();
  Routine ResetPlayerCar();

  std::unique_ptr<Step> _step;
  Ref<Participant> _player;
  std::shared_ptr<OwnedCar> _carProfile;
  Ref<Collidable> _collidable;
  Ref<GameplayDestructible> _destructible;
  Ref<PowerUpReceiver> _powerUpReceiver;
  Ref<CarAbilityAbstract> _ability;
  Ref<NearMissProcessor> _nearMissProcessor;  // once a human has driven it
  Ref<CarPhysics> _carPhysics;
  std::string _carName;  // of the object as created

  Ref<CarNetworkErrorCompensator> _carNetworkErrorCompensator;

  float _originalAngularDamping = 0;  // of the body as created; a wreck has another
  Turn _turnState = Turn::None;
  bool _isStatist = false;
  bool _isPause = false;              // ticks do nothing
  bool _isDestroy = false;            // a wreck
  bool _carColliderIsEnabled = true;  // solid
  bool _blastedByMine = false;        // in this step
  int64_t _lastFrameCollectingInput = -1;
};

}  // namespace zr
