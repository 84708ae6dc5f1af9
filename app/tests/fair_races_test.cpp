/*
 * Measures how often simulated drivers of different skill reach the goals of the races, with
 * accounts and cars read from the files of an earlier test. ReadLineUps() loads them, the tests
 * group them by stage, DriveAll() spreads each driver's turns over them, and a Drive() method runs
 * one race and books it in the Table that is printed last. FairRaces races offline,
 * OnlineFairRaces with a race server and one client, and RealRaces checks that the offline start
 * meets the same opponents as the events' own start. Without FAIR_RACES the two measuring tests
 * are skipped.
 */
#include <cstdlib>
#include <fstream>

#include "app/tests/key_driver.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/events/game_events_manager.h"
#include "platform/maths/random.h"
#include "race/car/rating/rating_influence.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/online_race.h"
#include "race/tests/session_test.h"
#include "race/upward/race_springs.h"
#include "schema/enumerations/achievements.h"
#include "schema/find_record.h"
#include "schema/records.h"
#include "schema/types/analytics.h"
#include "schema/types/campaign.h"
#include "schema/types/challenges.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "schema/types/matchmaking.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/cars/car_limitations.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/rules/claimed_bonuses.h"
#include "testing/event_calendar.h"

namespace zr {
namespace {

struct Driver {
  const char* name;
  DrivingSkills skills;
  // Share by which his car is above the race's recommended rank; 0: the car of the line-up.
  float rankToSpare = 0;
};
// Used for two drivers, so that their columns differ only by the car.
constexpr DrivingSkills beginner{.charges = 1, .isClumsy = true};
// The order is that of the columns. The names are keys of the tallies and must differ;
// FAIR_RACES_BY compares their beginnings, so that 'nitro' picks two of them and 'beginner' only
// the one in a better car.
const Driver drivers[] = {
    {"no key", {}},
    {"nitro alone", {.charges = 1}},
    {"nitro and drifts", {.charges = 1, .drifts = true}},
    {"all skills",
     {.charges = 1, .drifts = true, .flashesNitro = true, .seeksPrizes = true, .startsWell = true}},
    {"arrows in bends", {.charges = 1, .steersThroughBends = true}},
    {"clumsy beginner", beginner},
    {"beginner in a better car", beginner, 0.15f},
};

// The car in which one of the players drives a race, and what he has by then.
struct LineUp {
  std::string player;  // "Casual", "Diligent", or "Newcomer" for the first two days of both
  std::string race;    // the id of a campaign race or an event, or "league_race"
  schema::CarBaseId car = {};
  int level = 0, stars = 0, trophies = 0;
  std::shared_ptr<schema::ServerProfile> account;  // with what he has claimed in the collections
};

int NumberFrom(const char* variable) {
  // Unset and unreadable both give 0, which skips the races, leaves the level alone or seeds from
  // 0, depending on the variable.
  const char* number = std::getenv(variable);
  return number ? std::atoi(number) : 0;
}
int RacesForEachCell() { return NumberFrom("FAIR_RACES"); }

bool IsWanted(const char* variable, std::string_view name) {
  const char* start = std::getenv(variable);
  // Without the variable all are wanted. Upper and lower case count: 'Daily' picks the stage and
  // 'daily' the ids of its races.
  return !start || name.starts_with(start);
}

// Those of the wanted players.
std::vector<LineUp> ReadLineUps() {
  std::vector<LineUp> lineUps;
  for (const char* name : {"Casual", "Diligent"}) {
    // A missing file reads as an empty one, so its player has no line-ups and the test has less or
    // nothing to drive.
    std::ifstream file(Format("build/journey_{0}.txt", name));
    LineUp lineUp;
    size_t size = 0;
    // A record is a line of seven fields, the last being the size of the account, and then that
    // many bytes. They are read by count, since an account may contain line ends; the next >>
    // skips any white space after them.
    for (std::string car; file >> lineUp.player >> lineUp.race >> car >> lineUp.level >> lineUp.stars >>
                          lineUp.trophies >> size;) {
      lineUp.car = ParseEnum<schema::CarBaseId>(car).value();
      std::string account(size, 0);
      file.ignore();  // the end of the line
      file.read(account.data(), std::streamsize(size));
      // A new object for each record: the line-ups are copies of one variable, and a shared
      // account would otherwise change under the earlier ones.
      lineUp.account =
          std::make_shared<schema::ServerProfile>(schema::Decode<schema::ServerProfile>(account));
      if (IsWanted("FAIR_RACES_WHO", lineUp.player)) lineUps.push_back(lineUp);
    }
  }
  return lineUps;
}

// Every wanted driver drives so many races, in line-ups from the first to the last.
void DriveAll(const std::vector<LineUp>& lineUps,
              const std::function<void(const LineUp&, const Driver&, int turn)>& drive) {
  // With 30 races and 60 line-ups the turns take line-ups 0, 2, 4 up to 58; with 10 line-ups,
  // three turns in a row share one. The seed depends only on the turn, so each driver meets the
  // same line-ups and dice and the columns can be compared. lineUps must not be empty.
  for (const Driver& driver : drivers)
    for (int turn = 0; turn < RacesForEachCell() && IsWanted("FAIR_RACES_BY", driver.name); ++turn)
      ASSERT_NO_FATAL_FAILURE(drive(lineUps[size_t(turn) * lineUps.size() / size_t(RacesForEachCell())],
                                    driver, NumberFrom("FAIR_RACES_SEED") + turn));
}

// The tracks that the player's trophies open take turns, or only those of one slot.
std::string LeagueRace(int turn, int trophies, int onlySlot = 0) {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  std::vector<std::string> tracks;
  for (const auto& track : prefabs.tracks) {
    // Locks belong to the slot, not to the track, so the slot's record is looked up for each one.
    const auto slot =
        FindRecord(prefabs.leagueSlotSettings, &schema::TLeagueSlotSettings::slot, *track->slot);
    if (slot->unlockTrophyCups <= trophies && (onlySlot == 0 || slot->slot == onlySlot))
      tracks.push_back(track->id);
  }
  // Empty when the trophies open no track in the slot; the online test drops such line-ups by this
  // answer.
  if (tracks.empty()) return {};
  return tracks[static_cast<size_t>(turn) % tracks.size()];
}

// What the drivers have reached, by stage.
class Table {
 public:
  void Add(const std::string& stage, const Driver& driver, bool isWon) {
    // The first race of a cell creates its tally with zeros, so a tally that exists has at least
    // one race and Print() can divide by it.
    Tally& tally = _tallies[stage][driver.name];
    ++tally.races;
    tally.won += isWon;
  }
  void AddBestOfTeamRace(bool isWon) {
    ++_bestOfTeamRaces.races;
    _bestOfTeamRaces.won += isWon;
  }

