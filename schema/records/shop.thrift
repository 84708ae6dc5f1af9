// Daily deals, the skin shop and subscriptions.

namespace * zr.schema

include "cars.thrift"
include "common.thrift"
include "economy.thrift"

enum TDailyDealType {
  free = 0,
  eventCarLimitation = 1,
  eventCarReward = 2,
  carSkin = 3,
  lootbox = 4,
  notEarnedCar = 5,
  lastWeekCar = 6,
  upgradeCar = 7,
  randomCar = 8,
  special = 9,
  commonVehicleParts = 10,
  commonVehiclePartsNextTier = 11,
  testItem = 12,
  carParts = 13,
  softOnlyResources = 14,
  hardOnlyResources = 15,
  steelToken = 16,
}

enum TDailyRewardType {
  Offer = 0,
  VaziruruDelivery = 1,
}

// Extra data of the special deal.
struct TGeneratedDailyItemInfo {
  1: optional common.CarTier specialDealCarTier,
}

struct TGeneratedDailyItem {
  1: optional string item,
  2: optional economy.TFund price,
  3: optional bool purchased,
  4: optional TGeneratedDailyItemInfo info,
  5: optional TDailyDealType srcType,
  6: optional i32 srcPriority,
}

// The player's deals of the day.
struct TDailySection {
  1: optional list<TGeneratedDailyItem> generatedItems,
  2: optional i32 updateTimestamp,
}

// Settings of the server's deal generator.
struct TDailySectionSettings {
  1: optional double carElementPriceSoft,
  2: optional double carElementPriceHard,
  3: optional i32 unlockedCarElementsMin,
  4: optional i32 unlockedCarElementsMax,
  5: optional i32 usedCarElementsMin,
  6: optional i32 usedCarElementsMax,
  7: optional i32 upgradeCarElementsMax,
  8: optional i32 randomCarElementsMin,
  9: optional i32 randomCarElementsMax,
  10: optional i32 lootboxDiscountPercent,
  11: optional TDailyDealType type,
  12: optional double priceSoft,
  13: optional double priceHard,
  14: optional i32 minAmount,
  15: optional i32 maxAmount,
  16: optional i32 discountPercent,
  17: optional i32 priority,
  18: optional i32 minDealsCount,
  19: optional i32 maxDealsCount,
  20: optional string minVersion,
  21: optional double priceSoftProbability,
  22: optional double ownedCarProbability,
}

// Cost table of the server's deal generator.
struct TDailyDealsCosts {
  1: optional string resourceType,
  2: optional list<string> noTierCost,
  3: optional list<string> tier1Cost,
  4: optional list<string> tier2Cost,
  5: optional list<string> tier3Cost,
  6: optional list<string> tier4Cost,
  7: optional list<string> tier5Cost,
}

// The player's current skin-shop offer.
struct TSkinShopSection {
  1: optional list<cars.TCarSkinSlot> slots,
  2: optional i32 nextUpdateTimestamp,  // Unix time in seconds
  3: optional i32 lastUpdateTimestamp,
}

struct TShopInfo {
  1: optional economy.TCrateRewardInfo crateRewardInfo,
}

// One monthly card and its benefits.
struct MonthlyCard {
  1: optional string shopItemId,
  2: optional i32 dailyGoldIncome,
  4: optional i32 discountOnAllGoldPurchases,  // percent
  5: optional i32 discountOnWeeklyPurchases,  // percent
  6: optional i32 additionalTicketCapacity,
  7: optional i32 additionalFuelCapacity,
  8: optional string dailyRewardId,
  9: optional list<string> discountItems,
  10: optional i32 boosterPackDiscount,  // percent
  15: optional i32 dailyZODPoints,
  16: optional list<common.CarBaseId> cars,
  17: optional i32 subscriptionPeriodInDays,
}

// One monthly-card subscription of the player.
struct Subscription {
  1: optional string id,
  2: optional i32 expirationTime,  // Unix time in seconds
  3: optional i32 lastDailyReward,
}

// A subscription given to the player.
struct TGiftedSubscription {
  1: optional i32 startTimeSec,  // Unix time in seconds
  2: optional i32 expirationTimeSec,  // Unix time in seconds
}

// A subscription that pays a reward once a day.
struct TDailyRewardSubscription {
  1: optional i32 startTimeSec,  // Unix time in seconds
  2: optional i32 expirationTimeSec,  // Unix time in seconds
  3: optional i32 lastRewardReceivedSec,  // Unix time in seconds
  4: optional TDailyRewardType sourceType,
  5: optional string sourceId,
  6: optional list<string> rewards,
}
