/*
 * Plays through the shop, its boxes, offers, daily deals, videos and mail as a client would, by
 * sending RPC calls to a test server. Cheat hands the player items, Do sends a call that should
 * succeed, and Refused names the outcome that a call should fail with. Time is moved by Pass and
 * PassDays, so limits and renewals can be checked without waiting. The steps within a test build
 * on each other: balances, purchases and the clock carry over from one line to the next.
 */
#include <cmath>
#include <thread>

#include "gameserver/tests/server_test.h"
#include "schema/enumerations/ads.h"
#include "schema/enumerations/common.h"
#include "schema/types/ads_calls.h"
#include "schema/types/cars_calls.h"
#include "schema/types/economy_calls.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "schema/types/offers.h"
#include "schema/types/offers_calls.h"
#include "schema/types/progress_calls.h"
#include "schema/types/shop_calls.h"
#include "server/rules/car_upgrades.h"
#include "server/rules/rewards/vehicle_box.h"
#include "server/rules/upgrade_costs.h"

namespace zr {
namespace {

using schema::CarBaseId;
using schema::CarModel;
using schema::TCashType;
using schema::TEventType;
using schema::TRpcMethod;
using ShopTest = ServerTest;

TEST_F(ShopTest, ItemsCostTheirOwnPriceTimesTheirCount) {
  // None of these may cost anything, as the purchase after the loop needs the full starting
  // balance. Counts of 0 and -1 are turned down as no item, and INT32_MAX must fail for lack of
  // funds: a product of price and count that wrapped around could look affordable.
  const std::tuple<const char*, int, const char*> refusals[] = {
      {"gear_pack_1", 5, "not_enough_funds"},
      {"gear_pack_1", 0, "no_item"},
      {"gear_pack_1", -1, "no_item"},
      {"gear_pack_1", INT32_MAX, "not_enough_funds"},
      {"Coin#1000", 1, "no_item"},
      {"shop_vehicle_box_city", 1, "no_item"},
      {"Cloudpip_V02_skin", 2, "already_has"}};
  for (auto [id, count, outcome] : refusals)
    player->Refused<TRpcMethod::buy_funds>({.shopItemId = id, .count = count}, outcome);
  // The request offers to pay with Exp, yet the coins are what reach 0: the item's own currency
  // counts. Four packs use up the balance exactly, which is why five were refused above.
  player->Do<TRpcMethod::buy_funds>({.shopItemId = "gear_pack_1", .payWith = TCashType::Exp, .count = 4});
  EXPECT_EQ(player->Has(TCashType::Coin), 0);
  EXPECT_EQ(player->Has(TCashType::Gear), 4100);

  // Taking ten tickets away leaves ten to refill, which the booster check below counts on.
  player->Cheat({"Coin#450", "Ticket#-10"});
  player->Do<TRpcMethod::buy_funds>({.shopItemId = "materialbox_test"});
  EXPECT_EQ(player->half.lootboxInventory->instantBoxes->back()->type, "material_box");
  player->Do<TRpcMethod::buy_funds>({.shopItemId = "Cloudpip_V02_skin"});
  EXPECT_TRUE(player->Owns(CarBaseId::Cloudpip_V02));
  player->Refused<TRpcMethod::buy_funds>({.shopItemId = "Cloudpip_V02_skin"}, "already_has");
  player->Do<TRpcMethod::buy_funds>({.shopItemId = "ticket_booster_day"});
  // Ten missing tickets at five minutes each put the last one 3000 seconds ahead.
  EXPECT_EQ(player->half.clientValues->tickets->values->back()->timestamp, timestamp + 10 * 5 * 60);

  player->Refused<TRpcMethod::use_promo_code>({.code = "WELL"}, "non_exists");
  // A leading blank and mixed case are accepted, and the same code in capitals then counts as
  // used. GREENLIGHT is another code of the series, so it is refused too.
  EXPECT_EQ(player->Do<TRpcMethod::use_promo_code>({.code = " Welcome"}).series, "welcome");
  player->Refused<TRpcMethod::use_promo_code>({.code = "WELCOME"}, "already_used");
  player->Refused<TRpcMethod::use_promo_code>({.code = "GREENLIGHT"}, "used_other_same_series");
}

// At first a ticket comes every five minutes, and after the booster's end every ten.
TEST_F(ShopTest, WhatABoosterRefilledStaysAfterItsEnd) {
  player->Cheat({"ticket_booster"});
  // Stops twenty minutes before the booster's day is over, so that the forty minutes below
  // straddle its end. The tickets are taken away only here, which leaves room for those that the
  // test counts.
  Pass(std::chrono::hours(24) - std::chrono::minutes(20));
  player->Cheat({"Ticket#-10"});
  const int left = player->Tickets();
  Pass(std::chrono::minutes(40));
  player->Cheat({"Ticket#1"});
  // Twenty boosted minutes give 4 tickets, the twenty after them give 2, and the cheat adds 1.
  // Counting the whole span at the slower rate would give only 4 + 1.
  EXPECT_EQ(player->Tickets(), left + 4 + 2 + 1);
}

// Everything timed is done once at a clock thirty days ahead and again after the clock has gone
// back. Stamps from the future must not block a box, a free deal or the videos.
TEST_F(ShopTest, WhatHappenedUnderAClockThatWasAheadLocksNothing) {
  auto takeFreeDeal = [&] {
    player->Do<TRpcMethod::update_daily_items>();
    return ToText(player->Try<TRpcMethod::buy_daily_item>({.itemIdx = 0})->code);
  };
  // Counts how many videos pay before the server refuses. A token can't be used twice, so each one
  // joins the current time with the running count. The three rounds happen on days 0, 30 and 1,
  // which keeps their tokens apart.
  auto watchVideos = [&] {
    int paid = 0;
    while (player->Try<TRpcMethod::restore_tickets>({.token = Format("{0} {1}", int32_t(timestamp), paid)})
               ->code == schema::TRestoreTicketsResult::ok)
      paid++;
    return paid;
  };
  player->Cheat({"small_box_1#2"});
  const int videos = watchVideos();
  PassDays(30);
  player->Do<TRpcMethod::start_open_lootbox>({.boxIdx = 0});
  EXPECT_EQ(takeFreeDeal(), "ok");
  EXPECT_EQ(watchVideos(), videos);

  // Back to the first day and then one day on, so the daily limits should be fresh although the
  // last use is stamped 29 days later.
  PassDays(-30);
  Pass(std::chrono::hours(24));
  // This box was started under the later clock and must still be ready after a day. The other box
  // keeps index 1 after the first is picked up.
  player->Do<TRpcMethod::pick_up_lootbox>({.boxIdx = 0});
  player->Do<TRpcMethod::start_open_lootbox>({.boxIdx = 1});
  EXPECT_EQ(takeFreeDeal(), "ok");
  EXPECT_EQ(watchVideos(), videos);
}

TEST_F(ShopTest, TheFirstCoinsCountDouble) {
  const int64_t before = player->Has(TCashType::Coin);
  // The first 50 coins arrive as 100. The next 50 arrive as 50, which makes 150 in total, so the
  // doubling has run out by then.
  for (int64_t expected : {100, 150}) {
    player->Do<TRpcMethod::cheat_add>({.itemId = "Coin#50"});
    EXPECT_EQ(player->Has(TCashType::Coin) - before, expected);
  }
}

// Follows one player through a purchase of ten boxes, the reward for the points that they bring,
// and the change of the boxes on offer a week later.
TEST_F(ShopTest, VehicleBoxesTakeTurnsAndKeepTheirPromises) {
  auto slots = *player->Do<TRpcMethod::get_lootbox_season_slots>().lootboxSeasonSlots;
  ASSERT_EQ(slots.size(), 2u);
  const schema::TBuyLootboxRequest regular{.shopItemId = slots[0]->lootboxShopItemId};
  player->Refused<TRpcMethod::buy_lootbox>({.shopItemId = "gear_pack_1"}, "not_lootbox");
  player->Cheat({"SteelToken#99"});
  // One token short of the price of ten boxes: 99 are refused, and the hundredth, added below, is
  // enough.
  player->Refused<TRpcMethod::buy_lootbox_10>(regular, "not_enough_funds");
  player->Refused<TRpcMethod::buy_crates_reward>({.carForUVP = CarModel::Slugward}, "not_enough_funds");

  player->Cheat({"SteelToken#1"});
  auto ten = player->Do<TRpcMethod::buy_lootbox_10>(regular);
  ASSERT_EQ(ten.dropList.size(), 10u);
  // Starts with the car that a new player already has, so drawing it counts as a duplicate from
  // the first box on.
  std::vector<CarBaseId> seen = {CarBaseId::Slugward_V02};
  // The expected list holds what was drawn and the other list what was handed over. AddOnce is
  // true only for a car not seen before, so the two first ids must agree for a new car and differ
  // for a duplicate, including one repeated within these ten boxes.
  for (size_t box = 0; box < 10; box++) {
    CarBaseId car = ParseEnum<CarBaseId>(ten.expectedDropList[box]->ids[0]).value();
    EXPECT_TRUE(player->Owns(car));
    EXPECT_EQ(ten.dropList[box]->ids.size(), ten.expectedDropList[box]->ids.size());
    EXPECT_EQ(ten.dropList[box]->ids[0] == ToText(car), AddOnce(seen, car))
        << "only a car that the player has is converted";
    // The tenth box carries the promise of a car of at least the third tier.
    if (box == 9) {
      EXPECT_GE(catalogue.FindCar(car)->carTier, schema::CarTier::Tier3);
    }
  }

  schema::CarTier tier = player->Do<TRpcMethod::get_discounts>().shopInfo->crateRewardInfo->carTier;
  // The same request failed for lack of funds before the boxes were bought. Now the points
  // suffice, and it fails because the car isn't on offer.
  player->Refused<TRpcMethod::buy_crates_reward>({.carForUVP = CarModel::Slugward}, "no_item");
  player->Do<TRpcMethod::buy_crates_reward>({.carForUVP = catalogue.ModelsOf(tier)[0]});
  EXPECT_EQ(player->Has(TCashType::CratePoint), 20);

  // After a week the slots have moved on: the client is told once, and the box bought above can't
  // be had any more.
  PassDays(7);
  EXPECT_EQ(player->Pushes<TEventType::lootbox_slots_update>().size(), 1u);
  player->Refused<TRpcMethod::buy_lootbox>(regular, "lootbox_not_available");
}

TEST_F(ShopTest, TheFirstVehicleBoxBringsANewCar) {
  // A single draw could miss the starting car by luck, so twenty new players each open their first
  // box. With one draw among them giving Slugward_V02, the test fails.
  constexpr int beginners = 20;
  const auto slots = player->Do<TRpcMethod::get_lootbox_season_slots>().lootboxSeasonSlots;
  for (int i = 0; i < beginners; i++) {
    player = Join();
    player->Cheat({"SteelToken#10"});
    const auto reply = player->Do<TRpcMethod::buy_lootbox>({.shopItemId = slots[0]->lootboxShopItemId});
    EXPECT_NE(reply.expectedDrop->ids[0], "Slugward_V02");
  }
}

// The drop rates' page shows this chance.
TEST_F(ShopTest, ANewCarComesAsOftenAsThePageSays) {
  // 320 boxes in total. The 80 tokens given to each player pay for eight boxes at 10 each.
  constexpr int players = 40, boxesEach = 8;
  const auto shopItem =
      *player->Do<TRpcMethod::get_lootbox_season_slots>().lootboxSeasonSlots->at(0)->lootboxShopItemId;
  // The shop's id is the box's own id behind "shop_", so cutting off those five characters finds
  // the box.
  const auto box = FindRecord(prefabs.lootboxesWithUnifiedDrop, &schema::LootboxWithUnifiedDrop::boxId,
                              shopItem.substr(std::string_view("shop_").size()));
  double expected = 0, variance = 0;
  int newCars = 0;
  for (int i = 0; i < players; i++) {
    player = Join();
    // The extra cars make duplicates likely enough for the chance to lie between 0 and 1.
    player->Cheat({"SteelToken#80", "Whiskdash_V01", "Gillrider_V01", "Rattlecrag_V01", "Swiftena_V01"});
    for (int opened = 0; opened < boxesEach; opened++) {
      // A copy from before the purchase, because the chance and the question whether the car is
      // new both depend on what the player had then.
      const schema::ServerProfile before = player->half;
      const auto reply = player->Do<TRpcMethod::buy_lootbox>({.shopItemId = shopItem});
      const CarBaseId car = ParseEnum<CarBaseId>(reply.expectedDrop->ids[0]).value();
      // The chance is taken for the tier that was actually drawn, so the test checks the choice
      // between new and owned cars within a tier, not how the tiers are drawn.
      const double chance =
          GetVehicleBoxPick(prefabs, before, *box, catalogue.FindCar(car)->carTier).ChanceOfNewCar();
      expected += chance;
      // A draw with chance p has the variance p(1 - p), and the variances of the draws add up. A
      // chance of 0.5 adds 0.25, and one of 0 or 1 adds nothing.
      variance += chance * (1 - chance);
      newCars += !FindRecord(before.cars, &schema::TPlayerCar::baseId, car);
    }
  }
  // Were nearly all chances 0 or 1, the comparison below would say little about the draw.
  EXPECT_GT(variance, 10);
  // Allows three standard deviations. A variance of 16, for example, lets the count differ from
  // the expected one by 12 cars.
  EXPECT_NEAR(newCars, expected, 3 * std::sqrt(variance));
}

TEST_F(ShopTest, DailyDealsStayUntilTheClientAsksForNewOnesAndTheirBonusComesByLetter) {
  // Index of the last of five deals, which can be bought only after the four before it.
  constexpr int special = 4;
  player->Cheat({"Coin#1000", "Gear#10000"});
  // The nearest indices outside the range of 0 to 4.
  for (int index : {-1, 5}) player->Refused<TRpcMethod::buy_daily_item>({.itemIdx = index}, "item_not_found");
  player->Refused<TRpcMethod::buy_daily_item>({.itemIdx = special, .carModel = CarModel::Slugward},
                                              "prequisites_not_met");
  for (int index = 0; index < special; index++) player->Do<TRpcMethod::buy_daily_item>({.itemIdx = index});
  player->Refused<TRpcMethod::buy_daily_item>({.itemIdx = 0}, "already_purchased");
  player->Refused<TRpcMethod::buy_daily_item>({.itemIdx = special, .carModel = CarModel::Finsnap},
                                              "wrong_car_model");

  // A new day alone doesn't replace the deals: yesterday's special one can still be bought until
  // update_daily_items asks for new ones.
  Pass(std::chrono::days(1));
  player->Do<TRpcMethod::buy_daily_item>({.itemIdx = special, .carModel = CarModel::Slugward});
  player->Do<TRpcMethod::update_daily_items>();
  // Buys the second day's four deals but leaves its special one, so that this bonus is still owed
  // at the next update.
  for (int index = 0; index < special; index++) player->Do<TRpcMethod::buy_daily_item>({.itemIdx = index});

  Pass(std::chrono::days(1));
  player->Do<TRpcMethod::update_daily_items>();
  const auto letters = FindRecords(
      player->Do<TRpcMethod::get_unread_mail>({.type = schema::MailType::AdminResourcePack}).mails,
      &schema::Mail::templateKey, "DailyDeals");
  ASSERT_EQ(letters.size(), 1u) << "the first day's bonus was collected";
  // Reading the letter pays out the bonus as parts of the car named in the request.
  EXPECT_EQ(
      player->Do<TRpcMethod::mark_mail_read>({.mailId = letters[0]->id, .carForUVP = CarModel::Slugward})
          .attachmentReceived,
      Items{"Slugward#10"});
}

TEST_F(ShopTest, TheSkinShopRenewsEachDayOrAfterAVideo) {
  auto slots = *player->Do<TRpcMethod::update_shop_skins>().skinShopSection->slots;
  ASSERT_EQ(slots.size(), 3u) << "the fourth needs more cars";
  EXPECT_NE(slots[0]->carBaseId, slots[1]->carBaseId) << "two slots of one rarity";
  // The player doesn't own this skin yet, so only the campaign's claim on it keeps it out of the
  // draw.
  for (const auto& slot : slots)
    EXPECT_NE(slot->carBaseId, CarBaseId::Slugward_V01) << "the campaign's first chapter gives it";
  player->Refused<TRpcMethod::buy_shop_skin>({.slotIdx = 0}, "not_enough_funds");
  // Three slots have the indices 0 to 2, so 3 is the first one outside.
  player->Refused<TRpcMethod::buy_shop_skin>({.slotIdx = 3}, "invalid");
  player->Cheat({"Coin#500"});
  player->Do<TRpcMethod::buy_shop_skin>({.slotIdx = 0});
  player->Refused<TRpcMethod::buy_shop_skin>({.slotIdx = 0}, "already_purchased");
  const CarBaseId bought = slots[0]->carBaseId;

  player->Refused<TRpcMethod::ad_update_shop_skins>({}, "false");
  // Two more cars open the fourth slot, which shows only at the next draw.
  player->Cheat({"Whiskdash_V01", "Boxbolter_V01"});
  player->Do<TRpcMethod::claim_ads_rewards>({.type = schema::AdsType::ShopSkins});
  // Claiming again is accepted but gives no second renewal: of the two calls to
  // ad_update_shop_skins below, only the first succeeds.
  player->Do<TRpcMethod::claim_ads_rewards>({.type = schema::AdsType::ShopSkins});  // the same video
  slots = *player->Do<TRpcMethod::ad_update_shop_skins>().skinShopSection->slots;
  // An owned skin is drawn only when no other of its rarity is left, so the one just bought gives
  // way.
  EXPECT_NE(slots[0]->carBaseId, bought);
  EXPECT_EQ(slots.size(), 4u);
  player->Refused<TRpcMethod::ad_update_shop_skins>({}, "false");
  player->Refused<TRpcMethod::claim_ads_rewards>({.type = schema::AdsType::ShopSkins}, "failed");
}

TEST_F(ShopTest, MidnightReachesAPlayerWhoSendsNothing) {
  // A tick each millisecond makes the server notice the new day quickly. The same player joins
  // again after the restart.
  Start({.tickInterval = std::chrono::milliseconds(1)});
  player = Join(player.get());
  Pass(std::chrono::days(1));
  // Reads the saved ledger straight from the database file. A call to the server would spoil the
  // test, since the new day must reach a player who sends nothing.
  Database database(folder.Path() / "accounts.sqlite");
  while (schema::Decode<schema::Ledger>(database.Run("SELECT ledger FROM accounts").Bytes(0)).day <
         DayOf(timestamp))
    std::this_thread::yield();
  // A shop left over from the day before would have its next update at or before the present time.
  EXPECT_GT(player->Pushes<TEventType::shop_skins_update>().at(0).skinShopSection->nextUpdateTimestamp,
            timestamp);
}

TEST_F(ShopTest, OffersAndOneTimeRewardsAreTakenOnce) {
  // None of these can be taken here: plain item text, an offer that opens only with more Exp
  // below, a milestone and an empty id.
  for (const char* id : {"Coin#500", "daily_delivery", "get_30_milestone", ""})
    player->Refused<TRpcMethod::add_one_time_reward>({.rewardId = id}, "failed");
  for (const char* id : {"welcome_pack", "tutorial_comics_CarUpgrade", "wins_1"}) {
    int64_t coins = player->Has(TCashType::Coin);
    player->Do<TRpcMethod::add_one_time_reward>({.rewardId = id});
    EXPECT_GT(player->Has(TCashType::Coin), coins);
    player->Refused<TRpcMethod::add_one_time_reward>({.rewardId = id}, "failed");
  }
  EXPECT_EQ(player->Do<TRpcMethod::available_offers>().offers[0]->state, schema::TOfferState::purchased);

  player->Cheat({"Whiskdash_V02", "Exp#2000"});
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = "tune_up"});
  // The car rises two levels, from 1 to 3.
  EXPECT_EQ(player->half.modelUpgrades[0]->level, 3) << "not the car of which the player has only a skin";
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = "daily_delivery"});
  // The first day's share is paid at once, and a second claim on that day fails.
  EXPECT_EQ(player->Do<TRpcMethod::claim_daily_hc_offer_reward>().rewards, Items{"Coin#18"});
  player->Refused<TRpcMethod::claim_daily_hc_offer_reward>({}, "not_available");

  PassDays(20);
  // The days missed are paid together: 6 × 18 = 108 coins. The run is over after that, so twenty
  // days bring no more than the six that were left.
  EXPECT_EQ(player->Do<TRpcMethod::claim_daily_hc_offer_reward>().rewards, Items{"Coin#108"});
  player->Refused<TRpcMethod::claim_daily_hc_offer_reward>({}, "not_available");
  player->Refused<TRpcMethod::add_one_time_reward>({.rewardId = "new_wheels"}, "failed");
}