  void Print() const {
    std::string heading = "| Goal reached |", line = "|---|";
    for (const Driver& driver : drivers) {
      heading += Format(" {0} |", driver.name);
      line += "---|";
    }
    std::printf("\n%s\n%s\n", heading.c_str(), line.c_str());
    for (const auto& [stage, byDriver] : _tallies) {
      std::string row = Format("| {0} |", stage);
      // Goes by the list of drivers, not by the tallies, to keep each cell under its heading.
      for (const Driver& driver : drivers) {
        const auto tally = byDriver.find(driver.name);
        // A driver left out by FAIR_RACES_BY gets an empty cell. Whole numbers round down: 2 of 3
        // won are 66 %.
        row += tally == byDriver.end() ? " |"
                                       : Format(" {0} % |", 100 * tally->second.won / tally->second.races);
      }
      std::printf("%s\n", row.c_str());
    }
    std::printf("\nThe player had the most points of all in %d team races, and won %d of them\n",
                _bestOfTeamRaces.races, _bestOfTeamRaces.won);
  }

 private:
  struct Tally {
    int races = 0, won = 0;
  };
  std::map<std::string, std::map<std::string, Tally>> _tallies;  // by stage and driver
  Tally _bestOfTeamRaces;  // in which the player had the most points of all
};

// How often players of different skill reach the first goal of each mode's races. They drive the cars that the players of
// gameserver/tests/journey_test.cpp have by then, so run that test first: it leaves their accounts in the build folder.
//
//   FAIR_RACES=30 build/app_tests --gtest_filter='*FairRaces.*'   # so many races for each cell of the table
//   FAIR_RACES_OF=Daily FAIR_RACES_BY=clumsy FAIR_RACES=30 ...    # rows, or races by id, and drivers that begin so
//   FAIR_RACES_WHO=Newcomer FAIR_RACES=30 ...                     # or Casual, or Diligent
//   FAIR_RACES_SEED=1000 FAIR_RACES=30 ...                         # other races than those by which something was tuned
//   FAIR_RACES_LEVEL=15 FAIR_RACES_OF=daily_sport_4 FAIR_RACES=30 ...  # the same cars at this level: does an upgrade pay?
class FairRaces : public SessionTest {
 protected:
  // The row of the table.
  static std::string StageOf(const std::string& race) {
    if (race < "race_1_4" && race >= "race_1_1") return "Campaign, 1.1 to 1.3";
    if (race.starts_with("race_1_")) return "Campaign, rest of chapter 1";
    // In race_12_3 the next underscore after position 5 is at 7, which leaves two characters from
    // 5 on, '12'. Chapter 1 has been dealt with above.
    if (race.starts_with("race_")) return "Campaign, chapter " + race.substr(5, race.find('_', 5) - 5);
    if (race.starts_with("daily_")) return "Daily challenge";
    return race.starts_with("league_") ? "Leagues, offline" : race;  // each event has its own
  }

