// Purchases, promo codes, crates and one-time conversions.

namespace * zr.schema

include "common.thrift"
include "economy.thrift"
include "profile.thrift"

enum TPromoCodeUseResult {
  ok = 0,
  non_exists = 1,
  used_other_same_series = 2,
  already_used = 3,
}

enum TConvertCarPartsResponseCode {
  ok = 0,
  already_converted = 1,
}

struct TBuyFundsRequest {
  1: optional string shopItemId,
  2: optional common.TCashType payWith,
  3: optional common.CarModel carForUVP,
  4: optional i32 count = 1,
}

struct TBuyFundsResponse {
  1: optional economy.TBuyResult code,
  2: optional profile.ServerProfile serverProfile,
}

struct TBuyCratesRewardRequest {
  1: optional common.CarModel carForUVP,
}

struct TBuyCratesRewardResponse {
  1: optional economy.TBuyResult code,
  2: optional profile.ServerProfile serverProfile,
}

struct TPromoCodeRewardRequest {
  1: optional string code,
}

struct TPromoCodeRewardResponse {
  1: optional TPromoCodeUseResult rez,
  2: optional profile.ServerProfile serverProfile,
  3: optional string series,
}

struct TConvertCarPartsResponse {
  1: optional TConvertCarPartsResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TAddRewardRequest {
  1: optional string rewardId,
}

struct TConvertCarPartsRequest {}
