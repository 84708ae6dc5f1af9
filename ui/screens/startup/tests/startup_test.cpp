/*
 * Plays the start-up from the Init scene on and checks which scenes and notices the player meets.
 * StartupTest runs it with the network off and records the scenes; ConnectingTest switches the
 * network on and points the game at a StubServer, whose requests a test has to answer or refuse by
 * itself between frames. Time passes only as tests step frames, so waiting means Run, FramesUntil,
 * Until or ServeUntil. Failed attempts write to the log, so tests that provoke them allow those
 * lines or take them out.
 */
#include <algorithm>

#include "foundation/dev/tutorial_skip.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/upward/game_server_link.h"
#include "meta/registry/services_manager.h"
#include "meta/registry/text_service.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/video_player.h"
#include "platform/scene/world.h"
#include "platform/sound/audio_source.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_result.h"
#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "schema/types/sync.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/tests/stub_server.h"
#include "services/analytics/analytics_service.h"
#include "services/upward/age_gate.h"
#include "testing/fake_social_provider.h"
#include "testing/sent_events.h"
#include "testing/world_test.h"
#include "ui/screens/first_start/age_gate_screen.h"
#include "ui/screens/startup/intro_scene_manager.h"
#include "ui/screens/startup/reconnect_window.h"

namespace zr {
namespace {

// The real scenes, from the first one on.
struct StartupTest : WorldTest {
  StartupTest() {
    LoadingSceneManager::onSceneInited.Add(&listener, [this] { Note(); });
    LoadingSceneManager::onSceneFullyComplete.Add(&listener, [this] { Note(); });
    NetworkSettings::Instance().network = false;
    world.LoadScene("Init");
  }
  void Note() {
    // Only the last entry is compared: Auth, Auth, Intro is kept as Auth, Intro, while a return to
    // an earlier scene is recorded again.
    if (scenes.empty() || scenes.back() != Scene()) scenes.push_back(Scene());
  }
  // Rounded to whole frames: with a frame of 0.02 seconds, Run(4) would step 200.
  void Run(double seconds) { Frames(RoundToInt(seconds / frameSeconds)); }
  std::string Scene() { return world.ActiveScene().Name(); }

