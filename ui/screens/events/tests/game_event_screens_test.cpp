/*
 * Plays through the event screens as a player would, by tapping named controls, and compares the
 * labels, cards and balances that follow with values read beforehand. GameEventScreens adds
 * shortcuts for the championship and the reward cards to the results fixture; EndedChampionship
 * adds a calendar that can be moved past the week's end. Races are run through ExampleRaces, after
 * which the tests await the next screen or the server before they check. The order counts: a
 * balance has to be read before the step that changes it, and the card helpers look at whatever
 * screen is on top when they are called.
 */
#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/saves/local_saves.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "schema/find_record.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "sound/tests/sound_fixture.h"
#include "testing/event_calendar.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/events/common/event_goals.h"
#include "ui/screens/events/common/event_reward_item.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/events/list/events_list_item.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/events/result/event_race_task_item.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/results/examples/example_races.h"
#include "ui/screens/results/leaderboards/league_leaderboard_utility.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/top_bar/top_bar_layouts.h"

namespace zr {

namespace {

struct GameEventScreens : ResultsTest {
  static GameEventPtr Championship() { return GameEventsManager::Instance()->GetChampionshipEvent(); }
  static bool CanRace() { return Find("EventDetailsScreen.raceButton")->Get<Button>()->interactable; }
  // Collected anew from the top screen at each call. Await the expected screen first, or the cards
  // of the previous one are counted.
  static std::vector<Ref<EventRewardItem>> Cards() {
    return Stack().Top()->Object().GetAllInChildren<EventRewardItem>();
  }
  // The index follows the order of Cards(). A missing card makes at() throw, so the test fails
  // there instead of reading past the end.
  static std::string GoalOf(size_t card) {
    return Cards().at(card)->Object().Find("goalLabel")->Get<Label>()->PlainText();
  }

