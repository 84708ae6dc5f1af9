/*
 * Opens and closes popups in a running game and reads the reported moves back from the analytics
 * journal.
 */
#include "services/events/menus/menu_events.h"
#include "testing/analytics_test.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"

namespace zr {
namespace {

using NavigationTest = AnalyticsTest;

TEST_F(NavigationTest, ReportsTheWayToAPopupAndBackWithTheTimeSpentThere) {
  StartGame();
  // Gives the test a known place to start from. The journal is removed afterwards, so that events
  // from the game's start are not counted below.
  WaitPopupScreen::Open(false);
  DataFiles::Remove(AnalyticsJournal::file);
  MessageBox::Open("Hello");
  PassSeconds(2);
  // Must neither add a move nor restart the timer, or the two seconds expected below would be
  // lost.
  ScreenController::Instance().onScreenStackChanged.SafetyInvoke();  // nothing has changed
  // Logged while the box is still open, so the interaction must name MessageBox as its screen.
  AnalyticEventElementInteraction::Log("okBtn");
  MessageBox::Close();

  EXPECT_EQ(All("navigation", "event_start_screen"), R"(["WaitPopupScreen","MessageBox"])");
  EXPECT_EQ(All("navigation", "event_end_screen"), R"(["MessageBox","WaitPopupScreen"])");
  EXPECT_NEAR(SentEvents("navigation").back()["time_spent"].AsNumber(), 2, 0.01);
  EXPECT_EQ(All("screen_view", "screen_name"), R"(["MessageBox","WaitPopupScreen"])");
  EXPECT_EQ(Last("element_interaction", {"event_end_screen", "ui_element_name"}),
            R"(["MessageBox","okBtn"])");
}

TEST_F(NavigationTest, NamesTheResourceThatThePlayerLooksFor) {
  StartMidGame();
  // Of "Gear#500" the event keeps the part before the "#".
  WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::WaysToGet, {"Gear#500"});
  PassSeconds(1);
  EXPECT_EQ(Last("navigation", {"event_end_screen", "event_end_screen_state"}),
            R"(["WaysToEarnPopUp","resource Gear"])");
}

}  // namespace
}  // namespace zr
