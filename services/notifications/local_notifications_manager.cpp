/*
 * Decides when reminders are scheduled again and what a tap on one leads to. The start routine
 * waits for the age check, connects to the device's service and replaces the whole schedule; later
 * events then refresh parts of it. A tap leaves its id in a field, and TryOpenScreen takes it from
 * there when a screen may be opened. The tap and the return of the focus can come in either order,
 * and a flag joins the two.
 */
#include "services/notifications/local_notifications_manager.h"

#include "platform/core/application.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "services/events/menus/menu_events.h"
#include "services/upward/reminder_facts.h"
#include "services/upward/reminder_screens.h"
#include "services/upward/screen_facts.h"

namespace zr {

namespace {

bool IsBetween(int id, NotificationTypes first, NotificationTypes last) {
  return id >= static_cast<int>(first) && id <= static_cast<int>(last);
}

void ReportNotification(int id, bool accepted) {
  AnalyticEventNotifications::Notification(AnalyticEventNotifications::NotificationType::Base, id, accepted,
                                           LocalNotificationsManager::GetNotificationNameById(id));
}

// The ranges are tested first, and the switch handles single ids. Of the daily ticket slots just
// the first, 15, leads to the inbox; 16 to 30 reach the default and open nothing. SeasonsFinish,
// 34, lies outside the season range of 31 to 33 and goes to the garage.
void OpenScreenOf(int id) {
  using enum NotificationTypes;
  constexpr int racePassTab = 0, dailyTasksTab = 1;
  ReminderScreens& screens = Upward<ReminderScreens>::Get();
  if (IsBetween(id, LeaguesSlot1, LeaguesSlot8)) return screens.OpenLeagueModeScreen();
  if (IsBetween(id, SeasonsCloseToEnd, SeasonsStart)) return screens.OpenSeasonsScreen(racePassTab);
  if (IsBetween(id, SeasonsDailyTasksMinSlot, SeasonsDailyTasksMaxSlot))
    return screens.OpenSeasonsScreen(dailyTasksTab);
  switch (static_cast<NotificationTypes>(id)) {
    case Lootbox: return screens.OpenLootboxScreen(true);
    case DailyReward: return screens.OpenShopOnDailyReward();
    case Tickets: return screens.ShowEventHub();
    case DailyTicketsSlotMin: return screens.ShowInboxMail();
    case SeasonsFinish: return screens.ShowGarageScreen();
    default: return;
  }
}

}  // namespace

// --- when the reminders are updated; reminders.cpp has the kinds ---

void LocalNotificationsManager::OnStarted() {
  // Focus changes can arrive while the routine below still waits for the age, so the handler
  // checks that for itself.
  Application::onFocusChanged.Add(this, &LocalNotificationsManager::OnFocusChanged);
  StartRoutine(StartWhenAgeIsKnown());
}

Routine LocalNotificationsManager::StartWhenAgeIsKnown() {
  while (!Profile::IsAgeChecked()) co_await NextFrame();
  LocalNotificationsSdk& sdk = Outside<LocalNotificationsSdk>::Get();
  // Both handlers are added before Initialize, so that a tap or delivery it reports reaches them.
  sdk.onTapped.Add(this, &LocalNotificationsManager::OnTapped);
  sdk.onReceived.Add(this, [](const std::vector<int>& ids) {
    for (const int id : ids) ReportNotification(id, false);
  });
  LogInfo("LocalNotificationsManager init!");
  sdk.Initialize();
  co_await NextFrame();
  co_await NextFrame();
  ScheduleNotificationsOnStart();
}

void LocalNotificationsManager::ScheduleNotificationsOnStart() {
  LogInfo("Init local notification");
  // Everything left from an earlier session goes, and the calls below build the schedule anew from
  // the present state. The tickets and absence reminders are missing here because they wait for
  // the first profile update.
  Outside<LocalNotificationsSdk>::Get().CancelAll();
  UpdateLootboxNotification();
  UpdateDailyRewardNotification();
  UpdateLeaguesNotification();
  UpdateDailyTicketsNotification();
  UpdateDailyVaziruruNotification();
  UpdateSeasonNotifications();
  UpdateOfferNotifications();
  Upward<ReminderFacts>::Get().OnUpdateSeasonState().Add(this,
                                                         &LocalNotificationsManager::OnFirstSeasonState);
  Upward<ReminderFacts>::Get().OnUpdateOffers().Add(this,
                                                    &LocalNotificationsManager::UpdateOfferNotifications);
  Profile::onProfileUpdate.Add(this, &LocalNotificationsManager::OnFirstProfileUpdate);
}

void LocalNotificationsManager::OnFirstSeasonState() {
  // The handler removes itself, so this event refreshes the seasons once. Later changes are picked
  // up when the game loses the focus.
  Upward<ReminderFacts>::Get().OnUpdateSeasonState().Remove(this,
                                                            &LocalNotificationsManager::OnFirstSeasonState);
  LogInfo("Update state local season notification");
  UpdateSeasonNotifications();
}

void LocalNotificationsManager::OnFirstProfileUpdate() {
  Profile::onProfileUpdate.Remove(this, &LocalNotificationsManager::OnFirstProfileUpdate);
  UpdateTicketsNotification();
  UpdateAbsentNotification();
}

void LocalNotificationsManager::OnFocusChanged(bool hasFocus) {
  // Until the profile has been synchronised, the age is known and the client values are there, a
  // focus change leaves both the schedule and the tap state alone.
  if (!ProfileSaveLoad::wasSync || !Profile::IsAgeChecked() || !Profile::Server().clientValues) return;
  if (hasFocus) {
    // If the tap came before the focus, its id is already stored and TryOpenScreen finds it here.
    // If the tap is still to come, the flag stays set and lets OnTapped open the screen itself.
    _checkOnApplicationFocus = true;
    if (Upward<ScreenFacts>::Get().IsGarageScreenTop()) TryOpenScreen();
    return;
  }
  UpdateLootboxNotification();
  UpdateTicketsNotification();
  UpdateAbsentNotification();
  UpdateLeaguesNotification();
  UpdateSeasonNotifications();
}

// --- taps ---

void LocalNotificationsManager::OnTapped(int id) {
  LogInfo("lnm on click::{0}", id);
  _openScreenNotificationId = id;
  ReportNotification(id, true);
  // The flag is cleared even when a race keeps the screen from opening. The id stays stored then,
  // and a later TryOpenScreen can still use it.
  if (std::exchange(_checkOnApplicationFocus, false) && !Upward<ReminderFacts>::Get().IsInRace())
    TryOpenScreen();
}

void LocalNotificationsManager::TryOpenScreen() {
  if (!Instance() || !Instance()->IsNeedOpenScreen()) return;
  // The id is taken out before the screen opens, so a second call finds zero and does nothing.
  const int id = std::exchange(Instance()->_openScreenNotificationId, 0);
  Instance()->_checkOnApplicationFocus = false;
  LogInfo("try open scene::{0}", id);
  OpenScreenOf(id);
}

std::string LocalNotificationsManager::GetNotificationNameById(int id) {
  using enum NotificationTypes;
  // Ids with a member of their own get its name, so the ranges matter just for those between: 15
  // gives DailyTicketsSlotMin, 16 gives DailyTicketsSlot, and 14, which is in neither, gives
  // unknown.
  if (const EnumInfo::Member* member = EnumOf<NotificationTypes>().Find(id)) return std::string(member->name);
  if (IsBetween(id, DailyTicketsSlotMin, DailyTicketsSlotMax)) return "DailyTicketsSlot";
  return IsBetween(id, SeasonsDailyTasksMinSlot, SeasonsDailyTasksMaxSlot) ? "SeasonsDailyTasksSlot"
                                                                           : "unknown";
}

void LocalNotificationsManager::Describe(FieldTable& table) {
  using Manager = LocalNotificationsManager;
  table.Field("weekAbsence", &Manager::_weekAbsence)
      .Field("daysAbsence", &Manager::_daysAbsence)
      .Field("lootbox", &Manager::_lootbox)
      .Field("dailyReward", &Manager::_dailyReward)
      .Field("tickets", &Manager::_tickets)
      .Field("leagues", &Manager::_leagues)
      .Field("dailyTickets", &Manager::_dailyTickets)
      .Field("dailyVaziruru", &Manager::_dailyVaziruru)
      .Field("seasonStart", &Manager::_seasonStart)
      .Field("seasonFinish", &Manager::_seasonFinish)
      .Field("seasonCloseToEnd", &Manager::_seasonCloseToEnd)
      .Field("seasonMid", &Manager::_seasonMid)
      .Field("beginnerPackCloseToEnd", &Manager::_beginnerPackCloseToEnd)
      .Field("defaultNotificationPeriodDays", &Manager::_defaultNotificationPeriodDays)
      .Field("scheduler", &Manager::_scheduler);
}
template struct Registered<LocalNotificationsManager>;

}  // namespace zr
