#pragma once

#include <optional>
#include <string>

#include "platform/content/fields.h"
#include "services/notifications/local_notifications_sdk.h"

namespace zr {

// A notification's id is one of these values or lies in one of the two ranges.
enum class NotificationTypes {
  None = 0,
  Week = 1,
  Days = 2,
  Lootbox = 3,
  DailyReward = 4,
  Tickets = 5,
  LeaguesSlot1 = 6,
  LeaguesSlot2,
  LeaguesSlot3,
  LeaguesSlot4,
  LeaguesSlot5,
  LeaguesSlot6,
  LeaguesSlot7,
  LeaguesSlot8,
  DailyTicketsSlotMin = 15,
  DailyTicketsSlotMax = 30,
  SeasonsCloseToEnd = 31,
  SeasonsMid = 32,
  SeasonsStart = 33,
  SeasonsFinish = 34,
  DailyVaziruru = 35,
  BeginnerPackCloseToEnd = 50,
  SeasonsDailyTasksMinSlot = 100,
  SeasonsDailyTasksMaxSlot = 500,
};
template <>
struct EnumRange<NotificationTypes> {
  static constexpr int first = 0, last = 500;
};

// One kind of notification, as the content describes it.
struct NotificationDescription {
  NotificationTypes type = NotificationTypes::None;
  int delay = 0;            // seconds from now, where there is no moment or that has passed
  int repeat = 0;           // further times that it is shown
  int repeatInterval = 0;   // seconds
  std::string title, text;  // localisation keys

  int Id() const { return static_cast<int>(type); }
  static void Describe(FieldTable& table);
};

// Turns descriptions and moments into requests to the device, and keeps reminders out of the night.
struct LocalNotificationScheduler {
  int firstDayHour = 10;    // reminders may come from this hour on,
  int firstNightHour = 22;  // and no longer from this one

  // What takes the place of the description's own values. The texts are translated already.
  struct Custom {
    std::optional<std::string> title, text;
    std::optional<int> id;
  };

  // After the description's delay, also at night.
  void Schedule(const NotificationDescription& description, const Custom& custom = {}) const;
  void Schedule(const NotificationDescription& description, LocalTime moment,
                const Custom& custom = {}) const;
  static void Cancel(int id);

  // A moment that has passed becomes now plus the delay, and one in the future is kept out of the night.
  LocalTime EnsureNotificationDate(LocalTime moment, int delaySeconds) const;
  LocalTime ExcludeFromNightTime(LocalTime moment) const;  // moves it to the next morning
  LocalTime PullBeforeNightTime(LocalTime moment) const;   // moves it to the last hour of the evening before

  static LocalTime Now();
  static void Describe(FieldTable& table);

 private:
  static void ScheduleEnsured(const NotificationDescription& description, LocalTime moment,
                              const Custom& custom);
};

}  // namespace zr
