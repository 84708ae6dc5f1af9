/*
 * Drives daily and weekly challenge races to their results and compares what the screens show with
 * the gears, tickets and points the player really has afterwards. A race helper brings up the
 * result screen; the test then taps named controls and lets frames or seconds pass between them.
 * Winnings and costs are read from the managers or the screen instead of being written down, so
 * other amounts in the settings don't break the tests. The goal texts at the end need no race and
 * are checked row by row from a table.
 */
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/controls/button.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/challenges_calls.h"
#include "testing/event_calendar.h"
#include "ui/screens/results/common/race_result_locale_data.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/widgets/resources/reward_mover.h"

namespace zr {

namespace {

using ChallengeResults = ResultsTest;

// The win itself is paid before the result is looked at, so the ad adds two further shares. With
// 100 won, the balance goes from gears + 100 to gears + 300, while the label shows the whole 300.
TEST_F(ChallengeResults, ADailyWinIsTripledForAnAd) {
  const int gears = Profile::Gears();
  Await(ExampleRaces::RaceDailyChallenge(Outcome::Win));
  EXPECT_EQ(TextOf("DailyChallengeResultScreenWinView.raceGoalResultLabel"), "Position: 1");
  const DailyChallengeManager& challenge = *DailyChallengeManager::Instance();
  const int won = DropItemsInfo::GetCurrencyDrop(challenge.CurrentRace()->resultResponse->rewards).glintgold;
  const int triples = challenge.TripleRewardsLeft();
  // With nothing won, gears + 3 * won would equal gears, and the checks below would hold without
  // any payment.
  ASSERT_GT(won, 0);
  EXPECT_EQ(Profile::Gears(), gears + won);

  WatchAd("WatchAdActionButton.actionButton");
  Pass(2);
  EXPECT_EQ(Profile::Gears(), gears + 3 * won);
  EXPECT_EQ(TextOf("UIIconCurrency.countLabel"), std::to_string(3 * won));
  EXPECT_EQ(challenge.TripleRewardsLeft(), triples - 1);
  Click("DailyChallengeResultScreenWinView.tapToContinueButton");
  AwaitGarage();
}

TEST_F(ChallengeResults, WhoDeclinesTheTripleOfADailyWinIsBackInTheGarage) {
  Await(ExampleRaces::RaceDailyChallenge(Outcome::Win));
  Pass(4);  // until the way past the ad has faded in
  Click("WatchAdActionButton.cancelButton");
  AwaitGarage();
}

TEST_F(ChallengeResults, ADailyLossWithoutTicketsRestartsAfterARefillAndPaysOnce) {
  Await(ExampleRaces::RaceDailyChallenge(Outcome::Loss));
  EXPECT_TRUE(IsShown("DailyChallengeResultView.failView"));
  // The car has the recommended rank.
  EXPECT_FALSE(IsShown("DailyChallengeResultScreenFailView.strongerCarAdvice"));
  // The negative amount is the whole stock, so a restart can't be paid and has to lead to the
  // refill popup.
  server::CheatAdd("Ticket", -Tickets());
  AwaitServer();
  Stack().Top()->StartRepaintAsync();
  Click("ChallengeResultButtonsView.restartBtn");
  AwaitScreen("FuelPopup");
  ClickTo("FuelPopup.collectionBonusesInfoIcon", "EnhancementInfoPopUp");
  Pass(1);
  EXPECT_FALSE(Find("EnhancementToImproveLevelView.btnGoArea")->Get<Button>()->interactable);
  ClickTo("EnhancementInfoPopUpView.btnClose", "FuelPopup");
  WatchAd("FuelPopup.refillForAdOnResultButton");
  EXPECT_FALSE(Stack().Top()->Object().GetAllInChildren<RewardMover>().empty()) << "no tickets fly";
  AwaitScreen("DailyChallengeResultScreen");

  // Both are read after the refill and before the taps, as this screen goes away once the restart
  // begins.
  const int tickets = Tickets(), cost = std::stoi(TextOf("ChallengeResultButtonsView.ticketsLabel"));
  // The point is looked up once and tapped twice, as in a double tap. The cost may be taken only
  // once: of 10 tickets at a cost of 2, 8 must be left, not 6.
  const Vec2 restart = NamedControls::TapPoint("ChallengeResultButtonsView.restartBtn");
  Tap(restart), Tap(restart);
  // The loading has to be seen to start first. "Not loading" alone could already be true before
  // the restart is under way.
  ASSERT_TRUE(FramesUntil(LoadingSceneManager::IsLoading));
  ASSERT_TRUE(
      FramesUntil([] { return !LoadingSceneManager::IsLoading() && RaceEndController::IsGameStarted(); }));
  EXPECT_EQ(Tickets(), tickets - cost);
}

// The lesson is lost, restarted and then won, and the tickets must be the same as before the first
// start.
TEST_F(ChallengeResults, TheDailyLessonIsFreeAlsoAfterARestart) {
  DailyChallengeManager& challenge = *DailyChallengeManager::Instance();
  Await(ExampleRaces::DriveCarOfClass(DailyChallengeManager::tutorialClass));
  const int tickets = Tickets();
  challenge.StartTutorialRace(challenge.GetDefaultRace(DailyChallengeManager::tutorialClass));
  Await(ExampleRaces::FinishRace(Outcome::Loss, "DailyChallengeResultScreen"));
  EXPECT_EQ(TextOf("ChallengeResultButtonsView.ticketsLabel"), "0");
  EXPECT_FALSE(IsShown("WatchAdActionButton.actionButton"));
  Click("ChallengeResultButtonsView.restartBtn");
  Await(ExampleRaces::FinishRace(Outcome::Win, "DailyChallengeResultScreen"));
  EXPECT_EQ(Tickets(), tickets);
  // A price above zero shows that the restart was free because of the lesson, not because restarts
  // cost nothing.
  EXPECT_GT(challenge.RestartCost(), 0);  // it is won
}

class ChallengesOverMidnight : public ResultsTest {
 protected:
  EventCalendar calendar{0};
};

TEST_F(ChallengesOverMidnight, CannotBeRestartedOnceTheirDayIsOver) {
  WeeklyChallengeManager& weekly = *WeeklyChallengeManager::Instance();
  Await(ExampleRaces::DriveCarOfTier(weekly.ActiveTier()));
  weekly.StartRace();
  // The day may change only after the start. Otherwise the race would belong to the new day and
  // could rightly be restarted.
  ASSERT_TRUE(FramesUntil(LoadingSceneManager::IsLoading));
  calendar.MoveTo(1);
  Await(ExampleRaces::FinishRace(Outcome::Loss, "WeeklyChallengeResultScreen"));
  EXPECT_FALSE(IsShown("ChallengeResultButtonsView.restartBtn"));
  Pass(2);  // the buttons are held back while the ad is on offer
  Click("ChallengeResultButtonsView.nextBtn");
  AwaitGarage();

  DailyChallengeManager& daily = *DailyChallengeManager::Instance();
  // Picked after the first move of the calendar, so this race belongs to day 1 and is outdated on
  // day 2.
  const DailyRacePtr race = daily.CurrentClassRaces()->Races().front();
  Await(ExampleRaces::DriveCarOfClass(race->Class()));
  daily.StartRace(race);
  ASSERT_TRUE(FramesUntil(LoadingSceneManager::IsLoading));
  calendar.MoveTo(2);
  Await(ExampleRaces::FinishRace(Outcome::Loss, "DailyChallengeResultScreen"));
  EXPECT_FALSE(IsShown("ChallengeResultButtonsView.restartBtn"));
}

TEST_F(ChallengeResults, AWeeklyWinIsTappedThroughScoreRewardsAndGoals) {
  Await(ExampleRaces::RaceWeeklyChallenge(Outcome::Win));
  Pass(1);
  const int points = WeeklyChallengeManager::Instance()->TotalPoints();
  ASSERT_GT(points, 0);
  EXPECT_EQ(TextOf("WeeklyChallengeResultScoreView.totalPointsLabel"), std::to_string(points));
  // The same tap area leads on twice: from the score to the rewards, then from the rewards to the
  // goals.
  Click("WeeklyChallengeResultView.btnTapArea");
  EXPECT_TRUE(IsShown("WeeklyChallengeResultWinView.rewardsView"));
  Click("WeeklyChallengeResultView.btnTapArea");
  Pass(1.2f);
  // This win reaches the goal at index 1 but not the one at index 2, so a set and an unset mark
  // are both covered.
  EXPECT_TRUE(IsShown("WeeklyChallengeGoalView.completedMark[1]"));
  EXPECT_FALSE(IsShown("WeeklyChallengeGoalView.completedMark[2]"));

  // Read just before the ad, so that the rise below can't be that of the win itself.
  const int gears = Profile::Gears();
  WatchAd("WatchAdActionButton.actionButton");
  EXPECT_GT(Profile::Gears(), gears);
  EXPECT_EQ(TextOf("WatchAdActionButton.actionButtonLabel"), "CLAIMED");
  Click("ChallengeResultButtonsView.nextBtn");
  AwaitGarage();
}

TEST_F(ChallengeResults, AWeeklyLossShowsItsGoalsAndLeadsToTheGarage) {
  Await(ExampleRaces::RaceWeeklyChallenge(Outcome::Loss));
  EXPECT_TRUE(IsShown("WeeklyChallengeResultFailView.goalsView"));
  EXPECT_FALSE(IsShown("WeeklyChallengeResultView.btnTapArea"));
  EXPECT_EQ(WeeklyChallengeManager::Instance()->TotalPoints(), 0);
  Pass(2);  // the buttons are held back while the ad is on offer
  Click("ChallengeResultButtonsView.nextBtn");
  AwaitGarage();
}

using GoalTexts = WorldTest;

// The main goal comes first, then the event, the mask or the first goal picks a variant.
// ScoreTrial alone gives "Score: 0", but with the Halloween event "Treats collected: 0". A mask of
// one entry gives the tokens, one of two entries the total score.
TEST_F(GoalTexts, TheMainGoalChoosesTheLine) {
  using enum schema::TRaceGoalType;
  const struct {
    schema::TRaceGoalType mainGoal, firstGoal;
    schema::UniqueEvent event;
    std::vector<int32_t> mask;
    const char* text;
    bool isOverridable;
  } cases[] = {{FinishTopNth, None, {}, {}, "Position: 0", true},
               {ScoreTrial, None, {}, {}, "Score: 0", true},
               {ScoreTrial, None, schema::UniqueEvent::Halloween2019, {}, "Treats collected: 0", false},
               {CustomizableScoreTrial, None, {}, {0}, "Tokens collected: 12", true},
               {CustomizableScoreTrial, None, {}, {0, 1}, "Total score: 12", false},
               {TimeTrial, GateTimeCup_Single, {}, {}, "Distance covered: 0%", false},
               {BossTrial, BossTrial, {}, {}, "Hits: 12", true},
               {TimeTrial, TimeTrial, {}, {}, "Time: 0:00.000", true}};
  const auto texts = Resources::Load<RaceResultLocaleData>("ui/results/race_result_texts");
  for (const auto& c : cases) {
    // The flags and the "12" are the same for all rows, so a difference comes from the row alone.
    // Three of the lines show the 12, the others a zero value of their own.
    const auto line =
        texts->GetGoalDataResultTextData(c.event, c.mainGoal, c.mask, c.firstGoal, true, false, false, "12");
    EXPECT_EQ(line.Text(), c.text);
    EXPECT_EQ(line.isTemplateOverridable, c.isOverridable) << c.text;
  }
}

}  // namespace

}  // namespace zr
