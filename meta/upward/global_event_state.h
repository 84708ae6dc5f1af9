#pragma once

#include <string_view>

#include "foundation/upward.h"

namespace zr {

// What race scenes and achievements ask and tell the limited-time global events.
class GlobalEventState {
 public:
  class Absent;
  virtual ~GlobalEventState() = default;

  virtual bool EventIsActive(std::string_view eventId) const = 0;
  virtual void SaveToProfile() = 0;  // the state of the running ones, with their bingo tasks
};

class GlobalEventState::Absent : public GlobalEventState {
  bool EventIsActive(std::string_view) const override { return false; }
  void SaveToProfile() override {}
};

}  // namespace zr
