#include <cstdlib>
#include <set>

#include "foundation/containers/lists.h"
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
#include "ui/tutorial/items/tutorial_marker.h"
#include "ui/tutorial/lessons/tests/lesson_player.h"
#include "ui/tutorial/scripted/tests/intro_player.h"

namespace zr {
namespace {

int NumberFromEnvironment(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

// Taps, drags and presses keys at random, against a real game server whose connection drops and whose clock jumps.
// Nothing may log an error, and the garage must stay within reach. `./check` has a short run. A long one on request:
//
//   MONKEY_STEPS=5000 MONKEY_SEED=7 build/app_tests --gtest_filter='Monkey.*'
class Monkey : public LessonPlayer {
 protected:
  void Romp() {
    constexpr int stepsBetweenHomecomings = 40;
    AutomaticPopups::SetOn(true);
    for (int step = 1; step <= _steps; ++step) {
      Step(false);
      if ((step % stepsBetweenHomecomings == 0 || step == _steps) && !GoHome()) return;
    }
    std::string missed;
    for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows())
      if (!_visited.contains(row.type)) missed += " " + row.type;
    std::printf("%d steps. Never reached:%s\n", _steps, missed.c_str());
  }

 private:
  static std::string TopName() {
    return Stack().Top() ? std::string(Stack().Top()->Type().name) : "no screen";
  }

  static std::string StackNames() {
    std::map<int, std::string> names;
    for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows())
      if (ScreensByName::InStack(row.type)) names[ScreensByName::Find(row.type)->SortingOrder()] = row.type;
    std::string text;
    for (const auto& [order, name] : names) text += Format("{0} {1}, ", order, name);
    return text;
  }

  static bool LeadsOut(const std::string& control) {
    return std::ranges::any_of(std::array{"close", "Close", "btnBack", "BackButton", "exit", "Exit"},
                               [&](const char* word) { return control.find(word) != std::string::npos; });
  }

  bool GoHome() {
    constexpr int patience = 400;  // steps; a lesson has to be played to its end first
    for (int step = 0; step < patience; ++step, Step(true))
      if (TopName() == "GarageScreen") return true;
    ADD_FAILURE() << "No way to the garage from " << StackNames() << " with "
                  << Join(NamedControls::Tappable(), " ") << "\n"
                  << Trail();
    return false;
  }

  void Step(bool isHomesick) {
    constexpr float longestPause = 0.9f;  // seconds
    const std::string screen = TopName();
    _visited.insert(screen);
    _trail.push_back(screen + ": " + Act(isHomesick));
    if (_isLong) std::printf("%s\n", _trail.back().c_str());
    Pass(_random.Range(0.0f, longestPause));
    EXPECT_TRUE(FramesUntil([] {
      return !LoadingSceneManager::IsLoading() && !NetworkServiceManager::IsAwaitingServer();
    })) << Trail();
    CutRaceShort();
    log.Take("Server(client side issue)");  // calls that were on their way when the connection dropped
    log.Take("MarkMailAsRead Error!");      // a letter that has expired in the player's hands
    for (const std::string& error : log.TakeAll())
      if (_reported.insert(error).second) ADD_FAILURE() << error << "\n" << Trail();
  }

  // Does one thing, and tells which.
  std::string Act(bool isHomesick) {
    const int dice = _random.Range(0, 1000);
    if (isHomesick && world.ActiveScene().Name() == "Track_tutorial") return DriveIntro();
    const Ref<TutorialMarker> target = TutorialMarker::TapTarget();
    if (target && dice >= (isHomesick ? 300 : 700)) {
      Tap(target->Get<AnchoredRect>()->ScreenRect().Center());
      return "what the lesson points at";
    }
    if (isHomesick && dice >= 800 && TapOnward()) return "onward";
    if (dice < (isHomesick ? 300 : 60)) {
      Press(Key::Back);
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
    if (Race::Instance() && dice < 600) {
      constexpr std::array keys{Key::Left, Key::Right, Key::Up, Key::Down, Key::Space};
      const Key key = keys.at(size_t(_random.Range(0, int(keys.size()))));
      Press(key);
      return ToText(key);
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

  void Press(Key key) {
    Input::PushKey(key, true);
    Pass(_random.Range(0.0f, 1.0f));
    Input::PushKey(key, false);
    Frames(1);
  }

  // The intro race ends only for a player who does what it teaches.
  std::string DriveIntro() {
    constexpr double longestRace = 240;  // seconds
    IntroPlayer player;
    EXPECT_TRUE(
        FramesUntil([&] { return world.ActiveScene().Name() != "Track_tutorial" || (player.Obey(), false); },
                    longestRace));
    return "the intro race";
  }
  // Races have tests of their own.
  static void CutRaceShort() {
    constexpr float length = 8;  // seconds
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

  static constexpr int shortRun = 200;
  const int _steps = NumberFromEnvironment("MONKEY_STEPS", shortRun);
  const bool _isLong = _steps > shortRun;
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
  BeginSession();
  StartServer();
  world.LoadScene("Init");
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("CoppaScreenV4"); }));
  Romp();
}

}  // namespace
}  // namespace zr
