#pragma once

#include <string>

#include "foundation/startup/singletons.h"
#include "services/notifications/local_notification_scheduler.h"

namespace zr {

// Schedules the reminders that the device shows while the game is not running, and opens the matching screen when the
// player taps one. It updates them at the start, when the game loses the focus and when offers or seasons change. The
// static entries do nothing without the component.
class LocalNotificationsManager : public SingletonDontdestroy<LocalNotificationsManager> {
 public:
  static void UpdateLootboxNotification();
  static void UpdateDailyTicketsNotification();
  static void UpdateDailyVaziruruNotification();
  static void TryOpenScreen();  // of the notification that was tapped, once

  bool IsNeedOpenScreen() const { return _openScreenNotificationId != 0; }
  static std::string GetNotificationNameById(int id);

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  // League slots closer than this share a reminder.
  static constexpr std::chrono::minutes simultaneouslyRange{30};

  Routine StartWhenAgeIsKnown();
  void ScheduleNotificationsOnStart();
  void OnFocusChanged(bool hasFocus);
  void OnFirstSeasonState();
  void OnFirstProfileUpdate();
  void OnTapped(int id);

  void UpdateDailyRewardNotification();
  void UpdateLeaguesNotification();
  void UpdateTicketsNotification();
  void UpdateAbsentNotification();
  void UpdateSeasonNotifications();
  void UpdateNextSeasonNotifications();
  void UpdateCurrentSeasonNotifications();
  void ScheduleSeason(const NotificationDescription& description, const std::string& name, int seconds);
  void UpdateOfferNotifications();

  NotificationDescription _weekAbsence, _daysAbsence, _lootbox, _dailyReward, _tickets, _dailyTickets,
      _dailyVaziruru;
  NotificationDescription _leagues;  // a slot's id is this type's value plus the slot's number
  NotificationDescription _seasonStart, _seasonFinish, _seasonCloseToEnd, _seasonMid, _beginnerPackCloseToEnd;
  int _defaultNotificationPeriodDays = 2;  // days after today for which the daily tickets are announced
  LocalNotificationScheduler _scheduler;

  int _openScreenNotificationId = 0;  // tapped, and its screen is not open yet
  bool _checkOnApplicationFocus = false;
};

}  // namespace zr
