#include <cstdlib>
#include <fstream>

#include "app/tests/key_driver.h"
#include "meta/campaign/campaign_manager.h"
#include "platform/maths/random.h"
#include "race/car/rating/rating_influence.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/online_race.h"
#include "race/tests/session_test.h"
#include "schema/enumerations/achievements.h"
#include "schema/find_record.h"
#include "schema/types/analytics.h"
#include "schema/types/campaign.h"
#include "schema/types/challenges.h"
#include "schema/types/economy.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "schema/types/matchmaking.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

struct Driver {
  const char* name;
  DrivingSkills skills;
  // Share by which his car is above the race's recommended rank; 0: the car of the line-up.
  float rankToSpare = 0;
};
constexpr DrivingSkills beginner{.charges = 1, .isClumsy = true};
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

struct LineUp {
  std::string race;  // the id of a campaign race or an event, or "league_" and the trophies
  schema::CarBaseId car = {};
  int level = 0, stars = 0, trophies = 0;
};

std::vector<LineUp> ReadLineUps() {
  std::vector<LineUp> lineUps;
  std::ifstream file("build/journey.txt");
  LineUp line;
  for (std::string car; file >> line.race >> car >> line.level >> line.stars >> line.trophies;) {
    line.car = ParseEnum<schema::CarBaseId>(car).value();
    lineUps.push_back(line);
  }
  return lineUps;
}

int RacesForEachCell() {
  const char* count = std::getenv("FAIR_RACES");
  return count ? std::atoi(count) : 0;
}

bool IsWanted(const char* variable, std::string_view name) {
  const char* start = std::getenv(variable);
  return !start || name.starts_with(start);
}

// Every wanted driver drives, and the line-ups take turns.
void DriveAll(const std::vector<LineUp>& lineUps,
              const std::function<void(const LineUp&, const Driver&, int turn)>& drive) {
  for (const Driver& driver : drivers)
    for (int turn = 0; turn < RacesForEachCell() && IsWanted("FAIR_RACES_BY", driver.name); ++turn)
      ASSERT_NO_FATAL_FAILURE(drive(lineUps[static_cast<size_t>(turn) % lineUps.size()], driver, turn));
}

// The tracks that the player's trophies open take turns.
std::string LeagueRace(int turn, int trophies) {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  std::vector<std::string> tracks;
  for (const auto& track : prefabs.tracks) {
    const auto slot =
        FindRecord(prefabs.leagueSlotSettings, &schema::TLeagueSlotSettings::slot, *track->slot);
    if (slot->unlockTrophyCups <= trophies) tracks.push_back(track->id);
  }
  return tracks[static_cast<size_t>(turn) % tracks.size()];
}

