/*
 * Checks how driving becomes statistics, how a race's line-up is made and filled with bots, and
 * how the bots' cars are chosen by rank, tier, level and cups. The tests start a race first and
 * then work on the shared TeamCompetitionManager or on matching settings of their own. Those that
 * need a line-up of their own call ClearTeams before they add humans, and only then let bots fill
 * the rest.
 */
#include <ranges>

#include "race/car/rating/rating_influence.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/tests/session_test.h"
#include "schema/enumerations/events.h"
#include "schema/types/matchmaking.h"
#include "schema/types/prefabs.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

class Participants : public SessionTest, public Living {
 protected:
  static int Count(RaceStatsType type) { return RaceStats::GetCountByAllCars(Player().id, type); }
};

TEST_F(Participants, TurnWhatTheirCarDoesIntoStatistics) {
  Start("time_trial");
  int changes = 0;
  PlayerContext::onFoundsChange.Add(this, [&] { ++changes; });
  Participant& player = Player();
  // 1609.344 metres are a mile. Of the 2.5 miles two are counted, with a single notification, and
  // the half is kept for later.
  player.AddDriveDistance(2.5f * 1609.344f);
  EXPECT_EQ(Count(RaceStatsType::DriveDistance), 2);
  EXPECT_EQ(changes, 1);
  for (const float metres : {400, 420}) {  // the second drift begins before the car is straight
    player.StartDrift();
    player.AddDriveDistance(metres);
  }
  // The 50 metres after the wreck belong to no drift, so the drift length stays 400 + 420 = 820.
  // All 870 metres add to the half mile left over, which makes just over one more mile: 3 in
  // total.
  player.OnCarWrecked();  // which ends the drift
  player.AddDriveDistance(50);
  player.StartDrift();
  player.FinishDrift();
  EXPECT_EQ(Count(RaceStatsType::DriveDistance), 3);
  EXPECT_EQ(Count(RaceStatsType::DriftLength), 820);

  for (const int frames : {20, 60}) {  // less than half a second counts for nothing
    player.StartWallCollision();
    Frames(frames);
    player.StopWallCollision();
  }
  EXPECT_EQ(Count(RaceStatsType::WallCollisions), 1);
  // The wreck closes this collision after 60 frames. The 180 frames that follow and the late stop
  // must not count it again, so the total is 2 and not 3.
  player.StartWallCollision();
  Frames(60);
  player.OnCarWrecked();  // which ends the scraping
  Frames(180);
  player.StopWallCollision();
  EXPECT_EQ(Count(RaceStatsType::WallCollisions), 2);

  player.StartJump();
  player.AddJumpTime(1.5f);
  player.FinishJump();
  EXPECT_NEAR(RaceGoal::CreateEventRaceGeneralGoal(schema::TRaceGoalType::AirTrial, {}).Have(), 1.5f, 0.02f);

  // A second save on the same segment replaces the last one: 30 takes the place of 20, and the
  // previous one remains 10, from the segment before.
  player.SaveRoadPosition(RoadSegmentRef(1), 10, 0);
  player.SaveRoadPosition(RoadSegmentRef(2), 20, 0);
  player.SaveRoadPosition(RoadSegmentRef(2), 30, 0);
  EXPECT_EQ(player.PreviousSaved().splinePosition, 10);
  EXPECT_EQ(player.LastSaved().splinePosition, 30);

  // About 0.04 of a mile, from 3.04 driven. It has to outlive Clear, or the end of every race
  // would lose the player the mile he has begun.
  const float begunMile = player.UncountedMiles();
  EXPECT_GT(begunMile, 0);
  PlayerContext::Clear();  // as after every race
  EXPECT_EQ(Player().UncountedMiles(), begunMile);
}

