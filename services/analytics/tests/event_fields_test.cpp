/*
 * Changes the server profile between a snapshot and a fill, then compares the JSON that the
 * analytics code writes. The fixture holds the snapshot cache and the event that the fills of one
 * test share. Order matters: set the state, take the snapshot, change the state, fill. The last
 * test needs none of this and checks plain value helpers.
 */
#include "schema/enumerations/global_events.h"
#include "schema/types/lootboxes.h"
#include "server/profile/owned_car.h"
#include "services/analytics/base_analytic_event.h"
#include "services/analytics/common_fields.h"
#include "services/analytics/special_currency.h"
#include "services/upward/global_event_facts.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

class EventFieldsTest : public AnalyticsTest {
 protected:
  // Replaces the whole inventory, so a second call doesn't add to the slots of the first.
  static void SetSlots(std::initializer_list<const char*> types) {
    schema::LootboxInventory inventory;
    for (const char* type : types)
      inventory.slots.Edit().push_back(
          std::make_shared<schema::LootboxSlot>(schema::LootboxSlot{.type = type}));
    Profile::Server().lootboxInventory = inventory;
  }
  EventCache cache;
  Json event;
};

TEST_F(EventFieldsTest, ReportsWhatWasObtainedSinceTheSnapshots) {
  StartAsAdult();
  const schema::CarModel first = CarInfo::CarAllList()[0]->ModelId(),
                         second = CarInfo::CarAllList()[1]->ModelId();
  SetSlots({"A", ""});
  Profile::Server().upgradeModelParts = schema::Map<schema::CarModel, int>{{first, 5}};
  SetCash(schema::TCashType::Coin, 500);
  // The 500 coins are the baseline: with 350 at the later fill, 0 are obtained and 150 spent.
  Analytics::FillCurrencyData(event);
  cache.SaveLootboxs();
  cache.SaveLootboxSlots();
  cache.SaveCarElements();
  cache.SaveStartTime();

  // 2.75 seconds are expected as 2: the fraction is cut off, not rounded.
  PassSeconds(2.75);
  SetSlots({"A", "B", "A"});
  // Only a rise is listed: the first model falls from 5 to 3 and is left out, the second goes from
  // none to 2.
  Profile::Server().upgradeModelParts = schema::Map<schema::CarModel, int>{{first, 3}, {second, 2}};
  SetCash(schema::TCashType::Coin, 350);
  Analytics::FillCurrencyObtainedData(event);
  Analytics::FillLootboxStatusData(event);
  cache.FillLootboxsObtained(event);
  cache.FillLootboxSlotObtained(event);
  cache.FillCarElementObtained(event);
  cache.FillTimeSpent(event);

  EXPECT_EQ(
      Pick(event, {"hc_obtained", "hc_spent", "loot_crate_rarity", "box_slots_available", "time_spent"}),
      R"([0,150,"B",2,2])");
  EXPECT_EQ(event["loot_crate_obtained_list"].AsText(),
            R"({"loot_crates_array":[{"crate_id":"A","crate_count":1},{"crate_id":"B","crate_count":1}]})");
  EXPECT_EQ(event["car_element_obtained_list"].AsText(),
            R"({"elements_array":[{"part":")" + ToText(second) + R"(","qty":2}] })");

  // The earlier fill used up the snapshot, so this one finds none and logs the message once.
  cache.FillLootboxsObtained(event);
  EXPECT_EQ(log.Take("Don't found list lootboxs in cache!"), 1);
}

TEST_F(EventFieldsTest, CountsFurtherCarsOfAModelAsSkinsAndListsNewCars) {
  StartAsAdult();
  const Profile::CarPtr owned = Profile::Instance()->CarList().at(0);
  const int64_t cars = CommonEventFields()["cars"].AsInteger();
  cache.SaveCarModels();
  for (const schema::CarBaseId skin : CarInfo::GetBaseIdsByModel(owned->ModelId()))
    if (!Profile::HasCar(skin)) {
      Profile::Instance()->AddCar(skin);
      break;
    }

  // The added car shares its model with an owned one, so the car count stays and the skin count
  // becomes 1.
  EXPECT_EQ(Pick(CommonEventFields(), {"cars", "skins"}), Format("[{0},1]", cars));
  cache.FillCarsObtained(event);
  EXPECT_EQ(Json::Parse(event["car_obtained_list"].AsText())[size_t(0)]["model"].AsText(),
            ToText(owned->ModelId()));
}

TEST_F(EventFieldsTest, ReportsSpecialCurrenciesOnlyDuringAGlobalEvent) {
  struct RunningEvent : Living, GlobalEventFacts {
    std::optional<schema::UniqueEvent> FirstVisibleEvent() const override { return schema::UniqueEvent(1); }
  } running;
  SceneObject& object = SceneObject::Create("analytics");
  object.Add<AnalyticSupportSpecialCurrency>();
  object.Add<Profile>().Init();
  AnalyticSupportSpecialCurrency::FillSpentDict(event);
  EXPECT_TRUE(event.IsNull());

  Upward<GlobalEventFacts>::Offer(&running);
  using Cash = schema::Map<schema::TGECurrency, int>;
  Profile::Server().geCash = Cash{{schema::TGECurrency(0), 10}};
  AnalyticSupportSpecialCurrency::FillOwnedData();
  // The first currency falls from 10 to 4, so 6 are spent; the second has no entry in the snapshot
  // and counts as 1 earned.
  Profile::Server().geCash = Cash{{schema::TGECurrency(0), 4}, {schema::TGECurrency(4), 1}};
  AnalyticSupportSpecialCurrency::FillSpentDict(event);
  AnalyticSupportSpecialCurrency::FillObtainedDict(event);
  EXPECT_EQ(event["special_currencies_spent"].AsText(), R"([{"currency":"sc_UTokens","qty":6}])");
  EXPECT_EQ(event["special_currencies_earned"].AsText(), R"([{"currency":"sc_RDecos","qty":1}])");
}

TEST(AnalyticsValues, FollowTheirRules) {
  // The array holds counts by index: {0, 3, 1, 0} stands for 1, 1, 1, 2. For an even number of
  // values, such as 0 and 2 in the next line, the upper middle one is expected.
  EXPECT_EQ(Analytics::GetMedian(std::array{0, 3, 1, 0}), 1);
  EXPECT_EQ(Analytics::GetMedian(std::array{1, 0, 1}), 2);
  EXPECT_EQ(Analytics::GetMedian(std::array{0, 0}), 0);
  EXPECT_EQ(Analytics::Round2(0.125), 0.12);
  // 0.1f widened to double is about 0.1000000015, so a plain cast would not pass.
  EXPECT_EQ(Analytics::Float(0.1f), 0.1);
  const schema::TFund price{.values = {{schema::TCashType::Coin, 100}, {schema::TCashType::SteelToken, 20}}};
  EXPECT_EQ(Analytics::FundToTupleString(price),
            (std::pair<std::string, std::string>("hard_currency, SteelToken", "100, 20")));
}

}  // namespace
}  // namespace zr
