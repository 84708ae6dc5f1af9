/*
 * Plays the game through pushed keys in steps of 0.02 seconds and compares the heap after repeated
 * races. Each round presses Enter in the garage, steers until the garage is back and notes the
 * memory in use. Logged errors are gathered throughout and checked after the world is gone.
 */
#include "ui/screens/first_drive/first_drive.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include "foundation/settings/network_settings.h"
#include "platform/input.h"
#include "platform/log.h"
#include "platform/random.h"
#include "platform/world.h"
#include "race/car/car_controller.h"

namespace zr {
namespace {

// Holds the arrow key that leads back to the middle of the road some way ahead.
void Steer(const CarController& car) {
  // Off a valid road position the angle stays 0, which releases both keys below.
  float angle = 0;
  if (RoadPositionStatic::IsValid(car.RoadState())) {
    RoadPositionStatic::Sample ahead;
    // The faster the car, the further ahead it aims: 8 at a standstill, 18 at a speed of 20.
    RoadPositionStatic::TraceForward(car.RoadState(), 8 + car.CurrentSpeedMs() * 0.5f, ahead);
    angle = SignedAngle(car.Object().Forward(), ahead.position - car.Object().Position(), Vec3::Up());
  }
  Input::PushKey(Key::Left, angle < -2);
  Input::PushKey(Key::Right, angle > 2);
}

// From the first scene to the garage, three laps by the keyboard, back to the garage, and once more.
TEST(FirstDrive, GoesRoundAndRoundWithoutGrowing) {
  std::vector<std::string> errors;
  const int token = AddLogListener([&](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  });
  Random::Shared() = Random(1);
  {
    World world;
    NetworkSettings::Instance().network = false;
    world.LoadScene("Init");
    // Runs until the scene is active or the time is up, 500 steps for 10 seconds, and then 100
    // steps more for the new scene to settle.
    auto runUntil = [&](const char* scene, float longest, auto step) {
      for (float passed = 0; passed < longest && world.ActiveScene().Name() != scene; passed += 0.02f) {
        step();
        world.Frame(0.02);
      }
      ASSERT_EQ(world.ActiveScene().Name(), scene);
      for (int i = 0; i < 100; ++i) world.Frame(0.02);
    };
    runUntil("Garage_new", 10, [] {});
    size_t used[3];
    for (size_t& after : used) {
      Input::PushKey(Key::Enter, true);
      world.Frame(0.02);
      Input::PushKey(Key::Enter, false);
      runUntil("NY_BIG", 10, [] {});
      const Ref<FirstDrive> drive = world.FindAny<FirstDrive>();
      int laps = 0;
      runUntil("Garage_new", 300, [&] {
        // The count is copied while the drive exists, because the reference is empty once its
        // scene has gone.
        if (drive) laps = drive->PlayerLaps();
        if (const Ref<CarController> car = PlayerContext::Car()) Steer(*car);
      });
      EXPECT_EQ(laps, 3);
      after = mallinfo2().uordblks;
    }
    // The first round's figure stays out of the comparison, so what is allocated once and kept
    // doesn't count as growth.
    EXPECT_LT(used[2], used[1] + 100'000);  // bytes
  }
  RemoveLogListener(token);
  EXPECT_EQ(errors, std::vector<std::string>());
}

}  // namespace
}  // namespace zr
