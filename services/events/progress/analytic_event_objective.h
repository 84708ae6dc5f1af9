#pragma once

#include <string>

#include "services/analytics/base_analytic_event.h"

namespace zr {

// Sends "objective_completed". A feature calls CompleteBefore when the player asks to claim, and Complete when the claim
// has succeeded. Objectives of different types can be pending at the same time.
class AnalyticEventObjective : public BaseAnalyticEvent<AnalyticEventObjective> {
 public:
  // clang-format off
  // The members' names are the texts of "objective_type".
  enum class ObjectiveType {
    Achievement, DailyTask, Collection, Synergy, DailyReward, ChallengeFirstOpen, ChallengeTask, CollectionCar,
    CollectionSkin, CollectionCarSet, CoilerLevelUp, AchievementCoiler, AchievementExplorer, AchievementCommon,
    NUTTaskCompleted, NUTPointsAchieved, TrialTaskCompleted, TrialTask, Chapter_Task_Completed,
  };
  // clang-format on

  // An empty id is left out of the event.
  static void CompleteBefore(ObjectiveType type, const std::string& id = {}, int parameter = 0);
  static void Complete(ObjectiveType type);

  // These add to the pending event of the type.
  static void UpdateEventParamsFrom(ObjectiveType type, const Json::Object& fields);
  static void FillParamsBasedOnRewardId(ObjectiveType type, const std::string& rewardId);
};

}  // namespace zr
