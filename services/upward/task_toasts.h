#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

// Short texts over whatever the player sees, one at a time.
class TaskToasts {
 public:
  class Absent;
  virtual ~TaskToasts() = default;

  virtual void ShowMessage(const std::string& text, bool localize) = 0;  // dropped while another one shows
  virtual void ShowNews(const std::string& text) = 0;                    // waits for its turn
  virtual void ShowNewUserTaskMessage(const std::string& text, bool localize) = 0;  // a task is complete
};

class TaskToasts::Absent : public TaskToasts {
  void ShowMessage(const std::string&, bool) override {}
  void ShowNews(const std::string&) override {}
  void ShowNewUserTaskMessage(const std::string&, bool) override {}
};

}  // namespace zr
