/*
 * Advances the abilities of all cars by one step, pass by pass. The tick with cars gathers their
 * states, runs the passes and then shows effects unless a simulation is running; the tick with
 * bare states runs the same passes and shows nothing.
 */
#include "race/gameplay/pickup_abilities/car_ability_manager.h"

#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"

namespace zr {

void CarAbilityManager::Init() {
  SingletonDestructible::Init();
  _abilityProcessors.clear();
  // The processors keep references to these settings, and the ghost turns its times into steps
  // right here, so the settings must be loaded before Init.
  _abilityProcessors.push_back(std::make_unique<CarAbilityProcessorLightning>(settings.lightning));
  _abilityProcessors.push_back(std::make_unique<CarAbilityProcessorMines>(settings.mines));
  _abilityProcessors.push_back(std::make_unique<CarAbilityProcessorGhost>(settings.ghost));
}

void CarAbilityManager::UpdateTick(std::span<CarController* const> cars) {
  _cars.assign(cars.begin(), cars.end());
  _states.clear();
  for (CarController* car : cars) _states.push_back(&car->State());
  RunStatePasses(_states, _cars);
  if (UNetwork::IsSimulation()) return;
  for (const Ref<CarController>& car : _cars)
    for (const auto& processor : _abilityProcessors) processor->ProcessVfx(*car, car->State().ability);
}

void CarAbilityManager::UpdateTick(std::span<CarState* const> states) const { RunStatePasses(states, {}); }

// Each pass covers all cars before the next begins, which keeps results independent of car order:
// a ghost fired in this step already escapes lightning that strikes in it. Cooldowns are counted
// last, so UpdateTick still sees the old value.
void CarAbilityManager::RunStatePasses(std::span<CarState* const> states,
                                       std::span<const Ref<CarController>> cars) const {
  auto forEveryBlock = [&](auto pass) {
    for (CarState* state : states)
      for (const auto& processor : _abilityProcessors) (*processor.*pass)(state->ability);
  };
  forEveryBlock(&CarAbilityProcessorAbstract::ApplyBegin);
  for (const auto& processor : _abilityProcessors) processor->UpdateTick(states, cars);
  forEveryBlock(&CarAbilityProcessorAbstract::ApplyEnd);
  forEveryBlock(&CarAbilityProcessorAbstract::ProcessCooldown);
}

void CarAbilityManager::AbilitySettings::Describe(FieldTable& table) {
  table.Field("lightning", &AbilitySettings::lightning)
      .Field("mines", &AbilitySettings::mines)
      .Field("ghost", &AbilitySettings::ghost);
}

void CarAbilityManager::Describe(FieldTable& table) { table.Field("settings", &CarAbilityManager::settings); }
template struct Registered<CarAbilityManager>;

}  // namespace zr
