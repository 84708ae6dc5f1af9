/*
 * Plays the race modes from their entry page to their reward and checks that the profile gains
 * what the result screens show. The RaceModes helpers pick a fitting car, tap their way to a race
 * and finish it; a test reads the stock before the race, the labels on the result screen, and the
 * stock again afterwards. Other tests hold back or stop the server in between, to see that an
 * abandoned start costs nothing and a finished race is still paid. ClosedGame kills the game after
 * a race instead and compares the profile before it with the one after the restart.
 */
#include <algorithm>

#include "meta/achievements/achievement_mechanic.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/engine/unique_global_event.h"
#include "meta/inventory/inventory.h"
#include "meta/leagues/league_manager.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/modes/start_request.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "schema/types/economy.h"
#include "schema/types/events.h"
#include "server/profile/owned_car.h"
#include "sound/tests/sound_fixture.h"
#include "testing/event_calendar.h"
#include "ui/framework/popups/message_box.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/challenges/daily/daily_challenge_screen.h"
#include "ui/screens/challenges/weekly/weekly_challenge_screen.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/events/list/events_list_item.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/results/tests/results_test.h"

namespace zr {
namespace {

// Every mode from the garage's menu to its rewards and back, by taps alone. Only the race itself is cut short.
struct RaceModes : ResultsTest {
  // Keeps digits and minus signs only, so "+1,250" becomes 1250. A shortened label such as "1.5K"
  // would be read as 15, and one without a digit makes std::stoi throw.
  static int Number(std::string_view label) {
    std::string digits = TextOf(label);
    std::erase_if(digits, [](char letter) { return !std::isdigit(letter) && letter != '-'; });
    return std::stoi(digits);
  }

  static int Stock(std::string_view item) { return Inventory::Instance()->upgradeParts.GetCount(item); }

  // Through the entry popup, if that has something to advise.
  void Enter(std::string_view raceButton) {
    Click(raceButton);
    if (!ScreensByName::InStack("BeforeRacePopup")) return;
    AwaitScreen("BeforeRacePopup");
    Click("BeforeRacePopup.raceBtn");
  }

  void BackToTheMenu() {
    // Goes back at most four times, a second apart, and stops early in the garage; a deeper path
    // fails the check after the loop.
    for (int tap = 0; tap < 4 && !ScreensByName::IsTop("GarageScreen"); ++tap) {
      ScreenController::BackScreen();
      Pass(1);
    }
    EXPECT_TRUE(ScreensByName::IsTop("GarageScreen"));
  }

  void WinInTheLeague(schema::TRaceGoalType goal, const std::string& nextButton) {
    ExampleRaces::SelectLeagueRace(goal);
    ClickTo("LeaguesButtonUnlockedView.button", "LeagueModeScreen");
    // The first tap may collect a gift, and the second another one when the hour turns: there is a new race then.
    for (int tap = 0; tap < 3 && !ScreensByName::IsTop("LeagueScreenV4"); ++tap) {
      Pass(2);
      Click("LeagueModeView.button");
      AwaitServer();
    }
    AwaitScreen("LeagueScreenV4");
    // Read after the gifts are collected, since those might bring boxes too, and before the race,
    // so that the two differences at the end come from the race alone.
    const int cups = LeagueManager::Cups(), boxes = LootboxStatus::GetFilledSlotsCount();
    Enter("LeagueScreenV4.playBtn");
    Await(ExampleRaces::FinishLeagueRace(Outcome::Win));
    ClickTo(nextButton, "LeaguesRewardScreen_V2");
    Pass(2);
    const int shown = Number("LeaguesRewardScreenV2Header.trophiesLabel");
    // With nothing shown, the sum below would hold even if no cups came in. For 100 cups and 30
    // shown, there must be 130 in the end.
    EXPECT_GT(shown, 0);
    EXPECT_TRUE(IsShown("LeaguesRewardScreen_V2.lootboxIcon"));
    Click("LeaguesRewardScreen_V2.btnNext");
    AwaitGarage();
    EXPECT_EQ(LeagueManager::Cups(), cups + shown);
    EXPECT_EQ(LootboxStatus::GetFilledSlotsCount(), boxes + 1);
  }

