/*
 * Checks the easing shapes at their ends and at a quarter of the time, then steps a world by
 * chosen amounts to follow value animations through delay, standstill, completion, killing and the
 * loss of their owner.
 */
#include <gtest/gtest.h>

#include "platform/animation/tween.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

TEST(Ease, GoesFromStartToEndInItsShape) {
  for (const auto& member : EnumOf<Ease>().Members()) {
    auto ease = static_cast<Ease>(member.value);
    EXPECT_EQ(Evaluate(ease, -1), 0) << member.name;
    EXPECT_EQ(Evaluate(ease, 2), 1) << member.name;
    // OutCirc climbs fastest here and already reaches 0.0447, so the tolerance cannot be much
    // smaller.
    EXPECT_NEAR(Evaluate(ease, 0.001f), 0, 0.05f) << member.name;
    EXPECT_NEAR(Evaluate(ease, 0.999f), 1, 0.05f) << member.name;
  }
  struct {
    Ease ease;
    float value;
  } cases[] = {{Ease::Linear, 0.25f},      {Ease::InQuad, 0.0625f},    {Ease::OutQuad, 0.4375f},
               {Ease::InOutQuad, 0.125f},  {Ease::OutCubic, 0.5781f},  {Ease::InBack, -0.0641f},
               {Ease::OutBounce, 0.4727f}, {Ease::OutElastic, 0.9116f}};
  // OutCubic, for example, is 1 - 0.75^3 = 0.5781.
  for (auto& each : cases) EXPECT_NEAR(Evaluate(each.ease, 0.25f), each.value, 1e-3f) << ToText(each.ease);
}

TEST(Tween, RunsItsWayAndTellsWhenItIsOver) {
  World world;
  Living owner;
  float value = -1;
  std::string log;
  Tween tween = Tween::Run(&owner, 10.0f, 20.0f, 0.4f, [&](float now) { value = now; })
                    .SetEase(Ease::Linear)
                    .SetDelay(0.1f)
                    .OnStart([&] { log += "start "; })
                    .OnComplete([&] { log += "over "; });
  world.Frame(0.05);
  EXPECT_EQ(value, -1);
  world.Frame(0.25);
  EXPECT_EQ(log, "start ");
  // -0.1 for the delay plus 0.05 and 0.25 make 0.2 of 0.4 s, halfway from 10 to 20.
  EXPECT_NEAR(value, 15, 1e-4);
  Time::SetScale(0);
  // Would be long enough to finish, but at scale 0 no time passes for this animation.
  world.Frame(1);
  EXPECT_TRUE(tween.IsRunning());
  tween.Complete();
  EXPECT_EQ(value, 20);
  EXPECT_EQ(log, "start over ");
}

TEST(Tween, EndsSilentlyWhenKilledOrOrphaned) {
  World world;
  auto owner = std::make_unique<Living>();
  int calls = 0;
  auto run = [&] {
    return Tween::Run(owner.get(), 0.0f, 1.0f, 1, [&](float) { ++calls; }).SetLoops(-1, true).UseRealTime();
  };
  Tween killed = run(), orphaned = run();
  world.Frame(0.1);
  EXPECT_EQ(calls, 2);
  killed.Kill();
  world.Frame(5.5);
  // Only the second one is still called, and just once, although several of its runs end within
  // this frame.
  EXPECT_EQ(calls, 3);
  owner.reset();
  world.Frame();
  EXPECT_EQ(calls, 3);
  EXPECT_FALSE(orphaned.IsRunning());
}

}  // namespace
}  // namespace zr
