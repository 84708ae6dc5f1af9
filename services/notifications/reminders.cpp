/*
 * Works out from the state of the game when each kind of reminder is due, fills names into its
 * texts and gives it to the scheduler. An update can be repeated at will, because scheduling under
 * an id replaces what was there. Several kinds are cancelled when their reason has gone, such as a
 * full ticket store or a missing season. Time left is added to the device's clock, on which the
 * schedule runs.
 */
#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/text/text.h"
#include "foundation/upward/features.h"
#include "platform/core/log.h"
#include "schema/types/mail.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "services/notifications/local_notifications_manager.h"
#include "services/upward/progress_facts.h"
#include "services/upward/reminder_facts.h"

// The kinds of reminder: when each is due and what it says.

namespace zr {

namespace {

const ReminderFacts& Reminded() { return Upward<ReminderFacts>::Get(); }

LocalTime FromNow(TimeSpan span) {
  // Fractions are rounded up, so that a reminder does not come before its timer has run out: 59.2
  // seconds become 60.
  return LocalNotificationScheduler::Now() + std::chrono::ceil<std::chrono::seconds>(span);
}
LocalTime FromNow(int seconds) { return FromNow(std::chrono::seconds(seconds)); }
LocalTime LastMidnight() { return std::chrono::floor<std::chrono::days>(LocalNotificationScheduler::Now()); }

// Reads "hh:mm" and "hh:mm:ss".
std::optional<std::chrono::seconds> ParseTimeOfDay(std::string_view text) {
  const std::vector<std::string_view> fields = Split(text, ":");
  if (fields.size() < 2 || fields.size() > 3) return {};
  int seconds = 0;
  for (size_t i = 0; i < 3; i++) {
    // Missing seconds count as zero, which lets both forms run through the same three steps. For
    // "20:00" the sum goes 20, 1200, 72000.
    const std::optional<int> value = i < fields.size() ? ParseInt(fields[i]) : 0;
    // Hours must be below 24 and the other fields below 60; text that is not a number fails here
    // as well.
    if (!value || *value < 0 || *value >= (i == 0 ? 24 : 60)) return {};
    seconds = seconds * 60 + *value;
  }
  return std::chrono::seconds(seconds);
}

LocalNotificationsSdk& InitializedSdk() {
  LocalNotificationsSdk& sdk = Outside<LocalNotificationsSdk>::Get();
  // The static updates can be called apart from the start routine, so they make sure of the
  // service themselves.
  if (!sdk.IsInitialized()) sdk.Initialize();
  return sdk;
}

}  // namespace

void LocalNotificationsManager::UpdateLootboxNotification() {
  const Ref<LocalNotificationsManager> self = Instance();
  if (!self) return;
  const std::vector<ReminderFacts::OpeningLootbox> boxes = Reminded().OpeningLootboxes();
  if (boxes.empty()) return self->_scheduler.Cancel(self->_lootbox.Id());
  // All boxes share one id, so the one that is ready first gets the reminder: with 5 hours and 1
  // hour left, it names the second box.
  const auto first = std::ranges::min(boxes, {}, &ReminderFacts::OpeningLootbox::timeLeft);
  self->_scheduler.Schedule(self->_lootbox, FromNow(first.timeLeft),
                            {.title = Format(Localize(self->_lootbox.title), Localize(first.boxName))});
}

void LocalNotificationsManager::UpdateDailyRewardNotification() {
  // The copy carries a delay up to the next midnight, for example 10800 seconds at 21:00.
  // Scheduling by delay skips the night check, which would otherwise move the reminder to the
  // morning.
  NotificationDescription atMidnight = _dailyReward;
  atMidnight.delay = static_cast<int>((LastMidnight() + std::chrono::days(1) - _scheduler.Now()).count());
  _scheduler.Schedule(atMidnight);
}

void LocalNotificationsManager::UpdateLeaguesNotification() {
  const bool isUnlocked = Features().IsUnlocked(Feature::Leagues);
  std::vector<LocalTime> taken;
  int id = _leagues.Id();
  for (const ReminderFacts::LeagueSlot& slot : Reminded().LeagueSlots()) {
    // The id advances for skipped slots too, so a slot keeps its number whatever the others do.
    // Cancelling before the checks removes the reminder of a slot that is now locked, has no next
    // race or is too close to another.
    _scheduler.Cancel(++id);
    if (!isUnlocked || !slot.hasNextRace) continue;
    // The night is taken out before the comparison, so two slots that both move to 10:00 count as
    // close. Schedule checks the moment again, but a future one in the daytime passes unchanged.
    const LocalTime moment =
        _scheduler.EnsureNotificationDate(FromNow(slot.secondsToRotation), _leagues.delay);
    auto isClose = [moment](LocalTime other) {
      return std::chrono::abs(other - moment) < simultaneouslyRange;
    };
    // Slots are compared with those already accepted, in list order. With 60, 70 and 105 minutes
    // to go, the second is dropped at 10 minutes from the first, and the third is kept at 45.
    if (std::ranges::any_of(taken, isClose)) continue;
    taken.push_back(moment);
    _scheduler.Schedule(_leagues, moment, {.text = Format(Localize(_leagues.text), slot.goalName), .id = id});
  }
}

void LocalNotificationsManager::UpdateTicketsNotification() {
  const RefillableResource& tickets = Profile::Instance()->Tickets();
  // A full store has nothing to wait for, so an earlier reminder is withdrawn.
  if (tickets.Current() >= tickets.Max())
    _scheduler.Cancel(_tickets.Id());
  else
    _scheduler.Schedule(_tickets, FromNow(tickets.TimeRemain()));
}

void LocalNotificationsManager::UpdateDailyTicketsNotification() {
  const Ref<LocalNotificationsManager> self = Instance();
  if (!self) return;
  LocalNotificationsSdk& sdk = InitializedSdk();
  int id = static_cast<int>(NotificationTypes::DailyTicketsSlotMin);
  for (const auto& mail : RemotePrefabsManager::Prefabs().mailTemplates) {
    const auto timeOfDay = ParseTimeOfDay(mail->creationTime);
    if (mail->key != "DailyTickets" || !timeOfDay) continue;
    // Both ends count: a period of 2 covers today and the two days after it.
    for (int day = 0; day <= self->_defaultNotificationPeriodDays; day++) {
      const LocalTime due = LastMidnight() + *timeOfDay + std::chrono::days(day);
      // A moment that has passed uses up no id, so the slots fill without gaps. At 21:00 a time of
      // 20:00 gives slot 15 to tomorrow and 16 to the day after.
      if (due <= sdk.Now()) continue;
      // The check comes before the id is used, because ids past 30 belong to other kinds.
      if (id > static_cast<int>(NotificationTypes::DailyTicketsSlotMax))
        return LogError("Out of range daily tickets notification id");
      sdk.Schedule(id, {{self->_scheduler.ExcludeFromNightTime(due), self->_dailyTickets.title,
                         self->_dailyTickets.text, id}});
      id++;
    }
  }
}

void LocalNotificationsManager::UpdateDailyVaziruruNotification() {
  if (!Instance()) return;
  InitializedSdk();
  const std::optional<ReminderFacts::DailyOffer> offer = Reminded().DailyVaziruruOffer();
  if (!offer) return;
  const DateTime next = offer->lastTimeRewardReceived + std::chrono::days(1);
  // A reward that would fall due after the offer has expired gets no reminder. The wait is
  // measured on UnbiasedTime and then added to the device's clock, so a difference between the two
  // clocks does not shift it.
  if (next <= offer->timeExpiration)
    Instance()->_scheduler.Schedule(Instance()->_dailyVaziruru, FromNow(next - UnbiasedTime::Now()));
}

void LocalNotificationsManager::UpdateSeasonNotifications() {
  UpdateNextSeasonNotifications();
  UpdateCurrentSeasonNotifications();
}

void LocalNotificationsManager::UpdateNextSeasonNotifications() {
  const std::optional<ReminderFacts::Season> season = Reminded().NextSeason();
  if (!season) {
    _scheduler.Cancel(_seasonStart.Id());
    return LogInfo("Next season was not found");
  }
  if (!Reminded().IsSeasonUnlocked()) return;
  LogInfo("Set start season notification: {0}", season->secondsTillStart);
  ScheduleSeason(_seasonStart, season->name, season->secondsTillStart);
}

void LocalNotificationsManager::UpdateCurrentSeasonNotifications() {
  const std::optional<ReminderFacts::Season> season = Reminded().CurrentSeason();
  if (!season) {
    // All three reminders belong to the running season, so they go together when there is none.
    for (const int id : {_seasonFinish.Id(), _seasonMid.Id(), _seasonCloseToEnd.Id()}) _scheduler.Cancel(id);
    return;
  }
  LogInfo("Init current season notification");
  LogInfo("Set one day to end season notification: {0}", season->secondsTillOneDayToEnd);
  ScheduleSeason(_seasonCloseToEnd, season->name, season->secondsTillOneDayToEnd);
  LogInfo("Set finish season notification: {0}", season->secondsTillFinish);
  ScheduleSeason(_seasonFinish, season->name, season->secondsTillFinish);
  LogInfo("Set mid season notification: {0}", season->secondsTillMid);
  ScheduleSeason(_seasonMid, season->name, season->secondsTillMid);
}

void LocalNotificationsManager::ScheduleSeason(const NotificationDescription& description,
                                               const std::string& name, int seconds) {
  // A moment that has passed must be stopped here, because the scheduler would turn it into now
  // plus the delay and announce something that is over.
  if (seconds < 1) return _scheduler.Cancel(description.Id());
  _scheduler.Schedule(description, FromNow(seconds),
                      {Format(Localize(description.title), name), Format(Localize(description.text), name)});
}

// The morning after would be too late for this reminder, so one that falls into the night comes the evening before.
void LocalNotificationsManager::UpdateOfferNotifications() {
  constexpr std::chrono::hours warning{1};
  // The first pack in the list with more than an hour left gets the one reminder, even if a later
  // pack ends sooner. The cancel below is reached when no pack qualifies.
  for (const TimeSpan left : Reminded().BeginnerPacksTimeLeft())
    if (left > warning)
      return _scheduler.Schedule(_beginnerPackCloseToEnd,
                                 _scheduler.PullBeforeNightTime(FromNow(left - warning)));
  _scheduler.Cancel(static_cast<int>(NotificationTypes::BeginnerPackCloseToEnd));
}

void LocalNotificationsManager::UpdateAbsentNotification() {
  // The text is translated before the name goes in, since the placeholder is part of the
  // translation and not of the key.
  auto withName = [](const std::string& text) {
    return ReplaceAll(Localize(text), "<playername>", Upward<ProgressFacts>::Get().PlayerNameForUI());
  };
  // Both count their delay from now, so each update pushes them further away and they come due
  // after the player has stayed away that long.
  _scheduler.Schedule(_weekAbsence, {.title = withName(_weekAbsence.title)});
  _scheduler.Schedule(_daysAbsence, {.text = withName(_daysAbsence.text)});
}

}  // namespace zr
