/*
 * Checks how tasks are offered, advanced and announced in a running race. The fixture gives all
 * task types the same short settings and records the names of the closing events in the order they
 * come. The tests raise the triggers' event directly, act on statistics, obstacles or the car, and
 * let game time pass before they compare.
 */
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/session/tasks/instant_tasks_manager.h"
#include "race/tests/race_rules_fixture.h"

namespace zr {
namespace {

class InstantTasksTest : public RaceRulesTest {
 protected:
  InstantTasksTest() {
    StandOnGrid(Goal::ScoreTrial);
    auto& tasks = Tune(GameplaySettings::InstantTasks()).tasksInfoList;
    // Every type now lasts half a second and needs two actions, so one table of cases can serve
    // them all.
    for (InstantTaskSettings& task : tasks)
      task = {.type = task.type, .durationSec = 0.5f, .actionsCount = 2, .scoreReward = 70};
    InstantTasksManager& manager = *InstantTasksManager::Instance();
    for (const auto& [event, name] : {std::pair{&manager.onTaskComplete, "complete"},
                                      {&manager.onTaskFail, "fail"},
                                      {&manager.onTimeUp, "time up"}})
      event->Add(&manager, [this, name](Participant&, const InstantTaskSettings&) { heard.push_back(name); });
  }
  // Stands for the player's car driving through a trigger, without needing a collider.
  static void Offer(InstantTaskType type) { InstantTaskTrigger::onEnter.SafetyInvoke(type, Player()); }

  Texts heard;
};

TEST_F(InstantTasksTest, EachKindEndsOnceInItsOwnWay) {
  using enum InstantTaskType;
  using Obstacle = DestructibleObstacleType;
  const auto coin = [] { RaceStats::AddStatsForCar(Player(), Stat::Coin); };
  const auto smash = [](Participant& racer, Obstacle type) {
    // Raises the event of the obstacle itself, while the task listens to the mediator, so the way
    // between the two is tested as well.
    return [&racer, type] {
      DestructibleObstacle::onObstacleBreakByCar.SafetyInvoke(*racer.currentCarController, type);
    };
  };
  // Taken as metres, 1.9 would fall short of the 2 that are needed, so the case passes only if the
  // distance is converted.
  const auto drive = [] {  // 1.9 metres in all, which are 2 yards
    SceneObject& car = PlayerContext::Car()->Object();
    car.SetPosition(car.Position() + 0.95f * car.Forward());
  };
  const auto damage = [] { PlayerContext::Car()->Destructible()->InitHP(0.5f); };
  struct Case {
    InstantTaskType type;
    std::function<void()> action;  // done twice
    std::string end;
  };
  // All cases run in the same race and statistics carry over. The second case starts with the two
  // coins of the first and has to see a growth of 0.
  const Case cases[] = {
      {CollectCoins, coin, "complete"},
      {CollectCoins, [] {}, "time up"},  // the earlier coins don't count
      {BreakPot, smash(Player(), Obstacle::Pot), "complete"},
      {BreakPot, smash(Player(), Obstacle::Column), "time up"},
      {BreakAnyObstacle, smash(Player(), Obstacle::Column), "complete"},
      {BreakAnyObstacle, smash(Bot(0), Obstacle::Column), "time up"},
      {DriveDistance, [] {}, "time up"},
      {DriveDistance, drive, "complete"},
      {AvoidDamage, [] {}, "complete"},
      {AvoidDamage, damage, "fail"},
  };
  for (const Case& c : cases) {
    Offer(c.type);
    c.action();
    c.action();
    // Longer than the half second of a task, which leaves frames for the announcement that follows
    // the end.
    Pass(0.6);
    // Comparing the whole list also catches an event that comes twice or together with another.
    // The exchange empties it for the next case.
    EXPECT_EQ(std::exchange(heard, {}), Texts{c.end}) << ToText(c.type);
  }
  // Five of the cases end with "complete", each worth 70, which makes 350.
  EXPECT_EQ(Value(Player(), Stat::InstantTaskComplete), 5 * 70);
}

// Had the second offer replaced the first, the coins would count for nothing and the end would be
// "time up".
TEST_F(InstantTasksTest, KeepsOneTaskThroughOtherOffersAndARespawn) {
  Offer(InstantTaskType::CollectCoins);
  Offer(InstantTaskType::DriveDistance);
  PlayerContext::Car()->OnAttachParticipant(true, false);
  RaceStats::AddStatsForCar(Player(), Stat::Coin, 2);
  Pass(0.6);
  EXPECT_EQ(heard, Texts{"complete"});
}

TEST_F(InstantTasksTest, ReportsTheProgressOfTheLocalPlayerOnly) {
  std::vector<int> counts;
  InstantTasksManager& manager = *InstantTasksManager::Instance();
  manager.onPlayerTaskActionExecuted.Add(&manager, [&](int count) { counts.push_back(count); });
  // With the flag cleared, the bot can be told from the local player only by who it is.
  Bot(0).isBot = false;  // as every racer is on a client of a race server
  for (Participant* racer : {&Bot(0), &Player()}) {
    // In the second round this checks that the other racer's coin, collected in the first, was not
    // reported.
    EXPECT_TRUE(counts.empty());
    InstantTaskTrigger::onEnter.SafetyInvoke(InstantTaskType::CollectCoins, *racer);
    RaceStats::AddStatsForCar(*racer, Stat::Coin);
    Pass(0.1);
  }
  EXPECT_EQ(counts, std::vector{1});
}

}  // namespace
}  // namespace zr
