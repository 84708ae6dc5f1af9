/*
 * Adds examples that show the loading screen and the league backdrop without a real race. Each of
 * the race examples first puts its race, mode and loading flag into the shared managers and then
 * shows the screen, which finds them there. The examples don't undo this, so the values stay set
 * afterwards.
 */
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/leagues/league_slot_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/loading/bg_screen.h"
#include "ui/screens/loading/loading_screen.h"

namespace zr {
namespace {

// The real one leaves too soon for a picture, so this is the same screen on the garage's stack.
Routine ShowBeforeLeagueRace(schema::TRaceGoalType goal) {
  // A copy, because the goal is changed next and the slot's own event has to keep its goal.
  const auto race = std::make_shared<RaceEvent>(*LeagueSlotManager::GetRaceEventForSlot(1));
  race->goal.type = goal;
  RaceEndController::SetTargetEvent(race);
  RaceEndController::SetMode(schema::TRaceMode::League);
  // Comes after the goal is set, since the goal decides whether the offline racers are made as
  // teams.
  TeamCompetitionManager::Instance()->CreateOffline(race->goal.IsTeamRace());
  LoadingSceneManager::loadingRace = true;
  co_return LoadingScreen::Show();
}

Routine ShowBeforeEventRace() {
  const auto race = std::make_shared<RaceEvent>(*LeagueSlotManager::GetRaceEventForSlot(1));
  race->goal.type = schema::TRaceGoalType::FinishFirst;
  // Both names are set on the copy alone, so the league slot keeps its own track.
  race->loadingScreenName = race->trackLocation.sceneName = "TOKYO";
  race->trackLocation.trackCodeName = "Tokyo_Bay";
  RaceEndController::SetTargetEvent(race);
  RaceEndController::SetMode(schema::TRaceMode::Event);
  LoadingSceneManager::loadingRace = true;
  co_return LoadingScreen::Show();
}

Routine ShowBackdrop() {
  RaceEndController::SetTargetEvent(LeagueSlotManager::GetRaceEventForSlot(1));
  // The backdrop waits for itself here, as the example opens no other screen. It has to open
  // before the message is shown, because its OnEnabled hides the message and resets the waiting
  // flag.
  BgScreen::OpenBeforeShowScreen<BgScreen>();
  BgScreen::ShowWaitingForPlayersMessage();
  BgScreen::NameAwaitedPlayers(
      "PebbleCopper94, BriskRusty53, BoldAmber56, SunnyWild68, PebbleThunder79, DashingJolly87, RustyComet18");
  // Gives the picture, which loads asynchronously, some time to arrive before the example ends.
  co_await Seconds(1);
}

const bool loadingExamplesAdded = AddScreenExamples({
    {"LoadingScreen", "", []() -> Routine { co_return LoadingScreen::Show(); }},
    {"LoadingScreen", "teams", [] { return ShowBeforeLeagueRace(schema::TRaceGoalType::RaceCup_MP); }},
    {"LoadingScreen", "field", [] { return ShowBeforeLeagueRace(schema::TRaceGoalType::RaceCup); }},
    {"LoadingScreen", "event", &ShowBeforeEventRace},
    {"LeagueBackgroundScreen", "", &ShowBackdrop},
});

}  // namespace

}  // namespace zr
