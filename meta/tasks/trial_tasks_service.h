#pragma once

#include <vector>

#include "foundation/time/unbiased_time.h"
#include "meta/tasks/tasks_service_helper.h"
#include "schema/types/seasons.h"

namespace zr {

struct TrialTaskPrefabData {
  std::shared_ptr<schema::TTaskPrefab> taskPrefab;                  // what it asks for
  std::shared_ptr<schema::TSeasonTrialTaskPrefab> trialTaskPrefab;  // what it gives, and to whom
};

// A season's trials: sets of tasks that open one after another, some only for holders of a paid race pass. The game
// server counts their progress and grants their rewards; this lists and claims them. ServicesManager owns it.
class TrialTasksService : public Living {
 public:
  using Trials = std::vector<std::shared_ptr<schema::TSeasonTrialPrefab>>;

  // In the order of their start. One whose start can't be read is logged and left out.
  static Trials GetAllTrialPrefab(std::string_view seasonId);
  static Trials GetAllCurrentTrialPrefab();
  static TimeSpan CurrentNextTrialTimeSpan();  // until the next one starts; 0 when all have

  // The premium tasks come first for a player who can claim them, and last for others.
  static std::vector<TrialTaskPrefabData> GetAllTaskPrefabData(std::string_view trialId);
  static std::vector<std::shared_ptr<schema::TDailyTaskProgress>> GetAllTaskProgress(
      std::string_view trialId);

  void CollectTask(const std::string& trialId, const std::string& taskId,
                   TasksServiceHelper::OnRewards onSuccess, std::function<void()> onFail);
  // The analytics know a task by `progressType` and its target count.
  void ProgressTaskAd(const std::string& trialId, int targetCount, const std::string& progressId,
                      const std::string& progressType, const TasksServiceHelper::AdCallbacks& callbacks);
};

}  // namespace zr
