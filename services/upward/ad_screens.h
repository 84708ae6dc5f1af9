#pragma once

#include <functional>
#include <string>

#include "foundation/upward.h"

namespace zr {

// The screens that a rewarded video needs.
class AdScreens {
 public:
  class Absent;
  virtual ~AdScreens() = default;
  virtual void OpenWaitPopup(bool showBackground) = 0;
  virtual void HideWaitPopup() = 0;
  virtual void OpenMessageBox(const std::string& text) = 0;
  // Shows what stands in for a video on this machine. `onReward` comes when it was watched to its end, `onHidden`
  // whenever it goes. False when it can't be shown; then neither is called.
  virtual bool ShowShortBreak(std::function<void()> onReward, std::function<void()> onHidden) = 0;
};

class AdScreens::Absent : public AdScreens {
  void OpenWaitPopup(bool) override {}
  void HideWaitPopup() override {}
  void OpenMessageBox(const std::string&) override {}
  bool ShowShortBreak(std::function<void()>, std::function<void()>) override { return false; }
};

}  // namespace zr
