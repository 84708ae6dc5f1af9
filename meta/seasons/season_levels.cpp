/*
 * Turns the configured rows of the current season into levels with rewards, each marked with what
 * the player has claimed and may claim. UpdateLevelsSeason rebuilds the whole list, and the other
 * methods read it together with the live progress. The flags are fixed at the rebuild, so it has
 * to run again after a claim or a change of pass.
 */
#include "meta/seasons/season_levels.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

void SeasonLevels::UpdateLevelsSeason() {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  _seasonLevels.clear();
  for (const auto& row :
       FindRecords(prefabs.seasonPass, &schema::TSeasonReward::seasonId, _progress.SeasonId())) {
    Level& level = _seasonLevels.emplace_back(Level{row->level, row->exp});
    // GetRewardById takes a place in this order. With two free rewards and one premium, the
    // premium one has index 2.
    for (bool isPremium : {false, true})
      for (const std::string& item : isPremium ? row->premiumReward : row->freeReward)
        level.rewards.push_back({.reward = item,
                                 .premium = isPremium,
                                 .collected = IsRewardClaimed(level.level, item),
                                 .exclusive = Contains(*row->exclusiveReward, item),
                                 .isLocked = isPremium && !_progress.HasPremiumPass()});
  }
  _extraLevel = {};
  const auto config =
      FindRecord(prefabs.seasonsConfig, &schema::TSeasonConfig::seasonId, _progress.SeasonId());
  if (!config) return;
  _extraLevel.exp = config->extraLevelExp;
  if (!_progress.IsActive()) return;
  for (const std::string& item : config->extraLevelReward) _extraLevel.rewards.push_back({item});
}

std::optional<SeasonLevels::Level> SeasonLevels::GetLevel(int number) const {
  if (number < 1) return std::nullopt;
  // Levels are found by place, so the rows must run from 1 without gaps. With 30 of them, number
  // 31 looks for place 30 and gets the extra level under its own number.
  return At(_seasonLevels, number - 1, Level{number, _extraLevel.exp, _extraLevel.rewards});
}

std::optional<SeasonLevels::Level> SeasonLevels::NextLevelOrNull(int index) const {
  // Place 0 holds level 1, so the one after it is number index + 2. The last place gives null and
  // not the extra level.
  return index + 1 < std::ssize(_seasonLevels) ? GetLevel(index + 2) : std::nullopt;
}

int SeasonLevels::GetExpToNextLevel() const {
  if (const std::optional<Level> next = NextLevel()) return next->exp - _progress.SeasonExp();
  return _extraLevel.exp > 0 ? _extraLevel.exp - _progress.SeasonExp() % _extraLevel.exp : 0;
}

std::optional<SeasonLevels::Reward> SeasonLevels::GetRewardById(int number, int index) const {
  const std::vector<Reward> rewards = GetRewards(number);
  if (index < 0 || index >= std::ssize(rewards)) return std::nullopt;
  return rewards[size_t(index)];
}

bool SeasonLevels::IsRewardClaimed(int number, const std::string& reward) const {
  const auto& claimed = _progress.SeasonRewardInfo()[number];
  return claimed && (claimed->allRewardsClaimed || claimed->claimedFreeRewards->contains(reward) ||
                     claimed->claimedPremiumRewards->contains(reward));
}

int SeasonLevels::GetSeasonPassNotificationsCount() const {
  int count = 0;
  // The extra level isn't in this list, so its rewards don't count.
  for (const Level& level : _seasonLevels)
    if (level.level <= _progress.Level())
      count += int(std::ranges::count_if(
          level.rewards, [](const Reward& reward) { return !reward.collected && !reward.isLocked; }));
  return count;
}

}  // namespace zr
