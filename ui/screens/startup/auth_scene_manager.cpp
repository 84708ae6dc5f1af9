/*
 * Holds the start-up until the player's profile has been synchronised, then leads through the age
 * question, the consents and the shop's social login to the next scene. OnStarted goes straight to
 * CheckAge when there is nothing to wait for. Otherwise it listens for the sync while
 * KeepConnecting tries again and OnAuthenticatedFail explains refusals. From CheckAge on, each
 * step starts the next one, mostly from a callback, and the chain ends in LoadNextScene. The sync
 * event serves twice, first for CheckAge and later for Finish after a change of account, so each
 * of these handlers removes itself when it runs.
 */
#include "ui/screens/startup/auth_scene_manager.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/player_consent.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/account.h"
#include "schema/types/rpc.h"
#include "server/calls/account_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/facade/unknown_account.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "services/ads/ads_manager.h"
#include "services/social/social_network_manager.h"
#include "services/upward/age_gate.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/first_start/age_gate_screen.h"

namespace zr {

Notification<> AuthSceneManager::onShowNext;

namespace {

constexpr auto shopSocialNetwork = SocialNetworkManager::shopSocialNetwork;

// Answers may come when the scene is gone.
template <class Action>
auto WhileLives(Ref<AuthSceneManager> scene, Action action) {
  // The reference is tested when the answer arrives, not when the wrapper is made, so the action
  // may use a plain pointer to the scene.
  return [scene, action](const auto&... arguments) {
    if (scene) action(arguments...);
  };
}

}  // namespace

void AuthSceneManager::OnStarted() {
  if (!Profile::Instance()) {
    LogError("StartEvent: AuthSceneManager Profile Is NULL");
    return;
  }
  // With saving already allowed, or the network switched off, there is no sync to wait for.
  if (ProfileSaveLoad::savingToServerAllowed || !NetworkSettings::Instance().network) {
    CheckAge();
    return;
  }
  LogInfo("StartEvent: AuthSceneManager Saving To Server NOT Allowed, Check Sync ...");
  // Both handlers are in place before Connect, so that a quick answer can't be missed.
  GameServerLink::onSyncSuccess.Add(this, &AuthSceneManager::CheckAge);
  NetworkServiceManager& network = *NetworkServiceManager::Instance();
  network.onAuthenticatedFail.Add(this, &AuthSceneManager::OnAuthenticatedFail);
  if (!network.SyncInProgress()) network.Connect();
  StartRoutine(KeepConnecting());
}

// Nobody else tries again before the first login of the process, or tells the player what is wrong.
Routine AuthSceneManager::KeepConnecting() {
  // The loop has no exit of its own; CheckAge ends it by stopping the routines. It waits first,
  // which gives the attempt made in OnStarted one full interval.
  NetworkServiceManager& network = *NetworkServiceManager::Instance();
  for (;;) {
    co_await RealSeconds(NetworkSettings::Instance().reconnectIntervalSeconds);
    // A server that has refused this game or its account would only do so again.
    const bool isRefused = _isRefused && reconnectWindow->IsShowing();
    // A refusal holds the loop back only while its window is open. Once the window is closed, the
    // next round connects again, although _isRefused stays true.
    if (network.IsAuth() || network.AuthInProgress() || isRefused) continue;
    network.Connect();
    co_await network.CheckMaintenance();
    // The maintenance check takes time, and a login or a refusal may have come meanwhile. Asking
    // again keeps the general message from covering the reason the server gave.
    if (!network.IsAuth() && !(_isRefused && reconnectWindow->IsShowing()))
      reconnectWindow->ShowWindow(network.ServerIsUnderMaintenance() ? TypeIssue::Maintenance
                                                                     : TypeIssue::Reconnect);
  }
}

void AuthSceneManager::OnAuthenticatedFail(const schema::TRpcException* refusal) {
  // A failure without a refusal is left to KeepConnecting, which shows the window and tries again.
  if (!refusal) return;
  if (refusal->errorCode == schema::TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION) {
    _isRefused = true;
    reconnectWindow->ShowWindow(NetworkReconnectWindow::NeededUpdate(*refusal));
  } else if (refusal->errorCode == schema::TRpcErrorCode::TECHNICAL_ERROR &&
             Profile::Client().eraseWasRequested) {
    // Neither _isRefused nor the window is touched here, so KeepConnecting goes on with its
    // attempts.
    Profile::Instance()->Reset();  // the account was erased, but the answer got lost before the game ended
  } else if (IsAboutUnknownAccount(*refusal) && !TakeUpEarlierAccount()) {
    _isRefused = true;
    reconnectWindow->ShowWindow(TypeIssue::UnknownAccount);
  }
}

void AuthSceneManager::CheckAge() {
  // Without this, the sync that follows the reconnect in Bind would ask for the age again.
  GameServerLink::onSyncSuccess.Remove(this, &AuthSceneManager::CheckAge);
  // Stops KeepConnecting before the window is hidden, as another round could open it again.
  StopAllRoutines();
  reconnectWindow->HideWindow();
  SetActiveSafe(connectingMessage, false);
  // Without a game server nobody could take the answer.
  if (Profile::Client().acceptedAccount || !NetworkSettings::Instance().network) {
    LogInfo("StartEvent: AuthSceneManager Set Age");
    // False, because only a player who has just answered the age question is taken to the shop's
    // login.
    RequestConsents(false);
    return;
  }
  LogInfo("StartEvent: AuthSceneManager Show Coppa");
  AgeGate::onSetAge.Add(this, &AuthSceneManager::OnSetAge);
  CoppaScreenV4::OpenChooseAgeAndPrivacy();
}

void AuthSceneManager::OnSetAge() {
  AgeGate::onSetAge.Remove(this, &AuthSceneManager::OnSetAge);
  RequestConsents(true);
}

void AuthSceneManager::RequestConsents(bool bindSocial) {
  LogInfo("StartEvent: AuthSceneManager Handle Set Age");
  // The network for ads is initialised only after the consent request has called back. A child
  // skips the social login and goes straight to the next scene.
  AdsManager::TryRequestAllConsentOnAppStart(WhileLives(this, [this, bindSocial] {
    AdsManager::InitializeAdNetwork();
    if (!Consent().IsChild()) {
      ScreenController::Instance().UnloadAllScreens();
      if (bindSocial && SocialNetworkManager::HasProvider(shopSocialNetwork)) {
        CoroutineStarter::InvokeAfterFrames(this, 3, [this] { BindSocialNetwork(); });
        // Returning here leaves the scene change to Finish; going on would load the next scene
        // before the login had begun.
        return;
      }
    }
    LoadNextScene();
  }));
}

void AuthSceneManager::BindSocialNetwork() {
  LogInfo("StartEvent: CoppaScreen Login '{0}' Social Network ...", shopSocialNetwork);
  // Success leads to Bind and failure to Finish, so a failed login doesn't hold up the start-up.
  SocialNetworkManager::Login(shopSocialNetwork)
      .Then([self = Ref(this)](const schema::TSocialNetwork& identity) {
        LogInfo("StartEvent: CoppaScreen Login Social Network '{0}' Success", shopSocialNetwork);
        if (self) self->Bind(identity);
      })
      .Catch([self = Ref(this)](const std::exception& error) {
        LogError("StartEvent: CoppaScreen Login Social Network '{0}' Fail. Exception: {1}", shopSocialNetwork,
                 error.what());
        if (self) self->Finish();
      });
}

void AuthSceneManager::Bind(const schema::TSocialNetwork& identity) {
  // Copied, because the callbacks below run later, when the identity passed by reference may be
  // gone.
  const schema::TSocialNetworkType type = identity.type;
  LogInfo("StartEvent: CoppaScreen Bind Social Network '{0}' ...", type);
  server::BindSocialNetwork(type, identity.id)
      .OnResult(
          this,
          [this, type](const schema::TSocNetBindResponse& reply) {
            // When the reply names another account, the connection is made anew and Finish waits
            // for its sync. It is subscribed after the disconnect and before the new connection,
            // so that it answers to the new session.
            if (!reply.otherAccount) {
              LogInfo("StartEvent: CoppaScreen Bind Social Network '{0}' Success", type);
              return Finish();
            }
            LogInfo(
                "StartEvent: CoppaScreen Bind Social Network '{0}' Success with Other Account. Reconnect ...",
                type);
            NetworkServiceManager::Instance()->Disconnect(false);
            GameServerLink::onSyncSuccess.Add(this, &AuthSceneManager::Finish);
            NetworkServiceManager::Instance()->Connect();
          })
      .OnError(this, [this, type](const std::exception& error) {
        LogError("StartEvent: CoppaScreen Bind Social Network '{0}' Fail. Exception: {1}", type,
                 error.what());
        Finish();
      });
}

void AuthSceneManager::Finish() {
  // Matters only after a change of account; the other ways here never subscribed Finish.
  GameServerLink::onSyncSuccess.Remove(this, &AuthSceneManager::Finish);
  LoadNextScene();
}

void AuthSceneManager::LoadNextScene() {
  LogInfo("StartEvent: AuthSceneManager Load Next Scene '{0}'", nextScene);
  // Listeners are told before the screens are unloaded and the loading starts.
  onShowNext.SafetyInvoke();
  RaceEndController::SetMode(schema::TRaceMode::League);
  ScreenController::Instance().UnloadAllScreens();
  ScreenController::Instance().ClearResourceRef("CoppaScreenV4");
  LoadingSceneManager::StartLoading(nextScene);
}

void AuthSceneManager::Describe(FieldTable& table) {
  table.Field("nextScene", &AuthSceneManager::nextScene);
  table.Field("connectingMessage", &AuthSceneManager::connectingMessage);
  table.Field("reconnectWindow", &AuthSceneManager::reconnectWindow);
}
template struct Registered<AuthSceneManager>;

}  // namespace zr
