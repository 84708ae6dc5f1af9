#pragma once

#include "foundation/upward.h"

namespace zr {

// Whether the league screen presents a newly won box when it opens next.
class LeagueLootboxMark {
 public:
  class Absent;
  virtual ~LeagueLootboxMark() = default;
  virtual void SetHasNewLootbox(bool hasNew) = 0;
};

class LeagueLootboxMark::Absent : public LeagueLootboxMark {
  void SetHasNewLootbox(bool) override {}
};

}  // namespace zr
