/*
 * Plays the winter event and the seasonal event through the game's own screens, while a test
 * calendar moves from day to day. A test picks its first day with StartOn, which sets the clock
 * before the game starts, and then moves on either by the clock alone or by the clock and a login.
 * What the player would see is read from the named controls. The client's profile, and at times
 * the server's, is written directly to set up bingo cards and states that would take long to
 * reach. Clicks only send requests, so the helpers let the server answer before a test looks at
 * the result.
 */
#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "graphics/track_fx/snow/snowflakes.h"
#include "meta/achievements/achievement_mechanic.h"
#include "meta/events/additional_stuffing_for_unique_events.h"
#include "meta/events/game_events_manager.h"
#include "meta/features/features_locker.h"
#include "meta/global_events/bazaar/halloween_bazaar.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/bingo/seasonal_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "schema/records.h"
#include "schema/types/achievements.h"
#include "schema/types/cars.h"
#include "schema/types/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/seasonal_event.h"
#include "server/calls/developer_calls.h"
#include "server/calls/event_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "testing/event_calendar.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/events/list/events_list_item.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/global_events/bingo/bingo_view.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"
#include "ui/screens/global_events/widgets/event_daily_rewards.h"
#include "ui/screens/global_events/widgets/event_shortcuts.h"
#include "ui/screens/results/examples/example_races.h"
#include "ui/tests/screen_driver.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {
namespace {

struct EventHub : ScreenTest {
  // The cheat strings name the same currencies in lower case: "christmax2019_utokens#3" would give
  // three snow tokens, and "christmax2019_cdecos#5" gives five bells.
  static constexpr auto winter = schema::GlobalEvent::Christmas2019;
  static constexpr auto snowTokens = schema::TGECurrency::Christmax2019_UTokens;
  static constexpr auto bells = schema::TGECurrency::Christmax2019_CDecos;

  // Works only while the winter event exists in the game: GetEvent gives null before that, and the
  // result is used unchecked. The test of the lost call waits for exactly this before it goes on.
  static GlobalEventBingo& WinterBingo() {
    return GlobalEventManager::GlobalEvents().GetEvent(winter)->Bingo();
  }
  // A control that isn't there counts as not shown, so an expected false holds both for a hidden
  // control and for a screen that is closed.
  static bool IsShown(std::string_view control) {
    return Find(control) && Find(control)->IsActiveInHierarchy();
  }
  // Unlike IsShown, this needs the label to exist, as the result of Find is used unchecked.
  static std::string TextOf(std::string_view label) { return Find(label)->Get<Label>()->PlainText(); }
  // The decoration is looked up by name even while it is switched off, so it has to be in the hall
  // in either state.
  static bool IsDressed(const char* dressing) { return Hall().Find(dressing)->IsActive(); }
  // Only for scenes with a root object called "Hall". The search result is dereferenced without a
  // check for the end, so don't call this during a race.
  static SceneObject& Hall() {
    return **std::ranges::find(World::Current().ActiveScene().Roots(), "Hall", &SceneObject::name);
  }

  // One league win is missing for the top row.
  static schema::AchievementProfile CardBeforeBingo(const std::string& prefix) {
    schema::AchievementProfile card;
    // The order is the order of the cells, so the index in this list is the cell's number on the
    // board. One won league race brings the first three to their goals: 2 + 1 = 3 races, 2 + 1 = 3
    // wins, 1 + 1 = 2 league wins. The same race also moves cell 3 from 0 to 1, which isn't enough
    // to finish it.
    for (const auto& [id, current] : {std::pair{"league_3", 2},
                                      {"wins_3", 2},
                                      {"league_wins_2", 1},
                                      {"league_3", 0},
                                      {"boxes_1", 0},
                                      {"air_10", 0},
                                      {"drifts_3", 0},
                                      {"flashes_3", 0},
                                      {"triples_2", 0}})
      card.achievementStates.Edit().push_back(std::make_shared<schema::AchievementState>(
          schema::AchievementState{.id = prefix + id, .current = current}));
    return card;
  }

  static void LoadWinterCard(const schema::AchievementProfile& card) {
    // The board has to stop before its card is exchanged, and Init then builds the tasks from the
    // profile. Only the client's profile is written here. A test that needs the card on the server
    // as well has to save it.
    WinterBingo().Stop();
    Profile::Client().GEBingoTasks.Edit()[winter] = std::make_shared<schema::AchievementProfile>(card);
    WinterBingo().Init();
  }

