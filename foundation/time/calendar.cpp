/*
 * Converts between UTC times and the texts of the configuration, and answers questions about the
 * current day. The strict parsers compare the text with a digit pattern before they read any
 * field, and check the ranges afterwards. The questions about today take the time from
 * UnbiasedTime, and days begin at midnight UTC.
 */
#include "foundation/time/calendar.h"

#include <algorithm>
#include <ctime>

#include "foundation/text/text.h"
#include "platform/core/format.h"
#include "platform/maths/maths.h"

namespace zr {

namespace {

// Every 0 of the pattern stands for a digit, every other character for itself.
bool MatchesDigitPattern(std::string_view text, std::string_view pattern) {
  // Texts of different length are never equal, so nothing may be missing or left over.
  return std::ranges::equal(text, pattern, [](char found, char wanted) {
    return wanted == '0' ? found >= '0' && found <= '9' : found == wanted;
  });
}

}  // namespace

int64_t ToCalendarTicks(DateTime time) {
  // A day is 864,000,000,000 of these ticks.
  constexpr DateTime firstDay = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
  return (time - firstDay).count();
}

std::optional<DateTime> ParseDate(std::string_view text) {
  // This has to come first: the fields below are dereferenced unchecked, which only works because
  // they are known to be digits.
  if (!MatchesDigitPattern(text, "00.00.0000")) return std::nullopt;
  const std::vector<std::string_view> fields = Split(text, ".");
  const std::chrono::year_month_day date{std::chrono::year(*ParseInt(fields[2])),
                                         std::chrono::month(unsigned(*ParseInt(fields[1]))),
                                         std::chrono::day(unsigned(*ParseInt(fields[0])))};
  // Turns away what the pattern lets through, such as month 13 or 29.02.2023.
  if (!date.ok()) return std::nullopt;
  return std::chrono::sys_days(date);
}

std::optional<DateTime> ParseDateTime(std::string_view text) {
  if (!MatchesDigitPattern(text, "00.00.0000 00:00:00")) return std::nullopt;
  // Gives four fields: the date, hours, minutes and seconds.
  const std::vector<std::string_view> fields = Split(text, " :");
  const std::optional<DateTime> date = ParseDate(fields[0]);
  const int hours = *ParseInt(fields[1]), minutes = *ParseInt(fields[2]), seconds = *ParseInt(fields[3]);
  // The pattern allows 99 in each place, so the limits are checked here; 24:00:00 is not accepted.
  if (!date || hours > 23 || minutes > 59 || seconds > 59) return std::nullopt;
  return *date + std::chrono::hours(hours) + std::chrono::minutes(minutes) + std::chrono::seconds(seconds);
}

std::optional<DateTime> ParseScheduleTime(const std::string& text) {
  // Zeroed because the format sets no seconds, and timegm would read them.
  std::tm calendar{};
  const char* rest = strptime(text.c_str(), "%d.%m.%Y-%H:%M", &calendar);
  // strptime returns null when the text doesn't match, otherwise the place where it stopped;
  // anything left there makes the text invalid.
  if (!rest || *rest) return std::nullopt;
  // timegm takes the fields as UTC, where mktime would use the machine's time zone.
  return FromUnixTimeStampSeconds(timegm(&calendar));
}

std::string ToDateText(DateTime time) {
  // floor, unlike a plain cast, also puts times before 1970 on their own day.
  const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(time));
  return Format("{0:00}.{1:00}.{2:0000}", unsigned(date.day()), unsigned(date.month()), int(date.year()));
}

std::string ToDateTimeText(DateTime time) {
  // The time since midnight is below 24 hours, so the timer's form serves as the time of day.
  return ToDateText(time) + " " + GetLongTimerText(time - StartOfDay(time));
}

// The period's denominator is the number of ticks in a second: 1.5 seconds are 15,000,000 ticks of
// 100 nanoseconds.
TimeSpan FromSeconds(double seconds) { return TimeSpan(ToInteger<int64_t>(seconds * TimeSpan::period::den)); }

TimeSpan GetTimeToMidnight() {
  // Read once, so that midnight can't pass between two readings. Exactly at midnight the result is
  // a whole day, not zero.
  const DateTime now = UnbiasedTime::Now();
  return StartOfDay(now) + std::chrono::days(1) - now;
}

bool IsNewDayTimestamp(int64_t unixSeconds) {
  return FromUnixTimeStampSeconds(unixSeconds) >= StartOfDay(UnbiasedTime::Now());
}

bool IsWeekend() {
  const std::chrono::weekday today(std::chrono::floor<std::chrono::days>(UnbiasedTime::Now()));
  return today == std::chrono::Saturday || today == std::chrono::Sunday;
}

// Hours don't wrap at 24: 108,307 seconds are "30:05:07". Fractions are dropped, so 59.9 seconds
// show as "00:00:59".
std::string GetLongTimerText(TimeSpan span) {
  const std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::seconds>(span));
  return Format("{0:00}:{1:00}:{2:00}", clock.hours().count(), clock.minutes().count(),
                clock.seconds().count());
}

}  // namespace zr
