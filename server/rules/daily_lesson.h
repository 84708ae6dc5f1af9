#pragma once

#include <string>

#include "foundation/containers/lists.h"
#include "schema/types/profile.h"

namespace zr {

inline const std::string wonDailyLesson = "daily_challenge_lesson";  // among what a player gets once

// The race of the daily challenge's lesson costs no tickets until the player has won it.
inline bool IsDailyLessonFree(const schema::ServerProfile& player) {
  return !Contains(*player.achievementRewardReceived, wonDailyLesson);
}

}  // namespace zr
