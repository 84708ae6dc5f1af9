// Groups that race together, and clans.

namespace * zr.schema

include "common.thrift"

enum TGroupPlayerReadyState {
  league_screen = 0,
  league_screen_ready = 1,
  result_screen = 2,
  result_screen_ready = 3,
  lootbox_screen = 4,
  carlist_screen = 5,
  upgrade_screen = 6,
  achievment_screen = 7,
  carview_screen = 8,
  collection_screen = 9,
  community_screen = 10,
  event_screen = 11,
  garage_screen = 12,
  global_event_screen = 13,
  inbox_screen = 14,
  leaderboard_screen = 15,
  shop_screen = 16,
  unpack_screen = 17,
  settings_screen = 18,
  throphy_screen = 19,
  achievements_screen = 20,
  KTPlay_screen = 21,
  daily_task_screen = 22,
}

enum TClanResourceType {
  CollectionCard = 1,
  UpgradePart_Class = 2,
  UpgradePart_Model = 3,
}

struct ClanBaseSettings {
  1: optional i32 minLevelToCreateClan,
  2: optional i32 minLevelToJoinClan,
  3: optional i32 maxResourceRequestsPerDay,
}

struct ClanLootBoxEvent {
  1: optional string id,
  2: optional string name,
  3: optional i32 durationSec,
  4: optional list<i32> intermediateBoxesRequiredPoints,
  5: optional list<string> intermediateBoxesIds,
  6: optional i32 finalBoxesRequiredPoints,
  7: optional list<string> finalBoxesIds,
}

struct TGroupPlayerInfo {
  1: optional string playerTag,
  2: optional string name,
  3: optional common.GeneratedName generatedName,
  4: optional string icon,
  5: optional i32 trophies,
  6: optional string car,
  7: optional bool owner,
  8: optional bool ready,
  9: optional binary playerId,
  10: optional TGroupPlayerReadyState state,
  11: optional i32 carLevel,
  12: optional i32 carStars,
}

// The league race chosen for a group.
struct TGroupRace {
  1: optional i32 slotIdx,
}

struct TGroupInfo {
  1: optional list<TGroupPlayerInfo> players,
  2: optional string gameServerVersion,
  3: optional string id,
  4: optional TGroupRace groupRace,
}
