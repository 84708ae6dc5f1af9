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
    constexpr size_t fewestScreens = 8;  // one whose taps reach nothing would find no fault either
    AutomaticPopups::SetOn(true);
    for (int step = 1; step <= _steps; ++step) {
      Step(whims);
      if ((step % stepsBetweenHomecomings == 0 || step == _steps) && !GoHome()) return;
    }
    EXPECT_GE(_visited.size(), fewestScreens) << testing::PrintToString(_visited);
    if (_isLong) PrintMissedScreens();
  }

 private:
  // Something to do. Tells what it was, or nothing when there was no occasion for it.
  using Deed = std::string (Monkey::*)();
  struct Chance {
    int weight;
    Deed deed;
  };
  using Mood = std::vector<Chance>;
  static const Mood whims, homesickness;

  void Step(const Mood& mood) {
    constexpr float longestPause = 0.9f;  // seconds
    const std::string screen = TopName();
    _visited.insert(screen);
    _trail.push_back(screen + ": " + DoSomething(mood));
    if (_isLong) std::printf("%s\n", _trail.back().c_str());
    Pass(_random.Range(0.0f, longestPause));
    EXPECT_TRUE(FramesUntil([] {
      return !LoadingSceneManager::IsLoading() && !NetworkServiceManager::IsAwaitingServer();
    })) << Trail();
    CutRaceShort();
    for (const std::string& error : log.TakeAll())
      if (!IsOfTheMonkeysMaking(error) && _reported.insert(error).second)
        ADD_FAILURE() << error << "\n" << Trail();
  }

  std::string DoSomething(const Mood& mood) {
    int all = 0;
    for (const Chance& chance : mood) all += chance.weight;
    for (;;) {
      int draw = _random.Range(0, all);
      const auto drawn =
          std::ranges::find_if(mood, [&](const Chance& chance) { return (draw -= chance.weight) < 0; });
      if (std::string done = (this->*drawn->deed)(); !done.empty()) return done;
    }
  }

  bool GoHome() {
    constexpr int patience = 400;  // steps; a lesson has to be played to its end first
    for (int step = 0; step < patience; ++step, Step(homesickness))
      if (TopName() == "GarageScreen") return true;
    ADD_FAILURE() << "No way to the garage from " << StackNames() << " with "
                  << Join(NamedControls::Tappable(), " ") << "\n"
                  << Trail();
    return false;
  }

  // Calls that were on their way when the connection dropped, and letters that expired in the player's hands.
  bool IsOfTheMonkeysMaking(const std::string& error) const {
    return (_hasLostConnection && error.find("Server(client side issue)") != std::string::npos) ||
           (_hasSlept && error.find("MarkMailAsRead Error!") != std::string::npos);
  }

  // --- deeds ---

  std::string TapControl() { return TapOneOf(NamedControls::Tappable()); }

  std::string TapWayOut() {
    std::vector<std::string> controls = NamedControls::Tappable();
    std::erase_if(controls, [](const std::string& control) {
      return std::ranges::none_of(std::array{"close", "Close", "btnBack", "BackButton", "exit", "Exit"},
                                  [&](const char* word) { return control.find(word) != std::string::npos; });
    });
    return TapOneOf(controls);
  }

  std::string TapOneOf(const std::vector<std::string>& controls) {
    if (controls.empty()) return {};
    const std::string& control = controls[size_t(_random.Range(0, int(controls.size())))];
    Click(control);
    return control;
  }

  std::string TapLessonsTarget() {
    const Ref<TutorialMarker> target = TutorialMarker::TapTarget();
    if (!target) return {};
    Tap(target->Get<AnchoredRect>()->ScreenRect().Center());
    return "what the lesson points at";
  }

  std::string GoOnward() { return TapOnward() ? "onward" : ""; }

  // Also finds the controls that have no name, such as the options of a dropdown.
  std::string TapAnywhere() {
    constexpr int tries = 30;
    Vec2 pixel;
    for (int i = 0; i < tries; ++i) {
      const Ref<Graphic> hit = Pointers::HitTest(pixel = AnyPixel());
      if (hit && hit->Object().GetInParents<Selectable>()) break;
    }
    Tap(pixel);
    return "tap anywhere";
  }

  std::string Drag() {
    const Vec2 from = AnyPixel(), to = AnyPixel();
    Input::PushTouch(0, Touch::Phase::Began, from);
    for (const float share : {0.3f, 0.6f, 1.0f}) {
      Frames(1);
      Input::PushTouch(0, share < 1 ? Touch::Phase::Moved : Touch::Phase::Ended, Lerp(from, to, share));
    }
    return "drag";
  }

  std::string GoBack() { return Press(Key::Back); }

  std::string Drive() {
    constexpr std::array keys{Key::Left, Key::Right, Key::Up, Key::Down, Key::Space};
    return Race::Instance() ? Press(keys.at(size_t(_random.Range(0, int(keys.size()))))) : "";
  }

  // The intro race ends only for a player who does what it teaches.
  std::string DriveIntro() {
    constexpr double longestRace = 240;  // seconds
    const auto isOver = [this] { return world.ActiveScene().Name() != "Track_tutorial"; };
    if (isOver()) return {};
    IntroPlayer player;
    EXPECT_TRUE(FramesUntil([&] { return isOver() || (player.Obey(), false); }, longestRace));
    return "the intro race";
  }

  std::string LoseConnection() {
    NetworkServiceManager::Instance()->DisconnectAndShowReconnectWindow();
    _hasLostConnection = true;
    return "lost connection";
  }

  std::string SleepOverNight() {
    _calendar.MoveTo(++_day);
    _hasSlept = true;
    return Format("day {0}", _day);
  }

  // --- helpers ---

  std::string Press(Key key) {
    Input::PushKey(key, true);
    Pass(_random.Range(0.0f, 1.0f));
    Input::PushKey(key, false);
    Frames(1);
    return ToText(key);
  }

  // Races have tests of their own.
  static void CutRaceShort() {
    constexpr float length = 8;  // seconds
    if (Race::IsOn() && !RaceEndController::IsIntroRace() && RaceEndController::RaceTime() > length &&
        !PlayerContext::Player().isRaceEnded)
      EndRaceForAll();
  }

  Vec2 AnyPixel() {
    return {_random.Value() * static_cast<float>(Screen::Width()),
            _random.Value() * static_cast<float>(Screen::Height())};
  }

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

  std::string Trail() const {
    constexpr size_t shown = 8;
    std::string text = Format("Step {0}, on {1}, after:", _trail.size(), TopName());
    for (size_t i = _trail.size() - std::min(shown, _trail.size()); i < _trail.size(); ++i)
      text += "\n  " + _trail[i];
    return text;
  }

  void PrintMissedScreens() const {
    std::string missed;
    for (const ScreenManifest::Row& row : ScreenManifest::Instance().Rows())
      if (!_visited.contains(row.type)) missed += " " + row.type;
    std::printf("%d steps. Never reached:%s\n", _steps, missed.c_str());
  }

  static constexpr int shortRun = 200;
  const int _steps = NumberFromEnvironment("MONKEY_STEPS", shortRun);
  const bool _isLong = _steps > shortRun;
  Random _random{static_cast<uint64_t>(NumberFromEnvironment("MONKEY_SEED", 1))};
  // Before, in or after one of the two limited-time events.
  int _day = _random.Range(0, EventCalendar::nextRound) + _random.Range(0, 2) * EventCalendar::seasonalStarts;
  EventCalendar _calendar{_day};
  bool _hasLostConnection = false, _hasSlept = false;
  std::vector<std::string> _trail;
  std::set<std::string> _visited, _reported;
};

const Monkey::Mood Monkey::whims = {
    {600, &Monkey::TapControl},   {200, &Monkey::TapAnywhere}, {300, &Monkey::TapLessonsTarget},
    {500, &Monkey::Drive},        {80, &Monkey::Drag},         {60, &Monkey::GoBack},
    {5, &Monkey::LoseConnection}, {4, &Monkey::SleepOverNight}};

const Monkey::Mood Monkey::homesickness = {{10'000, &Monkey::DriveIntro}, {1000, &Monkey::TapLessonsTarget},
                                           {300, &Monkey::TapWayOut},     {300, &Monkey::GoBack},
                                           {200, &Monkey::GoOnward},      {100, &Monkey::TapControl},
                                           {100, &Monkey::TapAnywhere}};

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
