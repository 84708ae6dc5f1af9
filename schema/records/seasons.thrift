// Season passes and trials.

namespace * zr.schema

include "common.thrift"
include "tasks.thrift"

enum TSeasonPassStatus {
  SeasonPassBasic = 1,
  SeasonPassStandard = 2,
  SeasonPassVip = 3,
}

struct TSeasonConfig {
  1: optional string seasonId,
  2: optional string name,
  3: optional string description,
  4: optional string gameEventId,
  5: optional string startTime,
  6: optional string endTime,
  7: optional list<string> vipReward,
  8: optional list<string> extraLevelReward,
  9: optional i32 extraLevelExp,
  10: optional string standardShopItemId,
  11: optional string vipShopItemId,
  12: optional string upgradeShopItemId,
  13: optional list<common.CarBaseId> carsList,
}

// One level of a season's pass.
struct TSeasonReward {
  1: optional string seasonId,
  2: optional i32 level,
  3: optional i32 exp,
  4: optional list<string> freeReward,
  5: optional list<string> premiumReward,
  6: optional list<string> exclusiveReward,
}

// The claimed rewards of one level.
struct TSeasonRewardInfo {
  3: optional set<string> claimedFreeRewards,
  4: optional set<string> claimedPremiumRewards,
  5: optional bool allRewardsClaimed,
}

// The player's progress in one trial.
struct TTrialProgress {
  1: optional string trialId,
  2: optional list<tasks.TDailyTaskProgress> currentProgresses,
}

// The player's progress in one season.
struct TSeasonProgress {
  1: optional string id,
  2: optional TSeasonPassStatus status,
  3: optional i32 exp,
  4: optional map<i32, TSeasonRewardInfo> rewardsInfo,
  5: optional i32 level,
  6: optional list<TTrialProgress> trialProgress,
}

struct TSeasonTrialPrefab {
  1: optional string id,
  2: optional string startTime,
  3: optional string seasonId,
}

struct TSeasonTrialTaskPrefab {
  1: optional string trialId,
  2: optional string taskId,
  3: optional list<string> rewards,
  4: optional bool premium,
}