  // The car is chosen before the page opens, because the race button stays off for a car outside
  // the event's class limitation.
  void OpenChampionship() {
    Await(ExampleRaces::DriveCarOfClass(Championship()->ClassLimitation()));
    EventDetailsScreen::OpenChampionshipEvent();
    Pass(0.5f);
  }
  // Through the entry popup, if that has something to advise.
  void TapRace() {
    Click("EventDetailsScreen.raceButton");
    // With nothing to advise there is no popup, and the click below would look for a button that
    // doesn't exist.
    if (!BeforeRacePopup::IsActive()) return;
    Pass(0.5f);
    Click("BeforeRacePopup.raceBtn");
  }
};

TEST_F(GameEventScreens, TheFirstTapOnACardPaysOnceAndTheSecondOpensTheDetails) {
  const GameEventList events = GameEventsManager::Instance()->GetEventsHUB();
  // Needs a started event with rewards for being viewed among the hub's events; the result is
  // dereferenced without a check.
  const GameEventPtr event = *std::ranges::find_if(events, [](const GameEventPtr& candidate) {
    return candidate->IsStarted() && !candidate->EventPrefab()->rewardsOnView.empty();
  });
  // Read before the list opens, because opening it already pays.
  const int gears = Profile::Gears();
  // No tap happens yet: opening the list with the event's id is enough to have its card viewed and
  // the 100 gears paid.
  const Ref<EventsScrollList> row =
      EventsScreen::Open(event->Id())->Object().GetInChildren<EventsScrollList>();
  Pass(0.1f);
  AwaitServer();
  AwaitServer();
  EXPECT_EQ(Profile::Gears(), gears + 100);

  const auto card =
      *std::ranges::find(row->Items(), event->Id(), [](const auto& item) { return item->GameEvent()->Id(); });
  EXPECT_TRUE(card->IsViewed());
  // The card has been viewed by now, so this tap may only change the screen. A second payment
  // would show below as gears + 200.
  Tap(card->Get<AnchoredRect>()->ScreenRect().Center());
  AwaitScreen("EventDetailsScreen");
  EXPECT_EQ(EventDetailsScreen::SelectedGameEvent()->Id(), event->Id());
  EXPECT_EQ(Profile::Gears(), gears + 100);
  // One saved state for each event of the hub; looking at the same event twice must not leave a
  // second entry.
  EXPECT_EQ(LocalSaves::Saves().eventStates.events.size(), events.size());
}

TEST_F(GameEventScreens, AChampionshipsCardNamesNoPlaceBeforeTheFirstRace) {
  const auto& items = EventsScreen::Open()->Object().GetInChildren<EventsScrollList>()->Items();
  const auto card = *std::ranges::find(items, Championship()->Id(),
                                       [](const auto& item) { return item->GameEvent()->Id(); });
  // The label is found by its path below the card, so the labels of other cards can't be taken for
  // it.
  EXPECT_EQ(card->Object().Find("positionHolder/championshipLabel")->Get<Label>()->PlainText(), "N/A");
}

// The page of an event that is left by a link must not keep its event for the next one.
TEST_F(GameEventScreens, ALinkFromOneEventsPageLeadsToItsOwnEvent) {
  // Puts the championship's page on the stack first, so that the link has an older event to
  // replace.
  OpenChampionship();
  const GameEventList events = GameEventsManager::Instance()->GetEventsHUB();
  // Has to be another event than the championship, or a page that kept its old event would pass
  // unnoticed.
  const GameEventPtr other = *std::ranges::find_if(
      events, [](const GameEventPtr& event) { return event->IsStarted() && !event->IsChampionship(); });
  DeepLinkManager::OpenScreenAndScene("EventDetailsScreen", other);
  AwaitScreen("EventDetailsScreen");
  EXPECT_EQ(EventDetailsScreen::SelectedGameEvent()->Id(), other->Id());
  // Leaving by a link must also clear the selection, not just exchange it.
  DeepLinkManager::OpenScreenAndScene("GarageScreen");
  EXPECT_FALSE(EventDetailsScreen::SelectedGameEvent());
}

// The news lead from the leagues to an event, a car's missing parts from there to the campaign, and a friend to the leagues.
TEST_F(GameEventScreens, CarsAreCountedForThePageOnTopAndNotForTheOneBelow) {
  ScreensByName::Push("LeagueScreenV4");
  OpenChampionship();
  // With the event's page on top, its event is the one that cars are counted for.
  EXPECT_EQ(MenuSelection::Current().OpenEvent(), Championship());
  CarListScreen::OpenCommon();
  AwaitScreen("CarListScreen");
  // The car list opened from the event's page still serves that event, hence the layout with the
  // required and recommended car.
  EXPECT_EQ(TopBarLayoutSwitch::LayoutForScreens(), TopBarLayouts::RequiredAndRecommendedCar);
  CampaignRaceInfoPopUp::Open("chapter_1", "race_1_1");
  AwaitScreen("CampaignRaceInfoPopUp");
  // The event's page is still on the stack below the popup, but a campaign race is now what the
  // player looks at.
  EXPECT_FALSE(MenuSelection::Current().OpenEvent());
  PressBackKey();
  // This screen already lies below the event's page from the first step. Pushed again, it has to
  // hide the event as well.
  ScreensByName::Push("LeagueScreenV4");
  AwaitScreen("LeagueScreenV4");
  EXPECT_FALSE(MenuSelection::Current().OpenEvent());

  CampaignRaceInfoPopUp::Open("chapter_1", "race_1_1");
  AwaitScreen("CampaignRaceInfoPopUp");
  // The link drops the campaign race that the popup stood for, so the car list opened next has no
  // race to fit its top bar to.
  DeepLinkManager::OpenScreenAndScene("GarageScreen");
  CarListScreen::OpenCommon();
  AwaitScreen("CarListScreen");
  EXPECT_EQ(TopBarLayoutSwitch::LayoutForScreens(), TopBarLayouts::Default) << "no race asks any more";
}

TEST_F(GameEventScreens, AGoalNamesTheMoneyForPartsThatTheCarCantUse) {
  const auto goal = FindRecord(RemotePrefabsManager::Prefabs().gameEventGoals,
                               &schema::TGameEventRaceGoal::id, "sprint_top3");
  // A lambda, because the reward depends on the parts owned at that moment and is asked for before
  // and after the grant.
  const auto reward = [&] { return EventGoals::NextReward(*goal, *Championship()); };
  EXPECT_EQ(reward(), "Boxbolter#10");
  // With 999 more of the part the car has no use for another 10, so the goal names 50 gears
  // instead. The grant counts only once the server has answered.
  server::CheatAdd("Boxbolter#999");
  AwaitServer();
  EXPECT_EQ(reward(), "Gear#50");
}

TEST_F(GameEventScreens, AWinPaysWhatItsCardsShowAndLeadsBackToTheEvent) {
  OpenChampionship();
  // Kept from before the race, so that the ranks below are worked out for the car that drove it.
  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  CollectionsManager::Instance().Cars().ClaimCar(schema::CarModel::Slugward, {});  // raises all ranks
  AwaitServer();
  const std::string id = Championship()->Id();
  // Both are read before the race: the ticket is spent on entering, the coins arrive with the win.
  const int tickets = Tickets(), coins = Profile::Coins();
  TapRace();
  Await(ExampleRaces::FinishEventRace(Outcome::Win));
  EXPECT_EQ(TextOf("ResultScreenV6Event.timeLabel"), "Position: 1");
  const int ownRank = FindEntry(LeagueLeaderboardUtility::GetLeaderboard(),
                                &LeagueLeaderboardUtility::ItemData::isPlayer, true)
                          ->rank;
  // In the event a car is rated with the class recommendation, which gives another number than its
  // rank in the garage. The check below makes sure that the two really differ here, so that they
  // can't be confused.
  const int rankInEvent = RatingManager::GetRating(car->ModelId(), car->Level(), car->Stars(),
                                                   Championship()->ClassRecommendation());
  EXPECT_NE(rankInEvent, car->Rank());
  EXPECT_EQ(ownRank, rankInEvent + BonusManager::Instance().GetOverallBonusCarRankGain(car->BaseId()));
  // Proves that the collection bonus isn't zero; otherwise the equality above would hold even if
  // nobody added it.
  EXPECT_GT(ownRank, rankInEvent);
  EXPECT_EQ(Tickets(), tickets - 1);
  AwaitServer();
  Click("ResultScreenV6Event.nextBtn");
  AwaitScreen("EventsRaceRewardScreen");
  // Of the three goals the win reaches two, so one is left while three cards are shown.
  EXPECT_EQ(TextOf("EventsRaceRewardScreen.eventTasksCountLabel"), "Rewards left: 1");
  ASSERT_EQ(Cards().size(), 3u);
  // The open goal comes first, and its card still names what can be won.
  EXPECT_TRUE(GoalOf(0).ends_with("Still to win: 1x")) << GoalOf(0);
  // The amount on the card and the amount paid have to agree: 20 shown, 20 more coins in the
  // profile.
  EXPECT_EQ(TextOf("UIIconCurrency.countLabel"), "20");
  EXPECT_EQ(Profile::Coins(), coins + 20);
  // The championship's score is the player's race time, compared to within a thousandth of a
  // second.
  EXPECT_NEAR(Championship()->score, PlayerContext::Player().stoppedTime, 0.001f);

  WatchAd("WatchAdActionButton.actionButton");
  EXPECT_EQ(TextOf("WatchAdActionButton.actionButtonLabel"), "CLAIMED");
  Click("EventsRaceRewardScreen.nextBtn");
  AwaitScreen("EventDetailsScreen");
  EXPECT_EQ(EventDetailsScreen::SelectedGameEvent()->Id(), id);
  // The same two goals that the win reached are finished on the event's page too, and the open one
  // leads there as well.
  EXPECT_EQ(std::ranges::count_if(Cards(), [](const auto& card) { return card->IsFinished(); }), 2);
  EXPECT_FALSE(Cards().front()->IsFinished());
  // Back from the event must lead to the list of events, not to the results of the race.
  ScreenController::BackScreen();
  AwaitScreen("EventsScreen");
}

TEST_F(GameEventScreens, ACardPromisesTheCollectorsBonusOnlyWhereTheServerPaysIt) {
  // Each case holds an event, the index of a card with a material, and the count it must show
  // while the bonus is active. The tutorial's race is paid without the server's event, so its card
  // has to stay at 2.
  const std::tuple<GameEventPtr, int, const char*> cases[] = {
      {Championship(), 0, "8"},
      {GameEventsManager::Instance()->GetUpdatedActiveGameEvent("tutorial_event"), 1, "2"}};
  for (const auto& [event, card, count] : cases) {
    // Added before the page opens, so that the cards are filled with the bonus already in force.
    BonusManager::Instance().AddBonus({"ExtraBasicMaterials", 2});
    DeepLinkManager::OpenScreenAndScene("EventDetailsScreen", event);
    AwaitScreen("EventDetailsScreen");
    const auto material = Cards().at(size_t(card))->Object().Find("classMaterial")->Get<UIResourcesIcon>();
    EXPECT_EQ(material->CountLabel()->PlainText(), count) << event->Id();
    ScreenController::BackScreen();
  }
}

TEST_F(GameEventScreens, ThePrizesOfTheFirstEventAreNoLongerToBeWonOnceTheyAre) {
  const GameEventPtr event = GameEventsManager::Instance()->GetUpdatedActiveGameEvent("tutorial_event");
  DeepLinkManager::OpenScreenAndScene("EventDetailsScreen", event);
  AwaitScreen("EventDetailsScreen");
  TapRace();
  // Names the reward screen as the one to wait for: unlike the championship tests, this one clicks
  // through no ResultScreenV6Event.
  Await(ExampleRaces::FinishRace(Outcome::Win, "EventsRaceRewardScreen"));
  Frames(1);
  EXPECT_TRUE(Heard("game_win"));
  ASSERT_EQ(Cards().size(), 3u);
  // All three goals were reached by this one win, so no card may still offer its prize.
  for (size_t card = 0; card < 3; card++) EXPECT_EQ(GoalOf(card).find("Still to win"), std::string::npos);
}

TEST_F(GameEventScreens, AChampionshipWithoutOpenGoalsShowsThePrizeOfThePlaceAndCanBeRacedAgain) {
  // Takes the goals out of the way first; with an open one the screen would list goals instead of
  // the prize for the place.
  Await(ExampleRaces::CollectChampionshipGoals());
  Await(ExampleRaces::RaceChampionship(Outcome::Win));
  AwaitServer();
  Click("ResultScreenV6Event.nextBtn");
  AwaitScreen("EventsRaceRewardScreen");
  EXPECT_EQ(TextOf("EventsRaceRewardScreen.rewardsTitleLabel"), "Your reward when the event ends");
  // With no goals left to count, the same label tells the place.
  EXPECT_EQ(TextOf("EventsRaceRewardScreen.eventTasksCountLabel"), "Your place in the event: 1");
  // One card only, for the first place: 120 coins.
  ASSERT_EQ(Cards().size(), 1u);
  EXPECT_EQ(TextOf("UIIconCurrency.countLabel"), "120");
  // Racing again can still improve the time, so the button stays although no goal is open.
  EXPECT_TRUE(IsShown("EventsRaceRewardScreen.restartBtn"));
}

TEST_F(GameEventScreens, ALossRestartsForOneTicketDespiteADoubleTap) {
  Await(ExampleRaces::RaceChampionship(Outcome::Loss));
  Click("ResultScreenV6Event.nextBtn");
  // The buttons become usable only some time after the screen appears; a tap before that would
  // restart nothing.
  ASSERT_TRUE(
      FramesUntil([] { return Find("EventsRaceRewardScreen.nextBtn")->Get<Button>()->interactable; }));
  Frames(2);
  EXPECT_FALSE(IsShown("EventRewardItem.frame"));
  // After a loss the first card is neither framed nor fully opaque.
  EXPECT_LT(Cards().front()->Get<CanvasGroup>()->alpha, 1);
  const int tickets = Tickets();
  // Taken before the first tap, since that may already disable the button or change the screen,
  // and the second has to land on the same point.
  const Vec2 restart = NamedControls::TapPoint("EventsRaceRewardScreen.restartBtn");
  Tap(restart), Tap(restart);
  ASSERT_TRUE(FramesUntil([] { return IsShown("LoadingScreenCarInfo.rank"); }));
  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  const int rankInEvent = RatingManager::GetRating(car->ModelId(), car->Level(), car->Stars(),
                                                   Championship()->ClassRecommendation());
  EXPECT_NE(rankInEvent, car->Rank());
  // The loading screen must show the same rank as the leaderboard: the rating in the event plus
  // the collection bonus.
  EXPECT_EQ(TextOf("CarRankView.label"),
            std::to_string(rankInEvent + BonusManager::Instance().GetOverallBonusCarRankGain(car->BaseId())));
  // Waits for the race itself, so that a second charge from the double tap would have shown up by
  // the check of the tickets.
  ASSERT_TRUE(
      FramesUntil([] { return !LoadingSceneManager::IsLoading() && RaceEndController::IsGameStarted(); }));
  EXPECT_EQ(Tickets(), tickets - 1);
}

TEST_F(GameEventScreens, TheRaceButtonComesBackAfterARefusalAndStaysOffForTheWrongCar) {
  // A negative grant of the whole stock leaves exactly zero tickets, so the race must be refused.
  server::CheatAdd("Ticket", -Tickets());
  OpenChampionship();
  // Switches the cards to the prizes by place; the second card then stands for the second place.
  Click("EventDetailsScreen.posToggle");
  EXPECT_EQ(GoalOf(1), " 2nd place");
  EXPECT_EQ(TextOf("EventDetailsTitle.descriptionLabel"), "The fastest time of the week wins.");
  TapRace();
  AwaitScreen("FuelPopup");
  ScreenController::BackScreen();
  AwaitScreen("EventDetailsScreen");
  // The refused attempt must not leave the button switched off.
  EXPECT_TRUE(CanRace());

  ScreenController::BackScreen();
  using enum schema::CarClass;
  // Picks a class that surely breaks the limitation: Muscle if the event asks for Sport, otherwise
  // Sport.
  Await(ExampleRaces::DriveCarOfClass(Championship()->ClassLimitation() == Sport ? Muscle : Sport));
  EventDetailsScreen::OpenChampionshipEvent();
  Pass(0.2f);
  EXPECT_FALSE(CanRace());
}

struct EndedChampionship : GameEventScreens {
  // Opens the list of events as a side effect, so each call shows its current cards. The result is
  // a list of its own, not a view into the widget's items.
  static std::vector<Ref<EventsListItem>> ClosedCards() {
    const auto& items = EventsScreen::Open()->Object().GetInChildren<EventsScrollList>()->Items();
    std::vector<Ref<EventsListItem>> closed;
    std::ranges::copy_if(items, std::back_inserter(closed),
                         [](const auto& item) { return item->GameEvent()->IsFinished(); });
    return closed;
  }

