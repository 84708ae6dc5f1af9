// Buying, opening and speeding up lootboxes.

namespace * zr.schema

include "common.thrift"
include "economy.thrift"
include "lootboxes.thrift"
include "profile.thrift"

enum TLootboxSlotType {
  delayed = 0,
  instant = 1,
  auxiliary = 2,
}

enum TBuyLootboxResponseCode {
  ok = 0,
  not_enough_funds = 1,
  not_lootbox = 2,
  lootbox_not_available = 3,
}

enum TLootboxPickUpResultCode {
  ok = 0,
  no_lootbox = 1,
  not_ready_yet = 2,
  not_enough_money = 3,
}

enum TSpeedUpLootboxResultCode {
  no_lootbox = 0,
  attempts_exhausted = 1,
  ok = 2,
}

enum TGetLootboxPreviewResultCode {
  ok = 0,
  no_lootbox = 1,
  not_ready_yet = 2,
  attempts_exhausted = 3,
  preview_not_available = 4,
}

enum TGetLootboxPreviewMethodVersion {
  ver1 = 0,
  ver2 = 1,
}

enum TPickUpLootboxMethodVersion {
  ver1 = 0,
  ver2 = 1,
}

enum TSpeedUpLootboxMethodVersion {
  ver1 = 0,
  ver2 = 1,
}

struct TGetLootboxSeasonSlotsResponse {
  1: optional list<lootboxes.LootboxSeasonSlot> lootboxSeasonSlots,
}

struct TLootboxSlotsUpdateEvent {
  1: optional list<lootboxes.LootboxSeasonSlot> lootboxSeasonSlots,
}

struct TBuyLootboxRequest {
  1: optional string shopItemId,
}

struct TBuyLootboxResponse {
  1: optional TBuyLootboxResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional common.TItems drop,
  4: optional common.TItems expectedDrop,
}

struct TBuyLootbox10Response {
  1: optional TBuyLootboxResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional list<common.TItems> dropList,
  4: optional list<common.TItems> expectedDropList,
}

struct TStartOpenLootboxRequest {
  1: optional string boxType,
  2: optional i32 boxIdx,
}

struct TPickUpLootboxRequest {
  1: optional i32 boxIdx,
  2: optional i32 attemptIndex,
  3: optional bool instant,
  4: optional common.TCashType payWith,
  5: optional bool withAds,
  6: optional TPickUpLootboxMethodVersion methodVersion = TPickUpLootboxMethodVersion.ver1,
}

struct TPickUpLootboxResponse {
  1: optional TLootboxPickUpResultCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional economy.TFund paid,
}

struct TSpeedUpLootboxRequest {
  1: optional i32 boxIdx,
  2: optional TSpeedUpLootboxMethodVersion methodVersion = TSpeedUpLootboxMethodVersion.ver1,
}

struct TSpeedUpLootboxResponse {
  1: optional TSpeedUpLootboxResultCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TGetLootboxPreviewRequest {
  1: optional i32 boxIdx,
  2: optional i32 attemptIndex,
  3: optional bool instant,
  4: optional TLootboxSlotType slotType,
  5: optional TGetLootboxPreviewMethodVersion methodVersion = TGetLootboxPreviewMethodVersion.ver1,
}

struct TGetLootboxPreviewResponse {
  1: optional TGetLootboxPreviewResultCode code,
  2: optional lootboxes.LootboxInfo firstLootbox,
  3: optional lootboxes.LootboxInfo secondLootbox,
}

struct TAddLootboxRequest {
  1: optional string boxType,
}