  void EnterDailyChallenge() {
    Await(ExampleRaces::DriveCarOfClass(DailyChallengeManager::Instance()->GetDefaultRace()->Class()));
    ClickTo("ChallengesButtonView.button", "EventHUBScreen");
    ClickTo("EventHUBView.dailyChalenge", "DailyChallengeScreen");
    Pass(1);
    Enter("DailyChallengeView.raceButton");
  }

  void EnterWeeklyChallenge() {
    Await(ExampleRaces::DriveCarOfTier(WeeklyChallengeManager::Instance()->ActiveTier()));
    ClickTo("ChallengesButtonView.button", "EventHUBScreen");
    ClickTo("EventHUBView.weeklyChalenge", "WeeklyChallengeScreen");
    Enter("WeeklyChallengeScreenView.raceButton");
  }

  // The news lead to the game events, with the championship in the middle. It asks for another class each week.
  void EnterChampionship() {
    Await(ExampleRaces::DriveCarOfClass(
        GameEventsManager::Instance()->GetChampionshipEvent()->ClassLimitation()));
    ClickTo("InboxButtonView.button", "InboxPopup");
    Click("InboxPopup.tabNews");
    Pass(1);
    ClickTo("WebArticleView.link[2]", "EventsScreen");
    const auto& cards = Stack().Top()->Object().GetInChildren<EventsScrollList>()->Items();
    // The card is found by its event, not by its place in the list, and then tapped at its centre.
    // The list must hold a championship, as the result of the search is used at once.
    const Ref<EventsListItem> card =
        *std::ranges::find_if(cards, [](const auto& item) { return item->GameEvent()->IsChampionship(); });
    for (int tap = 0; tap < 2 && ScreensByName::IsTop("EventsScreen"); ++tap) {  // the first may unwrap it
      Tap(card->Get<AnchoredRect>()->ScreenRect().Center());
      AwaitServer();
    }
    AwaitScreen("EventDetailsScreen");
    Enter("EventDetailsScreen.raceButton");
  }

  // The report of a win finds no server, which comes back a little later.
  void LoseTheReportOfAWin() {
    // ASSERT leaves just this helper, so its callers wrap the call in ASSERT_NO_FATAL_FAILURE to
    // stop as well.
    ASSERT_TRUE(
        FramesUntil([] { return !LoadingSceneManager::IsLoading() && RaceEndController::IsGameStarted(); }));
    // Lets the calls of the start get through first, so that the stopped server hits the report
    // and nothing earlier.
    AwaitServer();
    for (const char* noise : {"call failed", "request failed", "onnect"}) log.Allow(noise);
    StopServer();
    const int finishes = CountedFinishes();
    RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), true);
    ASSERT_NO_FATAL_FAILURE(AwaitGarage());
    // The finish has to be counted although the server is away. The ten seconds below give the
    // game time to connect again and deliver the report.
    EXPECT_EQ(CountedFinishes(), finishes + 1);
    StartServer();
    Pass(10);
    AwaitScreen("GarageScreen");
  }
};

TEST_F(RaceModes, LeagueSolo) {
  WinInTheLeague(schema::TRaceGoalType::RaceCup, "LeagueSoloBottomView.nextButton");
}

TEST_F(RaceModes, LeagueTeam) {
  WinInTheLeague(schema::TRaceGoalType::RaceCup_MP, "LeagueTeamBottomView.nextButton");
}

