// Game event races and state.

namespace * zr.schema

include "common.thrift"
include "events.thrift"
include "leagues.thrift"
include "profile.thrift"
include "tasks.thrift"

enum TMarkEventViewedCode {
  ok = 0,
  already_viewed = 1,
  event_not_available = 2,
}

struct TGameEventStartRaceRequest {
  1: optional string eventId,
  2: optional common.CarBaseId carId,
}

struct TGameEventStartRaceResponse {
  1: optional events.TGameEventStartRaceState state,
  2: optional profile.ServerProfile serverProfile,
}

struct TGameEventEndRaceRequest {
  1: optional string eventId,
  2: optional list<events.TGameEventRaceGoalResult> raceGoalResults,
  3: optional tasks.TRaceTasksResult tasksResult,
  4: optional bool ignoreDailyTask,
}

struct TGameEventEndRaceResponse {
  1: optional list<events.TGameEventRaceGoalProgress> raceGoalProgresses,
  2: optional profile.ServerProfile serverProfile,
}

struct TMarkEventViewedRequest {
  1: optional string eventId,
}

struct TMarkEventViewedResponse {
  1: optional TMarkEventViewedCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional list<events.TGameEvent> activeAndUpcomingEvents,
  4: optional list<leagues.TChampionshipEvent> activeAndUpcomingChampionshipEvents,
}

struct TGetEventsStateResponse {
  1: optional list<events.TGameEvent> activeAndUpcomingEvents,
  2: optional list<leagues.TChampionshipEvent> activeAndUpcomingChampionshipEvents,
  3: optional profile.ServerProfile serverProfile,
}
