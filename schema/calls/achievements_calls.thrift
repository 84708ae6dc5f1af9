// Achievement claims.

namespace * zr.schema

include "profile.thrift"

enum TClaimAchievementStageResponseCode {
  ok = 0,
  no_achievement = 1,
  stage_already_claimed = 2,
  stage_out_of_order = 3,
}

struct TClaimAchievementStageRequest {
  1: optional string achievementId,
  2: optional i32 stageIndex,
  3: optional i32 count,
  4: optional i32 collectorPoints,
  5: optional list<string> dropItems,
  6: optional string bonusId,
  7: optional double bonusValue,
}

struct TClaimAchievementStageResponse {
  1: optional TClaimAchievementStageResponseCode code,
  2: optional string achievementId,
  3: optional i32 stageIndex,
  4: optional profile.ServerProfile serverProfile,
}