TEST_F(RaceModes, DailyChallenge) {
  EnterDailyChallenge();
  const int gears = Profile::Gears();
  // The material depends on the class of the chosen car: Sport gives SportBasic. It has to be read
  // after the entry, which may have changed the car.
  const std::string material = ToText(Profile::Instance()->GetPlayerSelectedCar()->data->carClass) + "Basic";
  const int materials = Stock(material);
  Await(ExampleRaces::FinishRace(Outcome::Win, "DailyChallengeResultScreen"));
  Pass(4);
  const int shownGears = Number("UIIconCurrency.countLabel"),
            shownMaterials = Number("UIResourcesIcon.countLabel");
  ClickTo("WatchAdActionButton.cancelButton", "DailyChallengeScreen");
  EXPECT_EQ(Profile::Gears(), gears + shownGears);
  EXPECT_EQ(Stock(material), materials + shownMaterials);
  BackToTheMenu();
}

TEST_F(RaceModes, WeeklyChallenge) {
  EnterWeeklyChallenge();
  const int gears = Profile::Gears();
  Await(ExampleRaces::FinishRace(Outcome::Win, "WeeklyChallengeResultScreen"));
  Pass(1);
  const int shownPoints = Number("WeeklyChallengeResultScoreView.totalPointsLabel");
  // The result comes in two steps, points first and gears after a tap, so each label must be read
  // before the tap that leaves it.
  Click("WeeklyChallengeResultView.btnTapArea");
  Pass(1);
  const int shownGears = Number("UIIconCurrency.countLabel");
  Click("WeeklyChallengeResultView.btnTapArea");
  Pass(4);  // the buttons are held back while the ad is on offer
  ClickTo("ChallengeResultButtonsView.nextBtn", "WeeklyChallengeScreen");
  // The label shows the total rather than a gain, so it is compared as it is, whereas the gears
  // need the earlier amount.
  EXPECT_EQ(WeeklyChallengeManager::Instance()->TotalPoints(), shownPoints);
  EXPECT_EQ(Profile::Gears(), gears + shownGears);
  BackToTheMenu();
}

// He goes back, or to another page, and then races after all.
TEST_F(RaceModes, WhoeverLeavesThePageBeforeTheAnswerKeepsHisTickets) {
  const auto openChampionship = [this] {
    Await(ExampleRaces::DriveCarOfClass(
        GameEventsManager::Instance()->GetChampionshipEvent()->ClassLimitation()));
    EventDetailsScreen::OpenChampionshipEvent();
  };
  // Each page brings its way in, the screen to wait for and the button that starts its race. Where
  // a class or tier is asked for, the fitting car is chosen first.
  const struct {
    std::function<void()> open;
    std::string screen, raceButton;
  } pages[] = {
      {[] { CampaignMainScreen::OpenRace("race_3_1", true); }, "CampaignRaceInfoPopUp",
       "CampaignRaceInfoPopUpView.raceButton"},
      {[this] {
         Await(ExampleRaces::DriveCarOfClass(DailyChallengeManager::Instance()->GetDefaultRace()->Class()));
         DailyChallengeScreen::OpenAsync();
       },
       "DailyChallengeScreen", "DailyChallengeView.raceButton"},
      {[this] {
         Await(ExampleRaces::DriveCarOfTier(WeeklyChallengeManager::Instance()->ActiveTier()));
         WeeklyChallengeScreen::Open();
       },
       "WeeklyChallengeScreen", "WeeklyChallengeScreenView.raceButton"},
      {openChampionship, "EventDetailsScreen", "EventDetailsScreen.raceButton"},
  };
  server::CheatAdd("Ticket#20");
  AwaitServer();
  // Four ways to leave while the start is still awaited. The last one lets the wait popup come up
  // and then presses the page's own button below it: the campaign page is a popup with a close
  // button, the others use the bar at the top.
  const struct {
    std::string name;
    std::function<void()> leave;
    bool isOverPopup = false;
  } exits[] = {
      {"back", [this] { PressBackKey(); }},
      {"back to a popup", [] { Stack().PopScreen(); }, true},
      {"a link", [] { EventsScreen::Show(); }},
      {"back below the wait popup", [this] {
         Pass(0.7f);
         const bool isPopup = ScreensByName::InStack("CampaignRaceInfoPopUp");
         Click(isPopup ? "CampaignRaceInfoPopUpView.closeButton" : "WidgetsTopInfoController.btnBack");
       }}};
  // Four pages times four exits make sixteen rounds, each of which must end in the garage for the
  // next one to start from.
  for (const auto& page : pages)
    for (const auto& exit : exits) {
      SCOPED_TRACE(page.screen + ", " + exit.name);
      // Opened before the page so that it lies below it and becomes the top screen once the page
      // is popped.
      if (exit.isOverPopup) MessageBox::Open("Go there");
      page.open();
      AwaitScreen(page.screen);
      Pass(1);
      const int tickets = Tickets();  // a car for the day's race may have brought a level with some
      SetServerOnHold(true);
      Enter(page.raceButton);
      ASSERT_TRUE(FramesUntil([] { return StartRequest::Current().IsAwaited(); }));
      exit.leave();
      // The screen he lands on has to take input while the answer is still out; the wait may not
      // block it.
      EXPECT_TRUE(FramesUntil([] { return Stack().Top()->AcceptInput(); }, 2)) << "before the answer";
      // Now the late answer arrives. It must neither load a race nor cost a ticket.
      SetServerOnHold(false);
      AwaitServer();
      EXPECT_FALSE(LoadingSceneManager::IsLoading());
      EXPECT_EQ(Tickets(), tickets);
      BackToTheMenu();
    }
  // The counterpart to the rounds above: a start that is not abandoned does cost tickets, so the
  // equal counts there are no accident.
  openChampionship();
  AwaitScreen("EventDetailsScreen");
  const int tickets = Tickets();
  Enter("EventDetailsScreen.raceButton");
  Await(ExampleRaces::FinishEventRace(Outcome::Win));
  EXPECT_LT(Tickets(), tickets);
}

