/*
 * Plays league races to their end through the game's own screens and checks the trophies and
 * rewards that follow, also when the game is killed or loses its server in between. Each test taps
 * controls by name and then waits, either for a screen or for a stretch of time, before it looks
 * at the result. Trophies are noted before a race and compared afterwards, so no test depends on
 * the number an account starts with. EndRaceUnseen runs a race by server calls alone, which leaves
 * a result that no screen has shown.
 */
#include "meta/inventory/inventory.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/league_progress_bar_service.h"
#include "meta/registry/services_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/matchmaking.h"
#include "server/calls/matchmaking_calls.h"
#include "server/calls/race_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/owned_car.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/screens/leagues/home/league_promotion_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/results/tests/results_test.h"

namespace zr {
namespace {

using LeagueRaces = ResultsTest;

TEST_F(LeagueRaces, WinsBringTrophiesAndTheDailyReward) {
  // Asks for the service at each use instead of keeping hold of one.
  const auto bar = [] { return ServicesManager::GetLeagueProgressBarService(); };
  const int cups = LeagueManager::Cups();
  ExampleRaces::SelectLeagueRace(schema::TRaceGoalType::RaceCup);
  LeagueScreenV4::OpenAsync();
  AwaitScreen("LeagueScreenV4");

  // Ends once the bar is full; the limit of four keeps the test finite if wins should not count.
  for (int race = 0; race < 4 && !bar()->IsCompleted(); ++race) {
    Click("LeagueScreenV4.playBtn");
    Pass(0.7f);
    if (BeforeRacePopup::InStack()) Click("BeforeRacePopup.raceBtn");
    Await(ExampleRaces::FinishLeagueRace(Outcome::Win));
    ASSERT_TRUE(IsShown("LeagueProgressBar.winsCountLabel"));
    // Read while the result is still up: the wins so far and those that this race adds.
    const int announced = bar()->CurrentWinsCount() + bar()->RaceIncrement();
    Click("LeagueSoloBottomView.nextButton");
    AwaitScreen("LeaguesRewardScreen_V2");
    Pass(2);
    Click("LeaguesRewardScreen_V2.btnNext");
    AwaitGarage();
    Pass(3);
    // The reward screen leads to the garage, but the next round taps the league page's play
    // button.
    Stack().PopScreenTo<LeagueScreenV4>();
    AwaitScreen("LeagueScreenV4");
    // The bar stops at its maximum: if that were 3, an announced 4 would have to read 3.
    EXPECT_EQ(bar()->CurrentWinsCount(), std::min(announced, bar()->MaxWinsCount()));
  }
  EXPECT_GT(LeagueManager::Cups(), cups);

  Click("LeagueProgressBar.btn");
  AwaitScreen("CarSelectScreen");
  Stack().GetScreen<CarSelectScreen>()->Select(Profile::Instance()->GetPlayerSelectedCar());
  AwaitScreen("ConversionPopup");
  const auto parts = [model = ToText(Profile::Instance()->GetPlayerSelectedCar()->ModelId())] {
    return Inventory::Instance()->upgradeParts.GetCount(model);
  };
  // Both are read before the conversion, as the checks below compare with the state before it.
  const int before = parts(), reward = bar()->GetRewardAmount();
  Click("ConversionPopup.btnConvert");
  ASSERT_TRUE(FramesUntil([] { return IsShown("ToastNotification.label"); }));
  // The space before the number matters: without it, a reward of 5 would also match a text that
  // ends in 15.
  EXPECT_TRUE(TextOf("ToastNotification.label").ends_with(" " + std::to_string(reward)));
  AwaitScreen("LeagueScreenV4");
  EXPECT_EQ(parts(), before + reward);
  EXPECT_TRUE(bar()->IsCollected());
  EXPECT_TRUE(IsShown("LeagueProgressBar.waitingContainer"));
}

constexpr float savingSeconds = 10;  // of the device's preferences

void EndRaceUnseen() {
  // The end needs the raceId from the answer to the start, so it is sent from within that answer.
  // The function itself returns without waiting for either.
  server::OfflineLeagueRaceStartEx().OnResult([](const schema::TStartLeagueRaceResponse& grant) {
    server::OfflineLeagueRaceEnd({.raceId = grant.raceId, .positionInTeam = 3, .totalPlayers = 8});
  });
}

// As if an earlier game had been killed in a race, which then went on without it.
TEST_F(LeagueRaces, AGameTellsHowTheRaceOfAnEarlierOneEnded) {
  EndRaceUnseen();
  AwaitScreen("MessageBox");
  // The 3 is the positionInTeam that EndRaceUnseen has sent.
  EXPECT_TRUE(TextOf("MessageBox.descLabel").ends_with(" 3 for trophies."));
  ClickTo("MessageBox.closeBtn", "LeaguesRewardScreen_V2");
  Pass(savingSeconds);
  // A fatal failure inside a helper leaves only the helper; the macro makes it end the test as
  // well.
  ASSERT_NO_FATAL_FAILURE(KillAndStartAgain());
  AwaitScreen("LeaguesRewardScreen_V2");  // the place is told only once
  Pass(2);
  ClickTo("LeaguesRewardScreen_V2.btnNext", "LeagueScreenV4");
  EXPECT_TRUE(
      LeagueManager::Instance()->GetLeagueSlotManager().GetCurrentRaceEvent());  // for its RACE button
}

TEST_F(LeagueRaces, ItsRewardIsThereAfterARestartOverTheResultAndLeadsToTheSameMode) {
  constexpr int mode = 2;
  const auto slots = []() -> LeagueSlotManager& { return LeagueManager::Instance()->GetLeagueSlotManager(); };
  slots().SelectSlot(mode);
  LeagueScreenV4::GoToMatch(false);
  Await(ExampleRaces::FinishLeagueRace(Outcome::Win));
  // Gives the preferences time to be stored before the game is killed.
  Pass(savingSeconds);
  ASSERT_NO_FATAL_FAILURE(KillAndStartAgain());
  AwaitScreen("LeaguesRewardScreen_V2");  // without a word about the place, which the result has shown
  Pass(2);
  ClickTo("LeaguesRewardScreen_V2.btnNext", "LeagueScreenV4");
  EXPECT_EQ(slots().GetSelectedSlot(), mode);
}

TEST_F(LeagueRaces, APlayerWhoLosesTheGameServerOverTheResultStillGetsItsReward) {
  const auto loseServer = [] { NetworkServiceManager::Instance()->DisconnectAndShowReconnectWindow(); };
  const int cups = LeagueManager::Cups();
  Await(ExampleRaces::RaceLeague(schema::TRaceGoalType::RaceCup_MP, Outcome::Win));
  loseServer();

  // The reward waits behind a popup when the server goes again.
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("GarageScreen"); }, 60));
  // Keeps the reward from opening when the server comes back, so that it is still owed at the
  // second loss.
  ScreensByName::Push("InboxPopup");
  AwaitServer();
  Pass(2);
  ASSERT_FALSE(ScreensByName::IsTop("LeaguesRewardScreen_V2"));
  loseServer();
  AwaitScreen("LeaguesRewardScreen_V2");
  Pass(1);
  EXPECT_GT(LeagueManager::Cups(), cups);
  // The label has to show the gain, not the total: from 100 to 130 trophies it reads +30.
  EXPECT_EQ(TextOf("LeaguesRewardScreenV2Header.trophiesLabel"),
            Format("+{0}", LeagueManager::Cups() - cups));
  ClickTo("LeaguesRewardScreen_V2.btnNext", "LeagueScreenV4");
  // Leaves time for a second reward screen to appear, which would then cover the page.
  Pass(3);
  EXPECT_TRUE(ScreensByName::IsTop("LeagueScreenV4"));
}

}  // namespace
}  // namespace zr
