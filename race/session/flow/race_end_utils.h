#pragma once

#include <optional>
#include <string>

#include "foundation/settings/race_stats_type.h"
#include "schema/enumerations/events.h"

namespace zr {

class Participant;

// Turns the state of a finished multiplayer race into the local player's result.
struct RaceEndUtils {
  struct RaceResult {
    bool isDefined = false;  // the result could be worked out
    bool isWinner = false, isDraw = false;
    bool isMvp = false;  // has the best score of the race, and that is not 0
    int position = -1;   // 1 to 8
    int score = -1;      // the points of the player's result row
  };

  struct WinningTeam {
    int team = -1;  // -1 in a draw
    bool isDraw = false;
  };

  // The participant has to be in the line-up; otherwise the result is undefined.
  static RaceResult GetPlayerRaceResult(const Participant& participant);
  // In a race cup this can be known while cars still drive. None outside team races.
  static std::optional<WinningTeam> IsWinningTeamKnown();

  static bool IsWinner(int participantTeam, int winnerTeam) { return participantTeam == winnerTeam; }
  static bool IsWinner(int position) { return position < 5; }
  static int ValidatePosition(int position);      // 8, with an error, for any outside 1 to 8
  static std::string GetPlacePostfix(int place);  // "st", "nd", "rd" or "th" in the player's language
  static RaceStatsType RaceEndTypeToStat(schema::TRaceGoalType type);
  static bool CanSpeedUpFinish();  // in a race cup only one racer is still driving
};

}  // namespace zr
