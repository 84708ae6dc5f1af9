#pragma once

#include "foundation/upward.h"

namespace zr {

// The screen that the player sees while a league race is being found.
class MatchingWaitScreen {
 public:
  class Absent;
  virtual ~MatchingWaitScreen() = default;

  virtual void Show() = 0;  // also when its racers have changed
  virtual void Hide() = 0;
};

class MatchingWaitScreen::Absent : public MatchingWaitScreen {
  void Show() override {}
  void Hide() override {}
};

}  // namespace zr
