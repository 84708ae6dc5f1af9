/*
 * Checks the new player's tasks on three sides: how moments map to programme days, how completed
 * tasks become toasts and notification counts, and which currency the task texts name. The tests
 * run offline on the economy fixture and write the state, the clock and the configuration
 * themselves.
 */
#include "foundation/localization/localization.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "meta/tests/economy_fixture.h"
#include "server/profile/profile_save_load.h"
#include "services/upward/task_toasts.h"

namespace zr {

namespace {

using schema::TDailyTaskType;
using NewUserTasksTest = EconomyTest;

TEST_F(NewUserTasksTest, DaysAreUtcDaysWithinTheProgramme) {
  StartOffline();
  // From 15:30 to 15:30 seven days later the programme touches eight UTC days, which is why a day
  // 8 turns up although daysCount is 7.
  Profile::Server().newUserTasksState = schema::TNewUserTasksState{
      .startTimestamp = Timestamp("01.03.2021 15:30:00"), .endTimestamp = Timestamp("08.03.2021 15:30:00")};
  // Day 2 begins at midnight, not 24 hours after the start: one second past it already counts.
  for (const auto& [now, day] : {std::pair("01.03.2021 20:00:00", 1), std::pair("02.03.2021 00:00:01", 2),
                                 std::pair("08.03.2021 00:00:01", 8)}) {
    SetTime(now);
    EXPECT_EQ(NewUserTasksManager::GetCurrentDayByTime(), day);
  }
  EXPECT_EQ(NewUserTasksManager::GetDayStart(2), Timestamp("02.03.2021 00:00:00"));
  EXPECT_EQ(NewUserTasksManager::GetDayEnd(7), Timestamp("07.03.2021 23:59:59"));
  // Day 8 would last until 23:59:59, but the programme's end at 15:30 cuts it short.
  EXPECT_EQ(NewUserTasksManager::GetDayEnd(8), Timestamp("08.03.2021 15:30:00"));
}

TEST_F(NewUserTasksTest, EachCompletionIsAnnouncedOnce) {
  // Records the new player's task messages and swallows the other toasts, so that the count below
  // concerns these tasks alone.
  struct Toasts : Living, TaskToasts {
    void ShowMessage(const std::string&, bool) override {}
    void ShowNews(const std::string&) override {}
    void ShowNewUserTaskMessage(const std::string& text, bool) override { shown.push_back(text); }
    std::vector<std::string> shown;
  } toasts;
  StartOffline();
  Upward<TaskToasts>::Offer(&toasts);
  ProfileSaveLoad::wasSync = true;
  SceneObject::Create("Checker").Add<NewUserTasksCompletionChecker>();
  Config().taskPrefabs =
      Rows<schema::TTaskPrefab>({{.id = "boxes", .type = TDailyTaskType::open_box, .parameter = 3},
                                 {.id = "login", .type = TDailyTaskType::log_in}});
  const auto state = std::make_shared<schema::TNewUserTasksState>();
  // Day 2 gets two completed tasks and an open one; day 1 has no entry.
  state->dailyTasksProgress.Edit()[2] = Rows<schema::TDailyTaskProgress>(
      {{.id = "login", .completed = true}, {.id = "boxes", .completed = true}, {.id = "open"}});
  NewUserTasksManager::Instance()->SetStateFromServer(state);
  // A profile change without content gives the checker another occasion, at which the same task
  // must not be announced again.
  ChangeProfile([](auto&) {});
  // Two tasks are complete, but DoNotShowNotificationForTask leaves out log_in, so one toast
  // remains.
  ASSERT_EQ(toasts.shown.size(), 1u);
  EXPECT_EQ(toasts.shown[0], NewUserTaskDescription::GetTextDescription(TDailyTaskType::open_box, 3));
  // The login task still counts here, as its reward waits to be collected; the open task does not.
  EXPECT_EQ(NewUserTasksManager::CountNotifications(), 2);
  EXPECT_EQ(NewUserTasksManager::GetLastUnlockedDay(), 2);
}

// The types' own names have the two currencies the other way round.
TEST_F(NewUserTasksTest, TextsNameTheCurrencyThatCounts) {
  for (const Lang lang : {Lang::ENG, Lang::GER}) {
    LocaleContainer::SelectLang(lang);
    for (const auto& [type, currency] : {std::pair(TDailyTaskType::get_vaziruru, "Currency Coin"),
                                         std::pair(TDailyTaskType::get_glintgold, "Currency Gear"),
                                         std::pair(TDailyTaskType::spend_glint_gold, "Currency Gear")})
      for (const int count : {1, 100}) {
        const std::string text = NewUserTaskDescription::GetTextDescription(type, count);
        EXPECT_NE(text.find(Localize(currency)), std::string::npos) << text;
      }
  }
}

}  // namespace

}  // namespace zr
