// League status, championship races and daily reward.

namespace * zr.schema

include "common.thrift"
include "events.thrift"
include "leagues.thrift"
include "profile.thrift"
include "tasks.thrift"

enum TPickUpLeagueDailyRewardResult {
  success = 0,
  no_reward_to_pick_up = 1,
}

struct TLeagueStatusRequest {
  1: optional i32 standingsPlayersCount,
}

struct TLeagueStatusResponse {
  1: optional string leagueId,
  2: optional string seasonName,
  3: optional i32 endsAtSeconds,  // Unix time
  4: optional list<leagues.TLeagueCompetitionType> activeCompetitions,
  5: optional i64 trophies,
  6: optional i64 position,
  7: optional list<leagues.TLeagueStandingsPlayer> standings,
  8: optional i64 leaguePlayersCount,
}

struct TPickUpLeagueDailyRewardRequest {
  1: optional common.CarModel carForUVP,
}

struct TPickUpLeagueDailyRewardResponse {
  1: optional TPickUpLeagueDailyRewardResult result,
  2: optional profile.ServerProfile serverProfile,
}

struct TChampionshipEventStartRaceRequest {
  1: optional string eventId,
  2: optional common.CarBaseId carId,
}

struct TChampionshipEventEndRaceRequest {
  1: optional string eventId,
  2: optional double raceResult,
  3: optional list<events.TGameEventRaceGoalResult> raceGoalResults,
  4: optional tasks.TRaceTasksResult tasksResult,
  5: optional bool ignoreDailyTask,
}

struct TChampionshipEventEndRaceResponse {
  1: optional double score,
  2: optional i64 placePercentage,
  3: optional list<events.TGameEventRaceGoalProgress> raceGoalProgresses,
  4: optional profile.ServerProfile serverProfile,
  5: optional i64 place,
}
