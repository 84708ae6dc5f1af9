/*
 * Tracks whether the player's goal is met and turns that into a win, a loss or a draw. Score and
 * statistic changes set _isCompleted during the race, while the checks at the finish and at time
 * over settle goals that can be judged only then. In team races with an instant win, a team that
 * reaches the need ends the race for all through WinInstantly. GetRaceResult reads _isCompleted
 * only for modes without a rule of their own.
 */
#include "foundation/containers/lists.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/upward/modes/campaign_races.h"
#include "race/upward/modes/daily_challenge_races.h"
#include "race/upward/modes/game_event_races.h"
#include "race/upward/modes/weekly_challenge_races.h"

// How RaceEndController decides whether the player's goal is completed. Whether the race is won, GetRaceResult
// asks its mode.

namespace zr {
namespace {

using GoalType = schema::TRaceGoalType;

// Serves both as the test in IsInstantWin and as the pool for GetRandomRaceEndType, so a goal
// added here takes part in both.
constexpr GoalType instantWinTypes[] = {GoalType::ScoreTrial, GoalType::TakedownTrial, GoalType::DriftTrial,
                                        GoalType::AirTrial, GoalType::BossTrial};

// The goals that are tested whenever one statistic changes.
constexpr std::pair<GoalType, RaceStatsType> statisticGoals[] = {
    {GoalType::DriftTrial, RaceStatsType::DriftScore},
    {GoalType::AirTrial, RaceStatsType::JumpDuration},
    {GoalType::NitroCollect, RaceStatsType::Nitro},
    {GoalType::NitroFlash, RaceStatsType::NitroFlash},
    {GoalType::NitroTripleCollect, RaceStatsType::TripleNitroCollect},
    {GoalType::NitroTriple, RaceStatsType::TripleNitro},
    {GoalType::DestructSimpleObstacle, RaceStatsType::DestructSimpleObstacle},
    {GoalType::ScoreTakedown, RaceStatsType::Takedown},
    {GoalType::DriveThroughVolume, RaceStatsType::GoalVolume},
    {GoalType::CollectHiddenObject, RaceStatsType::HiddenObject},
    {GoalType::ScoreGate, RaceStatsType::GateScore},
    {GoalType::TopSpeed, RaceStatsType::TopSpeed},
    {GoalType::StartPerfect, RaceStatsType::StartPerfect},
};

RaceScoreManager& Scores() { return *RaceScoreManager::Instance(); }

// Reads the goal without a test, so a race must be selected.
bool HasTeamReachedGoal(int team) {
  return static_cast<float>(Scores().GetTeamScore(team)) >= RaceEndController::Goal()->need;
}

bool AllowsTeamInstantWin() {
  return RaceEndController::IsMultiplayer() && RaceEndController::TargetRaceEvent()->instantWin;
}

}  // namespace

int RaceEndController::ScoreGoal() {
  if (!Goal()) return 0;
  // An air trial's score is counted in hundredths of the need's unit: a need of 3 gives 300.
  return ToInt(Goal()->need) * (GetRaceType() == GoalType::AirTrial ? 100 : 1);
}

bool RaceEndController::IsAbandoned() {
  // Without a controller there is no race to abandon, so the answer is false.
  return Instance() && Instance()->_isAnyConditionTrue && !PlayerContext::Player().isRaceEnded;
}

bool RaceEndController::IsInstantWin() {
  // The controller is asked last, so it has to exist only when the player has ended a race with
  // one of these goals.
  return PlayerContext::Player().isRaceEnded && std::ranges::count(instantWinTypes, GetRaceType()) > 0 &&
         Instance()->IsRaceWon();
}

schema::TRaceGoalType RaceEndController::GetRandomRaceEndType() {
  // Five entries make the valid indices 0 to 4; this relies on Range leaving out its upper bound.
  return instantWinTypes[Random::Shared().Range(0, static_cast<int>(std::size(instantWinTypes)))];
}

// The outcome goes into the player's own flag, so the participant has to be the player. Most cases
// use |=, which keeps a goal that was met earlier in the race.
void RaceEndController::CheckGoalOnFinish(const Participant& participant) {
  const int position = RaceLeaderBoard::Current()->GetPosition(participant);
  switch (GetRaceType()) {
    // Reaching the line clears the flag, even if it was set before.
    case GoalType::BossTrial: _isCompleted = false; break;
    case GoalType::FinishFirst: _isCompleted |= position == 1; break;
    // The need itself still counts: with a need of 3, place 3 completes the goal and place 4
    // doesn't.
    case GoalType::FinishTopNth: _isCompleted |= static_cast<float>(position) <= Goal()->need; break;
    case GoalType::TimeTrial: _isCompleted |= _raceTime.RaceTime() <= _raceTime.TimeLimit(); break;
    // The score counts the player's own wrecks here, so a single one fails the goal.
    case GoalType::TakedownAvoid: _isCompleted |= Scores().GetParticipantScore(participant) == 0; break;
    default: break;
  }
}

void RaceEndController::CheckGoalOnTimeOver() {
  // In single player the flag stays as the race left it.
  if (!IsMultiplayer()) return;
  const GoalType goal = GetRaceType();
  // With an instant win this branch is skipped, so what WinInstantly wrote isn't replaced.
  if ((goal == GoalType::TakedownTrial || goal == GoalType::ScoreTrial) && !TargetRaceEvent()->instantWin)
    _isCompleted = Scores().GetTeamScore(1) > Scores().GetTeamScore(2);
  else if (goal == GoalType::GateTimeCup_MP)
    _isCompleted = Scores().Team1Time() > Scores().Team2Time();
}

// Only the player's own score completes the player's goal.
void RaceEndController::OnParticipantScoreChange(Participant& participant, int score) {
  if (!IsPointCollectingRace() || !PlayerContext::IsPlayer(participant)) return;
  // The score is still updated after the player's race has ended, but then it can't complete the
  // goal any more. With a need of 5000, 4999 isn't enough and 5000 is.
  _playerScore = score;
  if (!participant.isRaceEnded && static_cast<float>(score) >= Goal()->need) _isCompleted = true;
}

void RaceEndController::OnTeamScoreChange() {
  if (!IsPointCollectingRace() || !AllowsTeamInstantWin() || _instantWinHappened) return;
  // Either team ends the race, but the flag follows the player's own: if team 2 gets there first,
  // a player of team 1 ends with false.
  if (HasTeamReachedGoal(1) || HasTeamReachedGoal(2))
    WinInstantly(HasTeamReachedGoal(PlayerContext::Player().team));
}

void RaceEndController::OnStatsChange(const std::string& participantId, RaceStatsType type, int) {
  if (type == RaceStatsType::DestroyCar && IsCarDestroyingRace()) {
    // In this race the score counts the player's own wrecks: reaching the need doesn't complete it.
    if (GetRaceType() != GoalType::TakedownAvoid) CheckStatisticGoal(participantId);
    // Comes after the personal check, because WinInstantly overwrites the flag. The other way
    // round, a lost team race could be marked as completed again by the player's own score.
    if (AllowsTeamInstantWin()) CheckTeamDestruction();
  } else if (std::ranges::count(statisticGoals, std::pair(GetRaceType(), type)) > 0) {
    // Goal and statistic must match as a pair: in a drift trial DriftScore is tested and Nitro
    // ignored. The count passed in isn't used, since the score is read from the score manager.
    CheckStatisticGoal(participantId);
  }
}

void RaceEndController::CheckStatisticGoal(const std::string& participantId) {
  const Participant& player = PlayerContext::Player();
  // Changes of other racers don't matter, nor do those that arrive while the player has no car or
  // a destroyed one.
  if (participantId != player.id || !player.currentCarController || player.currentCarController->IsDestroy())
    return;
  _playerScore = Scores().GetParticipantScore(player);
  // A pure client updates only the score shown; it doesn't complete the goal here.
  if (!UNetwork::IsPureClient() && !player.isRaceEnded && _playerScore >= ScoreGoal()) _isCompleted = true;
}

void RaceEndController::CheckTeamDestruction() {
  if (_instantWinHappened || UNetwork::IsPureClient()) return;
  // Team 1 is tested first and the loop ends at the first hit, so the race is ended once.
  for (const int team : {1, 2})
    if (HasTeamReachedGoal(team)) return WinInstantly(team == PlayerContext::Player().team);
}

void RaceEndController::WinInstantly(bool isCompleted) {
  // Set before everybody is made to finish, so that a score change raised on the way doesn't end
  // the race a second time. The argument is false when the other team has won.
  _instantWinHappened = true;
  _isCompleted = isCompleted;
  MakeAllFinish();
}

RaceEndController::Result RaceEndController::GetRaceResult() const {
  const auto winIf = [](bool isWon) { return isWon ? Result::Win : Result::Lost; };
  // A draw exists only in the league. Campaign, event and daily challenge ask their own goals, so
  // there _isCompleted has no say in the result.
  switch (CurrentMode()) {
    case schema::TRaceMode::League: {
      const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(PlayerContext::Player());
      return result.isDraw ? Result::Draw : winIf(result.isWinner);
    }
    case schema::TRaceMode::Campaign: return winIf(Upward<CampaignRaces>::Get().IsKeyGoalReached());
    case schema::TRaceMode::Event: {
      const WeeklyChallengeRaces& weekly = Upward<WeeklyChallengeRaces>::Get();
      return winIf(weekly.IsRaceActive() ? weekly.IsAnyGoalReached()
                                         : Upward<GameEventRaces>::Get().IsAnyGoalReached());
    }
    case schema::TRaceMode::DailyChallenge:
      return winIf(Upward<DailyChallengeRaces>::Get().IsAnyGoalReached());
    default: return winIf(_isCompleted);
  }
}

}  // namespace zr
