#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

// Announces a completed task of a new player. Dropped while another toast shows.
class TaskToasts {
 public:
  class Absent;
  virtual ~TaskToasts() = default;

  virtual void ShowNewUserTaskMessage(const std::string& text, bool localize) = 0;
};

class TaskToasts::Absent : public TaskToasts {
  void ShowNewUserTaskMessage(const std::string&, bool) override {}
};

}  // namespace zr
