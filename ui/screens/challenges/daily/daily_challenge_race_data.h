#pragma once

#include "schema/types/enumerations.h"

namespace zr {

struct ActiveDailyChallengeRace;

// Names a race of the daily challenge in a way that outlasts the day's table. As a deep link's context it selects that
// race on the challenge's screen.
struct DailyChallengeRaceData {
  schema::CarClass carClass = schema::CarClass::None;
  schema::DailyChallengeDifficulty difficulty = schema::DailyChallengeDifficulty::None;

  void Set(const ActiveDailyChallengeRace* race);  // null: none
};

struct DailyChallengeStartRaceData {
  DailyChallengeRaceData data;
  bool tryShowDifficultyUnlockAnim = false;  // from the start until the next repaint
};

}  // namespace zr
