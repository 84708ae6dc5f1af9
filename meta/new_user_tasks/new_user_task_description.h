#pragma once

#include <memory>
#include <string>

#include "meta/new_user_tasks/task_navigation.h"
#include "schema/types/tasks.h"

namespace zr {

// One task of a new player, as the screens show it. What the configuration lacks of it reads as empty.
class NewUserTaskDescription {
 public:
  NewUserTaskDescription(std::shared_ptr<schema::TTaskPrefab> basePrefab,
                         std::shared_ptr<schema::TNewUserTasksPrefab> prefab,
                         std::shared_ptr<schema::TDailyTaskProgress> progress);

  const std::string& Id() const { return _basePrefab->id; }
  schema::TDailyTaskType TaskType() const { return _basePrefab->type; }
  int64_t Parameter() const { return _basePrefab->parameter; }  // the count to reach
  bool IsAdvertising() const;
  int DayIndex() const { return _prefab->day; }
  int Points() const { return _prefab->points; }
  const std::string& Reward() const { return _prefab->reward; }
  int64_t ProgressValue() const { return _progress->value; }
  bool Completed() const { return _progress->completed; }
  bool Rewarded() const { return _progress->rewarded; }
  const ScreenToGo& ScreenInfo() const { return _screenToGo; }

  std::string GetTextDescription() const { return GetTextDescription(TaskType(), Parameter()); }
  // Also for the season's tasks.
  static std::string GetTextDescription(schema::TDailyTaskType type, int64_t count);
  std::string ToString() const;  // for the log

 private:
  schema::Field<std::shared_ptr<schema::TTaskPrefab>> _basePrefab;
  schema::Field<std::shared_ptr<schema::TNewUserTasksPrefab>> _prefab;
  schema::Field<std::shared_ptr<schema::TDailyTaskProgress>> _progress;
  ScreenToGo _screenToGo;
};

}  // namespace zr
