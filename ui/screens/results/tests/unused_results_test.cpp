/*
 * Drives result screens that the tests open directly. A test first awaits an example race with a
 * chosen outcome, then shows a screen, compares its labels and clicks on until the garage, a new
 * race or the league's reward appears. The order matters, as the screens present the race that has
 * just been run. The curve test at the end needs neither game nor server.
 */
#include "foundation/settings/race_stats_type.h"
#include "platform/controls/button.h"
#include "platform/maths/curve.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/results/classic/classic_result_screen.h"
#include "ui/screens/results/classic/gacha_screen.h"
#include "ui/screens/results/classic/performance_bars.h"
#include "ui/screens/results/classic/result_animation.h"
#include "ui/screens/results/examples/example_races.h"
#include "ui/screens/results/points/points_result_screens.h"
#include "ui/screens/results/standings/solo_result_screens.h"
#include "ui/screens/results/standings/team_result_screens.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/widgets/reward_data/prize.h"

namespace zr {

namespace {

using UnusedResults = ResultsTest;

TEST_F(UnusedResults, TheClassicResultCountsCollectsAndLeaves) {
  Await(ExampleRaces::RaceForPoints());
  RaceStats::SetStatsForCar(PlayerContext::PlayerId(), RaceStatsType::DestroyCar, 5);
  const Ref<ResultScreen> screen = ResultScreen::Open();
  ASSERT_TRUE(FramesUntil([] { return IsShown("ResultScreen.collectButton"); }));
  // Collecting comes first: the way on stays hidden while the collect button is offered.
  EXPECT_FALSE(IsShown("ResultScreen.continueButton"));
  EXPECT_EQ(TextOf("UIGameProgress.counter"), "25");
  EXPECT_EQ(
      screen->Object().GetInChildren<UIGameProgress>()->Object().GetAllInChildren<UIResultIcon>().size(), 3u);
  EXPECT_EQ(TextOf("UIResultTask.counterProgress"), "20/20");
  Frames(2);
  Click("ResultScreen.collectButton");
  Frames(2);
  Click("ResultScreen.continueButton");
  AwaitGarage();
}

TEST_F(UnusedResults, TheClassicResultLeavesAtOnceWithoutAnyCarToPresent) {
  Await(ExampleRaces::RaceForPoints());
  // Nothing is clicked after this, so the garage is reached only if the screen leaves by itself.
  PlayerContext::UsedCars().clear();
  ResultScreen::Show();
  AwaitGarage();
}

TEST_F(UnusedResults, ALostEventRaceIsDrivenAgainForItsTickets) {
  Await(ExampleRaces::RaceChampionship(Outcome::Loss));
  // Counted before the restart, so that the last check can see that the new race has cost
  // something.
  const int tickets = Tickets();
  ResultScreenV5::Show();
  Pass(0.5f);
  EXPECT_EQ(TextOf("ResultScreenV5.fuelLabels"),
            Format("{0}/{1}", tickets, Profile::Instance()->Tickets().Max()));
  Click("ResultScreenV5.hideBtn");
  EXPECT_EQ(TextOf("ResultScreenV5.hideBtnText"), "STATS");
  EXPECT_FALSE(IsShown("ResultScreenV5.timeText"));
  Click("ResultScreenV5.restartBtn");
  // The start of loading has to be seen first. The old race still exists and nothing is loading
  // yet, so the next wait alone could succeed before the restart has begun.
  ASSERT_TRUE(FramesUntil([] { return LoadingSceneManager::IsLoading(); }));
  ASSERT_TRUE(FramesUntil([] { return !LoadingSceneManager::IsLoading() && Race::Instance(); }));
  // Only a drop is required, so the test doesn't depend on the price of the event.
  EXPECT_LT(Tickets(), tickets);
}

TEST_F(UnusedResults, ATeamsResultClaimsTheLeaguesReward) {
  Await(ExampleRaces::RaceLeague(schema::TRaceGoalType::RaceCup_MP, Outcome::Win));
  // Both team screens present the same race. This one is only read, and the claim is made through
  // the one that follows.
  ResultScreenV5Team::Show();
  Pass(0.5f);
  EXPECT_EQ(TextOf("ResultScreenV5Team.victoryLabel"), "WINNERS");
  ResultScreenV6Team::Show();
  Pass(0.5f);
  EXPECT_TRUE(IsShown("ResultScreenV6Team.titleVictory.holder"));
  EXPECT_FALSE(IsShown("ResultScreenV6Team.titleDefeat.holder"));
  Click("ResultScreenV6Team.nextBtn");
  AwaitScreen("LeaguesRewardScreen_V2");
}

TEST_F(UnusedResults, TheKnockoutResultClaimsTheLeaguesReward) {
  Await(ExampleRaces::RaceLeague(schema::TRaceGoalType::RaceCup, Outcome::Win));
  ResultScreenLastStanding::Show();
  Pass(0.5f);
  EXPECT_EQ(TextOf("ResultScreenLastStanding.winLabel"), "VICTORY!");
  Click("ResultScreenLastStanding.nextBtn");
  // Checked right after the click and before any waiting: the button must go at once, so a second
  // tap finds nothing to press.
  EXPECT_FALSE(IsShown("ResultScreenLastStanding.nextBtn"));
  AwaitScreen("LeaguesRewardScreen_V2");
}

TEST_F(UnusedResults, PrizesAreCollectedOneByOneAndTheRestOnLeaving) {
  Await(ExampleRaces::RaceForPoints());
  const Prizes prizes = {std::make_shared<PrizeGears>(250), std::make_shared<PrizeGears>(50)};
  // The prizes are put on the screen before it is shown. The test keeps its own pointers to them,
  // so it can still ask them after the screen is gone.
  Stack().GetScreen<ResultScreenV2>()->prizes = prizes;
  ResultScreenV2::Show();
  Pass(3);
  // After three seconds the first prize is in and the second still waits its turn, which leaves
  // one for the unloading below to collect.
  EXPECT_TRUE(prizes[0]->Collected());
  EXPECT_FALSE(prizes[1]->Collected());
  Stack().UnloadAllScreens();
  Frames(2);
  EXPECT_TRUE(prizes[1]->Collected());
}

TEST_F(UnusedResults, TheFreeGachaCardOpensOnceAndThenCountsDown) {
  GachaScreen::Show();
  Pass(0.2f);
  Click("GachaCardFree.btn");
  EXPECT_TRUE(ScreensByName::IsTop("CarGiftScreen"));
  GachaScreen::Show();
  // The text is compared only up to the tens of minutes: 23h59 and 23h50 both match, so the time
  // the test itself takes doesn't matter.
  EXPECT_TRUE(TextOf("GachaCardFree.timerLabel").starts_with("next free in 23h5"));
  EXPECT_FALSE(Find("GachaCardFree.btn")->Get<Button>()->interactable);
}

TEST(ResultAnimation, AShiftedCurveEndsOnItsMarkersAndKeepsItsShape) {
  // The ends move from 0 to 20 and from 100 to 80, that is by +20 and -20. Halfway between them
  // the two shifts cancel out, so the middle key is expected to keep its 90.
  const Curve shifted = ResultScreenFixAnimation::FixCurve(Curve::Lines({{0, 0}, {1, 90}, {2, 100}}), 20, 80);
  for (const Vec2 key : {Vec2{0, 20}, Vec2{1, 90}, Vec2{2, 80}})
    EXPECT_FLOAT_EQ(shifted.Evaluate(key.x), key.y);
}

}  // namespace

}  // namespace zr
