/*
 * Collects the result of a race without teams and paints it, the podium first, then the lines
 * behind it and the waiting panel. The base class decides when Repaint runs and never runs two at
 * once from its requests. Repaint needs the scene that renders the cars, and closing the screen
 * gives that scene up.
 */
#include "ui/screens/league_results/standings/league_solo_result_screen.h"

#include "platform/core/log.h"
#include "schema/enumerations/events.h"
#include "ui/screens/league_results/standings/result_car_render.h"

namespace zr {

template struct Registered<LeagueSoloResultScreen>;

LeagueSoloScreenDesc LeagueSoloResultScreen::GetDescription() {
  using enum LeagueSoloScreenDesc::RaceResult;
  using enum LeagueSoloScreenDesc::RaceScoreType;
  const schema::TRaceGoalType goal = RaceEndController::GetRaceType();
  // IsRaceWon needs a live controller, which Repaint checks before it calls this. Only Time makes
  // the rows paint as a race by time; Points and None are treated alike there.
  return {.result = RaceEndController::Instance()->IsRaceWon() ? Victory : Deafeat,
          .scoreType = goal == schema::TRaceGoalType::RaceCup                   ? Time
                       : goal == schema::TRaceGoalType::LastCoilerStandingGates ? Points
                                                                                : None,
          .leaderboard = LeagueLeaderboardUtility::GetLeaderboard()};
}

Routine LeagueSoloResultScreen::Repaint() {
  // Taken before the first wait: once the screen is destroyed this turns null, and no member may
  // be touched.
  const Ref<LeagueSoloResultScreen> self = this;
  CarRenderLeagueTeamResult::LoadingSoloScene();
  while (self && !CarRenderLeagueTeamResult::Instance()) co_await NextFrame();
  if (!self || !RaceEndController::Instance()) co_return;

  // A snapshot. Whoever finishes while the cars load appears in the next repaint, which the base
  // class starts after this one.
  const LeagueSoloScreenDesc desc = GetDescription();
  const bool raceByTime = desc.scoreType == LeagueSoloScreenDesc::RaceScoreType::Time;
  _topView->Init(desc);
  co_await _carsView->LoadCars(desc.leaderboard, raceByTime);
  if (!self) co_return;
  _playersWinView->Init(desc.leaderboard, raceByTime);
  _bottomView->Repaint(desc.leaderboard);
}

void LeagueSoloResultScreen::Test() {
  const LeagueSoloScreenDesc desc = GetDescription();
  LogInfo("{0}", Json(Json::Object{{"Result", ToText(desc.result)},
                                   {"ScoreType", ToText(desc.scoreType)},
                                   {"leaderboard", RowsToJson(desc.leaderboard)}})
                     .Write(true));
}

void LeagueSoloResultScreen::OnDisabled() {
  // The base stops listening for finishes and cancels the report before the scene goes.
  LeagueResultScreen::OnDisabled();
  CarRenderLeagueTeamResult::UnloadSoloScene();
}

void LeagueSoloResultScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("topView", &LeagueSoloResultScreen::_topView);
  table.Field("carsView", &LeagueSoloResultScreen::_carsView);
  table.Field("playersWinView", &LeagueSoloResultScreen::_playersWinView);
  table.Field("bottomView", &LeagueSoloResultScreen::_bottomView);
}

}  // namespace zr
