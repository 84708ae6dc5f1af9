/*
 * Plays the task screens by taps and server calls, and checks what is paid, that it is paid only
 * once, and where a task leads. The fixture's tests run on the game that ResultsTest sets up,
 * while the last one needs just a view model. Balances are read right before a claim and compared
 * once the server has answered and some time has passed, so that earlier rewards don't count.
 */
#include "foundation/dev/automatic_popups.h"
#include "meta/features/features_locker.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "meta/new_user_tasks/task_navigation.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/controls/button.h"
#include "schema/types/cheats.h"
#include "schema/types/tasks_calls.h"
#include "server/calls/league_calls.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/screens/tasks/first_days_login_popup.h"
#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {
namespace {

class TaskScreensTest : public ResultsTest {
 protected:
  // Taps twice on purpose: a claim that pays for both taps would show as double the amount in the
  // caller's check. The server's answer is awaited before time passes, so that the screen can
  // react to it.
  void Claim(std::string_view button) {
    DoubleTap(button);
    AwaitServer();
    Pass(1);
  }
};

TEST_F(TaskScreensTest, TasksAdvanceByRacingAndAreClaimed) {
  // These three races serve both the season task and the new player's task that are claimed below.
  for (int race = 0; race < 3; race++) {
    Await(ExampleRaces::RaceDailyChallenge(Outcome::Win));
    CommonScreensManager::Instance()->GotoGarage();
    AwaitGarage();
  }
  ClickTo("SeasonTasksWidget.button", "SeasonsScreen");
  int coins = Profile::Coins();
  Click("SeasonTaskView.collectBtn");  // for three races
  AwaitServer();
  Pass(2);
  EXPECT_EQ(Profile::Coins(), coins + 5);
  EXPECT_TRUE(ScreensByName::IsTop("SeasonsScreen"));  // its card has named the reward, so no window does
  ScreenController::BackScreen();
  AwaitScreen("GarageScreen");

  ClickTo("UserTasksView.button", "NewUserTasksScreen");
  // Read again, because the season reward has just added 5 coins.
  coins = Profile::Coins();
  // For logging in and for three races, which moves to the place of the first. The next one there has "Go".
  const Vec2 claim = NamedControls::TapPoint("NewUserTasksDayTaskItemView.buttonClaim");
  // All eight taps, spread over 1.2 seconds, hit the point measured before the first. Two of them
  // are enough for the two claims; the rest land where "Go" has moved in and must neither pay
  // again nor leave the screen.
  for (int tap = 0; tap < 8; tap++, Pass(0.15f)) Tap(claim);
  Pass(1);
  EXPECT_TRUE(ScreensByName::IsTop("NewUserTasksScreen"));
  // The sum of both tasks, so a claim that is lost or paid twice shows here and in the points.
  EXPECT_EQ(Profile::Coins(), coins + 6);
  EXPECT_EQ(NewUserTasksManager::CurrentPoints(), 20);
  EXPECT_FALSE(IsShown("NewUserTasksDayTaskItemView.buttonClaim"));
  ClickTo("NewUserTasksDayTaskItemView.buttonGo", "UpgradeScreen");
}

// Racing in the campaign is what unlocks the challenge.
TEST_F(TaskScreensTest, ATaskOfALockedChallengeLeadsToTheCampaign) {
  using enum schema::DailyTaskScreen;
  // Tells only which screen is chosen from a task's list of candidates.
  const auto target = [](std::vector<schema::DailyTaskScreen> screens) {
    return NewUserTasksScreenValidator::GetScreenInfo(screens).screen;
  };
  EXPECT_EQ(target({DailyChallengeScreen, CampaignActualScreen}), DailyChallengeScreen);
  // Clearing a feature's bit locks it, and the locks add up over the test. With only the weekly
  // challenge locked, its task leads to ChallengeHub; with Events locked as well, it falls back to
  // GarageScreen, and the daily task moves on to the second screen in its list.
  Profile::Client().featureLocks.Edit() &= ~int(Feature::WeeklyChallenges);
  EXPECT_EQ(target({WeeklyChallengeScreen}), ChallengeHub);
  Profile::Client().featureLocks.Edit() &= ~int(Feature::Events);
  EXPECT_EQ(target({DailyChallengeScreen, CampaignActualScreen}), CampaignActualScreen);
  EXPECT_EQ(target({WeeklyChallengeScreen}), GarageScreen);
}

// Earns every threshold by completing and claiming all tasks of all days, then claims one reward
// from a cell and the car from its own button.
TEST_F(TaskScreensTest, ThresholdsPayOnceAndTheLastGivesTheCar) {
  for (int day = 1; day <= NewUserTasksManager::daysCount; day++) {
    // Day 1 is open from the start, so the cheat is needed only from day 2. The wait after it lets
    // the new day arrive before its tasks are read.
    if (day > 1) server::CheatNUTNextDay({});
    AwaitServer();
    for (const NewUserTaskDescription& task : NewUserTasksManager::GetTasksForDay(day)) {
      // A task that is already complete skips the cheat but is still claimed.
      if (!task.Completed()) server::CheatNUTCompleteTask({.day = day, .taskId = task.Id()});
      server::NewUserTasksClaimTaskReward({.day = day, .taskId = task.Id()});
    }
  }
  AwaitServer();
  ClickTo("UserTasksView.button", "NewUserTasksScreen");
  // Looks the button up anew on each call, because a repaint replaces the whole cell and the
  // earlier button goes with it.
  const auto cell = [] {
    return Find("NewUserTasksProgressBarPiece.rewardPlaceholder[1]")->GetInChildren<Button>();
  };
  const int coins = Profile::Coins();
  const Vec2 point = cell()->Get<AnchoredRect>()->ScreenRect().Center();
  // Both taps come before the server's answer is awaited, at a point taken beforehand. The reward
  // is 50 coins, so a second payment would show as 100.
  Tap(point), Tap(point);
  AwaitServer();
  Pass(1);
  EXPECT_EQ(Profile::Coins(), coins + 50);
  EXPECT_FALSE(cell()->interactable);

  ClickTo("NewUserTasksProgressBarView.carClaimButton", "UnpackScreen");
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Dawnlapper_V01));
}

