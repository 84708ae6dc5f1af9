#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/time/unbiased_time.h"

namespace zr {

// Dates as the configuration writes them, and the days of the game. Both are UTC.

inline constexpr int secondsPerDay = 86'400;

// Null unless the text has exactly this form and names a real date.
std::optional<DateTime> ParseDate(std::string_view text);      // "dd.MM.yyyy"
std::optional<DateTime> ParseDateTime(std::string_view text);  // "dd.MM.yyyy HH:mm:ss"
std::string ToDateText(DateTime time);                         // "dd.MM.yyyy"
std::string ToDateTimeText(DateTime time);                     // "dd.MM.yyyy HH:mm:ss"

// As the schedule of limited-time events writes it: "dd.MM.yyyy-HH:mm", also without leading zeros.
std::optional<DateTime> ParseScheduleTime(const std::string& text);

int64_t ToCalendarTicks(DateTime time);  // 100 nanoseconds each, since the start of the year 1
inline double TotalSeconds(TimeSpan span) { return std::chrono::duration<double>(span).count(); }
TimeSpan FromSeconds(double seconds);

// By the server's clock.
TimeSpan GetTimeToMidnight();
bool IsNewDayTimestamp(int64_t unixSeconds);  // it lies at or after today's midnight
bool IsWeekend();

std::string GetLongTimerText(TimeSpan span);  // "30:05:07"

}  // namespace zr
