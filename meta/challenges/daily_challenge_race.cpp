/*
 * Carries one race of the daily challenge through its server calls in three variants: driven,
 * lesson, and completed without driving. The waiting and reporting steps come from ChallengeRace;
 * the code here supplies the call, the event id and what to do with the reply. Replies to an end
 * are kept on the shared race object, where the result screens find them. A state that comes with
 * such a reply goes to the manager's UpdateProgress, which leaves the table in place.
 */
#include "meta/challenges/daily_challenge_race.h"

#include "meta/challenges/daily_challenge_manager.h"
#include "race/session/definitions/race_event_utils.h"
#include "schema/enumerations/achievements.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events.h"
#include "schema/types/profile.h"
#include "server/calls/race_calls.h"
#include "server/cars/car_info.h"
#include "server/profile/profile.h"
#include "server/rules/daily_lesson.h"

namespace zr {

DailyChallengeRaceNormal::DailyChallengeRaceNormal(DailyRacePtr race)
    : ChallengeRace({"[DailyChallenges]", "daily", "Daily"}), _currentRace(std::move(race)) {}

int DailyChallengeRaceNormal::CostInTickets() const { return *_currentRace->gameEventPrefab->costInTickets; }

// Asked of the manager anew each time, so a race kept from an earlier day drops out by itself.
// With Racing as the day's class, a Muscle race gives false; with None, any class gives true.
bool DailyChallengeRaceNormal::IsOnOffer() const {
  return DailyChallengeManager::Instance()->IsOnOffer(_currentRace->Class());
}

void DailyChallengeRaceNormal::StartRace() { AwaitStart(server::DailyChallengeStartRace, _currentRace->id); }

void DailyChallengeRaceNormal::StartRaceInternal() {
  const schema::TGameEventPrefab& record = *_currentRace->gameEventPrefab;
  Launch(RaceEventUtils::GenerateDailyChallengeRaceEvent(_currentRace->id, record),
         schema::TRaceMode::DailyChallenge, record.nameInGame);
}

void DailyChallengeRaceNormal::Restart(std::function<void()> onRestart) {
  AwaitRestart(server::DailyChallengeStartRace, _currentRace->id, std::move(onRestart));
}

void DailyChallengeRaceNormal::EndRace(std::function<void()> onResult) {
  BeginEnd(std::move(onResult));
  // A cheat has to pass the class's rule too.
  schema::CarBaseId car =
      _cheatWinResult ? CarInfo::GetFirstCarBaseId(_currentRace->Class()) : schema::CarBaseId::None;
  // Reached without a cheat, and also when a cheat finds no car of the class.
  if (car == schema::CarBaseId::None) car = SelectedCarBaseId();
  auto results = GameEventGoalsHelper::GenerateGoalResults(_currentRace->goals, car, _cheatWinResult);
  Report(server::DailyChallengeEndRace, {.eventId = _currentRace->id, .raceGoalResults = std::move(results)},
         [this](const schema::TDailyChallengeEndRaceResponse& reply) {
           // Copied, because the reply is only lent to this callback while the screens read it
           // later.
           _currentRace->resultResponse = std::make_shared<schema::TDailyChallengeEndRaceResponse>(reply);
           if (reply.state) DailyChallengeManager::Instance()->UpdateProgress(reply.state);
         });
}

void DailyChallengeRaceTutorial::StartRace() {
  // A started lesson also fetches the whole state again, which makes a new table. This race holds
  // its own pointer to its row, so it outlives the old table. Restart passes the bare call and
  // fetches nothing.
  const auto start = [this](schema::TDailyChallengeStartTutorialRaceRequest request) {
    return server::DailyChallengeStartTutorialRace(std::move(request)).OnResult(this, [] {
      DailyChallengeManager::Instance()->GetStateFromServer();
    });
  };
  AwaitStart(start, _currentRace->id);
}

void DailyChallengeRaceTutorial::Restart(std::function<void()> onRestart) {
  AwaitRestart(server::DailyChallengeStartTutorialRace, _currentRace->id, std::move(onRestart));
}

int DailyChallengeRaceTutorial::CostInTickets() const {
  return IsDailyLessonFree(Profile::Server()) ? 0 : DailyChallengeRaceNormal::CostInTickets();
}

void DailyChallengeRaceAuto::EndRace(std::function<void()> onResult) {
  BeginEnd(std::move(onResult));
  server::DailyChallengeEndAutoRace({.eventId = _currentRace->id})
      .OnResult(this,
                [this](const schema::TDailyChallengeAutoraceResponse& reply) {
                  _currentRace->autoResultResponse =
                      std::make_shared<schema::TDailyChallengeAutoraceResponse>(reply);
                  // The progress is updated before the callback runs, so a screen that refreshes
                  // in it already sees the new limits.
                  if (reply.state) DailyChallengeManager::Instance()->UpdateProgress(reply.state);
                  InvokeOnce(_onEndRaceResult);
                })
      .OnError(this, [this](const std::exception& error) {
        if (RefusalOf(error))
          LogError("[DailyChallengeRaceAuto] End race request failed!{0}", RefusalDetails(error));
        // Dropped without being called: a failed request must not look like a completed race. Only
        // a refusal is logged here.
        _onEndRaceResult = {};
      });
}

}  // namespace zr