  Table table;

  void EnterGarage() {
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    // A failed ASSERT leaves only this method, so callers that must stop wrap it in
    // ASSERT_NO_FATAL_FAILURE.
    ASSERT_TRUE(FramesUntil([this] {
      return world.ActiveScene().Name().starts_with("Garage_new") && !LoadingSceneManager::IsLoading();
    }));
  }

  // As if the game server had sent it.
  static void TakeAccount(const LineUp& lineUp) {
    // Copied, because a race may change the profile and the line-up is driven again by other
    // drivers. The car is chosen last, as it must belong to the fleet of the new profile.
    Profile::Instance()->SetServerProfileFromServer(schema::Copy(*lineUp.account));
    CollectionsManager::Instance().Init();
    Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(lineUp.car);
  }

  // As the pages of its mode do it.
  static void StartRace(const std::string& id) {
    const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
    // Campaign races and events have separate lists; an id missing in the first is taken for an
    // event's, whose type then decides which manager starts it.
    if (const auto race = FindRecord(prefabs.campaignRacesPrefab, &schema::TCampaignRacePrefab::id, id))
      return CampaignManager::Instance()->RunCheatRace(race);
    const auto event = FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, id);
    if (event->eventType == schema::TGameEventType::DailyChallengeRace) {
      const auto races = ActiveDailyChallengeCarClass::Create(event->allowedCarClass, {});
      DailyChallengeManager::Instance()->StartRace(races->GetRaceById(id));
    } else if (event->eventType == schema::TGameEventType::WeeklyChallengeRace) {
      // StartRace() takes no id, so the challenge is first made active with this event.
      WeeklyChallengeManager::Instance()->UpdateProgress(std::make_shared<schema::TWeeklyChallengeState>(
          schema::TWeeklyChallengeState{.isActive = true, .eventId = id}));
      WeeklyChallengeManager::Instance()->StartRace();
    } else {
      GameEventsManager::Instance()->TryToStartRace(std::make_shared<ActiveGameEvent>(event));
    }
  }

  void StartGame() {
    // Races are reported to a game server that isn't there.
    log.Allow("");
    ASSERT_NO_FATAL_FAILURE(Start("finish_first"));
    // KeyDriver is to steer the player's car, and an autopilot would drive in its place.
    RaceStarter::SetAutopilot(false);
  }

