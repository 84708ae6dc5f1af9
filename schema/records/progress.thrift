// Player levels, the trophy road and login rewards.

namespace * zr.schema

include "common.thrift"

enum TUnlockByLevel {
  None = 0,
  Events = 1,
  SubscriptionTrial = 2,
}

struct TDailyLogin {
  2: optional i32 endIntervalDayOfYear,
  3: optional i32 sessionLengthRewardTime,  // Unix time in seconds
  4: optional bool alwaysWeekend,
  5: optional i32 lastRewardedDay,
  6: optional i32 dailyRewardTime,
}

// One calendar day of the daily login reward.
struct TDailyLoginPrefab {
  1: optional string date,
  2: optional list<string> rewards,
  3: optional bool endOfInterval,
}

struct PlayerLevel {
  1: required i16 number,
  2: required i32 experience,
  3: optional list<string> awardItemIds,
  4: optional i32 maxFuel,
  5: optional i32 maxTickets,
  6: optional common.CarTier unlockedCarTier,
  7: optional i32 dailyDealSlots,
  8: optional list<TUnlockByLevel> unlocks,
  9: optional list<string> subsAwardItemIds,
}

// One milestone of the trophy road.
struct TTrophyRoadMilestone {
  1: optional i32 trophy,
  2: optional list<string> awardItemIds,
  3: optional bool renewable,
}

// The trophy threshold of one car tier.
struct TTrophiesTierSettings {
  1: optional common.CarTier tier,
  2: optional i64 requiredTrophies,
}

struct TFirstDayLoginPrefab {
  1: optional i32 days,
  2: optional list<string> rewards,
  3: optional string activateRaceId,
}

struct TFirstDayLoginInfo {
  1: optional i32 progress,
  2: optional i32 startTimestamp,
  3: optional i32 lastClaimTimestamp,
}
