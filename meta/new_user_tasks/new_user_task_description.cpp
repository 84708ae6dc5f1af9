/*
 * Puts a new player's task together from three records: the task itself, its place in the
 * programme and the player's progress. The constructor settles which screen the task leads to, and
 * the texts are made when asked for.
 */
#include "meta/new_user_tasks/new_user_task_description.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/text.h"
#include "meta/tasks/tasks_service_helper.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

NewUserTaskDescription::NewUserTaskDescription(std::shared_ptr<schema::TTaskPrefab> basePrefab,
                                               std::shared_ptr<schema::TNewUserTasksPrefab> prefab,
                                               std::shared_ptr<schema::TDailyTaskProgress> progress)
    : _basePrefab(std::move(basePrefab)), _prefab(std::move(prefab)), _progress(std::move(progress)) {
  // The task's own screens win over the default for its type. With neither, _screenToGo stays as
  // it was default-constructed.
  if (!_prefab->overridenScreensToGo.empty())
    _screenToGo = NewUserTasksScreenValidator::GetScreenInfo(_prefab->overridenScreensToGo);
  else if (const auto usual = FindRecord(RemotePrefabsManager::Prefabs().dailyTaskDefaultGoScreens,
                                         &schema::DailyTaskGoScreens::type, TaskType()))
    _screenToGo = NewUserTasksScreenValidator::GetScreenInfo(usual->screens);
}

bool NewUserTaskDescription::IsAdvertising() const {
  return TasksServiceHelper::IsAdvertisingTask(TaskType());
}

std::string NewUserTaskDescription::GetTextDescription(schema::TDailyTaskType type, int64_t count) {
  // A count of one has a text of its own, in which nothing is filled in. A count of 3 puts "3" in
  // place of {0} in the general text.
  if (count == 1) return GameplaySettings::DailyTaskForOneDescriptions().GetLocalize(type);
  return ReplaceAll(GameplaySettings::DailyTaskDescriptions().GetLocalize(type), "{0}",
                    std::to_string(count));
}

std::string NewUserTaskDescription::ToString() const {
  return Format("[NUT] Day {0}, {1} {2}/{3} ({4}: {5}, {6}: {7}", DayIndex(), TaskType(), ProgressValue(),
                Parameter(), "Completed", Completed(), "Rewarded", Rewarded());
}

}  // namespace zr
