/*
 * Picks the state that drives a bot and carries its inputs to the car. Each step selects a state
 * if one is due and, offline, lets it drive directly; when connected, it extends _plan with inputs
 * for coming ticks, sends them and copies the one in force into the car's input. Abilities run on
 * a timer of their own but end up in the same input.
 */
#include "race/car/ai/utility/utility_ai_processor.h"

#include <algorithm>
#include <utility>

#include "foundation/upward.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/upward/bot_inputs.h"

namespace zr {

AbilityAIProcessor::AbilityAIProcessor(CarController& car)
    : _car(car), _nextProcessingTime(static_cast<float>(Random::Shared().Range(2, 5))) {}

void AbilityAIProcessor::Process(CarClientInput& input, float firstTime) {
  const float now = RaceEndController::RaceTime();
  if (now < firstTime || now < _nextProcessingTime) return;
  if (_car.NetworkProcessor().Ability_IsAvailable()) input.activateAbility = true;
  // Moves on even when no ability was ready. It lies past now at once, so of several inputs
  // planned at one race time at most one fires.
  _nextProcessingTime = now + static_cast<float>(Random::Shared().Range(2, 5));
}

Notification<CarController&, const UtilityAIStateProcessor::Plan&> UtilityAIStateProcessor::onUpdateInputList;

void UtilityAIStateProcessor::Add(std::unique_ptr<UtilityAIState> state) {
  const UtilityAIType type = state->AIType();
  const auto same = std::ranges::find_if(_states, [&](const auto& other) { return other->AIType() == type; });
  if (same != _states.end()) {
    LogError("AI state {0} already added to processor!", type);
    // Cleared before the erase, or it would point to a destroyed state.
    if (_currentState == same->get()) _currentState = nullptr;
    _states.erase(same);
  }
  _states.push_back(std::move(state));
  _nextProcessingTime = 0;
}

// Of equal weights the later state's counts. All are asked, because they look for their targets on the way.
void UtilityAIStateProcessor::SelectState() {
  _currentState = nullptr;
  // Below 0, so a state with a weight of 0 can still win when nothing weighs more.
  float best = -1;
  for (const std::unique_ptr<UtilityAIState>& state : _states) {
    if (!state->IsEnabled()) continue;
    const float weight = state->EstimateWeight();
    if (weight < best) continue;
    best = weight;
    _currentState = state.get();
  }
  if (!_currentState) return;
  const float cooldown = _currentState->Cooldown();
  // A cooldown of 2 s puts the next selection 2 to 2.2 s away.
  _nextProcessingTime = Time::StepNow() + cooldown + Random::Shared().Range(0.0f, 0.1f * cooldown);
}

void UtilityAIStateProcessor::Process() {
  if (Time::StepNow() >= _nextProcessingTime) SelectState();
  if (!_currentState) return;
  const int now = UNetwork::IsServer() ? UNetwork::ServerTick() : UNetwork::ClientTick();
  if (UNetwork::IsConnected()) PlanInputs(now);
  // Comes after planning, since ProcessNetwork() may just have dropped the target; the next step
  // then selects anew.
  if (!_currentState->IsBusy()) _nextProcessingTime = 0;
  if (UNetwork::IsConnected()) {
    ApplyPlannedInput(now);
  } else {
    _currentState->Process();
    _abilities.Process(_car.ClientInput());
  }
}

void UtilityAIStateProcessor::PlanInputs(int now) {
  constexpr int lead = UNetwork::serverTickOffsetAI;
  // Starts at now if the plan has run out. With a lead of 20, say, tick 100 would then add inputs
  // for 104 to 120, and later steps one every four ticks.
  int planned = std::max(now, _plan.back().tick);
  if (planned - now > lead) return;
  for (int budget = lead / tickProcessPeriod; budget > 0 && planned - now <= lead; --budget) {
    planned += tickProcessPeriod;
    // Read before emplace_back(), after which back() is the new input.
    const bool wasDrifting = _plan.back().onSwipeDown;
    CarClientInput& input = _plan.emplace_back();
    _currentState->ProcessNetwork(input, planned - now);
    _abilities.ProcessNetwork(input);
    input.onRelease = wasDrifting && !input.onSwipeDown;  // else the drift lasts until it fails
    input.tick = planned;
    Upward<BotInputs>::Get().Send(_car, input);
  }
  onUpdateInputList.SafetyInvoke(_car, _plan);
}

void UtilityAIStateProcessor::ApplyPlannedInput(int now) {
  // Of ticks 100, 104 and 108 at tick 105, the first is erased and 104 applied. Without a later
  // input nothing is copied or erased, so _plan keeps at least one entry.
  const auto next = std::ranges::upper_bound(_plan, now, {}, &CarClientInput::tick);
  if (next == _plan.begin() || next == _plan.end()) return;
  _plan.erase(_plan.begin(), next - 1);
  CarClientInput& planned = _plan.front();
  CarClientInput& input = _car.ClientInput();
  input.strafeValue = planned.strafeValue;
  input.turnLeft = planned.turnLeft;
  input.turnRight = planned.turnRight;
  input.activateAbility = planned.activateAbility;
  input.onSwipeDown = planned.onSwipeDown;
  input.onRelease = std::exchange(planned.onRelease, false);  // in one tick only, as on the clients
  input.deisredSegmentId = planned.deisredSegmentId;
}

}  // namespace zr
