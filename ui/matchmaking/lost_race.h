#pragma once

#include <cstdint>
#include <optional>

#include "platform/scene/routine.h"
#include "ui/screens/league_results/standings/league_race_report.h"

namespace zr {

// A league race whose connection was lost. It goes on with the AI in the player's car, and its reward comes by mail. Once
// that is there and the player is in the garage, he is told how it ended, unless he has seen its result, and gets the
// reward. Until this game has run a league race, one may be left of an earlier run that was closed or killed. A lost game
// server leads to the start scene, which closes the result of a race.
class LostRace : public Living {
 public:
  LostRace();

  // Once the race is joined. It may be over long before a game that has stood still notices its loss.
  void IgnoreEarlierReports();
  void Await() { _isAwaited = true; }
  bool IsAwaited() const { return _isAwaited || _notice.IsRunning(); }
  void LookForReport();

 private:
  bool _isAwaited = true;
  int32_t _earliestReport = 0;              // Unix seconds: older ones are of other races
  Routine _notice;                          // waits for the garage
  std::optional<LeagueRaceReport> _reward;  // ends with the connection to the game server
};

}  // namespace zr
