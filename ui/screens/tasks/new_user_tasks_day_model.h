/*
 * Holds what the card of one day shows as plain values, so that the view can draw it without
 * asking the tasks manager.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "schema/types/tasks.h"
#include "ui/framework/widgets/base_widget.h"

namespace zr {

struct NewUserTasksDayViewModel : WidgetViewModel {
  enum class State { Locked, ComingSoon, InProgress, Complete };

  struct Task {
    schema::TDailyTaskType taskType = {};
    std::string taskId;
    int day = 0;
    int64_t neededParameter = 0, currentParameter = 0;
    int rewardPoints = 0;
    // A task that is completed but not rewarded has a reward waiting to be claimed.
    bool completed = false, rewarded = false, isAdvertising = false;
    std::string reward, description;
    bool showCount = false;
    schema::DailyTaskScreen screenToGo = schema::DailyTaskScreen::None;
    bool screenToGoIsAvailable = false;
  };

  State dayState = State::Locked;
  int dayIndex = 0;  // from 1; 0 until the cell is given a day
  int completedTasksCount = 0;
  int secondsBeforeOpen = 0;  // of the day that comes next
  bool isCurrentDay = false;
  std::vector<Task> tasks;  // in the server's order
  // Rewards of this day that are not collected yet, for the card's badge.
  int notificationsCount = 0;
};

struct NewUserTasksDayViewModelHelper : WidgetViewModelHelper<NewUserTasksDayViewModel> {
  // Reads dayIndex and derives the rest from it. With 0 it changes nothing.
  void UpdateModel(NewUserTasksDayViewModel& model) override;
};

}  // namespace zr
