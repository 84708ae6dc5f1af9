// Daily and new-user tasks.

namespace * zr.schema

include "progress.thrift"

enum DailyTaskScreen {
  None = 0,
  LootboxScreen = 1,
  LeagueModeScreen = 2,
  ChallengeHub = 3,
  CampaignActualScreen = 4,
  ShopGlintgoldSection = 5,
  ShopVaziruruSection = 6,
  ShopResourceLootboxSection = 7,
  ShopCarLootboxSection = 8,
  DailyChallengeScreen = 9,
  WeeklyChallengeScreen = 10,
  UpgradeScreen = 11,
  CampaignScreen = 12,
  GarageScreen = 13,
}

enum TDailyTaskType {
  open_box = 0,
  play_league_race = 1,
  complete_event_goal = 2,
  play_event_race = 3,
  spend_time_in_air = 4,
  perform_perfect_drifts = 5,
  perform_takedowns = 6,
  flash_or_triple_nitro_usage = 7,
  play_n_races = 8,
  get_glintgold = 9,
  get_vaziruru = 10,
  get_blueprints = 11,
  get_tools = 12,
  upgrade_car = 13,
  get_league_cup = 14,
  watch_ad = 15,
  open_shop_box = 16,
  play_daily_event_race = 17,
  play_weekly_event_race = 18,
  get_class_materials = 19,
  win_daily_challenge_race = 20,
  win_league_race = 21,
  win_campaign_race = 22,
  log_in = 23,
  special_ad = 24,
  spend_tickets = 25,
  spend_glint_gold = 26,
  drive_distance = 27,
  open_shop_vehicle_box = 28,
  open_shop_material_box = 29,
  complete_daily_tasks = 30,
}

// The player's progress in one task.
struct TDailyTaskProgress {
  1: optional string id,
  2: optional TDailyTaskType type,
  3: optional i64 value,
  4: optional bool rewarded,
  5: optional bool completed,
}

// The part that the server keeps.
struct TNewUserTasksState {
  1: optional bool available,
  2: optional i32 points,
  3: optional list<i32> claimedRewardsPoints,
  4: optional map<i32, list<TDailyTaskProgress>> dailyTasksProgress,
  5: optional i32 startTimestamp,  // Unix time in seconds
  6: optional i32 endTimestamp,  // Unix time in seconds
  7: optional i32 lastRefreshTimestamp,
  8: optional string taskSetId,
}

// One task of one day of one task set.
struct TNewUserTasksPrefab {
  6: optional string taskSetId,
  1: optional i32 day,
  2: optional string taskId,
  3: optional i32 points,
  4: optional string reward,
  5: optional list<DailyTaskScreen> overridenScreensToGo,
}

// One point reward of one task set.
struct TNewUserTasksRewardPrefab {
  3: optional string taskSetId,
  1: optional i32 points,
  2: optional string reward,
}

// The part that the client keeps.
struct TNewUserTasksProgress {
  1: optional list<i32> takenRewardsForPoints,
  2: optional map<i32, list<string>> seenDailyTasksCompletions,
}

// The base definition of one task.
struct TTaskPrefab {
  1: optional string id,
  2: optional TDailyTaskType type,
  3: optional i64 parameter,
}

// The player's task counters of one finished race.
struct TRaceTasksResult {
  1: optional i64 spendTimeInAir,
  2: optional i64 performPerfectDrifts,
  3: optional i64 performTakedowns,
  4: optional i64 flashOrTripleNitroUsage,
  5: optional i64 driveDistance,
}

struct TDailyTaskPrefab {
  1: optional string id,
  2: optional TDailyTaskType type,
  3: optional i64 parameter,
  4: optional i32 carPartsCount,
  5: optional progress.TUnlockByLevel requiredFeature,
  6: optional bool permanent,
  7: optional bool tutorial,
  8: optional list<string> rewards,
  9: optional string seasonId,
  10: optional string substituteWith,
}

struct TDailyTasksState {
  1: optional i32 refreshedTimestamp,
  2: optional list<TDailyTaskProgress> currentProgresses,
  3: optional bool rewarded,
  4: optional string seasonId,
  5: optional i32 taskSetGoal,
}

// A server-kept counter of daily ticket mails.
struct TDailyTickets {
  1: optional i32 mailsReceivedToday,
  2: optional i32 lastPickedUp,
}

// The default screens of one task kind.
struct DailyTaskGoScreens {
  1: optional TDailyTaskType type,
  2: optional list<DailyTaskScreen> screens,
}
