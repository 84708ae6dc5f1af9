#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

// The screen that tells what the currencies of an ended event were changed into.
class EventEndingRewards {
 public:
  class Absent;

  virtual ~EventEndingRewards() = default;

  virtual void Show(const std::string& currency, int amount) = 0;
};

class EventEndingRewards::Absent : public EventEndingRewards {
  void Show(const std::string&, int) override {}
};

}  // namespace zr
