#pragma once

#include "foundation/time/unbiased_time.h"

namespace zr {

// For countdowns on game time, which stands still while the machine sleeps or the system holds the game up. A hidden page's
// doesn't run either. Each asks once when it is set, and then in every frame.
class ClockJump {
 public:
  TimeSpan SinceLastCall();  // by the game's clock; zero if it was no longer than frames take

 private:
  DateTime _lastCall;
};

}  // namespace zr
