/*
 * Does the investment work of the seasonal event, whose row is looked up in GlobalEventManager by
 * a fixed id whenever a date is needed. Progress comes from the profile's halloweenInfo, and
 * targets come from the configuration. Three calls go to the server: a check, a claim for one
 * day's task and a claim for a chain target. Each has its own in-flight mark, which drops repeated
 * requests until the reply or the error clears it. A successful reply ends by raising onUpdate,
 * after the caller of a claim has received the new profile.
 */
#include "meta/global_events/investment/halloween_invest_controller.h"

#include <algorithm>
#include <map>

#include "foundation/containers/lists.h"
#include "foundation/time/calendar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/global_events.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event_calls.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_content_unlock.h"

namespace zr {
namespace {

using DepositAnalytics = AnalyticEventContentUnlock::SpecialEvent::Global;

// The error handler of a call that has an in-flight mark.
auto ClearAndLog(bool& inProgress) {
  // The mark is captured by reference, so the handler writes to the controller's own field.
  // Without this reset, one failed call would block all later ones of its kind.
  return [&inProgress](const std::exception& error) {
    inProgress = false;
    LogError("Seasonal investment call failed: {0}", error.what());
  };
}

}  // namespace

DateTime HalloweenInvestController::GetEventStartDate() {
  if (const GlobalEventRow row = GlobalEventManager::FindEventData(GlobalEventManager::halloweenEventId))
    return GlobalEventManager::ParseScheduleDate(row->startsAt);
  LogError("Event prefab not found");
  return UnbiasedTime::Now();
}

int HalloweenInvestController::CurrentDayNum() const {
  // Tested here first, so that a missing row gives day 0 without the error that GetEventStartDate
  // logs.
  if (!GlobalEventManager::FindEventData(GlobalEventManager::halloweenEventId)) return 0;
  // Counts full spans of 24 hours since the start, not midnights: after a start at 18:00, day 1
  // begins at 18:00 on the next date.
  return int((UnbiasedTime::Now() - GetEventStartDate()) / std::chrono::days(1));
}

std::string HalloweenInvestController::GetDayByNum(int day) const {
  return ToDateText(GetEventStartDate() + std::chrono::days(day));
}

int HalloweenInvestController::GetVaziruruRequired(TaskType type) const {
  const schema::THalloweenSettings& settings = *RemotePrefabsManager::Prefabs().halloweenSettings;
  return type == TaskType::big ? settings.bigVaziruruCount : settings.smallVaziruruCount;
}

std::shared_ptr<schema::THalloweenInvestment> HalloweenInvestController::GetVaziruruInvestment(
    int day) const {
  // Investments are keyed by date text, so the day number is first turned into its date.
  return Profile::Server().halloweenInfo->investments[GetDayByNum(day)];
}

HalloweenInvestController::Chain HalloweenInvestController::GetInvestmentTask(TaskType type) const {
  return FindRecords(RemotePrefabsManager::Prefabs().halloweenInvestmentTasks,
                     &schema::THalloweenInvestmentTask::type, type);
}

int HalloweenInvestController::GetDepositCurrentCount(TaskType type) const {
  int count = 0;
  for (const auto& [date, day] : Profile::Server().halloweenInfo->investments) {
    if (const auto task = day->tasks[type])
      count += *task->completed;
    else
      LogError("HalloweenDailyTaskState not found");
  }
  return count;
}

bool HalloweenInvestController::IsTaskRewarded(const std::string& id) const {
  return Contains(*Profile::Server().halloweenInfo->investmentsRewardReceived, id);
}

bool HalloweenInvestController::HasNotification() const {
  // Filled during the search for unclaimed daily rewards, so one pass over the days serves both
  // tests.
  std::map<TaskType, int> completedDays;
  for (const auto& [date, day] : Profile::Server().halloweenInfo->investments)
    for (const auto& [type, task] : day->tasks) {
      if (task->completed && !task->rewarded) return true;
      completedDays[type] += *task->completed;
    }
  return std::ranges::any_of(*RemotePrefabsManager::Prefabs().halloweenInvestmentTasks, [&](const auto& row) {
    // A type without any day reads as 0 here, so a target of 1 is not reached. With 3 completed
    // days, a target of 3 shows the badge until its id is among the rewarded ones.
    return row->count <= completedDays[*row->type] && !IsTaskRewarded(row->id);
  });
}

void HalloweenInvestController::Check() {
  // The exchange sets the mark and returns its old value, so the first call sees false and goes
  // on, while a second one before the reply sees true and leaves.
  if (std::exchange(_checkInProgress, true)) return;
  server::HalloweenInvestCheck({})
      .OnResult(this,
                [this] {
                  LogInfo("Invest check success");
                  // Cleared before onUpdate, so that a listener can start another check at once.
                  _checkInProgress = false;
                  onUpdate.SafetyInvoke();
                })
      .OnError(this, ClearAndLog(_checkInProgress));
}

void HalloweenInvestController::RewardUpTask(const std::string& day, TaskType type, schema::CarModel model,
                                             OnRewarded onSuccess) {
  if (std::exchange(_rewardTaskInProgress, true)) return;
  DepositAnalytics::BeforePickUp();
  server::HalloweenInvestRewardTask({.day = day, .type = type, .carForUVP = model})
      .OnResult(this,
                [this, type, onSuccess](const schema::THalloweenRewardTaskResponse& reply) {
                  LogInfo("reward task::{0}", reply.code);
                  // Cleared before the code is examined, so a refused claim can be tried again.
                  _rewardTaskInProgress = false;
                  if (reply.code != schema::THalloweenRewardTaskResponseCode::ok) return;
                  // The caller gets the profile before the listeners of onUpdate run, so whatever
                  // it does with it at once is done by then. The callback is not tested and must
                  // be set.
                  onSuccess(reply.serverProfile);
                  onUpdate.SafetyInvoke();
                  DepositAnalytics::InvestmentPickUp("investment_" + ToText(type));
                })
      .OnError(this, ClearAndLog(_rewardTaskInProgress));
}

void HalloweenInvestController::RewardDownTask(const std::string& id, schema::CarModel model,
                                               OnRewarded onSuccess) {
  // This mark is separate from that of RewardUpTask, so a chain claim and a daily claim may be
  // under way together.
  if (std::exchange(_rewardInvestmentInProgress, true)) return;
  DepositAnalytics::BeforePickUp();
  server::HalloweenInvestRewardInvestment({.id = id, .carForUVP = model})
      .OnResult(this,
                [this, id, onSuccess](const schema::THalloweenRewardInvestmentResponse& reply) {
                  LogInfo("reward invest::{0}", reply.code);
                  _rewardInvestmentInProgress = false;
                  // A refusal ends here: no callback, no onUpdate and no analytics report.
                  if (reply.code != schema::THalloweenRewardInvestmentResponseCode::ok) return;
                  onSuccess(reply.serverProfile);
                  onUpdate.SafetyInvoke();
                  DepositAnalytics::InvestmentChainPickUp("investment_" + id);
                })
      .OnError(this, ClearAndLog(_rewardInvestmentInProgress));
}

}  // namespace zr
