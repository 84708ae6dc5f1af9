/*
 * Plays garage, lootbox and collection calls against a test server and compares the replies and
 * the player's saved state with expected numbers. Each test first hands out goods with Cheat, then
 * sends requests through Do, which expects success, or Refused, which expects the given error, and
 * finally reads player->half or Has. The steps inside a test build on one another, because parts,
 * money and claimed levels carry over to the next call, so moving a line changes what later ones
 * should find. Each test gets a fresh fixture, so nothing passes between tests. Many numbers, such
 * as 550 parts for all stars, follow the game's configuration and must change with it.
 */
#include "gameserver/goods/boxes.h"
#include "gameserver/tests/server_test.h"
#include "schema/enumerations/cars.h"
#include "schema/types/achievements_calls.h"
#include "schema/types/ads_calls.h"
#include "schema/types/cars_calls.h"
#include "schema/types/collections_calls.h"
#include "schema/types/economy_calls.h"
#include "schema/types/friends_calls.h"
#include "schema/types/lootboxes_calls.h"
#include "server/rules/car_upgrades.h"

namespace zr {
namespace {

using schema::CarBaseId;
using schema::CarModel;
using schema::TCashType;
using schema::TRpcMethod;
using GarageTest = ServerTest;

// The refusals also fix the order of checks: with neither gears nor parts the answer is about
// money, and only once the gears are there is it about parts.
TEST_F(GarageTest, LevelsAndStarsTakeTheirPrices) {
  const schema::TCarLevelUpRequest own{.carId = CarBaseId::Slugward_V02};
  player->Refused<TRpcMethod::level_up_car>(own, "not_enough_money");
  player->Cheat({"Gear#100"});
  player->Refused<TRpcMethod::level_up_car>(own, "not_enough_parts");
  player->Cheat({"MuscleBasic#2", "RacingBasic#2"});
  // Money and parts suffice by now, so this refusal comes from the car itself, which the player
  // does not own. It must also cost nothing, or the next call could not be paid.
  player->Refused<TRpcMethod::level_up_car>({.carId = CarBaseId::Whiskdash_V01}, "failed");
  player->Do<TRpcMethod::level_up_car>(own);
  EXPECT_EQ(player->half.modelUpgrades[0]->level, 2);
  // The level took all 100 gears, and below both MuscleBasic materials, so the cheats above gave
  // exactly the price.
  EXPECT_EQ(player->Has(TCashType::Gear), 0);
  EXPECT_EQ(player->half.classMaterials[schema::ClassMaterial::MuscleBasic], 0);

  player->Refused<TRpcMethod::star_up_car>({.carId = own.carId}, "not_enough_parts");
  // A number outside the enumeration has to be answered like a car that is not owned.
  player->Refused<TRpcMethod::star_up_car>({.carId = CarBaseId(-7)}, "car_not_unlocked");
  player->Cheat({"Slugward#550"});
  // Six calls lead from the first star to the seventh and together use up the 550 parts, which the
  // zero below confirms. A seventh call is refused for the star limit, not for the missing parts.
  for (int star = 2; star <= 7; star++) player->Do<TRpcMethod::star_up_car>({.carId = own.carId});
  player->Refused<TRpcMethod::star_up_car>({.carId = own.carId}, "max_car_stars_reached");
  EXPECT_EQ(player->half.upgradeModelParts[CarModel::Slugward], 0);

  // The conversion works once per player; a repeat is refused even though nothing else has
  // changed.
  player->Do<TRpcMethod::convert_car_parts>();
  player->Refused<TRpcMethod::convert_car_parts>({}, "already_converted");
}

// Checks the configuration and not a call: for each default car the first-level rating must grow
// strictly from star to star, beginning with the car's plain rank.
TEST_F(GarageTest, EveryStarRaisesTheRatingOfEachShippedCar) {
  for (const auto& car : prefabs.carsDefault) {
    double rating = FindRecord(prefabs.carRanks, &schema::TCarRank::carModel, car->carModel)->levels[0];
    int stars = 0;
    // The rows have to be listed by rising star count, as each is compared with the one before it
    // and the last one decides the value of stars.
    for (const auto& row :
         FindRecords(prefabs.carStarRanks, &schema::TCarStarRank::carModel, car->carModel)) {
      // std::exchange hands back the previous rating for the comparison and stores this row's for
      // the next turn, so equal neighbours fail too.
      EXPECT_GT(row->levels[0], std::exchange(rating, row->levels[0])) << ToText(*car->carModel);
      stars = row->numStars;
    }
    // A car without star rows leaves stars at 0 and fails here, as does one whose last row stops
    // short of maxStars.
    EXPECT_EQ(stars, maxStars) << ToText(*car->carModel);
  }
}

// Goods beyond what a player can hold turn into something else: a second copy of a car into parts,
// surplus parts into gears, while gears themselves stop at a ceiling.
TEST_F(GarageTest, WhatAPlayerCannotUseIsConverted) {
  player->Cheat({"Slugward_V02"});
  // The car is already owned, so the count stays at one and the copy becomes 15 parts of its
  // model.
  EXPECT_EQ(player->half.cars.size(), 1u);
  EXPECT_EQ(player->half.upgradeModelParts[CarModel::Slugward], 15);

  // Read after the duplicate car was converted, so that the difference below comes from the parts
  // alone.
  int64_t gears = player->Has(TCashType::Gear);
  // 15 + 545 makes 560 parts. The model keeps 550, and the other 10 bring 5 gears each, 50 in all.
  player->Cheat({"Tier1Parts#545"});  // all stars take 550
  EXPECT_EQ(player->half.upgradeModelParts[CarModel::Slugward], 550);
  EXPECT_EQ(player->Has(TCashType::Gear), gears + 10 * 5);

  // Either amount alone reaches the largest 32-bit value. The sum has to stay there instead of
  // wrapping round to a negative balance.
  player->Cheat({"Gear#2147483647", "Gear#2147483647"});
  EXPECT_EQ(player->Has(TCashType::Gear), INT32_MAX);

  player->Refused<TRpcMethod::unlock_car>({.carId = CarBaseId::Whiskdash_V01}, "not_enough_parts");
  player->Cheat({"Whiskdash#40"});
  player->Do<TRpcMethod::unlock_car>({.carId = CarBaseId::Whiskdash_V01});
  EXPECT_TRUE(player->Owns(CarBaseId::Whiskdash_V01));
}

// Follows two timed boxes through waiting, videos, previews and pick-up. The large one lies in
// slot 0 and the small one in slot 1.
TEST_F(GarageTest, ATimedBoxGivesWhatItsPreviewShowed) {
  player->Cheat({"large_box_1", "small_box_1"});
  // Until its opening is started a box can be neither picked up nor sped up, and the two calls
  // give different errors.
  player->Refused<TRpcMethod::pick_up_lootbox>({.boxIdx = 0}, "not_ready_yet");
  player->Refused<TRpcMethod::speed_up_lootbox>({.boxIdx = 0}, "no_lootbox");
  // Only slots 0 and 1 hold boxes here, so a negative index, the one just past them and a distant
  // one must all fail.
  for (int slot : {-1, 2, 1000}) player->Refused<TRpcMethod::start_open_lootbox>({.boxIdx = slot}, "failed");
  player->Do<TRpcMethod::start_open_lootbox>({.boxIdx = 0});
  // Slot 0 is still opening, and only one box may open at a time.
  player->Refused<TRpcMethod::start_open_lootbox>({.boxIdx = 1}, "failed");
  // Four videos are allowed for a box. They take off two of the three hours, thus 30 minutes each,
  // and a fifth is refused although time is left.
  for (int video = 0; video < 4; video++) player->Do<TRpcMethod::speed_up_lootbox>({.boxIdx = 0});
  player->Refused<TRpcMethod::speed_up_lootbox>({.boxIdx = 0}, "attempts_exhausted");
  player->Refused<TRpcMethod::get_lootbox_preview>({.boxIdx = 0}, "not_ready_yet");

  // The wait ends one second short of the hour that is left, and the preview that follows is still
  // expected to succeed.
  Pass(std::chrono::hours(1) - std::chrono::seconds(1));  // of three hours, the videos took two
  // Copied out, because the reply is a temporary that is gone after this statement.
  schema::LootboxInfo shown = *player->Do<TRpcMethod::get_lootbox_preview>({.boxIdx = 0}).firstLootbox;
  // Asking for attempt 1 is what makes the video count at pick-up. The first box must come back
  // unchanged, so asking again does not draw new contents.
  auto both = player->Do<TRpcMethod::get_lootbox_preview>({.boxIdx = 0, .attemptIndex = 1});
  EXPECT_EQ(*both.firstLootbox, shown);
  int64_t gears = player->Has(TCashType::Gear), coins = player->Has(TCashType::Coin);
  // With the previewed video the gears are paid twice and the coins once.
  player->Do<TRpcMethod::pick_up_lootbox>({.boxIdx = 0, .withAds = true});
  EXPECT_EQ(player->Has(TCashType::Gear), gears + 2 * shown.gears);
  EXPECT_EQ(player->Has(TCashType::Coin), coins + shown.coins);
  player->Refused<TRpcMethod::pick_up_lootbox>({.boxIdx = 0}, "no_lootbox");

  // Fifteen minutes cost 3. Claiming a video that was never previewed brings nothing extra.
  player->Refused<TRpcMethod::buy_open_lootbox>({.boxIdx = 1, .payWith = TCashType::Exp}, "failed");
  // Exp is no accepted payment at all and just fails, while ZODPoint is accepted but the player
  // has too few.
  player->Refused<TRpcMethod::buy_open_lootbox>({.boxIdx = 1, .payWith = TCashType::ZODPoint},
                                                "not_enough_money");
  // Without payWith the price is taken in coins.
  EXPECT_EQ(player->Do<TRpcMethod::buy_open_lootbox>({.boxIdx = 1}).paid->values[TCashType::Coin], 3);
  shown = *player->Do<TRpcMethod::get_lootbox_preview>({.boxIdx = 1}).firstLootbox;
  gears = player->Has(TCashType::Gear);
  // Only the plain preview was requested for this box, so withAds leaves the gears single.
  player->Do<TRpcMethod::pick_up_lootbox>({.boxIdx = 1, .withAds = true});
  EXPECT_EQ(player->Has(TCashType::Gear), gears + shown.gears);

  player->Cheat({"supply_box"});
  // With instant set, boxIdx counts in instantBoxes and not in the timed slots, so this 0 is the
  // supply box.
  player->Do<TRpcMethod::pick_up_lootbox>({.boxIdx = 0, .instant = true});
  EXPECT_TRUE(player->half.lootboxInventory->instantBoxes.empty());
}

// Parts go only to models that still need them, and whatever a preview shows is exactly what the
// pick-up pays.
TEST_F(GarageTest, ABoxGivesThePartsAndTheMoneyThatItShows) {
  player->Cheat({"Whiskdash_V01", "Slugward#550"});  // Slugward needs no more
  // Opens one supply box and returns the parts it showed. The return makes a copy, since shown
  // refers into the local preview.
  const auto open = [&] {
    player->Cheat({"supply_box"});  // five parts
    const auto preview = player->Do<TRpcMethod::get_lootbox_preview>(
        {.boxIdx = 0, .slotType = schema::TLootboxSlotType::instant});
    const schema::LootboxInfo& shown = *preview.firstLootbox;
    const int64_t gears = player->Has(TCashType::Gear);
    player->Do<TRpcMethod::pick_up_lootbox>({.boxIdx = 0, .instant = true});
    EXPECT_EQ(player->Has(TCashType::Gear), gears + shown.gears);
    return *shown.upgradeModelParts;
  };
  // Slugward is full, so all five parts of each box must be Whiskdash's. Five boxes bring it to
  // 25.
  for (int box = 0; box < 5; box++) EXPECT_EQ(open(), Items{"Whiskdash#5"});
  // 25 + 522 makes 547, three short of 550. The next box is cut to 3 parts, and the one after it
  // has none to give.
  player->Cheat({"Whiskdash#522"});
  EXPECT_EQ(open(), Items{"Whiskdash#3"});
  EXPECT_EQ(open(), Items());
}

// Requests carry amounts of their own, such as 9999 points. The test shows that these are ignored
// and that each reward can be claimed only once, with levels taken in order.
TEST_F(GarageTest, CollectorPointsComeFromTheConfigurationAndOnce) {
  // Reads the saved state anew at each call, so later uses see the current points.
  auto points = [&] { return *player->half.collectionProgress->collectorData->points; };
  player->Refused<TRpcMethod::collections_claim_collector_level>({.newLevel = 2, .points = 9999},
                                                                 "not_enough_points");
  player->Refused<TRpcMethod::collections_claim_car_model>({.carModel = CarModel::Finsnap}, "no_car_model");
  player->Do<TRpcMethod::collections_claim_car_model>(
      {.carModel = CarModel::Slugward, .collectorPoints = 9999});
  // The model brings 20 points whatever the request said. Claiming it again gives the same error
  // as a model that is not owned.
  EXPECT_EQ(points(), 20);
  player->Refused<TRpcMethod::collections_claim_car_model>({.carModel = CarModel::Slugward}, "no_car_model");

  // No level has been claimed yet, so there is no reward for a video to add to. Level 2 opens it
  // below, for one claim.
  player->Refused<TRpcMethod::collections_claim_collector_level_ad_reward>({},
                                                                           "level_reward_already_claimed");
  player->Refused<TRpcMethod::collections_claim_collector_level>({.newLevel = 3}, "level_out_of_order");
  player->Do<TRpcMethod::collections_claim_collector_level>({.newLevel = 2});
  player->Refused<TRpcMethod::collections_claim_collector_level>({.newLevel = 2}, "level_already_claimed");
  player->Do<TRpcMethod::collections_claim_collector_level_ad_reward>();
  player->Refused<TRpcMethod::collections_claim_collector_level_ad_reward>({},
                                                                           "level_reward_already_claimed");

  // The player has another Slugward, but claiming a skin needs that very car.
  player->Refused<TRpcMethod::collections_claim_car_skin>({.carBaseId = CarBaseId::Slugward_V01},
                                                          "no_car_skin");
  player->Refused<TRpcMethod::collections_claim_car_set_level>({.carSetId = "street_set", .setLevel = 2},
                                                               "not_enough_points");
  player->Cheat({"Paceblade_V02", "mid_game"});
  player->Do<TRpcMethod::collections_claim_car_set_level>(
      {.carSetId = "elite_set", .setLevel = 2});  // by a skin alone
  player->Do<TRpcMethod::collections_claim_car_skin>({.carBaseId = CarBaseId::Slugward_V01});
  player->Refused<TRpcMethod::collections_claim_car_skin>({.carBaseId = CarBaseId::Slugward_V01},
                                                          "skin_already_claimed");
  player->Refused<TRpcMethod::collections_claim_car_set_level>({.carSetId = "street_set", .setLevel = 3},
                                                               "level_out_of_order");
  player->Do<TRpcMethod::collections_claim_car_set_level>({.carSetId = "street_set", .setLevel = 2});
  EXPECT_EQ(player->half.collectionProgress->upgradesCollectionProgress["street_set"], 2);

  // The stage index stays 0 throughout: with count 2 the claim is refused, with 3 it is taken. The
  // coins listed in the request must not be paid.
  schema::TClaimAchievementStageRequest stage{
      .achievementId = "finishes", .stageIndex = 0, .count = 2, .dropItems = {"Coin#9999"}};
  player->Refused<TRpcMethod::collections_claim_achievement_stage>(stage, "stage_out_of_order");
  stage.count = 3;
  int64_t coins = player->Has(TCashType::Coin);
  player->Do<TRpcMethod::collections_claim_achievement_stage>(stage);
  EXPECT_EQ(player->Has(TCashType::Coin), coins);
  player->Refused<TRpcMethod::collections_claim_achievement_stage>(stage, "stage_already_claimed");

  // A second player collects more points but claims no collector level, which separates the two
  // sorting keys of the board.
  auto other = Join();
  for (const CarModel model :
       {CarModel::AnteluxGT, CarModel::Zapsprint, CarModel::Thrustling, CarModel::Finsnap}) {
    other->Cheat({ToText(model) + "_V01"});
    other->Do<TRpcMethod::collections_claim_car_model>({.carModel = model});
  }
  auto boards = other->Do<TRpcMethod::collections_leaderboard>();
  ASSERT_EQ(boards.globalLeaderboard.size(), 2u);
  EXPECT_EQ(boards.globalLeaderboard[0]->collectorPoints, points());  // its level counts first
  EXPECT_GT(boards.globalLeaderboard[1]->collectorPoints, points());
  // Nobody was befriended in this test, so the friends' board has a single entry.
  EXPECT_EQ(boards.friendsLeaderboard.size(), 1u);
}

// The collection needs three cards. Two are refused, the third completes it, and a repeat fails
// because the cards have been used up.
TEST_F(GarageTest, ACollectionTakesItsCards) {
  player->Cheat({"card_slugward", "card_whiskdash"});
  player->Refused<TRpcMethod::complete_collection>({.collectionId = "street_cards"}, "not_enough");
  player->Cheat({"card_boxbolter"});
  player->Do<TRpcMethod::complete_collection>({.collectionId = "street_cards"});
  EXPECT_EQ(player->half.completeCollections["street_cards"], 1);
  EXPECT_EQ(std::ranges::count(*player->half.achievementRewardReceived, "card_boxbolter"), 1);
  player->Refused<TRpcMethod::complete_collection>({.collectionId = "street_cards"}, "not_enough");
}

}  // namespace
}  // namespace zr
