#pragma once

#include <functional>
#include <string>

#include "foundation/upward.h"

namespace zr {

// The screens that the engine of the limited-time events opens.
class GlobalEventScreens {
 public:
  class Absent;
  virtual ~GlobalEventScreens() = default;

  virtual void OpenEventsScreen(const std::string& gameEventId) = 0;  // empty: without a focus
  virtual std::function<void()> ShowWaitPopup() = 0;                  // gives what closes it
  virtual bool IsEventEndingRewardOpen() const = 0;
  virtual void ShowEventEndingReward(const std::string& currency, int count) = 0;
};

class GlobalEventScreens::Absent : public GlobalEventScreens {
  void OpenEventsScreen(const std::string&) override {}
  std::function<void()> ShowWaitPopup() override {
    return [] {};
  }
  bool IsEventEndingRewardOpen() const override { return false; }
  void ShowEventEndingReward(const std::string&, int) override {}
};

}  // namespace zr