  void StartOn(int day) {
    // The clock must be set before the game starts, so that its first login already falls on the
    // wanted day.
    calendar.emplace(day);
    ASSERT_NO_FATAL_FAILURE(StartMidGame());
    BackToMenu();
  }
  void Settle() {
    // Without this pause the wait could end at once, before a tap has led to a request. The pause
    // after the wait gives the screens time to take in the answer.
    Pass(0.6f);
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    Pass(0.6f);
  }
  void Press(std::string_view control) {
    Click(control);
    Settle();
  }
  void PressTwice(std::string_view control) {
    // The point is taken once, before the first tap, so the second tap lands on the same place
    // even if the first has already changed the page. The tests use this to show that a reward is
    // paid only once.
    const Vec2 point = NamedControls::TapPoint(control);
    Tap(point), Tap(point);
    Settle();
  }
  void BackToMenu() {
    if (!Stack().IsTop<GarageScreen>()) Stack().PopScreenTo<GarageScreen>();
    Settle();
  }
  // Only turns the clock. The game has to notice the new day by itself, as on a device that was
  // left open; LogInOn is the one that also fetches from the server.
  void MoveTo(int day) {
    calendar->MoveTo(day);
    Settle();
  }
  // The configuration reaches a week ahead, so a test that goes further has to fetch it on the way.
  void LogInOn(int day) {
    // The clock goes first, so that what the login fetches belongs to the new day.
    calendar->MoveTo(day);
    NetworkServiceManager::Instance()->Sync();
    Settle();
  }
  // Automatic popups are on only while the main menu is made, so that offers and news stay away.
  void EnterGarageAnew(bool withAutomaticPopups = false) {
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    // The old main menu has to be gone first, or the next wait would find it still in the stack
    // and end before the new one is made.
    ASSERT_TRUE(FramesUntil([] { return !GarageScreen::InStack(); }));
    AutomaticPopups::SetOn(withAutomaticPopups);
    ASSERT_TRUE(FramesUntil(GarageScreen::InStack));
    AutomaticPopups::SetOn(false);
    // The popups are off again by now, though loading may go on. What the switch let through has
    // already been opened.
    ASSERT_TRUE(FramesUntil([] { return !LoadingSceneManager::IsLoading() && GarageScreen::InStack(); }));
    Settle();
  }
  void WinLeagueRace() {
    const Routine race = CoroutineStarter::StartCoroutine(
        ExampleRaces::RaceLeague(schema::TRaceGoalType::RaceCup, ExampleRaces::Outcome::Win));
    // The race is played to its end by a coroutine, and gets its own limit. Afterwards the garage
    // is loaded anew and the menu brought to the top, so callers continue from there.
    ASSERT_TRUE(FramesUntil([&] { return !race.IsRunning(); }, 120));
    Settle();
    EnterGarageAnew();
    BackToMenu();
  }

