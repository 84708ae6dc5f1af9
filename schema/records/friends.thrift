// Friendships, profile previews and the collector leaderboard.

namespace * zr.schema

include "common.thrift"

enum TFriendshipState {
  not_confirmed = 0,
  confirmed = 1,
}

// The group that a friend is in.
struct TFriendGroupInfo {
  1: optional i32 playerCount,
  2: optional string gameServerVersion,
  3: optional string id,
}

// One friendship or friend request, seen from the player who asked for the list.
struct TFriendship {
  1: optional binary initiator,
  2: optional binary target,
  3: optional TFriendshipState state,
  4: optional i64 updated,
  5: optional string iconId,
  6: optional string name,
  7: optional string generatedName,
  8: optional i64 lastOnline,
  9: optional i64 trophies,
  10: optional TFriendGroupInfo group,
}

// One of the player's social-network friends who has a game profile.
struct TFacebookFriend {
  1: optional string id,
  2: optional binary profileId,
  3: optional string iconId,
  4: optional string name,
  5: optional string generatedName,
  6: optional i64 lastOnline,
  7: optional i64 trophies,
  8: optional TFriendGroupInfo group,
}

struct FriendsPrefab {
  1: optional i64 minRepeatTimeMinutes,
  2: optional i32 maxFriendsCount,
  3: optional i32 inviteTimeoutSeconds,
}

// One car model of a previewed player.
struct TPlayerModelInfo {
  1: optional common.CarModel model,
  2: optional i32 level,
  3: optional i32 stars,
}

struct TProfilePreview {
  1: optional binary profileId,
  2: optional string name,
  3: optional common.GeneratedName generatedName,
  4: optional string icon,
  5: optional i32 level,
  6: optional i64 exp,
  7: optional i64 trophies,
  8: optional string leagueId,
  9: optional list<TPlayerModelInfo> modelInfoList,
  10: optional i32 leagueWins,
  11: optional i32 leagueMvp,
  12: optional i32 maxTrophies,
  13: optional i32 collectorLevel,
  14: optional i32 collectorPoints,
  15: optional map<common.CarModel, double> carsRankGain,
}

struct TPlayerIconSettings {
  1: optional string id,
}

struct TCollectorLeaderboardPlayer {
  1: optional string name,
  2: optional binary profileId,
  3: optional i32 level,
  4: optional i32 collectorPoints,
  5: optional string socialName,
}
