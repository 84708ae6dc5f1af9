// Car calls: unlock, upgrade, claim.

namespace * zr.schema

include "common.thrift"
include "profile.thrift"

enum TCarStarUpResponseCode {
  ok = 0,
  car_not_unlocked = 1,
  not_enough_parts = 2,
  max_car_stars_reached = 3,
}

enum TCarUpgradeResponseCode {
  ok = 0,
  upgrade_cap_reached = 1,
  max_car_level_reached = 2,
  not_enough_money = 3,
  not_enough_parts = 4,
}

enum TClaimCarModelResponseCode {
  ok = 0,
  no_car_model = 1,
}

enum TClaimCarSetLevelResponseCode {
  ok = 0,
  no_car_set = 1,
  level_already_claimed = 2,
  level_out_of_order = 3,
  not_enough_points = 4,
}

enum TClaimCarSkinResponseCode {
  ok = 0,
  no_car_skin = 1,
  skin_already_claimed = 2,
}

enum TUnlockCarResponseCode {
  ok = 0,
  not_enough_parts = 1,
}

struct TUnlockCarRequest {
  1: optional common.CarBaseId carId,
}

struct TUnlockCarResponse {
  1: optional TUnlockCarResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TCarLevelUpRequest {
  1: optional common.CarBaseId carId,
}

struct TCarLevelUpResponse {
  1: optional TCarUpgradeResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TCarStarUpRequest {
  1: optional common.CarBaseId carId,
}

struct TCarStarUpResponse {
  1: optional profile.ServerProfile serverProfile,
  2: optional TCarStarUpResponseCode code,
}

struct TClaimCarModelRequest {
  1: optional common.CarModel carModel,
  2: optional i32 collectorPoints,
  3: optional string bonusId,
  4: optional double bonusValue,
}

struct TClaimCarModelResponse {
  1: optional TClaimCarModelResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional common.CarModel carModel,
}

struct TClaimCarSkinRequest {
  1: optional common.CarBaseId carBaseId,
  2: optional i32 collectorPoints,
  3: optional string bonusId,
  4: optional double bonusValue,
}

struct TClaimCarSkinResponse {
  1: optional TClaimCarSkinResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional common.CarBaseId carBaseId,
}

struct TClaimCarSetLevelRequest {
  1: optional string carSetId,
  2: optional i32 setLevel,
  3: optional i32 collectorPoints,
  4: optional string bonusId,
  5: optional double bonusValue,
}

struct TClaimCarSetLevelResponse {
  1: optional TClaimCarSetLevelResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional string carSetId,
}