  // Empty until StartOn has chosen the day, so MoveTo and LogInOn must not come before it. The
  // last test leaves it empty on purpose, to play on a day without events.
  std::optional<EventCalendar> calendar;
};

TEST_F(EventHub, ANewPlayerMeetsTheEventOnTheSecondDay) {
  StartOn(EventCalendar::winterStarts);
  EXPECT_TRUE(IsShown("UIGlobalEventButton.button"));
  EXPECT_TRUE(IsDressed("winter"));
  // Clearing the bit locks the daily rewards again, as for a player who hasn't got that far. The
  // event's button and decorations depend on it, and the garage is made anew to show the change.
  Profile::Client().featureLocks.Edit() &= ~int32_t(Feature::DailyRewards);
  EnterGarageAnew();
  EXPECT_FALSE(IsShown("UIGlobalEventButton.button"));
  EXPECT_FALSE(IsDressed("winter"));
}

// Follows one round from its announcement to the exchange of what is left, and on into the next
// round. The steps build on each other: the 3 tokens and 5 bells gathered at the start are what
// the end converts.
TEST_F(EventHub, AnEventIsAnnouncedRunsSellsAndEndsInOneExchange) {
  StartOn(EventCalendar::winterAnnounced);
  EXPECT_TRUE(TextOf("UIGlobalEventButton.timeLeft").starts_with("Starts:"));
  EXPECT_FALSE(IsShown("HalloweenIconButton.button"));
  // An event that is only announced shows its countdown, but pressing the button must not open the
  // hub.
  Press("UIGlobalEventButton.button");
  EXPECT_FALSE(GlobalEventScreen::InStack());

  MoveTo(EventCalendar::winterStarts);
  EXPECT_TRUE(TextOf("UIGlobalEventButton.timeLeft").starts_with("Ends:"));
  EXPECT_TRUE(IsShown("UIGlobalEventButton.notification"));
  Press("UIGlobalEventButton.button");
  EXPECT_EQ(GlobalEventScreen::CurrentTab(), EventTab::Home);
  // Two taps pay the gift once: the balance below is 3 and not 6.
  PressTwice("UIGlobalEventDailyReward.collectBtn");
  Pass(2);
  EXPECT_EQ(TextOf("UIGECashValue.valueTxt"), "3");
  EXPECT_EQ(TextOf("UIGlobalEventDailyReward.textBtn"), "Collected");
  EXPECT_TRUE(IsShown("GlobalEventScreen.pluses"));
  Press("UIGECashPlus.button");
  EXPECT_EQ(GlobalEventScreen::CurrentTab(), EventTab::Shop);
  // The bazaar takes no tokens, so they alone don't keep the button up while only the bazaar is open.
  EXPECT_FALSE(GlobalEventManager::HaveCurrency(GlobalEventManager::FindEventData("Christmas2019")));
  server::CheatAdd("christmax2019_cdecos#5");
  Settle();

  MoveTo(EventCalendar::winterShopOnly);
  EXPECT_FALSE(GlobalEventScreen::InStack());
  // Nothing until the exchange earns or costs gears, as the one offer pressed in between is too
  // dear. So the difference at the end is the exchange alone.
  const int gears = Profile::Gears();
  EnterGarageAnew();
  EXPECT_TRUE(IsDressed("winter"));
  EXPECT_EQ(GlobalEventManager::GetCurrency(snowTokens), 3);
  BackToMenu();
  Press("UIGlobalEventButton.button");
  EXPECT_EQ(GlobalEventScreen::CurrentTab(), EventTab::Bazaar);
  EXPECT_TRUE(TextOf("UIGlobalEventTimer.timeLeft").starts_with("Bazaar closes in"));
  EXPECT_FALSE(IsShown("GlobalEventScreen.bingoTab"));
  EXPECT_FALSE(IsShown("GlobalEventScreen.pluses")) << "they would lead to a shut tab";
  Press("UIGECashPlus.button");
  // While the event runs, an offer that is too dear leads to the tab where its currency is won.
  // Those tabs are shut now, so the player is only told and stays in the bazaar.
  Press("UIGlobalEventItem.button");
  EXPECT_EQ(GlobalEventScreen::CurrentTab(), EventTab::Bazaar);
  EXPECT_EQ(TextOf("ToastNotification.label"), "Not enough") << "for 50 bells";
  GameEventsManager::Instance()->GetEventsFromServer();
  Settle();
  // Gives the time from which the car is promised as a reward. A time in the future means the next
  // round, and -1 means that it can be had now.
  const auto carComesAt = [] {
    const auto promisedCars = GameEventsManager::Instance()->GetCarModelRewardToUniqueEvent();
    return promisedCars[schema::CarModel::Paceblade].startsAtTimestamp;
  };
  EXPECT_GT(carComesAt(), UnbiasedTime::ToUnixSeconds()) << "nobody can earn its price before the next round";
  server::CheatAdd("christmax2019_udecos#900");
  Settle();
  EXPECT_EQ(carComesAt(), -1) << "the bazaar sells it today";
  // Taken away again, or the exchange at the end would pay for these 900 too.
  server::CheatAdd("christmax2019_udecos#-900");
  Settle();
  BackToMenu();
  // First the five bells go and the button with them, though 3 tokens are still there. Then five
  // come back and so does the button, which leaves the balance as it was for the exchange.
  for (const int bells : {-5, 5}) {
    server::CheatAdd(Format("christmax2019_cdecos#{0}", bells));
    Settle();
    EXPECT_EQ(IsShown("UIGlobalEventButton.button"), bells > 0);
  }

  MoveTo(EventCalendar::winterEnded);
  EXPECT_FALSE(GlobalEventScreen::InStack());
  EXPECT_FALSE(IsShown("UIGlobalEventButton.button"));
  EnterGarageAnew();
  // Three tokens at 50 gears each make 150, and with 12 for the bells the sum is 162. Rounding
  // every half up would give 163.
  constexpr int exchanged = 3 * 50 + 12;  // five bells at 2.5, and the half goes to the even neighbour
  EXPECT_EQ(Stack().Top()->Object().GetInChildren<UIIconCurrency>()->CountLabel()->PlainText(),
            std::to_string(exchanged));
  Press("EventEndingRewardScreen.collectBtn");
  // A second visit must not offer the exchange again. The gears below confirm that it was paid
  // once.
  EnterGarageAnew();
  EXPECT_FALSE(IsShown("EventEndingRewardScreen.collectBtn"));
  EXPECT_FALSE(IsDressed("winter"));
  EXPECT_EQ(Profile::Gears(), gears + exchanged);

  // This login is what brings the schedule for the days ahead. Without it the step to the next
  // round, which only turns the clock, would find no event.
  LogInOn(EventCalendar::winterEnded);
  EXPECT_FALSE(IsShown("UIGlobalEventButton.button"));
  MoveTo(EventCalendar::nextRound);
  EXPECT_TRUE(IsShown("UIGlobalEventButton.button")) << "the game has stayed open over midnight";

  // nextRound serves as an offset here: added to a day of the first round, it gives the same day
  // of the next one.
  LogInOn(EventCalendar::nextRound + EventCalendar::winterStarts);
  EnterGarageAnew();
  EXPECT_EQ(WinterBingo().Tasks().size(), 9u);
  // The popups were off on this visit, so the hub neither opened nor used up its one showing of
  // the day. The next visit shows it, and the one after that doesn't.
  EXPECT_FALSE(GlobalEventScreen::InStack());
  EnterGarageAnew(true);
  EXPECT_TRUE(GlobalEventScreen::InStack());  // by itself, once a day
  EnterGarageAnew(true);
  EXPECT_FALSE(GlobalEventScreen::InStack());
}

TEST_F(EventHub, AnEventWhoseFirstCallGotLostHasItsCardAfterTheNextLogin) {
  StartOn(EventCalendar::winterAnnounced);
  SetServerOnHold(true);
  // The calendar is moved directly, because Settle would wait for a server that is on hold. The
  // event has to exist before the line is cut, so that its first call is already on the way and
  // gets lost.
  calendar->MoveTo(EventCalendar::winterStarts);
  ASSERT_TRUE(FramesUntil([] { return GlobalEventManager::GlobalEvents().GetEvent(winter) != nullptr; }));
  // The calls that are cut off log errors, so these are allowed before the connection is dropped.
  log.Allow("call failed");
  log.Allow("GE shop error");
  NetworkServiceManager::Instance()->Disconnect(false);
  Pass(0.2f);
  SetServerOnHold(false);
  // The test doesn't call Connect: the game has to log in again by itself, and that login must
  // bring the nine tasks.
  ASSERT_TRUE(FramesUntil([] { return NetworkServiceManager::Instance()->IsAuth(); }));
  Settle();
  EXPECT_EQ(WinterBingo().Tasks().size(), 9u);
}

TEST_F(EventHub, AfterANightsSleepTheNewCardHasTheNewDaysRewards) {
  StartOn(EventCalendar::winterStarts);
  // Claims on the server directly, past the screens, so that the old day leaves a claim behind.
  server::GEBingoCollectReward({.event = winter, .type = "slot_0"});
  Settle();
  const auto hasClaims = [] { return !Profile::Server().geState[winter]->bingo->taskRewards->empty(); };
  EXPECT_TRUE(hasClaims());
  // Moved without Settle, as the game must not exchange anything with the server before the
  // profile is set below. It is that login which has to clear yesterday's claims.
  calendar->MoveTo(EventCalendar::winterStarts + 1);
  // As a login does, before the game has heard anything else of the new day.
  Profile::Instance()->SetProfileFromServer(schema::Copy(Profile::Instance()->profile));
  Settle();
  EXPECT_FALSE(hasClaims());
}

TEST_F(EventHub, ALineIsWonByRacingAndPaysAfterItsCellsUntilMidnight) {
  StartOn(EventCalendar::winterStarts);
  LoadWinterCard(CardBeforeBingo("winter_"));
  WinLeagueRace();
  // Cell 3 counts league races as well, so the race that completes the top row also moves it from
  // 0 to 1.
  EXPECT_EQ(WinterBingo().GetAchievementProfile()->achievementStates[3]->current, 1);

  Press("UIGlobalEventButton.button");
  Press("GlobalEventScreen.bingoTab");
  EXPECT_EQ(TextOf("UIBingoReward.labelProgress"), "3/9");
  // The line is complete, but its cells haven't been collected yet, so pressing its reward pays
  // nothing.
  Press("UIRewardCurrency.button");
  EXPECT_EQ(GlobalEventManager::GetCurrency(snowTokens), 0);
  for (int cell = 0; cell < 3; cell++) PressTwice(Format("UIBingoTaskCell.button[{0}]", cell));
  // 25 is what the three cells pay together. Each was tapped twice, so this also shows that none
  // paid double.
  EXPECT_EQ(GlobalEventManager::GetCurrency(bells), 25);
  PressTwice("UIRewardCurrency.button");
  EXPECT_EQ(GlobalEventManager::GetCurrency(snowTokens), 1);
  Pass(1);
  EXPECT_FALSE(IsShown("GlobalEventScreen.notificationBingo"));

  // Cell 3 stands at 1 of 3, so a press opens its description instead of collecting. The popup
  // offers the way to the league and not the one to the shop.
  Press("UIBingoTaskCell.button[3]");
  EXPECT_EQ(TextOf("GlobalEventBingoPopup.desc"), "Finish 3 league races");
  EXPECT_TRUE(IsShown("GlobalEventBingoPopup.buttonLeague"));
  EXPECT_FALSE(IsShown("GlobalEventBingoPopup.buttonShop"));
  Press("GlobalEventBingoPopup.buttonClose");
  EXPECT_EQ(GlobalEventScreen::CurrentTab(), EventTab::Bingo);

  // One more such line in the log after midnight means that one new card was drawn. Two would mean
  // that the new day was handled twice.
  const int cardsDrawn = log.Count("Add bingo task: 'hard'");
  MoveTo(EventCalendar::winterStarts + 1);
  EXPECT_EQ(log.Count("Add bingo task: 'hard'"), cardsDrawn + 1);
  EXPECT_EQ(TextOf("UIBingoReward.labelProgress"), "0/9");
  EXPECT_FALSE(WinterBingo().IsCollected("row_0"));
}

TEST_F(EventHub, PastMidnightNothingIsCollectedFromTheOldCard) {
  StartOn(EventCalendar::winterStarts);
  const schema::AchievementProfile card = CardBeforeBingo("winter_");
  // Brings the first cell from 2 to its goal of 3, so that there is a reward to refuse after
  // midnight.
  card.achievementStates[0]->current = 3;
  LoadWinterCard(card);
  EXPECT_TRUE(WinterBingo().CanCollectAnyReward());
  // Turns the clock without running a frame, so the old card is still loaded. The refusal has to
  // come from comparing the day and not from the card being gone.
  calendar->MoveTo(EventCalendar::winterStarts + 1);
  EXPECT_FALSE(WinterBingo().CanCollectAnyReward()) << "the server would take it for today's";
}

TEST_F(EventHub, TheFullCardPaysOnceAfterAllItsCells) {
  StartOn(EventCalendar::winterStarts);
  schema::AchievementProfile card = CardBeforeBingo("winter_");
  // Well above the goals on this card, so all nine cells are finished whatever they ask for.
  for (const auto& task : card.achievementStates) task->current = 1000;
  LoadWinterCard(card);
  GlobalEventScreen::ShowTab(EventTab::Bingo);
  Settle();
  for (int cell = 0; cell < BingoBoard::MAX_TASK; cell++) {
    // The progress counts finished cells, not collected ones, so it stays at 9/9 while the loop
    // collects them one after the other.
    EXPECT_EQ(TextOf("UIBingoReward.labelProgress"), "9/9");
    Press(Format("UIBingoTaskCell.button[{0}]", cell));
  }
  EXPECT_EQ(TextOf("UIBingoReward.labelTitle"), "BINGO!");

  // The server draws the day's prize: five fir trees or a box.
  const bool isBox = WinterBingo().GetReward(BingoView::TotalCells)->item == "big_supply_box";
  // The prize was read before the press, so the test can follow either outcome: a box opens its
  // own screen and leaves the currency at 0, while the trees add 5 once despite two taps.
  PressTwice("UIBingoReward.buttonCollect");
  EXPECT_EQ(ScreensByName::InStack("LootboxOpeningScreen"), isBox);
  EXPECT_EQ(GlobalEventManager::GetCurrency(schema::TGECurrency::Christmax2019_RDecos), isBox ? 0 : 5);
  Stack().PopScreenTo<GlobalEventScreen>();
  Settle();
  EXPECT_EQ(TextOf("UIBingoReward.labelProgress"), "Collected");
}

TEST_F(EventHub, TheHubLeadsToTheEventsOwnRaceWithItsTrafficSoundsAndCoins) {
  StartOn(EventCalendar::winterStarts);
  const schema::AchievementProfile tasks = CardBeforeBingo("winter_");
  *tasks.achievementStates[0] = {.id = "winter_challenges_3"};
  // Two cells of the card now suit the event's own race: cell 0 counts finished challenges and
  // cell 3 counts collected coins. Both are checked by index further down.
  tasks.achievementStates[3]->id = "winter_coins_10";
  LoadWinterCard(tasks);
  // Puts this card on the server as well, so that the login in the middle of the race has it to
  // bring back.
  Profile::Instance()->ForceSaveProfile();
  EXPECT_EQ(GlobalEventManager::TrySwitchResourceByEvent("boxes/ring"), "boxes/ring_winter");
  // In the menu the coin keeps its usual sound. Only in the event's race below does the sound of a
  // coin pickup become "pickup_present".
  EXPECT_EQ(GlobalEventManager::TrySwitchSound("coin"), "coin");
  Press("UIGlobalEventButton.button");
  Tap(Stack()
          .Top()
          ->Object()
          .GetInChildren<UIOpenGlobalEventHUBButton>()
          ->Get<AnchoredRect>()
          ->ScreenRect()
          .Center());
  Settle();
  for (const auto& card : Stack().Top()->Object().GetAllInChildren<EventsListItem>())
    if (card->GameEvent()->Id().starts_with("winter_race"))
      Tap(card->Get<AnchoredRect>()->ScreenRect().Center());
  Settle();
  ASSERT_TRUE(Stack().IsTop<EventDetailsScreen>());

  GameEventsManager::Instance()->TryToStartRace(EventDetailsScreen::SelectedGameEvent());
  ASSERT_TRUE(
      FramesUntil([] { return !LoadingSceneManager::IsLoading() && RaceEndController::IsGameStarted(); }));
  EXPECT_EQ(RaceEndController::TargetRaceEvent()->statistSpawnSettings.carId,
            schema::CarBaseId::XmasYulesled);
  EXPECT_EQ(world.FindAll<Snowflakes>().size(), 1u);
  const auto coin = std::ranges::find(PowerUp::ActiveInstances(), PowerUpReward::Coin,
                                      [](const PowerUp* pickup) { return pickup->data.reward; });
  // The search gives the end if the track has no coin, and the lines below would dereference it.
  ASSERT_NE(coin, PowerUp::ActiveInstances().end());
  EXPECT_EQ(GlobalEventManager::TrySwitchSound((*coin)->collectSound.EventName()), "pickup_present");
  (*coin)->Collect(*PlayerContext::Car());
  EXPECT_EQ(WinterBingo().Tasks().at(3)->Current(), 1);

  // A login brings the same card back as it was before the race. It goes on counting.
  const auto task = WinterBingo().Tasks().at(3);
  log.Allow("DISCONNECT");
  Profile::Client().lastSaveTimestamp = 1;  // as if another device had saved since
  NetworkServiceManager::Instance()->Disconnect(false);
  NetworkServiceManager::Instance()->Connect();
  // Compares the task objects, not their counts: another object at this place shows that the login
  // has rebuilt the card.
  ASSERT_TRUE(FramesUntil([&] { return WinterBingo().Tasks().at(3) != task; }));
  // The first coin is taken, so another pickup is turned into one instead of looking for a second.
  PowerUp::ActiveInstances().front()->data.reward = PowerUpReward::Coin;
  PowerUp::ActiveInstances().front()->Collect(*PlayerContext::Car());
  // One coin before the login and one after it make 2, although the card came back from before the
  // race. The finish then brings cell 0 from 0 to 1.
  EXPECT_EQ(WinterBingo().Tasks().at(3)->Current(), 2);
  EXPECT_EQ(WinterBingo().Tasks().at(0)->Current(), 0);
  RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), true);
  EXPECT_TRUE(FramesUntil([] { return WinterBingo().Tasks().at(0)->Current() == 1; }));
}

