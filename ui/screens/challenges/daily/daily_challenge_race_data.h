#pragma once

#include "schema/enumerations/challenges.h"
#include "schema/enumerations/common.h"

namespace zr {

class ActiveDailyChallengeCarClass;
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
  // From the start of the hardest race that the player may drive in its class until the next repaint.
  bool tryShowDifficultyUnlockAnim = false;

  bool HasUnlockedNext(const ActiveDailyChallengeCarClass& races) const;  // by a win
};

}  // namespace zr
