/*
 * Chooses by goal type how a measured value is compared with the need; types without a case of
 * their own must reach it.
 */
#include "server/rules/race_goals.h"

namespace zr {

bool IsRaceGoalReached(schema::TRaceGoalType type, double need, double value) {
  using enum schema::TRaceGoalType;
  switch (type) {
    case None:
    case TutorialRace:
    case LastCoilerStandingGates:
    case RaceCup: return false;
    case FinishFirst: return value == 1;
    case FinishTopNth:
    // With a need of 3, places 1 to 3 pass and 0 doesn't.
    case TimeTrial: return value > 0 && value <= need;
    case TakedownAvoid: return value == 0;
    default: return value >= need;
  }
}

}  // namespace zr