TEST_F(EventHub, ARaceOverMidnightCountsForTheNewCard) {
  StartOn(EventCalendar::winterStarts);
  GameEventsManager& events = *GameEventsManager::Instance();
  events.TryToStartRace(events.EventsList().front());
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::IsGameStarted() && PlayerContext::Car(); }));
  // What the race has finished by then is paid by mail, though the finish comes too late for the card.
  schema::AchievementProfile card = CardBeforeBingo("winter_");
  *card.achievementStates[3] = {.id = "winter_coins_10", .current = 9};
  LoadWinterCard(card);
  // The coin task stands at 9 of 10, so this one coin finishes it. It is never collected on the
  // board, which is why its reward has to come by mail.
  const auto coin = std::ranges::find(PowerUp::ActiveInstances(), PowerUpReward::Coin,
                                      [](const PowerUp* pickup) { return pickup->data.reward; });
  ASSERT_NE(coin, PowerUp::ActiveInstances().end());
  (*coin)->Collect(*PlayerContext::Car());
  const auto task = WinterBingo().Tasks().at(0);
  // The clock stops two seconds short of midnight and then goes on to one minute past it, so the
  // day changes while the race is still running.
  calendar->MoveTo(EventCalendar::winterStarts, std::chrono::hours(24) - std::chrono::seconds(2));
  Settle();
  calendar->MoveTo(EventCalendar::winterStarts + 1, std::chrono::minutes(1));
  // The board may be empty between the two cards, so that is checked before the first task is
  // looked at.
  ASSERT_TRUE(
      FramesUntil([&] { return !WinterBingo().Tasks().empty() && WinterBingo().Tasks()[0] != task; }));
  // The server draws the new card, so it is replaced by a known one to make the count below
  // certain: one win takes cell 1 from 2 to 3.
  LoadWinterCard(CardBeforeBingo("winter_"));
  RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), true);
  EXPECT_TRUE(FramesUntil([] { return WinterBingo().Tasks().at(1)->Current() == 3; }));
  const auto& letters = ServicesManager::GetMailService()->Letters();
  ASSERT_TRUE(FramesUntil([&] { return letters.back()->Mail().templateKey == "Bingo"; }));
  EXPECT_EQ(*letters.back()->Mail().attachment->itemIds, ItemList{"Christmax2019_CDecos#5"});
}

