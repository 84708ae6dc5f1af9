#pragma once

#include "foundation/upward.h"
#include "platform/core/time.h"
#include "platform/maths/maths.h"

namespace zr {

// How long the player has been playing: what the game server has counted, and this run of the program.
class SessionClock {
 public:
  class Absent;
  virtual ~SessionClock() = default;

  virtual int SessionLength() const = 0;  // seconds
};

class SessionClock::Absent : public SessionClock {
  int SessionLength() const override { return RoundToInt(float(Time::RealNow())); }
};

}  // namespace zr
