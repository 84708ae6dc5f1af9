#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "race/car/ai/utility/utility_ai_car_states.h"
#include "race/car/ai/utility/utility_ai_object_states.h"
#include "race/car/ai/utility/utility_ai_road_states.h"

namespace zr {

// One kind of bot: how it rates what it could do. content/settings/ai/
class CarAISettings : public Asset {
 public:
  struct Parameters {
    float delayOnStart = 5;  // seconds of race time before it decides anything
    UtilityAIStateRace::Settings race;
    UtilityAIStateDrift::Settings drift;
    UtilityAIStateBranch::Settings branch;
    UtilityAIStateOvertake::Settings overtake;
    UtilityAIStateBlock::Settings block;
    UtilityAIStateAttack::Settings attack;
    UtilityAIStateRamp::Settings ramp;
    UtilityAIStateCollect::Settings collect;
    UtilityAIStateGate::Settings gate;
    UtilityAIStateObstacle::Settings obstacle;
    static void Describe(FieldTable& table);
  };

  Parameters parameters;
  std::shared_ptr<CarAISettings> network;  // in their place in races over the network; none: the same

  const Parameters& GetParameters() const;
  static void Describe(FieldTable& table);
};

// How many of a race's bots are of one kind.
struct CarAIShare {
  std::shared_ptr<CarAISettings> settings;
  float rate = 1;
  static void Describe(FieldTable& table);
};

// Which kinds of bots a race gets, and in which proportion.
class CarAIAsset : public Asset {
 public:
  struct AiData {
    int32_t goalType = 0;  // of the race
    std::vector<CarAIShare> distribution;
    static void Describe(FieldTable& table);
  };

  // For a race with this goal; the first entry when none is made for it. Throws std::out_of_range without any.
  std::span<const CarAIShare> CurrentAISettings(int32_t goalType) const;
  std::vector<std::string> ListOfNames() const;       // of all kinds, each once
  int GetAIIndexByName(std::string_view name) const;  // in that list; -1 when absent
  static void Describe(FieldTable& table);

 private:
  std::vector<AiData> _settingsByRaceType;
};

}  // namespace zr
