/*
 * Plays a timed winter event and an October event through the server's own calls, as a client
 * would, and checks replies, balances and mail. The tests that play an event move the clock with
 * PassDays, since the same call answers differently before, during and after a run. Refusals are
 * matched by their reason text, so the order of steps matters: a request refused at first succeeds
 * once days have passed, a purchase was made or funds were added with Cheat. Rewards that were
 * earned but left unclaimed are looked for in the mail. One test only compares the shop tables
 * with each other.
 */
#include "gameserver/tests/server_test.h"
#include "schema/enumerations/common.h"
#include "schema/types/achievements.h"
#include "schema/types/economy_calls.h"
#include "schema/types/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/seasonal_event_calls.h"

namespace zr {
namespace {

using schema::MailType;
using schema::TCashType;
using schema::TGECurrency;
using schema::THalloweenCurrency;
using schema::TRpcMethod;

constexpr auto winter = schema::GlobalEvent::Christmas2019;

class EventsTest : public ServerTest {
 protected:
  // Task requests name their day by this text, so it has to be asked for anew after PassDays.
  std::string Today() const { return ToDateText(FromUnixTimeStampSeconds(timestamp)); }
  // Gathers the item ids of the unread letters that carry items. Asking doesn't use the letters
  // up: later calls in a test still return the earlier items, so expectations compare with the
  // whole list or with an earlier size.
  Items MailedBonuses() {
    Items items;
    for (const auto& mail : player->Do<TRpcMethod::get_unread_mail>({.type = MailType::UnhandledItems}).mails)
      std::ranges::copy(*mail->attachment->itemIds, std::back_inserter(items));
    return items;
  }
  // The purchase is what completes the small daily task in both events: the reward is refused with
  // not_completed before it and paid after it. The gears are granted first, so a test can call
  // this day after day without tracking a balance.
  void BuySmallCoinPack() {
    player->Cheat({"Gear#3000"});
    player->Do<TRpcMethod::buy_funds>({.shopItemId = "coin_pack_1"});
  }
};

TEST_F(EventsTest, TheGlobalEventSellsWhileItRunsAndExchangesAfterwards) {
  const schema::TGERewardRequest daily{.id = "winter_daily", .event = winter};
  const schema::TGEExchangeRequest exchange{
      .fromCurrency = TGECurrency::Christmax2019_CDecos, .amount = 9999, .event = winter};
  // The clock starts before the event, so the very same request fails here and succeeds two days
  // later.
  player->Refused<TRpcMethod::ge_reward>(daily, "no_event");
  PassDays(2);
  player->Do<TRpcMethod::ge_reward>(daily);
  player->Refused<TRpcMethod::ge_reward>(daily, "not_ready");
  player->Refused<TRpcMethod::ge_reward>({.id = "winter_car", .event = winter}, "no_item");
  player->Refused<TRpcMethod::ge_buy>({.item = "winter_video", .event = winter}, "no_such_item");

  // The price climbs with the purchases. 25 + 40 = 65 coins are spent, 35 are left, and the third
  // attempt fails for want of funds, not because of a limit.
  for (int price : {25, 40}) {
    EXPECT_EQ(player->Do<TRpcMethod::ge_get_shop_item>({.event = winter}).items[1]->price, price);
    player->Do<TRpcMethod::ge_buy>({.item = "winter_tokens_5", .event = winter});
  }
  EXPECT_EQ(player->Has(TCashType::Coin), 35);
  player->Refused<TRpcMethod::ge_buy>({.item = "winter_tokens_5", .event = winter}, "not_enough_funds");

  player->Cheat({"christmax2019_cdecos#1001"});
  const schema::TGEBuyRequest parts{
      .item = "winter_parts_1", .event = winter, .carForUVP = schema::CarModel::Boxbolter};
  // The parts can be bought twice and the skin once. Two purchases bring the 20 parts checked
  // below, and one more of either is refused.
  for (const auto& request : {parts, parts, {.item = "winter_skin", .event = winter}})
    player->Do<TRpcMethod::ge_buy>(request);
  EXPECT_EQ(player->half.upgradeModelParts[schema::CarModel::Boxbolter], 20);
  player->Refused<TRpcMethod::ge_buy>(parts, "no_such_item");
  player->Refused<TRpcMethod::ge_buy>({.item = "winter_skin", .event = winter}, "no_such_item");
  player->Refused<TRpcMethod::ge_exchange>(exchange, "no_such_item");

  // Eleven days in, the run is over and the exchange that was refused during it is open. The
  // request asks for 9999, more than the player holds, and takes what there is, which is why a
  // repeat finds no funds.
  PassDays(9);
  int64_t gears = player->Has(TCashType::Gear);
  player->Do<TRpcMethod::ge_exchange>(exchange);
  EXPECT_EQ(player->Has(TCashType::Gear), gears + 802);  // 321 at 2.5, and a half goes to the even neighbour
  player->Refused<TRpcMethod::ge_exchange>(exchange, "not_enough_funds");
}

// Whoever owns the car would otherwise win a currency that buys nothing.
TEST_F(EventsTest, TheCurrencyOfABazaarsCarAlsoBuysPartsOfItsTier) {
  // Serves both shops through pointers to members, as their offers name the currency and the goods
  // differently. An offer counts as a car when its first good parses as a car id; others are
  // skipped. The same stock must then hold an offer in the same currency whose first good is ten
  // parts of the car's tier. A failure prints the id of the car's offer.
  const auto expectParts = [&](const auto& stock, auto currency, auto goods) {
    for (const auto& offer : stock) {
      const auto car = ParseEnum<schema::CarBaseId>(((*offer).*goods)->at(0));
      if (!car) continue;
      const std::string parts = ToText(*catalogue.FindCar(*car)->carTier) + "Parts#10";
      EXPECT_TRUE(std::ranges::any_of(stock, [&](const auto& other) {
        return (*other).*currency == (*offer).*currency && ((*other).*goods)->at(0) == parts;
      })) << *offer->id;
    }
  };
  using schema::TGEShopItem, schema::THalloweenBazaarItem;
  expectParts(*prefabs.globalEventShop, &TGEShopItem::priceCurrency, &TGEShopItem::rewards);
  expectParts(*prefabs.halloweenBazaarItems, &THalloweenBazaarItem::currency, &THalloweenBazaarItem::items);
}

TEST_F(EventsTest, TheRouletteKeepsItsGuarantees) {
  PassDays(2);
  const schema::TGERouletteSettings& wheel = *prefabs.globalEventsRoulette[0];
  auto draw = [&](int count, bool free = false) {
    return schema::TGEDrawRouletteRequest{
        .rouletteId = wheel.id, .count = count, .event = winter, .useFreeTry = free};
  };
  // A free try is for a single draw. Asking for ten is refused without using it up, as the next
  // call shows.
  player->Refused<TRpcMethod::ge_draw_roulette>(draw(10, true), "internal_error");
  player->Do<TRpcMethod::ge_draw_roulette>(draw(1, true));
  player->Refused<TRpcMethod::ge_draw_roulette>(draw(1, true), "free_attempts_exhausted");
  player->Refused<TRpcMethod::ge_draw_roulette>(draw(1), "not_enough_tickets");
  player->Cheat({"christmax2019_utokens#300"});
  // The player holds 300 tokens, so a count of 300 is refused for its size and not for want of
  // funds.
  for (int count : {-1, 0, 300}) player->Refused<TRpcMethod::ge_draw_roulette>(draw(count), "internal_error");

  int sinceGood = 0, sinceBest = 0;
  for (int round = 0; round < 30; round++) {
    auto drawn = player->Do<TRpcMethod::ge_draw_roulette>(draw(10));
    for (const std::string& item : drawn.rewards) {
      // The counters hold misses in a row. A best reward ends both waits, a good one only the wait
      // for a good one, so sinceBest must be updated before sinceGood reads it. If goodAttempts
      // were 10, nine misses would pass and a tenth would fail the test.
      sinceBest = Contains(*wheel.bestRewards, item) ? 0 : sinceBest + 1;
      sinceGood = sinceBest == 0 || Contains(*wheel.goodRewards, item) ? 0 : sinceGood + 1;
      ASSERT_LT(sinceGood, wheel.goodAttempts);
      ASSERT_LT(sinceBest, wheel.bestAttempts);
    }
  }
  // 30 rounds of 10 draws at one token each use up exactly the 300.
  EXPECT_EQ(player->half.geCash[TGECurrency::Christmax2019_UTokens], 0);
}

TEST_F(EventsTest, BingoAndInvestmentPayOnceForWhatWasDone) {
  PassDays(2);
  auto bingo = [](const char* type) { return schema::TGEBingoRewardRequest{.event = winter, .type = type}; };
  player->Do<TRpcMethod::ge_update_bingo_rewards>({.event = winter});
  // The row is asked for before each cell, so it is refused with none, one and two of its three
  // cells claimed, and is paid only after the third.
  for (const char* cell : {"slot_0", "slot_1", "slot_2"}) {
    player->Refused<TRpcMethod::ge_bingo_reward>(bingo("row_0"), "no_such_reward");
    player->Do<TRpcMethod::ge_bingo_reward>(bingo(cell));
  }
  player->Do<TRpcMethod::ge_bingo_reward>(bingo("row_0"));
  // A second update on the same day must not open claimed rewards again.
  player->Do<TRpcMethod::ge_update_bingo_rewards>({.event = winter});
  for (const char* type : {"slot_0", "row_0"})
    player->Refused<TRpcMethod::ge_bingo_reward>(bingo(type), "already_rewarded");

  const schema::TGEInvestmentRewardRequest chain{.event = winter, .task = "small_3_days"};
  // Each round starts on a new day with nothing bought, so the daily task is unfinished again. A
  // small pack completes the small task but not the big one. The chain is still refused on the
  // third day before its purchase.
  for (int day = 0; day < 3; day++) {
    const schema::TGEInvestmentDailyTaskRewardRequest small{
        .event = winter, .task = "daily_small", .date = Today()};
    player->Refused<TRpcMethod::ge_investment_daily_task_reward>(small, "not_completed");
    player->Refused<TRpcMethod::ge_investment_reward>(chain, "not_completed");
    BuySmallCoinPack();
    player->Refused<TRpcMethod::ge_investment_daily_task_reward>(
        {.event = winter, .task = "daily_big", .date = Today()}, "not_completed");
    player->Do<TRpcMethod::ge_investment_daily_task_reward>(small);
    player->Refused<TRpcMethod::ge_investment_daily_task_reward>(small, "already_rewarded");
    PassDays(1);
  }
  player->Do<TRpcMethod::ge_investment_reward>(chain);
  player->Refused<TRpcMethod::ge_investment_reward>(chain, "already_rewarded");
  // A day has passed since the last update, so slot_0 can be earned again.
  player->Do<TRpcMethod::ge_update_bingo_rewards>({.event = winter});
  player->Do<TRpcMethod::ge_bingo_reward>(bingo("slot_0"));

  // This day's task is completed but not claimed. The mail is still empty right after the
  // purchase, and holds the reward two weeks later.
  BuySmallCoinPack();
  EXPECT_EQ(MailedBonuses(), Items());
  PassDays(14);
  EXPECT_EQ(MailedBonuses(), Items{"Christmax2019_UTokens#3"});               // left unclaimed
  player->Refused<TRpcMethod::ge_investment_reward>(chain, "not_completed");  // the next run begins anew
}

// Only the game shows a card, and it draws a new one at midnight.
TEST_F(EventsTest, WhatYesterdaysBingoCardHadFinishedComesByMailOnce) {
  // Builds a card of nine cells that all carry the first task. The first finishedCells reach its
  // count and the rest fall one short: with a count of 5 and three finished cells, cells 0 to 2
  // stand at 5 and cells 3 to 8 at 4.
  const auto cardWith = [](const auto& tasks, size_t finishedCells) {
    schema::AchievementProfile card;
    for (size_t cell = 0; cell < 9; cell++)
      card.achievementStates.Edit().push_back(
          std::make_shared<schema::AchievementState>(schema::AchievementState{
              .id = tasks[0]->id, .current = tasks[0]->count - (cell < finishedCells ? 0 : 1)}));
    return std::make_shared<schema::AchievementProfile>(card);
  };
  const auto saveWinterCard = [&](size_t finishedCells, int32_t lastsUntil) {
    schema::ClientProfile client;
    client.GEBingoTasks.Edit()[winter] = cardWith(prefabs.globalEventsBingoTasks, finishedCells);
    client.GEBingoTasksTimeUpdate.Edit()[winter] = lastsUntil;
    player->Do<TRpcMethod::save>({.clientProfile = client});
  };
  PassDays(2);
  player->Do<TRpcMethod::ge_update_bingo_rewards>({.event = winter});
  // Claiming cell 0 by hand leaves cells 1 and 2 and their row for the mail.
  player->Do<TRpcMethod::ge_bingo_reward>({.event = winter, .type = "slot_0"});
  const int32_t midnight = TimestampOfDay(DayOf(timestamp) + 1);
  saveWinterCard(3, midnight);
  PassDays(1);
  const Items row = {"Christmax2019_CDecos#15", "Christmax2019_UTokens#1"};
  EXPECT_EQ(MailedBonuses(), row);
  // A reward that went out by mail counts as claimed.
  player->Refused<TRpcMethod::ge_bingo_reward>({.event = winter, .type = "slot_1"}, "already_rewarded");
  saveWinterCard(4, midnight);  // a game that had lost its connection
  // The late card has one more finished cell than the one saved before midnight, so one more item
  // is mailed. The second update must add nothing.
  for (int time = 0; time < 2; time++) player->Do<TRpcMethod::ge_update_bingo_rewards>({.event = winter});
  EXPECT_EQ(MailedBonuses().size(), row.size() + 1);
  PassDays(1);
  EXPECT_EQ(MailedBonuses().size(), row.size() + 1) << "the card was not of that day";

  // With the four days already passed this is day 280, the same day that the next test goes to.
  PassDays(276);  // into October
  // The winter run has left items in the mail, so the October letter is measured against this
  // size.
  const size_t lettersBefore = MailedBonuses().size();
  player->Do<TRpcMethod::halloween_bingo>({.rewardType = "row_0"});
  // Six finished cells make two rows. Row 0 is claimed already, so only the other one is mailed.
  player->Do<TRpcMethod::save>({.clientProfile = schema::ClientProfile{
                                    .halloweenBingoTasksTimeUpdate = TimestampOfDay(DayOf(timestamp) + 1),
                                    .halloweenBingoTasks = cardWith(prefabs.halloweenBingoTasks, 6)}});
  PassDays(1);
  EXPECT_EQ(MailedBonuses().size(), lettersBefore + 1);
  EXPECT_EQ(MailedBonuses().back(), "pumpkinTicket#1");
}

TEST_F(EventsTest, TheSeasonalEventHasTwoPhasesAndEndsInGear) {
  auto has = [&](THalloweenCurrency currency) { return player->half.halloweenInfo->cash[currency]; };
  const schema::TDrawRouletteRequest free{.attemptsType = schema::TDrawAttemptType::free};
  player->Refused<TRpcMethod::halloween_get_daily_reward>({}, "not_a_halloween");
  PassDays(280);  // into October
  EXPECT_EQ(player->Do<TRpcMethod::halloween_status>().serverProfile->halloweenInfo->bingoRewards.size(), 9u);
  player->Do<TRpcMethod::save>({.clientProfile = schema::ClientProfile{
                                    .halloweenData = schema::HalloweenData{.lastDailyRewardIdx = 2}}});
  player->Do<TRpcMethod::halloween_get_daily_reward>();
  EXPECT_EQ(has(THalloweenCurrency::pumpkinTicket), 3);
  player->Refused<TRpcMethod::halloween_get_daily_reward>({}, "already_received");
  player->Do<TRpcMethod::halloween_reward_adv>();
  player->Refused<TRpcMethod::halloween_reward_adv>({}, "not_yet");
  player->Do<TRpcMethod::halloween_bingo>({.rewardType = "row_0"});
  player->Refused<TRpcMethod::halloween_bingo>({.rewardType = "row_0"}, "already_received");

  player->Refused<TRpcMethod::halloween_draw_roulette>({.attemptsType = schema::TDrawAttemptType::multi},
                                                       "not_enough_tickets");
  // The pack makes up the tickets for the ten draws that were refused a moment ago.
  player->Do<TRpcMethod::halloween_shop_buy>({.itemId = "pumpkin_tickets_5"});
  EXPECT_EQ(player->Has(TCashType::Coin), 75);
  EXPECT_EQ(player->Do<TRpcMethod::halloween_shop_get_items>().items[0]->priceGold, 40);
  EXPECT_EQ(player->Do<TRpcMethod::halloween_draw_roulette>({.attemptsType = schema::TDrawAttemptType::multi})
                .rewards.size(),
            10u);
  player->Do<TRpcMethod::halloween_draw_roulette>(free);
  player->Refused<TRpcMethod::halloween_draw_roulette>(free, "free_attempts_exhausted");

  // The request keeps this day's date. The purchases in the loop below fall on later days, and
  // their rewards stay unclaimed for the mail.
  const schema::THalloweenRewardTaskRequest deposit{.day = Today()};
  player->Refused<TRpcMethod::halloween_reward_task>(deposit, "not_completed");
  BuySmallCoinPack();
  player->Do<TRpcMethod::halloween_reward_task>(deposit);
  player->Refused<TRpcMethod::halloween_reward_task>(deposit, "reward_already_taken");
  player->Refused<TRpcMethod::halloween_reward_investment>({.id = "small_3_days"}, "not_completed");
  for (int day = 0; day < 2; day++) {
    PassDays(1);
    BuySmallCoinPack();
  }

  // This is the second phase: daily rewards have closed and the shop still sells the car, but the
  // currency can't be converted until two days later.
  PassDays(5);
  EXPECT_EQ(MailedBonuses(), Items{"pumpkinTicket#5"});                                   // of both days
  player->Refused<TRpcMethod::halloween_draw_roulette>(free, "free_attempts_exhausted");  // one for each run
  player->Refused<TRpcMethod::halloween_get_daily_reward>({}, "not_a_halloween");
  player->Refused<TRpcMethod::halloween_convert_cash>({}, "event_not_passed");
  player->Refused<TRpcMethod::buy_funds>({.shopItemId = "spooky_car"}, "not_enough_funds");
  player->Cheat({"ghostcandy#900"});
  player->Do<TRpcMethod::buy_funds>({.shopItemId = "spooky_car", .payWith = TCashType::Coin});
  EXPECT_TRUE(player->Owns(schema::CarBaseId::Finsnap_V01));

  PassDays(2);
  EXPECT_GT(player->Do<TRpcMethod::halloween_convert_cash>().softReceived, 0);
  // The first conversion leaves nothing to convert, so a repeat pays 0 instead of being refused.
  EXPECT_EQ(player->Do<TRpcMethod::halloween_convert_cash>().softReceived, 0);
}

}  // namespace
}  // namespace zr
