#pragma once

#include <string_view>

#include "foundation/upward.h"

namespace zr {

// Tells the analytics service which steps the start-up has taken. Main thread only.
class StartMarks {
 public:
  class Absent;
  virtual ~StartMarks() = default;
  virtual void Mark(std::string_view step, bool failed) = 0;
};

class StartMarks::Absent : public StartMarks {
  void Mark(std::string_view, bool) override {}
};

inline void LogStartEvent(std::string_view step, bool failed = false) {
  Upward<StartMarks>::Get().Mark(step, failed);
}

}  // namespace zr
