/*
 * Copies the bar's limit and period from the configuration once, then lets Update rebuild the
 * shown reward, the points and the forecast for a race that has just ended. Init has to run first:
 * without it the maximum is 0, which counts as completed. The forecast comes last in Update,
 * because it builds on the points read just before it.
 */
#include "meta/leagues/league_progress_bar_service.h"

#include <algorithm>

#include "foundation/time/calendar.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/leagues/league_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

void LeagueProgressBarService::Init() {
  const schema::TLeagueDailyRewardSettings& settings = *RemotePrefabsManager::Prefabs().leagueDailyReward;
  _maxWinsCount = settings.requiredPoints;
  // Minutes become seconds in 64 bits, so the product can't overflow: 1440 minutes give 86400.
  _periodSec = CapAmount(int64_t(CapAmount(settings.refreshPeriodMinutes)) * 60);
}

void LeagueProgressBarService::Update() {
  _currentReward = LeagueManager::GetLeague(LeagueManager::CurrentLeagueIndex())->dailyReward;
  // A reward text that can't be parsed leaves the part, amount and icon of the previous one in
  // place.
  if (const std::optional<RewardItem> item = TryToParseIdCountString(_currentReward)) {
    _partId = item->id;
    _amount = item->count;
    _icon = DropItemsInfo::GetHandler(_currentReward).GetIcon(_partId);
  }
  // The server begins anew only with the next race. A full bar waits for its claim.
  const schema::TLeagueDailyReward& state = *Profile::Server().leagueDailyReward;
  _currentWinsCount = state.canClaim || !TimeIsUp() ? *state.points : 0;
  CheckIncrementAfterRace();
}

// It counts the result that the game server will be told. The tutorial's race has been counted there already.
void LeagueProgressBarService::CheckIncrementAfterRace() {
  _raceIncrement = 0;
  // Each of these cases leaves the increment at 0. A team race waits for its winning team, since a
  // win and a defeat pay differently.
  if (IsCompleted() || IsCollected() || !IsOnRace() || Tutorial().IsFirstLeagueRace() ||
      !RaceScoreManager::Instance() || !TeamCompetitionManager::Instance() ||
      !PlayerContext::Player().isRaceEnded ||
      (RaceEndController::IsTeamRace() && !RaceEndUtils::IsWinningTeamKnown()))
    return;
  const schema::TLeagueDailyRewardSettings& settings = *RemotePrefabsManager::Prefabs().leagueDailyReward;
  const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(PlayerContext::Player());
  if (result.isMvp) _raceIncrement += settings.mvpPoints;
  // The best player's points come first, and the result adds its own only while the bar isn't
  // full. At 9 of 10 points, 1 for the best player leaves nothing to the result.
  if (_currentWinsCount + _raceIncrement < _maxWinsCount)
    _raceIncrement += result.isWinner ? settings.winPoints : settings.defeatPoints;
}

bool LeagueProgressBarService::IsOnRace() { return bool(Race::Instance()); }

int LeagueProgressBarService::RemainTimeSeconds() const {
  // A start at 1000 with a period of 86400 leaves 400 at 87000 and -600 at 88000.
  return CapAmount(int64_t(*Profile::Server().leagueDailyReward->startTime) + _periodSec -
                   UnbiasedTime::ToUnixSeconds());
}

std::string LeagueProgressBarService::RefreshTimeText() const {
  return GetLongTimerText(std::chrono::seconds(std::max(RemainTimeSeconds(), 0)));
}

bool LeagueProgressBarService::IsCollected() const {
  const schema::TLeagueDailyReward& state = *Profile::Server().leagueDailyReward;
  // No flag records the claim. It is inferred from a running period with no points and nothing to
  // claim.
  return !state.canClaim && state.points == 0 && RemainTimeSeconds() > 0;
}

}  // namespace zr
