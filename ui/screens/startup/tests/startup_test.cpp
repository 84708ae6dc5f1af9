#include <gtest/gtest.h>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/player_consent.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/video_player.h"
#include "platform/scene/world.h"
#include "services/analytics/analytics_service.h"
#include "testing/sent_events.h"
#include "ui/screens/startup/intro_scene_manager.h"
#include "ui/screens/startup/reconnect_window.h"
#include "ui/screens/startup/startup_server.h"

namespace zr {
namespace {

// The real scenes, from the first one on.
struct StartupTest : testing::Test {
  StartupTest() {
    token = AddLogListener([this](LogLevel level, std::string_view text) {
      if (level == LogLevel::Error) errors.emplace_back(text);
    });
    LoadingSceneManager::onSceneInited.Add(&listener, [this] { Note(); });
    LoadingSceneManager::onSceneFullyComplete.Add(&listener, [this] { Note(); });
    NetworkSettings::Instance().network = false;
    world.LoadScene("Init");
  }
  ~StartupTest() override {
    RemoveLogListener(token);
    SetInfoLog(true);
  }
  void Note() {
    std::string active = world.ActiveScene().Name();
    if (scenes.empty() || scenes.back() != active) scenes.push_back(active);
  }
  void Run(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.02) world.Frame(0.02);
  }
  std::string Scene() { return world.ActiveScene().Name(); }

  World world;
  Living listener;
  std::vector<std::string> scenes, errors;
  int token;
};

TEST_F(StartupTest, WalksToTheGarageWithoutAServer) {
  Run(4);
  EXPECT_EQ(scenes, (std::vector<std::string>{"Intro", "Auth", "Start", "Garage_new"}));
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(StartupTest, TakesANewPlayerStraightToTheFirstRace) {
  while (!TutorialProcessor::Instance()) world.Frame(0.02);
  TutorialProcessor::Instance()->settings.endAllStep = TutorialStepName::Step10FinishTutorial;
  Run(1);
  EXPECT_EQ(LoadingSceneManager::LastSceneName(), SceneName::Track_tutorial);
  EXPECT_TRUE(LoadingSceneManager::loadingRace);
  EXPECT_TRUE(Tutorial().IsStepComplete(TutorialStepName::Step1LaunchFirstRace));
}

TEST_F(StartupTest, TellsHowTheIntroFilmEnded) {
  Run(0.1);
  AnalyticsService::SessionNumberIsSet();
  IntroSceneManager& intro = SceneObject::Create("intro").Add<IntroSceneManager>();
  intro.videoPlayer = intro.Object().Add<VideoPlayer>();
  intro.PlayVideo();
  EXPECT_EQ(Pick(SentEvents("video").at(0), {"event_type", "end_type"}), R"(["video_end","complete"])");
}

struct SlowServer : Living, StartupServer {
  bool IsSavingToServerAllowed() const override { return isSynchronised; }
  bool IsAuth() const override { return isAuth; }
  bool IsWaitingForConnection() const override { return !isAuth; }
  bool WasEraseRequested() const override { return eraseRequested; }
  void Connect() override { calls += "connect "; }
  void Disconnect() override { calls += "disconnect "; }
  void ResetAccount() override { calls += "reset "; }
  void SignInToShopNetwork(std::function<void(SocialIdentity)> onSuccess, OnFail) override {
    onSuccess({schema::TSocialNetworkType::GooglePlay, "me"});
  }
  void BindSocialNetwork(const SocialIdentity& identity, std::function<void(bool)> onReply, OnFail) override {
    calls += "bind-" + identity.id + " ";
    onReply(true);
  }
  bool isSynchronised = false, isAuth = false, eraseRequested = false;
  std::string calls;
};

struct NewPlayer : Living, AgeGate {
  bool IsAccountAccepted() const override { return false; }
  void Show(std::function<void()> onAnswered) override { answer = onAnswered; }
  std::function<void()> answer;
};

TEST_F(StartupTest, AsksANewPlayerAndBindsTheShopAccount) {
  SlowServer server;
  server.isAuth = true;
  NewPlayer player;
  Upward<StartupServer>::Offer(&server);
  Upward<AgeGate>::Offer(&player);
  Run(2);
  EXPECT_EQ(Scene(), "Auth");
  EXPECT_EQ(server.calls, "connect ");
  GameServerLink::onSyncSuccess.SafetyInvoke();
  ASSERT_TRUE(player.answer);
  player.answer();
  Run(0.5);
  EXPECT_EQ(server.calls, "connect bind-me disconnect connect ");
  EXPECT_EQ(Scene(), "Auth");
  GameServerLink::onSyncSuccess.SafetyInvoke();
  Run(2);
  EXPECT_EQ(Scene(), "Garage_new");
}

TEST_F(StartupTest, KeepsTryingToReachTheServer) {
  SlowServer server;
  Upward<StartupServer>::Offer(&server);
  Run(12);
  EXPECT_EQ(server.calls, "connect connect connect ");
  server.isAuth = server.isSynchronised = true;
  GameServerLink::onSyncSuccess.SafetyInvoke();
  Run(2);
  EXPECT_EQ(Scene(), "Garage_new");
}

TEST_F(StartupTest, TellsOfTroubleWithTheConnection) {
  SlowServer server;
  server.isSynchronised = true;
  Upward<StartupServer>::Offer(&server);
  Run(4);
  ASSERT_EQ(Scene(), "Start");
  Ref<NetworkReconnectWindow> window = world.FindAny<NetworkReconnectWindow>(true);
  EXPECT_FALSE(window->IsShowing());
  Run(5);
  EXPECT_TRUE(window->IsShowing());

  StartupServer::onAuthenticatedFail.SafetyInvoke({});
  EXPECT_EQ(server.calls, "disconnect ");
  EXPECT_FALSE(window->IsShowing());
  StartupServer::onAuthenticatedFail.SafetyInvoke({schema::TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION, "old"});
  EXPECT_TRUE(window->IsShowing());
  server.eraseRequested = true;
  StartupServer::onAuthenticatedFail.SafetyInvoke({schema::TRpcErrorCode::TECHNICAL_ERROR, "erased"});
  EXPECT_EQ(server.calls, "disconnect reset ");

  StartupServer::onAuthenticatedSuccess.SafetyInvoke();
  Run(2);
  EXPECT_EQ(Scene(), "Garage_new");
}

TEST_F(StartupTest, LeavesARaceWithoutAServerForTheGarage) {
  NetworkReconnectWindow::ShowGameServerDissconnect();
  EXPECT_EQ(Time::Scale(), 0);
  ASSERT_TRUE(NetworkReconnectWindow::IsActive());
  Ref<Button> exit =
      world.FindAny<NetworkReconnectWindow>()->Object().Find("panel/gameServer/button")->Get<Button>();
  exit->onClick.SafetyInvoke();
  EXPECT_EQ(Time::Scale(), 1);
  Run(5);
  EXPECT_EQ(Scene(), "Garage_new");
  EXPECT_FALSE(NetworkReconnectWindow::IsActive());
}

}  // namespace
}  // namespace zr
