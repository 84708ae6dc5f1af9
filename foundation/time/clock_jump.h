#pragma once

#include "foundation/time/unbiased_time.h"

namespace zr {

// For countdowns on game time, which stands still while the machine sleeps. The game's clock then catches up with the
// server's in one step. A countdown asks once when it is set, and then in every frame.
class ClockJump {
 public:
  TimeSpan SinceLastCall();  // zero unless the clock was put forward

 private:
  DateTime _programStart;  // by the game's clock
};

}  // namespace zr
