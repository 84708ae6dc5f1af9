/*
 * Raises race events by hand, such as a takedown or a near miss, and checks what the rest of the
 * race makes of them. No car has to collide for this: a test calls the source's notification, and
 * the event bus, the scores, the nitro and the announcement feed react to it. Tuning values are
 * set before the events, so that the expected numbers can be worked out by hand. Bus events leave
 * names in a list and announcements wait in queues; reading either empties it, so an expectation
 * covers only what happened since the last reading. Where time matters, Pass and Frames move it on
 * between the events.
 */
#include "foundation/settings/car_settings.h"
#include "platform/canvas/text/label.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/session/events/gameplay_notifications.h"
#include "race/session/gates/gate_score.h"
#include "race/session/modes/near_miss_processor.h"
#include "race/session/nemesis/nemesis_manager.h"
#include "race/tests/race_rules_fixture.h"

namespace zr {
namespace {

class RaceEventsTest : public RaceRulesTest {
 protected:
  // Writes the name into `heard` whenever the event is raised.
  template <class... Arguments>
  void Listen(Notification<Arguments...>& event, std::string name) {
    // The lambda keeps its own copy of the name, as the parameter is gone by the time that the
    // event is raised. The arguments of the event are ignored.
    event.Add(&Bus(), [this, name](Arguments...) { heard.push_back(name); });
  }
  // The exchange leaves an empty list behind, so the next expectation starts from nothing.
  Texts TakeHeard() { return std::exchange(heard, {}); }
  static void TakeDown(Participant& attacker, Participant& victim) {
    CollisionProcessor::Instance()->onTakedownByCar.SafetyInvoke(attacker, victim);
  }
  static Collidable& BodyOf(const Participant& racer) { return *racer.currentCarController->GetCollidable(); }
  // Empties one of the two queues in the order in which the feed hands its entries out. An entry
  // with a name becomes "message / name", one without a name just the message.
  static Texts TakeAnnouncements(bool aboutThePlayer = false) {
    GameplayNotifications& feed = *GameplayNotifications::Instance();
    Texts texts;
    while (const auto next =
               aboutThePlayer ? feed.TryPopPlayerNotification() : feed.TryPopCommonNotification())
      texts.push_back(next->name.empty() ? next->message : next->message + " / " + next->name);
    return texts;
  }

