/*
 * Steps a test world frame by frame to check the timing of late actions, guarded routines, delayed
 * values and slow motions. The order of callbacks is recorded in strings, so one comparison covers
 * both what ran and when. The slow motion tests share a fixture with one manager and two sources,
 * and read the result from Time.
 */
#include "foundation/time/coroutine_starter.h"

#include "foundation/scenes/race_role.h"
#include "foundation/time/slomo_manager.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using CoroutineStarterTest = OwnContentTest;

Routine ThrowLater(bool fails) {
  co_await NextFrame();
  if (fails) throw std::runtime_error("late");
}

TEST_F(CoroutineStarterTest, RunsLateActionsForOwnersThatLive) {
  std::string order;
  auto owner = std::make_unique<Living>();
  CoroutineStarter::InvokeAfterFrames(0, [&] { order += "next "; });
  CoroutineStarter::InvokeAfterFrames(3, [&] { order += "third "; });
  CoroutineStarter::InvokeAfterDelay(-1, [&] { order += "delay "; });
  // The delay passes within the two frames below, but the owner is dead by then, so this must
  // leave no trace.
  CoroutineStarter::InvokeAfterDelay(owner.get(), 0.01f, [&] { order += "never "; });
  // With a timeout of 0 the false condition still gets one frame, while the true one below is
  // answered inside the call.
  CoroutineStarter::WaitForCondition([] { return false; }, [] {}, 0, [&] { order += "timeout "; });
  CoroutineStarter::WaitForCondition([] { return true; }, [&] { order += "at once "; }, 0);
  EXPECT_EQ(order, "at once ");
  owner.reset();
  Frames(2);
  EXPECT_EQ(order, "at once next delay timeout ");
  Frames(1);
  EXPECT_EQ(order, "at once next delay timeout third ");
}

Routine WaitFor(Routine other) { co_await other; }

TEST_F(CoroutineStarterTest, ForwardsErrorsOrCompletion) {
  std::string heard;
  // Each outcome is tried directly and through a routine that awaits the failing one. Two failures
  // give "latelate", then two successes add " complete" twice; a completion after an error would
  // show up between them.
  for (bool fails : {true, false})
    for (const Routine& routine : {ThrowLater(fails), WaitFor(ThrowLater(fails))})
      CoroutineStarter::StartCoroutine(CoroutineStarter::ThrowingCoroutine(
          routine, [&](const std::exception& error) { heard += error.what(); },
          [&] { heard += " complete"; }));
  Frames(2);
  EXPECT_EQ(heard, "latelate complete complete");
}

TEST_F(CoroutineStarterTest, DropsOnlyTheCompletionOfAStoppedHandle) {
  bool completed = false;
  Routine inner = ThrowLater(false);
  CoroutineStarter::StartCoroutine(inner, [&] { completed = true; }).Stop();
  Frames(2);
  EXPECT_TRUE(inner.HasEnded());
  EXPECT_FALSE(completed);
}

TEST_F(CoroutineStarterTest, DelayedValueChangesWhenItIsRead) {
  DelayedValue<int> value(1);
  // The initial apply time is 0 and has to lie before the current time, so the clock must have
  // moved for the first read to count.
  Frames(1);
  EXPECT_TRUE(value.IsChanged());
  value.Set(5);
  Frames(30);
  EXPECT_EQ(value.Get(), 0);
  value.Set(0);  // cancels
  Frames(60);
  EXPECT_FALSE(value.IsChanged());
  value.Set(5);
  Frames(60);
  EXPECT_TRUE(value.IsChanged());
  EXPECT_FALSE(value.IsChanged());
  // Takes effect without the delay of one second.
  value.ForceSet(7);
  EXPECT_EQ(value.Get(), 7);
}

struct SloMoTest : OwnContentTest {
  SloMoTest() { manager.Init(); }
  // A test sets isConnected and leaves it set, so it is cleared here however the test ended.
  ~SloMoTest() override { RaceRole::Current().isConnected = false; }
  SloMoManager& manager = SceneObject::Create("slomo").Add<SloMoManager>();
  Living crash, hud;
};

TEST_F(SloMoTest, AppliesTheSmallestRequest) {
  // Requests above 1 are capped, so this one changes nothing.
  manager.Set(crash, 2);
  EXPECT_EQ(Time::Scale(), 1);
  manager.Set(crash, 0.5f);
  manager.Set(hud, 0.2f);
  EXPECT_EQ(Time::Scale(), 0.2f);
  EXPECT_FLOAT_EQ(Time::Step(), 0.2f * 0.02f);
  manager.Pause(hud, true);
  EXPECT_EQ(Time::Scale(), 0);
  // Removes the request of hud altogether. Its earlier 0.2 doesn't come back, and the 0.5 of crash
  // is the smallest left.
  manager.Pause(hud, false);
  EXPECT_EQ(Time::Scale(), 0.5f);

  RaceRole::Current().isConnected = true;
  manager.Set(hud, 0.1f);
  EXPECT_EQ(Time::Scale(), 0.5f);
  // Destruction goes through ResetAll, which restores scale and step even while connected.
  DestroyNow(Ref<Component>(manager));
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_FLOAT_EQ(Time::Step(), 0.02f);
}

TEST_F(SloMoTest, FollowsACurveOverRealTimeAndWithdraws) {
  manager.SetAndResetAsync(crash, 0.2f, Curve::Constant(0.3f));
  Frames(9);
  EXPECT_EQ(Time::Scale(), 0.3f);
  Frames(3);
  EXPECT_EQ(Time::Scale(), 1);
  manager.SetAndResetAsync(crash, 0.2f, Curve::Constant(0.3f));
  manager.ResetAll();
  // A slow motion that had survived ResetAll would have recorded 0.3 again by now.
  Frames(2);
  EXPECT_EQ(Time::Scale(), 1);
  manager.Set(hud, 0.9f);
  manager.ResetAsync(hud);
  Frames(60);
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(SloMoTest, ShapesAFallAndAFasterRise) {
  EXPECT_EQ(SloMoManager::TimeScaleFunction(0, 0.5f, 0.1f), 1);
  EXPECT_FLOAT_EQ(SloMoManager::TimeScaleFunction(0.5f, 0.5f, 0.1f), 0.1f / 0.35f);
  // Just past the end: 1.7 times the 0.304 seconds since the minimum is more than 0.5, so the
  // scale would exceed 1.
  EXPECT_EQ(SloMoManager::TimeScaleFunction(0.51f + 0.5f / 1.7f, 0.5f, 0.1f), -1);
}

}  // namespace
}  // namespace zr
