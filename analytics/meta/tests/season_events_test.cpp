/*
 * Follows one record of daily tasks through a new set, a completion, a repeated update, a change
 * of set and the end of the season. Each step replaces the server's state, fires the profile's
 * notification and compares the events that were sent. The steps build on each other, so their
 * order matters.
 */
#include "meta/seasons/seasons_manager.h"
#include "schema/types/tasks.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

class SeasonEventsTest : public AnalyticsTest {
 protected:
  // Gives the task events that the profile's change has caused, leaving out those of the season's trials.
  std::string SetDailyTasks(int refreshed, std::initializer_list<schema::TDailyTaskProgress> tasks) {
    Profile::Server().dailyTasksState =
        schema::TDailyTasksState{.refreshedTimestamp = refreshed, .currentProgresses = Records(tasks)};
    // Removing the journal leaves only the events of the coming update to be read.
    DataFiles::Remove(AnalyticsJournal::file);
    Profile::onProfileUpdate.SafetyInvoke();
    std::string text;
    // Ends are listed before beginnings, whatever order they were sent in.
    for (const char* name : {"task_completed", "task_activated"})
      for (const Json& event : SentEvents(name))
        if (event["task_id"].AsText().starts_with("test_"))
          text += Format("{0}:{1} ", event["task_id"].AsText(), event["complete_type"].AsText());
    return text;
  }
};

TEST_F(SeasonEventsTest, ReportsEachTaskOnceWhenItBeginsAndOnceWhenItEnds) {
  StartMidGame();
  SetAge(schema::TAccountType::Adult);
  ASSERT_TRUE(FramesUntil(&SeasonsManager::IsSeasonActiveAndUnlocked));
  // An update that finds no season in the record only notes it, so one has to pass before the
  // first set of tasks.
  Profile::onProfileUpdate.SafetyInvoke();

  EXPECT_EQ(SetDailyTasks(100, {{.id = "test_a"}, {.id = "test_b"}}), "test_a: test_b: ");
  EXPECT_EQ(SetDailyTasks(100, {{.id = "test_a", .completed = true}, {.id = "test_b"}}), "test_a:complite ");
  EXPECT_EQ(SetDailyTasks(100, {{.id = "test_a", .completed = true}, {.id = "test_b"}}), "");
  // Going from 100 to 200 fails test_b, which was still active; test_a has ended already and isn't
  // named again.
  EXPECT_EQ(SetDailyTasks(200, {{.id = "test_c"}}), "test_b:faild test_c: ");
  EXPECT_EQ(Pick(Json::Parse(Preferences::GetText("Analytics_Seasons_Tasks")), {"refreshTime", "ids"}),
            R"([200,["test_c"]])");

  // Without a season id the season no longer counts as active, so the open task fails, and only
  // once.
  SeasonsManager::Instance()->Progress().SetSeason("");
  EXPECT_EQ(SetDailyTasks(200, {{.id = "test_c"}}), "test_c:faild ");
  EXPECT_EQ(SetDailyTasks(200, {{.id = "test_c"}}), "");
}

}  // namespace
}  // namespace zr
