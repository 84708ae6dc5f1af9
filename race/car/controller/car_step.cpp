/*
 * Runs a car's physics tick: requests from the driver, the AI and the surroundings are gathered,
 * the body is read, and SimulateTick turns them into a new state that goes back to the body.
 * UpdateTick does this live; SimulateFromStateAndInput sends an earlier state through the same
 * SimulateTick, so both take one path. They share the records in _step, and the processor works on
 * whichever state is bound to it, so binding comes before processing. Inputs last one tick and are
 * cleared after the state is saved.
 */
#include "race/car/controller/car_step.h"

#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_layers.h"
#include "race/car/physics/car_physics.h"
#include "race/car/state/tell_others.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/debug/network_simulation_debugger.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/track/zones/mutator_zone.h"
#include "race/upward/race_controls.h"

// One tick, from the driver's input to the accelerated body.

namespace zr {
namespace {

// A client runs past ticks again, and its cars have to set off in the same one as before.
bool HasTheRaceStartedInThisTick() {
  return RaceEndController::IsDrivingTime() &&
         (!UNetwork::IsConnected() || UNetwork::ClientTick() >= UNetwork::Ticks().startGameTick);
}

}  // namespace

void CarController::UpdateTick(float dt) {
  if (_isPause) return;
  CarState& state = _step->state;
  CarServerInput& requests = _step->serverInput;
  StartRaceIfNeeded();
  UpdateAI(dt);
  CollectInput();
  _step->processor.Bind(state);
  if (!_step->processor.Startup_IsStartMiniGameUsed()) _step->launch.Process(dt);

  RigidbodyModel& model = _carPhysics->Model();
  // The body is read anew in each tick, so what physics did to it since the last one enters the
  // simulation. Output starts equal to input.
  state.physics.rigidbodyInput = state.physics.rigidbodyOutput = model.ReadFromRigidbody();
  _step->previousState = state;
  if (_powerUpReceiver) requests.speedUpZoneAccel = _powerUpReceiver->GetValue(PowerUpReward::SpeedUpZone);
  const Ref<CollisionProcessor> collisions = CollisionProcessor::Instance();
  requests.physics.isTouching = collisions && !collisions->Register().GetCachedData(*_collidable).empty();
  // Saved before SimulateTick, whose CollectServerInput adds the start and finish requests. A
  // rerun passes through there too and adds them again itself.
  _step->reconciliation.SaveRequests(requests);
  _step->reconciliation.SaveGround(state);
  SimulateTick(state, _step->clientInput, model, dt);
  _carPhysics->ApplyStateForVisual(state);
  if (!_isStatist) {
    onTickSimulated.SafetyInvoke(*this);
    if (_player)
      _player->AddDriveDistance(
          Distance(state.physics.rigidbodyInput.position, state.physics.rigidbodyOutput.position));
  }
  _step->reconciliation.SaveState(state);
  _step->clientInput.Clear();
  requests.Clear();
  _blastedByMine = false;
  // On a pure client, a second tick in the same frame applies lastClientInput again; without this
  // line one press would ask for the ability twice.
  _step->lastClientInput.activateAbility = false;
}

void CarController::UpdateTickDestroyed(float dt) {
  _step->clientInput.Clear();
  _carPhysics->UpdateTickDestroyed(dt);
}

void CarController::SimulateTick(CarState& state, CarClientInput& input, RigidbodyModel& model, float dt) {
  using Debugger = NetworkSimulationDebugger;
  CollectServerInput(state, dt);
  Debugger::AddStep(Debugger::Step::Source, *this);
  ProcessInput(input, dt);
  Debugger::AddStep(Debugger::Step::AfterJump, *this);
  _carPhysics->UpdateTick(state, _step->persistentState, _step->serverInput, dt);
  Debugger::AddStep(Debugger::Step::AfterUpdateTickImpl, *this);
  _carPhysics->ApplyState(model, state);
  state.externalInput.Clear();
}

// The caller's from stays as it is. UNetwork::ClientTick() must name the tick being rerun, because
// the saved requests are looked up by it.
void CarController::SimulateFromStateAndInput(const CarState& from, CarClientInput& input,
                                              RigidbodyModel& model, CarState& result) {
  result.CopyFrom(from);
  const ScopedStateBinding binding(_step->processor, result);
  _step->processor.Bind(input);
  const CarServerInput present =
      std::exchange(_step->serverInput, _step->reconciliation.RequestsOfTick(UNetwork::ClientTick()));
  // Which contacts there were in a past tick only the state tells.
  _step->serverInput.physics.isTouching = result.externalInput.impact.collisionRbSync;
  // The saved state may carry the output of its own tick, so the rerun goes back to where that
  // tick began.
  result.physics.rigidbodyOutput = result.physics.rigidbodyInput;
  SimulateTick(result, input, model, Time::Step());
  _step->serverInput = present;
  // The rerun worked on result, so the wheels are tied to the live state again before the next
  // live tick.
  _carPhysics->BindWheels(_step->state, _step->persistentState);
}

void CarController::StartRaceIfNeeded() {
  // Checked before this tick is simulated, so a start flag set by one tick reaches the participant
  // at the head of the next. isRaceStarted keeps it from starting twice.
  if (!_player || _player->isNotPlayable || !_step->state.race.isStarted || _player->isRaceStarted) return;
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
    _step->lastClientInput = _step->clientInput;
  } else {
    // The first tick of a frame shifts the inputs on by one: what lies in clientInput in frame 10
    // goes to netClientInput and is applied by the ticks of frame 11. Further ticks of a frame
    // repeat lastClientInput.
    if (_lastFrameCollectingInput != Time::Frame()) {
      _lastFrameCollectingInput = Time::Frame();
      _step->lastClientInput = _step->netClientInput;
      _step->netClientInput = _step->clientInput;
    }
    _step->clientInput = _step->lastClientInput;
  }
  // Written after the shift, so the nitro decision doesn't wait a frame as the other input does.
  if (CanProcessBoost()) _step->clientInput.boost = _step->boost.BoostInput();
}

