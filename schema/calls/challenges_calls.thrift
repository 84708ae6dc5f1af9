// Challenge races and state.

namespace * zr.schema

include "challenges.thrift"
include "common.thrift"
include "events.thrift"
include "profile.thrift"
include "tasks.thrift"

enum TDailyChallengeAutoraceResponseCode {
  ok = 0,
  no_autorace_tickets = 1,
  difficulty_not_unlocked = 2,
  invalid_race_class = 3,
  not_available = 4,
}

struct TGetDailyChallengeStateResponse {
  1: optional challenges.TDailyChallengeState state,
}

struct TDailyChallengeStartRaceRequest {
  1: optional string eventId,
  2: optional common.CarBaseId carId,
}

struct TDailyChallengeStartTutorialRaceRequest {
  1: optional string eventId,
  2: optional common.CarBaseId carId,
}

struct TDailyChallengeStartRaceResponse {
  1: optional events.TGameEventStartRaceState state,
  2: optional profile.ServerProfile partialServerProfile,
}

struct TDailyChallengeEndRaceRequest {
  1: optional string eventId,
  2: optional list<events.TGameEventRaceGoalResult> raceGoalResults,
  3: optional tasks.TRaceTasksResult tasksResult,
}

struct TDailyChallengeEndRaceResponse {
  1: optional list<events.TGameEventRaceGoalProgress> raceGoalProgresses,
  2: optional list<string> rewards,
  3: optional bool tripleReward,
  4: optional challenges.TDailyChallengeState state,
  5: optional profile.ServerProfile partialServerProfile,
}

struct TDailyChallengeAutoraceRequest {
  1: optional string eventId,
}

struct TDailyChallengeAutoraceResponse {
  1: optional TDailyChallengeAutoraceResponseCode code,
  2: optional list<string> rewards,
  3: optional profile.ServerProfile serverProfile,
  4: optional challenges.TDailyChallengeState state,
}

struct TGetWeeklyChallengeStateResponse {
  1: optional challenges.TWeeklyChallengeState state,
}

struct TWeeklyChallengeStartRaceRequest {
  1: optional string eventId,
  2: optional common.CarBaseId carId,
}

struct TWeeklyChallengeStartRaceResponse {
  1: optional events.TGameEventStartRaceState state,
  2: optional profile.ServerProfile partialServerProfile,
}

struct TWeeklyChallengeEndRaceRequest {
  1: optional string eventId,
  2: optional list<events.TGameEventRaceGoalResult> raceGoalResults,
  3: optional tasks.TRaceTasksResult tasksResult,
}

struct TWeeklyChallengeEndRaceResponse {
  1: optional list<events.TGameEventRaceGoalProgress> raceGoalProgresses,
  2: optional list<string> instantRewards,
  3: optional challenges.TWeeklyChallengeState state,
  4: optional profile.ServerProfile partialServerProfile,
  5: optional list<common.TItems> convertedInstantRewads,
}

struct TGetDailyChallengeStateRequest {}

struct TGetWeeklyChallengeStateRequest {}
