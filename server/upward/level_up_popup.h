#pragma once

#include "foundation/upward.h"

namespace zr {

// The screen that celebrates a new player level.
class LevelUpPopup {
 public:
  class Absent;
  virtual ~LevelUpPopup() = default;

  virtual void ShowLevelUp() = 0;  // unless it is shown already
};

class LevelUpPopup::Absent : public LevelUpPopup {
  void ShowLevelUp() override {}
};

}  // namespace zr