TEST_F(Participants, AnOfflineTeamRaceHasThePlayerAndSevenBots) {
  // Limits the opponents to 3, yet the line-up still gets all of its 8 rows.
  Definition("takedown_cup_MP")->opponentsLimit = 3;
  RatingInfluence::Current() = {.isActive = true, .botsLevelIncrease = 3};  // left by an earlier race
  Start("takedown_cup_MP");
  TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  EXPECT_EQ(lineUp.GetTeam(1).size(), 4u);
  EXPECT_EQ(lineUp.GetTeam(2).size(), 4u);
  EXPECT_EQ(Opponents().size(), 3u);
  // Ids go down from -100 in the order of adding, so the eight rows have -100 to -107. The player
  // is added first and is the only one who isn't a bot. Level 1 for all shows that the 3 extra
  // levels set above have no effect here.
  for (int id = -100; const auto& row : lineUp.Players()) {
    EXPECT_EQ(row->serverId, id--);
    EXPECT_EQ(row->participant->isBot, row != lineUp.Players().front());
    EXPECT_GE(row->cups, 0);
    EXPECT_EQ(row->car->Level(), 1);
  }
  // A second call must keep the rows that exist instead of adding eight more.
  lineUp.CreateOffline(true);
  EXPECT_EQ(lineUp.Players().size(), 8u);
  EXPECT_FALSE(lineUp.GetTeamPlayerByConnectionId(9));
  EXPECT_EQ(log.Take("no place for connection 9"), 1);

  // Most takedowns first; equals keep their order.
  const Participant& best = *lineUp.Players()[2]->participant;
  // Two takedowns lift the third row above the player, who has none and so comes second.
  RaceStats::AddStatsForCar(best, RaceStatsType::DestroyCar, 2);
  const auto rows = lineUp.PopulateListForCurrentRace(lineUp.GetTeam(1));
  EXPECT_EQ(rows[0].id, best.id);
  EXPECT_TRUE(rows[0].isMvp);
  EXPECT_TRUE(rows[1].isPlayer);
  EXPECT_EQ(rows[1].place, 2);
  EXPECT_TRUE(lineUp.PopulateListForCurrentRace(lineUp.Players(), true).empty());
}

// Whoever burns nitro at the start would wreck him.
TEST_F(Participants, NobodyStartsBehindATeamMate) {
  Start("race_cup_MP");
  const SceneObject& place = CarSpawnManager::GetBasePoint().Object();
  for (const int team : {1, 2}) {
    // Offsets along the start's right-hand direction. How far forward a car stands doesn't matter,
    // so two cars in one column would have nearly the same value.
    std::vector<float> sides;  // metres
    for (const auto& row : TeamCompetitionManager::Instance()->GetTeam(team))
      sides.push_back(Dot(row->participant->currentCarController->Object().Position(), place.Right()));
    std::ranges::sort(sides);
    ASSERT_EQ(sides.size(), 4u);
    for (const size_t next : {1, 2, 3}) EXPECT_GT(sides[next] - sides[next - 1], 2);
  }
}

TEST_F(Participants, ARaceServersBotsAreSlowerInTheOnlyTeamWithHumans) {
  const auto car = OwnedCar::CreateClientCar(Profile::defaultCarBaseId, 1, 1);
  // A team race with the player as the only human, one with a human in each team, and a solo race.
  // Just the first should give a negative top speed bonus, and only to the bots in the player's
  // team.
  for (const auto& [race, hasRival] :
       {std::pair{"gate_cup_MP", false}, {"gate_cup_MP", true}, {"race_cup", false}}) {
    Start(race);
    const bool inTeams = RaceEndController::IsTeamRace();
    TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
    lineUp.ClearTeams();
    lineUp.AddTeamPlayer(PlayerContext::SharedPlayer(), car, "human", 0, {}, 0);
    if (hasRival) {
      const auto rival = std::make_shared<Participant>();
      // AddTeamPlayer has no parameter for the team, so the participant must carry it beforehand.
      rival->team = 2;
      lineUp.AddTeamPlayer(rival, car, "rival", 0, {}, 0);
    }
    lineUp.FillWithBots(inTeams);
    ASSERT_EQ(lineUp.Players().size(), 8u);
    for (const auto& row : lineUp.Players())
      EXPECT_EQ(row->bonuses && row->bonuses->topSpeed < 0,
                row->participant->isBot && inTeams && !hasRival && row->teamId == Player().team);
  }
}

