// Offers and the rewards of packs.

namespace * zr.schema

include "common.thrift"

enum TOfferType {
  starter_pack = 0,
  progress_pack = 1,
  event_pack = 2,
  league_promotion = 3,
  exp_road = 4,
  new_content = 5,
  currency_pack = 6,
  car_skin = 7,
  glint_gold = 8,
  new_tier = 9,
  exclusive_event = 10,
  fixed_date = 11,
  beginner_pack1 = 12,
  beginner_pack2 = 13,
  beginner_pack3 = 14,
  daily_resource_pack = 15,
  weekly_resource_pack = 16,
  daily_progression_pack = 17,
  daily_vehicle_pack = 18,
  weekly_pack = 19,
  grow_invest_pack = 20,
  super_offer = 21,
  daily_hc = 22,
  upgrade_pack = 23,
  campaign_new_car = 24,
}

enum TOfferState {
  available = 0,
  expired = 1,
  purchased = 2,
}

struct TOffer {
  1: optional string id,
  2: optional TOfferType type,
  3: optional bool unique,
  4: optional i32 activePeriod,
  6: optional string trigger,
  7: optional list<string> rewards,
  8: optional i32 bottomBorderLvl,
  9: optional i32 bottomBorderExp,
  10: optional i32 topBorderLvl,
  11: optional i32 topBorderExp,
  12: optional string leagueId,
  13: optional string name,
  14: optional string description,
  15: optional string marketingText,
  16: optional i32 carLevelUpCount,
  17: optional i32 repeatTime,
  18: optional list<i32> carLevels,
  19: optional common.CarTier carTier,
  20: optional i32 upgradeToLevel,
  21: optional i32 minCarLevel,
  22: optional i32 maxCarLevel,
  23: optional i32 carParts,
  24: optional i32 minCarCount,
  25: optional list<string> audiences,
  26: optional i32 eventCarParts,
  27: optional bool free,
  28: optional string startDate,
  29: optional string endDate,
  30: optional string onlyForPlatform,
  31: optional list<common.CarBaseId> onlyForPlayersWithCar,
  32: optional list<common.CarBaseId> onlyForPlayerWithoutCar,
  33: optional string iconImage,
  34: optional string minClientVersion,
  35: optional string maxClientVersion,
  36: optional i32 subscriptionTime,  // seconds
  37: optional i32 racesBeforeTrigger,
  38: optional list<string> dailyRewards,
  39: optional i32 dailyRewardsDurationDays,
  40: optional bool afterStarterPacks,
  41: optional double discountPercent,
  43: optional string testGroup,
  45: optional list<string> bonusRewards,
  46: optional double discountValue,
  48: optional string group,
  49: optional string template,
  50: optional i32 upgradeLevels,
  51: optional i32 upgradeStars,
  52: optional i32 minCarStars,
  53: optional i32 maxCarStars,
}

// One offer instance of the player.
struct TOfferStatus {
  1: optional string id,
  2: optional i64 time,  // Unix time in seconds
  3: optional TOfferState state,
  4: optional TOfferType type,
  5: optional i32 activePeriod,  // seconds
  6: optional list<string> rewards,
  7: optional string offerPrefabId,
  8: optional string eventId,
  9: optional common.CarBaseId carBaseId,
  10: optional i64 rewardSeed,
  11: optional list<string> bonusRewardsReceived,
  12: optional list<string> bonusRewardsRemaining,
  13: optional list<string> bonusRewardsPerRace,
  14: optional i32 upgradeLevels,
  15: optional i32 upgradeStars,
}

// The game's own bookkeeping about offers.
struct TOfferClientData {
  1: optional set<string> showedOffers,
  2: optional map<string, i64> offerIdToLastAutoOpenTimestamp,
}

struct TOfferPriorityItem {
  1: optional TOfferType offerType,
}

struct TWeeklyPackRewardSettings {
  1: optional i32 carLevel,
  3: optional list<i32> starsParts,
  8: optional common.CarTier carTier,
  9: optional list<string> items,
}

// The discounted price of one shop item.
struct DiscountItem {
  1: optional string id,
  2: optional common.TCashType cashType,
  3: optional i32 priceWithDiscount,
  4: optional i32 discountPercent,
}
