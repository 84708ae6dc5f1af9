/*
 * Checks the rules of limited-time events at their borders: the phases of a schedule, event
 * currency during the tutorial, the weighted bingo draw, the dot of the seasonal investment and
 * the choice of resource variants. The tests with a fixture set up the server's time or the
 * profile and then ask the controllers, while the others work on plain values.
 */
#include "meta/global_events/bingo/bingo_board.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/investment/halloween_invest_controller.h"
#include "meta/global_events/switching/resource_switching.h"
#include "meta/tests/economy_fixture.h"
#include "schema/types/global_events.h"
#include "schema/types/seasonal_event.h"
#include "server/items/item_registry.h"

namespace zr {
namespace {

using EventSchedule = WorldTest;
using EventCurrency = EconomyTest;
using SeasonalInvestment = EconomyTest;

// The phases overlap. On 1.12 the row is already visible but still deferred, and from 25.12 it is
// shop-only while it also stays active.
TEST_F(EventSchedule, ARowGoesThroughItsPhases) {
  using Events = GlobalEventManager;
  const GlobalEventRow row =
      std::make_shared<schema::TGlobalEvent>(schema::TGlobalEvent{.startsAt = "5.12.2019-10:00",
                                                                  .endsAt = "31.12.2019-23:59",
                                                                  .showStartAt = "1.12.2019-00:00",
                                                                  .shopOnlyStartAt = "25.12.2019-10:00"});
  // The borders themselves are tested: a start belongs to its phase and an end doesn't. At 10:00
  // on 5.12 the event is active, and at 23:59 on 31.12 it is neither active nor visible.
  const struct {
    const char* now;
    bool visible, deferred, active, shopOnly;
  } cases[] = {
      {"30.11.2019-23:50", false, true, false, false},  {"1.12.2019-00:00", true, true, false, false},
      {"05.12.2019-10:00", true, false, true, false},   {"25.12.2019-10:00", true, false, true, true},
      {"31.12.2019-23:59", false, false, false, false}, {"1.1.2020-00:00", false, false, false, false}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.now);
    UnbiasedTime::SetServerTime(Events::ParseScheduleDate(expected.now));
    EXPECT_EQ(Events::EventIsVisible(row), expected.visible);
    EXPECT_EQ(Events::EventIsDeferred(row), expected.deferred);
    EXPECT_EQ(Events::EventIsActive(row), expected.active);
    EXPECT_EQ(Events::EventIsShopOnly(row), expected.shopOnly);
  }
  EXPECT_FALSE(Events::EventIsActive("unknown"));
  // The same malformed text is parsed twice, yet the log may have one message only. Both calls
  // return the default date.
  for (int i = 0; i < 2; i++) EXPECT_EQ(Events::ParseScheduleDate("soon"), DateTime());
  EXPECT_EQ(log.Take("malformed date"), 1);
}

// Whoever buys coins before the tutorial introduces events has bonuses, too, and a letter brings them.
TEST_F(EventCurrency, IsKnownDuringTheTutorial) {
  StartOffline();
  Profile::Client().tutorialComplete = false;
  // Stops the test if events aren't held back, since the check below would then prove nothing
  // about the tutorial.
  ASSERT_TRUE(GlobalEventManager::IsHeldByTutorial());
  GlobalEventManager::GlobalEvents().Update();
  EXPECT_EQ(ItemRegistry::GetDropItemType("christmax2019_utokens#3"), DropType::Currency);
}

// The weights 1, 1 and 2 add up to 4, so the shares end at 0.25, 0.5 and 1. A draw on a border
// belongs to the next entry: 0.25 gives "b" and 0.5 gives "c". The highest draw, 1.0, has no next
// entry and stays with the last.
TEST(BingoDraw, TheFirstShareAboveTheDrawWins) {
  BingoBoard::WeightedTasks tasks{{"a", 1}, {"b", 1}, {"c", 2}};
  BingoBoard::NormalizeDropItems(tasks);
  for (const auto& [share, id] : {std::pair{0.0f, "a"}, {0.25f, "b"}, {0.49f, "b"}, {0.5f, "c"}, {1.0f, "c"}})
    EXPECT_EQ(BingoBoard::GetItemAt(tasks, share), id) << share;
  // Without tasks the draw gives an empty id.
  EXPECT_EQ(BingoBoard::GetItemAt({}, 0), "");
}

TEST_F(SeasonalInvestment, ItsDotWaitsForATargetThatCanBeClaimed) {
  StartOffline();
  using Deposits =
      schema::Map<schema::THalloweenDailyTaskType, std::shared_ptr<schema::THalloweenDailyTaskState>>;
  const auto paid = std::make_shared<schema::THalloweenDailyTaskState>(
      schema::THalloweenDailyTaskState{.completed = true, .rewarded = true});
  // The nearest targets are three small and three big deposits.
  const std::pair<schema::THalloweenDailyTaskType, bool> days[] = {
      {schema::THalloweenDailyTaskType::small, false},
      {schema::THalloweenDailyTaskType::small, false},
      {schema::THalloweenDailyTaskType::big, false},
      {schema::THalloweenDailyTaskType::small, true}};
  auto& investments = Profile::Server().halloweenInfo.Edit().investments.Edit();
  // The days pile up in one profile. After the third there are two small deposits and one big one,
  // which reach no target. The fourth brings the third small deposit, and the dot appears.
  for (const auto& [size, isDue] : days) {
    Deposits deposits;
    deposits[size] = paid;
    // The key is made before the new entry is added, so the days are 0 to 3 and none replaces
    // another. The failure message below counts from 1.
    investments[Format("day {0}", investments.size())] =
        std::make_shared<schema::THalloweenInvestment>(schema::THalloweenInvestment{.tasks = deposits});
    EXPECT_EQ(HalloweenInvestController().HasNotification(), isDue) << investments.size();
  }
}

// The second entry for an event replaces the first one whole, so "map" has no variant any more.
// Within an entry the later pair wins, but an empty variant doesn't count, which leaves "dark
// hall". An event without an entry returns the name unchanged.
TEST(EventVariants, LaterEntriesReplaceEarlierOnes) {
  using enum schema::UniqueEvent;
  GlobalEventSceneSwitchAsset asset;
  asset.switchResource = {{Halloween2019, {{"map", "old map"}}},
                          {Halloween2019, {{"hall", "first"}, {"hall", "dark hall"}, {"hall", ""}}}};
  EXPECT_EQ(asset.GetSwitchResourceName(Halloween2019, "hall"), "dark hall");
  EXPECT_EQ(asset.GetSwitchResourceName(Halloween2019, "map"), "map");
  EXPECT_EQ(asset.GetSwitchResourceName(Christmas2019, "hall"), "hall");
}

}  // namespace
}  // namespace zr