TEST_F(ShopTest, OfferedUpgradesEndAtTheCarsHighestLevel) {
  player->Cheat({"Exp#2000"});
  // Looks the offer up anew each time, because level_up_car is expected to change it in the
  // profile.
  const auto offered = [&] {
    return FindRecord(player->half.offerStatusList, &schema::TOfferStatus::id, "tune_up")->upgradeLevels;
  };
  const int maxLevel = GetMaxCarLevel(prefabs);
  player->Do<TRpcMethod::available_offers>();
  // Each round pays for the step from level - 1 to level. Two levels are on offer until one below
  // the highest, where the offer shrinks to one.
  for (int level = 2; level < maxLevel; level++) {
    player->Cheat(
        GetResourcesToLevelUp(prefabs, schema::CarTier::Tier1, schema::CarClass::Muscle, level - 1));
    player->Do<TRpcMethod::level_up_car>({.carId = CarBaseId::Slugward_V02});
    EXPECT_EQ(offered(), std::min(maxLevel - level, 2)) << level;
  }
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = "tune_up"});
  // Taken at one level below the top, the offer adds one level and not two.
  EXPECT_EQ(player->half.modelUpgrades[0]->level, maxLevel);
}

TEST_F(ShopTest, WhoeverHasTheCarOfTheWeekIsOfferedThePartsThatHeGets) {
  const auto offered = [&] {
    return *FindRecord(player->half.offerStatusList, &schema::TOfferStatus::id, "car_week")->rewards;
  };
  player->Cheat({"Exp#60000"});
  player->Do<TRpcMethod::available_offers>();
  player->Sync();
  EXPECT_EQ(offered()[0], "Thrustling_V01");
  // Owning the car changes the standing offer at once, without a new call to available_offers: the
  // car gives way to 45 of its parts.
  player->Cheat({"Thrustling_V01"});  // while the offer stands
  EXPECT_EQ(offered(), (Items{"Thrustling#45", "Coin#50", "ToolCommon#8"}));
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = "car_week"});
  EXPECT_EQ(player->half.upgradeModelParts[schema::CarModel::Thrustling], 45);
}

