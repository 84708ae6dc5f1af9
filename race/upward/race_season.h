#pragma once

#include "foundation/upward.h"

namespace zr {

// Tells the road which season the running global event has.
class RaceSeason {
 public:
  class Absent;
  virtual ~RaceSeason() = default;

  virtual bool IsChristmasEvent() const = 0;
};

class RaceSeason::Absent : public RaceSeason {
  bool IsChristmasEvent() const override { return false; }
};

}  // namespace zr
