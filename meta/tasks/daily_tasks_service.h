#pragma once

#include <vector>

#include "foundation/time/unbiased_time.h"
#include "meta/tasks/tasks_service_helper.h"

namespace zr {

// The season's daily tasks. The game server renews them at midnight, counts their progress and grants their rewards;
// this lists and claims them. ServicesManager owns it.
class DailyTasksService : public Living {
 public:
  struct Task {
    std::shared_ptr<schema::TDailyTaskProgress> progress;
    std::shared_ptr<schema::TTaskPrefab> taskPrefab;        // what it asks for
    std::shared_ptr<schema::TDailyTaskPrefab> dailyPrefab;  // what it gives in this season
  };

  static TimeSpan DailyTaskTimer();  // until they are renewed
  static const std::vector<std::shared_ptr<schema::TDailyTaskProgress>>& DailyTasksProgress();
  static std::vector<Task> GetTasks();  // one that the configuration lacks is logged and left out

  // The analytics know a task by `progressType` and its target count.
  void CollectTask(int targetCount, const std::string& progressId, const std::string& progressType,
                   TasksServiceHelper::OnRewards onCompleteTask, std::function<void()> onFail);
  void ProgressTaskAd(int targetCount, const std::string& progressId, const std::string& progressType,
                      const TasksServiceHelper::AdCallbacks& callbacks);
};

}  // namespace zr
