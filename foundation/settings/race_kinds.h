#pragma once

#include <cstdint>

#include "platform/core/enumeration.h"

// The enumerations by which a race's settings are keyed. Their values are stored and sent over the network, so they
// must not change.

namespace zr {

// Contests between the racers of one race.
enum class CompetitionType : uint8_t {
  CollectCoins = 0,
  DriveLongestDistance = 20,
  Vantor = 80,
  LineRace = 100,
  None = 255,
};
template <>
struct EnumRange<CompetitionType> {
  static constexpr int first = 0, last = 255;
};

enum class RaceEndType {
  FinishCampaign,
  TimeIsOver,
  GiveUp,
  AllPlayerCarsDestroyed,
  ReachFinish,
  Eliminated
};

}  // namespace zr
