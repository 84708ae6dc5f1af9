#pragma once

#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "foundation/settings/race_kinds.h"
#include "foundation/startup/singletons.h"
#include "race/car/ai/car_ai_settings.h"
#include "race/car/ai/utility/utility_ai_processor.h"
#include "race/session/scene/race_type.h"

namespace zr {

class CarController;

// What steers one car that no human drives.
class CarAIProcessor {
 public:
  virtual ~CarAIProcessor() = default;
  virtual void UpdateProcess() = 0;  // one physics step
};

// A racing bot.
class CarAIUtilityProcessor : public CarAIProcessor {
 public:
  CarAIUtilityProcessor(CarController& car, std::span<const CarAIShare> distribution);
  ~CarAIUtilityProcessor() override;
  void UpdateProcess() override;
  UtilityAIType CurrentState() const { return _stateProcessor.CurrentState(); }

 private:
  int ChooseParameters(std::span<const CarAIShare> distribution) const;

  UtilityAIStateProcessor _stateProcessor;
  int _selectedParametersIndex = -1;
  std::shared_ptr<CarAISettings> _settings;  // the states refer to it
  float _delayOnStart = 0;                   // seconds of race time
};

// Keeps the boss car off the sides of the road.
class CarAIBossProcessor : public CarAIProcessor {
 public:
  explicit CarAIBossProcessor(CarController& car) : _car(car) {}
  void UpdateProcess() override;

 private:
  CarController& _car;
};

// The driver of one car, as long as it is bound to it. Drives only while the running competition is of the type Vantor.
class CarAI : public Living {
 public:
  explicit CarAI(CarController& car) : _car(car) {}

  // Again for every new life of the car. Throws std::logic_error for a race type that has no AI.
  void Init(std::span<const CarAIShare> settings, RaceType raceType);
  void UpdateTick();
  CarAIProcessor* FindAIProcessor(CompetitionType type) const;  // null when there is none
  CarAIProcessor* GetCurrentProcessor() const;

 private:
  CarController& _car;
  std::unique_ptr<CarAIProcessor> _processor;
};

// Binds drivers to cars. Only where the race is decided: offline and on the race server.
class CarAIManager : public SingletonDestructible<CarAIManager> {
 public:
  // The one that it has already, if any; none without a manager.
  static Ref<CarAI> TryAddAI(CarController& car);
  static Ref<CarAI> GetAI(const CarController& car);
  static bool HaveAI(const CarController& car) { return static_cast<bool>(GetAI(car)); }
  static void ReleaseAI(const CarController& car);

  void Init() override;

 private:
  void UpdateCar(CarController& car, float dt);  // in each of its steps
  void ForgetCar(CarController& car) { _aiActive.erase(&car); }

  std::unordered_map<const CarController*, std::unique_ptr<CarAI>> _aiActive;
};

}  // namespace zr
