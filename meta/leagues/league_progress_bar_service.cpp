#include "meta/leagues/league_progress_bar_service.h"

#include <algorithm>

#include "foundation/time/calendar.h"
#include "meta/leagues/league_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

constexpr int barPlayerTeam = 1, barOtherTeam = 2;

bool HasPlayerBestScore(const RaceScoreManager& scores, const TeamCompetitionManager::Team& players) {
  const auto best = std::ranges::max_element(players, {}, [&](const auto& player) {
    return player->participant ? scores.GetScore(player->participant->id) : -1;
  });
  return best != players.end() && (*best)->participant == PlayerContext::SharedPlayer();
}

bool IsLeagueRaceWon(const RaceScoreManager& scores) {
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (!race || race->goal.type != schema::TRaceGoalType::LastCoilerStandingGates)
    return scores.GetTeamScore(barPlayerTeam) > scores.GetTeamScore(barOtherTeam);
  return RaceEndUtils::IsWinner(
      Race::Instance()->LeaderBoard()->GetPositionFromTheBottom(PlayerContext::Player().positionOnFinish));
}

}  // namespace

void LeagueProgressBarService::Init() {
  const schema::TLeagueDailyRewardSettings& settings = *RemotePrefabsManager::Prefabs().leagueDailyReward;
  _maxWinsCount = settings.requiredPoints;
  _periodSec = CapAmount(int64_t(CapAmount(settings.refreshPeriodMinutes)) * 60);
}

void LeagueProgressBarService::Update() {
  _currentReward = LeagueManager::GetLeague(LeagueManager::CurrentLeagueIndex())->dailyReward;
  if (const std::optional<RewardItem> item = TryToParseIdCountString(_currentReward)) {
    _partId = item->id;
    _amount = item->count;
    _icon = DropItemsInfo::GetHandler(_currentReward).GetIcon(_partId);
  }
  _currentWinsCount = Profile::Server().leagueDailyReward->points;
  CheckIncrementAfterRace();
}

void LeagueProgressBarService::CheckIncrementAfterRace() {
  _raceIncrement = 0;
  const Ref<RaceScoreManager> scores = RaceScoreManager::Instance();
  const Ref<TeamCompetitionManager> teams = TeamCompetitionManager::Instance();
  if (IsCompleted() || IsCollected() || !IsOnRace() || !scores || !teams) return;
  const schema::TLeagueDailyRewardSettings& settings = *RemotePrefabsManager::Prefabs().leagueDailyReward;
  if (HasPlayerBestScore(*scores, teams->Players())) _raceIncrement += settings.mvpPoints;
  if (IsLeagueRaceWon(*scores) && _currentWinsCount + _raceIncrement < _maxWinsCount)
    _raceIncrement += settings.winPoints;
}

bool LeagueProgressBarService::IsOnRace() { return bool(Race::Instance()); }

int LeagueProgressBarService::RemainTimeSeconds() const {
  return CapAmount(int64_t(*Profile::Server().leagueDailyReward->startTime) + _periodSec -
                   UnbiasedTime::ToUnixSeconds());
}

std::string LeagueProgressBarService::RefreshTimeText() const {
  return GetLongTimerText(std::chrono::seconds(std::max(RemainTimeSeconds(), 0)));
}

bool LeagueProgressBarService::IsCollected() const {
  const schema::TLeagueDailyReward& state = *Profile::Server().leagueDailyReward;
  return !state.canClaim && state.points == 0 && RemainTimeSeconds() > 0;
}

}  // namespace zr