  void Drive(const LineUp& lineUp, const Driver& driver, int turn) {
    constexpr double longestRace = 240, longestFinish = 25, secondsPerFrame = 0.04;
    ASSERT_NO_FATAL_FAILURE(EnterGarage());
    // Seeded after the garage has loaded and before the race is set up, so that what loading draws
    // doesn't shift the dice of the race.
    Random::Shared() = Random(static_cast<uint64_t>(turn));
    const bool isLeague = lineUp.race.starts_with("league");
    TakeAccount(lineUp);
    if (isLeague)
      StartLeagueRace(turn, lineUp.trophies);
    else
      StartRace(lineUp.race, driver.rankToSpare);
    ASSERT_TRUE(FramesUntil([] { return Race::Instance() && !LoadingSceneManager::IsLoading(); }));
    KeyDriver player(driver.skills, static_cast<uint32_t>(turn));
    // Gives the keys before each frame, and stops once the race is no longer active. After 240 s,
    // or 6000 frames of 0.04 s, it gives up without a failure, and the result counts as it stands.
    for (double passed = 0; passed < longestRace; passed += secondsPerFrame) {
      player.OnFrame();
      Frames(1, secondsPerFrame);
      if (RaceEndController::IsGameStarted() && !RaceEndController::IsRaceActive()) break;
    }
    // Taken before the wait below, since the gaps of rivals still driving are estimated from where
    // they are now.
    const std::string rivals = RivalsOnFinish();
    if (isLeague)  // the team's result depends on all
      std::ignore = FramesUntil(
          [] {
            return std::ranges::all_of(Opponents(), [](const auto& racer) { return racer->isRaceEnded; });
          },
          longestFinish);

    // League races count by the result that the game itself gives, the others by the goal.
    const bool isWon = isLeague ? RaceEndUtils::GetPlayerRaceResult(Player()).isWinner : IsFirstGoalReached();
    if (isLeague && RaceEndController::IsTeamRace() && RaceEndUtils::GetPlayerRaceResult(Player()).isMvp) {
      table.AddBestOfTeamRace(isWon);
    }
    table.Add(StageOf(lineUp.race), driver, isWon);
    const std::string race =
        isLeague ? lineUp.race + " " + RaceEndController::TargetRaceEvent()->codeName
                 : Format("{0} ({1} above its rank)", lineUp.race,
                          RatingInfluence::CalculateDeltaRating(RecommendedRankOf(lineUp.race)));
    const auto count = [](RaceStatsType type) { return RaceStats::GetCountByAllCars(Player().id, type); };
    std::printf("%s, %s, %s level %d: place %d, %.1f s, %s; %d wrecks, %d s on walls; rivals%s\n",
                race.c_str(), driver.name, ToText(lineUp.car).c_str(), Player().carLevel,
                Board().PositionOf(Player()), Player().stoppedTime, isWon ? "reached" : "missed",
                count(RaceStatsType::Destroyed), count(RaceStatsType::WallCollisions), rivals.c_str());
    std::fflush(stdout);
  }

 private:
  // 0 where the event recommends none.
  static int RecommendedRankOf(const std::string& id) {
    const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
    if (const auto race = FindRecord(prefabs.campaignRacesPrefab, &schema::TCampaignRacePrefab::id, id))
      return race->recommendedRank;
    return FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, id)->recommendedRank;
  }

  // A car that is to have rank to spare is raised until it does.
  static void StartRace(const std::string& id, float rankToSpare) {
    const auto car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
    if (const int level = NumberFrom("FAIR_RACES_LEVEL")) car->SetLevel(level);
    // A recommended rank of 400 with 0.15 to spare wants 460.
    const float wantedRank = float(RecommendedRankOf(id)) * (1 + rankToSpare);
    for (int level = car->Level(); rankToSpare > 0 && RatingManager::GetRating(*car) < wantedRank;) {
      car->SetLevel(++level);
      // A car that doesn't take the level can't be raised further, and the loop would not end
      // otherwise.
      if (car->Level() < level) break;
    }
    StartRace(id);
  }

