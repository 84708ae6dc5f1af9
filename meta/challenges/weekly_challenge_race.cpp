/*
 * Plays one race of the weekly challenge against the server: it asks for the start, launches the
 * race from its prefab, and at the end reports the goal results. The reply is stored in the race
 * itself and its state is handed to WeeklyChallengeManager.
 */
#include "meta/challenges/weekly_challenge_race.h"

#include "meta/challenges/weekly_challenge_manager.h"
#include "race/session/definitions/race_event_utils.h"
#include "schema/enumerations/achievements.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events.h"
#include "schema/types/profile.h"
#include "server/calls/race_calls.h"

namespace zr {

WeeklyChallengeRaceNormal::WeeklyChallengeRaceNormal(GameEventPtr race)
    : ChallengeRace({"[WeeklyChallenges]", "weekly", "Weekly"}), _currentRace(std::move(race)) {}

void WeeklyChallengeRaceNormal::StartRace() {
  // Sends the request only; building and launching the race is left to StartRaceInternal.
  AwaitStart(server::WeeklyChallengeStartRace, _currentRace->Id());
}

void WeeklyChallengeRaceNormal::StartRaceInternal() {
  const schema::TGameEventPrefab& record = *_currentRace->EventPrefab();
  Launch(RaceEventUtils::GenerateRaceEvent(_currentRace->Id(), record), schema::TRaceMode::Event,
         record.nameInGame);
}

void WeeklyChallengeRaceNormal::Restart(std::function<void()> onRestart) {
  // A restart makes the same server call with the same event id as a first start.
  AwaitRestart(server::WeeklyChallengeStartRace, _currentRace->Id(), std::move(onRestart));
}

void WeeklyChallengeRaceNormal::EndRace(std::function<void()> onResult) {
  BeginEnd(std::move(onResult));
  auto results =
      GameEventGoalsHelper::GenerateGoalResults(_currentRace->Goals(), SelectedCarBaseId(), _cheatWinResult);
  Report(server::WeeklyChallengeEndRace,
         {.eventId = _currentRace->Id(), .raceGoalResults = std::move(results)},
         [this](const schema::TWeeklyChallengeEndRaceResponse& reply) {
           // The reply is copied so that the result outlives this callback. It goes to the race
           // that was driven, which may no longer be today's once UpdateProgress has built a new
           // one.
           _currentRace->SetResultResponse(std::make_shared<schema::TWeeklyChallengeEndRaceResponse>(reply));
           WeeklyChallengeManager::Instance()->UpdateProgress(reply.state);
         });
}

}  // namespace zr
