#pragma once

#include <memory>
#include <span>
#include <vector>

#include "foundation/startup/singletons.h"
#include "race/gameplay/pickup_abilities/car_ability_processors.h"

namespace zr {

// Runs the abilities in the states of all living cars, once in every physics step after the cars' ticks. Nothing in a
// race puts an ability into a state or fires it: whoever does sets its type and isAvailable, and applyInput for one step.
class CarAbilityManager : public SingletonDestructible<CarAbilityManager> {
 public:
  struct AbilitySettings {
    CarAbilityProcessorLightning::Settings lightning;
    CarAbilityProcessorMines::Settings mines;
    CarAbilityProcessorGhost::Settings ghost;
    static void Describe(FieldTable& table);
  };

  AbilitySettings settings;

  static const AbilitySettings& Settings() { return Instance()->settings; }

  void UpdateTick(std::span<CarController* const> cars);
  // Of past ticks that are run again: nothing is shown.
  void UpdateTick(std::span<CarState* const> states) const;

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  void RunStatePasses(std::span<CarState* const> states, std::span<const Ref<CarController>> cars) const;

  std::vector<std::unique_ptr<CarAbilityProcessorAbstract>> _abilityProcessors;
  std::vector<Ref<CarController>> _cars;  // of the running step, and their states
  std::vector<CarState*> _states;
};

}  // namespace zr
