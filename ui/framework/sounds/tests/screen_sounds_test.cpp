/*
 * Checks by ear: the tests act on screens, keys, touches or components, let frames pass and ask
 * Heard for the names of sound events. Those on WorldTest start a game first, those on SoundTest
 * work on bare scene objects. The numbers of frames matter, because tutorial sounds are decided by
 * the frames between a hide and a show.
 */
#include "ui/framework/sounds/screen_sounds.h"

#include "platform/controls/button.h"
#include "platform/controls/dropdown.h"
#include "platform/input/input.h"
#include "sound/components/sound_event_mono.h"
#include "sound/tests/sound_fixture.h"
#include "ui/examples/sheet.h"
#include "ui/features/feature_handlers.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {
namespace {

TEST_F(WorldTest, TutorialScreensSoundAsOne) {
  StartGame();
  // A tutorial screen stays silent when no screen is on top, and the sheet provides one.
  OpenSheet();
  SceneObject &first = SceneObject::Create("First"), &second = SceneObject::Create("Second");
  first.Add<SoundEventTutorialScreen>();
  EXPECT_TRUE(Heard("hud_tutorial_popup_appear"));
  Frames(50);
  first.SetActive(false);
  // One frame is less than maxSwitchFrames, so the next show counts as a switch.
  Frames(1);
  second.Add<SoundEventTutorialScreen>();
  // Longer than the two frames that a close sound waits, so one that wasn't cancelled would have
  // played by now.
  Frames(3);
  EXPECT_TRUE(Heard("hud_tutorial_popup_switch"));
  EXPECT_FALSE(Heard("hud_tutorial_popup_appear") || Heard("hud_tutorial_popup_disappear"));
  second.SetActive(false);
  Frames(3);
  EXPECT_TRUE(Heard("hud_tutorial_popup_disappear"));
}

TEST_F(WorldTest, AFullScreenIsHeardWhenItOpens) {
  StartMidGame();
  ShopScreenWithTabs::Open(ShopScreenWithTabs::CenteredOn::Gold);
  EXPECT_TRUE(FramesUntil([] { return Heard("ui_transition_default").has_value(); }, 2));
}

TEST_F(WorldTest, OfScreensThatOpenTogetherOnlyTheLastIsHeard) {
  StartMidGame();
  FeaturesManager::campaign.OpenActual();  // its map, and the next race's popup over it
  Frames(2);
  EXPECT_TRUE(Heard("menu_small_popup_appear"));
  EXPECT_FALSE(Heard("ui_transition_default"));
}

TEST_F(WorldTest, AListIsHeardWhenAPressBesideItClosesIt) {
  StartGame();
  Dropdown& list = *OpenSheet("  dropdown name=list at=center\n")->Object().GetInChildren<Dropdown>();
  list.SetOptions({{"One", {}}, {"Two", {}}});
  list.Open();
  // The list stands in the centre, so this touch lies beside it. It must not select a control
  // either, or the list would leave out its "ui_back".
  Input::PushTouch(0, Touch::Phase::Began, {5, 5});
  Frames(2);
  EXPECT_FALSE(list.IsOpen());
  EXPECT_TRUE(Heard("ui_back"));
}

TEST_F(WorldTest, TheBackKeySoundsLikeTheButtonThatDoesTheSame) {
  StartMidGame();
  const auto press = [this] {
    Frames(50);  // until the last sound is over
    Input::PushKey(Key::Back, true);
    Input::PushKey(Key::Back, false);
    Frames(2);
    // The click comes first in the pair, the way back second.
    return std::pair(Heard("ui_click_default").has_value(), Heard("ui_back").has_value());
  };
  EXPECT_EQ(press(), std::pair(true, false));  // asks whether to quit
  EXPECT_EQ(press(), std::pair(false, true));
  WaitPopupScreen::Open(false);
  EXPECT_EQ(press(), std::pair(false, false));
}

TEST_F(SoundTest, AButtonThatWasMadeAfterItsScreenClicksToo) {
  SceneObject& cell = SceneObject::Create("Cell");
  cell.Add<Button>();
  Pointers::Select(cell);
  // The cell stays selected for both frames, and still just one component may be added.
  Frames(2);
  ASSERT_EQ(cell.GetAll<SoundEventUI>().size(), 1u);
  PointerEvent tap;
  cell.Get<SoundEventUI>()->OnPointerClick(tap);
  EXPECT_TRUE(Heard("ui_click_default"));
}

TEST_F(SoundTest, TabsAndListsClickLikeButtons) {
  SceneObject &tab = SceneObject::Create("Tab"), &list = SceneObject::Create("List");
  tab.Add<UICommonToggle>();
  list.Add<Dropdown>();
  for (SceneObject* control : {&tab, &list}) {
    // The control is itself the root here, so this also shows that the root is covered and not
    // just what lies below it.
    AddControlSounds(*control);
    PointerEvent tap;
    ASSERT_TRUE(control->Get<SoundEventUI>());
    control->Get<SoundEventUI>()->OnPointerClick(tap);
    EXPECT_TRUE(Heard("ui_click_default"));
    // Lets the tab's click end, or it could pass for the list's.
    Frames(50);
  }
}

}  // namespace
}  // namespace zr
