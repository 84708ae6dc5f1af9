/*
 * Keeps the number of daily tasks worth the player's attention up to date. A successful
 * synchronisation asks the server for the task state, and a profile update leads to a recount, so
 * the request itself never touches the number.
 */
#include "meta/tasks/daily_tasks_manager.h"

#include <algorithm>

#include "meta/tasks/daily_tasks_service.h"
#include "schema/types/sync.h"
#include "server/calls/league_calls.h"
#include "server/facade/call_outcome.h"
#include "server/profile/profile.h"
#include "services/ads/ads_manager.h"

namespace zr {

template struct Registered<DailyTasksManager>;

void DailyTasksManager::LateInit() {
  Profile::onProfileUpdate.Add(this, &DailyTasksManager::OnUpdateProfile);
  NetworkServiceManager::Instance()->onSyncSuccess.Add(this, [] { UpdateDailyTasksState(); });
}

void DailyTasksManager::OnUpdateProfile() {
  const int count = GetDailyTaskRewardToCollectCount();
  // The new count is stored before the event goes out, so listeners that read it back see the
  // current value; an equal count stays silent.
  if (std::exchange(_tasksNotificationsCount, count) != count) onNotificationsCountUpdated.SafetyInvoke();
}

int DailyTasksManager::GetDailyTaskRewardToCollectCount() {
  return int(std::ranges::count_if(DailyTasksService::DailyTasksProgress(), [](const auto& task) {
    // A completed task counts until it is rewarded, an ad task only while it is incomplete and an
    // ad can be shown.
    return task->completed ? !task->rewarded
                           : TasksServiceHelper::IsAdvertisingTask(task->type) && CanShowAd();
  }));
}

bool DailyTasksManager::CanShowAd() {
  constexpr auto use = AdsManager::ShowFor::DailyTaskSeason;
  return AdsManager::GetRemainingAttempts(use) > 0 || AdsManager::TimeToAdsRefresh(use) == 0;
}

// The reply replaces the profile's server half, which updates the count.
void DailyTasksManager::UpdateDailyTasksState() { server::GetDailyTaskState(); }

Routine DailyTasksManager::UpdateDailyTaskAsync() {
  const auto state = OutcomeOf(server::GetDailyTaskState());
  co_await For(state);
}

}  // namespace zr
