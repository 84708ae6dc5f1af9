#include "ui/screens/results/standings/team_result_screens.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/league_results/reward/league_reward_screen.h"
#include "ui/screens/results/leaderboards/result_leaderboards.h"
#include "ui/screens/results/standings/standings_screen.h"

namespace zr {

namespace {

constexpr int gateTimeScorePerSecond = 100;

bool ScoresAreGateTimes() {
  return RaceEndController::GetRaceType() == schema::TRaceGoalType::GateTimeCup_MP;
}
int ScoreOfTeam(int team) { return RaceScoreManager::Instance()->GetTeamScore(team); }

void ShowFirstLeagueRaceReward() {
  const TeamCompetitionManager& teams = *TeamCompetitionManager::Instance();
  const auto rows = teams.PopulateListForCurrentRace(teams.GetTeam(1), true);
  LeaguesRewardScreen_V2::Show();
  ScreenController::Instance().GetScreen<LeaguesRewardScreen_V2>()->RepaintTutorial(!rows.empty() &&
                                                                                    rows.front().isPlayer);
}

}  // namespace

// --- the scoreboard ---

void ResultScreenV5Team::OnShow() {
  const ResultScreenMode* mode =
      FindEntry(_leaderboardsForModes, &ResultScreenMode::raceType, RaceEndController::GetRaceType());
  _mode = mode ? *mode : _leaderboardsForModes.at(0);
  _mode.leaderboardRoot->SetActive(true);
  Repaint();
  RaceEndController::onParticipantReachedFinish.Remove(this, &ResultScreenV5Team::OnRacerFinished);
  RaceEndController::onParticipantReachedFinish.Add(this, &ResultScreenV5Team::OnRacerFinished);
}

void ResultScreenV5Team::OnHide() {
  SetActiveSafe(_mode.leaderboardRoot, false);
  StopAllRoutines();
  RaceEndController::onParticipantReachedFinish.Remove(this, &ResultScreenV5Team::OnRacerFinished);
}

void ResultScreenV5Team::OnRacerFinished(Participant& participant) {
  if (!participant.isNotPlayable) Repaint();
}

void ResultScreenV5Team::Repaint() {
  if (RaceLeaderBoard::Current()->AllTeamsFinished()) _victoryAnim->SetTrigger("PositionInfo");
  const auto scoreText = [](int score) {
    return ScoresAreGateTimes() ? Format("{0}s", score / gateTimeScorePerSecond) : std::to_string(score);
  };
  const int ours = ScoreOfTeam(1), theirs = ScoreOfTeam(2);
  _blueTeamScore->text = scoreText(ours);
  _redTeamScore->text = scoreText(theirs);
  _victoryLabel->text = Localize(ours > theirs ? winMessage : ours < theirs ? loseMessage : drawMessage);
  StopAllRoutines();
  StartRoutine(RedrawTeamLeaderboards(_mode.leaderboardTeam1, _mode.leaderboardTeam2));
}

void ResultScreenV5Team::ResultScreenMode::Describe(FieldTable& table) {
  using T = ResultScreenV5Team::ResultScreenMode;
  table.Field("raceType", &T::raceType).Field("leaderboardRoot", &T::leaderboardRoot);
  table.Field("leaderboardTeam1", &T::leaderboardTeam1).Field("leaderboardTeam2", &T::leaderboardTeam2);
}
void ResultScreenV5Team::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  using T = ResultScreenV5Team;
  table.Field("victoryAnim", &T::_victoryAnim).Field("blueTeamScore", &T::_blueTeamScore);
  table.Field("redTeamScore", &T::_redTeamScore).Field("victoryLabel", &T::_victoryLabel);
  table.Field("nextBtn", &T::_nextBtn, "none").Field("leaderboardsForModes", &T::_leaderboardsForModes);
}
template struct Registered<ResultScreenV5Team>;

// --- the full result ---

void ResultScreenV6Team::OnShow() {
  _report.showTutorialReward = &ShowFirstLeagueRaceReward;
  Repaint();
  FollowFinishes();
}

void ResultScreenV6Team::OnStarted() {
  StandingsScreen::OnStarted();
  UIHelper::SetAction(_hideBtn, this, [this] { OnButtonHide(); });
}

void ResultScreenV6Team::OnRacerFinished(Participant& participant) {
  if (!participant.isNotPlayable) Repaint();
}

