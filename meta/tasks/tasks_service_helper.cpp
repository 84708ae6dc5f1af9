/*
 * Shared steps of the task services: looking up a task, reading a trial's start, and turning a
 * server reply into analytics and callbacks. The services call CompleteBefore and BeforeIncome
 * before their request; ReportReward is the matching second half once a reward has arrived.
 */
#include "meta/tasks/tasks_service_helper.h"

#include "foundation/time/calendar.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/enumerations/tasks_calls.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasons.h"
#include "server/config/remote_prefabs_manager.h"
#include "services/events/economy/analytic_event_income.h"

namespace zr {

std::shared_ptr<schema::TTaskPrefab> TasksServiceHelper::GetTaskPrefab(std::string_view taskId) {
  return FindRecord(RemotePrefabsManager::Prefabs().taskPrefabs, &schema::TTaskPrefab::id, taskId);
}

std::optional<int> TasksServiceHelper::GetStartTimestamp(const schema::TSeasonTrialPrefab& trial) {
  const std::optional<DateTime> start = ParseDateTime(trial.startTime);
  return start ? std::optional(ToUnixTimestamp(*start)) : std::nullopt;
}

bool TasksServiceHelper::IsStarted(const schema::TSeasonTrialPrefab& trial) {
  const std::optional<int> start = GetStartTimestamp(trial);
  // The starting second itself counts as started; a trial whose start can't be read never does.
  return start && UnbiasedTime::ToUnixSeconds() >= *start;
}

// Splits the reward text into items once, so the analytics and the caller get the same list.
ItemList TasksServiceHelper::ReportReward(AnalyticEventObjective::ObjectiveType objective,
                                          const std::string& taskId, std::string_view reward) {
  AnalyticEventObjective::Complete(objective);
  ItemList items = DropItemsInfo::SplitRewardText(reward);
  AnalyticEventIncome::LogOnSeasonTaskReward(taskId, items);
  return items;
}

void TasksServiceHelper::FollowAdProgress(const Living* owner,
                                          const ServerCall<schema::TProgressSpecialAdResponse>& call,
                                          AnalyticEventObjective::ObjectiveType objective,
                                          const std::string& taskId, const AdCallbacks& callbacks) {
  // Holds its own copy of onFail, because the callbacks reference may not outlive this function,
  // and makes an empty one harmless for both handlers.
  auto fail = [onFail = callbacks.onFail](const std::exception* error) {
    if (onFail) onFail(error);
  };
  call.OnResult(owner,
                [=](const schema::TProgressSpecialAdResponse& reply) {
                  if (reply.code != schema::TProgressSpecialAdResponseCode::ok) return fail(nullptr);
                  // An accepted ad need not complete the task: without a reward only onSuccess
                  // runs. With one, onCompleteTask gets the items first and onSuccess follows.
                  if (reply.reward.IsSet()) {
                    const ItemList items = ReportReward(objective, taskId, reply.reward);
                    if (callbacks.onCompleteTask) callbacks.onCompleteTask(items);
                  }
                  if (callbacks.onSuccess) callbacks.onSuccess();
                })
      .OnError(owner, [fail](const std::exception& error) { fail(&error); });
}

}  // namespace zr
