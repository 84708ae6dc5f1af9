#include "foundation/dev/tutorial_skip.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/world_state.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/screens/tasks/first_days_login_popup.h"
#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {
namespace {

class TaskScreensTest : public ResultsTest {
 protected:
  void Claim(std::string_view button, const std::string& screenBelow) {
    DoubleTap(button);
    AwaitScreen("RewardsScreen");
    Pass(1);
    ClickTo("RewardsScreenView.collectBtn", screenBelow);
  }
};

TEST_F(TaskScreensTest, TasksAdvanceByRacingAndAreClaimed) {
  for (int race = 0; race < 3; race++) {
    Await(ExampleRaces::RaceDailyChallenge(Outcome::Win));
    CommonScreensManager::Instance()->GotoGarage();
    AwaitGarage();
  }
  ClickTo("SeasonTasksWidget.button", "SeasonsScreen");
  int coins = Profile::Coins();
  ClickTo("SeasonTaskView.collectBtn", "SeasonsRewardPopup");  // for three races
  EXPECT_EQ(Profile::Coins(), coins + 5);
  ClickTo("SeasonsRewardView.okBtn", "SeasonsScreen");
  ScreenController::BackScreen();
  AwaitScreen("GarageScreen");

  ClickTo("UserTasksView.button", "NewUserTasksScreen");
  coins = Profile::Coins();
  Claim("NewUserTasksDayTaskItemView.buttonClaim", "NewUserTasksScreen");  // for logging in
  Claim("NewUserTasksDayTaskItemView.buttonClaim", "NewUserTasksScreen");  // for three races
  EXPECT_EQ(Profile::Coins(), coins + 6);
  EXPECT_EQ(NewUserTasksManager::CurrentPoints(), 20);
  EXPECT_FALSE(IsShown("NewUserTasksDayTaskItemView.buttonClaim"));
  ClickTo("NewUserTasksDayTaskItemView.buttonGo", "UpgradeScreen");
}

TEST_F(TaskScreensTest, TheLoginRewardComesUpOnceAndIsClaimedOnce) {
  SeasonsManager::Instance()->SetSeasonIsSeen();
  WorldState<TutorialSkip>().isOn = false;
  FirstDaysLoginRewardsPopupPresenter& presenter = *FirstDaysLoginRewardsPopupPresenter::Instance();
  presenter.SetEnabled(false);
  presenter.SetEnabled(true);
  AwaitScreen("FirstDaysLoginRewardsPopup");
  EXPECT_TRUE(presenter.HasFinished());
  EXPECT_FALSE(IsShown("FirstDaysLoginRewardsView.uiTimer"));

  const int gears = Profile::Gears();
  Claim("FirstDaysLoginRewardsView.btnClaim", "FirstDaysLoginRewardsPopup");
  EXPECT_EQ(Profile::Gears(), gears + 500);
  EXPECT_TRUE(IsShown("FirstDaysLoginRewardsView.uiTimer"));
  ClickTo("FirstDaysLoginRewardsView.btnClose", "GarageScreen");
}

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