  Texts heard;
};

// The lists are compared with their order, so the special events have to come before the general
// "takedown", which is heard in each of the cases.
TEST_F(RaceEventsTest, ClassifiesTakedownsBeforeRelayingThem) {
  StandOnGrid(Goal::ScoreTrial);
  Listen(Bus().onLeaderTakedownByPlayer, "leader by player");
  Listen(Bus().onLeaderTakedownByOpponent, "leader");
  Listen(Bus().onNemesisTakedownByPlayer, "nemesis by player");
  Listen(Bus().onNemesisTakedownByOpponent, "nemesis");
  Listen(Bus().onBotTakedownByPlayer, "bot by player");
  Listen(Bus().onBotTakedownByBot, "bot");
  Listen(Bus().onTakedownByCar, "takedown");
  Participant& nemesis = *NemesisManager::GetNemesisForCar(PlayerContext::Car())->Player();
  // The race picks the nemesis, so the two plain bots are chosen around it. If it is Bot(0), first
  // is Bot(2) and second Bot(1); if it is Bot(1), they are Bot(0) and Bot(2).
  Participant& first = Bot(&nemesis == &Bot(0) ? 2 : 0);
  Participant& second = Bot(&nemesis == &Bot(1) ? 2 : 1);
  // With this score the nemesis leads as well, so a single takedown has to raise both the leader's
  // and the nemesis's event.
  SetScore(nemesis, 1000000);

  TakeDown(Player(), nemesis);
  EXPECT_EQ(TakeHeard(), (Texts{"leader by player", "nemesis by player", "takedown"}));
  TakeDown(first, nemesis);
  EXPECT_EQ(TakeHeard(), (Texts{"leader", "nemesis", "takedown"}));
  TakeDown(Player(), first);
  EXPECT_EQ(TakeHeard(), (Texts{"bot by player", "takedown"}));
  TakeDown(first, second);
  EXPECT_EQ(TakeHeard(), (Texts{"bot", "takedown"}));
  // The victim is neither leader, nemesis nor bot, so only the general event is left.
  TakeDown(first, Player());
  EXPECT_EQ(TakeHeard(), Texts{"takedown"});
}

TEST_F(RaceEventsTest, PaysATakedownWithAShareOfTheVictimsScore) {
  StandOnGrid(Goal::ScoreTrial);
  ScoreTuning().statsForScore = {{Stat::Coin, 1}, {Stat::Takedown, 10}, {Stat::ReceiveTakedown, -20}};
  ScoreTuning().opponentDestruction = 0.1f;
  ScoreTuning().destructionByOpponent = -0.055f;
  SetScore(Bot(0), 100);
  TakeDown(Player(), Bot(0));
  // The fixed 10 points plus a tenth of the victim's 100 make 20.
  EXPECT_EQ(Value(Player(), Stat::Takedown), 20);
  EXPECT_EQ(Count(Player(), Stat::Takedown), 1);
  EXPECT_EQ(Count(Player(), Stat::DestroyCar), 1);
  // The victim loses 20 and another 5.5 percent of its 100 points: -20 - 5.5 = -25.5, which is
  // booked as -26.
  EXPECT_EQ(Value(Bot(0), Stat::ReceiveTakedown), -26);
}

TEST_F(RaceEventsTest, CountsTakedownsInARowUntilTheIntervalPasses) {
  StandOnGrid(Goal::ScoreTrial);
  EventTuning().takedownsInARowInterval = 1;
  EventTuning().takedownsInARowStages = {2, 3};
  std::vector<int> rows;
  // Packs both arguments into one number: stage 1 with a count of 3 becomes 13, stage 0 with a
  // count of 2 becomes 2.
  Bus().onPlayerTakedownsInARowNewStage.Add(
      &Bus(), [&](int stage, int count) { rows.push_back(10 * stage + count); });
  // Each pause follows its takedown. The second and third come within the interval of 1 s and
  // reach the counts 2 and 3, so 2 and 13 are noted. The pause of 1.2 s breaks the row: the fourth
  // takedown counts as 1 and the fifth as 2, which gives the last 2.
  for (double pause : {0.5, 0.5, 1.2, 0.5, 0.0}) {
    TakeDown(Player(), Bot(0));
    Pass(pause);
  }
  EXPECT_EQ(rows, (std::vector{2, 13, 2}));
}

TEST_F(RaceEventsTest, AnnouncesTheLeadOnlyWithAScoreAndSkipsStagesThatItJumps) {
  StandOnGrid(Goal::ScoreTrial);
  EventTuning().leadershipTimeStages = {0.05f, 0.1f, 0.2f, 9};
  EventTuning().leadershipSettleTime = 0.2f;
  Listen(Bus().onPlayerBecomeALeader, "leads");
  Listen(Bus().onPlayerLoseLeadership, "lost");
  Bus().onPlayerLeadingNewStage.Add(&Bus(),
                                    [&](int stage, int) { heard.push_back(Format("stage {0}", stage)); });
  Frames(3, 0.25);  // the player is the first of those without points
  SetScore(Player(), 1);
  // Both scores change before the next frame, so the player isn't seen in the lead with his single
  // point.
  SetScore(Bot(0), 5);
  Frames(3, 0.25);
  EXPECT_EQ(TakeHeard(), Texts{});
  SetScore(Player(), 6);
  Frames(3, 0.25);
  SetScore(Bot(0), 7);
  Frames(1);  // ahead for a moment only
  SetScore(Player(), 8);
  Frames(3, 0.25);
  // The first step of 0.25 s already passes the limits 0.05, 0.1 and 0.2, so only the highest of
  // these stages, number 2, is told; 9 s are not reached. The bot's short lead is over before the
  // settle time of 0.2 s, hence no "lost" and no second "leads".
  EXPECT_EQ(TakeHeard(), (Texts{"leads", "stage 2"}));
  SetScore(Bot(0), 9);
  Frames(3, 0.25);
  EXPECT_EQ(TakeHeard(), Texts{"lost"});
}

TEST_F(RaceEventsTest, ReportsAnObstacleChainOnceWhenItHasClosed) {
  StandOnGrid(Goal::ScoreTrial);
  ScoreTuning().obstaclesMinHitsCountForChain = 3;
  ScoreTuning().obstaclesHitChainTimeFrame = 0.5f;
  ScoreTuning().statsForScore = {{Stat::ObstacleHitChain, 1.5f}};
  // Hits that are 0.3 s apart stay within the time frame of 0.5 s, and the pause of 1 s closes the
  // chain. Three hits give 3 * 1.5 = 4.5, booked as 5. The second round has only two hits, fewer
  // than the minimum, so the value has to stay at 5.
  for (int hits : {3, 2}) {
    for (int i = 0; i < hits; ++i) {
      DestructibleObstacle::onObstacleBreakByCar.SafetyInvoke(*PlayerContext::Car(),
                                                              DestructibleObstacleType::Pot);
      Pass(0.3);
    }
    Pass(1);
    EXPECT_EQ(Value(Player(), Stat::ObstacleHitChain), 5);
  }
}

TEST_F(RaceEventsTest, CreditsTrapsToTheirActivatorWhenThereIsOne) {
  StandOnGrid(Goal::ScoreTrial);
  // Without an activator nobody earns anything from the gator's victims, so the player's sum stays
  // at 0.
  GiantGatorEvents::onActivated.SafetyInvoke(Bus(), nullptr);
  GiantGatorEvents::onDamagedByGator.SafetyInvoke(Bot(0));
  GiantGatorEvents::onDestructedByGator.SafetyInvoke(Bot(0));
  EXPECT_EQ(RaceStats::GetSumValuesStatsForCar(Player().id), 0);

  GorvakEvents::onActivateTrap.SafetyInvoke(Player());
  GorvakEvents::onDamagedByGorvak.SafetyInvoke(BodyOf(Bot(0)), BodyOf(Player()));
  GorvakEvents::onDestructedByGorvak.SafetyInvoke(BodyOf(Bot(0)), BodyOf(Player()));
  // Counts are compared instead of values, so the result doesn't hang on the points that the
  // tuning gives for these stats.
  for (Stat stat : {Stat::TrapActivation, Stat::GorvakTrapActivation, Stat::DamagedOpponentByTrap,
                    Stat::DestroyedOpponentByTrap})
    EXPECT_EQ(Count(Player(), stat), 1) << ToText(stat);
}

TEST_F(RaceEventsTest, GivesNitroForHitsTakedownsPickUpsAndNearMisses) {
  StandOnGrid(Goal::ScoreTrial);
  CarController& car = *PlayerContext::Car();
  const auto& units = GameplaySettings::Nitro().reward;
  // The inner lambda captures by copy because it outlives this call; a reference to the parameter
  // would dangle by the time that the case runs.
  const auto collect = [&](PowerUpReward reward) {
    return [=] { PowerUpReceiver::onCollectPowerUp.SafetyInvoke(Player(), {reward, 0.25f}); };
  };
  const std::vector<std::pair<std::function<void()>, float>> cases = {
      {[&] { Bus().onObstacleDestructByCar.SafetyInvoke(car); }, units.unitsPerObstacleDestruct},
      {[&] {
         CollisionProcessor::Instance()->onDamageByCar.SafetyInvoke(BodyOf(Player()), BodyOf(Bot(0)), {},
                                                                    0.1f);
       },
       units.unitsPerEnemyHit},
      {[&] { TakeDown(Player(), Bot(0)); }, units.unitsPerEnemyDestroy},
      {[&] { NearMissProcessor::onNearMiss.SafetyInvoke(car); }, units.unitsPerNearMiss},
      {collect(PowerUpReward::Coin), units.unitsPerCoinCollect},
      {collect(PowerUpReward::Nitro), 0.25f},
      {collect(PowerUpReward::Shield), 0},
  };
  Pass(1.1);  // the bots' drivers take over
  for (const auto& [happen, expected] : cases) {
    // Without the reset a case would still hold the nitro of the one before: the shield, which
    // gives none, would show the 0.25 of the nitro pick-up.
    car.BoostManager().ResetState();
    happen();
    car.BoostManager().Process();
    EXPECT_NEAR(car.BoostManager().AccumulationValue(), expected, 0.01f);
  }
}

// --- announcements ---

TEST_F(RaceEventsTest, QueuesAnnouncementsByPriorityUntilTheyExpire) {
  StandOnGrid(Goal::ScoreTrial);
  // Empties the queue first, so that nothing from the start of the race mixes with the entries
  // below.
  TakeAnnouncements();
  const auto add = [](const char* text, int priority, float maxDelay = 9) {
    GameplayNotifications::Instance()->AddNotification({.type = GameplayNotificationType::Leading,
                                                        .message = text,
                                                        .priority = priority,
                                                        .maxDelay = maxDelay});
  };
  add("ten", 10);
  add("one", 1);
  add("five", 5);
  add("later five", 5);
  add("too late", 7, 0.1f);
  Pass(0.2);
  // Higher priorities come first, and among equal ones the newest, so "later five" precedes
  // "five". "too late" would have been second with its 7, but its 0.1 s ran out during the pause
  // of 0.2 s.
  EXPECT_EQ(TakeAnnouncements(), (Texts{"ten", "later five", "five", "one"}));
}

TEST_F(RaceEventsTest, AnnouncesWithNamesUnlessMuted) {
  StandOnGrid(Goal::GateTimeCup_MP);
  TakeAnnouncements();
  Bus().onNewLeader.SafetyInvoke("Zoe");  // leads a field of zeros
  EXPECT_EQ(TakeAnnouncements(), Texts{});
  SetScore(Bot(0), 1, Stat::GateTime);
  TakeAnnouncements();
  // The angle brackets look like rich text tags, so they show where a name is escaped and where it
  // is passed on as it is.
  Bot(0).name = "<Ann>";
  Bot(1).name = "<Bob>";
  Bus().onNewLeader.SafetyInvoke("Cleo");
  GameplayNotifications::Instance()->SetMute(true);
  TakeDown(Bot(0), Bot(1));
  Bus().onNewLeader.SafetyInvoke("Dora");
  // Cleo was queued before the mute and can still be read during it. What was raised while muted
  // is dropped, not kept for later.
  EXPECT_EQ(TakeAnnouncements(), (Texts{"Cleo leads on seconds won!"}));
  GameplayNotifications::Instance()->SetMute(false);
  // The repeated call checks that unmuting twice leaves the feed on, as the announcements below
  // have to arrive.
  GameplayNotifications::Instance()->SetMute(false);
  // The HUD has banners of its own for these two.
  EventTuning().eventDataList.push_back(
      {GameplayNotificationType::TeamNearWin, {{"#victim# is close to winning", 65, 4}}});
  EventTuning().eventDataList.push_back(
      {GameplayNotificationType::BotTakedownByPlayer, {{"You took down", 60, 3}}});
  // Only the second gate has an entry, so passing the first one announces nothing. The bonus
  // appears in the name's place as "+1.5 s".
  EventTuning().gateCombosData = {{.number = 2, .message = "Two!", .timeBonus = 1.5f}};
  Bus().onBotTakedownByBot.SafetyInvoke(Bot(0), Bot(1));
  Bus().onRespawnCar.SafetyInvoke(Bot(1));
  for (const char* leader : {"Cleo", "Dora"})
    Bus().onNewLeader.SafetyInvoke(leader);  // only the last still leads
  Bot(1).team = Player().team;
  Bus().onBotTakedownByPlayer.SafetyInvoke(Player(), Bot(1));  // no feat
  // Teams are numbered 1 and 2, so 3 minus a team is the other one.
  Bot(1).team = 3 - Player().team;
  Bus().onBotTakedownByPlayer.SafetyInvoke(Player(), Bot(1));
  GateScore::onPassed.SafetyInvoke(1);
  GateScore::onPassed.SafetyInvoke(2);
  Scores().onTeamScoreCriticalStateChanged.SafetyInvoke(2, true);  // the other team runs out of time
  EXPECT_EQ(TakeAnnouncements(),
            (Texts{"Blue team is close to winning", "Dora leads on seconds won!",
                   EscapeRichText("<Bob>") + " is back in the race"}));  // the feed tells of the takedown
  // The player's own feats wait in a queue apart from the common one. The takedown appears once,
  // for the bot of the other team, and its name isn't escaped here.
  EXPECT_EQ(TakeAnnouncements(true), (Texts{"You took down / <Bob>", "Two! / +1.5 s"}));
}

}  // namespace
}  // namespace zr
