#pragma once

#include <string_view>

#include "ui/framework/screens/base_screen.h"

namespace zr {

// Tells whether the screens have come to rest, so that a step can be shown over them.
struct DynamicTutorialHelper {
  // There is a top screen, it isn't repainting, no wait popup is shown and no other scene is on its way.
  static bool IsTopSettled();
  static bool IsGarageReady();
  static bool IsPresentingSomething();  // a reward, a box, an offer or an announcement is in the stack

  // An empty name stands for any tab.
  template <class Screen>
  static bool IsScreenReady(std::string_view tabName = {}) {
    ScreenController& stack = ScreenController::Instance();
    return stack.IsTop<Screen>() && stack.ScreenIsActive(stack.Top()) && IsTopSettled() &&
           (tabName.empty() || tabName == ScreenExtentions::GetTabName(stack.Top()));
  }
};

}  // namespace zr
