// Seasonal event calls.

namespace * zr.schema

include "common.thrift"
include "economy.thrift"
include "global_events.thrift"
include "profile.thrift"
include "seasonal_event.thrift"

enum TRouletteType {
  pumpkin = 0,
  ghost = 1,
}

enum TDrawAttemptType {
  single = 0,
  multi = 1,
  free = 2,
}

enum TBingoCode {
  success = 0,
  event_not_active = 1,
  already_received = 2,
  reward_not_found = 3,
  internal_error = 4,
}

enum TConvertCashCode {
  success = 0,
  event_not_passed = 1,
}

enum THalloweenDailyRewardResponseCode {
  ok = 0,
  already_received = 1,
  not_a_halloween = 2,
}

enum THalloweenRewardTaskResponseCode {
  ok = 0,
  not_completed = 1,
  reward_already_taken = 2,
}

enum THalloweenRewardInvestmentResponseCode {
  ok = 0,
  wrong_id = 1,
  not_completed = 2,
  already_received = 3,
}

enum THalloweenRewardAdvResponseCode {
  ok = 0,
  not_yet = 1,
  no_event = 2,
}

struct TDrawRouletteRequest {
  1: optional TRouletteType type,
  2: optional TDrawAttemptType attemptsType,
}

struct TDrawRouletteResponse {
  1: optional global_events.TRouletteDrawCode result,
  2: optional list<string> rewards,
  3: optional profile.ServerProfile serverProfile,
}

struct TBingoRequest {
  1: optional string rewardType,
}

struct TBingoResponse {
  1: optional TBingoCode result,
  2: optional string reward,
  3: optional profile.ServerProfile serverProfile,
}

struct TConvertCashResponse {
  1: optional TConvertCashCode result,
  2: optional i64 softReceived,
  3: optional profile.ServerProfile serverProfile,
}

struct THalloweenCheckInvestmentResponse {
  1: optional profile.ServerProfile serverProfile,
}

struct THalloweenRewardTaskRequest {
  1: optional string day,
  2: optional seasonal_event.THalloweenDailyTaskType type,
  3: optional common.CarModel carForUVP,
}

struct THalloweenRewardTaskResponse {
  1: optional THalloweenRewardTaskResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct THalloweenRewardInvestmentRequest {
  1: optional string id,
  2: optional common.CarModel carForUVP,
}

struct THalloweenRewardInvestmentResponse {
  1: optional THalloweenRewardInvestmentResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct THalloweenDailyRewardResponse {
  1: optional THalloweenDailyRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct THalloweenShopBuyRequest {
  1: optional string itemId,
}

struct THalloweenShopBuyResponse {
  1: optional economy.TBuyResult code,
  2: optional profile.ServerProfile serverProfile,
}

struct THalloweenShopGetItemsResponse {
  1: optional list<economy.ShopItem> items,
}

struct THalloweenRewardAdvResponse {
  1: optional THalloweenRewardAdvResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TConvertCashRequest {}

struct THalloweenRewardAdvRequest {}
