/*
 * Plays through the race pass by clicking named elements and then checks the profile, the seasons
 * manager and the screen on top. The fixtures share one mid-game player and differ in the day of
 * the season on which they start. Server calls are asynchronous, so a step that depends on an
 * answer first awaits the server or the screen that follows. Balances are read before the action
 * and compared after it.
 */
#include "foundation/dev/automatic_popups.h"
#include "foundation/time/calendar.h"
#include "meta/seasons/seasons_manager.h"
#include "schema/enumerations/common.h"
#include "schema/types/matchmaking.h"
#include "schema/types/tasks.h"
#include "server/calls/matchmaking_calls.h"
#include "server/calls/race_calls.h"
#include "server/calls/shop_calls.h"
#include "testing/event_calendar.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/popups/message_box.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/race_pass/popups/buy_level_popup.h"
#include "ui/screens/race_pass/popups/new_season_popup.h"
#include "ui/screens/race_pass/season_tasks/season_task_view.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/screens/race_pass/seasons_screen_bar_item.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/tests/unboxing.h"

namespace zr {
namespace {

// The mid-game player is on level 6 and has claimed nothing.
class RacePass : public ResultsTest {
 protected:
  // The values serve as offsets in Cell, so Free has to stay 0 and Paid 1.
  enum Track { Free, Paid };

