/*
 * Lists the daily tasks by joining the profile's progress with the configuration, and sends claims
 * and watched ads to the server. Both requests first prepare the analytics, because the reply is
 * reported through ReportReward, which finishes what was begun here. The outcome reaches the
 * caller only through callbacks.
 */
#include "meta/tasks/daily_tasks_service.h"

#include "foundation/time/calendar.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/log.h"
#include "schema/enumerations/tasks_calls.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/calls/league_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/economy/analytic_event_income.h"

namespace zr {

TimeSpan DailyTasksService::DailyTaskTimer() { return GetTimeToMidnight(); }

// The reference points into the current server half of the profile, which a later reply can
// replace, so don't keep it across calls.
const std::vector<std::shared_ptr<schema::TDailyTaskProgress>>& DailyTasksService::DailyTasksProgress() {
  return Profile::Server().dailyTasksState->currentProgresses;
}

std::vector<DailyTasksService::Task> DailyTasksService::GetTasks() {
  // Narrowing to the season first keeps a row with the same id from another season from being
  // matched below.
  const auto ofSeason =
      FindRecords(RemotePrefabsManager::Prefabs().dailyTasks, &schema::TDailyTaskPrefab::seasonId,
                  SeasonsManager::Instance()->Progress().SeasonId());
  std::vector<Task> tasks;
  for (const auto& progress : DailyTasksProgress()) {
    const Task task{progress, TasksServiceHelper::GetTaskPrefab(progress->id),
                    FindRecord(ofSeason, &schema::TDailyTaskPrefab::id, progress->id)};
    if (task.taskPrefab && task.dailyPrefab)
      tasks.push_back(task);
    else
      LogError("Can't find task prefab '{0}'", *progress->id);
  }
  return tasks;
}

void DailyTasksService::CollectTask(int targetCount, const std::string& progressId,
                                    const std::string& progressType,
                                    TasksServiceHelper::OnRewards onCompleteTask,
                                    std::function<void()> onFail) {
  constexpr auto objective = AnalyticEventObjective::ObjectiveType::DailyTask;
  AnalyticEventObjective::CompleteBefore(objective, progressType, targetCount);
  AnalyticEventIncome::BeforeIncome();
  // The lambda copies the strings and callbacks, since the caller's references may be gone when
  // the reply comes.
  server::CollectDailyTask(progressId)
      .OnResult(this,
                [=](const schema::TGetDailyTaskRewardResponse& reply) {
                  // A refusal and a failed call both end in onFail, without a reason. Neither
                  // callback is tested for being empty, so pass both.
                  if (reply.result != schema::TGetDailyTaskRewardResult::success) return onFail();
                  onCompleteTask(TasksServiceHelper::ReportReward(objective, progressId, reply.reward));
                })
      .OnError(this, onFail);
}

void DailyTasksService::ProgressTaskAd(int targetCount, const std::string& progressId,
                                       const std::string& progressType,
                                       const TasksServiceHelper::AdCallbacks& callbacks) {
  constexpr auto objective = AnalyticEventObjective::ObjectiveType::DailyTask;
  AnalyticEventObjective::CompleteBefore(objective, progressType, targetCount);
  AnalyticEventIncome::BeforeIncome();
  // The call names no task; progressId only labels the reward in the analytics.
  TasksServiceHelper::FollowAdProgress(this, server::ProgressDailyTaskAd(), objective, progressId, callbacks);
}

}  // namespace zr
