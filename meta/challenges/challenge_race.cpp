/*
 * Keeps the event of the launched challenge race and the callback that waits for its result.
 */
#include "meta/challenges/challenge_race.h"

#include "race/session/flow/race_end_controller.h"

namespace zr {

bool ChallengeRace::IsSelectedRace() const {
  // Without the first test, two null events would count as a match.
  return _currentRaceEvent && _currentRaceEvent == RaceEndController::TargetRaceEvent();
}

void ChallengeRace::Launch(std::shared_ptr<RaceEvent> race, schema::TRaceMode mode,
                           std::string_view nameInGame) {
  _currentRaceEvent = std::move(race);
  LogInfo("---> Try to start {0} challenge race {1}", _names.lower, nameInGame);
  StartLocalRace(_currentRaceEvent, mode);
  // A cheated win must not carry over into this race.
  _cheatWinResult = false;
}

void ChallengeRace::BeginEnd(std::function<void()> onResult) {
  LogInfo("==== {0} EndRace here! =====", _names.tag);
  _onEndRaceResult = std::move(onResult);
}

}  // namespace zr
