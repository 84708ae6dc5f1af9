/*
 * Collects both teams' scores and finished racers and paints them as winners and losers. Repaint
 * goes through up to three waits: for a decided winner in a race cup, for the scene that renders
 * the cars, and for the cars themselves. The description is taken after the first two, so it
 * includes those who finished meanwhile. The screen or the race may vanish during a wait, so each
 * is followed by a check.
 */
#include "ui/screens/league_results/standings/league_team_result_screen.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/scoring/race_score_manager.h"
#include "ui/screens/league_results/reward/league_reward_screen.h"
#include "ui/screens/league_results/standings/result_car_render.h"

namespace zr {

template struct Registered<LeagueTeamResultScreen>;

namespace {

// The numbers by which both the line-up and the score manager know the teams.
constexpr int blueTeam = 1, orangeTeam = 2;

LeagueResultRows FinishedRacersOf(int team) {
  const TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  return lineUp.PopulateListForCurrentRace(lineUp.GetTeam(team), true);
}

// Other goals are never open in this sense, so their results are painted without waiting for a
// winner.
bool IsRaceCupOpen() {
  return RaceEndController::GetRaceType() == schema::TRaceGoalType::RaceCup_MP &&
         !RaceEndUtils::IsWinningTeamKnown();
}

// Called anew in each frame of the wait, so a name drops out once its racer has finished. With
// nobody left the text is empty.
std::string NamesOfDrivers() {
  std::vector<std::string> names;
  for (const auto& player : TeamCompetitionManager::Instance()->Players())
    if (!player->participant->isRaceEnded) names.push_back(player->participant->name);
  return Join(names, ", ");
}

}  // namespace

LeagueTeamScreenDesc LeagueTeamResultScreen::GetDescription() {
  using enum LeagueTeamScreenDesc::RaceResult;
  using ScoreType = LeagueTeamScreenDesc::RaceScoreType;
  using Goal = schema::TRaceGoalType;
  const Goal goal = RaceEndController::GetRaceType();
  const int blue = RaceScoreManager::Instance()->GetTeamScore(blueTeam);
  const int orange = RaceScoreManager::Instance()->GetTeamScore(orangeTeam);
  // A score of 1234 becomes 12.34 seconds. The result below compares the whole numbers instead, so
  // rounding can't turn a draw into a victory.
  const float unit = goal == Goal::GateTimeCup_MP ? 0.01f : 1;  // its scores are hundredths of a second
  // The higher score wins in every goal, the one scored in time included.
  return {.raceGoal = goal,
          .result = blue == orange  ? Draw
                    : blue > orange ? Victory
                                    : Deafeat,
          .scoreType = goal == Goal::RaceCup_MP || goal == Goal::GateCup_MP ? ScoreType::Points
                       : goal == Goal::GateTimeCup_MP                       ? ScoreType::Time
                                                                            : ScoreType::None,
          .blueScore = float(blue) * unit,
          .orangeScore = float(orange) * unit,
          .blueTeam = FinishedRacersOf(blueTeam),
          .orangeTeam = FinishedRacersOf(orangeTeam)};
}

Routine LeagueTeamResultScreen::Repaint() {
  const Ref<LeagueTeamResultScreen> self = this;
  // Holds its own copy of the reference, so it can be asked even after the screen is destroyed.
  const auto isRaceThere = [self] { return self && RaceEndController::Instance(); };
  // The message appears only if the winner is still unknown at this point; a later repaint of a
  // decided race skips the whole block.
  if (isRaceThere() && IsRaceCupOpen()) {
    BgScreen::ShowWaitingForPlayersMessage();
    while (isRaceThere() && IsRaceCupOpen()) {
      BgScreen::NameAwaitedPlayers(NamesOfDrivers());
      co_await NextFrame();
    }
    if (!isRaceThere()) co_return;
    BgScreen::HideWaitingMessage();
  }
  CarRenderLeagueTeamResult::LoadingTeamScene();
  while (isRaceThere() && !CarRenderLeagueTeamResult::Instance()) co_await NextFrame();
  if (!isRaceThere()) co_return;

  const LeagueTeamScreenDesc desc = GetDescription();
  // A draw isn't a loss, so blue then takes the winners' panel and its cars are shown, while
  // orange goes to the other panel.
  const bool hasLost = desc.result == LeagueTeamScreenDesc::RaceResult::Deafeat;
  const LeagueResultRows& winners = hasLost ? desc.orangeTeam : desc.blueTeam;
  const bool raceByTime = desc.scoreType == LeagueTeamScreenDesc::RaceScoreType::Time;
  const bool showPlace = desc.raceGoal != schema::TRaceGoalType::GateCup_MP &&
                         desc.raceGoal != schema::TRaceGoalType::GateTimeCup_MP;
  // Finished racers hold the places up to their number: with two blue and one orange, anyone still
  // driving can come fourth at best. Both teams race for the same place.
  const int nextPlace = int(desc.blueTeam.size() + desc.orangeTeam.size()) + 1;
  co_await _carsView->LoadCars(winners);
  // The race needn't exist any more from here on: the rest reads only the description and the
  // screen's own views.
  if (!self) co_return;
  _playersWinView->Init(winners, raceByTime, showPlace, nextPlace);
  _playersDefeatView->Init(hasLost ? desc.blueTeam : desc.orangeTeam, raceByTime, showPlace, nextPlace);
  _topView->Init(desc, *_localization);
  _midView->Init(desc, *_localization);
}

void LeagueTeamResultScreen::ShowTutorialLeagueRewardScreen() {
  // Passes true only if the player's row heads the blue list; a team without finished racers gives
  // false.
  const LeagueResultRows team = FinishedRacersOf(blueTeam);
  LeaguesRewardScreen_V2::Open(nullptr)->RepaintTutorial(!team.empty() && team.front().isPlayer);
}

void LeagueTeamResultScreen::Test() {
  // The same data as a repaint at this moment would use, with the scores already converted to
  // seconds where the goal is timed.
  const LeagueTeamScreenDesc desc = GetDescription();
  LogInfo("{0}", Json(Json::Object{{"RaceGoal", ToText(desc.raceGoal)},
                                   {"Result", ToText(desc.result)},
                                   {"ScoreType", ToText(desc.scoreType)},
                                   {"BlueScore", desc.blueScore},
                                   {"OrangeScore", desc.orangeScore},
                                   {"BlueTeam", RowsToJson(desc.blueTeam)},
                                   {"OrangeTeam", RowsToJson(desc.orangeTeam)}})
                     .Write(true));
}

void LeagueTeamResultScreen::OnDisabled() {
  LeagueResultScreen::OnDisabled();
  CarRenderLeagueTeamResult::UnloadTeamScene();
}

void LeagueTeamResultScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("topView", &LeagueTeamResultScreen::_topView);
  table.Field("carsView", &LeagueTeamResultScreen::_carsView);
  table.Field("playersWinView", &LeagueTeamResultScreen::_playersWinView);
  table.Field("midView", &LeagueTeamResultScreen::_midView);
  table.Field("playersDefeatView", &LeagueTeamResultScreen::_playersDefeatView);
  table.Field("bottomView", &LeagueTeamResultScreen::_bottomView);
  table.Field("localization", &LeagueTeamResultScreen::_localization);
}

}  // namespace zr
