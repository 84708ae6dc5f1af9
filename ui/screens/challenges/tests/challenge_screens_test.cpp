/*
 * Walks through the challenge screens as a player would, and checks the view model helpers behind
 * them on made-up data. The walks go through races, results, ads and advice, and compare balances
 * worked out beforehand with those in the profile afterwards. The model tests only start the game
 * and then call the helpers directly. Within a walk, each step relies on the screen that the one
 * before it left open, so the order of taps and waits matters.
 */
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/upgrades/upgrade_manager.h"
#include "race/car/rating/rating_influence.h"
#include "schema/enumerations/common.h"
#include "schema/types/events.h"
#include "server/calls/race_calls.h"
#include "server/profile/owned_car.h"
#include "ui/screens/challenges/daily/daily_challenge_screen.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/challenges/weekly/rank_rewards_screens.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/results/tests/results_test.h"

namespace zr {
namespace {

class ChallengeScreens : public ResultsTest {
 protected:
  // Dismisses any advice, taps twice, and gets a slow answer.
  void Win(std::string_view raceButton, const std::string& resultScreen) {
    // The point is looked up once, so that the later taps land on the same spot whatever has
    // become of the button.
    const Vec2 point = NamedControls::TapPoint(raceButton);
    // With the answer held back, the second tap arrives while the first is still pending. The
    // callers then check the tickets, which shows that a double tap is charged only once.
    SetServerOnHold(true);
    Tap(point);
    // The first tap may have brought up advice instead of the race. Closing it and tapping again
    // keeps the number of taps that reach the race button at two.
    if (BeforeRacePopup::InStack()) {
      AwaitScreen("BeforeRacePopup");
      ScreenController::BackScreen();
      Pass(1);
      Tap(point);
    }
    Tap(point);
    Pass(1);
    SetServerOnHold(false);
    Await(ExampleRaces::FinishRace(Outcome::Win, resultScreen));
  }
};

TEST_F(ChallengeScreens, TheDailyChallengeIsRacedAndThenCompletedByAnAutoRace) {
  const DailyRacePtr first = DailyChallengeManager::Instance()->GetDefaultRace();
  Await(ExampleRaces::DriveCarOfClass(first->Class()));
  EventHUBScreen::ShowThroughDeepLink();
  AwaitScreen("EventHUBScreen");
  ClickTo("EventHUBItemView.button[0]", "DailyChallengeScreen");
  Pass(1);                                          // the difficulties glide into place
  Click("DailyChallangeDifficultyView.button[0]");  // the chosen one is in view
  Pass(1);
  Click("DailyChallangeDifficultyView.button[1]");  // still locked
  // Tapping the locked difficulty must not move the selection away from the default race.
  EXPECT_EQ(DailyChallengeScreen::SelectedDailyChallengeRace()->id, first->id);
  EXPECT_TRUE(IsShown("DailyChallengeView.lockedAutoRaceButton"));

  // The expected balance is fixed before the race, while the label still shows the price: 10
  // tickets and a price of 1 would have to leave 9.
  const int tickets = Tickets() - std::stoi(TextOf("DailyChallengeView.ticketsLabel"));
  Win("DailyChallengeView.raceButton", "DailyChallengeResultScreen");
  EXPECT_EQ(Tickets(), tickets);
  WatchAd("WatchAdActionButton.actionButton");
  Pass(2);
  ClickTo("DailyChallengeResultScreenWinView.tapToContinueButton", "DailyChallengeScreen");
  EXPECT_EQ(DailyChallengeScreen::SelectedDailyChallengeRace()->difficulty,
            schema::DailyChallengeDifficulty::Racer);  // which the win has opened

  Pass(1);
  // The win has moved the selection on to Racer, so the first difficulty has to be chosen again
  // for the auto race.
  Click("DailyChallangeDifficultyView.button[0]");
  // Read after the win and its ad, so that their gears don't count towards the auto race.
  const int gears = Profile::Gears();
  const int autoTickets = Profile::GetCashByType(schema::TCashType::AutoraceTicket) -
                          std::stoi(TextOf("DailyChallengeView.autoTicketsLabel"));
  ClickTo("DailyChallengeView.autoRaceButton", "RewardsScreen");
  EXPECT_EQ(Profile::GetCashByType(schema::TCashType::AutoraceTicket), autoTickets);
  Pass(1);
  WatchAd("WatchAdActionButton.actionButton");
  // The auto race and its ad together must bring 3 * 200 = 600 gears.
  EXPECT_EQ(Profile::Gears(), gears + 3 * 200);
  Pass(2);
  ClickTo("RewardsScreenView.collectBtn", "DailyChallengeScreen");
  NetworkServiceManager::Instance()->Sync();  // as after a lost connection
  AwaitScreen("DailyChallengeScreen");
  // The selection has to survive the sync, so the id is still that of the race read at the start.
  EXPECT_EQ(DailyChallengeScreen::SelectedDailyChallengeRace()->id, first->id);
}

TEST_F(ChallengeScreens, TheWeeklyChallengeIsRacedAndItsPointsShowOnTheWayBack) {
  const WeeklyChallengeManager& challenge = *WeeklyChallengeManager::Instance();
  Await(ExampleRaces::DriveCarOfTier(challenge.ActiveTier()));
  // On some days that car is new, and needs parts for its next level.
  server::CheatAdd(Format("{0}Basic#2", Profile::Instance()->GetPlayerSelectedCar()->data->carClass));
  AwaitServer();
  Ref<BaseScreen> opened;
  // The callback notes the top screen at the moment the link reports back. It must be the one
  // found after the wait, which shows that the callback doesn't run before the hub is on top.
  ScreenController::OpenThroughDeepLink(EventHUBScreen::ScreenType(),
                                        [&] { opened = ScreenController::Instance().Top(); });
  AwaitScreen("EventHUBScreen");
  EXPECT_EQ(opened, ScreenController::Instance().Top());
  ClickTo("EventHUBItemView.button[1]", "WeeklyChallengeScreen");

  // Both detours, to the list of cards and to the workshop, have to lead back to the weekly
  // challenge.
  ClickTo("RaceInfoPlayerCarView.changeCarButton", "CarListScreen");
  ScreenController::BackScreen();
  AwaitScreen("WeeklyChallengeScreen");
  ClickTo("RaceInfoPlayerCarView.upgradeButton", "UpgradeScreen");
  ClickTo("UpgradeScreenView.selectBtn", "WeeklyChallengeScreen");

  const int tickets = Tickets() - std::stoi(TextOf("WeeklyChallengeScreenView.ticketsLabel"));
  Win("WeeklyChallengeScreenView.raceButton", "WeeklyChallengeResultScreen");
  EXPECT_EQ(Tickets(), tickets);
  for (int step = 0; step < 2; step++) {
    Pass(1);
    Click("WeeklyChallengeResultView.btnTapArea");
  }
  Pass(4);  // the buttons are held back while the ad is on offer
  ClickTo("ChallengeResultButtonsView.nextBtn", "WeeklyChallengeScreen");

  Click("WeeklyChallengeScreenView.tabs.toggle[1]");
  EXPECT_TRUE(IsShown("WeeklyChallengeInstantRewardView.collectedLabel"));
  Click("WeeklyChallengeScreenView.tabs.toggle[2]");
  EXPECT_EQ(TextOf("WeeklyChallengeRankRewardsView.titleLabel"), "You are in the top 100%");
  Pass(0.1f);
  ClickTo("WeeklyChallengeRankRewardsView.button", "RankRewardsInfoScreen");
}

TEST_F(ChallengeScreens, TheWorkshopToWhichAdviceLeadsSelectsACarForTheChallenge) {
  // Makes advice due on the given screen, follows it to the workshop and expects the select button
  // to return to that same screen. The rank is taken by reference, because the assignment below
  // has to change the race itself.
  const auto followAdvice = [&](auto& recommendedRank, const std::string& screen,
                                const std::string& raceButton, const Notification<>& onUpdate) {
    const Profile::CarPtr car = Profile::Instance()->GetPlayerSelectedCar();
    // Adds each resource that the next level costs, so that the selected car's level-up can be
    // paid for.
    for (const auto& price : UpgradeManager::GetLevelUpPrice(car->ModelId(), car->Level()))
      server::CheatAdd(price.resourceIdCount);
    AwaitServer();
    // Asks for one more than the current calculation yields, say 301 for 300, so that the race
    // button leads to advice. It is set before the screen opens.
    recommendedRank = RatingInfluence::CalculateDeltaRating(0) + 1;
    ScreensByName::Push(screen);
    AwaitScreen(screen);
    Pass(1);
    UnbiasedTime::SetServerTime(UnbiasedTime::Now() + std::chrono::minutes(6));  // for the next advice
    ClickTo(raceButton, "BeforeRacePopup");
    // The update arrives while the advice is open, and must neither close it nor break its way to
    // the workshop.
    onUpdate.SafetyInvoke();  // as after a lost connection
    ClickTo("BeforeRacePopup.firstBtn", "UpgradeScreen");
    ClickTo("UpgradeScreenView.selectBtn", screen);
  };
  Await(ExampleRaces::DriveCarOfTier(WeeklyChallengeManager::Instance()->ActiveTier()));
  followAdvice(WeeklyChallengeManager::Instance()->TodayRace()->EventPrefab()->recommendedRank,
               "WeeklyChallengeScreen", "WeeklyChallengeScreenView.raceButton",
               WeeklyChallengeManager::onUpdateState);
  const DailyRacePtr race = DailyChallengeManager::Instance()->GetDefaultRace();
  Await(ExampleRaces::DriveCarOfClass(race->Class()));
  followAdvice(race->carLimitation.allowedCarRank, "DailyChallengeScreen", "DailyChallengeView.raceButton",
               DailyChallengeManager::onNewDay);

  // A friend's answer covers the list of cars with the party's page, which lets him change the car, too.
  ClickTo("RaceInfoPlayerCarView.changeCarButton", "CarListScreen");
  ScreensByName::Push("LeagueScreenV4");
  AwaitScreen("LeagueScreenV4");
  // The workshop now lies above the party's page, with the list of cars further down, so selecting
  // must return to the page and not to the list.
  UpgradeScreen::Open(server::CurrentCarBaseId());
  AwaitScreen("UpgradeScreen");
  ClickTo("UpgradeScreenView.selectBtn", "LeagueScreenV4");
}

using ChallengeModels = WorldTest;

TEST_F(ChallengeModels, TheBracketsEndWithThePlayersOwnPercentagesAndMarkOne) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  RankRewardsInfoViewModelHelper helper;
  helper.Init(std::make_shared<WeeklyChallengeScreenLocalization>());
  schema::TGameEventPrefab race;
  race.placeAbs = std::vector{1, 2, 100};
  race.placePercent = std::vector{10, 25, 50, 100};
  // The three places are listed in each case, followed by the percentages from the player's own
  // downwards. Place 500 of 1000 is 50%, which leaves 50 and 100, so 3 + 2 = 5 rows. Place 2 is
  // 0.2%, which keeps all four, so 3 + 4 = 7. Without players only the three places remain.
  const struct {
    int place, players;
    size_t rows;
    std::string own;
  } cases[] = {{500, 1000, 5, "You are in the top 50%"},
               {2, 1000, 7, "You are in 2nd place"},
               {3, 1000, 7, "You are in the top 100"},
               {0, 1000, 7, ""},
               {0, 0, 3, ""}};
  for (const auto& c : cases) {
    RankRewardsInfoViewModel model;
    helper.SetRankRewardItemModels(race, c.place, c.players, model);
    // Joins the titles of all marked rows, so a second marked row would make the text too long and
    // fail the case.
    std::string own;
    for (const auto& row : model.items) own += row.isPlayer ? row.title : "";
    EXPECT_EQ(model.items.size(), c.rows) << c.place;
    EXPECT_EQ(own, c.own);
  }
}

TEST_F(ChallengeModels, ADifficultyShowsTheSmallestCountOfEachGradeAndTheRangeOfTiers) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  // The factory counts are 5 and 2, of which 2 is the smallest; there is one advanced count and no
  // prototype, hence 2, 1, 0. Tiers 1, 3 and 2 form an unbroken run, which is written as a range.
  DifficultyViewModel row;
  DailyChallengeViewModelHelper::SetRewards(
      row, {"Tier1Factory#5", "Tier3Factory#2", "Tier2Advanced#1", "Gear#200"}, {});
  EXPECT_EQ(std::tuple(row.factoryBlueprintCount, row.advancedBlueprintCount, row.prototypeBlueprintCount),
            std::tuple(2, 1, 0));
  EXPECT_EQ(row.mayDrop, "Blueprints for tiers 1 to 3");
  row = {};
  // Tiers 4, 1 and 3 leave a gap at 2, so they are listed one by one, in ascending order.
  DailyChallengeViewModelHelper::SetRewards(row, {"Tier4Factory#1", "Tier1Factory#1", "Tier3Factory#1"}, {});
  EXPECT_EQ(row.mayDrop, "Blueprints for tiers 1, 3, 4");
}

}  // namespace
}  // namespace zr
