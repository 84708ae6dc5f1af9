// Trophy road, login reward and restore calls.

namespace * zr.schema

include "common.thrift"
include "profile.thrift"
include "progress.thrift"

enum TClaimDailyHcResponseCode {
  ok = 0,
  not_available = 1,
}

enum TGetFirstDayLoginRewardsResponseCode {
  ok = 0,
  failed = 1,
}

enum TClaimFirstDayLoginRewardsResponseCode {
  ok = 0,
  failed = 1,
}

enum TEndTutorialRaceResult {
  success = 0,
  already_received = 1,
}

enum TGetTrophyRoadRewardResult {
  success = 0,
  already_received = 1,
  wrong_milestone = 2,
  not_enough_trophies = 3,
}

enum TRestoreLostTrophiesResult {
  not_defeated = 0,
  attempts_exhausted = 1,
  expired = 2,
  not_enough_funds = 3,
  ok = 4,
}

enum TRestoreTicketsResult {
  not_unique_token = 0,
  attempts_exhausted = 1,
  ok = 2,
}

struct TClaimDailyHcResponse {
  1: optional TClaimDailyHcResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional list<string> rewards,
}

struct TGetFirstDayLoginRewardsResponse {
  1: optional TGetFirstDayLoginRewardsResponseCode code,
  2: optional progress.TFirstDayLoginInfo info,
}

struct TClaimFirstDayLoginRewardsResponse {
  1: optional TClaimFirstDayLoginRewardsResponseCode code,
  2: optional progress.TFirstDayLoginInfo info,
  3: optional list<string> rewards,
  4: optional profile.ServerProfile serverProfile,
}

struct TRestoreLostTrophiesRequest {
  1: optional bool withVaziruru,
}

struct TRestoreLostTrophiesResponse {
  1: optional TRestoreLostTrophiesResult code,
  2: optional profile.ServerProfile serverProfile,
}

struct TRestoreTicketsRequest {
  1: optional string token,
}

struct TRestoreTicketsResponse {
  1: optional TRestoreTicketsResult code,
  2: optional profile.ServerProfile serverProfile,
}

struct TEndTutorialRaceRequest {
  1: optional bool mvp,
}

struct TEndTutorialRaceResponse {
  1: optional TEndTutorialRaceResult code,
  2: optional profile.ServerProfile serverProfile,
}

struct TFeatureUnlockEvent {
  1: optional i32 featureUnlock,
}

struct TGetTrophyRoadRewardRequest {
  1: optional i32 trophyRoadMilestone,
  2: optional common.CarModel carForUVP,
}

struct TGetTrophyRoadRewardResponse {
  1: optional TGetTrophyRoadRewardResult code,
  2: optional profile.ServerProfile serverProfile,
  3: optional list<string> rewards,
}

struct TClaimDailyHcRequest {}

struct TGetFirstDayLoginRewardsRequest {}

struct TClaimFirstDayLoginRewardsRequest {}
