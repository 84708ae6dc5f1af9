#pragma once

#include <string_view>

#include "platform/canvas/rectangle.h"
#include "platform/input/input.h"
#include "testing/world_test.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/framework/screens/screens_by_name.h"

namespace zr {

// A world under test in which a player taps. Controls go by their fields: Click("WarningPopup.okBtn").
class ScreenTest : public WorldTest {
 protected:
  ScreenTest() { Screen::Set(1280, 720); }

  static ScreenController& Stack() { return ScreenController::Instance(); }
  static Ref<SceneObject> Find(std::string_view control) { return NamedControls::Find(control); }

  void Pass(float seconds) { Frames(RoundToInt(seconds / float(frameSeconds))); }

  void Tap(Vec2 pixel) {
    Input::PushTouch(0, Touch::Phase::Began, pixel);
    world.Frame();
    Input::PushTouch(0, Touch::Phase::Ended, pixel);
    world.Frame();
  }
  // Fails the test when the control is missing, disabled or covered.
  void Click(std::string_view control) { Tap(NamedControls::TapPoint(control)); }

  void PressBackKey() {
    for (const bool isDown : {true, false}) {
      Input::PushKey(Key::Back, isDown);
      Frames(3);
    }
  }

  void SitOutBreak() {
    ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("ShortBreakScreen"); }));
    ASSERT_TRUE(FramesUntil([] { return !ScreensByName::InStack("ShortBreakScreen"); }));
  }

  // Chooses an age in the first screen of a new account.
  void PassAgeGate() {
    ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("CoppaScreenV4"); }));
    Pass(1);
    Click("CoppaScreenV4.ageDropdown");
    Pass(1);
    Tap({640, 340});  // the open list's entries have no names
    Pass(1);
    Click("CoppaScreenV4.acceptAgeAndPrivacyBtn");
  }
};

}  // namespace zr
