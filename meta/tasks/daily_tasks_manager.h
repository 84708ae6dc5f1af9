#pragma once

#include "foundation/startup/singletons.h"

namespace zr {

// Fetches the daily tasks after every synchronisation and counts, for the badge, those that have something to collect.
class DailyTasksManager : public SingletonDontdestroy<DailyTasksManager> {
 public:
  Notification<> onNotificationsCountUpdated;

  int TasksNotificationsCount() const { return _tasksNotificationsCount; }
  bool HasTasksNotification() const { return _tasksNotificationsCount > 0; }
  static int GetDailyTaskRewardToCollectCount();  // a task for which an ad can be watched now counts too
  static bool CanShowAd();

  // Both ask the server, which renews the tasks when a new day has begun.
  static void UpdateDailyTasksState();
  static Routine UpdateDailyTaskAsync();  // ends when the call has

  void LateInit() override;

 private:
  void OnUpdateProfile();

  int _tasksNotificationsCount = 0;
};

}  // namespace zr
