/*
 * Points the processor at one car's state and inputs, and runs the short steps that copy server
 * flags, give the launch boost and set the balancing factor. The steps work through the bound
 * pointers, so Bind has to come first.
 */
#include "race/car/ai/opponent_parameters_controller.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/tell_others.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/car_drift_effects.h"

// Binding and the small steps: race flags, input blocking, launch, balancing.

namespace zr {

void CarNetworkProcessor::Bind(CarState& state, CarPersistentState& persistentState, CarClientInput& input,
                               CarServerInput& serverInput) {
  // Only addresses are kept, so all four objects must outlive the binding.
  _state = &state;
  _persistentState = &persistentState;
  _input = &input;
  _serverInput = &serverInput;
}

void CarNetworkProcessor::PopBinds() {
  // Copied, because pop_back destroys the entry. The stack must not be empty here.
  const Binds pushed = _pushed.back();
  _pushed.pop_back();
  Bind(*pushed.state, *pushed.persistentState, *pushed.input, *pushed.serverInput);
}

void CarNetworkProcessor::RaceState_Process() {
  // Once started, a race stays started, whereas the finish flag below follows the input in both
  // directions.
  _state->race.isStarted |= _serverInput->startRace;
  _state->race.isFinished = _serverInput->finishRace;
}

void CarNetworkProcessor::HandleInput_Process() {
  _state->handle.isHorizontalInputBlocked = _serverInput->disableHorizontalInput;
  _state->handle.isVerticalInputBlocked = _serverInput->disableVerticalInput;
}

void CarNetworkProcessor::Startup_Process(CarController& car, float dt) {
  if (!_state->race.isStarted) Request().forwardSpeedDesired = 0;
  if (car.IsStatist()) return;
  CarState::EngineAcceleration& launch = _state->engineAcceleration;
  // The flag lets the launch be applied once, even if the server input goes on asking for it.
  if (!_state->race.isStartMiniGameUsed && _serverInput->applyStartMiniGame) {
    launch.startupAccelDuration = _serverInput->startMinigameDuration;
    launch.startupAccelValue = _serverInput->startMiniGameAccel;
    _state->drift.applyStartupSkidding = _serverInput->startMiniGameSkidding;
    if (_state->drift.applyStartupSkidding) {
      StartDriftEffect(car);
      TellOthers([&] { Upward<CarDriftEffects>::Get().Show(car, true, false); });
    }
    _state->race.isStartMiniGameUsed = true;
  }
  if (launch.startupAccelDuration > 0) {
    Request().forwardAccel += launch.startupAccelValue;
    // A tick that begins with time left gets the full boost: 0.05 s at a dt of 0.02 lasts three
    // ticks.
    launch.startupAccelDuration -= dt;
  }
}

void CarNetworkProcessor::ParametersMutator_Process(CarController& car) {
  CarState::ParametersMutator& mutator = _state->parametersMutator;
  const Ref<OpponentParametersController> balancing = OpponentParametersController::Instance();
  if (balancing) balancing->GetBonuses(car, mutator);
  // Overrides whatever GetBonuses has just set, so human players are not balanced.
  if (car.IsHumanPlayer()) mutator.currentValue = mutator.desiredValue = 1;
  if (mutator.tickDelay > 0) --mutator.tickDelay;
  // The delay is counted down first, so a delay of 1 takes effect in this same call.
  if (balancing && mutator.tickDelay <= 0) mutator.currentValue = mutator.desiredValue;
  // Needs a currentValue other than zero.
  mutator.currentValueInv = 1 / mutator.currentValue;
}

}  // namespace zr
