// Task state and reward claims.

namespace * zr.schema

include "profile.thrift"
include "tasks.thrift"

enum TNutClaimTaskRewardResponseCode {
  ok = 1,
  already_claimed = 2,
  not_available = 3,
}

enum TNutClaimPointsRewardResponseCode {
  ok = 1,
  already_claimed = 2,
  not_available = 3,
}

enum TProgressSpecialAdResponseCode {
  ok = 0,
  already_completed = 1,
  not_available = 2,
  fail = 3,
}

enum TGetDailyTaskRewardResult {
  success = 0,
  already_collected = 1,
  not_available = 2,
  error = 3,
}

struct TNewUserTasksStateResponse {
  1: optional tasks.TNewUserTasksState newUserTasksState,
}

struct TNutClaimTaskRewardRequest {
  1: optional i32 day,
  2: optional string taskId,
}

struct TNutClaimTaskRewardResponse {
  1: optional TNutClaimTaskRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional list<string> rewards,
  4: optional i32 points,
}

struct TNutClaimPointsRewardRequest {
  1: optional i32 points,
}

struct TNutClaimPointsRewardResponse {
  1: optional TNutClaimPointsRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional list<string> rewards,
}

struct TNutProgressSpecialAdRequest {
  1: optional i32 day,
}

struct TProgressSpecialAdResponse {
  1: optional TProgressSpecialAdResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional string reward,
  4: optional i32 points,
}

struct TGetDailyTaskRewardRequest {
  1: optional bool collectSet,
  2: optional string id,
}

struct TGetDailyTaskRewardResponse {
  1: optional TGetDailyTaskRewardResult result,
  2: optional profile.ServerProfile serverProfile,
  3: optional string reward,
}

struct TDailyTasksProgressSpecialAdRequest {}
