/*
 * Turns the text of a script into a flat list of steps and plays them before the frames. Parse()
 * splits each line into words, ActionsOf() picks the command and returns one or more closures, and
 * each closure becomes a step that is asked again until it answers true. Play() runs as many steps
 * as finish in one go, and times each one from the end of the step before. Commands and numbers
 * that can't be read throw std::invalid_argument while parsing; failures during play are
 * std::runtime_error, and both get the line put in front.
 */
#include "app/script.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/leagues/league_manager.h"
#include "platform/core/application.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/standings/standings_text.h"
#include "schema/enumerations/common.h"
#include "server/calls/developer_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "services/upward/age_gate.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/first_start/adult_age.h"
#include "ui/screens/first_start/age_gate_screen.h"

namespace zr {
namespace {

using ScriptAction = std::function<bool(double seconds)>;
using ScriptActions = std::vector<ScriptAction>;

constexpr double longestWait = 60;  // seconds

template <class T>
T Required(std::optional<T> value, std::string_view word) {
  if (!value) throw std::invalid_argument(Format("'{0}' is not understood", word));
  return *value;
}

ScriptAction Once(std::function<void()> action) {
  // The comma makes the answer true, so that the step is over in the frame in which it acts.
  return [action](double) { return action(), true; };
}

// Relies on Time::RealNow() standing still within a frame: asked right after the step before it,
// this gets 0 and so holds the script until the next frame.
bool OneFrame(double seconds) { return seconds > 0; }

ScriptActions Press(Key key) {
  // Down and up need a frame between them, or the game might never see the key held; the last
  // frame lets it act on the release.
  return {Once([=] { Input::PushKey(key, true); }), OneFrame, Once([=] { Input::PushKey(key, false); }),
          OneFrame};
}

ScriptActions Tap(const std::string& control) {
  // Shared by both steps, so that the finger lifts where it came down even if the control has
  // moved or gone by then.
  auto point = std::make_shared<Vec2>();
  return {Once([=] { Input::PushTouch(0, Touch::Phase::Began, *point = NamedControls::TapPoint(control)); }),
          OneFrame, Once([=] { Input::PushTouch(0, Touch::Phase::Ended, *point); }), OneFrame};
}

bool IsShown(const std::string& screenOrScene) {
  const std::string& scene = World::Current().ActiveScene().Name();
  // Garage_new also matches a scene named Garage_new_winter, but not Garage_newer. Once the scene
  // matches, only the loading decides, and the screens aren't looked at.
  if (scene == screenOrScene || scene.starts_with(screenOrScene + "_"))
    return !LoadingSceneManager::IsLoading();
  const Ref<BaseScreen> top = ScreenController::Instance().Top();
  return top && !top->IsRepaint() && (top->Name() == screenOrScene || top->Type().name == screenOrScene);
}

ScriptAction WaitFor(const std::string& what) {
  // A number is a length of time, so a scene or screen whose name is a number can't be waited for.
  if (const std::optional<double> length = ParseNumber(what))
    return [=](double seconds) { return seconds >= *length; };
  return [=](double seconds) {
    if (seconds > longestWait) throw std::runtime_error(what + " did not show");
    return IsShown(what);
  };
}

ScriptAction WaitForControl(const std::string& control) {
  return [=](double seconds) {
    try {
      return NamedControls::TapPoint(control), true;
    } catch (const std::runtime_error&) {
      // Thrown on as it is, so that the message is the one TapPoint() gave.
      if (seconds > longestWait) throw;
      // The control may depend on another player, whom an undrawn game would outrun.
      if (!Device::IsOpen()) std::this_thread::sleep_for(std::chrono::duration<float>(Time::RealDelta()));
      return false;
    }
  };
}

// Long enough for any race, whose own limit ends it.
bool IsRaceOver(double) {
  // With the server gone, the results below might never come, and this step has no time limit of
  // its own.
  if (ScreensByName::IsActive("NetworkReconnectWindow")) throw std::runtime_error("the race server was lost");
  return Race::Instance() && PlayerContext::Player().isRaceEnded &&
         std::ranges::all_of(Race::Instance()->Opponents(), &Participant::isRaceEnded);
}

void StartOnlineRace() {
  LeagueManager::Instance()->SetLeagueRaceStartTrophies(LeagueManager::Cups());
  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::ClientGameLift, SceneName::NY_BIG);
}

void PrintAtOnce(const std::string& text) {
  std::fputs(text.c_str(), stdout);
  // Output to a pipe is buffered, and the program that reads it would wait for the word in vain.
  std::fflush(stdout);
}

void PrintControls() {
  for (const std::string& name : NamedControls::Tappable()) std::puts(name.c_str());
}

bool IsPastLoading(double) { return IsShown("CoppaScreenV4") || IsShown("Garage_new"); }

void PassAgeGate() {
  if (!IsShown("CoppaScreenV4")) return;
  CoppaScreenV4::SetAccountAgeType(AdultAge::DefaultAge(), [](bool isSet) {
    if (!isSet) throw std::runtime_error("the game server did not take the age");
    Profile::Client().gdprConsent = schema::TBoolWithNone::False;  // or a device in the US would be asked
    AgeGate::onSetAge.SafetyInvoke();
  });
}

ScriptActions Cheat(const std::string& item) {
  // The server's answer may come after this function has returned, so the callbacks and the
  // waiting step share these flags.
  auto isDone = std::make_shared<bool>(false), isRefused = std::make_shared<bool>(false);
  auto sync = [isDone] {
    NetworkServiceManager::Instance()->Sync();
    *isDone = true;
  };
  auto refuse = [isRefused] { *isRefused = true; };
  return {Once([=] { server::CheatAdd(item).OnResult(sync).OnError(refuse); }), [=](double seconds) {
            if (*isRefused || seconds > longestWait)
              throw std::runtime_error("only a game server with --developer cheats");
            // Success alone isn't enough: the step also waits until no call to the game server is
            // under way.
            return *isDone && !NetworkServiceManager::IsAwaitingServer();
          }};
}

ScriptActions ActionsOf(const std::vector<std::string>& words) {
  const auto is = [&](std::string_view command, size_t arguments) {
    // Counts the arguments too, which tells 'key Left' from 'key Left down', and keeps words[1]
    // and its like within bounds.
    return words.size() == arguments + 1 && words[0] == command;
  };
  const auto key = [&] { return Required(ParseEnum<Key>(words[1]), words[1]); };
  const auto number = [&](size_t i) { return float(Required(ParseNumber(words[i]), words[i])); };

  // The frame after a wait lets a loading screen go and a new layout settle.
  if (is("wait", 1)) return {WaitFor(words[1]), OneFrame};
  if (is("tap", 1)) return Tap(words[1]);
  if (is("await", 1)) return {WaitForControl(words[1])};
  if (is("type", 1)) return {Once([text = words[1]] { Input::PushText(text); }), OneFrame};
  if (is("match", 0)) return {Once(StartOnlineRace)};
  // The number is read while parsing, so a bad one fails before the script plays.
  if (is("race-time", 1))
    return {[time = number(1)](double) {
      return RaceEndController::IsGameStarted() && RaceEndController::RaceTime() >= time;
    }};
  if (is("lesson", 1))
    return {[step = words[1]](double) {
      constexpr float standstill = 0.02f;
      return ToText(Tutorial().CurrentStep()) == step && (Time::Scale() < standstill || !Race::Instance());
    }};
  if (is("standings", 0)) return {IsRaceOver, Once([] { PrintAtOnce(StandingsText()); })};
  if (is("say", 1)) return {Once([word = words[1]] { PrintAtOnce(word + "\n"); })};
  if (is("adult", 0)) return {IsPastLoading, Once(PassAgeGate)};
  if (is("cheat", 1)) return Cheat(words[1]);
  if (is("back", 0)) return Press(Key::Back);
  if (is("controls", 0)) return {Once(PrintControls)};
  if (is("screenshot", 1)) return {Once([file = words[1]] { SaveScreenshot(file); })};
  if (is("quit", 0)) return {Once([] { Application::quitRequested = true; })};
  if (is("key", 1)) return Press(key());
  if (is("key", 2) && (words[2] == "down" || words[2] == "up"))
    return {Once([key = key(), down = words[2] == "down"] { Input::PushKey(key, down); })};
  if (is("touch", 4))
    if (const EnumInfo::Member* phase = EnumOf<Touch::Phase>().FindIgnoringCase(words[2]))
      return {Once([finger = ToInt(number(1)), phase, point = Vec2{number(3), number(4)}] {
        Input::PushTouch(finger, static_cast<Touch::Phase>(phase->value), point);
      })};
  throw std::invalid_argument("this is no command");
}

}  // namespace