  static bool IsFirstGoalReached() {
    if (RaceEndController::CurrentMode() == schema::TRaceMode::Campaign)
      return CampaignManager::Instance()->IsKeyGoalReached();
    if (RaceEndController::CurrentMode() == schema::TRaceMode::DailyChallenge)
      return DailyChallengeManager::Instance()->IsAnyGoalReached();
    const WeeklyChallengeManager& weekly = *WeeklyChallengeManager::Instance();
    const GameEventPtr event =
        weekly.IsRaceActive() ? weekly.StartedRace() : GameEventsManager::Instance()->CurrentEvent();
    // A list of one goal makes the question about the first goal only.
    return GameEventGoalsHelper::IsAnyGoalReached({event->Goals().front()});
  }

  static void StartLeagueRace(int turn, int trophies) {
    // Many races run in one process, so the teams of the one before must go first.
    TeamCompetitionManager::Instance()->ClearTeams();
    RaceEndController::SetMode(schema::TRaceMode::League);
    RaceStarter::StartLocalRace(RaceListAsset::AllRaces().GetRaceByCodeName(LeagueRace(turn, trophies)));
  }

  // By how many seconds each opponent was slower than the player, the first one first. The way that is left counts at the
  // speed of that moment.
  static std::string RivalsOnFinish() {
    std::vector<float> gaps;
    for (const auto& rival : Opponents()) {
      const float speed = rival->currentCarController ? rival->currentCarController->CurrentSpeedMs() : 0;
      // A finished rival's gap is negative if he was faster. One with 100 m left at 50 m/s counts
      // as 2 s behind, and one that stands as 5 s, since 20 m/s is the least speed, which also
      // avoids dividing by zero.
      gaps.push_back(rival->isRaceEnded ? rival->stoppedTime - Player().stoppedTime
                                        : Board().GetDistance(*rival) / std::max(speed, 20.0f));
    }
    std::ranges::sort(gaps);
    std::string text;
    for (const float gap : gaps) text += Format(" {0}", Round(gap * 10) / 10);
    return text;
  }
};

TEST_F(FairRaces, AreWonByDrivingWell) {
  if (RacesForEachCell() == 0) GTEST_SKIP() << "FAIR_RACES is not set";
  std::map<std::string, std::vector<LineUp>> stages;
  for (const LineUp& lineUp : ReadLineUps())
    if (const std::string stage = StageOf(lineUp.race);
        IsWanted("FAIR_RACES_OF", stage) || IsWanted("FAIR_RACES_OF", lineUp.race))
      stages[stage].push_back(lineUp);
  if (stages.empty()) return;
  ASSERT_NO_FATAL_FAILURE(StartGame());
  for (const auto& [stage, lineUps] : stages)
    ASSERT_NO_FATAL_FAILURE(DriveAll(lineUps, [this](auto&&... race) { Drive(race...); }));
  table.Print();
}

// What FairRaces measures is only worth something if it drives the races that players drive.
class RealRaces : public FairRaces {
 public:
  struct Start {
    LineUp lineUp;
    std::string opponents;
  };

  // Those of today's championship and weekly challenge, as their pages start them with a game server.
  std::vector<Start> StartWithServer() {
    StartMidGame();
    // Its bonus makes the car better.
    CollectionsManager::Instance().Cars().ClaimCar(Profile::Instance()->CarList().front()->ModelId(), {});
    std::vector<Start> races;
    const GameEventPtr cup = GameEventsManager::Instance()->GetChampionshipEvent();
    races.push_back(Meet(*cup, [&] { GameEventsManager::Instance()->TryToStartRace(cup); }));
    races.push_back(Meet(*WeeklyChallengeManager::Instance()->TodayRace(),
                         [] { WeeklyChallengeManager::Instance()->StartRace(); }));
    return races;
  }

  std::string StartAsMeasured(const LineUp& lineUp) {
    // The same object measures several line-ups, but the game starts only once.
    if (!RaceTrial::IsRunning()) StartGame();
    EnterGarage();
    TakeAccount(lineUp);
    StartRace(lineUp.race);
    return OpponentsOfNextRace();
  }

