#pragma once

#include <string_view>

#include "foundation/upward.h"

namespace zr {

// What the meta-game asks about the open screens. Screens go by their class names.
class ScreenStack {
 public:
  class Absent;
  virtual ~ScreenStack() = default;

  virtual bool Exists() const = 0;  // the scene has a screen controller
  virtual bool IsInStack(std::string_view screen) const = 0;
  virtual bool IsPopupOnTop() const = 0;
  virtual void PushScreenAsync(std::string_view screen) = 0;
};

class ScreenStack::Absent : public ScreenStack {
  bool Exists() const override { return false; }
  bool IsInStack(std::string_view) const override { return false; }
  bool IsPopupOnTop() const override { return false; }
  void PushScreenAsync(std::string_view) override {}
};

}  // namespace zr
