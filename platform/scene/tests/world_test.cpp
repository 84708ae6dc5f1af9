/*
 * Checks the order inside a frame, the scaled and the real clock, and scenes that stand apart from
 * the frame. Clock writes its hooks into its own log, to which the first test adds what routines,
 * tweens and callbacks write.
 */
#include <gtest/gtest.h>

#include "platform/animation/tween.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

struct Clock : Component {
  void OnStep() override {
    log += "step ";
    EXPECT_EQ(Time::Delta(), Time::Step());
  }
  void OnFrame() override { log += "frame "; }
  void OnLateFrame() override { log += "late "; }
  std::string log;
};

Routine Tell(std::string& log, Wait wait, const char* name) {
  co_await wait;
  log += name;
}

TEST(World, GoesThroughTheFrameInItsOrder) {
  World world;
  auto& clock = SceneObject::Create("clock").Add<Clock>();
  std::string& log = clock.log;
  // The routines start in another order than the one expected, so the text shows the order of the
  // frame and not that of the calls.
  clock.StartRoutine(Tell(log, EndOfFrame(), "end "));
  clock.StartRoutine(Tell(log, NextFrame(), "routine "));
  clock.StartRoutine(Tell(log, EndOfStep(), "stepped "));
  Tween::Run(&clock, 0.0f, 1.0f, 0, [&](float) { log += "animation "; });
  World::Post([&] { log += "posted "; });
  SceneObject::Create("camera").Add<Camera>();
  Camera::BeforeCull().Add(&clock, 0, [&](Camera&) { log += "camera "; });
  world.Frame(0.02);
  EXPECT_EQ(log, "posted step stepped frame routine animation late camera end ");
}

TEST(World, KeepsScaledAndRealTimeApart) {
  World world;
  auto& clock = SceneObject::Create("clock").Add<Clock>();
  auto steps = [&] {
    size_t count = 0, at = 0;
    while ((at = clock.log.find("step ", at)) != std::string::npos) ++count, ++at;
    clock.log.clear();
    return count;
  };
  world.Frame(0.05);
  EXPECT_EQ(steps(), 2u);
  Time::SetScale(0);
  world.Frame(5);
  EXPECT_EQ(clock.log, "frame late ");
  EXPECT_EQ(steps(), 0u);
  EXPECT_DOUBLE_EQ(Time::RealNow(), 5.05);
  EXPECT_DOUBLE_EQ(Time::Now(), 0.05);
  EXPECT_EQ(Time::Delta(), 0);
  Time::SetScale(0.5f);
  Time::SetStep(0.01f);
  Time::SetStep(0);
  // At scale 0.5 this frame adds 0.05 s, and 0.01 s is left from the first frame: 0.06 s hold six
  // steps of 0.01 s. The step of 0 has not replaced that length.
  world.Frame(0.1);
  EXPECT_EQ(steps(), 6u);
  Time::SetScale(1);
  world.Frame(100);  // a long halt is not caught up with
  EXPECT_EQ(steps(), 33u);
  // Taken as it is, such a step would mean 20 million rounds for 0.02 s.
  Time::SetStep(1e-9f);  // as a fade to a standstill asks for
  world.Frame(0.02);
  EXPECT_LE(steps(), 201u);
}

TEST(World, LeavesASeparateSceneToItsOwner) {
  World world;
  auto scene = Scene::CreateSeparate("copy");
  Ref<Clock> clock = SceneObject::Create("clock").Add<Clock>();
  world.Frame(0.02);
  scene->MoveHere(clock->Object());
  clock->log.clear();
  world.Frame(0.03);
  EXPECT_EQ(clock->log, "");
  scene->Physics().Step(0.02f);
  EXPECT_EQ(clock->log, "step ");
  // Letting go only queues the scene, so its objects last until the end of the next frame.
  scene = nullptr;
  EXPECT_TRUE(clock);
  world.Frame();
  EXPECT_FALSE(clock);
}

}  // namespace
}  // namespace zr
