#include "ui/screens/first_drive/first_drive.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <chrono>
#include <filesystem>

#include "foundation/settings/network_settings.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/maths/random.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile_save_load.h"
#include "testing/server_process.h"
#include "race/session/participants/player_context.h"

namespace zr {
namespace {

// Holds the arrow key that leads back to the middle of the road some way ahead.
void Steer(const CarController& car) {
  float angle = 0;
  if (RoadPositionStatic::IsValid(car.RoadState())) {
    RoadPositionStatic::Sample ahead;
    RoadPositionStatic::TraceForward(car.RoadState(), 8 + car.CurrentSpeedMs() * 0.5f, ahead);
    angle = SignedAngle(car.Object().Forward(), ahead.position - car.Object().Position(), Vec3::Up());
  }
  Input::PushKey(Key::Left, angle < -2);
  Input::PushKey(Key::Right, angle > 2);
}

// One frame of 0.02 s in the game, in which as much real time passes as the last one took: the game server is as slow as
// it is, while the race runs as fast as it can.
void Frame(World& world) {
  using Clock = std::chrono::steady_clock;
  static Clock::time_point last = Clock::now();
  const Clock::time_point now = Clock::now();
  const double real =
      std::clamp(std::chrono::duration<double>(now - std::exchange(last, now)).count(), 1e-5, 0.1);
  Time::SetScale(static_cast<float>(0.02 / real));
  world.Frame(real);
}

// A new player: from the first scene over the game server to the garage, three laps by the keyboard, back to the garage,
// and again.
TEST(FirstDrive, GoesRoundAndRoundWithoutGrowing) {
  std::string accounts = std::filesystem::temp_directory_path() / "first_driveXXXXXX";
  mkdtemp(accounts.data());
  auto server = std::make_unique<ServerProcess>(accounts, 0);
  std::vector<std::string> errors;
  const int token = AddLogListener([&](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  });
  Random::Shared() = Random(1);
  {
    World world;
    NetworkSettings& network = NetworkSettings::Instance();
    network.serverType = NetworkSettings::ServerType::Dev;  // the local one has a fixed port
    network.servers = {{.type = network.serverType, .url = Format("ws://127.0.0.1:{0}/api", server->port)}};
    world.LoadScene("Init");
    auto runUntil = [&](const char* scene, auto step) {
      const double start = Time::RealNow();
      while (Time::RealNow() < start + 60 && world.ActiveScene().Name() != scene) {
        step();
        Frame(world);
      }
      ASSERT_EQ(world.ActiveScene().Name(), scene);
      for (int i = 0; i < 100; ++i) Frame(world);
    };
    runUntil("Garage_new", [] {});
    EXPECT_TRUE(NetworkServiceManager::Instance()->IsAuth());
    size_t used[3];
    for (size_t& after : used) {
      Input::PushKey(Key::Enter, true);
      Frame(world);
      Input::PushKey(Key::Enter, false);
      runUntil("NY_BIG", [] {});
      const Ref<FirstDrive> drive = world.FindAny<FirstDrive>();
      int laps = 0;
      runUntil("Garage_new", [&] {
        if (drive) laps = drive->PlayerLaps();
        if (const Ref<CarController> car = PlayerContext::Car()) Steer(*car);
      });
      EXPECT_EQ(laps, 3);
      after = mallinfo2().uordblks;
    }
    EXPECT_LT(used[2], used[1] + 100'000);  // bytes
  }
  RemoveLogListener(token);
  server = nullptr;
  std::filesystem::remove_all(accounts);
  EXPECT_EQ(errors, std::vector<std::string>());
}

}  // namespace
}  // namespace zr
