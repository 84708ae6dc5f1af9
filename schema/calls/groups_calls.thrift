// Group calls.

namespace * zr.schema

include "groups.thrift"

enum TGroupInviteResponseCode {
  ok = 0,
  wrong_player = 1,
  no_group = 2,
  not_owner = 3,
  no_place = 4,
}

enum TGroupAcceptInviteResponseCode {
  ok = 0,
  no_invite = 1,
  wrong_server_version = 2,
  no_group = 3,
}

enum TGroupRemoveResponseCode {
  ok = 0,
  no_group = 1,
}

enum TGroupRequestJoinResponseCode {
  ok = 0,
  no_group = 1,
  wrong_player = 2,
  no_place = 3,
  wrong_version = 4,
}

enum TGroupAcceptRequestResponseCode {
  ok = 0,
  no_group = 1,
  no_player = 2,
  no_place = 3,
  wrong_player = 4,
}

enum TGroupKickResponseCode {
  ok = 0,
  no_group = 1,
  no_player = 2,
  no_rights = 3,
}

enum TGroupSetReadyResponseCode {
  ok = 0,
  no_group = 1,
  wrong_version = 2,
}

enum TGroupSendUpdateResponseCode {
  ok = 0,
  no_group = 1,
}

enum TGroupRaceChangeResponseCode {
  ok = 0,
  no_group = 1,
  no_rights = 2,
}

enum TGroupLeaderChangeResponseCode {
  ok = 0,
  no_group = 1,
  no_player = 2,
  no_rights = 3,
}

struct TInviteEvent {
  1: optional binary receiverId,
  2: optional string groupId,
  3: optional string gameServerVersion,
  4: optional binary inviterId,
}

struct TJoinRequestEvent {
  1: optional binary requestPlayerId,
  2: optional string groupId,
}

struct TGroupKickedEvent {
  1: optional binary playerId,
  2: optional string groupId,
}

struct TGroupCreateRequest {
  1: optional map<string, i32> latency,
  2: optional string gameServerVersion,
  3: optional groups.TGroupRace groupRace,
}

struct TGroupInviteRequest {
  1: optional binary player,
}

struct TGroupAcceptInviteRequest {
  1: optional string groupId,
  2: optional string gameServerVersion,
}

struct TGroupRequestJoinRequest {
  1: optional binary player,
  2: optional map<string, i32> latency,
  3: optional string gameServerVersion,
}

struct TGroupAcceptRequest {
  1: optional binary player,
}

struct TGroupKickRequest {
  2: optional binary playerId,
}

struct TGroupSetReadyRequest {
  1: optional bool ready,
  2: optional string gameServerVersion,
  3: optional groups.TGroupPlayerReadyState state,
}

struct TGroupRaceChangeRequest {
  1: optional groups.TGroupRace groupRace,
}

struct TGroupLeaderChangeRequest {
  1: optional binary playerId,
}

struct TGroupInviteResponse {
  1: optional TGroupInviteResponseCode code,
}

struct TGroupAcceptInviteResponse {
  1: optional TGroupAcceptInviteResponseCode code,
}

struct TGroupRemoveResponse {
  1: optional TGroupRemoveResponseCode code,
}

struct TGroupRequestJoinResponse {
  1: optional TGroupRequestJoinResponseCode code,
}

struct TGroupAcceptRequestResponse {
  1: optional TGroupAcceptRequestResponseCode code,
}

struct TGroupKickResponse {
  1: optional TGroupKickResponseCode code,
}

struct TGroupSetReadyResponse {
  1: optional TGroupSetReadyResponseCode code,
}

struct TGroupSendUpdateResponse {
  1: optional TGroupSendUpdateResponseCode code,
}

struct TGroupRaceChangeResponse {
  1: optional TGroupRaceChangeResponseCode code,
}

struct TGroupLeaderChangeResponse {
  1: optional TGroupLeaderChangeResponseCode code,
}

struct TGroupCreateResponse {
  1: optional groups.TGroupInfo groupInfo,
}
