// Daily and weekly challenges.

namespace * zr.schema

include "common.thrift"
include "events.thrift"

enum DailyChallengeDifficulty {
  None = -1,
  Rookie = 0,
  Racer = 1,
  SemiPro = 2,
  Pro = 3,
  Veteran = 4,
  Master = 5,
  Coiler = 6,
}

// The weekly plan of the challenge's car classes.
struct TDailyChallengeConfig {
  1: optional common.CarClass mondayClass,
  2: optional common.CarClass tuesdayClass,
  3: optional common.CarClass wednesdayClass,
  4: optional common.CarClass thursdayClass,
  5: optional common.CarClass fridayClass,
  6: optional common.CarClass saturdayClass,
  7: optional common.CarClass sundayClass,
  8: optional i32 maxTripleRewards,
}

struct TDailyChallengePrefab {
  1: optional common.CarClass carClass,
  2: optional DailyChallengeDifficulty difficulty,
  3: optional string gameEventId,
}

// The goal of a challenge race.
struct TDailyChallengeGoal {
  1: optional string id,
  2: optional events.TRaceGoalType type,
  3: optional double paramD,
  4: optional list<string> rewards,
  5: optional i32 rewardsCount,
}

// The player's daily challenge state.
struct TDailyChallengeState {
  1: optional common.CarClass activeClass,
  2: optional i32 nextDayTimestamp,  // Unix time in seconds
  3: optional i32 tripleRewardsLeft,
  4: optional i32 maxTripleRewards,
  5: optional map<common.CarClass, DailyChallengeDifficulty> difficulties,
  6: optional map<common.CarClass, DailyChallengeDifficulty> autoraceEnabledDifficulties,
}

// The car tier of each weekday.
struct TWeeklyChallengeConfig {
  1: optional common.CarTier mondayTier,
  2: optional common.CarTier tuesdayTier,
  3: optional common.CarTier wednesdayTier,
  4: optional common.CarTier thursdayTier,
  5: optional common.CarTier fridayTier,
  6: optional common.CarTier saturdayTier,
  7: optional common.CarTier sundayTier,
}

// A reward granted when the player's points reach a threshold.
struct TWeeklyChallengeInstantReward {
  1: optional string id,
  2: optional i32 points,
  3: optional list<string> rewards,
}

// The rewards of one leaderboard bracket.
struct TWeeklyChallengeRankRewards {
  1: optional string id,
  2: optional list<string> rewards,
}

struct TWeeklyChallengeBestResult {
  1: optional i32 points,
  2: optional common.CarBaseId carId,
}

// The player's progress on one day.
struct TWeeklyChallengeDailyProgress {
  1: optional list<TWeeklyChallengeBestResult> bestResults,
  2: optional list<string> instantRewardsReceived,
}

// The player's weekly challenge state.
struct TWeeklyChallengeState {
  1: optional bool isActive,
  2: optional i32 endChallengeTimestamp,  // Unix time in seconds
  3: optional i32 startChallengeTimestamp,  // Unix time in seconds
  4: optional i32 nextDayTimestamp,  // Unix time in seconds
  5: optional common.CarTier activeCarTier,
  6: optional map<i32, TWeeklyChallengeDailyProgress> dailyProgress,
  7: optional i32 totalPoints,
  8: optional string eventId,
  9: optional i32 leaderBoardPos,
  10: optional i32 leaderBoardSize,
  11: optional i32 dayIndex,
}
