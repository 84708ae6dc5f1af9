#pragma once

#include <vector>

#include "race/session/participants/team_competition_manager.h"

namespace zr {

// The rows of the running race for a result without teams.
struct LeagueLeaderboardUtility {
  using ItemData = TeamCompetitionManager::RewardItemData;

  // Every racer, best first. One who still drives has "---" for a time.
  static std::vector<ItemData> GetLeaderboard();

  // The racer's place in the line-up, or a new one that the line-up doesn't know of.
  static TeamCompetitionManager::TeamPlayerPtr GetOrCreateTeamPlayer(const ParticipantPtr& participant);
};

}  // namespace zr
