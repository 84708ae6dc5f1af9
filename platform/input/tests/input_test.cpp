/*
 * Checks how queued touches and keys are spread over frames. Each test makes a World, pushes
 * events and lets World::Frame take them in, then reads the same getters that a game would.
 */
#include "platform/input/input.h"

#include <gtest/gtest.h>

#include "platform/scene/world.h"

namespace zr {
namespace {

// The move and the release are merged in the second frame, so Moved never shows, and from the
// third on there is no touch.
TEST(Input, ShowsEveryPhaseOfATapForOneFrame) {
  World world;
  Input::PushTouch(1, Touch::Phase::Began, {10, 10});
  Input::PushTouch(1, Touch::Phase::Moved, {12, 10});
  Input::PushTouch(1, Touch::Phase::Ended, {12, 10});
  std::vector<Touch::Phase> phases;
  for (int frame = 0; frame < 6; ++frame) {
    world.Frame();
    for (const Touch& touch : Input::Touches()) phases.push_back(touch.phase);
  }
  EXPECT_EQ(phases, (std::vector{Touch::Phase::Began, Touch::Phase::Ended}));
}

// A double click within a slow frame, whose first click changes the picture. Likewise the back key.
TEST(Input, DropsPressesThatWaitForAFrame) {
  World world;
  for (int click = 0; click < 2; ++click) {
    Input::PushTouch(0, Touch::Phase::Began, {10, 10});
    Input::PushTouch(0, Touch::Phase::Ended, {10, 10});
    Input::PushKey(Key::Back, true);
    Input::PushKey(Key::Back, false);
  }
  // Shows the first press of each; the releases and the second click still wait.
  world.Frame();
  EXPECT_TRUE(Input::WentDown(Key::Back));
  Input::DropEarlyPresses();
  EXPECT_TRUE(Input::DropsEarlyPresses());
  int presses = 0, releases = 0;
  for (int frame = 0; frame < 6; ++frame) {
    world.Frame();
    EXPECT_FALSE(Input::WentDown(Key::Back));
    // Whatever isn't Ended counts as a press, so a touch that merely stayed would fail the test
    // too. The second release finds no touch, which leaves one.
    for (const Touch& touch : Input::Touches()) ++(touch.phase == Touch::Phase::Ended ? releases : presses);
  }
  EXPECT_TRUE(presses == 0 && releases == 1 && !Input::DropsEarlyPresses());
}

// A slow frame may hold a whole short press.
TEST(Input, HoldsAShortPressForOneFrame) {
  World world;
  Input::PushKey(Key::Space, true);
  Input::PushKey(Key::Space, false);
  world.Frame();
  EXPECT_TRUE(Input::WentDown(Key::Space) && Input::IsDown(Key::Space));
  // The release that waited takes effect without any new event.
  world.Frame();
  EXPECT_TRUE(Input::WentUp(Key::Space) && !Input::IsDown(Key::Space));
}

TEST(Input, ReportsKeysOnce) {
  World world;
  Input::PushKey(Key::Left, true);
  world.Frame();
  EXPECT_TRUE(Input::WentDown(Key::Left) && Input::IsDown(Key::Left));
  world.Frame();
  EXPECT_TRUE(!Input::WentDown(Key::Left) && Input::IsDown(Key::Left) && !Input::Strikes(Key::Left));
  Input::PushKey(Key::Left, true);  // the keyboard repeats it
  world.Frame();
  // A repeat strikes without going down again.
  EXPECT_TRUE(!Input::WentDown(Key::Left) && Input::Strikes(Key::Left));
}

}  // namespace
}  // namespace zr
