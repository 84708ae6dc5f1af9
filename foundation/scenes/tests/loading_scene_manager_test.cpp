/*
 * Runs the loading queue frame by frame on tiny scene files and checks which scene is active,
 * which notifications came and in what order. The fixture writes the end of each load and each
 * clearing of static tables into one string. Unless a test calls ActivateWhenLoaded or activates
 * by hand, nobody plays the part of the loading screen. Race starts are checked with fake partners
 * that record their calls.
 */
#include "foundation/scenes/loading_scene_manager.h"

#include "foundation/time/coroutine_starter.h"
#include "foundation/upward.h"
#include "foundation/upward/current_race.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/network_launcher.h"
#include "testing/world_test.h"

namespace zr {
namespace {

struct LoadingSceneManagerTest : OwnContentTest {
  LoadingSceneManagerTest() {
    // Other scenes have no file here, which the failure test relies on for OfferTunnel.
    for (SceneName scene : {SceneName::FirstLoading, SceneName::Loading, SceneName::Garage_new,
                            SceneName::Start, SceneName::Track_tutorial})
      Write("scenes/" + GetName(scene) + ".json", R"({ "objects": [{ "name": "root" }] })");
    // Writes down the active scene at that moment, so the string shows which scene each load ended
    // with.
    LoadingSceneManager::onSceneFullyComplete.Add(&listener, [this] { complete += Active() + " "; });
    LoadingSceneManager::onClearStaticResources.Add(&listener, [this] { complete += "clear "; });
  }
  std::string Active() { return world.ActiveScene().Name(); }
  // Serves for one finish only, because onLoadFinish drops its listeners after it was raised.
  void ActivateWhenLoaded() {
    LoadingSceneManager::onLoadFinish.Add(&listener, [this] {
      finished++;
      LoadingSceneManager::ActivateLoadedScene();
    });
  }

