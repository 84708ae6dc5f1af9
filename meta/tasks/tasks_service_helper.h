#pragma once

#include <exception>
#include <functional>
#include <optional>
#include <string>

#include "schema/types/tasks.h"
#include "schema/types/tasks_calls.h"
#include "server/facade/server_call.h"
#include "server/rules/currencies.h"
#include "services/events/progress/analytic_event_objective.h"

namespace zr::schema {
struct TSeasonTrialPrefab;
}

namespace zr {

// What daily tasks, trial tasks and the tasks of new players have in common.
struct TasksServiceHelper {
  using OnRewards = std::function<void(const ItemList&)>;
  using OnFail = std::function<void(const std::exception*)>;  // null: the server answered, but refused

  // What becomes of an ad that was watched for a task. Any of them may be empty.
  struct AdCallbacks {
    OnRewards onCompleteTask;  // the ad has completed the task, and these are its rewards
    std::function<void()> onSuccess;
    OnFail onFail;
  };

  static bool IsAdvertisingTask(schema::TDailyTaskType type) {
    return type == schema::TDailyTaskType::special_ad;
  }
  static bool AwaitsCollection(const schema::TDailyTaskProgress& task) {
    return task.completed && !task.rewarded;
  }
  // Null when there is none.
  static std::shared_ptr<schema::TTaskPrefab> GetTaskPrefab(std::string_view taskId);

  // Null for a malformed time.
  static std::optional<int> GetStartTimestamp(const schema::TSeasonTrialPrefab& trial);
  static bool IsStarted(const schema::TSeasonTrialPrefab& trial);

  // Tells the analytics about the reward that a season's task has granted, and gives its items.
  static ItemList ReportReward(AnalyticEventObjective::ObjectiveType objective, const std::string& taskId,
                               std::string_view reward);
  static void FollowAdProgress(const Living* owner,
                               const ServerCall<schema::TProgressSpecialAdResponse>& call,
                               AnalyticEventObjective::ObjectiveType objective, const std::string& taskId,
                               const AdCallbacks& callbacks);
};

}  // namespace zr
