// Friend calls.

namespace * zr.schema

include "friends.thrift"

enum TConfirmFriendResult {
  unknown_error = 0,
  success = 1,
  request_not_found = 2,
  already_added = 3,
  invalid_target = 4,
  max_friends_count_reached = 5,
}

enum TDeclineFriendResult {
  unknown_error = 0,
  success = 1,
  request_not_found = 2,
  invalid_target = 3,
}

enum TRemoveFriendResult {
  unknown_error = 0,
  success = 1,
  friend_not_found = 2,
}

enum TFriendEventType {
  add = 0,
  confirm = 1,
  remove = 2,
}

enum TAddFriendResult {
  unknown_error = 0,
  success = 1,
  invalid_target = 2,
  already_added = 3,
}

struct TGetFriendListRequest {
  1: optional list<string> facebookIds,
}

struct TGetFriendListResponse {
  1: optional list<friends.TFriendship> friendList,
  2: optional list<friends.TFacebookFriend> facebookFriendList,
}

struct TAddToFriendsRequest {
  1: optional binary targetProfileId,
  2: optional string targetPlayerTag,
}

struct TAddToFriendsResponse {
  1: optional TAddFriendResult result,
}

struct TConfirmFriendRequestRequest {
  1: optional binary initiatorProfileId,
}

struct TDeclineFriendRequestRequest {
  1: optional binary initiatorProfileId,
}

struct TRemoveFromFriendsRequest {
  1: optional binary friendProfileId,
}

struct TConfirmFriendRequestResponse {
  1: optional TConfirmFriendResult result,
  2: optional list<friends.TFriendship> friendList,
}

struct TDeclineFriendRequestResponse {
  1: optional TDeclineFriendResult result,
  2: optional list<friends.TFriendship> friendList,
}

struct TRemoveFromFriendsResponse {
  1: optional TRemoveFriendResult result,
  2: optional list<friends.TFriendship> friendList,
}

struct TFriendEvent {
  1: optional TFriendEventType type,
  2: optional friends.TFriendship friendship,
}

struct TGetProfilePreviewRequest {
  1: optional binary targetProfileId,
  2: optional string targetPlayerTag,
}

struct TGetProfilePreviewResponse {
  1: optional friends.TProfilePreview preview,
}

struct TCollectorLeaderboardResponse {
  1: optional list<friends.TCollectorLeaderboardPlayer> globalLeaderboard,
  2: optional list<friends.TCollectorLeaderboardPlayer> friendsLeaderboard,
}
