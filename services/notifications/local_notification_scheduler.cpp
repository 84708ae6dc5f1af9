/*
 * Builds the device requests for a reminder from its description and the caller's overrides. With
 * just a delay the moment is counted from now and used as it is; with a given moment it is first
 * brought into the day. Both ways end in ScheduleEnsured, which takes the moment as final and
 * hands the whole series over under one id.
 */
#include "services/notifications/local_notification_scheduler.h"

#include "foundation/localization/localization.h"

namespace zr {

LocalTime LocalNotificationScheduler::Now() { return Outside<LocalNotificationsSdk>::Get().Now(); }
void LocalNotificationScheduler::Cancel(int id) { Outside<LocalNotificationsSdk>::Get().Cancel(id); }

void LocalNotificationScheduler::Schedule(const NotificationDescription& description,
                                          const Custom& custom) const {
  ScheduleEnsured(description, Now() + std::chrono::seconds(description.delay), custom);
}

void LocalNotificationScheduler::Schedule(const NotificationDescription& description, LocalTime moment,
                                          const Custom& custom) const {
  ScheduleEnsured(description, EnsureNotificationDate(moment, description.delay), custom);
}

void LocalNotificationScheduler::ScheduleEnsured(const NotificationDescription& description, LocalTime moment,
                                                 const Custom& custom) {
  // A custom id lets several reminders share one description, as the league slots do.
  const int id = custom.id.value_or(description.Id());
  std::vector<LocalNotificationsSdk::Request> repetitions;
  // The first showing is not counted as a repeat: repeat 0 gives one request, and repeat 2 gives
  // three, at the moment and one and two intervals later.
  for (int i = 0; i <= description.repeat; i++)
    repetitions.push_back({moment + i * std::chrono::seconds(description.repeatInterval),
                           custom.title.value_or(Localize(description.title)),
                           custom.text.value_or(Localize(description.text)), id});
  Outside<LocalNotificationsSdk>::Get().Schedule(id, std::move(repetitions));
}

LocalTime LocalNotificationScheduler::EnsureNotificationDate(LocalTime moment, int delaySeconds) const {
  const LocalTime now = Now();
  if (moment <= now) moment = now + std::chrono::seconds(delaySeconds);
  // With a delay of zero a passed moment becomes exactly now, and is then returned without the
  // night check.
  return moment > now ? ExcludeFromNightTime(moment) : moment;
}

LocalTime LocalNotificationScheduler::ExcludeFromNightTime(LocalTime moment) const {
  using std::chrono::days, std::chrono::hours;
  const LocalTime midnight = std::chrono::floor<days>(moment);
  // With the default hours, 07:00 moves to 10:00 of the same day and 22:00 to 10:00 of the next,
  // while 21:59 stays.
  if (moment < midnight + hours(firstDayHour)) return midnight + hours(firstDayHour);
  return moment < midnight + hours(firstNightHour) ? moment : midnight + days(1) + hours(firstDayHour);
}

LocalTime LocalNotificationScheduler::PullBeforeNightTime(LocalTime moment) const {
  const LocalTime morning = ExcludeFromNightTime(moment);
  if (morning == moment) return moment;
  // The morning is already the one after the night, so one day back lands on the evening's own
  // date. From 07:00 on the 11th the morning is 10:00 on the 11th, and a day less plus 22 - 1 - 10
  // = 11 hours gives 21:00 on the 10th. That may lie before now, in which case Schedule falls back
  // to the delay.
  return morning - std::chrono::days(1) + std::chrono::hours(firstNightHour - 1 - firstDayHour);
}

void LocalNotificationScheduler::Describe(FieldTable& table) {
  table.Field("firstDayHour", &LocalNotificationScheduler::firstDayHour)
      .Field("firstNightHour", &LocalNotificationScheduler::firstNightHour);
}

void NotificationDescription::Describe(FieldTable& table) {
  table.Field("type", &NotificationDescription::type)
      .Field("delay", &NotificationDescription::delay)
      .Field("repeat", &NotificationDescription::repeat)
      .Field("repeatInterval", &NotificationDescription::repeatInterval)
      .Field("title", &NotificationDescription::title)
      .Field("text", &NotificationDescription::text);
}

}  // namespace zr
