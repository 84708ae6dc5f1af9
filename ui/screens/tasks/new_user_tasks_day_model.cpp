/*
 * Fills the model of one day from the tasks manager. It copies the day's tasks, counts the
 * completed ones and derives the day's state by comparing its number with the last unlocked day.
 * dayIndex is the input and must be set beforehand.
 */
#include "ui/screens/tasks/new_user_tasks_day_model.h"

#include <algorithm>

#include "meta/new_user_tasks/new_user_tasks_manager.h"

namespace zr {

void NewUserTasksDayViewModelHelper::UpdateModel(NewUserTasksDayViewModel& model) {
  using enum NewUserTasksDayViewModel::State;
  const int day = model.dayIndex, lastUnlockedDay = NewUserTasksManager::GetLastUnlockedDay();
  // No day has been given yet, so the model is left untouched.
  if (day == 0) return;

  model.tasks.clear();
  for (const NewUserTaskDescription& task : NewUserTasksManager::GetTasksForDay(day))
    model.tasks.push_back({.taskType = task.TaskType(),
                           .taskId = task.Id(),
                           .day = task.DayIndex(),
                           .neededParameter = task.Parameter(),
                           .currentParameter = task.ProgressValue(),
                           .rewardPoints = task.Points(),
                           .completed = task.Completed(),
                           .rewarded = task.Rewarded(),
                           .isAdvertising = task.IsAdvertising(),
                           .reward = task.Reward(),
                           .description = task.GetTextDescription(),
                           .showCount = !task.Completed(),
                           .screenToGo = task.ScreenInfo().screen,
                           .screenToGoIsAvailable = task.ScreenInfo().canGo});
  model.completedTasksCount =
      int(std::ranges::count_if(model.tasks, &NewUserTasksDayViewModel::Task::completed));
  model.notificationsCount = NewUserTasksManager::GetCountNotCollectedRewardsForDay(day);

  model.isCurrentDay = day == lastUnlockedDay;
  // If day 3 is the last unlocked, days 1 to 3 are InProgress or Complete, day 4 is ComingSoon and
  // day 5 is Locked. An unlocked day without tasks counts as Complete, since 0 equals 0.
  if (day <= lastUnlockedDay)
    model.dayState = model.completedTasksCount == std::ssize(model.tasks) ? Complete : InProgress;
  else
    model.dayState = day == lastUnlockedDay + 1 ? ComingSoon : Locked;
  // In other states secondsBeforeOpen keeps its old value.
  if (model.dayState == ComingSoon)
    model.secondsBeforeOpen = NewUserTasksManager::GetSecondsBeforeNextLockedDay();
}

}  // namespace zr
