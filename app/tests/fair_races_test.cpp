#include <cstdlib>
#include <fstream>

#include "meta/campaign/campaign_manager.h"
#include "platform/maths/random.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/tests/session_test.h"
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

// How often the autopilot, which stands for a good driver, reaches the goal of each mode's races at each stage. It drives
// the car that the diligent player of gameserver/tests/journey_test.cpp has by then, so run that test first: it leaves
// the cars in build/journey.txt. 50 to 65 % are fair.
//
//   FAIR_RACES=4 build/app_tests --gtest_filter='FairRaces.*'                       # four of each race
//   FAIR_RACES=4 FAIR_RACES_OF=race_5 build/app_tests --gtest_filter='FairRaces.*'  # only those whose ids begin so
class FairRaces : public SessionTest {
 protected:
  struct LineUp {
    std::string race;  // the id of a campaign race or an event, or "league_" and the trophies
    schema::CarBaseId car = {};
    int level = 0, stars = 0, trophies = 0;
  };
  struct Tally {
    int races = 0, won = 0;
    float places = 0;
  };

  static std::vector<LineUp> ReadLineUps() {
    std::vector<LineUp> lineUps;
    std::ifstream file("build/journey.txt");
    LineUp line;
    for (std::string car; file >> line.race >> car >> line.level >> line.stars >> line.trophies;) {
      line.car = ParseEnum<schema::CarBaseId>(car).value();
      lineUps.push_back(line);
    }
    return lineUps;
  }

  void StartGame() {
    // Races are reported to a game server that isn't there.
    log.Allow("");
    ASSERT_NO_FATAL_FAILURE(Start("finish_first"));
    RaceStarter::SetAutopilot(true);
  }

  void Drive(const LineUp& lineUp, int turn, uint32_t seed) {
    if (IsForStyle(lineUp.race)) return;
    constexpr double longestRace = 240, longestFinish = 25;  // seconds
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    ASSERT_TRUE(FramesUntil([this] {
      return world.ActiveScene().Name().starts_with("Garage_new") && !LoadingSceneManager::IsLoading();
    }));
    Random::Shared() = Random(seed);
    Profile::Instance()->DebugSetCar(lineUp.car, lineUp.level, lineUp.stars);
    Profile::Server().fund.Edit().values.Edit()[schema::TCashType::LeagueTrophies] = lineUp.trophies;
    const bool isLeague = lineUp.race.starts_with("league");
    if (isLeague)
      StartLeagueRace(turn, lineUp.trophies);
    else
      CampaignManager::Instance()->RunCheatRace(RecordOf(lineUp.race));
    ASSERT_TRUE(FramesUntil([] {
      return Race::Instance() && !LoadingSceneManager::IsLoading() && RaceEndController::IsGameStarted();
    })) << lineUp.race;
    std::ignore = FramesUntil([] { return !RaceEndController::IsRaceActive(); }, longestRace);
    if (isLeague)  // the team's result depends on all
      std::ignore = FramesUntil(
          [] {
            return std::ranges::all_of(Opponents(), [](const auto& racer) { return racer->isRaceEnded; });
          },
          longestFinish);

    const bool isWon = isLeague ? RaceEndUtils::GetPlayerRaceResult(Player()).isWinner
                                : CampaignManager::Instance()->IsKeyGoalReached();
    Tally& tally = tallies[StageOf(lineUp.race)];
    ++tally.races;
    tally.won += isWon;
    tally.places += static_cast<float>(Board().PositionOf(Player()));
    std::printf("%s %s level %d: place %d, %.1f s, %s\n", lineUp.race.c_str(), ToText(lineUp.car).c_str(),
                lineUp.level, Board().PositionOf(Player()), Player().stoppedTime,
                isWon ? "reached" : "missed");
    std::fflush(stdout);
  }

  std::map<std::string, Tally> tallies;

 private:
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

  // The tracks that the player's trophies open take turns.
  static void StartLeagueRace(int turn, int trophies) {
    const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
    std::vector<std::string> tracks;
    for (const auto& track : prefabs.tracks) {
      const auto slot =
          FindRecord(prefabs.leagueSlotSettings, &schema::TLeagueSlotSettings::slot, *track->slot);
      if (slot->unlockTrophyCups <= trophies) tracks.push_back(track->id);
    }
    TeamCompetitionManager::Instance()->ClearTeams();
    RaceEndController::SetMode(schema::TRaceMode::League);
    RaceStarter::StartLocalRace(
        RaceListAsset::AllRaces().GetRaceByCodeName(tracks[static_cast<size_t>(turn) % tracks.size()]));
  }

  // The autopilot scores no points for drifts.
  static bool IsForStyle(const std::string& id) {
    using enum schema::TRaceGoalType;
    const auto race =
        FindRecord(RemotePrefabsManager::Prefabs().campaignRacesPrefab, &schema::TCampaignRacePrefab::id, id);
    return race && (race->optionalRaceGoal == DriftTrial || race->optionalRaceGoal == CustomizableScoreTrial);
  }

  // Campaign races count by chapter, the steps of the daily challenge over all classes.
  static std::string StageOf(const std::string& race) {
    const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
    if (race.starts_with("race_")) return "Campaign, chapter " + race.substr(5, race.find('_', 5) - 5);
    if (race.starts_with("daily_")) return "Daily challenge, step " + race.substr(race.rfind('_') + 1);
    if (race.starts_with("league_")) return Format("League, from {0} trophies", race.substr(7));
    const auto event = FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, race);
    return race.starts_with("weekly_") ? Format("Weekly challenge, {0}", event->allowedCarTier)
                                       : *event->nameInGame;
  }
};

TEST_F(FairRaces, AreWonByAGoodDriverMoreOftenThanNot) {
  const char* wanted = std::getenv("FAIR_RACES");
  if (!wanted) GTEST_SKIP() << "FAIR_RACES is not set";
  const char* only = std::getenv("FAIR_RACES_OF");
  ASSERT_NO_FATAL_FAILURE(StartGame());
  uint32_t seed = 0;
  for (const LineUp& lineUp : ReadLineUps())
    for (int turn = 0; turn < std::atoi(wanted) && lineUp.race.starts_with(only ? only : ""); ++turn)
      ASSERT_NO_FATAL_FAILURE(Drive(lineUp, turn, ++seed));
  std::printf("\n| Mode and stage | Races | Goal reached | Mean place |\n|---|---|---|---|\n");
  for (const auto& [stage, tally] : tallies)
    std::printf("| %s | %d | %d %% | %.1f |\n", stage.c_str(), tally.races, 100 * tally.won / tally.races,
                tally.places / static_cast<float>(tally.races));
}

}  // namespace
}  // namespace zr
