#pragma once

#include <chrono>
#include <cstdint>

#include "foundation/time/calendar.h"

// The server's days begin at midnight UTC and are numbered from 1 January 1970. Timestamps are Unix seconds.

namespace zr {

inline constexpr int daysPerWeek = 7;

inline int32_t DayOf(int32_t timestamp) { return timestamp / secondsPerDay; }
inline int32_t DayOf(DateTime time) { return DayOf(ToUnixTimestamp(time)); }
inline int32_t TimestampOfDay(int32_t day) { return day * secondsPerDay; }

// 1 is Monday, 7 Sunday.
inline int WeekdayOf(int32_t day) {
  return int(std::chrono::weekday(std::chrono::sys_days(std::chrono::days(day))).iso_encoding());
}
inline int32_t MondayOf(int32_t day) { return day - WeekdayOf(day) + 1; }

// 1 is the first of January.
inline int32_t DayOfYear(int32_t day) {
  const std::chrono::sys_days date{std::chrono::days(day)};
  const std::chrono::year year = std::chrono::year_month_day(date).year();
  return int32_t((date - std::chrono::sys_days(year / std::chrono::January / 1)).count()) + 1;
}

}  // namespace zr
