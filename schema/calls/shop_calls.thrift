// Daily deals and skin shop calls.

namespace * zr.schema

include "common.thrift"
include "profile.thrift"
include "shop.thrift"

enum TBuyDailyItemResultCode {
  ok = 0,
  item_not_found = 1,
  not_enough_money = 2,
  already_purchased = 3,
  wrong_car_model = 4,
  prequisites_not_met = 5,
}

enum TBuyShopSkinResponseCode {
  ok = 1,
  already_purchased = 2,
  invalid = 3,
  not_available = 4,
  not_enough_funds = 5,
}

struct TUpdateDailyItemsRequest {
  1: optional string version,
}

struct TBuyDailyItemRequest {
  1: optional i32 itemIdx,
  2: optional common.CarModel carModel,
}

struct TBuyDailyItemResponse {
  1: optional TBuyDailyItemResultCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TShopSkinsUpdateEvent {
  1: optional shop.TSkinShopSection skinShopSection,
}

struct TUpdateShopSkinsResponse {
  1: optional shop.TSkinShopSection skinShopSection,
}

struct TBuyShopSkinRequest {
  1: optional i32 slotIdx,
}

struct TBuyShopSkinResponse {
  1: optional TBuyShopSkinResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}
