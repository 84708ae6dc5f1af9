// Global event calls.

namespace * zr.schema

include "common.thrift"
include "global_events.thrift"
include "profile.thrift"

enum TGEBuyResponseCode {
  ok = 0,
  event_not_active = 1,
  no_such_item = 2,
  not_enough_funds = 3,
}

enum TGERewardResponseCode {
  ok = 0,
  no_item = 1,
  not_ready = 2,
  no_event = 3,
}

enum TGEBingoRewardResponseCode {
  ok = 0,
  no_event = 1,
  no_such_reward = 2,
  already_rewarded = 3,
  no_prefab = 4,
}

enum TGEUpdateBingoRewardResponseCode {
  ok = 0,
  no_event = 1,
  no_prefab = 2,
}

enum TGEInvestmentTaskRewardResponseCode {
  ok = 0,
  not_completed = 1,
  already_rewarded = 2,
  no_prefab = 3,
}

struct TGEGetShopItemRequest {
  1: optional common.GlobalEvent event,
}

struct TGEGetShopItemResponse {
  1: optional list<global_events.TGEGetShopItemResponseItem> items,
}

struct TGEBuyRequest {
  1: optional string item,
  2: optional common.GlobalEvent event,
  3: optional common.CarModel carForUVP,
}

struct TGEBuyResponse {
  1: optional TGEBuyResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TGEExchangeResponse {
  1: optional TGEBuyResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TGERewardResponse {
  1: optional TGERewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TGEExchangeRequest {
  1: optional global_events.TGECurrency fromCurrency,
  2: optional common.TCashType toCurrency,
  3: optional i32 amount,
  4: optional common.GlobalEvent event,
}

struct TGERewardRequest {
  1: optional string id,
  2: optional common.GlobalEvent event,
}

struct TGEDrawRouletteRequest {
  1: optional string rouletteId,
  2: optional i32 count,
  3: optional common.GlobalEvent event,
  4: optional bool useFreeTry,
}

struct TGEDrawRouletteResponse {
  1: optional global_events.TRouletteDrawCode result,
  2: optional list<string> rewards,
  3: optional profile.ServerProfile serverProfile,
}

struct TGEBingoRewardRequest {
  1: optional common.GlobalEvent event,
  2: optional string type,
}

struct TGEUpdateBingoRewardRequest {
  1: optional common.GlobalEvent event,
}

struct TGEBingoRewardResponse {
  1: optional TGEBingoRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TGEUpdateBingoRewardResponse {
  1: optional TGEUpdateBingoRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TGECheckInvestmentRequest {
  1: optional common.GlobalEvent event,
}

struct TGECheckInvestmentResponse {
  1: optional profile.ServerProfile serverProfile,
}

struct TGEInvestmentDailyTaskRewardRequest {
  1: optional common.GlobalEvent event,
  2: optional string task,
  3: optional string date,
  4: optional common.CarModel carForUVP,
}

struct TGEInvestmentRewardRequest {
  1: optional common.GlobalEvent event,
  2: optional string task,
  3: optional common.CarModel carForUVP,
}

struct TGEInvestmentDailyTaskRewardResponse {
  1: optional TGEInvestmentTaskRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TGEInvestmentRewardResponse {
  1: optional TGEInvestmentTaskRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}
