/*
 * Names the fields of a race definition for the field table and supplies defaults for its ambient
 * traffic. Nested structs such as the track location or the goal appear as one field of RaceEvent
 * and list their own parts in their own Describe. The one piece of logic is CopyFrom, which makes
 * sure that the traffic settings end up with a usable offset curve.
 */
#include "race/session/definitions/race_event.h"
#include "platform/core/log.h"

namespace zr {

void TrackLocation::Describe(FieldTable& table) {
  table.Field("sceneName", &TrackLocation::sceneName).Field("trackCodeName", &TrackLocation::trackCodeName);
}

void AIDifficulty::Describe(FieldTable& table) {
  table.Field("common", &AIDifficulty::common).Field("gate", &AIDifficulty::gate);
}

// Cars appear 120 metres ahead of the first racer and 30 metres ahead of the last.
Curve StatistSpawnSettings::CreateDefaultCurve() { return Curve({{0, 120, -160, -160}, {1, 30, 0, 0}}); }

// Replaces the whole object, so nothing of its former values survives, whether or not there is a
// source.
void StatistSpawnSettings::CopyFrom(const StatistSpawnSettings* source) {
  if (!source) LogError("StatistCarSpawner copy null settings! Set default.");
  *this = source ? *source : StatistSpawnSettings();
  // The defaults taken for a null source already contain a curve with two keys, so that case ends
  // here with a single error. An empty curve can only come from a real source.
  if (!spawnOffsetOverPositionNormalized.Keys().empty()) return;
  LogError("StatistCarSpawner copy settings with empty spawnOffset curve! Set default.");
  // Just the curve is replaced; the car, the count and the timing of the source stay.
  spawnOffsetOverPositionNormalized = CreateDefaultCurve();
}

void StatistSpawnSettings::Describe(FieldTable& table) {
  using Own = StatistSpawnSettings;
  table.Field("carId", &Own::carId).Field("countDesired", &Own::countDesired);
  table.Field("spawnRateLastToFirst", &Own::spawnRateLastToFirst).Field("startDelay", &Own::startDelay);
  table.Field("spawnOffsetOverPositionNormalized", &Own::spawnOffsetOverPositionNormalized);
}

void RaceEvent::FollowSpringSettings::Describe(FieldTable& table) {
  using Own = FollowSpringSettings;
  table.Field("usePlayerFollow", &Own::usePlayerFollow).Field("useFinishFollow", &Own::useFinishFollow);
  table.Field("desiredRaceTime", &Own::desiredRaceTime)
      .Field("desiredRaceTimeDelta", &Own::desiredRaceTimeDelta);
  table.Field("desiredFollowRatio", &Own::desiredFollowRatio);
}

// Every data member of RaceEvent is listed here. A new one stays unknown to the table until it
// gets its own entry.
void RaceEvent::Describe(FieldTable& table) {
  using Own = RaceEvent;
  table.Field("codeName", &Own::codeName).Field("raceName", &Own::raceName).Field("eventId", &Own::eventId);
  table.Field("loadingScreenName", &Own::loadingScreenName).Field("trackScreenName", &Own::trackScreenName);
  table.Field("trackLocation", &Own::trackLocation).Field("stuffing", &Own::stuffing);
  table.Field("goal", &Own::goal).Field("instantWin", &Own::instantWin);
  table.Field("recommendedRating", &Own::recommendedRating).Field("timedRace", &Own::timedRace);
  table.Field("timeLimitInSeconds", &Own::timeLimitInSeconds)
      .Field("alertTimeInSeconds", &Own::alertTimeInSeconds);
  table.Field("additionalEffects", &Own::additionalEffects);
  table.Field("withoutOpponents", &Own::withoutOpponents).Field("opponentsLimit", &Own::opponentsLimit);
  table.Field("opponentBotSettings", &Own::opponentBotSettings).Field("followSpring", &Own::followSpring);
  table.Field("aiDifficulty", &Own::aiDifficulty).Field("aiDifficultyTeammate", &Own::aiDifficultyTeammate);
  table.Field("withoutStatists", &Own::withoutStatists)
      .Field("statistSpawnSettings", &Own::statistSpawnSettings);
}

}  // namespace zr
