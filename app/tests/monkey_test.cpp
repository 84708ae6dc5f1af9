#include <cstdlib>
#include <set>

#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"
#include "platform/core/format.h"
#include "platform/maths/random.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "server/facade/network_service_manager.h"
#include "testing/event_calendar.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

int NumberFromEnvironment(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

// Taps, drags and presses the back key at random, against a real game server whose connection drops and whose clock
// jumps. Nothing may log an error, and the garage must stay within reach. It runs on request:
//
//   MONKEY_STEPS=5000 MONKEY_SEED=7 build/app_tests --gtest_filter='Monkey.*'
class Monkey : public ScreenTest {
 protected:
  void SetUp() override {
    if (_steps == 0) GTEST_SKIP() << "MONKEY_STEPS is not set";
  }

  void Romp() {
    constexpr int stepsBetweenHomecomings = 40;
    AutomaticPopups::SetOn(true);
    for (int step = 1; step <= _steps; ++step) {
      Step(false);
      if (step % stepsBetweenHomecomings == 0 && !GoHome()) return;
    }
    std::string missed;
    for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows())
      if (!_visited.contains(row.type)) missed += " " + row.type;
    std::printf("Never reached:%s\n", missed.c_str());
  }

 private:
  static std::string TopName() {
    return Stack().Top() ? std::string(Stack().Top()->Type().name) : "no screen";
  }

  static bool LeadsOut(const std::string& control) {
    return std::ranges::any_of(std::array{"close", "Close", "back", "Back", "exit", "Exit"},
                               [&](const char* word) { return control.find(word) != std::string::npos; });
  }

  bool GoHome() {
    constexpr int patience = 400;  // steps; a lesson has to be played to its end first
    for (int step = 0; step < patience; ++step, Step(true))
      if (TopName() == "GarageScreen") return true;
    ADD_FAILURE() << "No way to the garage with " << testing::PrintToString(NamedControls::Tappable())
                  << Trail();
    return false;
  }

  void Step(bool isHomesick) {
    constexpr float longestPause = 0.9f;  // seconds
    const std::string screen = TopName();
    _visited.insert(screen);
    _trail.push_back(screen + ": " + Act(isHomesick));
    std::printf("%s\n", _trail.back().c_str());
    Pass(_random.Range(0.0f, longestPause));
    EXPECT_TRUE(FramesUntil([] {
      return !LoadingSceneManager::IsLoading() && !NetworkServiceManager::IsAwaitingServer();
    })) << Trail();
    CutRaceShort();
    log.Take("Server(client side issue)");  // calls that were on their way when the connection dropped
    for (const std::string& error : log.TakeAll())
      if (_reported.insert(error).second) ADD_FAILURE() << error << "\n" << Trail();
  }

  // Does one thing, and tells which.
  std::string Act(bool isHomesick) {
    const int dice = _random.Range(0, 1000);
    if (dice < (isHomesick ? 300 : 60)) {
      for (const bool isDown : {true, false}) {
        Input::PushKey(Key::Back, isDown);
        Frames(1);
      }
      return "back";
    }
    if (!isHomesick && dice < 65) {
      NetworkServiceManager::Instance()->DisconnectAndShowReconnectWindow();
      return "lost connection";
    }
    if (!isHomesick && dice < 69) {
      _calendar.MoveTo(++_day);
      return Format("day {0}", _day);
    }
    if (dice >= 920) {
      const Vec2 from = AnyPixel(), to = AnyPixel();
      Input::PushTouch(0, Touch::Phase::Began, from);
      for (const float share : {0.3f, 0.6f, 1.0f}) {
        Frames(1);
        Input::PushTouch(0, share < 1 ? Touch::Phase::Moved : Touch::Phase::Ended, Lerp(from, to, share));
      }
      return "drag";
    }
    std::vector<std::string> controls = NamedControls::Tappable();
    if (isHomesick && dice < 600 && std::ranges::any_of(controls, LeadsOut))
      std::erase_if(controls, std::not_fn(LeadsOut));
    if (dice >= 720 || controls.empty()) {
      Tap(AnyPixelThatReacts());
      return "tap anywhere";
    }
    const std::string& control = controls[_random.Range(0, static_cast<int>(controls.size()))];
    Click(control);
    return control;
  }

  // Races have tests of their own.
  static void CutRaceShort() {
    constexpr float length = 3;  // seconds
    if (!Race::IsOn() || RaceEndController::RaceTime() < length || PlayerContext::Player().isRaceEnded)
      return;
    RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), true);
    for (const ParticipantPtr& rival : std::vector(Race::Instance()->Opponents()))
      if (!rival->isNotPlayable) RaceEndController::Instance()->CarEndRace(*rival, true);
  }

  Vec2 AnyPixel() {
    return {_random.Value() * static_cast<float>(Screen::Width()),
            _random.Value() * static_cast<float>(Screen::Height())};
  }

  // Also finds the controls that have no name, such as the options of a dropdown.
  Vec2 AnyPixelThatReacts() {
    constexpr int tries = 30;
    Vec2 pixel;
    for (int i = 0; i < tries; ++i) {
      const Ref<Graphic> hit = Pointers::HitTest(pixel = AnyPixel());
      if (hit && hit->Object().GetInParents<Selectable>()) break;
    }
    return pixel;
  }

  std::string Trail() const {
    constexpr size_t shown = 8;
    std::string text = Format("Step {0}, on {1}, after:", _trail.size(), TopName());
    for (size_t i = _trail.size() - std::min(shown, _trail.size()); i < _trail.size(); ++i)
      text += "\n  " + _trail[i];
    return text;
  }

  const int _steps = NumberFromEnvironment("MONKEY_STEPS", 0);
  Random _random{static_cast<uint64_t>(NumberFromEnvironment("MONKEY_SEED", 1))};
  // Before, in or after one of the two limited-time events.
  int _day = _random.Range(0, EventCalendar::nextRound) + _random.Range(0, 2) * EventCalendar::seasonalStarts;
  EventCalendar _calendar{_day};
  std::vector<std::string> _trail;
  std::set<std::string> _visited, _reported;
};

TEST_F(Monkey, BreaksNothingForAPlayerOfSomeWeeks) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  Romp();
}

TEST_F(Monkey, BreaksNothingForANewPlayer) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  Romp();
}

}  // namespace
}  // namespace zr
