/*
 * Plays races, gives goods and drops the connection, then compares the counts that the
 * achievements have reached. Two systems are covered: the collections' achievements, made from
 * config rows, and the chains of AchievementController, whose mechanics some tests also build
 * directly. Rows have to be in the config before CollectionsManager's Init or the controller's
 * RestartAchievements, which make the achievements from them. Race events can be sent only while a
 * race is loaded, so tests start one first and wait until it runs.
 */
#include "schema/types/achievements.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/events/game_events_manager.h"
#include "meta/modes/tests/progression_test.h"
#include "platform/content/resources.h"
#include "platform/content/storage.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/session/definitions/race_list.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/scoring/race_stats.h"
#include "schema/types/events.h"
#include "services/games/games_service.h"
#include "testing/team_points.h"

namespace zr {
namespace {

using Mechanic = schema::AchievementMechanicType;

struct AchievementsTest : ProgressionTest {
  // Looks the achievement up anew each time, so no object from before an Init or a login is used.
  // The id has to exist, as the result isn't checked.
  static int CountOf(std::string_view id) {
    return CollectionsManager::Instance().Achievements().GetAchievementById(id)->Count();
  }
  // One more achievement of the collections, with its name as its id.
  static void Add(std::string id, Mechanic mechanic,
                  std::function<void(schema::AchievementFilter&)> setFilter = {}) {
    // The new filter starts as a copy of an existing row, so the shared row stays unchanged, and
    // `setFilter` alters what the test is about. Without `setFilter` no row is added under this
    // id, and the achievement counts unfiltered.
    if (setFilter) {
      auto filter = std::make_shared<schema::AchievementFilter>(
          *FindRow(Config().achievementFilters, &schema::AchievementFilter::filterId, "new_york"));
      filter->filterId = id;
      setFilter(*filter);
      Config().achievementFilters.Edit().push_back(filter);
    }
    Config().achievementsCollection.Edit().push_back(
        std::make_shared<schema::AchievementsTableItem>(schema::AchievementsTableItem{
            .id = id, .mechanicType = mechanic, .stages = {"finishes_1"}, .filter = id}));
  }
  void StartRace() {
    CampaignManager::Instance()->StartRace(CampaignManager::Instance()->GetActiveRaceById("race_1_1"));
    AwaitRaceStart();
  }
  // Sends a jump as the race would. The counters ignore the arguments after the type.
  static void Fly(int hundredths) {
    RaceEventsMediator::Instance()->onPlayerStatUpdateInProgress.SafetyInvoke(
        hundredths, RaceStatsType::JumpDuration, "", "");
  }
};

TEST_F(AchievementsTest, CountInRacesThatPassTheirFiltersAndThroughAReconnect) {
  Add("air", Mechanic::TIME_IN_AIR);
  Add("wins", Mechanic::WIN_FIST_POSITION);
  Add("smashed", Mechanic::DESTROY_ON_RACE);
  // This and the next two don't match the race below in its city, its mode or the player's car, so
  // they must stay at 0 although the race is finished.
  Add("tokyo", Mechanic::FINISH_RACE, [](auto& filter) { filter.city = "TOKYO"; });
  Add("events", Mechanic::FINISH_RACE, [](auto& filter) { filter.raceMode = schema::TRaceMode::Event; });
  Add("other car", Mechanic::FINISH_RACE,
      [](auto& filter) { filter.playerCarModel = schema::CarModel::Whiskdash; });
  // Neither the race table nor the profile's switch knows this mechanic. Init has to report that
  // and still set up the others.
  Add("unsupported", Mechanic::JOIN_CLAN);
  log.Allow("Unsupported achievement processor type::JOIN_CLAN");
  CollectionsManager::Instance().Init();

  ASSERT_NO_FATAL_FAILURE(StartRace());
  ASSERT_NO_FATAL_FAILURE(ReturnToGarage());  // a race that is left counts for nothing
  EXPECT_EQ(CountOf("finishes"), 0);

  // The same mechanic in the other system, to see that both count the same jumps.
  Config().achievements.Edit().push_back(std::make_shared<schema::AchievementPrefab>(
      schema::AchievementPrefab{.id = "flights", .mechanicType = Mechanic::TIME_IN_AIR, .count = 9}));
  AchievementController& controller = *AchievementController::Instance();
  controller.RestartAchievements();
  const auto flights = controller.GetAchievementById("flights");
  ASSERT_NO_FATAL_FAILURE(StartRace());
  // Together 1.3 seconds: 1 is counted and 0.3 is left. The 0.8 after the reconnect makes that 1.1
  // and gives the second one. Were the fraction lost on the way, the count would end at 1.
  for (int hundredths : {60, 70}) Fly(hundredths);
  RaceStats::AddStatsForCar(PlayerContext::Player(), RaceStatsType::DriftPerfect);
  // The player and an opponent each break a hydrant, and "smashed" must still end at 1.
  for (const Ref<CarController>& car :
       {PlayerContext::Car(), Race::Instance()->Opponents().front()->currentCarController})
    Copy(Resources::LoadTemplate("race/props/hydrant"))->GetInChildren<DestructibleObstacle>()->Break(*car);
  Profile::Client().lastSaveTimestamp = 1;  // Another device has saved since, so the login brings its half.
  ASSERT_NO_FATAL_FAILURE(DropConnection(Drop::BeforeRequest));
  // The race is turned on a second time here, which RaceWatch must not take for another start.
  Race::Instance()->Pause();
  Race::Instance()->On();
  Fly(80);
  WinAtOnce();
  ASSERT_TRUE(FramesUntil([] { return CountOf("finishes") > 0; }));  // when the car has rolled out
  ASSERT_NO_FATAL_FAILURE(ReturnToGarage());

  // "finishes", "slugward_races", "city_races", "drifts" and "league_races" aren't added by this
  // test but come with the config. The last stays at 0 because this isn't a league race.
  const std::pair<const char*, int> counts[] = {{"finishes", 1},  {"slugward_races", 1}, {"city_races", 1},
                                                {"wins", 1},      {"smashed", 1},        {"drifts", 1},
                                                {"air", 2},       {"tokyo", 0},          {"events", 0},
                                                {"other car", 0}, {"league_races", 0}};
  for (const auto& [id, count] : counts) EXPECT_EQ(CountOf(id), count) << id;
  // Read from the profile and not from `flights`, which was fetched before the login.
  const auto chains = Profile::Client().achievements->achievementStates;
  EXPECT_EQ(FindRow(chains, &schema::AchievementState::id, "flights")->current, 2);
  EXPECT_NE(controller.GetAchievementById("flights"),
            flights);  // the login may have brought another definition
}

TEST_F(AchievementsTest, CountAWonTeamRaceOnceItIsDecided) {
  const EvenTeamPoints points;
  Add("league_wins", Mechanic::LEAGUE_WIN_COUNT);
  CollectionsManager::Instance().Init();
  // The mode has to be set before the race, because the rule asks for it when the result comes.
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceStarter::StartLocalRace(
      RaceListAsset::AllRaces().GetRaceByCodeName(RaceListAsset::multiplayerRaceCodeName));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  const Participant& player = PlayerContext::Player();
  WinAtOnce();
  ASSERT_TRUE(FramesUntil([] { return !RaceEndController::IsRaceActive(); }));  // the car has rolled out
  // The player is through, but the winning team is still open. So a count that came with the
  // finish and not with the result would show up in the next check.
  ASSERT_FALSE(RaceEndUtils::IsWinningTeamKnown());
  EXPECT_EQ(CountOf("league_wins"), 0);

  // Bringing the player's team mates in decides the race. The loop runs over a copy of the list,
  // so it doesn't depend on what ending a racer's race does to the original.
  for (const ParticipantPtr& racer : std::vector(Race::Instance()->Opponents()))
    if (racer->team == player.team) RaceEndController::Instance()->CarEndRace(*racer, true);
  EXPECT_TRUE(FramesUntil([] { return CountOf("league_wins") == 1; }));
}

TEST_F(AchievementsTest, FollowTheProfile) {
  Add("gears", Mechanic::GEARS_COUNT);
  Add("skins", Mechanic::COLLECT_SKINS);
  Add("parts", Mechanic::COLLECT_CAR_CARDS);
  Add("fast", Mechanic::UPGRADE_SPEED);
  Add("trucks", Mechanic::CARS_COUNT, [](auto& filter) { filter.carClass = schema::CarClass::Truck; });
  CollectionsManager::Instance().Init();
  // The loss in the middle adds nothing and takes nothing away: 100 + 0 + 20 = 120.
  Give({"Gear#100", "Gear#-30", "Gear#20"});
  EXPECT_EQ(CountOf("gears"), 120);
  Give({"Slugward_V01", "Slugward#4", "Rattlecrag_V01", "Whiskdash_V01"});
  // "fast" is checked a frame after the profile update, so its count isn't there right after the
  // gift.
  Frames(2);
  const std::pair<const char*, int> counts[] = {
      {"skins", 1}, {"parts", 4}, {"fast", 1}, {"trucks", 1}, {"cars", 3}};
  for (const auto& [id, count] : counts) EXPECT_EQ(CountOf(id), count) << id;
}

TEST_F(AchievementsTest, MechanicsShareAChainsCountAndKeepTheBestRace) {
  // Returns the shared record, so a test can still change it before it builds a mechanic from it.
  auto record = [](std::string id, Mechanic type, int count, std::string previous = {}) {
    return Config().achievements.Edit().emplace_back(
        std::make_shared<schema::AchievementPrefab>(schema::AchievementPrefab{
            .id = id, .mechanicType = type, .count = count, .previousAchievementId = previous}));
  };
  auto state = [](int current) {
    return std::make_shared<schema::AchievementState>(schema::AchievementState{.current = current});
  };
  // Following the previous ones from "second" leads to "first" and back again, so the walk has to
  // stop by itself.
  record("first", Mechanic::COINS_COUNT, 10, "second");  // a chain that leads back into itself
  AchievementMechanic coins(record("second", Mechanic::COINS_COUNT, 20, "first"), state(25));
  coins.Init();
  // The chain shares one count of 25. "first" takes 10 of it, which leaves 15 for "second", 5
  // short of its 20.
  EXPECT_EQ(coins.Current(), 15);
  Give({"Gear#50", "Coin#5"});
  EXPECT_TRUE(coins.Success());
  coins.FinishConfirm();
  EXPECT_TRUE(coins.IsFinished());

  auto longestFlight = record("flight", Mechanic::TIME_IN_AIR, 100);
  longestFlight->inOneRace = true;
  // Starts with a best race of 7 seconds.
  AchievementMechanic flight(longestFlight, state(7));
  flight.Init();
  ASSERT_NO_FATAL_FAILURE(StartRace());
  Fly(450);
  // 4.5 seconds in this race don't beat the 7.
  EXPECT_EQ(flight.Current(), 7);
  Fly(500);
  // The race now has 9.5 seconds, so 9 whole ones replace the 7. Adding them to it would give 16.
  EXPECT_EQ(flight.Current(), 9);
}

TEST_F(AchievementsTest, AnEventIsWonInFirstPlaceWithAGoalReached) {
  AchievementMechanic wins(std::make_shared<schema::AchievementPrefab>(schema::AchievementPrefab{
                               .id = "wins", .mechanicType = Mechanic::WIN_FIST_POSITION, .count = 3}),
                           std::make_shared<schema::AchievementState>());
  wins.Init();
  GameEventsManager& events = *GameEventsManager::Instance();
  bool isOver = false;
  // Declared after `isOver`, so it is destroyed first and no finish can write to a flag that is
  // gone.
  const Living listener;
  RaceEndController::onRaceFinish.Add(&listener, [&] { isOver = true; });
  // A failed assertion leaves just this lambda, so the calls are wrapped to end the test as well.
  const auto race = [&](const std::function<void()>& finish) {
    isOver = false;
    events.TryToStartRace(events.GetUpdatedActiveGameEvent("tutorial_event"));
    ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
    finish();
    ASSERT_TRUE(FramesUntil([&] { return isOver; }));  // when the car has rolled out
    ASSERT_NO_FATAL_FAILURE(ReturnToGarage());
  };
  const auto win = [&] { WinAtOnce(); };
  // An opponent is brought in first, which leaves the player second at best.
  const auto comeSecond = [&] {
    RaceEndController::Instance()->CarEndRace(*Race::Instance()->Opponents().front(), true);
    WinAtOnce();
  };
  // The counts are running totals: the second place in the middle must leave the 1 as it is.
  for (const auto& [finish, count] :
       {std::pair<std::function<void()>, int>(win, 1), {comeSecond, 1}, {win, 2}}) {
    ASSERT_NO_FATAL_FAILURE(race(finish));
    EXPECT_EQ(wins.Current(), count);
  }

  constexpr auto takedowns = schema::TRaceGoalType::TakedownTrial;
  for (const auto& goal : Config().gameEventGoals) goal->type = takedowns;
  // The goals were changed in the config, so the events have to be fetched again and the answer
  // awaited before the next race.
  events.GetEventsFromServer();
  AwaitServer();
  ASSERT_NO_FATAL_FAILURE(race(win));  // first at the finish, but without a goal
  EXPECT_EQ(wins.Current(), 2);
  ASSERT_NO_FATAL_FAILURE(race([] {  // as a boss's last hit does, without a place
    // Reaches the goal by its stat. EndRace is then called directly, so the win has to be
    // recognised without a first place.
    RaceStats::AddStatsForCar(PlayerContext::Player(), RaceEndUtils::RaceEndTypeToStat(takedowns), 9);
    RaceEndController::Instance()->EndRace(PlayerContext::Player(), RaceEndType::AllPlayerCarsDestroyed);
  }));
  EXPECT_EQ(wins.Current(), 3);
}

TEST_F(AchievementsTest, RaiseThePlatformsPercentages) {
  for (const auto& record : Config().achievements) record->googleAchievId = "p_" + *record->id;
  // Puts the chains of wins at 6 and the others at 0, so that progress comes from the wins alone.
  for (const auto& state : Profile::Client().achievements->achievementStates)
    state->current = state->id->starts_with("wins") ? 6 : 0;
  DataFiles::Write(GamesService::Local::fileName, "p_wins_1 0\np_wins_2 40\np_wins_3 50\nforeign 1\n");
  AchievementController::Instance()->CheckPlatformAchievements();
  // The percentages of the first two rise, from 0 to 100 and from 40 to 60. The third keeps its
  // 50, as a percentage is never lowered. The foreign line has no record in the config: it stays
  // as it was and is reported once.
  EXPECT_EQ(DataFiles::Read(GamesService::Local::fileName),
            "p_wins_1 100\np_wins_2 60\np_wins_3 50\nforeign 1\n");
  EXPECT_EQ(log.Take("Achievement 'foreign' prefab not found"), 1);
}

}  // namespace
}  // namespace zr
