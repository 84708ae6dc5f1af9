/*
 * Lists a season's trials with their tasks and progress, and sends claims and watched ads to the
 * server. The configuration supplies trials and tasks, the seasons manager the player's progress
 * and pass; the lists are built anew on each call, so nothing is cached here. Requests prepare the
 * analytics first, and the reply completes them through TasksServiceHelper.
 */
#include "meta/tasks/trial_tasks_service.h"

#include <algorithm>

#include "meta/seasons/seasons_manager.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/calls/league_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "services/events/economy/analytic_event_income.h"

namespace zr {

namespace {

// Serves both as a lookup and, through its null result, as a membership test.
std::shared_ptr<schema::TTaskPrefab> FindTrialTask(const std::vector<TrialTaskPrefabData>& tasks,
                                                   std::string_view id) {
  for (const TrialTaskPrefabData& task : tasks)
    if (task.taskPrefab->id == id) return task.taskPrefab;
  return nullptr;
}

}  // namespace

TrialTasksService::Trials TrialTasksService::GetAllTrialPrefab(std::string_view seasonId) {
  Trials trials = FindRecords(RemotePrefabsManager::Prefabs().seasonTrialPrefab,
                              &schema::TSeasonTrialPrefab::seasonId, seasonId);
  // Has to come before the sort, whose key dereferences the start time without a check.
  std::erase_if(trials, [](const auto& trial) {
    if (TasksServiceHelper::GetStartTimestamp(*trial)) return false;
    LogError("The trial '{0}' has no valid start: '{1}'", *trial->id, *trial->startTime);
    return true;
  });
  // Trials with the same start keep their order from the configuration.
  std::ranges::stable_sort(trials, {},
                           [](const auto& trial) { return *TasksServiceHelper::GetStartTimestamp(*trial); });
  return trials;
}

TrialTasksService::Trials TrialTasksService::GetAllCurrentTrialPrefab() {
  return SeasonsManager::IsSeasonActive()
             ? GetAllTrialPrefab(SeasonsManager::Instance()->Progress().SeasonId())
             : Trials();
}

TimeSpan TrialTasksService::CurrentNextTrialTimeSpan() {
  // The list is sorted by start, so the first trial not yet started is also the nearest. With
  // starts at 100, 200 and 300 and the clock at 150, the result is 50 seconds. Dereferencing the
  // start is sound because unreadable ones were left out.
  for (const auto& trial : GetAllCurrentTrialPrefab())
    if (!TasksServiceHelper::IsStarted(*trial))
      return std::chrono::seconds(*TasksServiceHelper::GetStartTimestamp(*trial) -
                                  UnbiasedTime::ToUnixSeconds());
  return {};
}

std::vector<TrialTaskPrefabData> TrialTasksService::GetAllTaskPrefabData(std::string_view trialId) {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  std::vector<TrialTaskPrefabData> tasks;
  // An unknown trial gives an empty list, even if task rows still refer to it.
  if (!FindRecord(prefabs.seasonTrialPrefab, &schema::TSeasonTrialPrefab::id, trialId)) return tasks;
  for (const auto& row :
       FindRecords(prefabs.seasonTrialTaskPrefab, &schema::TSeasonTrialTaskPrefab::trialId, trialId)) {
    if (auto task = TasksServiceHelper::GetTaskPrefab(row->taskId))
      tasks.push_back({task, row});
    else
      LogError("Can't find task prefab '{0}'", *row->taskId);
  }
  // The pass is asked for only while a season is active; otherwise the free tasks lead.
  const bool isPremiumFirst =
      SeasonsManager::IsSeasonActive() && SeasonsManager::Instance()->Progress().HasPremiumPass();
  // Moves the tasks whose premium flag equals isPremiumFirst to the front and keeps the order
  // within both groups. Free A, premium B, free C become B, A, C with the pass and A, C, B without
  // it.
  std::ranges::stable_partition(tasks, [&](const TrialTaskPrefabData& task) {
    return *task.trialTaskPrefab->premium == isPremiumFirst;
  });
  return tasks;
}

std::vector<std::shared_ptr<schema::TDailyTaskProgress>> TrialTasksService::GetAllTaskProgress(
    std::string_view trialId) {
  const auto trial = FindRecord(SeasonsManager::Instance()->Progress().TrialProgress(),
                                &schema::TTrialProgress::trialId, trialId);
  if (!trial) return {};
  const std::vector<TrialTaskPrefabData> tasks = GetAllTaskPrefabData(trialId);
  // Copies the list, so the erasing below leaves the profile's own list whole; the progress
  // records themselves are still shared with it.
  std::vector<std::shared_ptr<schema::TDailyTaskProgress>> progresses = trial->currentProgresses;
  // Drops progress on tasks that the trial no longer has in the configuration, so callers can find
  // a task for each entry.
  std::erase_if(progresses, [&](const auto& progress) { return !FindTrialTask(tasks, progress->id); });
  return progresses;
}

void TrialTasksService::CollectTask(const std::string& trialId, const std::string& taskId,
                                    TasksServiceHelper::OnRewards onSuccess, std::function<void()> onFail) {
  constexpr auto objective = AnalyticEventObjective::ObjectiveType::TrialTaskCompleted;
  // The searched list is a temporary, but the returned shared pointer keeps the task alive beyond
  // it.
  const auto task = FindTrialTask(GetAllTaskPrefabData(trialId), taskId);
  // A task that isn't found is reported with an empty type and a count of 0, and the claim is sent
  // all the same.
  AnalyticEventObjective::CompleteBefore(objective, task ? ToText(task->type) : std::string(),
                                         task ? CapAmount(task->parameter) : 0);
  AnalyticEventIncome::BeforeIncome();
  server::CollectTrialTask({.trialId = trialId, .taskId = taskId})
      .OnResult(this,
                [=](const schema::TGetTrialTaskRewardResponse& reply) {
                  onSuccess(TasksServiceHelper::ReportReward(objective, taskId, reply.reward));
                })
      .OnError(this, onFail);
}

void TrialTasksService::ProgressTaskAd(const std::string& trialId, int targetCount,
                                       const std::string& progressId, const std::string& progressType,
                                       const TasksServiceHelper::AdCallbacks& callbacks) {
  // Ads are reported under TrialTask, claims under TrialTaskCompleted. The request names both
  // trial and task, unlike the one for daily tasks.
  constexpr auto objective = AnalyticEventObjective::ObjectiveType::TrialTask;
  AnalyticEventObjective::CompleteBefore(objective, progressType, targetCount);
  AnalyticEventIncome::BeforeIncome();
  TasksServiceHelper::FollowAdProgress(
      this, server::ProgressTrialTaskAd({.trialId = trialId, .taskId = progressId}), objective, progressId,
      callbacks);
}

}  // namespace zr
