/*
 * Runs the new player's programme of daily tasks: it fetches the state from the server, works out
 * the days, lists tasks and point rewards, and claims them. The state lies in the server half of
 * the profile, while what the player has seen and taken is noted in the client half. After a fetch
 * the activity checker waits for the end of the day and fetches again, as long as tasks are
 * available. The completion checker listens for new states and profile updates and announces
 * finished tasks.
 */
#include "meta/new_user_tasks/new_user_tasks_manager.h"

#include <algorithm>
#include <cmath>

#include "foundation/containers/lists.h"
#include "foundation/time/calendar.h"
#include "meta/features/features_locker.h"
#include "meta/registry/backend_activity_end_checker.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/tasks/tasks_service_helper.h"
#include "platform/core/log.h"
#include "schema/enumerations/tasks_calls.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/calls/league_calls.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/upward/car_unpacking.h"
#include "server/upward/reward_screens.h"
#include "services/upward/task_toasts.h"

namespace zr {

template struct Registered<NewUserTasksManager>;
template struct Registered<NewUserTasksCompletionChecker>;

namespace {

using NewUserObjective = AnalyticEventObjective::ObjectiveType;

constexpr std::string_view newUserTasksLabel = "[NewUserTasksManager]";

// Days count from 1 and begin at midnight, whatever the hour of the start. For a start on the 10th
// at 15:00, day 1 gives the 10th at 0:00 and day 3 the 12th at 0:00.
DateTime GetStartOfTaskDay(int day) {
  return StartOfDay(NewUserTasksManager::StartTime()) + std::chrono::days(day - 1);
}

// Called before the request goes out; the objective is completed in the reply. A task that the
// state doesn't hold is announced with 0.
void AnnounceTaskObjective(const std::string& taskId, int day) {
  const std::optional<NewUserTaskDescription> task = NewUserTasksManager::GetTaskDescription(day, taskId);
  AnalyticEventObjective::CompleteBefore(NewUserObjective::NUTTaskCompleted, taskId,
                                         task ? CapAmount(task->Parameter()) : 0);
}

}  // namespace

void NewUserTasksManager::Describe(FieldTable& table) {
  table.Field("dayEndChecker", &NewUserTasksManager::_dayEndChecker);
}

void NewUserTasksManager::Init() {
  SingletonDontdestroy::Init();
  Upward<NewUserTasksState>::Offer(this);
}

// --- the programme ---

const schema::TNewUserTasksState& NewUserTasksManager::State() {
  return *Profile::Server().newUserTasksState;
}

bool NewUserTasksManager::ModeCanBeUnlocked() {
  // A setting of 0 keeps the programme locked for everyone. With 5 it can open from the fifth
  // completed race on.
  const int races = RemotePrefabsManager::GetCustomSettingInt(ToText(Feature::NewUserTasks));
  return races != 0 && Profile::Server().completedRaces >= races;
}

int NewUserTasksManager::TimeUpdateInSeconds() {
  return ToInteger<int>(TotalSeconds(EndTime() - UnbiasedTime::Now()));
}

void NewUserTasksManager::GetStateFromServer() {
  // Another call's reply may have told of the end before.
  if (IsTasksCreated() && !IsTasksAvailable()) return onTasksUpdated.SafetyInvoke();
  LogInfo("{0} Updating tasks", newUserTasksLabel);
  server::GetNewUserTasksState()
      .OnResult(this,
                [this](const schema::TNewUserTasksStateResponse& reply) {
                  SetStateFromServer(reply.newUserTasksState);
                  RefreshActivityChecker();
                })
      .OnError(this, [this](const std::exception& error) {
        LogError("{0} Tasks update error!\n{1}", newUserTasksLabel, error.what());
        // A failed fetch is repeated after another wait, otherwise the chain of day ends would
        // break off here.
        _dayEndChecker->WaitAgain([this] { GetStateFromServer(); });
      });
}

void NewUserTasksManager::SetStateFromServer(std::shared_ptr<schema::TNewUserTasksState> state) {
  if (!state) return LogWarning("{0} Received null state from server!", newUserTasksLabel);
  Profile::Server().newUserTasksState = std::move(state);
  onTasksUpdated.SafetyInvoke();
}

void NewUserTasksManager::RefreshActivityChecker() {
  // When the tasks aren't available nothing is waited for, which ends the chain of fetches.
  if (IsTasksAvailable())
    // The day's last second belongs to it still.
    _dayEndChecker->StartWaitingForActivityEnd(State().startTimestamp, GetDayEnd(GetCurrentDayByTime()) + 1,
                                               [this] { GetStateFromServer(); });
}

// --- days ---

int NewUserTasksManager::GetCurrentDayByTime() {
  // Counts from the end of the first day, which may be shorter than 24 hours. Noon of the second
  // day is 0.5 after it, and ceil(1.5) gives day 2; 1.2 gives ceil(2.2), day 3. There is no upper
  // limit, so the number can go beyond daysCount.
  const double daysAfterFirst = TotalSeconds(UnbiasedTime::Now() - EndOfDay(StartTime())) / secondsPerDay;
  return daysAfterFirst < 0 ? 1 : ToInt(std::ceil(float(daysAfterFirst) + 1));
}

int NewUserTasksManager::GetDayStart(int day) {
  // Day 1 begins at the very moment of the start, not at the midnight before it.
  return day < 2 ? *State().startTimestamp : ToUnixTimestamp(GetStartOfTaskDay(day));
}

int NewUserTasksManager::GetDayEnd(int day) {
  // The end of the programme cuts a day short, and no day ends before the start: with an
  // endTimestamp of 0, min gives 0 and max brings it back to startTimestamp.
  return std::max(*State().startTimestamp,
                  std::min(ToUnixTimestamp(EndOfDay(GetStartOfTaskDay(day))), *State().endTimestamp));
}

int NewUserTasksManager::GetLastUnlockedDay() {
  // Searches from the last day down and stops at 1 without asking, so the result is 1 even when no
  // day has tasks yet.
  int day = daysCount;
  while (day > 1 && !IsTasksCreatedForDay(day)) day--;
  return day;
}

int NewUserTasksManager::GetSecondsBeforeNextLockedDay() {
  // The next day is expected where the last unlocked one ends. The result is zero or less if that
  // moment has come and the state hasn't brought the new day.
  return GetDayEnd(GetLastUnlockedDay()) - UnbiasedTime::ToUnixSeconds();
}

// --- tasks ---

std::shared_ptr<schema::TNewUserTasksPrefab> NewUserTasksManager::GetTaskPrefab(std::string_view taskId,
                                                                                int day) {
  // The row must match in set, id and day together, so a task can have different rows on different
  // days.
  for (const auto& row : RemotePrefabsManager::Prefabs().newUserTasks)
    if (row->taskSetId == *State().taskSetId && row->taskId == taskId && row->day == day) return row;
  return nullptr;
}

NewUserTaskDescription NewUserTasksManager::GetTaskDescription(int day, const Progress& progress) {
  return {TasksServiceHelper::GetTaskPrefab(progress->id), GetTaskPrefab(progress->id, day), progress};
}

std::optional<NewUserTaskDescription> NewUserTasksManager::GetTaskDescription(int day,
                                                                              std::string_view taskId) {
  const Progress progress =
      FindRecord(State().dailyTasksProgress[day], &schema::TDailyTaskProgress::id, taskId);
  return progress ? std::optional(GetTaskDescription(day, progress)) : std::nullopt;
}

std::vector<NewUserTaskDescription> NewUserTasksManager::GetTasksForDay(int day) {
  std::vector<NewUserTaskDescription> tasks;
  for (const Progress& progress : State().dailyTasksProgress[day])
    tasks.push_back(GetTaskDescription(day, progress));
  return tasks;
}

int NewUserTasksManager::GetCountNotCollectedRewardsForDay(int day) {
  return int(std::ranges::count_if(State().dailyTasksProgress[day], [](const Progress& task) {
    return TasksServiceHelper::AwaitsCollection(*task);
  }));
}

int NewUserTasksManager::CountNotifications() {
  int count = 0;
  for (int day = 1; day <= daysCount; day++) count += GetCountNotCollectedRewardsForDay(day);
  return count;
}

std::map<int, std::vector<NewUserTasksManager::Progress>> NewUserTasksManager::GetUnseenTaskCompletions() {
  // A day gets an entry only when something on it is unseen. The result holds its own pointers, so
  // the caller may mark tasks as seen while going through it.
  std::map<int, std::vector<Progress>> unseen;
  for (int day = 1; day <= GetLastUnlockedDay(); day++)
    for (const Progress& task : State().dailyTasksProgress[day])
      if (TasksServiceHelper::AwaitsCollection(*task) &&
          !Contains(Profile::Client().newUserTasksProgress->seenDailyTasksCompletions[day], *task->id))
        unseen[day].push_back(task);
  return unseen;
}

void NewUserTasksManager::SetSeenTaskCompletion(int day, const std::string& taskId) {
  AddOnce(Profile::Client().newUserTasksProgress.Edit().seenDailyTasksCompletions.Edit()[day], taskId);
  Profile::Instance()->SaveProfile();
}

// --- rewards for points ---

std::vector<std::shared_ptr<schema::TNewUserTasksRewardPrefab>> NewUserTasksManager::GetRewardsList() {
  return FindRecords(RemotePrefabsManager::Prefabs().newUserTasksRewards,
                     &schema::TNewUserTasksRewardPrefab::taskSetId, *State().taskSetId);
}

// The server's own list covers a claim whose reply was lost. Such a reward would look claimable for ever otherwise.
bool NewUserTasksManager::IsRewardTaken(int points) {
  return Contains(*Profile::Client().newUserTasksProgress->takenRewardsForPoints, points) ||
         Contains(*State().claimedRewardsPoints, points);
}

void NewUserTasksManager::SetRewardTaken(int points) {
  // Makes IsRewardTaken true at once, before a new state from the server lists the claim.
  AddOnce(Profile::Client().newUserTasksProgress.Edit().takenRewardsForPoints.Edit(), points);
  Profile::Instance()->SaveProfile();
}

// --- claims ---

void NewUserTasksManager::ClaimTaskReward(const std::string& taskId, int day,
                                          std::function<void()> onSuccess) {
  LogInfo("{0} ClaimTaskReward (id = {1}, day = {2})", newUserTasksLabel, taskId, day);
  AnnounceTaskObjective(taskId, day);
  server::NewUserTasksClaimTaskReward({.day = day, .taskId = taskId})
      .OnResult(this, [onSuccess](const schema::TNutClaimTaskRewardResponse& reply) {
        // A refused claim ends with a log entry: no screen, no onSuccess, and the objective isn't
        // completed.
        if (reply.code != schema::TNutClaimTaskRewardResponseCode::ok)
          return LogInfo("{0} NewUserTasksManager.ClaimTaskReward failed: {1}", newUserTasksLabel,
                         *reply.code);
        // An ok without rewards is logged as an error but still treated as a success, so onSuccess
        // runs.
        if (reply.rewards.empty())
          LogError("{0} OnClaimTaskRewardResponse is ok, but rewards are null or empty!", newUserTasksLabel);
        else
          ShowRewardOrUnboxScreen(reply.rewards);
        AnalyticEventObjective::Complete(NewUserObjective::NUTTaskCompleted);
        if (onSuccess) onSuccess();
      });
}

void NewUserTasksManager::ProgressTaskAd(const std::string& taskId, int day, std::function<void()> onSuccess,
                                         std::function<void(const std::exception*)> onError) {
  LogInfo("{0} ProgressTaskAd (id = {1}, day = {2})", newUserTasksLabel, taskId, day);
  AnnounceTaskObjective(taskId, day);
  // The server is told the day only; taskId serves the log and the analytics.
  server::ProgressNutAd({.day = day})
      .OnResult(this,
                [onSuccess, onError](const schema::TProgressSpecialAdResponse& reply) {
                  if (reply.code != schema::TProgressSpecialAdResponseCode::ok) {
                    LogInfo("{0} NewUserTasksManager.ProgressTaskAd failed: {1}", newUserTasksLabel,
                            *reply.code);
                    // Null stands for a refusal by the server and an exception for a call that
                    // failed, so onError has to check its argument before reading it.
                    return onError ? onError(nullptr) : void();
                  }
                  // Without a reward in the reply no screen opens and the objective isn't
                  // completed, yet onSuccess runs.
                  if (reply.reward.IsSet()) {
                    ShowRewardOrUnboxScreen(DropItemsInfo::SplitRewardText(reply.reward));
                    AnalyticEventObjective::Complete(NewUserObjective::NUTTaskCompleted);
                  }
                  if (onSuccess) onSuccess();
                })
      .OnError(this, [onError](const std::exception& error) {
        if (onError) onError(&error);
      });
}

void NewUserTasksManager::ClaimPointsReward(int points, std::function<void()> onSuccess) {
  // A taken reward is passed over in silence, without onSuccess.
  if (IsRewardTaken(points)) return;
  LogInfo("{0} ClaimPointsReward (points = {1})", newUserTasksLabel, points);
  AnalyticEventObjective::CompleteBefore(NewUserObjective::NUTPointsAchieved, "NUT_point_achieved", points);
  server::NewUserTasksClaimPointsReward({.points = points})
      .OnResult(this, [points, onSuccess](const schema::TNutClaimPointsRewardResponse& reply) {
        if (reply.code != schema::TNutClaimPointsRewardResponseCode::ok)
          return LogInfo("{0} NewUserTasksManager.ClaimPointsReward failed: {1}", newUserTasksLabel,
                         *reply.code);
        if (reply.rewards.empty())
          LogError("{0} OnClaimPointsRewardResponse is ok, but rewards are null or empty!",
                   newUserTasksLabel);
        else
          ShowRewardOrUnboxScreen(reply.rewards);
        AnalyticEventObjective::Complete(NewUserObjective::NUTPointsAchieved);
        // Marked before onSuccess, so that a callback which asks IsRewardTaken gets true. A
        // refusal returns earlier and leaves the reward claimable.
        SetRewardTaken(points);
        if (onSuccess) onSuccess();
      });
}

// Cars are unboxed after the other rewards are collected. The new server half has queued them already. Parts come only
// in place of a car that the player has, and no card has named them.
void NewUserTasksManager::ShowRewardOrUnboxScreen(const ItemList& rewards) {
  ItemList others = rewards;
  std::function<void()> unbox;
  // unbox is set only when a car was taken out. From a car and tickets, the tickets go on the
  // reward screen and collecting them opens the car; a car alone skips that screen; without a car
  // onCollect stays empty.
  if (std::erase_if(
          others, [](const std::string& item) { return CarInfo::IsCar(DropItemsInfo::GetItemId(item)); }) > 0)
    unbox = [] { Upward<CarUnpacking>::Get().OpenNewCar({}); };
  if (unbox && others.empty()) return unbox();
  const bool isAnnounced = RewardsManager::TryGetRewardCarParts(others).empty();
  Upward<RewardScreens>::Get().Open({.rewards = others, .onCollect = unbox, .isAnnounced = isAnnounced});
}

// --- announcing completed tasks ---

void NewUserTasksCompletionChecker::OnCreated() {
  NewUserTasksManager::onTasksUpdated.Add(this, [] { CheckForUnseenTaskCompletions(); });
  Profile::onProfileUpdate.Add(this, [] { CheckForUnseenTaskCompletions(); });
}

void NewUserTasksCompletionChecker::CheckForUnseenTaskCompletions() {
  // Nothing is announced or marked as seen before the first sync.
  if (!ProfileSaveLoad::wasSync) return;
  const bool isUnlocked = FeaturesLocker::IsUnlocked(Feature::NewUserTasks);
  for (const auto& [day, tasks] : NewUserTasksManager::GetUnseenTaskCompletions()) {
    for (const NewUserTasksManager::Progress& progress : tasks) {
      const NewUserTaskDescription task = NewUserTasksManager::GetTaskDescription(day, progress);
      if (isUnlocked && !DoNotShowNotificationForTask(task.TaskType()))
        Upward<TaskToasts>::Get().ShowNewUserTaskMessage(task.GetTextDescription(), true);
      // Tasks that got no message, because the feature is locked or their type is exempt, are
      // marked as well. Unlocking the feature later therefore doesn't bring up a row of old
      // messages.
      NewUserTasksManager::SetSeenTaskCompletion(day, progress->id);
    }
  }
}

}  // namespace zr
