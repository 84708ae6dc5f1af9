/*
 * Plays clips on a small scene and compares the objects with values worked out by hand. The
 * players sit on the root; hand-made clips move the door below it, while stock clips change the
 * root itself. Hand-made curves are linear and last one second, so an expected value follows
 * directly from the time played.
 */
#include <gtest/gtest.h>

#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/rectangle.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

// The length stays 0, so the last key, at 1 second, ends the clip.
std::shared_ptr<AnimationClip> Clip(const char* name, const char* value, float from, float to,
                                    bool relative = false) {
  auto clip = std::make_shared<AnimationClip>();
  clip->name = name;
  clip->tracks = {{"door", value, Curve::Linear(0, from, 1, to), relative}};
  return clip;
}

struct AnimatorTest : testing::Test {
  AnimatorTest() {
    root = SceneObject::Create("root");
    door = SceneObject::Create("door", root);
  }
  // Splits the time into frames of at most 0.1 s: 0.25 becomes 0.1, 0.1 and 0.05. The limit of
  // 0.001 keeps a rounding remainder from running as an additional frame.
  void Pass(float seconds) {
    for (float step = 0.1f; seconds > 0.001f; seconds -= step) world.Frame(std::min(step, seconds));
  }
  // Declared before the objects, so that it exists when they are created and outlives these
  // references.
  World world;
  Ref<SceneObject> root, door;
};

TEST_F(AnimatorTest, ALayerHasStatesOfItsOwnBesideTheOthers) {
  auto controller = std::make_shared<AnimatorController>();
  controller->states = {{"Slide", Clip("slide", "position.x", 0, 2)}};
  controller->layers = {{"Height",
                         {{"Down", nullptr}, {"Up", Clip("up", "position.y", 0, 4), 2}},
                         {{"Down", "Up", {{"lift"}}}}}};
  // Inactive until the controller is set, so that the animator is enabled with it and not with the
  // stock one.
  root->SetActive(false);
  Animator& animator = root->Add<Animator>();
  animator.controller = controller;
  root->SetActive(true);
  animator.SetBool("lift", true);
  Pass(0.3f);
  EXPECT_EQ(animator.CurrentState(), "Slide");
  EXPECT_EQ(animator.StateSpeed(animator.GetLayerIndex("Height")), 2);
  // Slide has played for all 0.3 s: 0.3 * 2 = 0.6. Up misses the frame that goes to its
  // transition, so 0.2 s at speed 2 on the way from 0 to 4 give 1.6.
  EXPECT_LT(Distance(door->LocalPosition(), {0.6f, 1.6f, 0}), 1e-4);
}

TEST_F(AnimatorTest, GoesThroughItsStates) {
  auto controller = std::make_shared<AnimatorController>();
  controller->triggers = {"open"};
  controller->states = {{"Closed", nullptr},
                        {"Opening", Clip("opening", "position.x", 0, 2)},
                        {"Open", Clip("open", "rotation.y", 90, 90)}};
  using Test = AnimatorController::Condition::Test;
  // The second transition has no condition and waits for the whole clip. The third may start in
  // any state, as soon as the speed parameter is below -1.
  controller->transitions = {{"Closed", "Opening", {{"open", Test::Set}}},
                             {"Opening", "Open", {}, 1},
                             {"", "Closed", {{"speed", Test::Less, -1}}}};
  controller->states[1].clip->events = {{0.5f, "creak"}};
  auto& animator = root->Add<Animator>();
  // The stock states come first: a new animator has no controller yet.
  animator.controller = controller;
  animator.Play("Closed");
  std::string events;
  animator.onEvent.Add(&animator, [&](std::string event) { events += event; });

  animator.SetTrigger("open");
  Pass(0.1f);
  EXPECT_TRUE(animator.IsInState("Opening"));
  Pass(0.5f);
  // 0.6 s have passed, but the frame that took the trigger does not count for the new state. The
  // clip stands at 0.5 s, halfway from 0 to 2.
  EXPECT_NEAR(door->LocalPosition().x, 1, 0.01f);
  EXPECT_NEAR(animator.NormalizedTime(), 0.5f, 0.01f);
  EXPECT_EQ(events, "creak");
  // 0.5 s bring the clip to its end, and the rest leaves a frame for the transition.
  Pass(0.6f);
  EXPECT_TRUE(animator.IsInState("Open"));
  EXPECT_EQ(door->LocalPosition().x, 0);  // what a state moved goes back when it is left
  EXPECT_NEAR(door->LocalRotation().EulerAngles().y, 90, 0.01f);
  animator.SetFloat("speed", -2);
  Pass(0.1f);
  EXPECT_TRUE(animator.IsInState("Closed"));
  EXPECT_EQ(animator.ClipLength("opening"), 1);
  EXPECT_EQ(animator.ClipLength("none"), 0);
}

TEST_F(AnimatorTest, HasAStockMotionForEveryName) {
  auto& animator = root->Add<Animator>();
  auto& group = root->Add<CanvasGroup>();
  animator.SetTrigger("hide");
  Pass(1);
  // The clip is over after 0.25 s, but a hiding state lasts, so the animator does not return to
  // Idle.
  EXPECT_TRUE(animator.IsInState("hide"));
  EXPECT_EQ(group.alpha, 0);
  // This one counts as Show: after 0.35 s it is over and leads back to Idle, with the alpha at its
  // old value.
  animator.SetTrigger("on");
  EXPECT_GT(animator.ClipLength("on"), 0);
  Pass(1);
  EXPECT_TRUE(animator.IsInState("Idle"));
  EXPECT_EQ(group.alpha, 1);
}

TEST_F(AnimatorTest, ShowsTheMomentOfAClipThatCodeSets) {
  auto& player = root->Add<ClipPlayer>();
  door->SetLocalPosition({3, 0, 0});
  player.clips = {Clip("slide", "position.x", 0, 2, true), Clip("grow", "scale", 1, 3)};
  player.SetTime(0.5f);
  // Relative: the 3 from before plus 1, the middle of 0 to 2.
  EXPECT_EQ(door->LocalPosition().x, 4);
  player.Play("grow");
  Pass(0.5f);
  EXPECT_NEAR(door->LocalScale().x, 2, 0.01f);
  // Now 1.1 s have passed, more than the clip has. It does not loop, so the player stops and the
  // last value stays.
  Pass(0.6f);
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_EQ(door->LocalScale().x, 3);
}

TEST_F(AnimatorTest, AListenersErrorStopsNobodyElse) {
  auto &first = root->Add<ClipPlayer>(), &second = root->Add<ClipPlayer>();
  first.clips = {Clip("x", "position.x", 0, 1)};
  first.clips[0]->events = {{0.05f, "now"}};
  second.clips = {Clip("y", "position.y", 0, 1)};
  // The event at 0.05 s falls into the only frame. The error must cost neither this player its
  // value for the frame nor the other one its turn.
  first.onEvent.Add(&first, [](const std::string&) { throw std::runtime_error("broken"); });
  first.Play();
  second.Play();
  Pass(0.1f);
  EXPECT_NEAR(door->LocalPosition().x, 0.1f, 0.001f);
  EXPECT_NEAR(door->LocalPosition().y, 0.1f, 0.001f);
}

}  // namespace
}  // namespace zr
