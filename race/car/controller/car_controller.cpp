#include "race/car/controller/car_controller.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_layers.h"
#include "race/car/physics/car_physics.h"
#include "race/car/rating/rating_influence.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/cars/car_network_error_compensator.h"
#include "race/net/cars/u_network_car_reconciliation.h"
#include "race/net/debug/network_simulation_debugger.h"
#include "race/net/session/u_network_players.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/track/zones/mutator_zone.h"
#include "race/upward/race_controls.h"

// One tick, from the driver's input to the accelerated body.

namespace zr {
namespace {

using Debugger = NetworkSimulationDebugger;

struct CarLists {
  std::vector<CarController*> alive, destroyed;
};

// A client runs past ticks again, and its cars have to set off in the same one as before.
bool HasTheRaceStartedInThisTick() {
  return RaceEndController::IsDrivingTime() &&
         (!UNetwork::IsConnected() || UNetwork::ClientTick() >= UNetwork::Ticks().startGameTick);
}

}  // namespace

Notification<CarController&> CarController::onCarDisabled;
Notification<CarController&> CarController::onCompleteInitialization;
Notification<CarController&> CarController::onRelease;
Notification<CarController&, bool> CarController::onAttachParticipant;
Notification<> CarController::onChangeInstancesCount;
Notification<CarController&> CarController::onTickSimulated;
Notification<CarController&, float> CarController::onUpdateAI;

std::vector<CarController*>& CarController::Instances() { return WorldState<CarLists>().alive; }
std::vector<CarController*>& CarController::DestroyedInstances() { return WorldState<CarLists>().destroyed; }

void CarController::UpdateTick(float dt) {
  if (_isPause) return;
  StartRaceIfNeeded();
  UpdateAI(dt);
  CollectInput();
  _networkProcessor.Bind(_state);
  if (!_networkProcessor.Startup_IsStartMiniGameUsed()) _launchGameStartupManager.Process(dt);

  RigidbodyModel& model = _carPhysics->Model();
  _state.physics.rigidbodyInput = _state.physics.rigidbodyOutput = model.ReadFromRigidbody();
  _prevState = _state;
  if (_powerUpReceiver)
    _serverInput.speedUpZoneAccel = _powerUpReceiver->GetValue(PowerUpReward::SpeedUpZone);
  _reconciliation->SaveRequests(_serverInput);
  Debugger::StartNewSimulation(*this, UNetwork::ServerTick());
  Debugger::AddStep(Debugger::Step::Source, this);
  SimulateTick(_state, _clientInput, model, dt);
  _carPhysics->ApplyStateForVisual(_state);
  if (IsNonSimulationCar()) {
    onTickSimulated.SafetyInvoke(*this);
    if (_player)
      _player->AddDriveDistance(
          Distance(_state.physics.rigidbodyInput.position, _state.physics.rigidbodyOutput.position));
  }
  Debugger::EndSimulation(*this);
  _reconciliation->SaveState(_state);
  _clientInput.Clear();
  _serverInput.Clear();
  _blastedByMine = false;
  _lastClientInput.activateAbility = false;
}

void CarController::UpdateTickDestroyed(float dt) {
  _clientInput.Clear();
  _carPhysics->UpdateTickDestroyed(dt);
}

void CarController::SimulateTick(CarState& state, CarClientInput& input, RigidbodyModel& model, float dt) {
  CollectServerInput(state, dt);
  ProcessInput(input, dt);
  _carPhysics->UpdateTick(state, _persistentState, _serverInput, dt);
  _carPhysics->ApplyState(model, state);
  state.externalInput.Clear();
}

void CarController::SimulateFromStateAndInput(const CarState& from, CarClientInput& input,
                                              RigidbodyModel& model, CarState& result) {
  result.CopyFrom(from);
  const ScopedStateBinding binding(_networkProcessor, result);
  _networkProcessor.Bind(input);
  const CarServerInput present =
      std::exchange(_serverInput, _reconciliation->RequestsOfTick(UNetwork::ClientTick()));
  result.physics.rigidbodyOutput = result.physics.rigidbodyInput;
  Debugger::AddStep(Debugger::Step::Source, this);
  SimulateTick(result, input, model, Time::Step());
  _serverInput = present;
  _carPhysics->BindWheels(_state, _persistentState);
}

void CarController::StartRaceIfNeeded() {
  if (!_player || _player->isNotPlayable || !_state.race.isStarted || _player->isRaceStarted) return;
  _player->StartRace();
  Object().layer = CarLayers::Car();
}

void CarController::UpdateAI(float dt) {
  if (UNetwork::IsPureClient() || (_player && !_player->IsDrivenByAI())) return;
  onUpdateAI.SafetyInvoke(*this, dt);
}

// A connected client applies what it collected in the last frame.
void CarController::CollectInput() {
  if (!UNetwork::IsPureClient()) {
    _lastClientInput = _clientInput;
  } else {
    if (_lastFrameCollectingInput != Time::Frame()) {
      _lastFrameCollectingInput = Time::Frame();
      _lastClientInput = _netClientInput;
      _netClientInput = _clientInput;
    }
    _clientInput = _lastClientInput;
  }
  if (CanProcessBoost()) _clientInput.boost = _boostInputManager.BoostInput();
}

void CarController::CollectServerInput(const CarState& state, float dt) {
  MutatorZoneAbstract::UpdateTickForSingleCar(*this, dt);
  const bool isStarted = HasTheRaceStartedInThisTick();
  _serverInput.startRace = isStarted;
  if (_launchGameStartupManager.CanApply()) {
    CarStartupRpmManager::Launch launch = _launchGameStartupManager.GetResultAccel();
    _serverInput.applyStartMiniGame = true;
    _serverInput.startMiniGameAccel = launch.acceleration;
    _serverInput.startMinigameDuration = launch.duration;
    _serverInput.startMiniGameSkidding = launch.isSkidding;
  }
  _serverInput.disableHorizontalInput = state.drift.fail || !isStarted;
  _serverInput.disableVerticalInput = !isStarted;
  _serverInput.finishRace = _player && _player->isRaceEnded;
  _lastServerInput = _serverInput;
}

void CarController::ProcessInput(const CarClientInput& input, float dt) {
  CarNetworkProcessor& step = _networkProcessor;
  if (input.strafeValue != 0) BeginStrafe(static_cast<float>(input.strafeValue) * 0.01f);
  if ((input.turnLeft || input.turnRight) && !IsInTheAir() &&
      CarSuspension::IsAnyWheelOnGround(step.State().physics)) {
    bool isBack = _turnState == Turn::Back || _turnState == Turn::TurningBack;
    if (input.turnLeft && !isBack) _turnState = _turnState == Turn::TurningRight ? Turn::Back : Turn::Left;
    isBack = _turnState == Turn::Back || _turnState == Turn::TurningBack;
    if (input.turnRight && !isBack) _turnState = _turnState == Turn::TurningLeft ? Turn::Back : Turn::Right;
  }
  if (input.onRelease) _turnState = Turn::None;
  if (input.activateAbility) step.Ability_Activate();

  CarNetworkProcessor::Sample road{{}, {}, {}, {}};
  if (step.Road_PositionIsValid()) road = step.Road_SampleCurrentState();
  bool isBot = _player && (_player->isBot || _player->hasAutopilot);

  using enum Debugger::Step;
  Debugger::AddStep(AfterSetFlaneSteering, this);
  step.ParametersMutator_Process(*this);
  step.RaceState_Process();
  Debugger::AddStep(AfterRaceState, this);
  step.HandleInput_Process();
  Debugger::AddStep(AfterHandlingInput, this);
  step.Startup_Process(*this, dt);
  Debugger::AddStep(AfterStartUp, this);
  Debugger::AddStep(AfterEngineAcceleration, this);
  step.Engine_Process(dt, IsPlayer(), _player && _player->isNotPlayable, _destructible->IsAlive(), road);
  Debugger::AddStep(AfterEngine, this);
  if (CanProcessBoost()) _boostInputManager.Process();
  step.Boost_Process(*this, dt);
  Debugger::AddStep(AfterBoost, this);
  step.Strafe_Process(*this, dt, isBot, road);
  Debugger::AddStep(AfterStrafe, this);
  step.Road_Process(*this);
  Debugger::AddStep(AfterRoad, this);
  step.Drift_Process(*this, dt, road);
  Debugger::AddStep(AfterDrift, this);
  step.Jump_Process(*this);
  Debugger::AddStep(AfterJump, this);
  step.Collision_Process();

  // Other cars pass through a ghost.
  const CarState::Ability& ability = _state.ability;
  EnableCarCollider(!(ability.type == CarAbilityType::Ghost && ability.isActive));
  // Online, other humans' cars run here too.
  if (IsPlayer() && !UNetwork::IsSimulation())
    Upward<RaceControls>::Get().ShowAbilityButton(step.Ability_IsAvailable());
}

void CarController::EnableCarCollider(bool enable) {
  if (enable == _carColliderIsEnabled) return;
  _carColliderIsEnabled = enable;
  if (Ref<CapsuleCollider> capsule = _carPhysics->CarCollider()) capsule->SetTrigger(!enable);
}

void CarController::SetTurnState(Turn value) {
  if ((value == Turn::Right && _turnState == Turn::TurningLeft) ||
      (value == Turn::Left && _turnState == Turn::TurningRight))
    value = Turn::Back;
  else if ((_turnState == Turn::TurningBack || _turnState == Turn::Back) && value != Turn::None)
    return;
  _turnState = value;
}

void CarController::ForceApplyState(const CarState& state) {
  _carPhysics->Model().ApplyState(state.physics.rigidbodyInput, state.physics.rigidbodyInput);
  _state.CopyFrom(state);
  _state.drift.applyStartupSkidding = state.drift.applyStartupSkidding;  // or it would outlast its drift
}

void CarController::ExitJumpVolume(bool fail) {
  _serverInput.exitJumpVolume = true;
  _serverInput.failJump = fail;
}

void CarController::SimulateJump(int volumeId, bool exit, bool fail) {
  _serverInput.jumpVolumeId = volumeId;
  _serverInput.exitJumpVolume = exit;
  _serverInput.failJump = fail;
}

bool CarController::IsPlayer() const {
  return PlayerContext::Car() == Ref<CarController>(const_cast<CarController*>(this));
}
bool CarController::IsHumanPlayer() const { return _player && !_player->isBot; }
bool CarController::IsVisible() const {
  const Ref<Renderer> body = BodyRenderer();
  return body && body->IsVisible();
}

Bounds CarController::CarSize() const {
  const Ref<Renderer> body = BodyRenderer();
  return body ? body->WorldBounds() : Get<BoxCollider>()->WorldBounds();
}

Ref<Renderer> CarController::BodyRenderer() const {
  const Ref<SceneObject> body = GetFirstChildByName(Object(), "body");
  return body ? body->GetInChildren<Renderer>() : nullptr;
}

bool CarController::IsCarTrapped() const { return Object().IsActiveInHierarchy() && Object().Parent(); }

CarController::Strafe CarController::StrafeState() const {
  if (_state.handle.isHorizontalInputBlocked || std::fabs(SteeringAngle()) <= 0.2f) return Strafe::None;
  return SteeringAngle() > 0 ? Strafe::Right : Strafe::Left;
}

float CarController::MaxSpeed() const {
  return _persistentState.accelCurve->MaxSpeedInKmph() *
         _networkProcessor.Engine_CurveSpeedFactor(IsPlayer());
}
float CarController::InitialAcceleration() const {
  return _persistentState.accelCurve->InitialAccel() * _persistentState.accelCurveAccelFactor;
}
float CarController::MaxDecceleration() const { return _persistentState.accelCurve->CurveLimitInAccel(); }

int CarController::CurrentSpeedometerValueMph() const {
  const RatingInfluence& influence = RatingInfluence::Current();
  float speed = CurrentSpeedMs();
  if (IsPlayer() && influence.isActive && influence.maxSpeed > 0.1f) speed /= influence.maxSpeed;
  return ToInt(std::fmax(speed * 2.2369354f, 0));
}

bool CarController::IsBoostNetworkValidPlayer() const {
  if (!UNetwork::IsConnected()) return true;
  if (UNetwork::IsServer()) return !_player || _player->isBot;
  return UNetwork::IsClient() && IsPlayer();
}

bool CarController::IsNonSimulationCar() const { return !UNetwork::IsSimulation() && !_isStatist; }

void CarController::AddBoostEnergy(float units) {
  if (CanProcessBoost()) _boostInputManager.AddEnergy(units);
}
void CarController::AddBoostCharge(int count) {
  if (CanProcessBoost()) _boostInputManager.AddCharge(count);
}

std::optional<int> CarController::ServerId() const {
  const auto player = UNetworkPlayers::GetPlayerByCar(*this);
  return player ? std::optional(player->serverId) : std::nullopt;
}

void CarController::ApplyNetworkErrorCompensator() {
  if (_carNetworkErrorCompensator) _carNetworkErrorCompensator->Apply();
}

Matrix CarController::NetworkErrorMatrix() const {
  return _carNetworkErrorCompensator ? _carNetworkErrorCompensator->ErrorCompensationMatrix() : Matrix();
}

void CarController::ReportRenderingError(const CarState& state) {
  const RigidbodyState& body = state.physics.rigidbodyInput;
  if (_carNetworkErrorCompensator)
    _carNetworkErrorCompensator->ReportRenderingError(body.position, body.rotation);
}

void CarController::UpdateWheelsVisiblePosition(float factor) {
  _carPhysics->UpdateWheelsVisiblePosition(factor, NetworkErrorMatrix());
  _carPhysics->UpdateWheelRollSpeed(CurrentSpeedMs());
}

}  // namespace zr
