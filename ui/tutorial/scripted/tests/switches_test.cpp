/*
 * Checks the components with which a lesson shows, lifts and hides things on the screen. They are
 * switched through static calls that name a step and sometimes an id, so each test creates its own
 * objects and looks at what such a call did to them.
 */
#include "platform/canvas/canvas.h"
#include "testing/world_test.h"
#include "ui/tutorial/scripted/hints/tutorial_scene_components.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"

namespace zr {
namespace {

using TutorialSwitches = WorldTest;
constexpr TutorialStepName switchedStep = TutorialStepName::Step2Nitro;

SceneObject& AddHiddenHint(const std::string& id) {
  SceneObject &holder = SceneObject::Create("holder"), &hint = SceneObject::Create("hint");
  // The holder stays inactive until the activator's fields are set, so that it wakes up with its
  // step and id in place. The hint that is returned is what the tests look at.
  holder.SetActive(false);
  hint.SetActive(false);
  auto& activator = holder.Add<TutorialComponentActivator>();
  activator.component = hint;
  activator.desiredStep = switchedStep;
  activator.componentId = id;
  holder.SetActive(true);
  return hint;
}

// Switching on "ui" shows the plain hint and "ui" but not "btn". Returning "ui" hides just that
// one, and the plain hint waits for a return without an id.
TEST_F(TutorialSwitches, AnActivatorWithoutAnIdFollowsEverySwitchOnButOnlyPlainReturns) {
  const SceneObject &plain = AddHiddenHint(""), &ui = AddHiddenHint("ui"), &other = AddHiddenHint("btn");
  const auto shown = [&] { return std::array{plain.IsActive(), ui.IsActive(), other.IsActive()}; };
  TutorialComponentActivator::SwitchOn(TutorialStepName::Step2Drift);
  EXPECT_EQ(shown(), (std::array{false, false, false}));
  TutorialComponentActivator::SwitchOn(switchedStep, "ui");
  EXPECT_EQ(shown(), (std::array{true, true, false}));
  TutorialComponentActivator::Return(switchedStep, "ui");
  EXPECT_EQ(shown(), (std::array{true, false, false}));
  TutorialComponentActivator::Return(switchedStep);
  EXPECT_EQ(shown(), (std::array{false, false, false}));
}

TEST_F(TutorialSwitches, AnAccentLiftsItsControlUntilItIsReturned) {
  SceneObject& control = SceneObject::Create("control");
  control.Add<AnchoredRect>();
  control.Add<TutorialUIElementAccent>().Init(switchedStep, true, "button");
  TutorialUIElementAccent::Switch(switchedStep, "popup");
  // The id "popup" doesn't match "button", so the control hasn't even been given a canvas.
  EXPECT_FALSE(control.Get<Canvas>());
  TutorialUIElementAccent::Switch(switchedStep, "button");
  EXPECT_TRUE(control.Get<Canvas>()->overrideSorting && control.Get<Raycaster>());
  EXPECT_EQ(control.Get<Canvas>()->sortingOrder, 30);
  TutorialUIElementAccent::Return(switchedStep);
  // The canvas itself stays on the control; only its own sorting is switched off.
  EXPECT_FALSE(control.Get<Canvas>()->overrideSorting);
}

TEST_F(TutorialSwitches, AnObjectActivatorShowsItsTargetsWhenItIsCreated) {
  SceneObject &sign = SceneObject::Create("sign"), &holder = SceneObject::Create("holder");
  sign.SetActive(false);
  holder.SetActive(false);
  holder.Add<TutorialObjectActivator>().targets = {sign};
  // Assigning the targets does nothing while the holder is inactive; they appear when it is
  // activated.
  EXPECT_FALSE(sign.IsActive());
  holder.SetActive(true);
  EXPECT_TRUE(sign.IsActive());
}

}  // namespace
}  // namespace zr