void CarController::CollectServerInput(const CarState& state, float dt) {
  CarServerInput& requests = _step->serverInput;
  MutatorZoneAbstract::UpdateTickForSingleCar(*this, dt);
  const bool isStarted = HasTheRaceStartedInThisTick();
  requests.startRace = isStarted;
  if (_step->launch.CanApply()) {
    CarStartupRpmManager::Launch launch = _step->launch.GetResultAccel();
    requests.applyStartMiniGame = true;
    requests.startMiniGameAccel = launch.acceleration;
    requests.startMinigameDuration = launch.duration;
    requests.startMiniGameSkidding = launch.isSkidding;
  }
  requests.disableHorizontalInput = state.drift.fail || !isStarted;
  requests.disableVerticalInput = !isStarted;
  requests.finishRace = _player && _player->isRaceEnded;
  // A copy for later readers, as UpdateTick clears the requests when the tick ends.
  _step->lastServerInput = requests;
}

void CarController::ProcessInput(const CarClientInput& input, float dt) {
  CarNetworkProcessor& processor = _step->processor;
  if (input.strafeValue != 0) BeginStrafe(static_cast<float>(input.strafeValue) * 0.01f);
  if ((input.turnLeft || input.turnRight) && !IsInTheAir() &&
      CarSuspension::IsAnyWheelOnGround(processor.State().physics)) {
    bool isBack = _turnState == Turn::Back || _turnState == Turn::TurningBack;
    // Left during TurningRight gives Back, and so does right during TurningLeft. isBack is worked
    // out again in between, so that turnRight in the same tick can't undo a Back that turnLeft has
    // just set.
    if (input.turnLeft && !isBack) _turnState = _turnState == Turn::TurningRight ? Turn::Back : Turn::Left;
    isBack = _turnState == Turn::Back || _turnState == Turn::TurningBack;
    if (input.turnRight && !isBack) _turnState = _turnState == Turn::TurningLeft ? Turn::Back : Turn::Right;
  }
  // Comes after the turns, so a release in the same tick wins.
  if (input.onRelease) _turnState = Turn::None;
  if (input.activateAbility) processor.Ability_Activate();

  CarNetworkProcessor::Sample road{{}, {}, {}, {}};
  if (processor.Road_PositionIsValid()) road = processor.Road_SampleCurrentState();
  bool isBot = _player && (_player->isBot || _player->hasAutopilot);

  // The order is part of the result, as later processors see the state that earlier ones left.
  // Live ticks and reruns share it.
  processor.ParametersMutator_Process(*this);
  processor.RaceState_Process();
  processor.HandleInput_Process();
  processor.Startup_Process(*this, dt);
  processor.Engine_Process(dt, IsPlayer(), _player && _player->isNotPlayable, _destructible->IsAlive(), road);
  if (CanProcessBoost()) _step->boost.Process();
  processor.Boost_Process(*this, dt);
  processor.Strafe_Process(*this, dt, isBot, road);
  processor.Road_Process(*this);
  processor.Drift_Process(*this, dt, road);
  processor.Jump_Process(*this);
  processor.Collision_Process();

  // Other cars pass through a ghost.
  const CarState::Ability& ability = _step->state.ability;
  EnableCarCollider(!(ability.type == CarAbilityType::Ghost && ability.isActive));
  // Online, other humans' cars run here too.
  TellOthers([&] {
    if (IsPlayer()) Upward<RaceControls>::Get().ShowAbilityButton(processor.Ability_IsAvailable());
  });
}

void CarController::EnableCarCollider(bool enable) {
  if (enable == _carColliderIsEnabled) return;
  _carColliderIsEnabled = enable;
  // A disabled collider becomes a trigger: it no longer pushes, but overlaps can still be noticed.
  if (Ref<CapsuleCollider> capsule = _carPhysics->CarCollider()) capsule->SetTrigger(!enable);
}

}  // namespace zr
