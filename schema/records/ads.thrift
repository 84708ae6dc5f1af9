// Rewarded advertisements.

namespace * zr.schema

enum AdsType {
  Garage = 1,
  ShopSkins = 2,
}

struct TAdsRewardsSettings {
  1: optional double bonusLootboxSoftMultiplier,
  2: optional i32 commonLootboxRedrawAttempts,
  3: optional i32 subscriptionLootboxRedrawAttempts,
  4: optional double lootboxReduceTime,
  5: optional i32 commonOpeningTimeReduceAttempts,
  6: optional i32 subscriptionOpeningTimeReduceAttempts,
  7: optional i64 ticketsToRestore,
  8: optional i32 commonTicketsRestoreAttempts,
  9: optional i32 subscriptionTicketsRestoreAttempts,
  10: optional i64 trophyInsuranceCostSoft,
  11: optional i32 commonTrophyInsuranceAttempts,
  12: optional i32 subscriptionTrophyInsuranceAttempts,
  13: optional i32 trophyInsuranceTimeout,
  14: optional i32 lootboxInstantOpenMaxSeconds,
  15: optional i32 openingTimeReduceIntervalRefreshSeconds,
  16: optional i32 ticketsRestoreIntervalRefreshSeconds,
  17: optional i32 trophyInsuranceIntervalRefreshSeconds,
  18: optional i32 lootboxReduceTimeSecondsDelta,
  19: optional string levelUpRewardLootboxId,
  20: optional string eventRaceRewardItemId,
  21: optional double adBtnCancelFadeDelaySeconds,
  22: optional double adBtnCancelFadeDurationSeconds,
  23: optional double eventRaceBtnsFadeDelaySeconds,
  24: optional i32 dailyTaskIntervalRefreshSeconds,
  25: optional i32 nutIntervalRefreshSeconds,
  26: optional i32 trialTaskIntervalRefreshSeconds,
  27: optional i32 materialBoxIntervalRefreshSeconds,
  28: optional i32 shopSkinsNeedCarsToEnable,
  30: optional i32 materialBoxAdCountToClaim,
}

// One kind of ad reward.
struct TAdsSettings {
  1: optional AdsType type,
  2: optional i32 cooldownMinutes,
  3: optional i32 count,
  4: optional list<string> rewards,
  5: optional bool active,
  6: optional list<string> bonusRewards,
}

// The player's counters of the counted ad features.
struct TAdsRewards {
  1: optional i32 refreshTime,
  2: optional i32 lootboxBoostAttempts,
  3: optional i32 ticketsRestoreAttempts,
  4: optional i32 trophyInsuranceAttempts,
  5: optional i32 lootboxBoostIntervalStart,  // Unix time in seconds
  6: optional i32 ticketsRestoreIntervalStart,  // Unix time in seconds
  7: optional i32 trophyInsuranceIntervalStart,  // Unix time in seconds
  8: optional i32 dailyTaskAttempts,
  9: optional i32 dailyTaskIntervalStart,  // Unix time in seconds
  10: optional i32 nutAttempts,
  11: optional i32 nutIntervalStart,  // Unix time in seconds
  12: optional i32 trialTaskAttempts,
  13: optional i32 trialTaskIntervalStart,  // Unix time in seconds
  14: optional i32 materialBoxAttempts,
  15: optional i32 materialBoxIntervalStart,  // Unix time in seconds
  16: optional i32 shopSkinsAttempts,
  17: optional i32 shopSkinsIntervalStart,
}

struct TAdsInfo {
  1: optional AdsType type,
  2: optional i32 lastClaimAt,  // Unix time in seconds
  3: optional i32 claimsCount,
}