 private:
  // Instances are made by hand rather than by TEST_F, and the class would be abstract without a
  // body.
  void TestBody() override {}

  Start Meet(const ActiveGameEvent& event, const std::function<void()>& start) {
    EnterGarage();
    // The first owned car that the event admits is taken. Level, stars and trophies stay 0 in the
    // result, because the offline start reads only the account, the car and the race.
    const auto limits = InternalCarLimitation::CreateLimitationsFromEventPrefab(
        *event.EventPrefab(), RemotePrefabsManager::Prefabs());
    const auto& cars = Profile::Instance()->CarList();
    const auto car = std::ranges::find_if(cars, [&](const auto& own) { return IsCarAllowed(limits, *own); });
    Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar((*car)->BaseId());
    start();
    const std::string opponents = OpponentsOfNextRace();
    // Copied, since this game and its profile are gone when the line-up is used.
    return {{.race = event.EventPrefab()->id,
             .car = (*car)->BaseId(),
             .account = schema::Copy(Profile::Server())},
            opponents};
  }

  std::string OpponentsOfNextRace() {
    // Sees the loading begin before waiting for its end; otherwise a race from before could pass
    // for the new one.
    EXPECT_TRUE(FramesUntil(LoadingSceneManager::IsLoading));
    EXPECT_TRUE(FramesUntil([] { return Race::Instance() && !LoadingSceneManager::IsLoading(); }));
    RaceEvent& race = *RaceEndController::TargetRaceEvent();
    // Mode, rating, difficulty and spring go into the text as well, so that a difference in any of
    // them fails the comparison.
    std::string text = Format("{0} for {1}, difficulty {2}, spring {3}:", RaceEndController::CurrentMode(),
                              RatingInfluence::CalculateDeltaRating(0), race.aiDifficulty.common,
                              Upward<RaceSprings>::Get().CurrentSpring().springId);
    Random::Shared() = Random(1);  // the same dice in both games
    // Draws the bots again after the seeding, since the two games may have used up different
    // amounts of dice until here.
    race.opponentBotSettings.Single_CreateBots(race.opponentsLimit);
    for (int i = 0; i < race.opponentsLimit; ++i) {
      const auto [car, level] = race.opponentBotSettings.Single_GetBot(i);
      text += Format(" {0} {1}", car, level);
    }
    return text;
  }
};

TEST(RealRacesTest, HaveTheOpponentsThatAreMeasured) {
  std::vector<RealRaces::Start> races;
  {
    EventCalendar calendar(EventCalendar::winterEnded);
    // The temporary lives until the end of this statement, so its game is gone before the next
    // object starts another.
    races = RealRaces().StartWithServer();
  }
  RealRaces measured;
  for (const auto& [lineUp, opponents] : races) EXPECT_EQ(measured.StartAsMeasured(lineUp), opponents);
}

// The leagues' usual race: one player and seven bots on a race server, 20 ms away.
class OnlineFairRaces : public testing::Test {
 protected:
  // What the game server tells the race server. The configuration is only there while a World is.
  static RaceAssignment Assign(const LineUp& lineUp, int slot, int turn) {
    SetInfoLog(false);  // as the race's own processes do
    World world;
    // No frame runs here, so the two steps of initialisation are called by hand, in their order.
    auto& configuration = SceneObject::Create("configuration").Add<RemotePrefabsManager>();
    configuration.Init();
    configuration.LateInit();
    const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
    const auto bonuses = ClaimedBonusesFor(prefabs, *lineUp.account->collectionProgress,
                                           CarInfo::TryGetModelByBaseId(lineUp.car));
    return {.raceCodeName = LeagueRace(turn, lineUp.trophies, slot),
            .reservations = {{.car = lineUp.car,
                              .level = lineUp.level,
                              .stars = lineUp.stars,
                              .cups = lineUp.trophies,
                              .bonuses = bonuses,
                              .bonusesRankGain = BonusRankGain(prefabs, bonuses)}}};
  }

