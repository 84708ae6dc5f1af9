/*
 * Checks when routines step, end and fail. The routines append to a string as they go, the tests
 * advance time with World::Frame, and the text shows in which frame and order the steps came. The
 * seconds given to Frame decide whether timed waits end and whether a physics step takes place.
 */
#include <gtest/gtest.h>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "testing/log_watcher.h"

namespace zr {
namespace {

struct Host : Component {};

// Leaves a ~ when the locals of a routine are cleaned up, which makes the moment of its end
// visible.
struct Note {
  std::string& log;
  ~Note() { log += "~"; }
};

Routine Waits(std::string& log) {
  log += "0";
  co_await NextFrame();
  log += "1";
  co_await Seconds(0);
  log += "2";
  co_await EndOfFrame();
  log += "3";
  co_await EndOfStep();
  log += "4";
}

Routine Ticks(std::string& log) {
  Note note{log};
  for (;;) {
    log += ".";
    co_await NextFrame();
  }
}

Routine Outer(std::string& log, Routine inner) {
  co_await inner;
  log += "outer";
}

struct Routines : testing::Test {
  World world;
  std::string log;
  Host& host = SceneObject::Create("host").Add<Host>();
};

TEST_F(Routines, StepInsideTheStartAndAfterEachWait) {
  Routine routine = host.StartRoutine(Waits(log));
  EXPECT_EQ(log, "0");
  world.Frame(0.001);
  EXPECT_EQ(log, "01");
  // The wait of 0 s ends in this frame's routine pass and the wait for the end of the frame
  // shortly after, hence two digits. The 4 needs a physics step, which comes only with the frame
  // of 0.02 s.
  world.Frame(0.001);
  EXPECT_EQ(log, "0123");
  world.Frame(0.001);
  EXPECT_EQ(log, "0123");
  EXPECT_TRUE(routine.IsRunning());
  world.Frame(0.02);
  EXPECT_EQ(log, "01234");
  EXPECT_TRUE(routine.HasEnded());
}

TEST_F(Routines, WaitOnTheirClock) {
  auto wait = [](std::string& log, Wait wait, const char* name) -> Routine {
    co_await wait;
    log += name;
  };
  bool hold = true;
  host.StartRoutine(wait(log, Seconds(0.1f), "scaled "));
  host.StartRoutine(wait(log, RealSeconds(0.1f), "real "));
  host.StartRoutine(wait(log, While([&] { return hold; }), "asked "));
  // Three frames at scale 0 pass 0.15 s of real time and no scaled time. Three more at 0.5 add
  // 0.075 s, short of 0.1; the last one adds 0.03 and reaches 0.105.
  Time::SetScale(0);
  for (int i = 0; i < 3; ++i) world.Frame(0.05);
  EXPECT_EQ(log, "real ");
  hold = false;
  Time::SetScale(0.5f);
  for (int i = 0; i < 3; ++i) world.Frame(0.05);
  EXPECT_EQ(log, "real asked ");
  world.Frame(0.06);
  EXPECT_EQ(log, "real asked scaled ");
}

TEST_F(Routines, EndWithTheirObjectNotWithTheirComponent) {
  host.StartRoutine(Ticks(log));
  host.SetEnabled(false);
  world.Frame();
  EXPECT_EQ(log, "..");
  host.Object().SetActive(false);
  EXPECT_EQ(log, "..~");
  // It is refused before its first step, so its Note is never made and the text gets neither a dot
  // nor a ~.
  EXPECT_FALSE(host.StartRoutine(Ticks(log)).IsRunning());
  host.Object().SetActive(true);
  world.Frame();
  EXPECT_EQ(log, "..~");
}

// Switching on inside OnDisabled starts a second routine while the object is still being switched
// off. The first one must end, hence the ~, and the second must survive.
TEST_F(Routines, GoOnWhenTheyBeganWithTheObjectSwitchedOnAgain) {
  struct Restless : Component {
    void OnEnabled() override { ticks = StartRoutine(Ticks(log)); }
    void OnDisabled() override { Object().SetActive(true); }
    std::string log;
    Routine ticks;
  };
  auto& restless = host.Object().Add<Restless>();
  restless.Object().SetActive(false);
  EXPECT_EQ(restless.log, ".~.");
  EXPECT_TRUE(restless.ticks.IsRunning());
}

TEST_F(Routines, FinishTheStepInWhichTheyStopOrDie) {
  auto stopAll = [](std::string& log, Host& host) -> Routine {
    Note note{log};
    co_await NextFrame();
    // Ends Ticks at once, which gives the first ~, but lets the calling routine run on to its next
    // co_await, where its own Note gives the second.
    host.StopAllRoutines();
    log += "on";
    co_await NextFrame();
    log += "never";
  };
  host.StartRoutine(stopAll(log, host));
  host.StartRoutine(Ticks(log));
  world.Frame();
  world.Frame();
  EXPECT_EQ(log, ".~on~");

  log.clear();
  auto die = [](std::string& log, Host& host) -> Routine {
    DestroyNow(host.Object());
    log += "on";
    co_await NextFrame();
    log += "never";
  };
  host.StartRoutine(die(log, host));
  world.Frame();
  EXPECT_EQ(log, "on");
}

TEST_F(Routines, WaitForOthersWhichStartOnTheSameHost) {
  auto inner = [](std::string& log) -> Routine {
    log += "inner ";
    co_await NextFrame();
    log += "inner ";
  };
  Routine running = host.StartRoutine(inner(log));
  host.StartRoutine(Outer(log, inner(log)));
  host.StartRoutine(Outer(log, running));
  EXPECT_EQ(log, "inner inner ");
  // A waiter goes on as soon as the awaited routine ends, before the next running routine has its
  // turn.
  world.Frame();
  EXPECT_EQ(log, "inner inner inner outerinner outer");

  log.clear();
  Routine ended = running;
  host.StartRoutine(Outer(log, ended));
  EXPECT_EQ(log, "outer");
}

TEST_F(Routines, EndAloneWithAnErrorWhichADriverCatches) {
  LogWatcher watcher;
  auto fail = []() -> Routine {
    co_await NextFrame();
    throw std::runtime_error("broken");
  };
  // Outer never writes its word, because the routine it awaits fails and so never completes.
  host.StartRoutine(Outer(log, fail()));
  host.StartRoutine(Ticks(log));
  world.Frame();
  world.Frame();
  EXPECT_EQ(log, "...");
  EXPECT_EQ(watcher.TakeAll(), std::vector<std::string>{"host, Host, routine: broken"});

  Routine driven = fail();
  EXPECT_EQ(driven.Advance()->kind, Wait::Kind::NextFrame);
  // When a routine is driven by hand, the error reaches the caller instead of the log, and no step
  // follows it.
  EXPECT_THROW(driven.Advance(), std::runtime_error);
  EXPECT_FALSE(driven.Advance());
}

}  // namespace
}  // namespace zr
