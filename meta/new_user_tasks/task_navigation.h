#pragma once

#include <vector>

#include "schema/types/tasks.h"

namespace zr {

struct ScreenToGo {
  schema::DailyTaskScreen screen = schema::DailyTaskScreen::None;
  bool canGo = false;
  bool operator==(const ScreenToGo&) const = default;
};

// Takes the player from a task to the screen on which it can be done.
struct TaskNavigation {
  // The first of the screens that the player can use now. Failing that, the event hub stands in for a challenge and the
  // garage for any other screen.
  static ScreenToGo GetScreenInfo(const std::vector<schema::DailyTaskScreen>& screens);
  static void GoToScreen(schema::DailyTaskScreen screen);
};

}  // namespace zr