  void Drive(int slot, const LineUp& lineUp, const Driver& driver, int turn) {
    const RaceAssignment assignment = Assign(lineUp, slot, turn);
    const std::string& code = assignment.raceCodeName;
    // Called for server and client alike. The driver is made in the client's first frame, so that
    // the server has none; the lambda is mutable to keep it.
    const auto afterFrame = [&, player = std::shared_ptr<KeyDriver>()](int peer, Json& notes) mutable {
      if (peer == OnlineRace::server) return NoteResult(notes);
      if (!player) player = std::make_shared<KeyDriver>(driver.skills, static_cast<uint32_t>(turn));
      player->OnFrame();
    };
    OnlineRace race({.link = {.delay = 0.02},
                     .clients = 1,
                     .seed = turn,
                     .race = code,
                     .track = "",
                     .racePrefix = "",
                     .player = assignment.reservations.front(),
                     .hasAutopilot = false,
                     .afterFrame = afterFrame});
    ASSERT_TRUE(race.RunToTheEnd(300));
    // The result is the server's, noted by NoteResult(), not what the client believes.
    const Json notes = race.Report(OnlineRace::server)["notes"];
    const bool isWon = notes["isWinner"].AsBool();
    table.Add(StageOf(slot), driver, isWon);
    if (notes["isBestOfTeamRace"].AsBool()) table.AddBestOfTeamRace(isWon);
    std::printf("%s %s online, %s, %s level %d: place %d, %.1f s, %s; %d wrecks, %d s on walls\n",
                lineUp.race.c_str(), code.c_str(), driver.name, ToText(lineUp.car).c_str(), lineUp.level,
                int(notes["place"].AsInteger()), notes["time"].AsNumber(), isWon ? "reached" : "missed",
                int(notes["wrecks"].AsInteger()), int(notes["walls"].AsInteger()));
    std::fflush(stdout);
  }

  static std::string StageOf(int slot) { return Format("Leagues, online, slot {0}", slot); }

  // As the race server books it.
  static void NoteResult(Json& notes) {
    const Participant& racer = *TeamCompetitionManager::Instance()->Players().at(0)->participant;
    // Writes once: 'place' marks that it is done, and later frames change nothing. In a team race
    // the player's finish isn't enough, since the winning team must be known before isWinner means
    // anything.
    if (notes.Has("place") || !racer.isRaceEnded ||
        (RaceEndController::IsTeamRace() && !RaceEndUtils::IsWinningTeamKnown()))
      return;
    const auto count = [&](RaceStatsType type) { return RaceStats::GetCountByAllCars(racer.id, type); };
    const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(racer);
    notes = Json::Object{{"place", racer.positionOnFinish},
                         {"time", racer.stoppedTime},
                         {"isWinner", result.isWinner},
                         {"isBestOfTeamRace", result.isMvp && RaceEndController::IsTeamRace()},
                         {"wrecks", count(RaceStatsType::Destroyed)},
                         {"walls", count(RaceStatsType::WallCollisions)}};
  }

  Table table;
};

TEST_F(OnlineFairRaces, AreWonByDrivingWell) {
  if (RacesForEachCell() == 0) GTEST_SKIP() << "FAIR_RACES is not set";
  std::vector<LineUp> all = ReadLineUps();
  std::erase_if(all, [](const LineUp& lineUp) { return !lineUp.race.starts_with("league_"); });
  for (int slot = 1; slot <= 3; ++slot) {
    std::vector<LineUp> lineUps = all;
    // Turn 0 serves as a probe: whether a slot has an open track depends on the trophies, not on
    // the turn.
    std::erase_if(lineUps,
                  [slot](const LineUp& lineUp) { return Assign(lineUp, slot, 0).raceCodeName.empty(); });
    if (lineUps.empty() || !IsWanted("FAIR_RACES_OF", StageOf(slot))) continue;
    ASSERT_NO_FATAL_FAILURE(DriveAll(lineUps, [&](auto&&... race) { Drive(slot, race...); }));
  }
  table.Print();
}

}  // namespace
}  // namespace zr
