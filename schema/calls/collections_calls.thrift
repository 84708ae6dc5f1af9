// Collection calls.

namespace * zr.schema

include "profile.thrift"

enum TClaimCollectorLevelResponseCode {
  ok = 0,
  fail = 1,
  level_already_claimed = 2,
  level_out_of_order = 3,
  not_enough_points = 4,
}

enum TCompleteCollectionResponseCode {
  ok = 0,
  not_enough = 1,
  already_completed = 2,
}

struct TCompleteCollectionRequest {
  1: optional string collectionId,
}

struct TCompleteCollectionResponse {
  1: optional TCompleteCollectionResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TClaimCollectorLevelRequest {
  1: optional i32 newLevel,
  2: optional i32 points,
  3: optional list<string> bonuses,
}

struct TClaimCollectorLevelResponse {
  1: optional TClaimCollectorLevelResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}
