#include <malloc.h>

#include "platform/input/input.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "server/facade/network_service_manager.h"
#include "testing/local_race.h"
#include "testing/world_test.h"
#include "ui/framework/common/common_screens_manager.h"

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

class FirstDrive : public WorldTest {
 protected:
  bool IsIn(std::string_view scene) const { return world.ActiveScene().Name().starts_with(scene); }

  void StartRace() {
    StartLocalRace();
    ASSERT_TRUE(FramesUntil([this] { return IsIn("NY_BIG") && RaceEndController::IsGameStarted(); }));
  }
  void DriveToTheResult() {
    ASSERT_TRUE(FramesUntil(
        [] {
          if (const Ref<CarController> car = PlayerContext::Car()) Steer(*car);
          return !RaceEndController::IsRaceActive();
        },
        120));
    EXPECT_EQ(PlayerContext::Player().coveredDistancePercent, 100);
  }
};

// A new player: from the first scene over the game server to the garage, a race by the keyboard, back to the garage, and
// again.
TEST_F(FirstDrive, GoesRoundAndRoundWithoutGrowing) {
  StartGame();
  size_t used[3];
  for (size_t& after : used) {
    StartRace();
    DriveToTheResult();
    Frames(150);
    CommonScreensManager::Instance()->GotoGarage();
    ASSERT_TRUE(FramesUntil([this] { return IsIn("Garage_new"); }));
    Frames(100);
    after = mallinfo2().uordblks;
  }
  // A race leaves some 40 kB of records, caches and log, and at times twice that; a scene that stays behind
  // takes megabytes.
  EXPECT_LT(used[2], used[1] + 1'000'000);  // bytes
}

TEST_F(FirstDrive, ALostGameServerDoesNotEndTheRace) {
  StartGame();
  StartRace();
  StopServer();
  ASSERT_TRUE(FramesUntil([] { return NetworkServiceManager::Instance()->IsDisconnected(); }));
  DriveToTheResult();
  EXPECT_TRUE(IsIn("NY_BIG"));
  log.TakeAll();  // the connection complains
}

}  // namespace
}  // namespace zr