  static SeasonsManager& Seasons() { return *SeasonsManager::Instance(); }
  // Counts two cells to a level: Cell(6, Free) is button 10 and Cell(5, Paid) is button 9.
  static std::string Cell(int level, Track track) {
    return Format("SeasonsScreenBarItem.buttonCollect[{0}]", 2 * (level - 1) + track);
  }
  // Skips whatever precedes the first digit and stops at the first character that isn't one, so a
  // price with a separator inside would be cut short. A label without digits makes substr throw.
  static int Price(std::string_view label) {
    const std::string text = TextOf(label);
    return std::stoi(text.substr(text.find_first_of("0123456789")));
  }
};

// Goes from no pass to the standard one and on to the VIP one, claiming along the way. The steps
// build on each other, so their order matters.
TEST_F(RacePass, LevelsAreBoughtAndClaimedAndThePassOpensTheSecondTrack) {
  ClickTo("RacePassWidget.button", "SeasonsScreen");
  const int gears = Profile::Gears(), tokens = Profile::GetCashByType(schema::TCashType::TarnelToken);
  SeasonsManager::ClaimSeasonPassLevelRewards(3, 0, {});  // a box, out of sight
  AwaitScreen("SeasonsRewardPopup");
  EXPECT_TRUE(IsShown("SeasonsRewardView.rewardPrem"));
  ClickTo("SeasonsRewardView.okBtn", "SeasonsScreen");

  const std::string mark = "SeasonsScreenBarItem.collectMark[4]";  // of level 6, since the third is claimed
  // The first click claims the free reward of level 6, and the second meets the same cell already
  // claimed. Level 7 isn't reached yet, and the paid cell of level 5 needs a pass. None of them
  // may open another screen.
  for (const std::string& cell : {mark, Cell(6, Free), Cell(7, Free), Cell(5, Paid)}) {
    Click(cell);
    AwaitServer();
    EXPECT_TRUE(Stack().IsTop<SeasonsScreen>()) << cell;
  }
  EXPECT_EQ(Profile::Gears(), gears + 800);  // the others were claimed, ahead and locked
  // Even a locked cell becomes the selected one; index 1 is the paid reward of level 5.
  EXPECT_EQ(SeasonsScreen::SelectedReward(), std::pair(5, 1));

  ClickTo("SeasonsScreenBarItem.buttonGet", "SeasonsBuyLevelPopup");
  // The price is read while the popup is still open. A double tap must buy one level only, which
  // the exact balance and the label "7" confirm.
  int coins = Profile::Coins() - Price("SeasonsBuyLevelsPopupView.buyFewCost");
  DoubleTap("SeasonsBuyLevelsPopupView.buyFewButton");
  AwaitScreen("SeasonsLevelUpPopup");
  EXPECT_EQ(Profile::Coins(), coins);
  ClickTo("SeasonsLevelUpView.btnOk", "SeasonsScreen");
  EXPECT_EQ(Find("SeasonsScreenView.racePassLevelView")->GetInChildren<Label>()->text, "7");

  ClickTo("SeasonsScreenBattlePassView.sliderGetButton", "SeasonsPopupScreen");
  coins -= Price("SeasonsPopupView.buyStandart");
  DoubleTap("SeasonsPopupView.buyStandard");
  AwaitScreen("SeasonsScreen");
  EXPECT_EQ(Profile::Coins(), coins);

  // The same cell that was locked before now pays its 5 tokens.
  Click(Cell(5, Paid));
  AwaitServer();
  EXPECT_EQ(Profile::GetCashByType(schema::TCashType::TarnelToken), tokens + 5);
  ClickTo(Cell(4, Paid), "SeasonsRewardPopup");
  EXPECT_FALSE(IsShown("SeasonsRewardView.upgradeBtn"));
  ClickTo("SeasonsRewardView.okBtn", "SeasonsScreen");
  ClickTo("SeasonsScreenBattlePassView.sliderUpgradeButton", "SeasonsPopupScreen");
  EXPECT_FALSE(IsShown("SeasonsPopupView.buyStandard"));
  Click("SeasonsPopupView.buyUpVIP");
  AwaitServer();
  EXPECT_EQ(Seasons().GetSeasonPassStatus(), schema::TSeasonPassStatus::SeasonPassVip);
}

// The player gets the car before claiming it, so the paid reward of level 1 is replaced by
// something else, and a toast has to tell of it.
TEST_F(RacePass, WhatComesInPlaceOfAnOwnedCarIsAnnounced) {
  const schema::CarBaseId car = Seasons().GetFirstPremiumCar();
  server::CheatAdd(ToText(car));
  AwaitScreen("UnpackScreen");
  FinishUnboxing(world);
  server::BuyFunds("season_pass", schema::TCashType::Coin, 1);
  AwaitServer();
  SeasonsManager::ClaimSeasonPassLevelRewards(2, 0, {});  // its cell names all of it
  AwaitServer();
  // Checked before the second claim, so that the toast found below can only come from that one.
  EXPECT_FALSE(IsShown("ToastNotification.label"));
  SeasonsManager::ClaimSeasonPassLevelRewards(1, 1, {});
  AwaitServer();
  EXPECT_TRUE(TextOf("ToastNotification.label").ends_with(" 25")) << TextOf("ToastNotification.label");
}

// Covers both ways to run short of coins: the server refuses while the client still believes it
// can pay, and then the client itself knows.
TEST_F(RacePass, ARefusedPaymentLeavesThePopupUsableAndTooLittleMoneyLeadsToTheShop) {
  ClickTo("RacePassWidget.button", "SeasonsScreen");
  ClickTo("SeasonsScreenBarItem.buttonGet", "SeasonsBuyLevelPopup");
  server::CheatAdd("Coin", -Profile::Coins());  // the client hears of it only after the tap
  Click("SeasonsBuyLevelsPopupView.buyFewButton");
  AwaitServer();
  log.Take("");
  // The refused tap must leave the level as it was.
  EXPECT_EQ(Seasons().PassLevel(), 6);

  // By now the client knows the balance, so the same button leads to the shop, and the popup must
  // not remain in the stack.
  ClickTo("SeasonsBuyLevelsPopupView.buyFewButton", "ShopScreenWithTabs");
  EXPECT_FALSE(SeasonsBuyLevelPopup::InStack());
}

class RacePassInItsSecondWeek : public RacePass {
 protected:
  // Days count from 0, so day 7 is the first of the second week.
  EventCalendar calendar{7};
};

TEST_F(RacePassInItsSecondWeek, AnAdCompletesItsTaskAndOnlyStartedTrialsCanBeChosen) {
  ClickTo("SeasonTasksWidget.button", "SeasonsScreen");
  const int exp = Seasons().Progress().SeasonExp();
  WatchAd("SeasonTaskView.collectAdBtn");
  EXPECT_TRUE(FramesUntil([] { return IsShown("SeasonTaskView.rewardCollected"); }));
  EXPECT_EQ(Seasons().Progress().SeasonExp(), exp + 30);

  ClickTo("SeasonsScreenView.tabs.toggle[2]", "SeasonsScreen");
  // Kept as a reference, so each check in the loop reads the model as it is after the click.
  const auto& tasks = Stack().Top()->GetViewModel<SeasonsScreenModel>()->tasks;
  const auto colorOf = [](const std::string& tab) { return Find(tab)->Get<Image>()->color; };
  for (int i = 0; i < 4; i++) {
    const std::string tab = Format("SeasonsScreenTasksTrialTabToggle.background[{0}]", i);
    const Color before = colorOf(tab);
    ClickTo(tab, "SeasonsScreen");
    // Only the first two trials have started. Tab 0 is selected already, so its colour stays; tab
    // 1 becomes selected and changes; tabs 2 and 3 change nothing, and the selection remains at 1.
    EXPECT_EQ(tasks.selectedTrialId, tasks.trialTabs.at(std::min(i, 1)).id);
    EXPECT_EQ(colorOf(tab) == before, i != 1) << i;
  }
}

// Returning to the tasks has to give a usable screen within half a second, even though no answer
// can arrive. The earlier calls are finished first, so that only those of the return are held
// back.
TEST_F(RacePass, TheWayBackToTheTasksDoesntWaitForTheServer) {
  ClickTo("SeasonTasksWidget.button", "SeasonsScreen");
  ScreensByName::Push("ProfileScreen");
  AwaitScreen("ProfileScreen");
  AwaitServer();
  SetServerOnHold(true);
  PressBackKey();
  Pass(0.5f);
  EXPECT_TRUE(Stack().IsTop<SeasonsScreen>() && Stack().Top()->AcceptInput());
  SetServerOnHold(false);
  AwaitServer();
}

TEST_F(RacePass, ATrialIsClaimedOnceAndItsPremiumTaskLeadsToThePass) {
  // The race can only be ended with the id from the answer to its start, hence the nested call.
  // Last place with 20 takedowns completes the trial's task without a win.
  server::OfflineLeagueRaceStartEx().OnResult([](const schema::TStartLeagueRaceResponse& grant) {
    server::OfflineLeagueRaceEnd({.raceId = grant.raceId,
                                  .positionInTeam = 8,
                                  .totalPlayers = 8,
                                  .tasksResult = schema::TRaceTasksResult{.performTakedowns = 20}});
  });
  AwaitScreen("MessageBox");  // that tells of the race
  ClickTo("MessageBox.closeBtn", "LeaguesRewardScreen_V2");
  Pass(2);
  ClickTo("LeaguesRewardScreen_V2.btnNext", "LeagueScreenV4");
  // Leaves a single screen in the stack, the garage.
  Stack().PopScreen(Stack().ActiveScreenCount() - 1);
  AwaitScreen("GarageScreen");
  ClickTo("SeasonTasksWidget.button", "SeasonsScreen");
  ClickTo("SeasonsScreenView.tabs.toggle[2]", "SeasonsScreen");
  const int gears = Profile::Gears();
  // Two taps, but the 300 gears must come once.
  DoubleTap("SeasonTaskView.collectBtn[2]");  // for the takedowns
  AwaitScreen("SeasonsLevelUpPopup");
  EXPECT_EQ(Profile::Gears(), gears + 300);
  ClickTo("SeasonsLevelUpView.btnOk", "SeasonsScreen");

  // Without a pass this button leads to the offer; once the pass is bought, the same button plays
  // the ad.
  ClickTo("SeasonTaskView.collectAdBtn", "SeasonsTasksImproveRacePassPopup");
  ClickTo("SeasonsTasksImproveRacePassView.btnOk", "SeasonsPopupScreen");
  ClickTo("SeasonsPopupView.buyStandard", "SeasonsScreen");
  WatchAd("SeasonTaskView.collectAdBtn");
  AwaitScreen("SeasonsScreen");
  EXPECT_EQ(Find("SeasonTaskView.collectAdBtn")->GetInParents<SeasonTaskView>()->Model()->progressValue, 1);
}

// The exp lifts the player from level 6 to 22 in one go, which must give one popup. Two of those
// levels lie past the last regular one, 20, and pay 1000 gears each without a claim.
TEST_F(RacePass, ManyLevelsAreAnnouncedTogetherAndThosePastTheLastPayAtOnce) {
  const int gears = Profile::Gears();
  server::CheatAdd("SeasonExp#6000");
  AwaitScreen("SeasonsLevelUpPopup");
  EXPECT_EQ(Seasons().PassLevel(), 22);
  EXPECT_EQ(Profile::Gears(), gears + 2 * 1000);
  ScreensByName::Push("LeagueScreenV4");  // as a friend's late answer does
  Pass(1);
  // The popup was covered by the other screen and has to be there again after going back.
  PressBackKey();
  AwaitScreen("SeasonsLevelUpPopup");
  ClickTo("SeasonsLevelUpView.btnOk", "GarageScreen");
  Pass(1);
  ClickTo("RacePassWidget.button", "SeasonsScreen");
  // Index 2 * (21 - 1) = 40 comes right after the cells of 20 levels, so this is the first plus
  // cell, whose level is plusLevelIndex.
  ClickTo(Cell(21, Free), "SeasonsScreen");
  EXPECT_EQ(SeasonsScreen::SelectedReward(), std::pair(SeasonsScreenModel::plusLevelIndex, 0));
}

// The notice has to wait for its turn and for any message box on top.
TEST_F(RacePass, ANewSeasonIsAnnouncedOnceAndItsEndClosesTheScreen) {
  AutomaticPopups::SetOn(true);
  AutomaticPopups::TakeTurn("News");
  Profile::Client().featureLocks.Edit() &= ~(int(Feature::DailyLogin7) | int(Feature::Offers));
  Profile::Client().currentSeasonId = "An earlier season";
  Pass(3);
  EXPECT_TRUE(Stack().IsTop<GarageScreen>()) << "the news come first";
  AutomaticPopups::TakeTurn("RacePass");
  MessageBox::Open("Your race is over");
  Pass(3);
  EXPECT_TRUE(Stack().IsTop<MessageBox>()) << "the reward of a lost race follows";
  PressBackKey();
  AwaitScreen("SeasonsDescriptionPopupScreen");
  AutomaticPopups::SetOn(false);
  EXPECT_FALSE(Profile::Client().currentSeasonId == "An earlier season");
  Click("SeasonsDescriptionPopupView.selectOk");
  AwaitScreen("GarageScreen");
  Pass(3);
  ClickTo("RacePassWidget.button", "SeasonsScreen");

  // The season is changed first and the event raised after it, so that listeners see the new
  // state.
  Seasons().Progress().SetSeason("");
  SeasonsManager::onUpdateState.SafetyInvoke();
  AwaitScreen("GarageScreen");
  EXPECT_FALSE(IsShown("RacePassWidget.button"));
}

class RacePassOverMidnight : public RacePass {
 protected:
  EventCalendar calendar{26};  // two days before the season's end
};

TEST_F(RacePassOverMidnight, TheNoticeNamesTheSeasonsLastDay) {
  SeasonsDescriptionPopupModel notice;
  SeasonsDescriptionPopupHelper::UpdateModel(notice);
  // The season ends as day 28 begins, so its last day is 27, one day after the fixture's 26.
  EXPECT_TRUE(notice.timeActiveSeason.ends_with(
      CommonScreensManager::Instance()->GetShortDateText(UnbiasedTime::ToUnixSeconds() + secondsPerDay)))
      << notice.timeActiveSeason;
}

TEST_F(RacePassOverMidnight, ShowsTheNewTasksAndSellsNothingOfAnEndedSeason) {
  ClickTo("SeasonTasksWidget.button", "SeasonsScreen");
  ClickTo("SeasonsScreenView.tabs.toggle[0]", "SeasonsScreen");
  // Midnight passes while the pass tab is open, so going to the tasks has to fetch the new day's.
  calendar.MoveTo(27, std::chrono::seconds(1));
  ClickTo("SeasonsScreenView.tabs.toggle[1]", "SeasonsScreen");
  AwaitServer();
  EXPECT_TRUE(IsNewDayTimestamp(Profile::Server().dailyTasksState->refreshedTimestamp));

  ClickTo("SeasonsScreenView.tabs.toggle[0]", "SeasonsScreen");
  ClickTo("SeasonsScreenBarItem.buttonGet", "SeasonsBuyLevelPopup");
  const int coins = Profile::Coins();
  // The season ends under the open popup. The tap must bring a toast and no purchase; the server
  // is awaited before the coins are compared, so that a late charge would show.
  calendar.MoveTo(28);
  Find("SeasonsBuyLevelsPopupView.buyFewButton")->Get<Button>()->Click();  // before the next season is known
  AwaitScreen("SeasonsScreen");
  EXPECT_EQ(TextOf("ToastNotification.label"), "The season is over");
  AwaitServer();
  EXPECT_EQ(Profile::Coins(), coins);
}

}  // namespace
}  // namespace zr
