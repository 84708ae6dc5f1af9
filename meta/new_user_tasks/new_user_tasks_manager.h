#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "foundation/time/unbiased_time.h"
#include "meta/new_user_tasks/new_user_task_description.h"
#include "server/rules/currencies.h"
#include "server/upward/new_user_tasks_state.h"

namespace zr {

class BackendActivityEndChecker;

// The seven days of tasks that a new player gets. Tasks earn points, and points earn rewards. The game server opens one
// day after the other, counts the progress and grants the rewards; its state lies in the profile's server half. This
// works out the days, claims, presents what was granted, and asks for the state again whenever a day ends.
//
// Days count from 1 and are UTC days, so the first one is short. Timestamps are Unix seconds.
class NewUserTasksManager : public SingletonDontdestroy<NewUserTasksManager>, public NewUserTasksState {
 public:
  using Progress = std::shared_ptr<schema::TDailyTaskProgress>;
  static constexpr int daysCount = 7;

  static inline Notification<> onTasksUpdated;

  // --- the programme ---
  static const schema::TNewUserTasksState& State();
  static bool IsTasksCreated() { return State().available.IsSet(); }
  static bool IsTasksAvailable() { return State().available; }  // created and not yet over
  static bool ModeCanBeUnlocked();
  static int CurrentPoints() { return State().points; }
  static DateTime StartTime() { return FromUnixTimeStampSeconds(State().startTimestamp); }
  static DateTime EndTime() { return FromUnixTimeStampSeconds(State().endTimestamp); }
  static int TimeUpdateInSeconds();  // until its end

  void GetStateFromServer() override;  // unless the programme is over
  void SetStateFromServer(std::shared_ptr<schema::TNewUserTasksState> state) override;

  // --- days ---
  static int GetCurrentDayByTime();  // goes on beyond the last day
  static int GetDayStart(int day);
  static int GetDayEnd(int day);  // its last second, within the programme
  static bool IsTasksCreatedForDay(int day) { return State().dailyTasksProgress->contains(day); }
  static int GetLastUnlockedDay();  // at least 1
  static int GetSecondsBeforeNextLockedDay();

  // --- tasks ---
  // May be null.
  static std::shared_ptr<schema::TNewUserTasksPrefab> GetTaskPrefab(std::string_view taskId, int day);
  static NewUserTaskDescription GetTaskDescription(int day, const Progress& progress);
  static std::optional<NewUserTaskDescription> GetTaskDescription(int day, std::string_view taskId);
  static std::vector<NewUserTaskDescription> GetTasksForDay(int day);
  static int GetCountNotCollectedRewardsForDay(int day);
  static int CountNotifications();  // of all days

  // Completed tasks that were not announced yet, by day.
  static std::map<int, std::vector<Progress>> GetUnseenTaskCompletions();
  static void SetSeenTaskCompletion(int day, const std::string& taskId);

  // --- rewards for points ---
  static std::vector<std::shared_ptr<schema::TNewUserTasksRewardPrefab>> GetRewardsList();
  static bool IsRewardTaken(int points);
  static void SetRewardTaken(int points);

  // --- claims. A refusal is logged and runs no callback. ---
  void ClaimTaskReward(const std::string& taskId, int day, std::function<void()> onSuccess);
  // A refusal reaches `onError` as null, so that the wait for the ad's reward ends.
  void ProgressTaskAd(const std::string& taskId, int day, std::function<void()> onSuccess,
                      std::function<void(const std::exception*)> onError);
  void ClaimPointsReward(int points, std::function<void()> onSuccess);

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  void RefreshActivityChecker();
  static void ShowRewardOrUnboxScreen(const ItemList& rewards);

  Ref<BackendActivityEndChecker> _dayEndChecker;
};

// Announces each completed task of a new player once, with a toast. It stands in the scenes in which that may happen.
class NewUserTasksCompletionChecker : public Component {
 public:
  static void CheckForUnseenTaskCompletions();
  static bool DoNotShowNotificationForTask(schema::TDailyTaskType type) {
    return type == schema::TDailyTaskType::log_in;
  }

  void OnCreated() override;
};

}  // namespace zr
