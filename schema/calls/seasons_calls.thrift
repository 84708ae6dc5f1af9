// Season and trial calls.

namespace * zr.schema

include "profile.thrift"

enum TSeasonProgressUpdateEventType {
  LevelUp = 1,
  StatusUpdate = 2,
  ExpUpdate = 3,
}

enum TClaimSeasonLevelRewardResponseCode {
  ok = 1,
  already_claimed = 2,
  premium_required = 3,
  not_available = 4,
}

enum TTrialTaskRewardResult {
  success = 0,
  already_collected = 1,
  not_available = 2,
  error = 3,
}

struct TSeasonProgressUpdateEvent {
  1: optional TSeasonProgressUpdateEventType type,
  2: optional string seasonId,
  3: optional list<string> rewards,
  4: optional i32 expChange,
  5: optional bool paid,
  6: optional string sourceId,
}

struct TGetSeasonStatusResponse {
  1: optional i32 startTime,  // Unix time in seconds
  2: optional i32 endTime,  // Unix time in seconds
  3: optional string seasonId,
  4: optional profile.ServerProfile serverProfile,
}

struct TClaimSeasonLevelRewardRequest {
  1: optional i32 level,
  2: optional string reward,
  3: optional bool premium,
}

struct TClaimSeasonLevelRewardResponse {
  1: optional TClaimSeasonLevelRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional list<string> rewards,
}

struct TTrialTasksProgressSpecialAdRequest {
  1: optional string trialId,
  2: optional string taskId,
}

struct TGetTrialTaskRewardRequest {
  1: optional string trialId,
  2: optional string taskId,
}

struct TGetTrialTaskRewardResponse {
  1: optional TTrialTaskRewardResult result,
  2: optional profile.ServerProfile serverProfile,
  3: optional string reward,
}

struct TGetSeasonStatusRequest {}