TEST_F(ShopTest, ASuperOffersCarExcludesTheBundle) {
  player->Cheat({"Exp#60000"});
  const auto offers = FindRecords(player->Do<TRpcMethod::available_offers>().offers,
                                  &schema::TOfferStatus::type, schema::TOfferType::super_offer);
  ASSERT_EQ(offers.size(), 3u);
  // Of the three super offers the first brings the car and the last is the bundle, which can't be
  // bought once the car is there.
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = offers[0]->id});
  player->Refused<TRpcMethod::add_one_time_reward>({.rewardId = offers[2]->id}, "failed");
  EXPECT_TRUE(player->Owns(CarBaseId::Cloudpip_V01));
}

TEST_F(ShopTest, AnOffersFurtherDaysComeAsMail) {
  player->Cheat({"Exp#60000"});
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = "pit_stop_optional"});
  // The two pit stop packs share one day's purchase, so taking one closes the other. Neither pays
  // through the daily claim.
  player->Refused<TRpcMethod::add_one_time_reward>({.rewardId = "pit_stop"}, "failed");
  player->Refused<TRpcMethod::claim_daily_hc_offer_reward>({}, "not_available");
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = "supply_week"});

  PassDays(5);
  const auto mails =
      player->Do<TRpcMethod::get_unread_mail>({.type = schema::MailType::OfferDailyReward}).mails;
  // Five days have passed, yet one letter of each type is waiting and not one for each day.
  ASSERT_EQ(mails->size(), 1u);
  EXPECT_EQ(*mails[0]->attachment->itemIds, (Items{"Gear#400", "Ticket#2"}));
  const auto weekly =
      player->Do<TRpcMethod::get_unread_mail>({.type = schema::MailType::WeeklyResourcePack}).mails;
  ASSERT_EQ(weekly->size(), 1u);
  // Four bytes with the highest first, so this reads as 1.
  EXPECT_EQ(weekly[0]->content, (schema::Bytes{0, 0, 0, 1})) << "the days left";
}

