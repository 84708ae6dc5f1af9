/*
 * Lets callers that know a screen only by its class name reach the screen controller. FindType
 * turns the name into a type for the controller to work with, except in Highest, which compares
 * type names directly.
 */
#include "ui/framework/screens/screens_by_name.h"

#include <ranges>

#include "platform/core/log.h"

namespace zr {

Ref<BaseScreen> ScreensByName::Find(std::string_view className) {
  const TypeInfo* type = FindType(className);
  return type ? ScreenController::Instance().TryGetScreen(*type) : Ref<BaseScreen>();
}

// An unknown name is logged and gives an empty reference, on which Push does nothing.
Ref<BaseScreen> ScreensByName::GetOrCreate(std::string_view className) {
  if (const TypeInfo* type = FindType(className)) return ScreenController::Instance().GetScreen(*type);
  LogError("Can't find screen with type {0}", className);
  return {};
}

void ScreensByName::Push(std::string_view className) {
  if (const Ref<BaseScreen> screen = GetOrCreate(className)) ScreenController::Instance().PushScreen(screen);
}

void ScreensByName::PopTo(std::string_view className) {
  ScreenController::Instance().PopScreenTo(Find(className)->Name());
}

bool ScreensByName::IsTop(std::string_view className) {
  const TypeInfo* type = FindType(className);
  return type && ScreenController::Instance().IsTop(*type);
}

bool ScreensByName::InStack(std::string_view className) {
  const TypeInfo* type = FindType(className);
  return type && ScreenController::Instance().ScreenInStack(*type);
}

// The stack's order decides, not the list's: with A, B, C on the stack, asking for A, B gives B.
// The result views the caller's own characters and is empty when none matches.
std::string_view ScreensByName::Highest(std::initializer_list<std::string_view> classNames) {
  for (const Ref<BaseScreen>& screen : std::views::reverse(ScreenController::Instance().ActiveScreens()))
    for (const std::string_view name : classNames)
      if (screen && screen->Type().name == name) return name;
  return {};
}

void ScreensByName::RemoveFromStack(std::string_view className) {
  if (!InStack(className)) return;
  const Ref<BaseScreen> screen = Find(className);
  ScreenController::Instance().DeactivateScreen(screen->Name());
  if (screen) screen->OnPop();
}

}  // namespace zr
