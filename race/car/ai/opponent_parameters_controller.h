#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/content/resources.h"
#include "platform/maths/curve.h"
#include "race/car/state/car_state.h"
#include "race/upward/race_springs.h"

namespace zr {

class CarController;

// Percentages for each standing, from the leader down.
class OpponentParametersControllerSettings : public Asset {
 public:
  struct Settings {
    float positionBonus = 0, timeBonusMax = 0;
    static void Describe(FieldTable& table);
  };
  std::vector<Settings> settings;
  float timeBonusPerSecond = 2, timeBonusDropOnPositionIncrease = 0;
  static void Describe(FieldTable& table);
};

// Percentages over the places by which the bot is ahead of the player.
class OpponentParametersControllerSettingsRelative : public Asset {
 public:
  Curve positionBonus, timeBonusMax;
  float timeBonusPerSecond = 2, timeBonusDropOnPositionIncrease = 0;
  static void Describe(FieldTable& table);
};

// Makes each bot faster or slower by its standing: at once by its place, and more and more while it keeps moving up.
class OpponentParametersController : public SingletonDestructible<OpponentParametersController> {
 public:
  static constexpr float processingPeriodSeconds = 1;
  static constexpr int bonusApplyDelayTicks = 35;

  void Init() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

  void UpdateTick();  // once per physics step
  // Sets tickDelay and desiredValue.
  void GetBonuses(CarController& car, CarState::ParametersMutator& mutator);

 private:
  struct Data {
    Ref<CarController> car;
    int previousPosition = -1;
    float positionBonus = 0, timeBonus = 0;  // shares
    bool bonusChanged = false;               // the car doesn't know yet
    bool growingBonus = false;               // it moved up last
  };
  struct Entry {
    int position;                       // standing from 0 on, or places ahead of the player
    float positionBonus, maxTimeBonus;  // shares
  };
  struct Table {
    bool isRelative = false;
    float timeBonusPerSecond = 0, timeBonusDrop = 0;  // shares
    std::vector<Entry> entries;
  };

  bool ChooseSettings();
  bool UseSpring(const RaceSprings::Choice& choice);
  void UseAbsoluteDefaults();
  void UseRelativeDefaults();
  void AddCar(CarController& car);
  void RemoveCar(CarController& car);
  void Evaluate(Data& data) const;
  int KeyOf(int standing) const;
  const Entry* Find(int key) const;

  std::shared_ptr<OpponentParametersControllerSettings> _settings;
  std::shared_ptr<OpponentParametersControllerSettings>
      _settingsNetwork;  // in their place on a race server; none: the same
  std::shared_ptr<OpponentParametersControllerSettingsRelative> _settingsRelative;
  Table _table;
  std::vector<Data> _participantData;
  bool _hasBegun = false;          // the cars that were there after the first seconds are known
  double _previousUpdateTime = 0;  // seconds
};

}  // namespace zr
