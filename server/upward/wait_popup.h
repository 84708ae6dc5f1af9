#pragma once

#include <functional>

#include "foundation/upward.h"

namespace zr {

// The spinner that covers the screen while an operation takes long.
class WaitPopup {
 public:
  class Absent;
  virtual ~WaitPopup() = default;

  // Shows the spinner after the delay. The result has to be called on every way in which the operation ends.
  virtual std::function<void()> TimeoutAware(float delaySeconds) = 0;
};

class WaitPopup::Absent : public WaitPopup {
  std::function<void()> TimeoutAware(float) override {
    return [] {};
  }
};

}  // namespace zr