// What the drivers have reached, by stage.
class Table {
 public:
  void Add(const std::string& stage, const Driver& driver, bool isWon) {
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
      for (const Driver& driver : drivers) {
        const auto tally = byDriver.find(driver.name);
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

// How often players of different skill reach the goal of each mode's races. They drive the car that the diligent player
// of gameserver/tests/journey_test.cpp has by then, so run that test first: it leaves the cars in build/journey.txt.
//
//   FAIR_RACES=30 build/app_tests --gtest_filter='*FairRaces.*'   # so many races for each cell of the table
//   FAIR_RACES_OF=Daily FAIR_RACES_BY=clumsy FAIR_RACES=30 ...    # rows, or races by id, and drivers that begin so
class FairRaces : public SessionTest {
 protected:
  // The row of the table.
  static std::string StageOf(const std::string& race) {
    if (race < "race_1_4" && race >= "race_1_1") return "Campaign, 1.1 to 1.3";
    if (race.starts_with("race_1_")) return "Campaign, rest of chapter 1";
    if (race.starts_with("race_")) return "Campaign, chapter " + race.substr(5, race.find('_', 5) - 5);
    if (race.starts_with("daily_")) return "Daily challenge";
    if (race.starts_with("weekly_")) return "Weekly challenge";
    return race.starts_with("league_") ? "Leagues, offline" : "Events and championships";
  }

  Table table;

  void StartGame() {
    // Races are reported to a game server that isn't there.
    log.Allow("");
    ASSERT_NO_FATAL_FAILURE(Start("finish_first"));
    RaceStarter::SetAutopilot(false);
  }

  void Drive(const LineUp& lineUp, const Driver& driver, int turn) {
    constexpr double longestRace = 240, longestFinish = 25, secondsPerFrame = 0.04;
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    ASSERT_TRUE(FramesUntil([this] {
      return world.ActiveScene().Name().starts_with("Garage_new") && !LoadingSceneManager::IsLoading();
    }));
    Random::Shared() = Random(static_cast<uint64_t>(turn));
    Profile::Instance()->DebugSetCar(lineUp.car, lineUp.level, lineUp.stars);
    Profile::Server().fund.Edit().values.Edit()[schema::TCashType::LeagueTrophies] = lineUp.trophies;
    const bool isLeague = lineUp.race.starts_with("league");
    if (isLeague)
      StartLeagueRace(turn, lineUp.trophies);
    else
      StartRace(lineUp.race, driver.rankToSpare);
    ASSERT_TRUE(FramesUntil([] { return Race::Instance() && !LoadingSceneManager::IsLoading(); }));
    KeyDriver player(driver.skills, static_cast<uint32_t>(turn));
    for (double passed = 0; passed < longestRace; passed += secondsPerFrame) {
      player.OnFrame();
      Frames(1, secondsPerFrame);
      if (RaceEndController::IsGameStarted() && !RaceEndController::IsRaceActive()) break;
    }
    const std::string rivals = RivalsOnFinish();
    if (isLeague)  // the team's result depends on all
      std::ignore = FramesUntil(
          [] {
            return std::ranges::all_of(Opponents(), [](const auto& racer) { return racer->isRaceEnded; });
          },
          longestFinish);

    const bool isWon = isLeague ? RaceEndUtils::GetPlayerRaceResult(Player()).isWinner
                                : CampaignManager::Instance()->IsKeyGoalReached();
    if (isLeague && RaceEndController::IsTeamRace() && RaceEndUtils::GetPlayerRaceResult(Player()).isMvp) {
      table.AddBestOfTeamRace(isWon);
    }
    table.Add(StageOf(lineUp.race), driver, isWon);
    const std::string race =
        isLeague
            ? lineUp.race + " " + RaceEndController::TargetRaceEvent()->codeName
            : Format("{0} ({1} above its rank)", lineUp.race,
                     RatingInfluence::CalculateDeltaRating(*CampaignManager::Instance()->RecommendedRank()));
    const auto count = [](RaceStatsType type) { return RaceStats::GetCountByAllCars(Player().id, type); };
    std::printf("%s, %s, %s level %d: place %d, %.1f s, %s; %d wrecks, %d s on walls; rivals%s\n",
                race.c_str(), driver.name, ToText(lineUp.car).c_str(), Player().carLevel,
                Board().PositionOf(Player()), Player().stoppedTime, isWon ? "reached" : "missed",
                count(RaceStatsType::Destroyed), count(RaceStatsType::WallCollisions), rivals.c_str());
    std::fflush(stdout);
  }

 private:
  // A car that is to have rank to spare is raised until it does.
  static void StartRace(const std::string& id, float rankToSpare) {
    const auto race = RecordOf(id);
    const auto car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
    for (int level = car->Level();
         rankToSpare > 0 &&
         RatingManager::GetRating(*car) < static_cast<float>(race->recommendedRank) * (1 + rankToSpare);) {
      car->SetLevel(++level);
      if (car->Level() < level) break;
    }
    CampaignManager::Instance()->RunCheatRace(race);
  }

  // Events that recommend none are balanced by the player's trophies alone: nothing makes up for his car.
  static int RecommendedRank(const schema::TGameEventPrefab& event) {
    const int rank = event.recommendedRank;
    return rank > 0 ? rank
                    : RatingManager::GetRating(*Profile::Instance()->Fleets().CurrentFleet().CurrentCar());
  }

  // The event's race as one of the campaign, which can be started without a server: the mode makes no difference to how
  // it is driven.
  static std::shared_ptr<schema::TCampaignRacePrefab> RecordOf(const std::string& id) {
    const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
    if (auto race = FindRecord(prefabs.campaignRacesPrefab, &schema::TCampaignRacePrefab::id, id))
      return race;
    const auto event = FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, id);
    if (!event) throw std::invalid_argument("There is no race " + id);
    schema::TCampaignRacePrefab race{.id = id,
                                     .raceType = schema::TCampaignRaceType::Main,
                                     .scene = event->scene,
                                     .track = event->track,
                                     .botsNumber = event->botsNumber,
                                     .noStatists = event->noStatists,
                                     .statistCarId = event->statistCarId,
                                     .statistCountDesired = event->statistCountDesired,
                                     .statistSpawnRateLastToFirst = event->statistSpawnRateLastToFirst,
                                     .statistSpawnOffsetFirst = event->statistSpawnOffsetFirst,
                                     .statistSpawnOffsetLast = event->statistSpawnOffsetLast,
                                     .aiDifficulty = event->aiDifficulty,
                                     .springId = event->springId,
                                     .stuffing = event->stuffing,
                                     .recommendedRank = RecommendedRank(*event),
                                     .raceTimeLimit = event->raceTimeLimit};
    if (auto goal =
            FindRecord(prefabs.dailyChallengeGoals, &schema::TDailyChallengeGoal::id, event->dcGoalId)) {
      race.oneStarGoalType = goal->type;
      race.oneStarGoalParam = goal->paramD;
    } else {
      const auto first =
          FindRecord(prefabs.gameEventGoals, &schema::TGameEventRaceGoal::id, event->raceGoalIds->front());
      race.oneStarGoalType = first->type;
      race.oneStarGoalParam = *first->param;
    }
    return std::make_shared<schema::TCampaignRacePrefab>(race);
  }

  static void StartLeagueRace(int turn, int trophies) {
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

// The leagues' usual race: one player and seven bots on a race server, 20 ms away.
class OnlineFairRaces : public testing::Test {
 protected:
  static constexpr const char* stage = "Leagues, online";

  // The configuration is only there while a World is.
  static std::string ChooseRace(int turn, int trophies) {
    SetInfoLog(false);  // as the race's own processes do
    World world;
    auto& configuration = SceneObject::Create("configuration").Add<RemotePrefabsManager>();
    configuration.Init();
    configuration.LateInit();
    return LeagueRace(turn, trophies);
  }

  void Drive(const LineUp& lineUp, const Driver& driver, int turn) {
    const std::string code = ChooseRace(turn, lineUp.trophies);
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
                     .car = lineUp.car,
                     .level = lineUp.level,
                     .stars = lineUp.stars,
                     .trophies = lineUp.trophies,
                     .hasAutopilot = false,
                     .afterFrame = afterFrame});
    ASSERT_TRUE(race.RunToTheEnd(300));
    const Json notes = race.Report(OnlineRace::server)["notes"];
    const bool isWon = notes["isWinner"].AsBool();
    table.Add(stage, driver, isWon);
    if (notes["isBestOfTeamRace"].AsBool()) table.AddBestOfTeamRace(isWon);
    std::printf("%s %s online, %s, %s level %d: place %d, %.1f s, %s; %d wrecks, %d s on walls\n",
                lineUp.race.c_str(), code.c_str(), driver.name, ToText(lineUp.car).c_str(), lineUp.level,
                int(notes["place"].AsInteger()), notes["time"].AsNumber(), isWon ? "reached" : "missed",
                int(notes["wrecks"].AsInteger()), int(notes["walls"].AsInteger()));
    std::fflush(stdout);
  }

  // As the race server books it.
  static void NoteResult(Json& notes) {
    const Participant& racer = *TeamCompetitionManager::Instance()->Players().at(0)->participant;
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
  std::vector<LineUp> lineUps = ReadLineUps();
  std::erase_if(lineUps, [](const LineUp& lineUp) {
    return !lineUp.race.starts_with("league_") ||
           !(IsWanted("FAIR_RACES_OF", stage) || IsWanted("FAIR_RACES_OF", lineUp.race));
  });
  if (lineUps.empty()) return;
  ASSERT_NO_FATAL_FAILURE(DriveAll(lineUps, [this](auto&&... race) { Drive(race...); }));
  table.Print();
}

}  // namespace
}  // namespace zr