TEST_F(TaskScreensTest, TheLoginRewardComesUpOnceAndIsClaimedOnce) {
  // Marking the season as seen and locking the offers keeps their popups from coming up in place
  // of the login reward.
  SeasonsManager::Instance()->SetSeasonIsSeen();
  Profile::Client().featureLocks.Edit() &= ~int(Feature::Offers);
  AwaitServer();
  Pass(1);  // what has been unlocked is announced while popups are off, so without one
  AutomaticPopups::SetOn(true);
  FirstDaysLoginRewardsPopupPresenter& presenter = *FirstDaysLoginRewardsPopupPresenter::Instance();
  presenter.SetEnabled(false);
  presenter.SetEnabled(true);
  AwaitScreen("FirstDaysLoginRewardsPopup");
  // Off again once the popup is up, so that no other one follows during the claim.
  AutomaticPopups::SetOn(false);
  EXPECT_TRUE(presenter.HasFinished());
  EXPECT_FALSE(IsShown("FirstDaysLoginRewardsView.uiTimer"));

  const int gears = Profile::Gears();
  Claim("FirstDaysLoginRewardsView.btnClaim");
  EXPECT_EQ(Profile::Gears(), gears + 500);
  // The timer is hidden while a reward waits and appears only after the claim.
  EXPECT_TRUE(IsShown("FirstDaysLoginRewardsView.uiTimer"));
  ClickTo("FirstDaysLoginRewardsView.btnClose", "GarageScreen");
}

// With index 3, day 2 is claimed and day 4 has no state in either case. Day 3 itself is ready
// while its reward is available and counts as claimed afterwards.
TEST(FirstDaysLoginRewards, TheDaysBeforeTodayAreClaimed) {
  using enum UIRewardClaimState;
  FirstDaysLoginRewardsViewModel model;
  model.claimDayRewardIdx = 3;
  for (const bool isAvailable : {true, false}) {
    model.isRewardAvailable = isAvailable;
    EXPECT_EQ((std::vector{model.ClaimState(2), model.ClaimState(3), model.ClaimState(4)}),
              (std::vector{Claimed, isAvailable ? ClaimReady : Claimed, None}));
  }
}

}  // namespace
}  // namespace zr
