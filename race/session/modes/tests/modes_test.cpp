/*
 * Tests the rules of the race modes on a race set up by the fixture: knock-outs, contests, laps
 * and near misses. Settings are shortened to fractions of a second, scores or trigger events are
 * fed in by hand, and the tests then let frames pass and compare counts, places and notifications.
 * Several expectations depend on the steps before them, so the order within a test matters.
 */
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/modes/near_miss_processor.h"
#include "race/session/modes/track_path_detector.h"
#include "race/session/modes/vantor_runer_manager.h"
#include "race/tests/race_rules_fixture.h"

namespace zr {
namespace {

using RaceModesTest = RaceRulesTest;

// Eight racers score 50, 40, 30, 20, 20, 20, 10 and 10. The two with 10 go first and leave 6, the
// three with 20 leave 3, the one with 30 leaves 2, and the last knock-out ends the race of both
// who remain. At half a second each, the four rounds fit into the three seconds allowed.
TEST_F(RaceModesTest, KnocksOutAllWithTheLowestScoreAndAtLastBothFinalists) {
  StandOnGrid(Goal::LastCoilerStandingGates, [](RaceEvent& race) { race.stuffing.clear(); });
  LastStandingModeManager& mode = *LastStandingModeManager::Instance();
  mode.initialExpulsionTime = mode.regularExpulsionTime = 0.5f;
  mode.Reset();
  SetScore(Player(), 50, Stat::GateScore);
  for (int i = 0; const int score : {40, 30, 20, 20, 20, 10, 10}) SetScore(Bot(i++), score, Stat::GateScore);
  Pass(1);
  EXPECT_EQ(mode.ExpulseCandidatesCount(), 2);

  std::vector<int> counts;
  // The count is read inside the notification, so it has to be up to date by the time listeners
  // are called.
  mode.onPlayersCountChanged.Add(&mode, [&] { counts.push_back(mode.ActivePlayersCount()); });
  Drive();
  ASSERT_TRUE(FramesUntil([&] { return mode.ActivePlayersCount() == 0; }, 3));
  EXPECT_EQ(counts, (std::vector{6, 3, 2, 0}));
  EXPECT_EQ(Player().positionOnFinish, 1);
  EXPECT_EQ(Bot(0).positionOnFinish, 2);
  // Bots 5 and 6 go out together with equal scores, so the test leaves open which of them gets
  // place 7 and which 8.
  EXPECT_GE(Bot(6).positionOnFinish, 7);
}

TEST_F(RaceModesTest, AGateTakenJustBeforeTheKnockOutCounts) {
  StandOnGrid(Goal::LastCoilerStandingGates, [](RaceEvent& race) { race.stuffing.clear(); });
  LastStandingModeManager& mode = *LastStandingModeManager::Instance();
  mode.initialExpulsionTime = 0.5f;
  mode.Reset();
  SetScore(Player(), 50, Stat::GateScore);
  for (int i = 0; const int score : {40, 40, 40, 40, 40, 20, 10}) SetScore(Bot(i++), score, Stat::GateScore);
  Drive();
  ASSERT_TRUE(FramesUntil([&] { return mode.TimeToExpulsion() < 0.02f; }, 2));
  // With less than 0.02 s left, bot 6 rises from 10 to 30. That leaves bot 5 with its 20 as the
  // lowest, so the knock-out must go by the new value.
  RaceStats::SetStatsForCar(Bot(6), Stat::GateScore, 30);
  Pass(0.1);
  EXPECT_FALSE(Bot(6).isRaceEnded);
  EXPECT_TRUE(Bot(5).isRaceEnded);
}

TEST_F(RaceModesTest, AKnockOutRestartsAClientsClockAtOnce) {
  StandOnGrid(Goal::LastCoilerStandingGates);
  const LastStandingModeManager& mode = *LastStandingModeManager::Instance();
  // The clock has to differ from the regular time beforehand, or the last check would prove
  // nothing.
  ASSERT_NE(mode.TimeToExpulsion(), mode.regularExpulsionTime);
  const AsClient client;
  RaceEndController::onParticipantReachedFinish.SafetyInvoke(Bot(0));
  EXPECT_EQ(mode.TimeToExpulsion(), mode.regularExpulsionTime);
}

TEST_F(RaceModesTest, OnceTheRaceServerIsGoneNobodyIsKnockedOutAndItsScoresStay) {
  StandOnGrid(Goal::LastCoilerStandingGates, [](RaceEvent& race) { race.stuffing.clear(); });
  LastStandingModeManager& mode = *LastStandingModeManager::Instance();
  mode.initialExpulsionTime = 0.5f;
  mode.Reset();
  {
    // The client role lasts only to the end of this block, for a single frame; the rest of the
    // test runs after that role has ended.
    const AsClient client;
    Frames(1);
  }
  Drive();
  RaceStats::SetStatsForCar(Bot(0), Stat::GateScore, 30);
  // Two seconds are well past the first knock-out time of 0.5 s, yet all eight must still race,
  // and the 30 written to the statistics must not reach the score table.
  Pass(2);
  EXPECT_EQ(mode.ActivePlayersCount(), 8);
  EXPECT_EQ(RaceScoreManager::Instance()->GetScore(Bot(0).id), 0);
}

TEST_F(RaceModesTest, RotatesContestsAndReportsOneStageAtATime) {
  StandOnGrid(Goal::FinishFirst);
  CompetitionManager& manager = *CompetitionManager::Instance();
  auto& settings = Tune(GameplaySettings::Competition());
  settings.durationList = {{CompetitionType::CollectCoins, 0.5f},
                           {CompetitionType::DriveLongestDistance, 0.5f}};
  // Contest and cool-down both last half a second, and the stages to report lie at 5 and 10.
  settings.cooldownSeconds = 0.5f;
  settings.coinsCountToNotify = settings.distanceTravelledToNotify = {5, 10};
  std::vector<float> stages;
  CompetitionAchievements::Instance()->onGetAchievement.Add(
      &manager, [&](auto, float stage) { stages.push_back(stage); });
  Race::Instance()->raceType = RaceType::Main;
  manager.Deactivate();
  manager.Activate(0);

  for (int contest = 0; contest < 2; ++contest) {
    // These points fall between contests and must be lost: kept, the 99 would pass both stages and
    // put the player ahead of the bot's 13.
    manager.ChangeScore(Player(), 99);  // in the cool-down
    ASSERT_TRUE(FramesUntil([&] { return manager.GetCompetition() != nullptr; }, 2));
    manager.ChangeScore(Bot(4), 13);
    // 12 points pass both 5 and 10 in one go, but only the first stage may be reported now; the
    // next change, by a single point, brings the second.
    manager.ChangeScore(Player(), 12);
    EXPECT_EQ(stages, std::vector{5.0f});
    manager.ChangeScore(Player(), 1);
    // The exchange also empties the list, so the second contest starts its comparison afresh.
    EXPECT_EQ(std::exchange(stages, {}), (std::vector{5.0f, 10.0f}));
    ASSERT_TRUE(FramesUntil([&] { return !manager.GetCompetition(); }, 1));
    // The player ends on 12 + 1 = 13, level with bot 4, which got there earlier and keeps the
    // first place.
    EXPECT_EQ(manager.LastCompetitionPlayerStanding(), 2);
  }

  Race::Instance()->raceType = RaceType::Boss;
  manager.Activate(0);
  Pass(0.5);
  EXPECT_EQ(manager.GetCompetition(), nullptr);
}

TEST_F(RaceModesTest, CountsALapOnlyForAllMarkersInOrder) {
  StandOnGrid(Goal::FinishFirst);
  TrackPathDetector& laps = *TrackPathDetector::Instance();
  ASSERT_EQ(laps.FinishTrackPathIndex(), 2);
  int playerLaps = 0;
  VantorRunerManager::Instance()->onPlayerLapComplete.Add(&laps, [&](int done, int) { playerLaps = done; });
  // With three markers the player's car first needs 0, so 2 and 1 are ignored. Then 0 counts, 2 is
  // out of turn, 1 and 2 complete the lap, and the last 2 is ignored because 0 is due again.
  for (int index : {2, 1, 0, 2, 1, 2, 2}) laps.NotifyOnTrackPathColliderEnter(*PlayerContext::Car(), index);
  for (int index : {0, 1, 2, 0, 1, 2})
    laps.NotifyOnTrackPathColliderEnter(*Bot(0).currentCarController, index);
  EXPECT_EQ(playerLaps, 1);
  EXPECT_EQ(Count(Player(), Stat::CompleteLap), 1);
  EXPECT_EQ(Count(Bot(0), Stat::CompleteLap), 2);

  // A car drives on when its player has left the race for the reward page.
  CarController& car = *PlayerContext::Car();
  // After its lap the car waits for marker 0, so the three calls below complete another one. The
  // lap event is thus raised for a car without a player, and its listeners have to cope with that.
  PlayerContext::Clear();
  ASSERT_FALSE(car.Player());
  for (int index : {0, 1, 2}) laps.NotifyOnTrackPathColliderEnter(car, index);
}

TEST_F(RaceModesTest, ANearMissIsAFastPassWithoutContactOnceASecond) {
  StandOnGrid(Goal::ScoreTrial);
  CarController& other = *Bot(0).currentCarController;
  EXPECT_FALSE(other.Object().GetInChildren<NearMissProcessor>());
  NearMissProcessor& zone = *PlayerContext::Car()->Object().GetInChildren<NearMissProcessor>();
  // Plays one pass by calling the trigger handlers directly, with the contact, if there is one,
  // between entry and exit. The result tells whether the player's near-miss statistic has grown.
  const auto counts = [&](float kmh, bool touches) {
    const int before = Count(Player(), Stat::NearMiss);
    other.Get<Body>()->SetVelocity(PlayerContext::Car()->Object().Forward() * (kmh / 3.6f));
    zone.OnTriggerEnter(*other.Get<Collider>());
    if (touches)
      CollisionProcessor::Instance()->onCarHit.SafetyInvoke(*other.GetCollidable(), CarHitDirection::Left,
                                                            false);
    zone.OnTriggerExit(*other.Get<Collider>());
    other.Get<Body>()->SetVelocity({});
    return Count(Player(), Stat::NearMiss) > before;
  };
  // A pass that is too slow is never listed and leaves no encounter behind, so the next case is
  // refused for its contact alone.
  EXPECT_FALSE(counts(4, false));
  EXPECT_FALSE(counts(20, true));
  EXPECT_FALSE(counts(20, false));  // it only bounces off
  // Slightly longer than the one second for which an encounter blocks the same car.
  Pass(1.1);
  EXPECT_TRUE(counts(-20, false));
  EXPECT_FALSE(counts(20, false));
  Pass(1.1);
  EXPECT_TRUE(counts(20, false));
}

}  // namespace
}  // namespace zr
