#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_stats_type.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/tell_others.h"
#include "race/session/participants/participant.h"

// Nitro decisions arrive as one byte of the input and wait in a queue, so that server and clients start the same nitro
// in the same tick.

namespace zr {

void CarNetworkProcessor::Boost_Process(CarController& car, float dt) {
  auto& queue = _state->boost.queue;
  CarState::Boost::State& current = _state->boost.current;
  uint8_t previousMode = current.mode;

  constexpr int highestMode = 4;  // a client may send anything
  if (_input->boost != CarClientInput::noBoost && _input->boost >> 5 <= highestMode) {
    int now = UNetwork::IsServer() ? UNetwork::ServerTick() : UNetwork::ClientTick();
    int decided = UNetwork::IsServer() ? _input->tick : now;
    CarState::Boost::State wanted{
        static_cast<uint8_t>(_input->boost >> 5),
        ToInteger<uint16_t>(static_cast<double>(decided + (_input->boost & 31) - now))};
    for (CarState::Boost::State& entry : queue) {
      if (entry == wanted) break;
      if (!entry.IsDefault()) continue;
      entry = wanted;
      break;
    }
  }

  // One that came too late starts now.
  for (CarState::Boost::State& entry : queue)
    if (!entry.IsDefault() && entry.delay > 0) --entry.delay;
  if (!queue[0].IsDefault() && queue[0].delay == 0) {
    current = queue[0];
    std::copy(queue.begin() + 1, queue.end(), queue.begin());
    queue.back().Clear();
    if (current.mode == 2 || current.mode == 3)
      current.delay = ToInteger<uint16_t>(Boost_SpendDuration() / dt);
    else if (current.mode == 4)
      current.delay = ToInteger<uint16_t>(Boost_MinigameDuration() / dt);
    else if (current.mode > 4)
      LogError("unexpected state!");
  }
  // Modes 0 and 1 wrap round here: they last until the next decision.
  if (!current.IsDefault() && --current.delay == 0) current.Clear();

  TellOthers([&] {
    if (!car.Player()) return;
    // Charges that start in one tick count as if the driver had added them one by one.
    static constexpr RaceStatsType steps[] = {RaceStatsType::SingleNitro, RaceStatsType::DoubleNitro,
                                              RaceStatsType::TripleNitro};
    if (current.mode <= std::size(steps))
      for (size_t burnt = previousMode == CarState::Boost::State{}.mode ? 0 : previousMode;
           burnt < current.mode; ++burnt)
        car.Player()->AddRaceStats(steps[burnt]);
    if (current.mode == 4 && previousMode == 1) car.Player()->AddRaceStats(RaceStatsType::NitroFlash);
  });
  Boost_OnActivate.InvokeIfNeeded(Boost_HaveAcceleration(), car);
  Boost_OnDeactivate.InvokeIfNeeded(Boost_HaveAcceleration(), car);
}

// A decision like any other, which clients learn in time. A single nitro would burn until the new driver's first one.
void CarNetworkProcessor::Boost_Stop() {
  _state->boost.queue = {CarState::Boost::State{0, CarBoostInputManager::physicsDelayTicks}};
}

float CarNetworkProcessor::Boost_PhysicsAcceleration() const {
  const CarState::Boost::State& current = _state->boost.current;
  const std::vector<float>& steps = GameplaySettings::Nitro().charge.boostSteps;
  if (current.IsDefault() || current.mode == 0 || current.mode > steps.size()) return 0;
  return _persistentState->boostPower * _state->parametersMutator.currentValue * steps[current.mode - 1u];
}

// As long as the charges last: with less, they would burn on without pushing the car.
float CarNetworkProcessor::Boost_SpendDuration() const {
  return _persistentState->nitroSpendTime * _persistentState->bonuses.nitroTime *
         _state->parametersMutator.currentValue;
}

float CarNetworkProcessor::Boost_MinigameDuration() const {
  return Boost_SpendDuration() * GameplaySettings::Nitro().charge.superBoostLevel;
}

void CarNetworkProcessor::Boost_ReleaseListeners() {
  Boost_OnActivate.RemoveAll();
  Boost_OnDeactivate.RemoveAll();
}

}  // namespace zr
