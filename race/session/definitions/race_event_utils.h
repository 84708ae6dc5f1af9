#pragma once

#include <string>

#include "race/session/definitions/race_event.h"

namespace zr {

namespace schema {
struct TCampaignRacePrefab;
struct TGameEventPrefab;
struct TGameEventRaceGoal;
}  // namespace schema

// Builds race definitions from the records of the server's configuration.
struct RaceEventUtils {
  // `eventId` is that of the active game event, weekly challenge or daily-challenge race.
  static RaceEventPtr GenerateRaceEvent(const std::string& eventId, const schema::TGameEventPrefab& record);
  static RaceEventPtr GenerateDailyChallengeRaceEvent(const std::string& raceId,
                                                      const schema::TGameEventPrefab& record) {
    return GenerateRaceEvent(raceId, record);
  }
  static RaceEventPtr GenerateCampaignRaceEvent(const schema::TCampaignRacePrefab& record);

  static float NeedOf(const schema::TGameEventRaceGoal& goal);
  // For a progress that the server reported. A goal type that can't be judged so logs an error and is not reached.
  static bool IsRaceGoalReached(const RaceGoal& goal, double progress);
};

}  // namespace zr