  // Day 0 of that week; the tests move on to day 7, when this championship is over. Being a
  // member, it is set before the body of a test runs.
  EventCalendar calendar{0};  // a Monday, on which a week's championship begins
};

TEST_F(EndedChampionship, ItsCardPaysThePrizeOnceAndGoes) {
  // The calendar isn't moved here, so this call has to leave a finished event behind, which the
  // next check relies on.
  Await(ExampleRaces::WinChampionship());
  const auto closed = ClosedCards();
  ASSERT_EQ(closed.size(), 1u);
  Pass(0.2f);
  // Read after the closed card has been on screen for a moment: the prize belongs to the collect
  // button, not to the view.
  const int coins = Profile::Coins();
  // A finished event opens its prize letter instead of the event's page.
  Tap(closed[0]->Get<AnchoredRect>()->ScreenRect().Center());
  AwaitScreen("MailingScreen");
  EXPECT_TRUE(TextOf("MailingScreenEventTitle.placeLabel").ends_with(" 3"));
  ClickTo("MailingScreen.collectBtn", "EventsScreen");
  EXPECT_EQ(Profile::Coins(), coins + 60);  // for the third place, behind two AI drivers
  // Opens the list once more; a prize that has been collected leaves no card to tap again.
  EXPECT_TRUE(ClosedCards().empty());
}

TEST_F(EndedChampionship, IsNotOfferedAgainAfterARaceThatOutlastsIt) {
  Await(ExampleRaces::RaceChampionship(Outcome::Loss));
  // The week ends between the race and the reward screen, which therefore has to judge the event
  // anew when it opens.
  calendar.MoveTo(7);
  Click("ResultScreenV6Event.nextBtn");
  AwaitScreen("EventsRaceRewardScreen");
  EXPECT_FALSE(IsShown("EventsRaceRewardScreen.restartBtn"));
  // The goal was missed, but nothing can be won any more, so its card must not offer the prize.
  EXPECT_EQ(GoalOf(0).find("Still to win"), std::string::npos);
}

TEST_F(EndedChampionship, BelowTheAdviceForItsRaceItLeavesTheNextOneARace) {
  Await(ExampleRaces::FillBoxSlots());  // which the advice is about
  OpenChampionship();
  // Clicked directly and not through TapRace, which would close the popup before the calendar can
  // move.
  Click("EventDetailsScreen.raceButton");
  AwaitScreen("BeforeRacePopup");
  calendar.MoveTo(7);
  // The event's page takes itself off the stack while the popup above it stays open.
  ASSERT_TRUE(FramesUntil([] { return !EventDetailsScreen::InStack(); }));
  // The popup's button now stands for a race whose event is over. It must be refused, with exactly
  // one message in the log.
  Click("BeforeRacePopup.raceBtn");
  Pass(1);
  AwaitServer();
  EXPECT_EQ(log.Take("Can't start event race"), 1);

  // Nor does it limit the cars for other races.
  CarListService& cars = CarListService::Instance();
  cars.SetCondition({.raceMode = schema::TRaceMode::Event});
  // Had the ended event stayed selected, its class limitation would still rule out cars here.
  for (const Profile::CarPtr& car : Profile::Instance()->CarList())
    EXPECT_TRUE(cars.GetCarDescription(*car).isAvailable) << car->id;
  // Brings in the championship of the new week, for which the race button has to work again.
  NetworkServiceManager::Instance()->Sync();
  AwaitServer();
  OpenChampionship();
  EXPECT_TRUE(CanRace());
}

TEST(EventStatLine, ShowsExactHundredths) {
  // Hundredths are counted as whole numbers and scaled for display: 1234 at 0.01 reads 12.34. The
  // float product alone is not exact, so the text has to be rounded; zero shows no decimals, and a
  // factor of 1 leaves a whole number.
  const std::tuple<int, float, const char*> cases[] = {
      {5, 0.01f, "0.05"}, {1234, 0.01f, "12.34"}, {0, 0.01f, "0"}, {7, 1, "7"}};
  for (const auto& [value, factor, text] : cases)
    EXPECT_EQ(EventRaceRewardTaskItem::ValueText(value, factor), text);
}

}  // namespace

}  // namespace zr
