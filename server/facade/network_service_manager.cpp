/*
 * Keeps the game's one connection to its server and carries a login through to a synchronised
 * profile. OnCreated builds the client around the authenticator; a successful login resets the
 * connection flags, starts the ping, asks for the time and calls Sync. The reply to Sync goes to
 * OnSync, which puts profile and configuration in place before it tells the listeners. A failed
 * sync forces a reconnect, and the next login syncs again. The static report functions log the
 * outcome of the calls made through Send, and a refusal or a time-out also acts on the connection.
 */
#include "server/facade/network_service_manager.h"

#include "foundation/settings/network_settings.h"
#include "foundation/text/text.h"
#include "foundation/time/unbiased_time.h"
#include "foundation/upward/game_server_link.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "schema/enumerations/account.h"
#include "schema/types/profile.h"
#include "schema/types/sync.h"
#include "server/calls/account_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/game_features_updater.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/upward/campaign_state.h"
#include "server/upward/daily_challenge_state.h"
#include "server/upward/new_user_tasks_state.h"
#include "server/upward/season_state.h"
#include "server/upward/start_marks.h"
#include "server/upward/weekly_challenge_state.h"

namespace zr {

using schema::TRpcMethod;

Ref<NetworkServiceManager> NetworkServiceManager::_instance;

Ref<NetworkServiceManager> NetworkServiceManager::Instance() {
  // Of the last one: as long as it is there, a missing one is gone for good.
  static std::weak_ptr<Scene> home;
  // OnCreated sets this pointer, so later calls return here and create nothing.
  if (_instance) return _instance;
  const std::shared_ptr<Scene>& scene = World::Current().Scenes().front();
  if (home.lock() == scene) return {};
  home = scene;
  SceneObject& object = SceneObject::Create("NetworkServiceManagerRoot");
  object.SurviveSceneLoads();
  return object.Add<NetworkServiceManager>();
}

void NetworkServiceManager::OnCreated() {
  LogStartEvent("NetworkServiceManager_Initialize");
  _instance = this;
  Upward<GameServerLink>::Offer(this);
  const NetworkSettings& settings = NetworkSettings::Instance();
  // With this off, Send returns a call that nothing completes, so neither result nor error
  // handlers run. The client is still created below, because the state queries in the header use
  // it without a null check.
  _enabled = settings.network;
  _loadPrefabsFromServer = settings.loadPrefabsFromServer;
  _authenticator.onAuthenticatedSuccess.Add(this, &NetworkServiceManager::OnAuthenticated);
  _authenticator.onAuthenticatedFail.Add(this, &NetworkServiceManager::OnNotAuthenticated);
  // The client keeps working with the authenticator it is given here. That is a member declared
  // before _client, so it is destroyed after it.
  _client =
      std::make_unique<Client>(Client::Settings{.host = settings.ServerUrl(),
                                                .logTracing = settings.logTracingNetwork,
                                                .lz4TrafficCompression = settings.lz4TrafficCompression,
                                                .serverNetworkStatistic = settings.serverNetworkStatistic},
                               &_authenticator);
  _client->onDisconnect = [this] { OnDisconnected(); };
  RegisterServerEvents();
  Application::onFocusChanged.Add(this, &NetworkServiceManager::OnFocusChanged);
}

// Dropping the client here also drops its onDisconnect handler, which captures this, while the
// members that OnDisconnected works with still exist.
void NetworkServiceManager::OnDestroyed() { _client = nullptr; }

schema::TClientInfo NetworkServiceManager::GetClientInfo() {
  return {.version = std::string(Application::version),
          .platform = schema::TPlatform::standalone,
          .deviceId = "none",
          .advertisingId = ""};
}

void NetworkServiceManager::SaveLanguage(schema::TLanguage language) {
  // Without a profile there is nowhere to keep the choice, and it is dropped.
  if (!Profile::Instance()) return;
  Profile::Client().language = language;
  SaveProfile();
}

void NetworkServiceManager::SaveProfile() {
  if (Ref<Profile> profile = Profile::Instance()) profile->SaveProfile();
}

void NetworkServiceManager::SetBackendAddress(std::string_view address) {
  std::vector<std::string_view> parts = Split(address, ":");
  // Exactly one colon and a numeric port are needed: "myhost:8082" gives two parts and is taken,
  // while "myhost" gives one and "myhost:abc" has no number. A rejected value leaves the former
  // address in use.
  if (parts.size() == 2 && ParseInt(parts[1]))
    _backendAddress = address;
  else
    LogError(R"(Wrong value for "backend address")");
}

std::shared_ptr<HttpCall> NetworkServiceManager::SendLogErrorToBackend(const std::string& text) {
  return SendHttp({.url = BackendUrl() + "/error", .method = "PUT", .body = text});
}

// --- after a login ---

void NetworkServiceManager::OnAuthenticated() {
  LogStartEvent("NetworkServiceManager_OnAuthenticated");
  _firstConnection = false;
  _waitingForConnection = false;
  _isDisconnected = false;
  _client->disableReconnect = false;
  _disconnectWindowIsShown = false;
  Ref<Profile> profile = Profile::Instance();
  if (profile) profile->Client().eraseWasRequested = false;
  LogInfo("NetworkServiceManager.OnAutenticated: StopAllCoroutines!");
  // Has to come before StartRoutine below, or the new ping would be stopped as well. It also ends
  // the ping of the previous login, so that two don't run side by side.
  StopAllRoutines();
  onAuthenticatedSuccess.SafetyInvoke();
  // After a change of account the stored stamp belongs to the former account's profile. Sync sends
  // this field, so it must be 0 before Sync runs, and the flag may be cleared only after this
  // test.
  if (_authenticator.changeAccount && profile) profile->profile.version.Edit().lastPersisted = 0;
  _authenticator.changeAccount = false;
  _authenticator.authenticationToken.clear();
  StartRoutine(Ping());
  server::GetTime().OnResult(this, [](const schema::TTimeResponse& reply) {
    UnbiasedTime::SetServerTime(FromUnixTimeStampMilliseconds(reply.epochMilli));
  });
  Sync();
}

void NetworkServiceManager::OnNotAuthenticated(const schema::TRpcException* refusal) {
  LogStartEvent("NetworkServiceManager_OnNotAuthenticated", true);
  onAuthenticatedFail.SafetyInvoke(refusal);
}

void NetworkServiceManager::Sync() {
  Ref<Profile> profile = Profile::Instance();
  if (!profile) return;
  _syncInProgress = true;
  profile->profile.id = _authenticator.ProfileId();
  schema::TSyncRequest request{.profileLastPersisted = profile->profile.version->lastPersisted,
                               .configLastPersisted = 0};
  if (Ref<RemotePrefabsManager> config = RemotePrefabsManager::Instance())
    request.configLastPersisted = config->ClientConfig().lastPersisted;
  LogInfo("Send sync request last persisted: {0}", *request.configLastPersisted);
  Send<TRpcMethod::sync>(request)
      .OnResult(this,
                [this](schema::TSyncResponse& reply) {
                  // Cleared before OnSync, so that listeners to onSyncSuccess already find
                  // SyncInProgress false.
                  _syncInProgress = false;
                  OnSync(reply);
                })
      .OnError(this, [this] {
        LogStartEvent("NetworkServiceManager_SyncResponse_Error", true);
        _syncInProgress = false;
        LogInfo("NetworkServiceManager: OnAuthenticated: error in sync => disconnecting");
        ForceReconnect();
      });
}

void NetworkServiceManager::OnSync(schema::TSyncResponse& reply) {
  Ref<Profile> profile = Profile::Instance();
  if (!profile) return;
  if (reply.profile)
    profile->SetProfileFromServer(reply.profile);
  else
    LogStartEvent("NetworkServiceManager_Sync_NoProfile");
  if (Ref<RemotePrefabsManager> config = RemotePrefabsManager::Instance()) {
    // The else branch serves two cases: the reply has no configuration, or the settings forbid
    // taking it from the server.
    if (reply.clientConfig && _loadPrefabsFromServer) {
      config->SetClientConfig(*reply.clientConfig);
    } else {
      config->Sync();
      LogInfo("Sync response without ClientConfig!");
    }
  }
  // Set after SetProfileFromServer, so that saving is not released while the profile from before
  // the reply is still in place.
  ProfileSaveLoad::savingToServerAllowed = true;
  ProfileSaveLoad::wasSync = true;
  Upward<CampaignState>::Get().GetProgressFromServer();
  Upward<DailyChallengeState>::Get().GetStateFromServer();
  Upward<WeeklyChallengeState>::Get().GetStateFromServer();
  Upward<SeasonState>::Get().GetStateFromServer();
  Upward<NewUserTasksState>::Get().GetStateFromServer();
  GameFeaturesUpdater::UpdateFeaturesOnLogin();
  profile->InitFundsAtSessionStart();
  LogInfo("NetworkServiceManager. Sync completed!");
  // Comes after the profile, the configuration and the feature update, so listeners can read all
  // of them.
  onSyncSuccess.SafetyInvoke();
  // This class declares its own onSyncSuccess, which hides the one of its base. The qualified name
  // reaches the base's, for code that knows only GameServerLink.
  GameServerLink::onSyncSuccess.SafetyInvoke();
  LogInfo("Run {0}_G/1.240({1})#54090:{2}-{3}({4})", Application::version,
          NetworkSettings::Instance().GetServerType(), *profile->profile.playerTag, profile->IsCCPAAccount(),
          profile->IsGroupA() ? "A" : "B");
}

// --- outcomes of calls ---

void NetworkServiceManager::ReportSuccess(TRpcMethod method, int milliseconds) {
  // Send reports this before the result handlers run, so a call logged here can still end as
  // failed when one of them throws.
  LogInfo(R"(Server "<color=green>{0}</color>" call successful. Time elapsed: {1} ms)", method, milliseconds);
}

void NetworkServiceManager::ReportFailure(TRpcMethod method, const std::exception& error) {
  // The step that threw this has dealt with the reply and, like RefuseCode, logged the code
  // itself. Send has already run the caller's error handlers by now.
  if (dynamic_cast<const ReplyRefused*>(&error)) return;
  if (const schema::TRpcException* refusal = RefusalOf(error)) {
    LogError(R"(Server(rpc side issue) "<color=red>{0}</color>" call failed: {1})", method, error.what());
    // The function is static and can run when no manager is left; the refusal is then only logged.
    if (Ref<NetworkServiceManager> self = _instance) self->HandleReceiveRpcException(method, *refusal);
  } else if (auto own = dynamic_cast<const ClientException*>(&error)) {
    LogError(R"(Server(client side issue) "<color=red>{0}</color>" call failed: code: {1} {2})", method,
             own->ErrorCode(), error.what());
    // The server may have carried it out all the same. The next login brings what it knows, before the player tries again.
    if (own->ErrorCode() == ClientException::Code::Timeout && _instance) _instance->ForceReconnect();
  } else {
    LogError(R"(Server(issue) "<color=red>{0}</color>" call failed: {1})", method, error.what());
  }
}

}  // namespace zr
