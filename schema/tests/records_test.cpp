/*
 * Checks how records are compared, printed, merged, sent and read as JSON, and how Prefabs looks
 * them up. The first test takes the types in AllRecords() through the untyped detail functions
 * with random data from Sample, so a newly listed record is covered without a test of its own. The
 * others pin exact bytes, texts and states on a few chosen records. Much of it turns on telling
 * apart a field that was never set, one that holds its default, one that was set and one set to
 * null.
 */
#include "schema/records.h"

#include <gtest/gtest.h>

#include "platform/content/field_io.h"
#include "schema/car_tier_helper.h"
#include "schema/tests/sample.h"
#include "schema/types/account.h"
#include "schema/types/all.h"
#include "schema/types/calls.h"
#include "schema/types/cars.h"
#include "schema/types/collections.h"
#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "schema/types/rpc.h"
#include "schema/types/settings.h"

namespace zr::schema {
namespace {

// Taking each char as unsigned keeps a byte like 0xff from being printed as ffffffff. The buffer
// holds two digits, the space and the terminating zero.
std::string Hex(std::string_view bytes) {
  std::string text;
  for (unsigned char byte : bytes) {
    char digits[4];
    snprintf(digits, sizeof(digits), "%02x ", byte);
    text += digits;
  }
  return text;
}

TEST(Records, EveryOneSurvivesBothProtocols) {
  EXPECT_FALSE(AllRecords().empty());
  uint32_t seed = 0;
  for (auto typeOf : AllRecords()) {
    const TypeInfo& type = typeOf();
    auto create = [&] { return std::unique_ptr<void, void (*)(void*)>(type.create(), type.destroy); };
    auto record = create(), fresh = create();
    // Each type gets another seed, yet a failure comes back on the next run as long as the list of
    // records is the same.
    Sample(++seed, 2, 1).Fill(record.get(), type);
    // A filled record must differ from a fresh one, unless it has no field to differ in.
    EXPECT_EQ(detail::Equal(record.get(), fresh.get(), type), type.fields.empty()) << type.name;
    for (Protocol protocol : {Protocol::Compact, Protocol::Binary}) {
      auto copy = create();
      std::string bytes = detail::Encode(record.get(), type, protocol);
      // The appended text must stay unread: decoding ends with the record and returns how many
      // bytes it took.
      EXPECT_EQ(detail::Decode(bytes + "rest", copy.get(), type, protocol), bytes.size()) << type.name;
      EXPECT_TRUE(detail::Equal(record.get(), copy.get(), type)) << type.name;
      EXPECT_EQ(detail::Hash(record.get(), type), detail::Hash(copy.get(), type)) << type.name;
      EXPECT_EQ(detail::Encode(copy.get(), type, protocol), bytes) << type.name;
    }
    EXPECT_TRUE(detail::ToText(fresh.get(), type).starts_with(std::string(type.name) + "(")) << type.name;
  }
}

TEST(Records, WriteWhatWasGivenInOrderOfIds) {
  EXPECT_EQ(Hex(Encode(TAuthRequest())), "00 ");
  // In the compact protocol 05 is an i32 whose id follows, 68 the zigzag form of 52, and 00 its
  // value. 25 steps the id by two to 54, with 01 for -1; 15 steps by one to 55, with 00; the last
  // 00 ends the record. Nobody assigned these fields, but their defaults are sent.
  EXPECT_EQ(Hex(Encode(ServerProfile())), "05 68 00 25 01 15 00 00 ");
  EXPECT_EQ(Hex(Encode(TSocialNetwork{.type = TSocialNetworkType::None})), "15 01 00 ");
  EXPECT_EQ(Hex(Encode(TAuthRequest{.clientInfo = nullptr, .profileId = Bytes{7}})), "28 01 07 00 ");
  // Declared in another order than that of the ids.
  EXPECT_EQ(Hex(Encode(TLocalizationText{.CHI = "c", .KOR = "k"})), "08 22 01 6b 18 01 63 00 ");
  // The text keeps the order of declaration, whereas the bytes above start with KOR, 22 being
  // zigzag for id 17, and step on to CHI at 18.
  EXPECT_EQ(ToText(TLocalizationText{.CHI = "c", .KOR = "k"}), "TLocalizationText(CHI: c, KOR: k)");
}

TEST(Records, PrintSetFieldsAndHideBytes) {
  TClientInfo client{
      .version = "1.2.3", .platform = TPlatform::android, .deviceId = "none", .advertisingId = ""};
  EXPECT_EQ(ToText(client),
            "TClientInfo(Version: 1.2.3, Platform: android, DeviceId: none, AdvertisingId: )");
  EXPECT_EQ(ToText(TAuthRequest{.profileSecret = Bytes{1, 2}}), "TAuthRequest(ProfileSecret: [bytes])");
  EXPECT_EQ(ToText(TRpcException{.errorCode = static_cast<TRpcErrorCode>(99)}),
            "TRpcException(ErrorCode: 99)");
  EXPECT_EQ(ToText(ServerProfile()),
            "ServerProfile(CompletedRaces: 0, LastRaceAdRewardReceived: -1, TotalCompletedRaces: 0)");
  EXPECT_EQ(ToText(TDummyStruct()), "TDummyStruct()");
}

TEST(Records, CompareSetFieldsOnly) {
  // Never set, set to empty and set to null are three different states.
  TClientInfo unset, zero{.version = ""}, none{.version = nullptr};
  EXPECT_FALSE(unset == zero);
  EXPECT_FALSE(unset == none);
  EXPECT_FALSE(zero == none);
  EXPECT_TRUE(none == TClientInfo{.version = nullptr});
  EXPECT_TRUE(TGetBindingsResponse{.bindings = {std::make_shared<TSocialNetwork>()}} ==
              TGetBindingsResponse{.bindings = {std::make_shared<TSocialNetwork>()}});
  // Unlike in a plain comparison of doubles, NAN equals itself here, so a record that holds one
  // still equals its copy.
  EXPECT_TRUE(ValueWithTimestamp{.value = NAN} == ValueWithTimestamp{.value = NAN});
  EXPECT_TRUE(ValueWithTimestamp{.value = 0.0} == ValueWithTimestamp{.value = -0.0});
}

TEST(Records, ReadingReplacesWhatOccursAndKeepsTheRest) {
  ServerProfile profile{
      .name = "Ann", .fund = TFund{.values = {{TCashType::Coin, 5}}}, .level = 3, .completedRaces = 40};
  // Holds the first fund to show that decoding puts another in its place instead of writing into
  // it.
  std::shared_ptr<TFund> held = profile.fund;
  Decode(Encode(ServerProfile{.fund = TFund{}, .level = 4}), profile);
  EXPECT_EQ(profile.name, "Ann");
  EXPECT_EQ(profile.level, 4);
  EXPECT_FALSE(profile.fund->values.IsSet());   // a new record, not a merge of both
  EXPECT_EQ(held->values[TCashType::Coin], 5);  // who held the old one keeps it
  EXPECT_EQ(profile.completedRaces, 0);         // the sender's default travels like any value
}

TEST(Records, MergingPassesOverDefaults) {
  ServerProfile profile{.name = "Ann", .completedRaces = 40, .totalCompletedRaces = 41};
  // Only what the reply carried: the rest of the partial record are the defaults of its creation.
  auto partial = Decode<ServerProfile>(Encode(TDummyStruct()));
  partial.level = 7;
  // Assigning marks the field as set even though zero is also its default, so it replaces 41,
  // while the untouched completedRaces leaves 40 alone.
  partial.totalCompletedRaces = 0;
  Merge(partial, profile);
  EXPECT_EQ(ToText(profile),
            "ServerProfile(Name: Ann, Level: 7, CompletedRaces: 40, LastRaceAdRewardReceived: -1, "
            "TotalCompletedRaces: 0)");
}

TEST(Records, AreWrittenAndReadAsReadableText) {
  const char* text =
      R"({"name":"Ann","fund":{"values":{"Coin":5,"17":1}},"cars":[{"baseId":"Finsnap_V02"},{}],"notClaimedCards":["b","a"],)"
      R"("completedRaces":3,"lastRaceAdRewardReceived":-1,"totalCompletedRaces":0})";
  ServerProfile profile;
  FieldReader reader("test");
  reader.Read(Json::Parse(text), profile);
  EXPECT_EQ(reader.Errors(), 0);
  EXPECT_EQ(profile.fund->values[TCashType::Coin], 5);
  EXPECT_EQ(profile.cars[0]->baseId, CarBaseId::Finsnap_V02);
  EXPECT_EQ(WriteFields(profile).Write(), text);
  reader.Read(Json::Parse(R"({"fund":{"values":{"Gold":5}},"cars":{},"level":"x"})"), profile);
  // One error each for the unknown key Gold, an object in place of a list and a text in place of a
  // number; the reader goes on after each.
  EXPECT_EQ(reader.Errors(), 3);
}

TEST(Prefabs, FindsRecordsByKey) {
  auto item = [](const char* id) { return std::make_shared<ShopItem>(ShopItem{.id = id}); };
  Prefabs prefabs;
  EXPECT_THROW(prefabs.GetShopItemById("box"), std::runtime_error);
  prefabs.shopItems = {item("box"), item("Car")};
  prefabs.goldPacks = {item("gold")};
  std::shared_ptr<ShopItem> box = prefabs.GetShopItemById("box");
  EXPECT_EQ(box, prefabs.shopItems[0]);
  EXPECT_FALSE(prefabs.GetShopItemById("car"));
  EXPECT_FALSE(prefabs.GetShopItemById("gold"));
  // A later configuration: the old item lives on with its holder.
  prefabs.shopItems = {item("new"), item("Car")};
  // The new list is as long as the old one, so a lookup has to notice the replacement by more than
  // its length.
  EXPECT_TRUE(prefabs.GetShopItemById("new"));
  EXPECT_FALSE(prefabs.GetShopItemById("box"));
  EXPECT_EQ(box->id, "box");
  // An item without an id spoils the list even for the lookup of a good one, as a duplicate does.
  // Each is taken out again so that the next is tried alone.
  for (auto& wrong : {item("new"), std::make_shared<ShopItem>()}) {
    prefabs.shopItems.Edit().push_back(wrong);
    EXPECT_THROW(prefabs.GetShopItemById("new"), std::runtime_error);
    prefabs.shopItems.Edit().pop_back();
  }

  prefabs.carsDefault = {std::make_shared<TDefaultCar>(TDefaultCar{.carBaseId = CarBaseId::Borewing_V01})};
  // Enumeration keys are matched without regard to case, unlike the text ids above.
  EXPECT_EQ(prefabs.GetDefaultCarById("BOREWING_v01"), prefabs.carsDefault[0]);
  auto level = [](int number, int points) {
    return std::make_shared<CollectorLevel>(CollectorLevel{.level = number, .points = points});
  };
  prefabs.collectorLevels = {level(1, 5), level(2, 10), level(1, 6)};
  // Levels may repeat, and the last one wins: 6 points rather than 5.
  EXPECT_EQ(prefabs.GetCollectorLevelByLevel(1)->points, 6);
  EXPECT_FALSE(prefabs.GetCollectorLevelByLevel(3));
  EXPECT_EQ(CarTierHelper::GetShortTierNotation(CarTier::Tier5), "T5");
}

}  // namespace
}  // namespace zr::schema
