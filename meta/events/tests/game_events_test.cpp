/*
 * Plays event races from start to reward through the manager, and checks the filters and reward
 * brackets on events made in place. The race tests take a started event by its record id, start
 * it, win at once and wait frame by frame for the result to appear. AwaitServer then lets the
 * remaining calls finish before profile and list are compared. These waits are mostly ASSERTs,
 * because the lines after them would otherwise read a state that hasn't come about.
 */
#include "foundation/containers/lists.h"
#include "meta/events/game_event_filters.h"
#include "meta/events/game_events_manager.h"
#include "meta/events/rewards_list.h"
#include "meta/modes/race_report.h"
#include "meta/modes/tests/progression_test.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/canvas/text/label.h"
#include "platform/scene/world.h"
#include "race/session/scene/race.h"
#include "schema/types/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/leagues_calls.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/refillable_resource.h"
#include "server/rules/rewards/championship_rewards.h"

namespace zr {
namespace {

using schema::TGameEventType;

struct GameEventTest : ProgressionTest {
  static GameEventsManager& Events() { return *GameEventsManager::Instance(); }
  static GameEventPtr Listed(std::string_view recordId) {
    // Only what the HUB shows and what has started is found; otherwise the result is null.
    for (const GameEventPtr& event : Events().GetEventsHUB())
      if (event->EventPrefab()->id == recordId && event->IsStarted()) return event;
    return nullptr;
  }
  // Hours count from now.
  static GameEventPtr Made(std::string id, TGameEventType type, int startHour, int endHour,
                           bool viewed = false) {
    // Read once, so that both times share a base: hours -1 and 2 give an event that began 3600
    // seconds ago and ends in 7200.
    const int32_t now = UnbiasedTime::ToUnixSeconds();
    return std::make_shared<ActiveGameEvent>(
        schema::TGameEvent{.id = id,
                           .prefab = schema::TGameEventPrefab{.eventType = type},
                           .startsAtSeconds = now + startHour * 3600,
                           .endsAtSeconds = now + endHour * 3600,
                           .viewed = viewed});
  }
  static std::string Ids(const GameEventList& events) {
    std::string ids;
    // Each id is followed by a space, the last one too, which is why the expected texts end in
    // one.
    for (const GameEventPtr& event : events) ids += event->Id() + " ";
    return ids;
  }
};

TEST_F(GameEventTest, ARaceIsPaidShownAndCountedInTheNextList) {
  const GameEventPtr event = Listed("city_sprint");
  ASSERT_TRUE(event);
  // Copied as numbers before the race, since the list is rebuilt after it and the profile changes.
  const int gears = Profile::Gears(), tasksLeft = event->GetTasksLeftToComplete();
  Events().TryToStartRace(event);
  WinAtOnce();
  ASSERT_TRUE(FramesUntil([] { return Events().EndEventRaceResponse() != nullptr; }));
  AwaitServer();
  EXPECT_TRUE(Events().HasRewardsToGrab());
  EXPECT_GT(Events().RaceReward(), 0);
  // At least, not exactly, so that Gear from another source doesn't fail the test.
  EXPECT_GE(Profile::Gears(), gears + Events().RaceReward());
  // One win is expected to complete one task of each goal: with 3 goals, 9 tasks left would become
  // 6.
  EXPECT_EQ(Events().GetActiveEventTasksLeftToComplete(), tasksLeft - int(event->Goals().size()));

  const int tickets = Profile::Instance()->Tickets().Current();
  bool isShown = false;
  // Both taps come without a frame between them, and only one may start a race and cost a ticket.
  for (int tap = 0; tap < 2; ++tap)
    Events().TryToRestartRace([&] { Events().EndEventRace([&] { isShown = true; }); });
  EXPECT_TRUE(FramesUntil([&] { return isShown; }));
  AwaitServer();
  EXPECT_EQ(Profile::Instance()->Tickets().Current(), tickets - 1);
}

TEST_F(GameEventTest, TheOpponentsAreAsGoodAsTheCarThatThePlayerMayEnter) {
  const GameEventPtr event = Listed("city_sprint");
  // A reference into the listed event, so the edits below reach the race that the manager starts.
  schema::TGameEventPrefab& record = *event->EventPrefab();
  record.carLimitation = schema::TCarLimitation::CarClass;
  record.allowedCarClass = schema::CarClass::Racing;
  record.aiDifficulty = 0.5;
  Give({"Whiskdash_V01", "Zapsprint_V01", "LeagueTrophies#3000"});
  // Neither expected value is the record's 0.5, so the difficulty has to follow from the selected
  // car.
  for (const auto& [id, difficulty] :
       {std::pair{schema::CarBaseId::Whiskdash_V01, 0.25f}, {schema::CarBaseId::Zapsprint_V01, 0.75f}}) {
    Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(id);
    const RaceEventPtr before = RaceEndController::TargetRaceEvent();
    Events().TryToStartRace(event);
    // Waits for another object than before, not just for any, as the second round would otherwise
    // pass at once with the race of the first.
    ASSERT_TRUE(FramesUntil([&] { return RaceEndController::TargetRaceEvent() != before; }));
    RaceEvent& race = *RaceEndController::TargetRaceEvent();
    // Exact comparison works because 0.25 and 0.75 have exact binary forms.
    EXPECT_EQ(race.aiDifficulty.common, difficulty);
    race.opponentBotSettings.Single_CreateBots(race.opponentsLimit);
    for (int i = 0; i < race.opponentsLimit; ++i) {
      const auto [rival, level] = race.opponentBotSettings.Single_GetBot(i);
      const auto car = OwnedCar::CreateClientCar(rival, level, 0);
      EXPECT_EQ(car->data->carClass, schema::CarClass::Racing);
      EXPECT_NEAR(car->Rank(), Profile::GetCarById(ToText(id))->Rank(), 10);
    }
    // The next start's answer would come too late in another scene.
    ASSERT_TRUE(FramesUntil([] { return Race::Instance() && !LoadingSceneManager::IsLoading(); }));
  }
}

TEST_F(GameEventTest, TellsThatARaceNoLongerCounts) {
  const auto isTold = [] {
    return std::ranges::any_of(World::Current().FindAll<Label>(), [](const auto& label) {
      return label->text == "Your last race came too late to count.";
    });
  };
  // First a race that does count, to show that the message doesn't appear after every race.
  Events().TryToStartRace(Listed("city_sprint"));
  WinAtOnce();
  ASSERT_TRUE(FramesUntil([] { return Events().EndEventRaceResponse() != nullptr; }));
  AwaitServer();
  EXPECT_FALSE(isTold());

  // The refused report below is expected to log these.
  for (const char* noise : {"call failed", "Invalid request"}) log.Allow(noise);
  // Sent directly with an id that no event has, so that the server turns it down.
  ReportRace(server::EventRaceEnd, {.eventId = "one that has ended"}, &Events(), [] {});
  EXPECT_TRUE(FramesUntil(isTold));
}

TEST_F(GameEventTest, TheTutorialsEventIsJudgedHereAndPaysOnce) {
  const GameEventPtr event = Listed("tutorial_event");
  const int races = Profile::Server().completedRaces;
  Events().TryToStartRace(event);
  WinAtOnce();
  ASSERT_TRUE(FramesUntil([] { return TutorialProcessor::IsEventRewardComplete("tutorial_event_3"); }));
  EXPECT_EQ(TutorialProcessor::Utils::EventGoalsAchieved().size(), 3u);
  AwaitServer();
  EXPECT_EQ(Events().GetActiveEventTasksLeftToComplete(), 0);
  // The goals are judged in the game, so no event response arrives, yet the server still counts
  // the race.
  EXPECT_EQ(Events().EndEventRaceResponse(), nullptr);
  EXPECT_EQ(Profile::Server().completedRaces, races + 1);

  // A second win must count as a race but bring neither new goals nor pay. The empty callback also
  // checks that ending a race works without one.
  Events().TryToRestartRace([] { Events().EndEventRace({}); });
  ASSERT_TRUE(FramesUntil([&] { return Profile::Server().completedRaces == races + 2; }));
  EXPECT_EQ(TutorialProcessor::Utils::EventGoalsAchieved().size(), 3u);
  EXPECT_EQ(Events().RaceReward(), 0);
}

TEST_F(GameEventTest, TheTutorialsEventPaysWhatItHasShownAlsoAfterALostConnection) {
  Events().TryToStartRace(Listed("tutorial_event"));
  WinAtOnce();
  // The flag shows that the rewards have been announced, which is the moment to cut the
  // connection. They must be complete afterwards all the same.
  ASSERT_TRUE(FramesUntil([] { return Events().HasRewardsToGrab(); }));
  ASSERT_NO_FATAL_FAILURE(DropConnection(Drop::BeforeRequest));
  for (const char* reward : {"tutorial_event_1", "tutorial_event_2", "tutorial_event_3"})
    EXPECT_TRUE(TutorialProcessor::IsEventRewardComplete(reward)) << reward;
}

TEST_F(GameEventTest, FiltersAndSortsTheList) {
  using enum TGameEventType;
  const GameEventList events{Made("over", ClassRace, -9, -5), Made("later", ClassRace, 9, 12),
                             Made("next", ClassRace, 2, 5), Made("seen", VIPTrial, -2, 2, true),
                             Made("running", CarRelease, -1, 2)};
  // "over" has ended, and of the two coming class races only the sooner stays: "next" in 2 hours,
  // not "later" in 9, although "later" stands first in the input.
  EXPECT_EQ(Ids(event_filters::HideUpcoming(events)), "next seen running ");
  // Started events go before coming ones, and the viewed one goes behind the running one that is
  // new. "later" and "next" keep their input order.
  EXPECT_EQ(Ids(event_filters::Sort(events)), "over running seen later next ");
  Config().gameEventTypeConfig.Edit().push_back(std::make_shared<schema::TGameEventTypeConfig>(
      schema::TGameEventTypeConfig{.type = ClassRace, .hideUpcoming = true}));
  // With the type's flag set, even the soonest class race is hidden.
  EXPECT_EQ(Ids(event_filters::HideUpcoming(events)), "seen running ");

  events[0]->EventPrefab()->minClientVersion = "99.0.0";
  events[1]->EventPrefab()->minClientVersion = "99.0";
  events[2]->EventPrefab()->onlyForPlatform = "iOS";
  events[3]->EventPrefab()->onlyForPlatform = "Standalone";
  // "over" goes for its version 99.0.0, while the two-part 99.0 doesn't hide "later". "next" goes
  // for its platform, and "Standalone" fits the one the test runs on.
  EXPECT_EQ(Ids(event_filters::HidePlatformSpecific(event_filters::HideOldVersion(events))),
            "later seen running ");

  LocalSaves::Saves().startedEvents = {"t5"};
  // The highest tier, 1, counts from zero and so means T2. T1 is below it and T3 above, T5 stays
  // because it was started, and "running" has no tier. "t2" moves to the end.
  EXPECT_EQ(Ids(event_filters::HideTiers(
                {Made("t1", DailyEventT1, -1, 1), Made("t2", DailyEventT2, -1, 1),
                 Made("t3", DailyEventT3, -1, 1), Made("t5", DailyEventT5, -1, 1), events[4]},
                1)),
            "t5 running t2 ");
}

TEST_F(GameEventTest, SumsRewardsAndFindsAChampionshipsBracket) {
  const std::vector<std::string> rewards{"gear#5", "coin#3", "", "gear#2"};
  // The empty entry is skipped, and 5 and 2 add up to 7 at the place where gear first appeared.
  EXPECT_EQ(RewardsList(rewards, false).Data(),
            (std::vector<RewardsList::RewardPack>{{"gear", 7}, {"coin", 3}}));
  EXPECT_EQ(RewardsList(rewards, true).Data().size(), 1u);
  EXPECT_EQ(RewardsList(rewards, true).TotalVaziruru(), 7);

  const schema::TGameEventPrefab cup{.placePercent = {0, 50},
                                     .placeReward = {"upper", "lower"},
                                     .placeAbs = {1, 2, 10},
                                     .placeAbsReward = {"first", "near", "tenth"}};
  // Absolute places are tried first, each bracket reaching from its bound to the next: 9 is still
  // in the one from 2. Beyond the last bound, 10, the percentage decides, so 11 with 49 gets
  // "upper" and with 50 "lower". Place 0 gets nothing, although 0 percent would fit "upper".
  const std::tuple<int, int, std::string> cases[] = {{0, 0, ""},        {1, 90, "first"},  {9, 90, "near"},
                                                     {10, 90, "tenth"}, {11, 49, "upper"}, {11, 50, "lower"}};
  for (const auto& [place, percent, reward] : cases)
    EXPECT_EQ(GetChampionshipReward(cup, place, percent), reward);
  EXPECT_EQ(GetChampionshipReward({}, 1, 1), "");
}

}  // namespace
}  // namespace zr
