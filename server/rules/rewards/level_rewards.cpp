/*
 * Tries a level's awards in order and returns the first that parses as a base id, passing over the
 * others.
 */
#include "server/rules/rewards/level_rewards.h"

#include "schema/types/progress.h"

namespace zr {

std::optional<schema::CarBaseId> LevelUpRewardCar(const schema::PlayerLevel& level) {
  for (const std::string& item : level.awardItemIds)
    if (std::optional<schema::CarBaseId> car = ParseEnum<schema::CarBaseId>(item)) return car;
  return std::nullopt;
}

}  // namespace zr
