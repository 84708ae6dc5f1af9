#include "foundation/time/clock_jump.h"

#include <utility>

#include "foundation/time/calendar.h"
#include "platform/core/time.h"

namespace zr {

TimeSpan ClockJump::SinceLastCall() {
  constexpr std::chrono::seconds least(10);  // less is a correction
  const DateTime start = UnbiasedTime::Now() - FromSeconds(Time::RealNow());
  const TimeSpan jump = start - std::exchange(_programStart, start);
  return jump > least ? jump : TimeSpan();
}

}  // namespace zr
