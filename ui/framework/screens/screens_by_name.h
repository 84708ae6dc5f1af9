#pragma once

#include <initializer_list>
#include <string_view>

#include "ui/framework/screens/base_screen.h"

namespace zr {

// Finds screens by their class names, for the shared widgets: every family of screens includes them, so they include
// none of the families.
struct ScreensByName {
  static Ref<BaseScreen> Find(std::string_view className);  // null unless it has been made
  // null, with an error, when the game has none.
  static Ref<BaseScreen> GetOrCreate(std::string_view className);
  static bool IsTop(std::string_view className);
  static bool InStack(std::string_view className);
  // Whichever of them lies highest in the stack; empty when none is in it.
  static std::string_view Highest(std::initializer_list<std::string_view> classNames);
  static bool IsActive(std::string_view className) {
    return ScreenController::ScreenIsActive(Find(className));
  }
  static void Push(std::string_view className);
  static void PopTo(std::string_view className);  // which has to be in the stack
  static void RemoveFromStack(std::string_view className);
};

}  // namespace zr
