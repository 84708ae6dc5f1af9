/*
 * Registers examples of further result screens, which are opened by hand. Most routines first let
 * ExampleRaces finish a race up to its usual result and then show the other screen, which thus
 * finds the data of a real race. The screens about points get a race with statistics booked, and
 * some also prizes or league figures. A few entries open their screen without any race.
 */
#include "meta/leagues/league_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/results/classic/classic_result_screen.h"
#include "ui/screens/results/classic/gacha_screen.h"
#include "ui/screens/results/classic/leave_screens.h"
#include "ui/screens/results/examples/example_races.h"
#include "ui/screens/results/points/points_result_screens.h"
#include "ui/screens/results/points/result_lists.h"
#include "ui/screens/results/standings/reward_screen.h"
#include "ui/screens/results/standings/solo_result_screens.h"
#include "ui/screens/results/standings/team_result_screens.h"
#include "ui/widgets/reward_data/prize.h"

namespace zr {

// The results that no mode opens, each after a real race.
namespace {

// The race is always won. Its goal decides between a solo race, the default, and one with teams,
// so a team screen has to be given RaceCup_MP.
template <class T>
Routine AfterLeagueRace(schema::TRaceGoalType goal = schema::TRaceGoalType::RaceCup) {
  co_await ExampleRaces::RaceLeague(goal, ExampleRaces::Outcome::Win);
  T::Show();
}

// The event race is the championship, and the caller chooses how it ends.
template <class T>
Routine AfterEventRace(ExampleRaces::Outcome outcome) {
  co_await ExampleRaces::RaceChampionship(outcome);
  T::Show();
}

Prizes ExamplePrizes() {
  return {std::make_shared<PrizeGears>(250), std::make_shared<PrizeLootBox>("small_box_1")};
}

// The prizes are put on the screen object before Show, so that they are there when it opens.
Routine PointsWithCar() {
  co_await ExampleRaces::RaceForPoints();
  ScreenController::Instance().GetScreen<ResultScreenV2>()->prizes = ExamplePrizes();
  ResultScreenV2::Show();
  // The routine ends only now, so whoever waits for it finds the screen 2.5 seconds along.
  co_await Seconds(2.5f);
}

// The same screen with one of two endings: prizes won at once, or a league result. In the latter
// 15 box points and 25 new ones make 40 of the 50 required, so the box stays short of full.
Routine PointsWithStatistics(bool isInstantWin) {
  co_await ExampleRaces::RaceForPoints();
  if (isInstantWin)
    ResultScreenV3::ShowWithPrizeInstantWin(ExamplePrizes());
  else
    ResultScreenV3::ShowWithLeagueResult({.leagueIdBeforeRace = {},
                                          .trophiesWon = 5,
                                          .boxPointsBeforeRace = 15,
                                          .boxPointsWon = 25,
                                          .boxPointsRequired = 50},
                                         false);
  co_await Seconds(2.5f);
}

// The time is how long the screen runs before the routine ends. With 0 the routine adds no delay
// worth the name, while ResultScreen is given 12 seconds.
template <class T>
Routine AfterRaceForPoints(float seconds) {
  co_await ExampleRaces::RaceForPoints();
  T::Show();
  co_await Seconds(seconds);
}

// Needs no race, as the popup gets its rewards as text. Nothing is awaited, so the co_return is
// what makes this a coroutine; without it the function would have to return a Routine of its own.
Routine RewardsInPopup() {
  RewardPopup::Open()->Setup({"Gear#250", "Coin#10", "Boxbolter#5", "Gear#50"}, false);
  co_return;
}

// The constant exists for its initialiser, which adds the entries before any example can be run.
// Those with a template argument share one routine and differ in the screen they show.
const bool unusedResultExamplesAdded = AddScreenExamples({
    {"RewardScreen", "", [] { return AfterEventRace<RewardScreen>(ExampleRaces::Outcome::Win); }, true},
    {"RewardPopup", "", RewardsInPopup},
    {"ResultScreen_V5", "", [] { return AfterLeagueRace<ResultScreenV5>(); }, true},
    {"ResultScreen_V5", "event_lost",
     [] { return AfterEventRace<ResultScreenV5>(ExampleRaces::Outcome::Loss); }, true},
    {"ResultScreenLastStanding", "", [] { return AfterLeagueRace<ResultScreenLastStanding>(); }, true},
    {"ResultScreenV5Team", "",
     [] { return AfterLeagueRace<ResultScreenV5Team>(schema::TRaceGoalType::RaceCup_MP); }, true},
    {"ResultScreenV6Team", "",
     [] { return AfterLeagueRace<ResultScreenV6Team>(schema::TRaceGoalType::RaceCup_MP); }, true},
    {"ResultScreenV2", "", PointsWithCar, true},
    {"ResultScreenV3", "", [] { return PointsWithStatistics(false); }, true},
    {"ResultScreenV3", "instant_win", [] { return PointsWithStatistics(true); }, true},
    {"ResultListScreenV2", "", [] { return AfterRaceForPoints<ResultListScreenV2>(0); }, true},
    {"ResultScreen", "", [] { return AfterRaceForPoints<ResultScreen>(12); }, true},
    {"ResultScreenLineRace", "", [] { return AfterRaceForPoints<ResultScreenLineRace>(0); }, true},
    {"ResultScreenArena", "", [] { return AfterRaceForPoints<ResultScreenArena>(0); }, true},
    {"ResultScreenVantorRunner", "", [] { return AfterRaceForPoints<ResultScreenVantorRunner>(0); }, true},
    {"ResultScreenController", "", []() -> Routine { co_return ResultScreenController::Show(); }},
    {"GachaScreen", "", []() -> Routine { co_return GachaScreen::Show(); }},
});

}  // namespace

}  // namespace zr
