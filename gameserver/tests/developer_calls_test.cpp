/*
 * Shortcuts for developers are tried through one test player: they bring a feature's next day at
 * once, or open and finish something the player hasn't reached. Where an ordinary call exists, it
 * comes before or after the shortcut, so that the two are seen to work together. State builds up
 * within a test, so the order of the calls matters, and the clock has to be moved before a date is
 * taken from it.
 */
#include "gameserver/tests/server_test.h"
#include "schema/enumerations/common.h"
#include "schema/types/campaign.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/economy_calls.h"
#include "schema/types/events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/progress_calls.h"
#include "schema/types/shop.h"
#include "schema/types/shop_calls.h"
#include "schema/types/tasks.h"

namespace zr {
namespace {

using schema::TRpcMethod;
using DeveloperCallsTest = ServerTest;

TEST_F(DeveloperCallsTest, BringTheNextDayOfAFeature) {
  // Index 0 is bought before and after the deals are renewed, so the second purchase concerns the
  // new list.
  player->Do<TRpcMethod::update_daily_items>();
  player->Do<TRpcMethod::buy_daily_item>({.itemIdx = 0});
  player->Do<TRpcMethod::cheat_update_daily_deals>();
  player->Do<TRpcMethod::buy_daily_item>({.itemIdx = 0});

  player->Cheat({"Exp#2000"});
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = "daily_delivery"});
  player->Do<TRpcMethod::claim_daily_hc_offer_reward>();
  // One day is skipped between two claims of the same daily reward, without moving the test's own
  // clock.
  player->Do<TRpcMethod::cheat_hc_offer_skip_days>({.days = 1});
  player->Do<TRpcMethod::claim_daily_hc_offer_reward>();

  // The progress is keyed by day, so an entry under 2 shows that the second day has been opened.
  EXPECT_TRUE(
      player->Do<TRpcMethod::cheat_nut_next_day>().newUserTasksState->dailyTasksProgress->contains(2));
  EXPECT_FALSE(player->Do<TRpcMethod::cheat_force_update_shop_skins>().skinShopSection->slots.empty());
}

TEST_F(DeveloperCallsTest, OpenAndFinishWhatThePlayerHasNotReached) {
  player->Do<TRpcMethod::test_add_lootbox>({.boxType = "material_box"});
  EXPECT_EQ(player->half.lootboxInventory->instantBoxes->back()->type, "material_box");
  // The id is read from the table, so the test needs no change when tiers are added.
  const std::string tier = *prefabs.campaignTiers->back()->id;
  EXPECT_TRUE(player->Do<TRpcMethod::cheat_unlock_tier>({.tierId = tier})
                  .campaignProgress->tiersProgress[tier]
                  ->unlocked);

  // Wraps one goal in the list that the end calls take, with 1 as its result. The goal's id may
  // equal the event's, as in the daily race, or differ from it, as in the weekly one.
  const auto won = [](const char* goal) {
    return Rows<schema::TGameEventRaceGoalResult>{std::make_shared<schema::TGameEventRaceGoalResult>(
        schema::TGameEventRaceGoalResult{.id = goal, .progressD = 1})};
  };
  player->Do<TRpcMethod::cheat_daily_challenge_start_race>({.eventId = "daily_racing_2"});
  EXPECT_FALSE(player
                   ->Do<TRpcMethod::cheat_daily_challenge_end_race>(
                       {.eventId = "daily_racing_2", .raceGoalResults = won("daily_racing_2")})
                   .rewards.empty());
  player->Do<TRpcMethod::cheat_weekly_challenge_start_race>({.eventId = "weekly_tuesday"});
  player->Do<TRpcMethod::cheat_weekly_challenge_end_race>(
      {.eventId = "weekly_tuesday", .raceGoalResults = won("weekly_top1")});

  PassDays(2);
  // Built after PassDays, because the date has to be the server's present day.
  const schema::TGEInvestmentDailyTaskRewardRequest deposit{
      .event = schema::GlobalEvent::Christmas2019,
      .task = "daily_big",
      .date = ToDateText(FromUnixTimeStampSeconds(timestamp))};
  // The same request is first refused and then accepted, which shows that the shortcut in between
  // made the difference.
  player->Refused<TRpcMethod::ge_investment_daily_task_reward>(deposit, "not_completed");
  player->Do<TRpcMethod::ge_cheat_complete_daily_task>(deposit);
  player->Do<TRpcMethod::ge_investment_daily_task_reward>(deposit);
}

}  // namespace
}  // namespace zr
