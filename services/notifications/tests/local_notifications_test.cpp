/*
 * Checks the reminders against a clock that stands at noon on 10 January 2030 and timers that each
 * test fills in. The manager comes from its real template, and the results are read from the list
 * of the local service. Timers must be set before Start, which schedules from them; a later change
 * shows after another update. Expected texts therefore depend on the content as well as on the
 * code.
 */
#include "foundation/time/calendar.h"
#include "foundation/upward/features.h"
#include "platform/content/resources.h"
#include "platform/core/application.h"
#include "schema/types/mail.h"
#include "services/notifications/local_notifications_manager.h"
#include "services/upward/reminder_facts.h"
#include "services/upward/reminder_screens.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

// Hours beyond 23 run on into the next day, so Today(24 + 10) is 10:00 on the 11th.
LocalTime Today(int hour, int minute = 0) {
  return std::chrono::local_days(std::chrono::year(2030) / 1 / 10) + std::chrono::minutes(hour * 60 + minute);
}

// Scheduling and cancelling are inherited, and just the clock is replaced; a test moves time by
// setting the field.
struct StoppedClockSdk : LocalNotificationsSdk::Local {
  LocalTime Now() const override { return now; }
  LocalTime now = Today(12);
};

// Questions that are not overridden here get the answers of the Absent base.
struct GivenTimers : Living, ReminderFacts::Absent {
  std::vector<OpeningLootbox> OpeningLootboxes() const override { return boxes; }
  std::vector<LeagueSlot> LeagueSlots() const override { return slots; }
  std::optional<Season> CurrentSeason() const override { return season; }
  std::vector<TimeSpan> BeginnerPacksTimeLeft() const override { return packs; }
  std::vector<OpeningLootbox> boxes;
  std::vector<LeagueSlot> slots;
  std::optional<Season> season;
  std::vector<TimeSpan> packs;
};

class LocalNotificationsTest : public AnalyticsTest {
 protected:
  // The manager and what it needs, with the timers that the test gives.
  void Start() {
    SceneObject& object = SceneObject::Create("singletons");
    IInitializable* singletons[] = {&object.Add<RemotePrefabsManager>(), &object.Add<Profile>()};
    // Both singletons finish Init before either gets LateInit, so the second step can rely on the
    // other being there.
    for (IInitializable* singleton : singletons) singleton->Init();
    for (IInitializable* singleton : singletons) singleton->LateInit();
    Profile::Server().accountType = schema::TAccountType::Adult;
    const auto manager =
        Copy(Resources::LoadTemplate<LocalNotificationsManager>("singletons/local_notifications"));
    // The template brings its own ReminderFacts. It has to go, and the test's timers must be
    // offered, before Init starts the manager.
    DestroyNow(Ref<Component>(dynamic_cast<Component*>(manager->Get<ReminderFacts>().Get())));
    Upward<ReminderFacts>::Offer(&timers);
    manager->Init();
    // The start routine waits two frames between initialising the service and scheduling, so the
    // reminders are not there right after Init.
    Frames(4);
  }
  // Day, time and texts of what is scheduled under the id.
  std::string Scheduled(int id) const {
    // The list is in order of time, so a repeated reminder shows its earliest request. An id with
    // nothing scheduled gives an empty text.
    for (const LocalNotificationsSdk::Request& request : sdk.Scheduled())
      if (request.id == id) {
        const std::string date = ToDateTimeText(DateTime(request.moment.time_since_epoch()));
        // The day is taken from the first two characters of the date text, and hours and minutes
        // from the five that start at position 11.
        return Format("{0} {1} {2} | {3}", date.substr(0, 2), date.substr(11, 5), request.title,
                      request.text);
      }
    return {};
  }
  StoppedClockSdk& sdk = Outside<LocalNotificationsSdk>::Install<StoppedClockSdk>();
  GivenTimers timers;
};

TEST_F(LocalNotificationsTest, KeepsRemindersOutOfTheNight) {
  const LocalNotificationScheduler scheduler;
  EXPECT_EQ(scheduler.ExcludeFromNightTime(Today(23, 30)), Today(24 + 10));
  EXPECT_EQ(scheduler.ExcludeFromNightTime(Today(7)), Today(10));
  EXPECT_EQ(scheduler.ExcludeFromNightTime(Today(21, 59)), Today(21, 59));
  EXPECT_EQ(scheduler.PullBeforeNightTime(Today(23, 30)), Today(21));
  // Late evening and early morning belong to the same night, so both lead back to 21:00 on the
  // 10th.
  EXPECT_EQ(scheduler.PullBeforeNightTime(Today(24 + 7)), Today(21));
  // 11:00 has passed at noon, so the delay of 11 hours counts from now and gives 23:00, which the
  // night check moves to the next morning.
  EXPECT_EQ(scheduler.EnsureNotificationDate(Today(11), 11 * 3600), Today(24 + 10));
}

