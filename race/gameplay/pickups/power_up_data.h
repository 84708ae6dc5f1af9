#pragma once

#include "foundation/settings/power_up_reward.h"
#include "foundation/settings/race_stats_type.h"
#include "platform/content/fields.h"

namespace zr {

// What a pick-up gives.
struct PowerUpData {
  PowerUpReward reward = PowerUpReward::None;
  float rewardAmount = 0;  // m/s² of a speed-up zone, capacities of nitro, and what the race statistics count
  float effectTime = 0;    // seconds of a shield or a speed-up

  RaceStatsType StatType() const;  // throws std::logic_error for a reward that has none

  static void Describe(FieldTable& table);
};

}  // namespace zr
