#pragma once

#include <any>
#include <string_view>

#include "foundation/upward.h"
#include "platform/scene/routine.h"

namespace zr {

// What scene loads, deep links and the meta-game ask of the stack of screens. Screens go by their class names.
class ScreenStack {
 public:
  class Absent;
  virtual ~ScreenStack() = default;

  virtual bool Exists() const = 0;  // the program has screens at all
  virtual bool IsInStack(std::string_view name) const = 0;
  virtual bool IsPopupOnTop() const = 0;

  virtual void UnloadAllScreens() = 0;  // destroys them
  virtual void
  UnloadAllScreensAndResources() = 0;    // also forgets their templates and all but the loading icons
  virtual void ClearStackScreens() = 0;  // hides them
  virtual void PrewarmScreen(std::string_view name) = 0;  // made and on the stack, but not shown
  virtual void PushScreen(std::string_view name, const std::any& context) = 0;
  virtual void PushScreenAsync(std::string_view name) = 0;
  virtual Routine AnimationBeforeHideOfTop() = 0;  // ends at once when the top screen has none
};

class ScreenStack::Absent : public ScreenStack {
  bool Exists() const override { return false; }
  bool IsInStack(std::string_view) const override { return false; }
  bool IsPopupOnTop() const override { return false; }
  void UnloadAllScreens() override {}
  void UnloadAllScreensAndResources() override {}
  void ClearStackScreens() override {}
  void PrewarmScreen(std::string_view) override {}
  void PushScreen(std::string_view, const std::any&) override {}
  void PushScreenAsync(std::string_view) override {}
  Routine AnimationBeforeHideOfTop() override { co_return; }
};

}  // namespace zr
