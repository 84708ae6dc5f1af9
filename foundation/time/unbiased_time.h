#pragma once

#include <chrono>
#include <cstdint>
#include <ctime>
#include <string>

namespace zr {

// Dates are UTC, in steps of 100 nanoseconds.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
using DateTime = std::chrono::sys_time<TimeSpan>;

int32_t ToUnixTimestamp(DateTime time);  // whole seconds, until 2038
int64_t ToUnixTimestampMilliseconds(DateTime time);
inline DateTime FromUnixTimeStampSeconds(int64_t seconds) { return DateTime(std::chrono::seconds(seconds)); }
inline DateTime FromUnixTimeStampMilliseconds(int64_t ms) { return DateTime(std::chrono::milliseconds(ms)); }
inline DateTime StartOfDay(DateTime time) { return std::chrono::floor<std::chrono::days>(time); }
inline DateTime EndOfDay(DateTime time) { return StartOfDay(time) + std::chrono::days(1) - TimeSpan(1); }
std::string ToShortTimeString(TimeSpan span);  // "26:0:5" for 26 hours and 5 seconds
std::tm ToLocalTime(DateTime time);            // the device's calendar

// The game's clock: the game server's time, advanced by the program's own monotonic clock. Changing the device's clock
// doesn't affect it. Until the server's time is known, it is the device's time.
class UnbiasedTime {
 public:
  static DateTime Now();
  static int32_t ToUnixSeconds() { return ToUnixTimestamp(Now()); }
  static int64_t ToUnixMiliSeconds() { return ToUnixTimestampMilliseconds(Now()); }

  static bool IsInitialized();                     // the server's time is known
  static void SetServerTime(DateTime serverTime);  // after every authentication
};

}  // namespace zr