TEST_F(EventHub, RaceScenesKeepTheDecorationsOfTheRunningEvent) {
  StartOn(EventCalendar::winterStarts);
  for (const char* event : {"Christmas2019", "halloween2019"})
    SceneObject::Create(event).Add<AdditionalStuffingForUniqueEvents>().eventId = event;
  // Both decorations exist at first. This call has to remove the one whose event isn't running and
  // keep the other.
  AdditionalStuffingForUniqueEvents::ActivateEvents();
  Settle();
  const auto kept = world.FindAll<AdditionalStuffingForUniqueEvents>();
  ASSERT_EQ(kept.size(), 1u);
  EXPECT_EQ(kept[0]->eventId, "Christmas2019");
}

TEST_F(EventHub, ADamagedCardIsDrawnAnewAndAnotherAccountGetsItsOwn) {
  StartOn(EventCalendar::winterStarts);
  schema::AchievementProfile card = CardBeforeBingo("winter_");
  // Leaves 8 tasks of 9. Such a card is reported once and replaced by a new one, which the rest of
  // the test works with.
  card.achievementStates.Edit().pop_back();
  LoadWinterCard(card);
  EXPECT_EQ(log.Take("Error count global event tasks '9' load from profile '8'!"), 1);

  constexpr int moneyCell = 7;
  server::CheatAdd("Gear#100");
  Settle();
  ASSERT_EQ(WinterBingo().Tasks().at(moneyCell)->Current(), 100);
  // The reference turns empty when the old board is destroyed. Waiting for that makes sure that
  // the checks below see the board of the new account and not the old 100.
  const Ref<GlobalEventBingo> old = WinterBingo();
  Profile::Instance()->Reset();
  ASSERT_TRUE(FramesUntil([&] { return !old; }));
  Settle();
  EXPECT_EQ(WinterBingo().GetAchievementProfile()->achievementStates[moneyCell]->current, 0);
}

