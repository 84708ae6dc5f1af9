#pragma once

#include <vector>

#include "schema/types/tasks.h"

namespace zr {

struct ScreenToGo {
  schema::DailyTaskScreen screen = schema::DailyTaskScreen::None;
  bool canGo = false;
  bool operator==(const ScreenToGo&) const = default;
};

// Chooses the screen to which a task's button leads.
struct NewUserTasksScreenValidator {
  // The first of the screens that the player can use now, or else the fallback of the last one.
  static ScreenToGo GetScreenInfo(const std::vector<schema::DailyTaskScreen>& screens);
  static bool ScreenIsAvailable(schema::DailyTaskScreen screen);
  // The event hub stands in for a challenge, and the garage for any other screen, also for a locked hub.
  static schema::DailyTaskScreen GetFallbackScreen(schema::DailyTaskScreen screen);
};

// Takes the player from a task to the screen on which it can be done.
struct TaskNavigation {
  static void GoToTask(schema::TDailyTaskType type, schema::DailyTaskScreen screen);
  static void GoToScreen(schema::DailyTaskScreen screen);
};

}  // namespace zr
