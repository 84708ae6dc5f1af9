/*
 * Gives tests a mid-game player in a running game with its server, plus helpers to wait, tap
 * controls by name and read what they show. Waiting means letting frames run: a routine is started
 * as a coroutine, and frames pass until it has ended or the limit is reached. The helpers that tap
 * and then wait build on that one, so a test reads as a list of steps.
 */
#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/collections/collections_manager.h"
#include "platform/canvas/text/label.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"
#include "server/calls/developer_calls.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/results/examples/example_races.h"
#include "ui/tests/screen_driver.h"

namespace zr {

// A mid-game player who races against the real game server and taps through what follows.
class ResultsTest : public ScreenTest {
 protected:
  using Outcome = ExampleRaces::Outcome;

  // A fatal assertion only leaves the function it stands in. The macro passes a failure in
  // StartMidGame on to SetUp, and the test body is then skipped.
  void SetUp() override { ASSERT_NO_FATAL_FAILURE(StartMidGame()); }

  // Throws on a timeout, because an ASSERT here would only end this helper and the test would go
  // on tapping at the wrong screen.
  void Await(Routine routine) {
    const Routine running = CoroutineStarter::StartCoroutine(std::move(routine));
    if (!FramesUntil([&] { return !running.IsRunning(); }, 120))
      throw std::runtime_error("Still waiting on " + ScreenExtentions::GetName(Stack().Top()));
    Pass(0.5f);
  }

  void AwaitScreen(const std::string& className) { Await(ExampleRaces::UntilTopScreen(className)); }
  void ClickTo(std::string_view button, const std::string& screen) {
    Click(button);
    AwaitScreen(screen);
  }
  void DoubleTap(std::string_view button) {
    const Vec2 point = NamedControls::TapPoint(button);
    // The point is looked up once, so the second tap lands in the same place even if the first has
    // hidden the control.
    Tap(point), Tap(point);
  }
  void AwaitServer() { Await(ExampleRaces::UntilServerAnswered()); }

  void AwaitGarage() {
    ASSERT_TRUE(FramesUntil([] { return !Race::Instance() && !LoadingSceneManager::IsLoading(); }));
    AwaitServer();
  }

  void WatchAd(std::string_view button) {
    Click(button);
    SitOutBreak();
    AwaitServer();
  }

  // Ends the game and its server without warning, and starts both from what lies on the disk.
  void KillAndStartAgain() {
    // The counter rises before use, so restarts write to folders 1, 2 and so on, and none copies
    // over an earlier one. The copy is taken before the server stops, so whatever the shutdown
    // still writes doesn't reach the new game.
    const std::filesystem::path data = ownContent.Path() / std::to_string(++_starts);
    std::filesystem::copy(world.GetSettings().dataFolder, data, std::filesystem::copy_options::recursive);
    World::Settings settings = world.GetSettings();
    settings.dataFolder = data.string();
    StopServer();
    // The world is rebuilt in the same storage, so `world` stays a valid name for it. Its settings
    // had to be copied out first, as they go with the old object.
    std::destroy_at(&world);
    std::construct_at(&world, settings);
    Screen::Set(1280, 720);
    StartGame();
  }

  static bool IsShown(std::string_view control) {
    return Find(control) && Find(control)->IsActiveInHierarchy();
  }
  static std::string TextOf(std::string_view control) { return Find(control)->Get<Label>()->PlainText(); }
  // As the milestones count them.
  static int CountedFinishes() {
    return CollectionsManager::Instance().Achievements().GetAchievementById("finishes")->Count();
  }
  static int Tickets() { return Profile::Instance()->Tickets().Current(); }

 private:
  int _starts = 0;
};

}  // namespace zr
