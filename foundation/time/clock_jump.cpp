#include "foundation/time/clock_jump.h"

#include <utility>

namespace zr {

TimeSpan ClockJump::SinceLastCall() {
  constexpr std::chrono::seconds least(10);  // less is a slow frame or a correction of the clock
  const DateTime now = UnbiasedTime::Now();
  const TimeSpan passed = now - std::exchange(_lastCall, now);
  return passed > least ? passed : TimeSpan();
}

}  // namespace zr
