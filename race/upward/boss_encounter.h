#pragma once

#include "foundation/upward.h"

namespace zr {

// The boss of a boss trial.
class BossEncounter {
 public:
  class Absent;
  virtual ~BossEncounter() = default;

  virtual int GetCurrentHits() const = 0;
};

class BossEncounter::Absent : public BossEncounter {
  int GetCurrentHits() const override { return 0; }
};

}  // namespace zr
