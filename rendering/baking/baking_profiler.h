#pragma once

#include <cstdint>
#include <string>

#include "platform/core/format.h"
#include "platform/maths/maths.h"

namespace zr {

struct BakingProfiler {
  // "12.3ms", "1.2s" or "10m 50s". A tick is 100 nanoseconds.
  static std::string TicksToTime(int64_t ticks) {
    const double milliseconds = static_cast<double>(ticks) * 0.0001, seconds = milliseconds * 0.001;
    if (milliseconds <= 1000) return Format("{0:0.0}ms", milliseconds);
    if (seconds <= 60) return Format("{0:0.0}s", seconds);
    return Format("{0:0}m {1:0}s", std::floor(seconds / 60), std::fmod(seconds, 60));
  }
};

}  // namespace zr