TEST_F(Participants, TheLeaguesBotsHaveCarsAsGoodAsTheWeakestHumans) {
  Start("race_cup");
  TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  // Adds a human and returns the rank that his row should have: the car's rating plus the 10 given
  // as the gain from bonuses.
  const auto add = [&](schema::CarBaseId id, int level, int cups = 0) {
    const auto car = OwnedCar::CreateClientCar(id, level, 0);
    const auto racer = std::make_shared<Participant>();
    racer->team = TeamCompetitionManager::defaultTeamSingle;
    lineUp.AddTeamPlayer(racer, car, "human", cups, {}, 10);
    return RatingManager::GetRating(*car) + 10;
  };
  // The first car stays at level 15, and only the second changes. The bots have to follow the
  // second in both rounds; `drop(2)` skips the two humans.
  for (const int weakest : {15, 1}) {
    lineUp.ClearTeams();
    add(schema::CarBaseId::Zapsprint_V01, 15);
    const int rank = add(schema::CarBaseId::Paceblade_V01, weakest);
    lineUp.FillWithBots(false);
    for (const auto& row : lineUp.Players() | std::views::drop(2)) EXPECT_NEAR(row->rank, rank, 20);
  }

  // A tier's first car at its first level is worse than the others, and so its driver's rivals are of the tier below.
  lineUp.ClearTeams();
  const int rank = add(schema::CarBaseId::Gillrider_V01, 1);
  lineUp.FillWithBots(false);
  for (const auto& row : lineUp.Players() | std::views::drop(1)) EXPECT_LT(row->rank, rank - 20);

  // Without a race server, too.
  lineUp.ClearTeams();
  Profile::Instance()->DebugSetCar(schema::CarBaseId::Paceblade_V01, 15, 0);
  lineUp.CreateOffline(false);
  for (const auto& row : lineUp.Players()) EXPECT_NEAR(row->rank, lineUp.Players().front()->rank, 20);

  // Nor do they have much better cars than the best human, however many trophies he has.
  lineUp.ClearTeams();
  // The 400 cups alone must not bring better cars: the bots stay within 20 of this human's rank.
  const int best = add(schema::CarBaseId::Gillrider_V01, 6, 400);
  lineUp.FillWithBots(false);
  for (const auto& row : lineUp.Players() | std::views::drop(1)) EXPECT_NEAR(row->rank, best, 20);
}

// A car below or above the ranks is exchanged for one that comes nearer, if there is one.
TEST_F(Participants, BotsAreKeptWithinRanks) {
  Start("time_trial");
  using Tier = schema::CarTier;
  using enum schema::CarModel;
  struct Case {
    schema::CarModel model;
    int level, lowest, highest;
    schema::CarTier tier;
    int rank;
  };
  // Each case gives a bot's car, the ranks and tier to keep to, and the rank expected. The second
  // car's 527 is above 348, so one near 348 replaces it. In the third and fourth the tier has no
  // car good enough: its best would miss the expected rank by 107 and 55, far beyond the tolerance
  // of 22. The last range is out of reach, so the nearest car, at 988, has to do.
  for (const Case& the :
       {Case{Slugward, 1, 300, 450, Tier::Tier2, 300},   // 100
        Case{Swiftena, 12, 264, 348, Tier::Tier2, 348},  // 527
        Case{Swiftena, 12, 321, 406, Tier::Tier1, 400},  // the first tier's best car has 293
        Case{AnteluxGT, 1, 798, 883, Tier::Tier4, 798},  // 790, and the fourth tier's best car has 743
        Case{Thrustling, 15, 1100, 1200, Tier::Tier5, 988}}) {
    OpponentCarMatchingSettings bots;
    // Otherwise the predefined car below wouldn't be what the bot starts from.
    bots.matchByPlayer = false;
    bots.predefinedOpponents = {{.model = the.model, .level = the.level}};
    bots.Network_CreateBots(1, 0);
    bots.Network_KeepBotsWithin(the.lowest, the.highest, the.tier);
    const auto [id, level] = bots.Single_GetBot(0);
    EXPECT_NEAR(RatingManager::GetRating(CarInfo::TryGetModelByBaseId(id), level, 0), the.rank, 22)
        << ToText(the.model);
  }
}