void ResultScreenV6Team::Repaint() {
  ShowCurrentLeagueIcon(_leagueIcons);
  const schema::TRaceGoalType raceType = RaceEndController::GetRaceType();
  for (const Ref<Label>& label : _raceTypeLabel)
    label->text = Localize(GameplaySettings::RaceGoal().GetGoalData(raceType).name);

  const int ours = ScoreOfTeam(1), theirs = ScoreOfTeam(2);
  const TitleTeam& title = SelectTeamTitle(ours, theirs, ScoresAreGateTimes());
  // A late finisher may turn the result, and two titles must not lie on top of each other.
  for (const TitleTeam* other : {&_titleDraw, &_titleVictory, &_titleDefeat})
    other->holder->SetActive(other == &title);
  if (ScoresAreGateTimes()) {
    title.blueTeamScore->text = title.redTeamScore->text =
        LocalizeNumber(Format("+{0:F1}", float(std::abs(ours - theirs)) / gateTimeScorePerSecond)) +
        Localize(_secondStr);
  } else if (raceType == schema::TRaceGoalType::RaceCup_MP) {
    RevealOnceDecided();
  } else {
    title.blueTeamScore->text = std::to_string(ours);
    title.redTeamScore->text = std::to_string(theirs);
  }
  StopAllRoutines();
  StartRoutine(RedrawTeamLeaderboards(_leaderboardTeam1, _leaderboardTeam2));
}

void ResultScreenV6Team::RevealOnceDecided() {
  constexpr int decidingFinishers = 7;  // of eight: the last place follows from them
  int ended = 0;
  for (const int team : {1, 2})
    for (const auto& racer : TeamCompetitionManager::Instance()->GetTeam(team))
      ended += racer->participant && racer->participant->isRaceEnded;
  const bool isDecided = ended >= decidingFinishers || RaceEndUtils::IsWinningTeamKnown();
  _headHolder->SetActive(isDecided);
  SetActiveSafe(_nextBtn, isDecided && !_isPressed);
}

const ResultScreenV6Team::TitleTeam& ResultScreenV6Team::SelectTeamTitle(int ourScore, int otherScore,
                                                                         bool timeMode) {
  const auto winner = RaceEndUtils::IsWinningTeamKnown();
  const bool hasWinner = winner && !winner->isDraw;
  const bool isOurs = hasWinner && winner->team == PlayerContext::Player().team;
  // `loser` is the side without a lead in seconds.
  const auto announce = [&](ShownResult result, std::string_view trigger, Ref<SceneObject> loser) {
    if (std::exchange(_currentShownResult, result) == result) return;
    _animator->ResetTrigger(trigger);
    _animator->SetTrigger(trigger);
    if (timeMode) SetActiveSafe(loser, false);
  };
  if (ourScore > otherScore || isOurs) {
    announce(ShownResult::OurTeamWon, "Triumph", _titleVictory.redTeam);
    return _titleVictory;
  }
  if (ourScore < otherScore || hasWinner) {
    announce(ShownResult::OtherTeamWon, "Defeat", _titleDefeat.blueTeam);
    return _titleDefeat;
  }
  announce(ShownResult::Draw, "Draw", {});
  return _titleDraw;
}

void ResultScreenV6Team::OnButtonHide() {
  const bool showsStats = !_headHolder->IsActive();
  _headHolder->SetActive(showsStats);
  _leaderboardsHolder->alpha = showsStats ? 1 : 0;
  _hideBtnLabel->text = Localize(showsStats ? "SHOW CAR" : "STATS");
}

void ResultScreenV6Team::TitleTeam::Describe(FieldTable& table) {
  using T = ResultScreenV6Team::TitleTeam;
  table.Field("holder", &T::holder).Field("blueTeam", &T::blueTeam).Field("redTeam", &T::redTeam);
  table.Field("blueTeamScore", &T::blueTeamScore).Field("redTeamScore", &T::redTeamScore);
}
void ResultScreenV6Team::Describe(FieldTable& table) {
  StandingsScreen::Describe(table);
  using T = ResultScreenV6Team;
  table.Field("animator", &T::_animator).Field("raceTypeLabel", &T::_raceTypeLabel);
  table.Field("titleDraw", &T::_titleDraw).Field("titleVictory", &T::_titleVictory);
  table.Field("titleDefeat", &T::_titleDefeat).Field("leagueIcons", &T::_leagueIcons);
  table.Field("leaderboardTeam1", &T::_leaderboardTeam1).Field("leaderboardTeam2", &T::_leaderboardTeam2);
  table.Field("headHolder", &T::_headHolder).Field("leaderboardsHolder", &T::_leaderboardsHolder);
  table.Field("hideBtn", &T::_hideBtn).Field("hideBtnLabel", &T::_hideBtnLabel);
  table.Field("secondStr", &T::_secondStr);
}
template struct Registered<ResultScreenV6Team>;

}  // namespace zr
