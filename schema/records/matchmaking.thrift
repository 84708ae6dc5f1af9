// Race search, league races and the opponents of offline ones.

namespace * zr.schema

include "common.thrift"
include "profile.thrift"
include "tasks.thrift"

enum TStartLeaguePriority {
  online = 0,
  offline = 1,
  offline_tutorial = 2,
}

enum TStartLeagueResult {
  error = 0,
  success = 1,
  offline_not_available = 2,
  offline_tutorial_not_available = 3,
}

enum TStartLeagueRaceType {
  online = 0,
  offline = 1,
}

enum TTeamGroupMode {
  same_team = 0,
  random = 1,
}

enum TRaceSearchResult {
  completed = 0,
  failed = 1,
  placing = 2,
  searching = 3,
  timed_out = 4,
}

enum TStopRaceSearchResult {
  success = 0,
  cancellation_time_exceeded = 1,
  unknown_error = 2,
}

struct TEndPointInfo {
  1: optional string region,
  2: optional string url,
}

struct TGameLiftEndPointResponse {
  1: optional list<TEndPointInfo> endpoints,
}

struct TStartLeagueRaceRequest {
  1: optional TStartLeaguePriority priority,
  2: optional string raceMap,
  3: optional string gameServerVersion,
  4: optional string configuration,
  5: optional map<string, i32> latencyInMs,
}

struct TStartLeagueRaceResponse {
  1: optional TStartLeagueResult result,
  2: optional TStartLeagueRaceType raceType,
  3: optional string raceId,
  4: optional string ticketId,
  5: optional i32 estimatedWaitTime,
}

struct TStartRaceSearchRequest {
  1: optional string raceMap,
  2: optional string gameServerVersion,
  3: optional string configuration,
  4: optional map<string, i32> latencyInMs,
  5: optional TTeamGroupMode teamMode,
}

struct TStartMatchingResponse {
  1: optional string ticketId,
  2: optional i32 estimatedWaitTime,
}

struct TStartRaceSearchResponse {
  1: optional i32 estimatedWaitTime,
  2: optional TRaceSearchResult searchResult,
  3: optional binary raceToken,
  4: optional string url,
  5: optional string playerSessionId,
  6: optional profile.ServerProfile serverProfile,
  7: optional string playerId,
  8: optional string ticketId,
  9: optional string gameSessionId,
  10: optional string team,
}

struct TStopRaceSearchRequest {
  1: optional string ticketId,
}

struct TStopRaceSearchResponse {
  1: optional TStopRaceSearchResult result,
  2: optional bool isCancelled,
}

struct TRaceSearchTimerEvent {
  1: optional i32 estimatedWaitTime,  // seconds
}

struct TOnlineRacesEnabledResponse {
  1: optional bool onlineRacesEnabled,
}

struct BotMatchingInfo {
  1: optional bool matchByPlayer = true,
  2: optional i32 playerMatchLevelDeviation = 2,
  3: optional i32 raceMatchCarTier = -1,
  4: optional i32 raceMatchMinLevel = 1,
  5: optional i32 raceMatchMaxLevel = 1,
  7: optional string eventId,
  8: optional list<common.CarModel> predefinedOpponentsModels,
  9: optional list<i32> predefinedOpponentsLevels,
  10: optional list<common.CarTier> predefinedOpponentsTiers,
  11: optional i32 playerMatchLevelOffset = 0,
}

struct LeagueRankBotMatching {
  1: optional i32 leagueCups,
  2: optional i32 tier1Min,
  3: optional i32 tier1Max,
  4: optional i32 tier2Min,
  5: optional i32 tier2Max,
  6: optional i32 tier3Min,
  7: optional i32 tier3Max,
  8: optional i32 tier4Min,
  9: optional i32 tier4Max,
  10: optional i32 tier5Min,
  11: optional i32 tier5Max,
}

// Takes back a start that nobody waits for any more.
struct TTimeoutOfflineStartRaceRequest {
  1: optional string raceId,
  2: optional bool isDriving,  // in the run that it was to replace
}

struct TOfflineLeagueEndRaceRequest {
  1: optional string raceId,
  2: optional i32 averageWinnersRating,
  3: optional i32 averageLosersRating,
  4: optional i32 positionInTeam,
  5: optional bool winnerTeam,
  6: optional bool mvp,
  7: optional i32 totalPlayers,
  8: optional i32 score,
  9: optional tasks.TRaceTasksResult tasksResult,
  10: optional bool ignoreDailyTask,
  11: optional string gameServerVersion,
}