TEST_F(ShopTest, ADailyPackComesBackOnEachDayOfItsRun) {
  player->Cheat({"Exp#60000"});
  // Either pack counts as the day's purchase, and a new day opens the next one. After three days
  // the run has ended, and the fourth attempt fails.
  for (const char* id : {"pit_stop", "pit_stop_optional", "pit_stop"}) {
    player->Do<TRpcMethod::add_one_time_reward>({.rewardId = id});
    player->Refused<TRpcMethod::add_one_time_reward>({.rewardId = id}, "failed");
    PassDays(1);
  }
  player->Refused<TRpcMethod::add_one_time_reward>({.rewardId = "pit_stop"}, "failed");
}

TEST_F(ShopTest, ABeginnersFirstMaterialBoxesHaveListsOfTheirOwn) {
  player->Cheat({"Coin#10000"});
  // The lists are used in their order, one for each box opened, so the purchases must run in step
  // with the loop.
  for (const auto& list : prefabs.newPlayerMaterialBoxDropSettings) {
    auto drop = player->Do<TRpcMethod::buy_lootbox>({.shopItemId = "materialbox_test"}).drop;
    for (int i = 0; i < 3; i++)
      EXPECT_TRUE(std::ranges::any_of(*list->dropItems, [&](const std::string& entry) {
        // The percent sign ends the id within an entry. Without it, "Coin#5" would also match an
        // entry for "Coin#50".
        return entry.starts_with(drop->ids[size_t(i)] + "%");
      })) << drop->ids[size_t(i)];
  }
  // Using up the lists doesn't clear the flag. A better car does, here checked once a day has
  // passed.
  EXPECT_TRUE(player->half.materialBoxOpenInfo->newPlayerDropAvailable);
  player->Cheat({"Gillrider_V01"});
  PassDays(1);
  EXPECT_FALSE(player->half.materialBoxOpenInfo->newPlayerDropAvailable) << "whoever has better cars";
}

