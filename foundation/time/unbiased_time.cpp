/*
 * Keeps the game's time and converts dates. Only the server's time at program start is stored; Now
 * adds the real time that has passed since then. SetServerTime may therefore be called repeatedly,
 * and Now can jump in either direction when it is.
 */
#include "foundation/time/unbiased_time.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"

namespace zr {

namespace {

struct ServerClock {
  std::optional<DateTime> start;  // the server's time when the program started
};
std::optional<DateTime>& ServerStart() { return WorldState<ServerClock>().start; }

TimeSpan SinceStart() {
  return std::chrono::duration_cast<TimeSpan>(std::chrono::duration<double>(Time::RealNow()));
}

}  // namespace

int32_t ToUnixTimestamp(DateTime time) {
  int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(time.time_since_epoch()).count();
  // Dates beyond the 32-bit range stick to its ends instead of wrapping to the opposite sign.
  return static_cast<int32_t>(
      std::clamp<int64_t>(seconds, std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()));
}

int64_t ToUnixTimestampMilliseconds(DateTime time) {
  return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}

std::string ToShortTimeString(TimeSpan span) {
  int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(span).count();
  // Hours aren't wrapped into days and nothing is padded: 3725 seconds give "1:2:5".
  return Format("{0}:{1}:{2}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::tm ToLocalTime(DateTime time) {
  std::time_t seconds = std::chrono::system_clock::to_time_t(
      std::chrono::time_point_cast<std::chrono::system_clock::duration>(time));
  std::tm local{};
  localtime_r(&seconds, &local);
  return local;
}

DateTime UnbiasedTime::Now() {
  return ServerStart() ? *ServerStart() + SinceStart()
                       : std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
}

bool UnbiasedTime::IsInitialized() { return ServerStart().has_value(); }
// If the server says 12:00:00 ten seconds after the start, 11:59:50 is stored, and five seconds
// later Now gives 12:00:05.
void UnbiasedTime::SetServerTime(DateTime serverTime) { ServerStart() = serverTime - SinceStart(); }

}  // namespace zr