TEST_F(EventHub, TheSeasonalEventPaysGiftAndBingoThenSellsAndIsConverted) {
  using enum schema::THalloweenCurrency;
  StartOn(EventCalendar::seasonalStarts);
  server::CheatAdd("christmax2019_cdecos#4");  // left from the winter, which is in no schedule now
  EnterGarageAnew();
  // The winter's leftovers are exchanged although another event is running and the winter has no
  // button of its own.
  Press("EventEndingRewardScreen.collectBtn");
  EXPECT_EQ(GlobalEventManager::GetCurrency(bells), 0);

  EXPECT_TRUE(IsDressed("halloween"));
  EXPECT_FALSE(IsShown("UIGlobalEventButton.button"));
  EXPECT_EQ(GlobalEventManager::TrySwitchSound("ui_transition_default"), "ui_transition_default_halloween");
  Bingo& bingo = GlobalEventManager::Halloween().Bingo();
  // The same exchange of the card as LoadWinterCard does, but for the seasonal event, which keeps
  // its tasks in a field of their own.
  bingo.Stop();
  Profile::Client().halloweenBingoTasks = CardBeforeBingo("spooky_");
  bingo.Init();
  WinLeagueRace();

  Press("HalloweenIconButton.button");
  PressTwice("HalloweenHomeDaily.collectBtn");
  Pass(2);
  EXPECT_EQ(HalloweenEvent::GetCash(candy), 40);
  EXPECT_EQ(TextOf("HalloweenHomeDaily.textBtn"), "Collected");
  Profile::Client().halloweenData.Edit().lastDailyRewardIdx = 0;  // as on a device that hasn't heard of it
  // Called directly, since the button already says that the gift is collected. The server refuses,
  // and the client has to learn from the refusal that day 1 is done, without a second gift.
  Stack().Top()->Object().GetInChildren<HalloweenHomeDaily>()->OnCollect();
  Pass(1);
  EXPECT_TRUE(log.Take("already_received"));
  EXPECT_EQ(Profile::Client().halloweenData->lastDailyRewardIdx, 1);
  EXPECT_TRUE(IsShown("HalloweenScreen.notificationBingo"));
  Press("HalloweenScreen.bingoTab");
  Press("UIRewardCurrency.button[1]");
  // No cell was collected before this. Unlike on the winter card, a finished line pays here at
  // once, and two taps still give one ticket.
  PressTwice("UIRewardCurrency.button");
  EXPECT_EQ(HalloweenEvent::GetCash(pumpkinTicket), 1);
  MoveTo(EventCalendar::seasonalStarts + 1);
  EXPECT_EQ(TextOf("HalloweenBingoReward.labelProgress"), "0/9");
  EXPECT_TRUE(TextOf("HalloweenTaskTimer.timeLeft").starts_with("New card in"));

  calendar->MoveTo(EventCalendar::seasonalStarts + 2);
  Frames(1);  // asks for the day's rewards, but a login brings another device's card first
  Profile::Client().halloweenBingoTasks = CardBeforeBingo("spooky_");
  // Marks the card as today's, or the update would take it for an old one. The count of 2 below
  // shows that it was kept and not drawn anew.
  Profile::Client().halloweenBingoTasksTimeUpdate = BingoBoard::GetTimeUpdateTask();
  bingo.Update();
  Settle();
  EXPECT_EQ(bingo.Tasks().at(0)->Current(), 2);

  MoveTo(EventCalendar::seasonalShopOnly - 1);
  EXPECT_TRUE(TextOf("HalloweenTaskTimer.timeLeft").starts_with("Ends in")) << "it is the last card";
  // Counted while the event still runs. Once only the bazaar is open, the tickets leave it, so one
  // offer fewer is expected.
  const size_t offers = GlobalEventManager::Halloween().Bazaar().CarParts().size();

  MoveTo(EventCalendar::seasonalShopOnly);
  EXPECT_FALSE(HalloweenScreen::InStack());
  EXPECT_TRUE(bingo.Tasks().empty());
  EXPECT_TRUE(TextOf("HalloweenTimer.timeLeft").starts_with("Bazaar closes in"));
  Press("HalloweenIconButton.button");
  EXPECT_EQ(HalloweenScreen::CurrentTab(), EventTab::Bazaar);
  EXPECT_FALSE(IsShown("HalloweenScreen.bingoTab"));
  EXPECT_FALSE(IsShown("HalloweenScreen.pluses")) << "they would lead to a shut tab";
  EXPECT_EQ(GlobalEventManager::Halloween().Bazaar().CarParts().size(), offers - 1) << "no tickets any more";
  Press("HalloweenBazaarItem.button");
  EXPECT_EQ(HalloweenScreen::CurrentTab(), EventTab::Bazaar);
  EXPECT_EQ(TextOf("ToastNotification.label"), "Not enough") << "for 50 sweets";

  LogInOn(EventCalendar::seasonalShopOnly);
  const int gears = Profile::Gears();
  MoveTo(EventCalendar::seasonalEnded);
  EXPECT_FALSE(IsShown("HalloweenIconButton.button"));
  EnterGarageAnew();
  Press("EventEndingRewardScreen.collectBtn");
  // 40 sweets at 2 gears and one ticket at 50 make 130 gears.
  EXPECT_EQ(Profile::Gears(), gears + 40 * 2 + 50);
  BackToMenu();
  EXPECT_FALSE(IsShown("HalloweenIconButton.button"));
  MoveTo(EventCalendar::seasonalStarts + EventCalendar::nextRound);
  EXPECT_TRUE(IsShown("HalloweenIconButton.button")) << "the game has stayed open over midnight";
}

TEST_F(EventHub, NothingShowsWithoutAnEvent) {
  // Starts without a calendar, so no event is running. Asking for a tab of either event must then
  // open nothing.
  StartMidGame();
  GlobalEventScreen::ShowTab(EventTab::Bingo);
  HalloweenScreen::ShowTab(EventTab::Bazaar);
  Settle();
  EXPECT_FALSE(GlobalEventScreen::InStack() || HalloweenScreen::InStack());
  EXPECT_FALSE(IsShown("UIGlobalEventButton.button") || IsShown("HalloweenIconButton.button"));
  EXPECT_FALSE(IsDressed("winter") || IsDressed("halloween"));
  EXPECT_TRUE(GameEventsManager::Instance()->GetUniqueEvents().empty());
  EXPECT_EQ(GlobalEventManager::TrySwitchSound("ui_transition_default"), "ui_transition_default");
}

}  // namespace
}  // namespace zr
