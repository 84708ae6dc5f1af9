#include "ui/screens/results/standings/standings_screen.h"

#include "meta/leagues/league_manager.h"
#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"
#include "race/session/participants/team_competition_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/results/leaderboards/league_leaderboard_utility.h"
#include "ui/screens/results/leaderboards/result_leaderboards.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

Routine RedrawLeaderboard(Ref<ResultScreenLeaderboard> leaderboard) {
  do co_await NextFrame();
  while (!leaderboard->Inited());
  leaderboard->Setup(LeagueLeaderboardUtility::GetLeaderboard());
}

Routine RedrawTeamLeaderboards(Ref<ResultScreenTeamLeaderboard> team1,
                               Ref<ResultScreenTeamLeaderboard> team2) {
  do co_await NextFrame();
  while (!team1->Inited());
  team1->Setup(TeamCompetitionManager::Instance()->GetTeam(1));
  team2->Setup(TeamCompetitionManager::Instance()->GetTeam(2));
}

void ShowCurrentLeagueIcon(const std::vector<Ref<Image>>& images) {
  const std::string league = LeagueManager::CurrentLeague() ? LeagueManager::CurrentLeagueId() : "league_0";
  for (const Ref<Image>& image : images) IconManager::GetLeagueIconAsync(league, IconInto(image));
}

}  // namespace zr