TEST_F(RaceModes, GameEvent) {
  EnterChampionship();
  const schema::CarClass carClass = GameEventsManager::Instance()->GetChampionshipEvent()->ClassLimitation();
  const std::string material = ToText(carClass) + "Basic";
  const int coins = Profile::Coins(), materials = Stock(material);
  Await(ExampleRaces::FinishEventRace(Outcome::Win));
  ClickTo("ResultScreenV6Event.nextBtn", "EventsRaceRewardScreen");
  Pass(4);
  const int shownCoins = Number("UIIconCurrency.countLabel"),
            shownMaterials = Number("UIResourcesIcon.countLabel");
  ClickTo("EventsRaceRewardScreen.nextBtn", "EventDetailsScreen");
  EXPECT_EQ(Profile::Coins(), coins + shownCoins);
  EXPECT_EQ(Stock(material), materials + shownMaterials);
  BackToTheMenu();
}

TEST_F(RaceModes, ADailyChallengeWhoseReportFindsNoServerIsPaidWhenThatIsBack) {
  EnterDailyChallenge();
  const int gears = Profile::Gears();
  ASSERT_NO_FATAL_FAILURE(LoseTheReportOfAWin());
  const int paid = Profile::Gears();
  EXPECT_GT(paid, gears);

  // A second race shows that the late payment came once. With 500 gears at first, 560 after the
  // lost report and 60 shown now, 620 must be there; paying the first race again would break the
  // sum.
  EnterDailyChallenge();
  Await(ExampleRaces::FinishRace(Outcome::Win, "DailyChallengeResultScreen"));
  Pass(2);
  EXPECT_EQ(Profile::Gears(), paid + Number("UIIconCurrency.countLabel"));
}

TEST_F(RaceModes, SoIsAWeeklyChallengeAndAnEvent) {
  EnterWeeklyChallenge();
  ASSERT_NO_FATAL_FAILURE(LoseTheReportOfAWin());
  EXPECT_GT(WeeklyChallengeManager::Instance()->TotalPoints(), 0);

  EnterChampionship();
  const int coins = Profile::Coins();
  ASSERT_NO_FATAL_FAILURE(LoseTheReportOfAWin());
  EXPECT_GT(Profile::Coins(), coins);
}

