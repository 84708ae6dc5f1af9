#pragma once

#include "foundation/time/calendar.h"
#include "platform/scene/routine.h"

namespace zr {

// Waits for a phase of an event to change. Game time would fall behind whenever the game is paused or suspended.
inline Routine WaitOnServerClock(double seconds) {
  const DateTime end = UnbiasedTime::Now() + FromSeconds(seconds);
  while (UnbiasedTime::Now() < end) co_await NextFrame();
}

}  // namespace zr
