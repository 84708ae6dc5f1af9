// Limited-time global events: shop, roulette, bingo and investment.

namespace * zr.schema

include "common.thrift"

enum TGECurrency {
  Christmax2019_UTokens = 0,
  Christmax2019_RTokens = 1,
  Christmax2019_CDecos = 2,
  Christmax2019_UDecos = 3,
  Christmax2019_RDecos = 4,
}

enum TGEShopSlotType {
  None = 0,
  Cars = 1,
  CarsAndSkins = 2,
  CarParts = 3,
  DailyReward = 4,
  Shop = 5,
}

enum TGEPriceType {
  EventCurrency = 0,
  CommonCurrency = 1,
  Advertisement = 2,
}

enum TimeoutType {
  OnceInTimeSlot = 0,
  SinceLast = 1,
}

enum TRouletteDrawCode {
  success = 0,
  event_not_active = 1,
  not_enough_tickets = 2,
  free_attempts_exhausted = 3,
  internal_error = 4,
  no_prefab = 5,
}

enum TBingoTask {
  medium_1 = 0,
  easy_1 = 1,
  medium_2 = 2,
  easy_2 = 3,
  hard = 4,
  easy_3 = 5,
  medium_3 = 6,
  easy_4 = 7,
  medium_4 = 8,
}

enum TGEBingoRewardCategory {
  Generated = 0,
  Common = 1,
}

enum TGEInvestmentTaskType {
  DailyVaziruru = 0,
  MultiDailyTasks = 1,
}

struct TGlobalEvent {
  1: optional string id,
  2: optional string startsAt,
  3: optional string endsAt,
  4: optional common.UniqueEvent uniqueEvent,
  5: optional common.GlobalEvent eventId,
  6: optional string showStartAt,
  7: optional string shopOnlyStartAt,
}

struct TGEShopItem {
  1: optional string id,
  2: optional common.GlobalEvent event,
  3: optional TGECurrency priceCurrency,
  4: optional i32 price,
  5: optional list<string> rewards,
  6: optional common.TCashType commonPriceCurrency,
  7: optional i32 discountDailyAmount,
  8: optional i32 discountPrice,
  9: optional i32 timeoutMinutes,
  10: optional TimeoutType timeoutType,
  11: optional i32 available,
  12: optional TGEShopSlotType slot,
  13: optional TGEPriceType priceType,
  14: optional string approveName,
  15: optional string approveDescription,
}

struct TGEGetShopItemResponseItem {
  1: optional string id,
  2: optional TGECurrency priceCurrency,
  3: optional i32 price,
  4: optional list<string> rewards,
  5: optional common.TCashType commonPriceCurrency,
  6: optional i32 discountAmountLeft,
  7: optional TGEPriceType priceType,
}

struct TGEExchangeRate {
  1: optional TGECurrency fromCurrency,
  2: optional common.TCashType toCurrency,
  3: optional double rate,
  4: optional common.GlobalEvent event,
}

struct TGERouletteSettings {
  1: optional common.GlobalEvent event,
  2: optional string id,
  3: optional TGECurrency currency,
  4: optional i32 price,
  5: optional i32 goodAttempts,
  6: optional i32 bestAttempts,
  7: optional list<double> commonChances,
  8: optional list<string> commonRewards,
  9: optional list<string> goodRewards,
  10: optional list<string> bestRewards,
  11: optional i32 freeTriesCount,
  12: optional i32 multiDrawAttempts,
}

// The player's progress in one roulette.
struct TPlayerRouletteState {
  1: optional i32 attemptsSinceGood,
  2: optional i32 attemptsSinceBest,
  3: optional i32 freeTriesUsed,
  4: optional list<i32> freeTriesTimestamp,
}

// One candidate task of one cell.
struct TGEBingoTask {
  1: optional TBingoTask taskType,
  2: optional string taskId,
  3: optional double prob,
}

struct TGEBingoReward {
  1: optional common.GlobalEvent event,
  2: optional string type,
  3: optional list<string> rewards,
  4: optional double probability,
  5: optional TGEBingoRewardCategory category,
  6: optional i32 maxCount,
}

// A line of the card and its reward.
struct TGEBingoRewardCells {
  1: optional string reward,
  2: optional list<i32> cells,
}

// One generated line or card reward.
struct TPlayerBingoReward {
  1: optional string type,
  2: optional list<string> rewards,
  3: optional bool received,
}

// The player's bingo in one event.
struct TPlayerBingoState {
  1: optional i32 timestamp,
  2: optional list<TPlayerBingoReward> generatedRewards,
  3: optional map<string, i32> taskRewards,
}

struct TGEInvestmentTask {
  1: optional common.GlobalEvent event,
  2: optional string id,
  3: optional TGEInvestmentTaskType type,
  4: optional i32 count,
  5: optional list<string> reward,
  6: optional string dailyTaskId,
  7: optional i32 dayNum,
  8: optional string shopItemId,
}

struct TInvestmentDailyTask {
  1: optional bool completed,
  2: optional bool rewardTaken,
}

// The player's progress on one day.
struct TInvestmentDailyState {
  1: optional i32 vaziruruBought,
  2: optional map<string, TInvestmentDailyTask> tasks,
}

// The player's state in one global event.
struct TPlayerEventState {
  2: optional map<string, i32> discountUsed,
  3: optional map<string, i32> rewardTimestamp,
  4: optional map<string, TInvestmentDailyState> investments,
  5: optional list<string> investmentRewards,
  6: optional map<string, TPlayerRouletteState> roulette,
  7: optional TPlayerBingoState bingo,
}
