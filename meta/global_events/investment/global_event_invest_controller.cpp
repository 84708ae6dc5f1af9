/*
 * Answers what a player has invested in one event and sends the claims for the rewards.
 * SetEventType picks the event's rows out of the configuration once, and the getters join them
 * with the player's state in the profile. Days are numbered from the start date, and their date
 * text is the key into that state. Completed days are counted for each size, and those counts
 * decide which chain targets are reached. The reply handlers take copies of what they need and no
 * pointer to the controller, so they don't touch its members.
 */
#include "meta/global_events/investment/global_event_invest_controller.h"

#include <algorithm>

#include "foundation/time/calendar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "platform/core/log.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/global_events.h"
#include "schema/find_record.h"
#include "schema/types/economy.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_content_unlock.h"

namespace zr {
namespace {

using InvestmentAnalytics = AnalyticEventContentUnlock::SpecialEvent::Global;
using schema::TGEInvestmentTask;

void LogInvestmentFailure(const std::exception& error) {
  LogError("Investment call failed: {0}", error.what());
}

}  // namespace

// The same text is the id of the daily rows, the key in a day's tasks, the link from a chain row
// to its size and the task name in a claim, so changing it here alone breaks all of these lookups.
std::string GlobalEventInvestController::InvestTypeToId(InvestTypes type) {
  return type == InvestTypes::Big ? "daily_big" : "daily_small";
}

void GlobalEventInvestController::Update() {
  if (!_globalEventPrefab) LogError("TGlobalEvent prefab for Invest not found");
}

void GlobalEventInvestController::SetEventType(GlobalEventRow event) {
  using enum schema::TGEInvestmentTaskType;
  // Must come before the filters, which read the event id from the member; the parameter is empty
  // after the move.
  _globalEventPrefab = std::move(event);
  const Rows ofEvent = FindRecords(RemotePrefabsManager::Prefabs().globalEventsInvestmentTasks,
                                   &TGEInvestmentTask::event, *_globalEventPrefab->eventId);
  // Daily rows are split by size through their id. Chain rows stay in one list and are split on
  // request through dailyTaskId.
  const Rows daily = FindRecords(ofEvent, &TGEInvestmentTask::type, DailyVaziruru);
  _dailyVaziruruBigTaskPrefabs = FindRecords(daily, &TGEInvestmentTask::id, InvestTypeToId(InvestTypes::Big));
  _dailyVaziruruSmallTaskPrefabs =
      FindRecords(daily, &TGEInvestmentTask::id, InvestTypeToId(InvestTypes::Small));
  _multiDailyTaskPrefabs = FindRecords(ofEvent, &TGEInvestmentTask::type, MultiDailyTasks);
}

bool GlobalEventInvestController::HasNotification() const {
  // Compares counts, not ids: with three chain targets reached and two rewards taken, 2 < 3 shows
  // the badge.
  if (int(GetRewardedInvestmentTasks().size()) < GetCompletedTasksCount()) return true;
  const auto state = PlayerState();
  if (!state) return false;
  // Otherwise a single completed daily task with its reward still to take is enough, on whatever
  // day it lies.
  for (const auto& [date, day] : state->investments)
    for (const InvestTypes type : {InvestTypes::Big, InvestTypes::Small})
      if (const auto task = day->tasks[InvestTypeToId(type)]; task && task->completed && !task->rewardTaken)
        return true;
  return false;
}

DateTime GlobalEventInvestController::GetEventStartDate() const {
  if (_globalEventPrefab) return GlobalEventManager::ParseScheduleDate(_globalEventPrefab->startsAt);
  LogError("Event prefab not found");
  return UnbiasedTime::Now();
}

int GlobalEventInvestController::CurrentDayNum() const {
  if (!_globalEventPrefab) return 0;
  // Both times are cut to the start of their day, so the number changes at midnight: a start on
  // the 1st at 18:00 gives day 1 on the 2nd at 09:00, after only 15 hours. Before the start the
  // result is held at 0.
  return std::max(
      int((StartOfDay(UnbiasedTime::Now()) - StartOfDay(GetEventStartDate())) / std::chrono::days(1)), 0);
}

std::string GlobalEventInvestController::GetDayByNum(int day) const {
  // This text must match the keys of the investments in the profile. Day 2 of an event that starts
  // on 30 October falls on 1 November.
  return ToDateText(GetEventStartDate() + std::chrono::days(day));
}

std::shared_ptr<schema::TPlayerEventState> GlobalEventInvestController::PlayerState() const {
  return _globalEventPrefab ? Profile::Server().geState[*_globalEventPrefab->eventId] : nullptr;
}

std::shared_ptr<schema::TInvestmentDailyState> GlobalEventInvestController::GetVaziruruInvestmentState(
    int day) const {
  if (!_globalEventPrefab) return nullptr;
  // The result can still be null here, when the state has no entry for that day.
  if (const auto state = PlayerState()) return state->investments[GetDayByNum(day)];
  // Only a warning: an event that has just begun has no state before the next reply of the server.
  const schema::GlobalEvent id = _globalEventPrefab->eventId;
  // Tells an entry that exists but is null from one that is absent.
  LogWarning(Profile::Server().geState->contains(id) ? "TPlayerEventState is null for event::{0}"
                                                     : "TPlayerEventState not found for event::{0}",
             id);
  return nullptr;
}

const GlobalEventInvestController::Rows& GlobalEventInvestController::GetDailyInvestmentPrefabs(
    InvestTypes type) const {
  return type == InvestTypes::Big ? _dailyVaziruruBigTaskPrefabs : _dailyVaziruruSmallTaskPrefabs;
}

// Returns a copy, and a task neither completed nor rewarded when the day or the task is absent, so
// callers need no null check.
schema::TInvestmentDailyTask GlobalEventInvestController::GetDailyInvestmentState(InvestTypes type,
                                                                                  int day) const {
  if (const auto state = GetVaziruruInvestmentState(day)) {
    const std::string id = InvestTypeToId(type);
    if (!state->tasks.IsSet())
      LogError("TInvestmentDailyState.Tasks is null, for id::{0}::day::{1}", id, day);
    if (const auto task = state->tasks[id]) return *task;
  }
  return {.completed = false, .rewardTaken = false};
}

GlobalEventInvestController::Rows GlobalEventInvestController::GetInvestmentTaskPrefabs(
    InvestTypes type) const {
  return GetInvestmentTaskPrefabs(InvestTypeToId(type));
}

GlobalEventInvestController::Rows GlobalEventInvestController::GetInvestmentTaskPrefabs(
    const std::string& dailyTaskId) const {
  Rows rows = FindRecords(_multiDailyTaskPrefabs, &TGEInvestmentTask::dailyTaskId, dailyTaskId);
  // Sorted by ascending count, because GetCompletedTasksCount looks only at the first rows. Rows
  // with equal counts keep their order from the configuration.
  std::ranges::stable_sort(rows, {}, [](const auto& row) { return *row->count; });
  return rows;
}

int GlobalEventInvestController::GetInvestmentTaskCount(InvestTypes type) const {
  if (!PlayerState()) return 0;  // The badge polls this, and must not fill the log.
  int count = 0;
  // The number of big daily rows sets how many days are looked at, for the small size as well.
  for (int day = 0; day < std::ssize(_dailyVaziruruBigTaskPrefabs); ++day) {
    const auto state = GetVaziruruInvestmentState(day);
    // A day without an entry adds nothing, and later days are still counted.
    if (!state) continue;
    if (!state->tasks.IsSet())
      LogError("TInvestmentDailyState.Tasks is null for invest type::{0}::day::{1}", type, day);
    if (const auto task = state->tasks[InvestTypeToId(type)]; task && task->completed) ++count;
  }
  return count;
}

int GlobalEventInvestController::GetCompletedTasksCount() const {
  int reached = 0;
  for (const InvestTypes type : {InvestTypes::Big, InvestTypes::Small}) {
    const int days = GetInvestmentTaskCount(type);
    const Rows rows = GetInvestmentTaskPrefabs(type);
    // Each comparison adds 1 or 0: with 5 completed days and targets of 3 and 7, only the first
    // counts. The minimum guards against a chain with fewer rows than chainTargetsPerSize; rows
    // beyond that number are ignored.
    for (size_t i = 0; i < std::min(rows.size(), chainTargetsPerSize); ++i) reached += days >= rows[i]->count;
  }
  return reached;
}

std::vector<std::string> GlobalEventInvestController::GetRewardedInvestmentTasks() const {
  const auto state = PlayerState();
  // Without a state the list is empty, which HasNotification counts as no reward taken.
  return state ? *state->investmentRewards : std::vector<std::string>();
}

std::shared_ptr<schema::ShopItem> GlobalEventInvestController::GetShopItem() const {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();  // all events share the first row's pack
  if (prefabs.globalEventsInvestmentTasks.empty()) return nullptr;
  return FindRecord(prefabs.goldPacks, &schema::ShopItem::id,
                    *prefabs.globalEventsInvestmentTasks[0]->shopItemId);
}

void GlobalEventInvestController::Check(std::function<void()> onSuccess) {
  const schema::GlobalEvent id = _globalEventPrefab->eventId;
  server::GECheckInvestment({.event = id})
      .OnResult([id, onSuccess](const schema::TGECheckInvestmentResponse& reply) {
        // Success is reported only if the returned profile knows the event; otherwise the reply is
        // logged and the callback is not run.
        if (!reply.serverProfile->geState->contains(id))
          return LogError("TPlayerEventState not found for event::{0}", id);
        if (onSuccess) onSuccess();
      })
      .OnError(LogInvestmentFailure);
}

void GlobalEventInvestController::RewardDailyTask(InvestTypes type, const std::string& date,
                                                  schema::CarModel model, std::function<void()> onSuccess) {
  const std::string id = InvestTypeToId(type);
  InvestmentAnalytics::BeforePickUp();
  server::GEInvestmentDailyTaskReward(
      {.event = _globalEventPrefab->eventId, .task = id, .date = date, .carForUVP = model})
      .OnResult([id, onSuccess](const schema::TGEInvestmentDailyTaskRewardResponse& reply) {
        if (reply.code != schema::TGEInvestmentTaskRewardResponseCode::ok) return;
        // The new profile is put in place before the callback, so a screen that refreshes there
        // already reads the reward as taken.
        Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
        if (onSuccess) onSuccess();
        InvestmentAnalytics::InvestmentPickUp("investment_" + id);
      })
      .OnError(LogInvestmentFailure);
}

void GlobalEventInvestController::RewardTask(const std::string& id, schema::CarModel model,
                                             OnChainRewarded onSuccess) {
  InvestmentAnalytics::BeforePickUp();
  server::GEInvestmentReward({.event = _globalEventPrefab->eventId, .task = id, .carForUVP = model})
      .OnResult([id, onSuccess](const schema::TGEInvestmentRewardResponse& reply) {
        if (reply.code != schema::TGEInvestmentTaskRewardResponseCode::ok) return;
        // Unlike RewardDailyTask, this leaves the profile to the caller and hands over the
        // analytics report as the completion step, so the report waits until the caller runs it.
        // The callback is called without a test and must not be empty.
        onSuccess(reply.serverProfile,
                  [id] { InvestmentAnalytics::InvestmentChainPickUp("investment_" + id); });
      })
      .OnError(LogInvestmentFailure);
}

}  // namespace zr