struct ClosedGame : ResultsTest {
  void SetUp() override {
    ASSERT_NO_FATAL_FAILURE(ResultsTest::SetUp());
    Bingo().Stop();  // its task for money was done at once
    Bingo().Update();
  }

  // Fetched afresh on each call, as the test restarts the game and an object from before that must
  // not be kept.
  static GlobalEventBingo& Bingo() { return GlobalEventManager::GlobalEvents().FirstActiveEvent()->Bingo(); }
  static int Races() { return Profile::Server().totalCompletedRaces; }
  // Adds up all currencies, because the modes pay in different ones and the test asks just whether
  // something came in.
  static int64_t Money() {
    int64_t sum = 0;
    for (const auto& [type, amount] : *Profile::Server().fund->values) sum += amount;
    return sum;
  }
  static int BingoProgress() {
    int sum = 0;
    for (const auto& task : Bingo().Tasks()) sum += task->Current();
    return sum;
  }

  // Built together with the fixture object, so the winter date already holds when SetUp runs. The
  // limited-time race below looks for an event of that season.
  EventCalendar calendar{EventCalendar::winterStarts};
};

TEST_F(ClosedGame, ARaceCountsOnceItsResultIsShown) {
  using Goal = schema::TRaceGoalType;
  // Each entry prepares and starts its race only when race is called, which happens after the
  // earlier amounts are read. The routine it returns then brings the race to its result.
  const struct {
    const char* name;
    std::function<Routine()> race;
  } kinds[] = {
      {"league", [] { return ExampleRaces::RaceLeague(Goal::RaceCup, Outcome::Win); }},
      {"league in teams", [] { return ExampleRaces::RaceLeague(Goal::RaceCup_MP, Outcome::Win); }},
      {"daily challenge", [] { return ExampleRaces::RaceDailyChallenge(Outcome::Win); }},
      {"campaign",
       [] {
         CampaignManager& campaign = *CampaignManager::Instance();
         const CampaignRacePtr race = campaign.GetActiveRaceById("race_3_1");
         CampaignMainScreen::SelectCarForRace(race);
         campaign.StartRace(race);
         return ExampleRaces::FinishRace(Outcome::Win, "CampaignResultScreen");
       }},
      {"weekly challenge", [] { return ExampleRaces::RaceWeeklyChallenge(Outcome::Win); }},
      {"game event", [] { return ExampleRaces::RaceChampionship(Outcome::Win); }},
      {"limited-time event",
       [] {
         GameEventsManager& events = *GameEventsManager::Instance();
         events.TryToStartRace(*std::ranges::find_if(events.EventsList(), [](const GameEventPtr& event) {
           return event->Id().starts_with("winter_race");
         }));
         return ExampleRaces::FinishEventRace(Outcome::Win);
       }},
  };
  for (const auto& kind : kinds) {
    SCOPED_TRACE(kind.name);
    const int races = Races();
    const int64_t money = Money();
    const int finishes = CountedFinishes();
    Await(kind.race());
    EXPECT_EQ(CountedFinishes(), finishes + 1);
    Frames(1);
    EXPECT_TRUE(Heard("game_win"));
    // Read after the result is shown and before the game is killed: progress made by then must
    // survive the restart. It may be higher afterwards, hence the weaker comparison.
    const int progress = BingoProgress();
    ASSERT_NO_FATAL_FAILURE(KillAndStartAgain());
    EXPECT_EQ(Races(), races + 1);
    EXPECT_GT(Money(), money);
    EXPECT_GE(BingoProgress(), progress);
  }

  // The opposite case: killed more than a second into the race, with no result yet, the game may
  // count neither a race nor money.
  const int races = Races();
  const int64_t money = Money();
  LeagueScreenV4::GoToMatch(false);
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::RaceTime() > 1; }));
  ASSERT_NO_FATAL_FAILURE(KillAndStartAgain());
  EXPECT_EQ(Races(), races) << "it was not over";
  EXPECT_EQ(Money(), money);
}

}  // namespace
}  // namespace zr