  Living listener;
  std::vector<std::string> scenes;
};

TEST_F(StartupTest, WalksToTheGarageWithoutAServer) {
  EXPECT_TRUE(FramesUntil(AudioSource::IsListenerPaused, 1));
  Run(4);
  EXPECT_EQ(scenes, (std::vector<std::string>{"Auth", "Intro", "Start", "Garage_new"}));
  EXPECT_FALSE(AudioSource::IsListenerPaused());
  EXPECT_FALSE(ServicesManager::GetTextService()->GetRandomHint().empty());
}

TEST_F(StartupTest, TakesANewPlayerStraightToTheFirstRace) {
  // With the skip off the tutorial's first step runs, so the way leads from the start-up into a
  // race and not to the garage.
  WorldState<TutorialSkip>().isOn = false;
  ASSERT_TRUE(FramesUntil([this] { return world.ActiveScene().Name() == "Track_tutorial"; }, 5));
  EXPECT_EQ(RaceEndController::TargetRaceEvent()->trackLocation.sceneName, "Track_tutorial");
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

// The same before a server that answers only what the start-up needs, or nothing at all.
struct ConnectingTest : StartupTest {
  using Method = schema::TRpcMethod;

  ConnectingTest() {
    // The base constructor switched the network off; this turns it on before a test steps its
    // first frame.
    NetworkSettings::Instance().network = true;
    NetworkSettings::Instance().UseServer(stub->Address());
    log.Allow("call failed");  // the features' first calls get no answers here
  }

  void Answer(const StubServer::Request& request) {
    // Noted before the switch, so that calls left without an answer are counted as well.
    calls.push_back(request.frame.method);
    switch (request.frame.method) {
      case Method::registration:
        // The id is the same sixteen bytes that the sync reply carries, so the profile fits the
        // account just registered.
        return request.Answer(schema::TRegistrationResponse{.profileId = schema::Bytes(16, 7),
                                                            .profileSecret = schema::Bytes(32, 8)});
      case Method::auth: return request.Answer(schema::TAuthResponse{});
      case Method::auth_by_social_network: return request.Answer(schema::TAuthBySocialNetworkResponse{});
      case Method::get_time: return request.Answer(schema::TTimeResponse{.epochMilli = 1'700'000'000'000});
      case Method::bind_socnet:
        return request.Answer(schema::TSocNetBindResponse{.otherAccount = schema::TSocNetAccountInfo{}});
      case Method::sync:
        // isAgeKnown is read for each reply, so a test can change the answer between two syncs.
        return request.Answer(schema::TSyncResponse{
            .profile = schema::Profile{.id = schema::Bytes(16, 7),
                                       .clientPart = schema::ClientProfile{.acceptedAccount = isAgeKnown},
                                       .serverPart = schema::ServerProfile{}}});
      default: return;
    }
  }
  bool ServeUntil(const std::function<bool()>& condition) {
    return Until(
        [this] {
          while (const auto request = stub->Take()) Answer(*request);
          Frames(1);
        },
        condition);
  }
  // Whether the window with that notice is up while the game waits for its first login.
  bool IsToldInAuth(const std::string& notice) {
    // Passing true finds the window while it is hidden too; hence the separate test of IsShowing,
    // besides that of the single notice.
    const Ref<NetworkReconnectWindow> window = world.FindAny<NetworkReconnectWindow>(true);
    return Scene() == "Auth" && window && window->IsShowing() &&
           window->Object().Find("panel/" + notice)->IsActive();
  }
  bool ServeUntilTheGarage() {
    return ServeUntil([this] { return Scene() == "Garage_new"; });
  }

  std::optional<StubServer> stub{std::in_place};
  std::vector<Method> calls;
  bool isAgeKnown = true;
};

TEST_F(ConnectingTest, AsksANewPlayerAndTakesOverTheAccountThatIsBoundElsewhere) {
  log.Allow("Tasks update error");  // the change of account may close the connection under this request
  // Reported by the first sync, this makes the game stop at the age gate.
  isAgeKnown = false;
  FakeSocialProvider::Install(SocialNetworkManager::shopSocialNetwork);
  ASSERT_TRUE(ServeUntil(&CoppaScreenV4::IsActive));
  EXPECT_EQ(Scene(), "Auth");
  // Set before the age is confirmed, so the next sync, for the account taken over, reports an
  // accepted player and the garage can open.
  isAgeKnown = true;
  AgeGate::onSetAge.SafetyInvoke();
  ASSERT_TRUE(ServeUntilTheGarage());
  EXPECT_EQ(std::ranges::count(calls, Method::bind_socnet), 1);
  EXPECT_EQ(std::ranges::count(calls, Method::sync), 2);
}

TEST_F(ConnectingTest, KeepsTryingToReachTheServer) {
  // The port is kept because the new stub must listen where the game goes on asking.
  const uint16_t port = stub->Port();
  stub.reset();
  Run(12);
  EXPECT_TRUE(Until([this] { Frames(1); }, [this] { return IsToldInAuth("reconnect"); }));
  stub.emplace(port);
  EXPECT_TRUE(ServeUntilTheGarage());
  log.TakeAll();  // of the attempts that failed
}

TEST_F(ConnectingTest, TellsThatTheGameIsTooOld) {
  const auto refuse = [this] {
    while (const auto request = stub->Take())
      request->Refuse(schema::TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION);
    Frames(1);
  };
  EXPECT_TRUE(Until(refuse, [this] { return IsToldInAuth("update"); }));
  // For twelve seconds nobody answers any more, and the silence must not turn the notice into the
  // reconnect one.
  Run(12);
  EXPECT_TRUE(IsToldInAuth("update"));
  log.TakeAll();  // of the refusals
}

TEST_F(ConnectingTest, OffersANewStartWhereItsAccountIsUnknownAndKeepsTheOldOne) {
  // Id and secret get the same text, which is why the entry checked at the end has a value equal
  // to the end of its key.
  Preferences::Set("ProfileIdv2", "AAECAwQFBgcICQoLDA0ODw==");
  SecretStore::Write("ProfileSecretv2", "AAECAwQFBgcICQoLDA0ODw==");
  const auto refuse = [this] {
    while (const auto request = stub->Take())
      request->Refuse(schema::TRpcErrorCode::TECHNICAL_ERROR, "Failed to find player");
    Frames(1);
  };
  ASSERT_TRUE(Until(refuse, [this] { return IsToldInAuth("unknownAccount"); }));
  Run(12);
  EXPECT_FALSE(stub->Take());  // asking again would change nothing
  ASSERT_TRUE(IsToldInAuth("unknownAccount"));
  // Presses the notice's own button, which puts the account aside and resets the profile. After
  // that the stub answers as usual and a new account can be registered.
  world.FindAny<NetworkReconnectWindow>()
      ->Object()
      .Find("panel/unknownAccount/button")
      ->Get<Button>()
      ->onClick.SafetyInvoke();
  EXPECT_TRUE(ServeUntilTheGarage());
  EXPECT_EQ(SecretStore::Read("Earlier account aaabacadaeafagahaiajakalamanaoap"),
            "aaabacadaeafagahaiajakalamanaoap");
  log.TakeAll();  // of the refusals
}

TEST_F(ConnectingTest, ReturnsToAnEarlierAccountWhoseServerIsBack) {
  Preferences::Set("ProfileIdv2", "AAECAwQFBgcICQoLDA0ODw==");
  SecretStore::Write("ProfileSecretv2", "AAECAwQFBgcICQoLDA0ODw==");
  // An account put aside earlier, for the game to fall back on when the stored one is refused.
  SecretStore::Write("Earlier account bbbb", "cccc");
  const auto refuse = [this] {
    while (const auto request = stub->Take())
      request->Refuse(schema::TRpcErrorCode::TECHNICAL_ERROR, "Failed to find player");
    Frames(1);
  };
  ASSERT_TRUE(FramesUntil([] { return bool(NetworkServiceManager::Instance()); }));
  // Fails the test if the game concludes that no account is left, though the earlier one is.
  NetworkServiceManager::Instance()->onNoAccountKnown.AddForever([] { ADD_FAILURE() << "one is left"; });
  // The refusals stop as soon as the stored id has changed; from then on the stub answers as the
  // earlier account's server.
  ASSERT_TRUE(Until(refuse, [] { return SecretStore::Read("ProfileIdv2") == "ERE="; }));
  EXPECT_TRUE(ServeUntilTheGarage());
  EXPECT_EQ(SecretStore::Read("ProfileSecretv2"), "IiI=");
  // The refused account is put aside in its turn, not lost.
  EXPECT_TRUE(SecretStore::Read("Earlier account aaabacadaeafagahaiajakalamanaoap"));
  log.TakeAll();  // of the refusals
}

// The answer to the erasure was lost, so the game still logs in with the account that is gone.
TEST_F(ConnectingTest, BeginsAnewAfterTheAccountWasErased) {
  ASSERT_TRUE(FramesUntil([] { return bool(Profile::Instance()); }));
  // StartScreenManager takes TECHNICAL_ERROR for an erased account only while this is set. The
  // reset clears it, which is what the wait below looks for.
  Profile::Client().eraseWasRequested = true;
  const auto refuse = [this] {
    while (const auto request = stub->Take()) request->Refuse(schema::TRpcErrorCode::TECHNICAL_ERROR);
    Frames(1);
  };
  ASSERT_TRUE(Until(refuse, [] { return !Profile::Client().eraseWasRequested; }));
  EXPECT_TRUE(ServeUntilTheGarage());
  log.TakeAll();  // of the refusals
}

TEST_F(ConnectingTest, TellsOfTroubleWithTheConnection) {
  ProfileSaveLoad::savingToServerAllowed = true;  // passes the scene that waits for the first synchronisation
  ASSERT_TRUE(FramesUntil([] { return bool(Profile::Instance()); }));
  // Leaves out the age gate, so the start-up gets as far as Start without a reply from the server.
  Profile::Client().acceptedAccount = true;
  Run(4);
  ASSERT_EQ(Scene(), "Start");
  Ref<NetworkReconnectWindow> window = world.FindAny<NetworkReconnectWindow>(true);
  EXPECT_FALSE(window->IsShowing());
  // The window was hidden until now; five more seconds bring the wait in Start past
  // defaultWindowDelay.
  Run(5);
  EXPECT_TRUE(window->IsShowing());

  const auto& failure = NetworkServiceManager::Instance()->onAuthenticatedFail;
  // Without a refusal the manager closes the window, disconnects and begins the wait anew.
  failure.SafetyInvoke(nullptr);
  EXPECT_FALSE(window->IsShowing());
  // The second text is the one NeededUpdate looks for; the first falls through to the plain update
  // notice. The window changes from one to the other without being hidden.
  for (const auto& [message, notice] : {std::pair{"This version of the game is too old", "update"},
                                        {"This game server is too old", "serverUpdate"}}) {
    const schema::TRpcException refusal{.errorCode = schema::TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION,
                                        .errorMessage = message};
    failure.SafetyInvoke(&refusal);
    EXPECT_TRUE(window->IsShowing());
    EXPECT_TRUE(window->Object().Find(std::string("panel/") + notice)->IsActive());
  }

  // An erased account is forgotten; the next connection registers a new one.
  Profile::Client().eraseWasRequested = true;
  const schema::TRpcException erased{.errorCode = schema::TRpcErrorCode::TECHNICAL_ERROR};
  failure.SafetyInvoke(&erased);
  EXPECT_FALSE(Profile::Client().eraseWasRequested);
  log.Allow("Authentication failed: Close");  // of the connection that was given up
  EXPECT_TRUE(ServeUntil([this] {
    // Asks for a connection only while none is awaited, so that attempts don't pile up.
    if (!NetworkServiceManager::IsAwaitingServer()) NetworkServiceManager::Instance()->Connect();
    return Scene() == "Garage_new";
  }));
}

// The attempts that go on behind the window must not build it anew.
TEST_F(ConnectingTest, ShowsOnceThatTheFirstRaceEndedWithoutAConnection) {
  log.Allow("DISCONNECT");
  ASSERT_TRUE(ServeUntilTheGarage());
  Profile::Server().accountType = schema::TAccountType::Adult;
  stub.reset();
  const NetworkServiceManager& network = *NetworkServiceManager::Instance();
  ASSERT_TRUE(Until([this] { Frames(1); }, [&] { return network.IsDisconnected(); }));
  EXPECT_TRUE(RaceResult::NetIsDisconnected());
  Run(1);
  ASSERT_EQ(Scene(), "Start");
  const Ref<NetworkReconnectWindow> window = world.FindAny<NetworkReconnectWindow>(true);
  // The reference was taken before this minute of failed attempts, so it no longer holds a window
  // if that was built anew.
  Run(60);
  EXPECT_TRUE(window && window->IsShowing());
  log.TakeAll();  // of the attempts that failed
}

TEST_F(StartupTest, LeavesARaceWithoutAServerForTheGarage) {
  const std::function<void(NetworkReconnectWindow&)> ways[] = {
      [](NetworkReconnectWindow& window) {
        window.Object().Find("panel/gameServer/button")->Get<Button>()->onClick.SafetyInvoke();
      },
      [](NetworkReconnectWindow& window) { window.HandleBackPressed({}); }};
  // The first way out loads the garage; by the second round it is already open, so OpenGarage
  // merely hides the window. Both must set time going again.
  for (const auto& leave : ways) {
    NetworkReconnectWindow::ShowGameServerDissconnect();
    EXPECT_EQ(Time::Scale(), 0);
    ASSERT_TRUE(NetworkReconnectWindow::IsActive());
    leave(*world.FindAny<NetworkReconnectWindow>());
    EXPECT_EQ(Time::Scale(), 1);
    Run(5);
    EXPECT_EQ(Scene(), "Garage_new");
    EXPECT_FALSE(NetworkReconnectWindow::IsActive());
  }
}

}  // namespace
}  // namespace zr
