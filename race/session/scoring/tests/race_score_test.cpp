/*
 * Checks how statistics become scores, standings and team states. Most tests put a race on the
 * grid, write statistics or scores directly and compare the results with figures worked out by
 * hand. One plays a client that receives the server's scores, and the last drives a race to see
 * that events fill the statistics.
 */
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/session/u_network_players.h"
#include "race/tests/race_rules_fixture.h"
#include "schema/types/packets.h"

namespace zr {
namespace {

using RaceScoreTest = RaceRulesTest;

TEST_F(RaceScoreTest, MultipliesConfiguredStatisticsAndNeedsALivingCar) {
  StandOnGrid(Goal::ScoreTrial);
  // Coin alone has a multiplier. Its 3 become 4.5 and then 5 with a count of 1, as the amount
  // isn't countable, while Gear keeps 5 for both.
  ScoreTuning().statsForScore = {{Stat::Coin, 1.5f}};
  RaceStats::AddStatsForCar(Player(), Stat::Coin, 3, false);
  RaceStats::AddStatsForCar(Player(), Stat::Gear, 5);
  EXPECT_EQ(std::pair(Value(Player(), Stat::Coin), Count(Player(), Stat::Coin)), std::pair(5, 1));
  EXPECT_EQ(std::pair(Value(Player(), Stat::Gear), Count(Player(), Stat::Gear)), std::pair(5, 5));
  EXPECT_EQ(Scores().ScoreForStat(Player().id, Stat::Coin).score, 5);
  // Gear has a value of 5 but no score entry, so it is worth no points.
  EXPECT_EQ(Scores().ScoreForStat(Player().id, Stat::Gear).score, 0);

  // Without hit points the car no longer counts as living. The call with the participant leaves
  // Gear at 5, and the one with the id brings it to 6.
  PlayerContext::Car()->Destructible()->InitHP(0);
  RaceStats::AddStatsForCar(Player(), Stat::Gear);
  EXPECT_EQ(Value(Player(), Stat::Gear), 5);
  RaceStats::AddStatsForCar(Player().id, Stat::Gear);
  EXPECT_EQ(Value(Player(), Stat::Gear), 6);
}

TEST_F(RaceScoreTest, ScoresEachGoalByItsStatistic) {
  struct Case {
    Goal goal;
    Stat stat;  // which has the value 600 and the count 450
    // The two input numbers differ so that the result shows which one a goal reads: 600 stands for
    // the value, 450 for the count. AirTrial gives 150, the count divided by the JumpDuration
    // multiplier of 3 set below. Where standings is 0 but progress isn't, the goal measures
    // something that earns no points.
    int standings, progress;
  };
  const Case cases[] = {
      {Goal::FinishFirst, Stat::Coin, 0, 0},
      {Goal::ScoreTrial, Stat::Coin, 600, 600},
      {Goal::ScoreCup_MP, Stat::Gear, 0, 0},
      {Goal::TakedownTrial, Stat::DestroyCar, 0, 450},
      {Goal::DriftTrial, Stat::DriftScore, 0, 450},
      {Goal::AirTrial, Stat::JumpDuration, 0, 150},
      {Goal::GateCup_MP, Stat::GateScore, 600, 600},
      {Goal::GateTimeCup_MP, Stat::GateTime, 600, 600},
      {Goal::GateTimeCup_Single, Stat::GateTime, 0, 0},
      {Goal::ScoreTakedown, Stat::Takedown, 600, 600},
      {Goal::NitroCollect, Stat::Nitro, 0, 600},
      {Goal::TakedownAvoid, Stat::Destroyed, 0, 450},
      {Goal::TopSpeed, Stat::TopSpeed, 0, 600},
  };
  StandOnGrid(Goal::FinishFirst);
  ScoreTuning().statsForScore = {{Stat::Coin, 1}, {Stat::JumpDuration, 3}};
  for (const Case& c : cases) {
    const RaceEventPtr race = RaceEndController::TargetRaceEvent();
    race->goal.type = c.goal;
    RaceEndController::SetTargetEvent(race);
    RaceStats::ResetStatsForAllParticipants();
    // Neither the reset nor this direct write raises onStatsChange, so the scores have to come
    // from the record itself.
    RaceStats::GetStats(Player().id).SetValueAndCount(c.stat, 600, 450);
    EXPECT_EQ(Scores().AggregateStats(Player().id), c.standings) << ToText(c.goal);
    EXPECT_EQ(Scores().GetParticipantScore(Player()), c.progress) << ToText(c.goal);
  }
}

TEST_F(RaceScoreTest, KeepsTheEarlierLeaderInATieAndThePlayerOnceAfterAPause) {
  StandOnGrid(Goal::ScoreTrial);
  EXPECT_EQ(Scores().Leader(), Ref(Player()));
  // The bot reaches 40 first, so the player's equal score puts the player second.
  SetScore(Bot(3), 40);
  SetScore(Player(), 40);
  SetScore(Bot(1), -9);
  EXPECT_EQ(Scores().Leader(), Ref(Bot(3)));
  EXPECT_EQ(Scores().GetPosition(Player().id), 2);
  // The score of -9 reads as 0.
  EXPECT_EQ(Scores().GetScore(Bot(1).id), 0);

  // Who has finished comes before an equal who still drives.
  Player().positionOnFinish = 2;
  Scores().UpdateScores();
  EXPECT_EQ(Scores().GetPosition(Player().id), 1);
  // Now both have finished with equal scores, and the better finishing place decides.
  Bot(3).positionOnFinish = 1;
  Scores().UpdateScores();
  EXPECT_EQ(Scores().GetPosition(Player().id), 2);

  Race::Instance()->Pause();
  Race::Instance()->On();
  // The player and seven bots. Switching the race on again must not enter the player a second
  // time.
  EXPECT_EQ(Scores().Standings().size(), 8u);
}

TEST_F(RaceScoreTest, TellsWhichTeamIsCloseToWinning) {
  StandOnGrid(Goal::ScoreCup_MP, [](RaceEvent& race) { race.goal.need = 100; });
  Texts heard;
  Scores().onTeamScoreCriticalStateChanged.Add(&Bus(), [&](int team, bool isCritical) {
    heard.push_back(Format("{0} {1}", team, isCritical ? "on" : "off"));
  });
  // The scores below stand for teams, so the bot has to be in the other one.
  ASSERT_EQ(Bot(6).team, 2);
  // Four pairs give three messages, as an unchanged state isn't reported again. At 72 to 70 team 1
  // still leads but is no longer critical. At 80 to 85 both are high, and just the leading team 2
  // is reported.
  for (const auto& [ours, theirs] : {std::pair{70, 60}, {80, 70}, {72, 70}, {80, 85}}) {
    SetScore(Player(), ours);
    SetScore(Bot(6), theirs);
    Frames(2);
  }
  EXPECT_EQ(heard, (Texts{"1 on", "1 off", "2 on"}));
}

TEST_F(RaceScoreTest, AClientTakesTheServersScoresAndCallsItsOwnTeamTheFirst) {
  StandOnGrid(Goal::ScoreCup_MP);
  UNetworkPlayers::AddPlayer(7, UNetworkPlayers::neverConnected, "", Bot(2).shared_from_this());
  UNetworkPlayers::AddPlayer(9, UNetworkPlayers::neverConnected, "", Bot(5).shared_from_this());
  // Id 8 is listed after 9 on purpose, so that the server's order can be told from the order of
  // the ids.
  UNetworkPlayers::AddPlayer(8, UNetworkPlayers::neverConnected, "", Bot(4).shared_from_this());
  UNetworkPlayers::AddPlayer(6, UNetworkPlayers::neverConnected, "", PlayerContext::SharedPlayer());
  const AsClient client;
  Player().teamServer = 2;
  // The player comes last in this message, which shows that its lead doesn't come from the order.
  Scores().UpdateClientScoresImpl({.scores = schema::Map<int32_t, double>{{7, 0}, {9, 0}, {8, 0}, {6, 0}}});
  EXPECT_EQ(Scores().Leader(), Ref(Player()));  // as long as nobody has scored
  // The score of 12.9 is cut to 12, not rounded to 13.
  Scores().UpdateClientScoresImpl({.scores = schema::Map<int32_t, double>{{7, 12.9}, {9, 5}, {8, 5}},
                                   .team1Time = 30.0,
                                   .team2Time = 20.0});
  Scores().OnFrame();
  EXPECT_EQ(Scores().Leader(), Ref(Bot(2)));
  EXPECT_EQ(Scores().GetParticipantScore(Bot(2)), 12);
  EXPECT_EQ(Scores().GetTeamScore(Bot(2).team), 12);
  EXPECT_EQ(Scores().GetPosition(Bot(5).id), 2);  // equals come in the server's order
  EXPECT_EQ(Scores().GetPosition(Bot(4).id), 3);
  // The server calls the player's team 2, so its times of 30 and 20 arrive here swapped.
  EXPECT_EQ(std::pair(Scores().Team1Time(), Scores().Team2Time()), std::pair(20.0f, 30.0f));
}

// The shipped track, driven for real.
TEST_F(RaceScoreTest, ARaceFillsTheStatistics) {
  StandOnGrid(Goal::ScoreTrial);
  Drive();
  ASSERT_TRUE(FramesUntil([] { return Player().isRaceEnded; }, 120));
  for (Stat stat : {Stat::TopSpeed, Stat::Speed, Stat::GateScore, Stat::CompleteLap}) {
    int sum = Value(Player(), stat);
    // Adding up all eight racers lets the check pass whichever of them earned the statistic.
    for (int i = 0; i < 7; ++i) sum += Value(Bot(i), stat);
    EXPECT_GT(sum, 0) << ToText(stat);
  }
  EXPECT_GT(Scores().GetScore(Scores().Leader()->id), 0);
}

}  // namespace
}  // namespace zr
