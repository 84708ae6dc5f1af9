/*
 * Follows a race frame by frame through IsOver() and keeps the verdict for Conclude(), which
 * prints the last standings and then throws the failure or, if there is none, the number of logged
 * errors. A log listener counts those errors from construction to destruction.
 */
#include "app/race_referee.h"

#include <cstdio>
#include <stdexcept>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/standings/race_leader_board.h"
#include "race/session/standings/standings_text.h"

namespace zr {

RaceReferee::RaceReferee()
    : _logListener(
          AddLogListener([this](LogLevel level, std::string_view) { _errors += level == LogLevel::Error; })) {
}

RaceReferee::~RaceReferee() { RemoveLogListener(_logListener); }

bool RaceReferee::IsOver() {
  constexpr double waitForOthers = 20;  // seconds after the player's result
  if (Time::Now() > RaceEndController::maxSessionTime) {
    _failure = Format("The race didn't end within {0} seconds", RaceEndController::maxSessionTime);
    return true;
  }
  // No race means still loading before the first one was seen, and the end after it.
  if (!Race::Instance()) return _hasBegun;
  _hasBegun = true;
  // The stamp moves along until the player's finish: if that comes at 100 s, the others have until
  // 120 s.
  if (RaceEndController::IsRaceActive() || !PlayerContext::Player().isRaceEnded) {
    _finishedAt = Time::Now();
    return false;
  }
  _failure.clear();
  _standings = StandingsText();
  return RaceLeaderBoard::Current()->AllTeamsFinished() || Time::Now() > _finishedAt + waitForOthers;
}

void RaceReferee::Conclude() const {
  std::fputs(_standings.c_str(), stdout);
  if (!_failure.empty()) throw std::runtime_error(_failure);
  if (_errors > 0) throw std::runtime_error(Format("The race logged {0} errors", _errors.load()));
}

}  // namespace zr
