/*
 * Gives the garage tests a started game, shortcuts to the current car and its stand, and gestures
 * such as drags and dropdown choices. Most tests begin with StartInMenu and then call Await after
 * each step that changes the screen.
 */
#pragma once

#include <memory>

#include "server/facade/network_service_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/tests/screen_driver.h"

namespace zr {

// The whole game in its garage, with a real game server.
class Garage : public ScreenTest {
 protected:
  static Profile::CarPtr CurrentCar() { return Profile::Instance()->Fleets().CurrentFleet().CurrentCar(); }
  static GarageCarPlatform& Platform() { return *GarageMainPlatform::Current()->CurrentCarPlatform(); }

  template <class TScreen>
  void Await() {
    // Being on top isn't enough, as a pending server call could still change the screen. A failure
    // ends just this helper, and the test goes on.
    ASSERT_TRUE(FramesUntil(
        [] { return Stack().IsTop<TScreen>() && !NetworkServiceManager::IsAwaitingServer(); }, 10))
        << Stack().Top()->Name();
    Pass(1.2f);
  }
  void StartInMenu() {
    StartMidGame();
    Stack().GetScreen<GarageScreen>()->StartRepaintAsync();
    Await<GarageScreen>();
  }
  void Drag(Vec2 from, Vec2 to) {
    constexpr int steps = 10;
    Input::PushTouch(0, Touch::Phase::Began, from);
    for (int i = 1; i <= steps; i++) {
      // A frame passes before each touch event, so the game sees ten separate moves instead of one
      // jump.
      Frames(1);
      Input::PushTouch(0, i < steps ? Touch::Phase::Moved : Touch::Phase::Ended,
                       Lerp(from, to, float(i) / steps));
    }
    Frames(1);
  }
  void Choose(const std::string& dropdown, int option) {
    Click(dropdown);
    Frames(3);
    const SceneObject& list = *Find(dropdown)->Find("list");
    Tap(list.Find(Format("Item {0}", option))->Get<AnchoredRect>()->ScreenRect().Center());
    Pass(1);
  }

  // Ends the program and makes a new world, whose data folder is the same after each call.
  void Relaunch() {
    // The new world is built in the same storage, so the old one has to be destroyed first.
    std::destroy_at(&world);
    std::construct_at(&world, World::Settings{.dataFolder = ownContent.Path().string()});
    Screen::Set(1280, 720);
  }
};

}  // namespace zr
