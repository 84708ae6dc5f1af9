/*
 * Plays short scripts in a running game world and compares how they end. Play turns a standard
 * exception into its message, so success is an empty text and a failure can be compared like any
 * other value. The world moves on by one frame between two calls of Script::Play, which is how a
 * waiting script gets to see a change.
 */
#include <algorithm>

#include "app/script.h"

#include "platform/input/input.h"
#include "testing/world_test.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/screens/named_controls.h"

namespace zr {
namespace {

struct ScriptTest : WorldTest {
  ScriptTest() { Screen::Set(1280, 720); }

  // The message with which the script fails; empty when it runs to its end.
  std::string Play(std::string_view text) try {
    Script script = Script::Parse(text);
    for (script.Play(); !script.IsOver(); script.Play()) Frames(1);
    return {};
  } catch (const std::exception& error) {
    return error.what();
  }
};

TEST_F(ScriptTest, TapsControlsByName) {
  StartGame();
  Frames(50);
  EXPECT_EQ(std::ranges::count(NamedControls::Tappable(), "PlayButtonView.button"), 1);
  EXPECT_EQ(Play("wait GarageScreen_V3\nwait 1\ntap VehiclesButtonView.button  # go\nwait CarListScreen_V4"),
            "");
}

TEST_F(ScriptTest, SaysWhyALineFails) {
  StartGame();
  // The open box is what covers PlayButtonView.button in the fifth case; all the cases play in
  // this one world.
  MessageBox::Open({"Title", "Text"}, {});
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"jump", "Line 1 of the script, 'jump': this is no command"},
      {"\nkey Side#ways # left",
       "Line 2 of the script, 'key Side#ways # left': 'Side#ways' is not understood"},
      {"tap PlayButtonView.nothing", "PlayButtonView.nothing is not shown"},
      {"tap PlayButtonView.button[1]", "is not shown"},
      {"wait 1\ntap PlayButtonView.button", "PlayButtonView.button is covered by"},
      {"wait ShopScreenWithTabs", "ShopScreenWithTabs did not show"}};
  // An expected text need only occur in the message, so a case can leave out what covers the
  // button.
  for (const auto& [script, message] : cases)
    EXPECT_PRED_FORMAT2(testing::IsSubstring, std::string(message), Play(script));
}

}  // namespace
}  // namespace zr