TEST_F(LocalNotificationsTest, SchedulesEachKindAtTheStart) {
  timers.boxes = {{"Slow box", std::chrono::hours(5)}, {"Fast box", std::chrono::hours(1)}};
  // From noon these fall at 13:00, 13:10, 14:30 and 13:45. The second is too close to the first
  // and the third has no next race, which leaves ids 6 and 9 in use and 7 and 8 empty.
  timers.slots = {
      {true, 3600, "Race"}, {true, 4200, "Too close"}, {false, 9000, "Closed"}, {true, 6300, "Takedowns"}};
  // The negative middle has passed and must leave id 32 empty, while 7200 seconds put the last-day
  // reminder at 14:00.
  timers.season = {
      .name = "Winter", .secondsTillMid = -5, .secondsTillOneDayToEnd = 7200, .secondsTillFinish = 93600};
  // Half an hour is less than the warning time, so the second pack counts: 12 hours less one gives
  // 23:00, pulled forward to 21:00.
  timers.packs = {std::chrono::minutes(30), std::chrono::hours(12)};
  Start();

  EXPECT_EQ(Scheduled(3), "10 13:00 Fast box is ready | Open it and see what is inside.");
  // The daily reward keeps its midnight, as it is scheduled by delay and not by moment.
  EXPECT_TRUE(Scheduled(4).starts_with("11 00:00"));
  EXPECT_EQ(Scheduled(6), "10 13:00 A new league race | Up next: Race");
  EXPECT_EQ(Scheduled(7) + Scheduled(8), "");
  EXPECT_TRUE(Scheduled(9).starts_with("10 13:45"));
  EXPECT_EQ(Scheduled(31), "10 14:00 One day left | Winter ends tomorrow.");
  EXPECT_EQ(Scheduled(32), "");
  EXPECT_TRUE(Scheduled(50).starts_with("10 21:00"));
  EXPECT_NE(DataFiles::Read(LocalNotificationsSdk::Local::file)->find("Fast box"), std::string::npos);

  timers.boxes.clear();
  LocalNotificationsManager::UpdateLootboxNotification();
  EXPECT_EQ(Scheduled(3), "");
}

TEST_F(LocalNotificationsTest, AnnouncesTheDailyTicketsThatAreStillToCome) {
  Start();
  // The first time cannot be parsed, and its template must be passed over without using a slot.
  Configuration().mailTemplates = Records<schema::TMailMessageTemplate>(
      {{.key = "DailyTickets", .creationTime = "soon"}, {.key = "DailyTickets", .creationTime = "20:00:00"}});
  // Clearing what Start scheduled leaves the slots to the update under test.
  sdk.CancelAll();
  sdk.now = Today(21);
  LocalNotificationsManager::UpdateDailyTicketsNotification();
  // Eight characters hold the day and time. Today's 20:00 has passed at 21:00, so two of the three
  // days remain and slot 17 is empty.
  EXPECT_EQ(Scheduled(15).substr(0, 8) + Scheduled(16).substr(0, 8) + Scheduled(17), "11 20:0012 20:00");
}

TEST_F(LocalNotificationsTest, GreetsThePlayerByNameAndOpensTheScreenOfATapOnce) {
  struct Opened : Living, ReminderScreens::Absent {
    void ShowInboxMail() override { inbox++; }
    int inbox = 0;
  } opened;
  StartAsAdult();
  DestroyNow(Ref(dynamic_cast<Component*>(&Upward<ReminderScreens>::Get())));  // the menus' own provider
  Upward<ReminderScreens>::Offer(&opened);
  Profile::Server().name = "Ada";
  // Losing the focus schedules the absence reminders again, now with the name set above.
  Application::onFocusChanged.SafetyInvoke(false);
  EXPECT_NE(Scheduled(1).find("Ada, the city misses you"), std::string::npos);

  // Of these ids 15 alone leads to the inbox. The second TryOpenScreen finds the id already taken,
  // so the count stays at one.
  for (const int id : {16, 250, 14, 15}) {
    sdk.onTapped.SafetyInvoke(id);
    LocalNotificationsManager::TryOpenScreen();
    LocalNotificationsManager::TryOpenScreen();
  }
  EXPECT_EQ(opened.inbox, 1);
  // Reports are made for all four taps, whether or not a screen opens. 15 is named after its enum
  // member, unlike 16, which is named after its range.
  EXPECT_EQ(All("notifications", "name"),
            R"(["DailyTicketsSlot","SeasonsDailyTasksSlot","unknown","DailyTicketsSlotMin"])");
}

}  // namespace
}  // namespace zr