TEST_F(Participants, BotsAreMatchedByTheRace) {
  Start("time_trial");
  using Matching = OpponentCarMatchingSettings;
  auto info = std::make_shared<schema::BotMatchingInfo>();
  info->eventId = "cup";
  info->matchByPlayer = false;
  info->raceMatchCarTier = 0;
  info->raceMatchMinLevel = 3;
  info->raceMatchMaxLevel = 5;
  info->predefinedOpponentsModels = {schema::CarModel::Whiskdash};  // shorter than the other two
  info->predefinedOpponentsLevels = {2, 4};
  info->predefinedOpponentsTiers = {schema::CarTier::None, schema::CarTier::None};
  // The info belongs to "cup", so another event gets the default, which matches by the player.
  EXPECT_TRUE(Matching::Convert("other", {info}).matchByPlayer);

  Matching bots = Matching::Convert("cup", {info});
  // Makes 3 + 4 = 7 bots with indices 0 to 6. The first is the predefined Whiskdash at level 2.
  // The second has a predefined level of 4 but no model, and the others take levels 3 to 5, so one
  // check of 4 ± 1 fits all six.
  bots.Single_CreateTeamBots(3, 4);
  EXPECT_EQ(CarInfo::TryGetModelByBaseId(bots.Single_GetBot(0).baseId), schema::CarModel::Whiskdash);
  EXPECT_EQ(bots.Single_GetBot(0).level, 2);
  for (int i = 1; i < 7; ++i) {
    EXPECT_EQ(CarInfo::GetDataById(bots.Single_GetBot(i).baseId)->tier, schema::CarTier::Tier1);
    EXPECT_NEAR(bots.Single_GetBot(i).level, 4, 1);
  }
  EXPECT_NE(bots.Single_GetBot(1).baseId, bots.Single_GetBot(2).baseId);
  // Teams count from 1 and their bots from 0. Team 1 has indices 0 to 2, so team 2 begins at 3;
  // there is no third team.
  EXPECT_EQ(bots.Single_GetTeamBot(2, 0)->baseId, bots.Single_GetBot(3).baseId);
  EXPECT_FALSE(bots.Single_GetTeamBot(3, 0));
}

TEST_F(Participants, BotsAreGradedByTheLeagueCups) {
  Start("time_trial");
  using Grades = OpponentCarMatchingSettings::GradeManager;
  const auto& table = RemotePrefabsManager::Prefabs().leagueBotMatchingSettings;
  const int bound = table[0]->leagueCups;
  // An entry's bound is inclusive: exactly `bound` cups still give the first entry, at its full
  // factor of 1, and one more moves on to the second. Far beyond the table the factor stays at 1.
  EXPECT_EQ(Grades::GetMatchingSettings(bound)->settings, table[0]);
  EXPECT_EQ(Grades::GetMatchingSettings(bound)->lerpFactor, 1);
  EXPECT_EQ(Grades::GetMatchingSettings(bound + 1)->settings, table[1]);
  EXPECT_EQ(Grades::GetMatchingSettings(1'000'000)->lerpFactor, 1);
  EXPECT_EQ(Grades::GetOpponentOptions({.tier1Min = 3, .tier1Max = 3, .tier2Min = 1, .tier2Max = 4}).size(),
            1u);

  // With 0 as the first argument the second takes the level from 0 to 15. That is no upper limit,
  // as 6000 and 0.5 give 69.
  EXPECT_EQ(Race::CalculateBotLevel(0, 0), 0);
  EXPECT_EQ(Race::CalculateBotLevel(0, 1), 15);
  EXPECT_EQ(Race::CalculateBotLevel(6000, 0.5f), 69);
}

}  // namespace
}  // namespace zr
