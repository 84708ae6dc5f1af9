/*
 * Translates the reward of a pick-up into the kind under which the race statistics count it, and
 * lists its fields for loading.
 */
#include "race/gameplay/pickups/power_up_data.h"

#include <stdexcept>

#include "platform/core/format.h"

namespace zr {

// The default reward, None, has no case and throws, while Unknown has one; so set the reward
// before asking, and give each new reward that is counted a case here.
RaceStatsType PowerUpData::StatType() const {
  switch (reward) {
    case PowerUpReward::Coin: return RaceStatsType::Coin;
    case PowerUpReward::SpeedUpZone: return RaceStatsType::SpeedUpZone;
    case PowerUpReward::Shield: return RaceStatsType::Shield;
    case PowerUpReward::Nitro: return RaceStatsType::Nitro;
    case PowerUpReward::AbilityLightning: return RaceStatsType::AbilityLightning;
    case PowerUpReward::AbilityMines: return RaceStatsType::AbilityMine;
    case PowerUpReward::AbilityGhost: return RaceStatsType::AbilityGhostMode;
    case PowerUpReward::Unknown: return RaceStatsType::Unknown;
    default: throw std::logic_error(Format("havent type {0}", ToText(RaceStatsType::Unknown)));
  }
}

void PowerUpData::Describe(FieldTable& table) {
  table.Field("reward", &PowerUpData::reward).Field("rewardAmount", &PowerUpData::rewardAmount);
  table.Field("effectTime", &PowerUpData::effectTime);
}

}  // namespace zr
