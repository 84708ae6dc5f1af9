#include "ui/screens/startup/auth_scene_manager.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/player_consent.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"
#include "services/ads/ads_manager.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/startup/startup_server.h"

namespace zr {

Notification<> AuthSceneManager::onShowNext;

namespace {

constexpr auto shopSocialNetwork = schema::TSocialNetworkType::GooglePlay;

// Answers may come when the scene is gone.
template <class Action>
auto WhileLives(Ref<AuthSceneManager> scene, Action action) {
  return [scene, action](const auto&... arguments) {
    if (scene) action(arguments...);
  };
}

}  // namespace

void AuthSceneManager::OnStarted() {
  StartupServer& server = Upward<StartupServer>::Get();
  if (!server.HasProfile()) {
    LogError("StartEvent: AuthSceneManager Profile Is NULL");
    return;
  }
  if (server.IsSavingToServerAllowed()) {
    CheckAge();
    return;
  }
  LogInfo("StartEvent: AuthSceneManager Saving To Server NOT Allowed, Check Sync ...");
  GameServerLink::onSyncSuccess.Add(this, &AuthSceneManager::CheckAge);
  if (!server.IsSyncInProgress()) server.Connect();
  StartRoutine(KeepConnecting());
}

// Nobody else tries again before the first login of the process, and there is nothing here to press.
Routine AuthSceneManager::KeepConnecting() {
  for (;;) {
    co_await RealSeconds(NetworkSettings::Instance().reconnectIntervalSeconds);
    StartupServer& server = Upward<StartupServer>::Get();
    if (server.IsSavingToServerAllowed()) co_return;
    if (!server.IsAuth() && !server.IsAuthInProgress()) server.Connect();
  }
}

void AuthSceneManager::CheckAge() {
  GameServerLink::onSyncSuccess.Remove(this, &AuthSceneManager::CheckAge);
  if (Upward<AgeGate>::Get().IsAccountAccepted()) {
    LogInfo("StartEvent: AuthSceneManager Set Age");
    RequestConsents(false);
    return;
  }
  LogInfo("StartEvent: AuthSceneManager Show Coppa");
  Upward<AgeGate>::Get().Show(WhileLives(this, [this] { RequestConsents(true); }));
}

void AuthSceneManager::RequestConsents(bool bindSocial) {
  LogInfo("StartEvent: AuthSceneManager Handle Set Age");
  AdsManager::TryRequestAllConsentOnAppStart(WhileLives(this, [this, bindSocial] {
    AdsManager::InitializeAdNetwork();
    if (!Consent().IsChild()) {
      ScreenController::Instance().UnloadAllScreens();
      if (bindSocial) {
        CoroutineStarter::InvokeAfterFrames(this, 3, [this] { BindSocialNetwork(); });
        return;
      }
    }
    LoadNextScene();
  }));
}

void AuthSceneManager::BindSocialNetwork() {
  LogInfo("StartEvent: CoppaScreen Login '{0}' Social Network ...", shopSocialNetwork);
  auto bind = [this](const StartupServer::SocialIdentity& identity) {
    LogInfo("StartEvent: CoppaScreen Login Social Network '{0}' Success", shopSocialNetwork);
    LogInfo("StartEvent: CoppaScreen Bind Social Network '{0}' ...", identity.type);
    auto onReply = [this, type = identity.type](bool otherAccount) {
      if (!otherAccount) {
        LogInfo("StartEvent: CoppaScreen Bind Social Network '{0}' Success", type);
        Finish();
        return;
      }
      LogInfo("StartEvent: CoppaScreen Bind Social Network '{0}' Success with Other Account. Reconnect ...",
              type);
      StartupServer& server = Upward<StartupServer>::Get();
      server.Disconnect();
      GameServerLink::onSyncSuccess.Add(this, &AuthSceneManager::Finish);
      server.Connect();
    };
    auto onFail = [this, type = identity.type](const std::string& error) {
      LogError("StartEvent: CoppaScreen Bind Social Network '{0}' Fail. Exception: {1}", type, error);
      Finish();
    };
    Upward<StartupServer>::Get().BindSocialNetwork(identity, WhileLives(this, onReply),
                                                   WhileLives(this, onFail));
  };
  auto onFail = [this](const std::string& error) {
    LogError("StartEvent: CoppaScreen Login Social Network '{0}' Fail. Exception: {1}", shopSocialNetwork,
             error);
    Finish();
  };
  Upward<StartupServer>::Get().SignInToShopNetwork(WhileLives(this, bind), WhileLives(this, onFail));
}

void AuthSceneManager::Finish() {
  GameServerLink::onSyncSuccess.Remove(this, &AuthSceneManager::Finish);
  LoadNextScene();
}

void AuthSceneManager::LoadNextScene() {
  LogInfo("StartEvent: AuthSceneManager Load Next Scene '{0}'", nextScene);
  onShowNext.SafetyInvoke();
  RaceEndController::SetMode(schema::TRaceMode::League);
  ScreenController::Instance().UnloadAllScreens();
  LoadingSceneManager::StartLoading(nextScene);
}

void AuthSceneManager::Describe(FieldTable& table) { table.Field("nextScene", &AuthSceneManager::nextScene); }
template struct Registered<AuthSceneManager>;

}  // namespace zr
