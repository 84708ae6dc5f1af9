#pragma once

#include "foundation/upward.h"

namespace zr {

// The screen on which boxes are opened.
class LootboxScreens {
 public:
  class Absent;
  virtual ~LootboxScreens() = default;

  // Does nothing unless the player has a box that opens at once and the top screen allows it.
  virtual void OpenIfHaveInstantBox(bool canBuyMore) = 0;
};

class LootboxScreens::Absent : public LootboxScreens {
  void OpenIfHaveInstantBox(bool) override {}
};

}  // namespace zr
