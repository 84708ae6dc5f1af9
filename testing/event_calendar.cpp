/*
 * Moves a test to a chosen day, through the server's clock file and, once it is initialized, the
 * game's UnbiasedTime.
 */
#include "testing/event_calendar.h"

#include <filesystem>

#include "foundation/time/calendar.h"

namespace zr {

EventCalendar::EventCalendar(int day) {
  _current = this;
  MoveTo(day);
}

void EventCalendar::MoveTo(int day, TimeSpan timeOfDay) {
  // Day 0 is the parsed date itself.
  const DateTime time = *ParseDate("04.01.2027") + std::chrono::days(day) + timeOfDay;
  _folder.Write("next", std::to_string(ToUnixTimestampMilliseconds(time)));
  std::filesystem::rename(_folder.Path() / "next", ClockFile());  // the server never reads half a number
  if (UnbiasedTime::IsInitialized()) UnbiasedTime::SetServerTime(time);
}

}  // namespace zr