Script Script::Parse(std::string_view text) {
  Script script;
  std::istringstream lines{std::string(text)};
  std::string line;
  for (int number = 1; std::getline(lines, line); ++number) {
    std::istringstream stream(line);
    std::vector<std::string> words(std::istream_iterator<std::string>(stream), {});
    // A word such as Coin#500 is no comment.
    words.erase(std::ranges::find_if(words, [](const std::string& word) { return word.starts_with('#'); }),
                words.end());
    if (words.empty()) continue;
    const std::string place = Format("Line {0} of the script, '{1}'", number, line);
    // '120 tap X' becomes a step that waits for frame 120 and then the steps of the tap. A number
    // alone leaves no words, and ActionsOf() refuses it.
    if (const std::optional<int64_t> frame = ParseInteger(words[0])) {
      script._steps.push_back({[=](double) { return Time::Frame() >= *frame; }, place});
      words.erase(words.begin());
    }
    try {
      for (ScriptAction& action : ActionsOf(words)) script._steps.push_back({std::move(action), place});
      // Kept for LongestFrame(), which can't look into the closure.
      if (words[0] == "race-time") script._steps.back().raceTime = static_cast<float>(*ParseNumber(words[1]));
    } catch (const std::invalid_argument& error) {
      throw std::invalid_argument(Format("{0}: {1}", place, error.what()));
    }
  }
  return script;
}

void Script::Play() {
  try {
    while (!IsOver() && _steps[_next].run(Time::RealNow() - _stepStart)) {
      _next++;
      _stepStart = Time::RealNow();
    }
  } catch (const std::runtime_error& error) {
    // _next still stands at the step that threw, since it only moves on after an answer of true.
    throw std::runtime_error(Format("{0}: {1}", _steps[_next].line, error.what()));
  }
}

double Script::LongestFrame() const {
  if (IsOver() || !_steps[_next].raceTime || !RaceEndController::IsGameStarted()) return Time::longestFrame;
  const double left = *_steps[_next].raceTime - RaceEndController::RaceTime();
  // With 12 awaited and 11.95 reached, 0.05 is left and becomes the limit if it lies within the
  // bounds. The lower one keeps the world moving when nothing or less is left.
  return std::clamp(left, double{Time::Step()}, double{Time::longestFrame});
}

void SaveScreenshot(const std::string& file) {
  const std::shared_ptr<Texture> picture = Device::ReadScreen();
  std::ofstream out(file, std::ios::binary);
  if (picture) out << picture->EncodePng();
  // Flushing brings out write errors that the stream would otherwise keep until it is closed.
  if (!picture || !out.flush()) throw std::runtime_error("No screenshot could be written to " + file);
}

}  // namespace zr
