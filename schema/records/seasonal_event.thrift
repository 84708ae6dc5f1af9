// The seasonal event: settings, catalogue and player state.

namespace * zr.schema

enum THalloweenTask {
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

enum THalloweenCurrency {
  candy = 0,
  pumpkinCandy = 1,
  ghostCandy = 2,
  pumpkinTicket = 3,
  ghostTicket = 4,
}

enum THalloweenDailyTaskType {
  small = 0,
  big = 1,
}

struct THalloweenSettings {
  1: optional double rateCandyToSoft,
  2: optional double ratePumpkinCandyToSoft,
  3: optional double rateGhostCandyToSoft,
  4: optional double ratePumpkinTicketsToSoft,
  5: optional double rateGhostTicketsToSoft,
  6: optional list<string> pRouletteBestGroup,
  7: optional list<string> pRouletteGoodGroup,
  8: optional list<string> pRouletteFillerGroup,
  9: optional list<string> gRouletteBestGroup,
  10: optional list<string> gRouletteGoodGroup,
  11: optional list<string> gRouletteFillerGroup,
  12: optional list<string> pRouletteRewards,
  13: optional list<double> pRouletteChances,
  14: optional list<string> gRouletteRewards,
  15: optional list<double> gRouletteChances,
  16: optional i32 goodRewardConfirmedAttempts,
  17: optional i32 bestRewardConfirmedAttempts,
  18: optional i32 multiDrawAttempts,
  19: optional i32 pGoodRewardConfirmedAttempts,
  20: optional i32 pBestRewardConfirmedAttempts,
  21: optional i32 gGoodRewardConfirmedAttempts,
  22: optional i32 gBestRewardConfirmedAttempts,
  23: optional i32 smallVaziruruCount,
  24: optional i32 bigVaziruruCount,
  25: optional list<string> dailyRewards,
  26: optional list<string> advReward,
  27: optional i32 advRewardTimeSec,
  28: optional i32 discountPerDay,
}

struct THalloweenBingoReward {
  1: optional string rewardType,
  2: optional string reward,
  3: optional double probability,
}

// The guarantee counters of one roulette.
struct THalloweenRouletteAttempts {
  1: optional i32 good,
  2: optional i32 best,
}

struct THalloweenDailyTaskState {
  1: optional bool completed,
  2: optional bool rewarded,
}

// The player's deposits on one event day.
struct THalloweenInvestment {
  1: optional i32 vaziruruBought,
  2: optional map<THalloweenDailyTaskType, THalloweenDailyTaskState> tasks,
}

struct THalloweenInfo {
  1: optional i32 goodRewardAttempts,
  2: optional i32 bestRewardAttempts,
  3: optional list<THalloweenBingoReward> bingoRewards,
  4: optional list<string> receivedBingoRewards,
  5: optional i32 modified,
  6: optional map<THalloweenCurrency, i32> cash,
  7: optional bool freeAttemptUsed,
  8: optional THalloweenRouletteAttempts gAttempts,
  9: optional THalloweenRouletteAttempts pAttempts,
  10: optional map<string, THalloweenInvestment> investments,
  11: optional list<string> investmentsRewardReceived,
  12: optional i32 lastDailyRewardTimestampSec,  // Unix time in seconds
  13: optional map<string, i32> discountUsed,
  14: optional i32 lastAdvRewardTimestampSec,  // Unix time in seconds
}

struct HalloweenData {
  1: optional i32 lastDailyRewardIdx,
}

struct THalloweenBazaarItem {
  1: optional string id,
  2: optional THalloweenCurrency currency,
  3: optional i32 cost,
  4: optional list<string> items,
  5: optional i32 slot,
  6: optional i32 available,
}

// The cells that win a bingo reward.
struct THalloweenBingoRewardCells {
  1: optional string reward,
  2: optional list<i32> cells,
}

// One candidate task for one bingo cell.
struct THalloweenBingoTask {
  1: optional THalloweenTask taskType,
  2: optional string taskId,
  3: optional double prob,
}

// One milestone reward of the deposit track.
struct THalloweenInvestmentTask {
  1: optional string id,
  2: optional THalloweenDailyTaskType type,
  3: optional i32 count,
  4: optional list<string> rewards,
}

// The rewards of one day of the deposit track.
struct THalloweenTaskReward {
  1: optional i32 dayNum,
  2: optional list<string> small,
  3: optional list<string> big,
}

// The configuration of one token shop item.
struct THalloweenShopItem {
  1: optional string id,
  2: optional i32 vaziruruPrice,
  3: optional i32 discountPrice,
  4: optional list<string> rewards,
}
