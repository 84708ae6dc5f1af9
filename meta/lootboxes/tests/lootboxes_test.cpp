/*
 * Checks the lootbox rules from the drop-rate list and the slot states to the shop's rotation and
 * a purchase. The first and third tests start offline and put their own rows into the
 * configuration, so their expected numbers can be worked out by hand. The last two start with a
 * player and let calls settle before they look at the outcome.
 */
#include "schema/enumerations/lootboxes.h"
#include "meta/lootboxes/lootbox_contents.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/lootboxes/possible_drop_list.h"
#include "meta/registry/services_manager.h"
#include "meta/tests/economy_fixture.h"
#include "schema/types/lootboxes_calls.h"
#include "server/calls/lootbox_calls.h"

namespace zr {

namespace {

using schema::LootboxType;
using LootboxesTest = EconomyTest;

TEST_F(LootboxesTest, ChancesAddUpToExactlyOneHundred) {
  StartOffline();
  // Otherwise a row for this number of cars could replace the 0.25 that the lambda gives the box.
  Config().newPlayerVehicleBoxDropSettings.Clear();
  Profile::Instance()->AddCar(schema::CarBaseId::Slugward_V02);
  auto chances = [](LootboxType type, const ItemList& drop) {
    std::string text;
    const auto items = PossibleDropList::CreateSortedListForDropPreview(
        {.type = type, .dropItems = drop, .probabilityOfNewCarModel = 0.25});
    if (!items) return std::string("none");
    for (const PossibleDropList::Item& item : *items)
      text += item.itemId + "=" + item.dropProbabilityStringInPercent + " ";
    return text;
  };
  // Equal weights keep their order, and the one missing hundredth goes to the first. The count and
  // the weight may come in either order.
  EXPECT_EQ(chances(LootboxType::LeagueBox, {"a%1", "b#3%1", "c%1#2"}), "a=33.34 b=33.33 c=33.33 ");
  EXPECT_EQ(chances(LootboxType::LeagueBox, {"a%1", "b%2"}), "b=66.67 a=33.33 ");
  // The car that was added above is owned and takes 0.75, so it moves ahead of the one listed
  // first.
  EXPECT_EQ(chances(LootboxType::VehicleBox, {"Finsnap_V01%1", "Slugward_V02%1"}),
            "Slugward_V02=75 Finsnap_V01=25 ");
  EXPECT_EQ(PossibleDropList::GetDropProbabilityString(1205) + " " +
                PossibleDropList::GetDropProbabilityString(1230),
            "12.05 12.3");
  // A weight of zero, a missing weight and one that is no number must each give no list and leave
  // something in the log.
  for (const char* unusable : {"a%0", "a#2", "a%x"}) {
    EXPECT_EQ(chances(LootboxType::LeagueBox, {unusable}), "none");
    EXPECT_FALSE(log.TakeAll().empty());
  }
}

TEST_F(LootboxesTest, ContentsListItemsBeforeMoney) {
  EXPECT_EQ(GetLootboxRewards({.coins = 50, .tickets = 2, .otherItems = {"a"}}),
            (ItemList{"a", "Coin#50", "Ticket#2"}));
  // With the flag set, the tickets are left out although there are two.
  EXPECT_EQ(GetLootboxRewards({.coins = 50, .tickets = 2}, true), ItemList{"Coin#50"});
}

TEST_F(LootboxesTest, ASlotsStateFollowsTheServersClock) {
  using State = LootboxStatus::State;
  StartOffline();
  Config().lootboxTemplates = Rows<schema::TLootbox>({{.boxId = "box", .openingTimeSeconds = 600.0}});
  // A negative number puts the start in the future. Against 600 seconds of opening these leave
  // 605, 602, 1.5 and 1 seconds, on either side of the 3 seconds of tolerance and the 1 second of
  // early readiness. Time that passes during the test only shortens them, and the cases next to a
  // limit have at least half a second to spare.
  for (const auto& [startedMsAgo, state] :
       std::vector<std::pair<int, State>>{{-5000, State::NewBox},
                                          {-2000, State::InProgress},
                                          {598'500, State::InProgress},
                                          {599'000, State::ReadyToLoot}}) {
    const auto slot = std::make_shared<schema::LootboxSlot>(
        schema::LootboxSlot{.type = "box", .startTime = UnbiasedTime::ToUnixMiliSeconds() - startedMsAgo});
    EXPECT_EQ(LootboxStatus::StatusFor(slot).state, state) << startedMsAgo;
  }
  // An index beyond the five slots reads as an empty slot.
  EXPECT_EQ(LootboxStatus::StatusFor(7).state, State::Empty);
}

TEST_F(LootboxesTest, TheShopsBoxesAreFetchedAgainWhenTheyRotate) {
  ASSERT_NO_FATAL_FAILURE(StartNewPlayer());
  LootboxService& service = *ServicesManager::GetLootboxService();
  ASSERT_FALSE(service.VehicleBoxes().empty());
  EXPECT_TRUE(service.HasVehicleBoxNotification());
  service.ResetVehicleBoxNotification();

  int updates = 0;
  service.onUpdate.Add(&service, [&] { updates++; });
  service.Init();  // as after another synchronisation, which must not add a second listener
  Settle();
  // Fetching the same boxes again must not bring back a notification that was reset.
  EXPECT_FALSE(service.HasVehicleBoxNotification());
  // The season ends one second from now, so the rotation falls within the frames awaited below.
  schema::TLootboxSlotsUpdateEvent push{.lootboxSeasonSlots = Rows<schema::LootboxSeasonSlot>(
                                            {{.endTimeMs = UnbiasedTime::ToUnixMiliSeconds() + 1000}})};
  NetworkServiceManager::onLootboxSlotsUpdate.SafetyInvoke(push);
  // Covers everything since the second Init, so a doubled listener would show as a higher count.
  EXPECT_EQ(updates, 2);
  EXPECT_TRUE(service.VehicleBoxes().empty());
  EXPECT_TRUE(FramesUntil([&] { return !service.VehicleBoxes().empty(); }));
}

TEST_F(LootboxesTest, APurchaseCountsAlsoWhenItsScreenHasGone) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  const auto before = *Profile::Server().fund->values;
  // The null owner stands for a closed screen: neither callback may run, yet the profile must
  // still take the result.
  const Living* gone = nullptr;
  server::BuyLootbox(
      std::string(LootboxService::materialBoxId), 1, gone, [](auto&, auto&) { ADD_FAILURE(); },
      [] { ADD_FAILURE(); });
  Settle();
  EXPECT_FALSE(*Profile::Server().fund->values == before);
}

}  // namespace

}  // namespace zr
