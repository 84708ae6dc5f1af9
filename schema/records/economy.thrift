// Wallet, shop items and packs.

namespace * zr.schema

include "cars.thrift"
include "common.thrift"

enum TBuyResult {
  ok = 0,
  not_enough_funds = 1,
  no_item = 2,
  already_has = 3,
}

// Amounts by currency.
struct TFund {
  1: optional map<common.TCashType, i64> values,
}

// A named amount of one currency, used as a reward item.
struct TCashPack {
  1: optional string id,
  2: optional common.TCashType cashType,
  3: optional i32 count,
  4: optional string imageId,
}

struct ShopItem {
  1: optional string id,
  2: optional string name,
  3: optional string description,
  4: optional string imageId,
  5: optional list<string> rndItemsIds,
  6: optional list<string> dropItemsIds,
  7: optional i32 amountItems,
  8: optional i32 priceGold,
  9: optional i32 priceGear,
  12: optional i32 limit,
  14: optional list<string> priceItems,
}

// A pack that the shop shows as a single special offer.
struct CustomPack {
  1: optional string type,
  2: optional string imageId,
  3: optional list<string> shopItemsIds,
  5: optional i32 priceGold,
  6: optional i32 priceGear,
  9: optional string title,
  10: optional string description,
  11: optional i32 startTime,
  12: optional i32 endTime,  // seconds from its first showing
}

// A named group of cars that is given as one reward item.
struct CarsPack {
  1: optional string id,
  2: optional list<common.CarBaseId> cars,
}

struct BoxesPack {
  1: required string id,
  2: optional list<string> shopItemsIds,
}

struct DailyPack {
  1: required string id,
  2: optional list<string> shopItemsIds,
}

struct MonthlyPack {
  1: required string id,
  2: optional string imageId,
  3: optional list<string> shopItemsIds,
}

// The rules of the crate reward.
struct CratesReward {
  1: optional i32 rewardPrice,
  2: optional i32 universalPartsCount,
}

// What the crate reward gives now.
struct TCrateRewardInfo {
  1: optional common.CarTier carTier,
  2: optional i32 partsCount,
  3: optional cars.TCarInfo carInfo,
}

// What the codes of one promo series give.
struct PromoReward {
  1: optional string series,
  2: optional list<string> rewards,
}

// One reward as configured and what the player actually received for it, when the server converted it.
struct TConvertibleItem {
  1: optional string original,
  2: optional list<string> converted,
}