TEST_F(ShopTest, VideosPayWithinTheirLimits) {
  const schema::TClaimAdsRewardsRequest garage{.type = schema::AdsType::Garage};
  // Five claims a day pay, ten minutes apart, and the fifth brings the bonus. A claim right after
  // another fails for coming too soon, while the sixth, after the loop, fails although the pause
  // is over.
  for (int claim = 1; claim <= 5; claim++) {
    EXPECT_EQ(player->Do<TRpcMethod::claim_ads_rewards>(garage).bonusRewards.empty(), claim < 5);
    player->Refused<TRpcMethod::claim_ads_rewards>(garage, "failed");
    Pass(std::chrono::minutes(10));
  }
  player->Refused<TRpcMethod::claim_ads_rewards>(garage, "failed");

  for (const char* token : {"a", "b", "c"}) player->Do<TRpcMethod::restore_tickets>({.token = token});
  EXPECT_EQ(player->Tickets(), 19);
  player->Refused<TRpcMethod::restore_tickets>({.token = "d"}, "attempts_exhausted");

  player->Refused<TRpcMethod::material_box_ad_view>({.boxId = "vehicle_box_season"}, "failed");
  // The third view opens the box. The fourth starts counting afresh and brings neither a drop nor
  // a profile.
  for (int view = 1; view <= 4; view++) {
    auto reply = player->Do<TRpcMethod::material_box_ad_view>({.boxId = "material_box"});
    EXPECT_EQ(bool(reply.serverProfile) && bool(reply.drop), view == 3);
  }

  PassDays(1);
  player->Do<TRpcMethod::claim_ads_rewards>(garage);
  // The day's limit has been lifted, but a token stays used, so this fails for another reason than
  // "d" did above.
  player->Refused<TRpcMethod::restore_tickets>({.token = "a"}, "not_unique_token");
  EXPECT_EQ(player->Do<TRpcMethod::material_box_ad_view>({.boxId = "material_box"}).adViewCount, 1);
}

}  // namespace
}  // namespace zr
