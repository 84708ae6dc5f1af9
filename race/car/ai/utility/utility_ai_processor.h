#pragma once

#include <memory>
#include <vector>

#include "platform/core/notification.h"
#include "race/car/ai/utility/utility_ai_state.h"

namespace zr {

// Fires whatever pick-up ability a bot holds, every few seconds.
class AbilityAIProcessor {
 public:
  explicit AbilityAIProcessor(CarController& car);
  void ProcessNetwork(CarClientInput& input) { Process(input, 1); }
  void Process(CarClientInput& input) { Process(input, 5); }

 private:
  void Process(CarClientInput& input, float firstTime);  // seconds of race time

  CarController& _car;
  float _nextProcessingTime;  // seconds of race time
};

// The decisions of one bot: keeps the heaviest of its states in control until the state's cooldown ends or it has nothing
// more to do. On a race server the inputs are planned ahead, handed to every client and applied when their tick comes.
class UtilityAIStateProcessor {
 public:
  static constexpr int tickProcessPeriod = 4;  // ticks between two planned inputs
  using Plan = std::vector<CarClientInput>;    // by rising tick; the first is in force
  static Notification<CarController&, const Plan&> onUpdateInputList;  // after new inputs were planned

  explicit UtilityAIStateProcessor(CarController& car) : _car(car), _abilities(car) {}

  void Add(std::unique_ptr<UtilityAIState> state);  // replaces one of the same type
  void Process();                                   // once per physics step
  UtilityAIType CurrentState() const { return _currentState ? _currentState->AIType() : UtilityAIType::None; }

 private:
  void SelectState();
  void PlanInputs(int now);
  void ApplyPlannedInput(int now);

  CarController& _car;
  AbilityAIProcessor _abilities;
  std::vector<std::unique_ptr<UtilityAIState>> _states;
  UtilityAIState* _currentState = nullptr;
  double _nextProcessingTime = 0;  // of the next selection, seconds; 0 in the next step
  Plan _plan{CarClientInput()};
};

}  // namespace zr
