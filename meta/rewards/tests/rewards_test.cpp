/*
 * Runs the reward code against a small economy: item strings such as "Coin#5" are parsed,
 * classified, summed, handed out and shown. The tests share a fixture that supplies the
 * configuration, the profile and a log whose messages can be counted. Tests that go beyond plain
 * parsing call StartOffline before they touch the reward code, and replace configuration rows only
 * after it. The last two leave the strings behind for the reward screens and the inventory.
 */
#include "meta/inventory/inventory.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/tests/economy_fixture.h"
#include "schema/types/cars.h"
#include "schema/types/lootboxes.h"
#include "server/profile/owned_car.h"
#include "server/upward/reward_screens.h"

namespace zr {

namespace {

using schema::CarBaseId;
using schema::CarModel;
using schema::TCashType;
using RewardsTest = EconomyTest;

TEST_F(RewardsTest, ReadsCurrencyItems) {
  // A bare name counts as one, case doesn't matter, and of three numbers the middle one is taken:
  // 100 from "Coin#30#100#500". A name that isn't a currency gives zero here, not a failure.
  for (const auto& [item, value] :
       std::vector<std::pair<std::string, Currencies>>{{"coin#7", {.vaziruru = 7}},
                                                       {"Gear", {.glintgold = 1}},
                                                       {"Coin#30#100#500", {.vaziruru = 100}},
                                                       {"SeasonExp#40", {.seasonExp = 40}},
                                                       {"Money#500", {}},
                                                       {"Slugward#1@3", {}}})
    EXPECT_EQ(Currencies::FromItem(item, true), value) << item;
  for (const char* malformed : {"Coin#30#0", "Coin#x", "Coin#1#2#3#4"})
    EXPECT_FALSE(Currencies::ParseItem(malformed, false));
  EXPECT_EQ(log.Take("Invalid item format"), 3);

  // With true the unknown "Chrome#5" is passed over and the rest add up, 5 + 2 = 7. With false it
  // makes the whole sum zero. The two calls together log one message.
  EXPECT_EQ(Currencies::FromItemsList({"Coin#5", "Chrome#5", "Coin#2"}, true).vaziruru, 7);
  EXPECT_TRUE(Currencies::FromItemsList({"Coin#5", "Chrome#5"}, false).IsZero());
  EXPECT_EQ(log.Take("Unknown cashType: 'Chrome'"), 1);
  EXPECT_EQ((Currencies{.seasonExp = 40}.TryExtractSingleCurrency()), (CashAmount{TCashType::SeasonExp, 40}));
  // 2 to the 40th doesn't fit an int, so the amount must stop at the largest one. A plain cut to
  // 32 bits would give 0.
  EXPECT_EQ(Currencies::Of(TCashType::Gear, 1LL << 40).glintgold, std::numeric_limits<int>::max());
}

TEST_F(RewardsTest, ClassifiesAndSumsItems) {
  StartOffline();
  for (const auto& [item, type] :
       std::vector<std::pair<std::string, DropType>>{{"COIN#5", DropType::Currency},
                                                     {"candy", DropType::Currency},
                                                     {"uvp#12", DropType::UniversalPart},
                                                     {"Slugward#3", DropType::UpgradePart},
                                                     {"Slugward_V02", DropType::Car},
                                                     {"supply_box", DropType::Lootbox},
                                                     {"city_sprint", DropType::Event},
                                                     {"nothing", DropType::Unknown}})
    EXPECT_EQ(DropItemsInfo::GetDropItemType(item), type) << item;
  EXPECT_EQ(DropItemsInfo::GetExplicitDropType("tier3parts#2"), ExplicitDropType::Tier3Parts);
  // GetDropItemType calls the same text Unknown, yet there is still a handler for it: the one for
  // shop items is the fallback.
  EXPECT_EQ(DropItemsInfo::GetHandler("nothing").Type(), DropType::ShopItem);

  const ItemList items = {"Coin#3", "", "coin#2", "Slugward#4", "Coin", "ToolCommon#2"};
  // Items merge by exact name: "Coin#3" and the bare "Coin" make "Coin#4" in the first one's
  // place, while "coin#2" keeps an entry of its own. The empty item vanishes.
  EXPECT_EQ(DropItemsInfo::AddAllRewards({items}),
            (ItemList{"Coin#4", "coin#2", "Slugward#4", "ToolCommon#2"}));
  // Counted by type, case no longer separates them: 3 + 2 + 1 = 6.
  EXPECT_EQ(DropItemsInfo::GetCountItemsFromDropByType(items, DropType::Currency), 6);
  EXPECT_EQ(DropItemsInfo::GetResourcesDrop(items)[UpgradePartType::Tool], 2);
  // Universal and tier parts become parts of the given car with their counts kept. Equal results
  // aren't merged, so two Slugward entries remain.
  EXPECT_EQ(RewardsManager::ConvertRevardsWithUVP({"uvp#12", "Coin#1", "Tier3Parts#4"}, CarModel::Slugward),
            (ItemList{"Slugward#12", "Coin#1", "Slugward#4"}));
  EXPECT_EQ(RewardsManager::TryGetRewardCars({"slugward#1@4", "Coin", ""}, true),
            (std::vector<RewardCar>{{CarModel::Slugward, CarBaseId::Slugward_V02, 4}}));
  for (const auto& [car, isSkin] :
       {std::pair("slugward_v01", true), {"Slugward_V02", false}, {"Coin", false}})
    EXPECT_EQ(RewardsManager::IsSkin(car), isSkin) << car;
}

TEST_F(RewardsTest, PacksCountAsWhatTheyHold) {
  StartOffline();
  Config().cashPacks = Rows<schema::TCashPack>({{.id = "purse", .cashType = TCashType::Gear, .count = 50}});
  Config().carPacks =
      Rows<schema::CarsPack>({{.id = "pair", .cars = {CarBaseId::Whiskdash_V01, CarBaseId::Finsnap_V01}}});
  SceneObject::Create("Inventory").Add<Inventory>().Load(Profile::Server());
  log.Allow("Inventory");  // the second one was never registered
  // Three purses of 50 and one more: 3 * 50 + 1 = 151.
  EXPECT_EQ(DropItemsInfo::GetCurrencyDrop({"purse#3", "Gear#1"}).glintgold, 151);
  EXPECT_EQ(DropItemsInfo::GetDropItemType("card_slugward"), DropType::CollectionCard);

  DropItemsInfo::DropItemsWithoutCurrency({"Coin#5", "purse", "pair#2"}, {});
  EXPECT_TRUE(Profile::Instance()->CarList().empty());
  // The same pack twice must leave each car owned once. The comparison is exact, so the order of
  // OwnedBaseIds counts too, and it isn't that of the pack.
  DropItemsInfo::DropItemsWithoutCurrency({"pair", "pair"}, {});
  EXPECT_EQ(Profile::Instance()->OwnedBaseIds(),
            (std::vector{CarBaseId::Finsnap_V01, CarBaseId::Whiskdash_V01}));
}

TEST_F(RewardsTest, TheFirstListThatHasATextNamesABox) {
  StartOffline();
  Config().lootboxTemplates = Rows<schema::TLootbox>({{.boxId = "box", .boxName = "Template"}});
  Config().lootboxesWithUnifiedDrop = Rows<schema::LootboxWithUnifiedDrop>(
      {{.boxId = "box", .boxName = "Unified", .iconId = "icon", .description = "Words"}});
  // Both lists hold a name and the template's wins. The template has no description, so that of
  // the other list is used.
  EXPECT_EQ(LootboxItemHandler().GetName("box"), "Template");
  EXPECT_EQ(LootboxItemHandler().GetDescription("box"), "Words");
  EXPECT_EQ(LootboxItemHandler::GetIconId("box", true), "icon");
  EXPECT_EQ(LootboxItemHandler::GetIconId("other", true), "Unknown");
}

TEST_F(RewardsTest, ShowsManyRewardsFourAtATime) {
  struct Screens : Living, RewardScreens {
    void Open(Request request) override { opened.push_back(std::move(request)); }
    std::vector<Request> opened;
  } screens;
  StartOffline();
  Upward<RewardScreens>::Offer(&screens);
  bool isComplete = false;
  // Seven items come down to five entries: "Coin#1" and "coin#4" merge into "coin#5", and the box
  // isn't passed to this screen. At four to a screen that makes a batch of four and a batch of
  // one.
  RewardsManager::Instance()->ShowManyRewards(
      {"Coin#1", "Gear#2", "supply_box", "coin#4", "Ticket", "Slugward#2", "ToolCommon"},
      [&] { isComplete = true; });
  for (const ItemList& batch :
       {ItemList{"coin#5", "gear#2", "ticket#1", "slugward#2"}, ItemList{"toolcommon#1"}}) {
    Frames(2);
    EXPECT_FALSE(isComplete);
    ASSERT_EQ(screens.opened.size(), 1u);
    EXPECT_EQ(screens.opened[0].rewards, batch);
    // The list is emptied before onCollect runs, so a request opened from inside the callback
    // lands in a fresh list and can't move the one whose callback is running.
    std::exchange(screens.opened, {})[0].onCollect();
  }
  Frames(2);
  EXPECT_TRUE(isComplete);
}

TEST_F(RewardsTest, TheInventoryFindsTheFirstCarThatPartsUnlock) {
  StartOffline();
  ChangeProfile([](schema::ServerProfile& profile) {
    profile.upgradeModelParts = schema::Map<CarModel, int32_t>{
        {CarModel::Slugward, 9999}, {CarModel::Whiskdash, 9999}, {CarModel::Finsnap, 9999}};
    profile.cars = {CarInfo::GetDataById(CarBaseId::Slugward_V02)->GetNewThriftModel()};
  });
  Profile::Client().playerChoices.Edit().unpackLater = {CarBaseId::Whiskdash_V01};
  const Inventory& inventory = *Inventory::Instance();
  EXPECT_EQ(inventory.upgradeParts.GetCount("Whiskdash"), 9999);
  EXPECT_EQ(inventory.upgradeParts.GetItem("Whiskdash")->collection, &inventory.upgradeParts);
  // Slugward is owned already, which leaves Whiskdash as the first. With true the car in
  // unpackLater is passed over as well, and Finsnap follows.
  EXPECT_EQ(inventory.HasEnoughPartsForUnlockCar(false), CarBaseId::Whiskdash_V01);
  EXPECT_EQ(inventory.HasEnoughPartsForUnlockCar(true), CarBaseId::Finsnap_V01);
}

}  // namespace

}  // namespace zr
