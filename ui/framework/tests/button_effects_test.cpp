/*
 * Tries small additions to buttons and boxes: holding, a late press animation, delayed triggers,
 * touches let through, and objects left out on a condition. Each test shows a sheet written as
 * layout text, then sends touches or changes state and looks at the objects by name. Effects are
 * checked after frames or time have passed, because they need them to take hold.
 */
#include "ui/framework/screens/button_effects.h"

#include "platform/canvas/graphic.h"
#include "ui/framework/screens/canvas_helpers.h"
#include "ui/framework/screens/input_blocking.h"
#include "ui/tests/sheet_test.h"

namespace zr {
namespace {

class ButtonEffects : public SheetTest {
 protected:
  // Touches the spot where the tests put their centred button, and runs a frame so that the touch
  // is handled.
  void Press(Touch::Phase phase) {
    Input::PushTouch(0, phase, {640, 360});
    Frames(1);
  }
};

// The target's path starts at the held button, so "../other" is its sibling. The text collected
// shows that each event came once and in order.
TEST_F(ButtonEffects, AHeldButtonSwitchesOthersOffUntilItIsReleased) {
  Show(R"(  button name=held at=center +HoldButton +DisableOnButtonHold targets=../other
  button name=other at=right
)");
  std::string told;
  On<HoldButton>("held").OnHold.Add(sheet.Get(), [&](PointerEvent&) { told += "held "; });
  On<HoldButton>("held").OnRelease.Add(sheet.Get(), [&](PointerEvent&) { told += "released "; });
  for (const auto& [phase, interactable] :
       {std::pair(Touch::Phase::Began, false), {Touch::Phase::Ended, true}}) {
    Press(phase);
    EXPECT_EQ(On<Button>("other").interactable, interactable);
  }
  EXPECT_EQ(told, "held released ");
}

TEST_F(ButtonEffects, APressIsPlayedOnReleaseAndBeforeTheDisabledLook) {
  Show("  button name=button at=center +Animator +UIButtonPressedOnUpAnimation\n");
  const Animator& animator = On<Animator>("button");
  Press(Touch::Phase::Began);
  EXPECT_FALSE(animator.IsInState("Pressed"));
  Press(Touch::Phase::Ended);
  Frames(1);
  EXPECT_TRUE(animator.IsInState("Pressed"));
  // Switched off right after the release, the button must still show its press for a while; only a
  // second later is the disabled look due.
  On<Button>("button").interactable = false;
  Frames(1);
  EXPECT_TRUE(animator.IsInState("Pressed"));
  Pass(1);
  EXPECT_TRUE(animator.IsInState("Disabled"));
  On<Button>("button").interactable = true;
  Frames(2);
  EXPECT_TRUE(animator.IsInState("Normal"));
}

TEST_F(ButtonEffects, ATriggerComesAfterItsDelayAndAnAnimationCanHideItsObject) {
  Show(
      "  box name=gift +Animator +UIDisableGameObject +AnimationTriggerAfterRandomDelay minDelaySeconds=0.2 "
      "maxDelaySeconds=0.4 triggerName=Shake\n");
  Animator& animator = On<Animator>("gift");
  EXPECT_FALSE(animator.IsInState("Shake"));
  // Longer than the greatest delay of 0.4, so the trigger has come whatever delay was picked.
  Pass(0.45f);
  EXPECT_TRUE(animator.IsInState("Shake"));
  animator.onEvent.SafetyInvoke("SetDisableFromAnimation");
  EXPECT_FALSE(animator.Object().IsActive());
}

// The later button lies in front and gets the first tap. Once it is switched off, its filter lets
// the second tap through to the one below.
TEST_F(ButtonEffects, ASwitchedOffButtonLetsTouchesThrough) {
  Show(R"(  button name=below at=center
  button name=above at=center +RaycastFilterByButtonInteractable
)");
  std::string clicked;
  for (const char* name : {"below", "above"})
    On<Button>(name).onClick.Add(sheet.Get(), [&clicked, name] { clicked += name; });
  Tap({640, 360});
  On<Button>("above").interactable = false;
  Pass(0.5f);
  Tap({640, 360});
  EXPECT_EQ(clicked, "abovebelow");
}

TEST_F(ButtonEffects, WhatIsForOtherPlatformsOrTheTutorialIsNotThere) {
  Show(R"(  box name=console +PlatformFilter Android=false
  box name=phone +PlatformFilter
  box name=hint +DestroyOnCondition destroyCondition=CompleteTutorial
)");
  EXPECT_FALSE(On<PlatformFilter>("console").Object().IsActive());
  EXPECT_TRUE(On<PlatformFilter>("phone").Object().IsActive());
  // The filter only makes its object inactive, while this condition removes it, so there is
  // nothing to find.
  EXPECT_FALSE(At("hint"));
}

}  // namespace
}  // namespace zr
