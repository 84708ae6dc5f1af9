#pragma once

#include <memory>
#include <string>
#include <vector>

#include "race/session/definitions/race_goal.h"

namespace zr::schema {
struct TGameEventPrefab;
struct TGameEventRaceGoal;
struct TGameEventRaceGoalProgress;
struct TGameEventRaceGoalResult;
}  // namespace zr::schema

namespace zr {

// One goal of a game event, or of a daily or weekly challenge race.
struct ActiveGameEventGoal {
  std::string id;
  RaceGoal raceGoal;
  std::vector<std::string> rewards;
  int rewardLimit = 1;     // how often it pays
  int rewardReceived = 0;  // how often it has
  int weeklyChallengePoints = 0;

  bool HasRewardsLeft() const { return rewardReceived < rewardLimit; }
};

using ActiveGameEventGoals = std::vector<ActiveGameEventGoal>;
using GoalProgressList = std::vector<std::shared_ptr<schema::TGameEventRaceGoalProgress>>;

// Measures such goals in the running race, and reads what the server made of the report.
struct GameEventGoalsHelper {
  static bool IsAnyGoalReached(const ActiveGameEventGoals& goals);

  // The report. A developer's cheat win leaves the values out.
  static std::vector<std::shared_ptr<schema::TGameEventRaceGoalResult>> GenerateGoalResults(
      const ActiveGameEventGoals& goals, schema::CarBaseId car, bool cheatWin = false);

  // A progress that belongs to none of the goals doesn't count.
  static bool IsRaceGoalProgressCompleted(const ActiveGameEventGoals& goals,
                                          const schema::TGameEventRaceGoalProgress& progress);
  static bool IsAnyCompleted(const ActiveGameEventGoals& goals, const GoalProgressList& progresses);

  // The HUD's bar for a row of goals of one type, from the easiest to the hardest: about 0 to 1, and not clamped.
  static float GetMainGoalProgress(schema::TRaceGoalType type, const RaceGoal& firstGoal,
                                   const RaceGoal& lastGoal);
};

}  // namespace zr