  Living listener;
  std::string complete;
  int finished = 0;
};

TEST_F(LoadingSceneManagerTest, HoldsASceneUntilItMayStart) {
  // The flag for a first load picks FirstLoading, which stays the active scene for as long as the
  // garage is held.
  LoadingSceneManager::StartLoading(SceneName::Garage_new, true);
  EXPECT_TRUE(LoadingSceneManager::IsLoading());
  Frames(30);
  EXPECT_EQ(Active(), "FirstLoading");
  EXPECT_FALSE(LoadingSceneManager::IsLoaded());
  LoadingSceneManager::ActivateLoadedScene();
  Frames(5);
  EXPECT_TRUE(LoadingSceneManager::IsLoaded());
  EXPECT_EQ(complete, "clear Garage_new ");
}

TEST_F(LoadingSceneManagerTest, LoadsTwoRequestsOfOneFrameAndFinishesOnlyTheLast) {
  ActivateWhenLoaded();
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
  LoadingSceneManager::StartLoading(SceneName::Track_tutorial);
  // Dropped: the garage has already left the queue, but Track_tutorial still waits in it.
  LoadingSceneManager::StartLoading(SceneName::Track_tutorial);
  Frames(80);
  EXPECT_EQ(complete, "clear Garage_new clear Track_tutorial ");
  // onLoadFinish is raised for the last scene; the garage starts without it because another scene
  // is waiting.
  EXPECT_EQ(finished, 1);
}

TEST_F(LoadingSceneManagerTest, GoesOnAfterAFailure) {
  // The request must still be accepted after this error.
  LoadingSceneManager::onLoadStart.Add(&listener, [] { throw std::runtime_error("listener"); });
  LoadingSceneManager::onLoadFinish.Add(&listener, [] { throw std::runtime_error("listener"); });
  LoadingSceneManager::StartLoading(SceneName::OfferTunnel);  // has no file
  Frames(40);
  EXPECT_FALSE(LoadingSceneManager::IsLoading());
  LoadingSceneManager::onLoadFinish.Add(&listener, [] { throw std::runtime_error("listener"); });
  ActivateWhenLoaded();  // is not reached
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
  Frames(40);
  // The listener that should have activated the scene was never called, so the manager has to do
  // it itself.
  EXPECT_TRUE(LoadingSceneManager::IsLoaded());
  EXPECT_GT(log.Take("Listener of a scene load"), 0);
  EXPECT_GT(log.Take("OfferTunnel.json is missing"), 0);
}

// Still reports a lost connection when the load ends, so the check goes through to the start
// scene.
struct LostServer : Living, GameServerLink::Absent {
  bool IsDisconnected() const override { return true; }
};

TEST_F(LoadingSceneManagerTest, ReturnsToTheStartAfterTheRunningLoad) {
  LostServer server;
  Upward<GameServerLink>::Offer(&server);
  ActivateWhenLoaded();
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
  // Far enough into the load for the next calls to be put off rather than carried out at once.
  Frames(5);
  LoadingSceneManager::ShowDisconnectWindow();
  LoadingSceneManager::ShowDisconnectWindow();
  Frames(40);
  // The return to the start goes past the queue, so it adds neither a "clear" nor a finished load,
  // and the double call leaves no trace.
  EXPECT_EQ(complete, "clear Garage_new ");
  EXPECT_EQ(Active(), "Start");
}

TEST_F(LoadingSceneManagerTest, StartsARaceOfEachKind) {
  // Plays both partners, so that one string shows the order of calls across them.
  struct Race : Living, CurrentRace::Absent, NetworkLauncher::Absent {
    void CreateOfflineTeams() override { calls += "teams "; }
    bool CreateServer(int port, bool withLocalClient) override {
      calls += (withLocalClient ? "host " : "server ") + std::to_string(port) + " ";
      // The host's server succeeds and the dedicated one fails. That is why "server 7777" is not
      // followed by a scene name in the expected calls.
      return withLocalClient;
    }
    void LoadLevel(SceneName scene) override { calls += GetName(scene) + " "; }
    void JoinServer(const std::string& ip, int) override { calls += ip + " "; }
    void StartMatching() override { calls += "matching "; }
    std::string calls;
  } race;
  Upward<CurrentRace>::Offer(&race);
  Upward<NetworkLauncher>::Offer(&race);
  using Handle = LoadingSceneManager::TypeHandle;
  for (Handle type : {Handle::Host, Handle::Server, Handle::Client, Handle::ClientGameLift})
    LoadingSceneManager::StartGame(type, SceneName::TOKYO, "10.0.0.1");
  // None of the four network kinds queues a scene by itself.
  EXPECT_FALSE(LoadingSceneManager::IsLoading());
  // The race server sends its client to another scene.
  LoadingSceneManager::StartLoading(SceneName::Track_tutorial, false, true);
  EXPECT_EQ(LoadingSceneManager::LastSceneName(), SceneName::Track_tutorial);
  // The earlier load of this scene has left the queue, so the request is accepted and sets
  // loadingRace again after StartGame has cleared it. Dropped as a duplicate, it would leave the
  // flag false.
  LoadingSceneManager::StartGame(Handle::Local, SceneName::Track_tutorial);
  EXPECT_TRUE(LoadingSceneManager::IsLoading());
  EXPECT_TRUE(LoadingSceneManager::loadingRace);
  EXPECT_EQ(LoadingSceneManager::LastSceneName(), SceneName::Track_tutorial);
  EXPECT_EQ(race.calls, "host 7777 TOKYO server 7777 10.0.0.1 matching teams ");
}

TEST_F(LoadingSceneManagerTest, KnowsTheCitiesOfScenes) {
  EXPECT_EQ(GetSceneNameCity(""), City::None);
  EXPECT_EQ(GetSceneNameCity("TOKYO"), City::Tokyo);
  EXPECT_EQ(GetSceneNameCity("nowhere"), City::NY);
  EXPECT_EQ(GetSceneNameCity("Start"), City::None);
  // One error for "nowhere", which is no scene, and one for "Start", which has no city; the empty
  // name and TOKYO log nothing.
  EXPECT_EQ(log.TakeAll().size(), 2);
}

}  // namespace
}  // namespace zr
