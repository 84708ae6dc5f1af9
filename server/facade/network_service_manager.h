#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <string>

#include "foundation/upward/game_server_link.h"
#include "platform/network/http.h"
#include "platform/scene/object.h"
#include "schema/types/calls.h"
#include "server/facade/authenticator.h"
#include "server/facade/server_call.h"
#include "server/rpc/client.h"

namespace zr::schema {
struct TFriendship;
}  // namespace zr::schema

namespace zr {

// How the whole game talks to its game server: one for the process, made on first use, with one connection that it keeps
// up. After every login it asks for the server's time and synchronises profile and configuration.
//
// The server calls themselves are functions in server/calls/.
class NetworkServiceManager : public Component, public GameServerLink {
 public:
  // None once it has been destroyed with the program.
  static Ref<NetworkServiceManager> Instance();

  // Every server call of the game goes this way.
  template <schema::TRpcMethod method>
  static auto Send(typename schema::RecordsOf<method>::Request request) {
    using Response = typename schema::RecordsOf<method>::Response;
    ServerCall<Response> call;
    Ref<NetworkServiceManager> self = Instance();
    if (!self || !self->_enabled) return call;
    auto start = std::chrono::steady_clock::now();
    self->_client->template Send<method>(std::move(request))
        .Then([call, start](const Response& reply) {
          std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - start;
          ReportSuccess(method, int(passed.count()));
          call.Succeed(reply);
        })
        .Catch([call](const std::exception& error) {
          call.Fail(error);
          ReportFailure(method, error);
        });
    return call;
  }

  void Sync();  // fetches profile and configuration, as after every login

  // --- state ---
  bool IsAuth() const { return IsClientConnected(); }
  bool AuthInProgress() const { return _client->GetState() == Client::State::ConnectedAuthenticating; }
  bool IsClientConnected() const { return _client->IsConnected(); }
  bool IsDisconnected() const override { return _isDisconnected; }     // an authenticated connection was lost
  bool DisableReconnect() const { return _client->disableReconnect; }  // the account is in use elsewhere
  bool IsServerUntrusted() const { return _client->IsServerUntrusted(); }  // nothing was sent to it
  bool ServerIsUnderMaintenance() const { return _serverIsUnderMaintenance; }
  bool SyncInProgress() const { return _syncInProgress; }
  static bool IsWaitingForConnection() { return _waitingForConnection; }
  static bool IsFirstConnection() { return _firstConnection; }
  static bool IsAwaitingServer();  // a connection is being made, or a call has no reply yet
  Authenticator& Account() { return _authenticator; }

  Notification<> onAuthenticatedSuccess;
  // None when the failure was not the server's.
  Notification<const schema::TRpcException*> onAuthenticatedFail;
  Notification<> onNoAccountKnown;  // the server has refused each account of this device
  Notification<> onSyncSuccess;

  // --- what the server tells by itself ---
  static Notification<schema::TStartRaceSearchResponse&> onRaceSearchResult;
  static Notification<int> onRaceSearchTimerUpdate;  // seconds that the search may take
  static Notification<schema::TFriendship&> onFriendInviteAdded, onFriendInviteConfirmed, onFriendRemoved;
  static Notification<schema::TJoinRequestEvent&> onGroupJoinRequest;
  static Notification<schema::TInviteEvent&> onGroupInvite;
  static Notification<schema::TGroupInfo&> onGroupChanged;
  static Notification<schema::TGroupKickedEvent&> onGroupKicked;
  static Notification<schema::TLootboxSlotsUpdateEvent&> onLootboxSlotsUpdate;
  static Notification<> onPickUpLootbox;
  static Notification<schema::Mail&> onNewMail;

  // --- keeping the connection up ---
  void Connect();
  void ConnectAgain();  // after a loss, for a race: only in the garage the game does so by itself
  void Disconnect(bool disableReconnect);
  void DisconnectAndShowReconnectWindow();  // and every waiting call fails
  void ShowDisconnectWindow();
  void ForceReconnect() { _client->ForceReconnect(); }
  static void ResetConnectionStatus();  // the next connection counts as the first again
  void DoReset() { _authenticator.Reset(); }
  // Ends once the server's state is known or couldn't be found out: co_await it, then see ServerIsUnderMaintenance.
  Routine CheckMaintenance();
  void OnFocusChanged(bool hasFocus);
  void OnFocusRegained(double secondsAway);
  void SaveProfile() override;  // for the scene loader
  void SaveLanguage(schema::TLanguage language) override;

  static schema::TClientInfo GetClientInfo();

  // A developer's own back-end, "host:port".
  static void SetBackendAddress(std::string_view address);
  static std::string BackendUrl() { return "http://" + _backendAddress + "/gameserver"; }
  static std::shared_ptr<HttpCall> SendLogErrorToBackend(const std::string& text);
  static void ReportSuccess(schema::TRpcMethod method, int milliseconds);  // -1: unknown
  static void ReportFailure(schema::TRpcMethod method, const std::exception& error);

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void OnAuthenticated();
  void OnNotAuthenticated(const schema::TRpcException* refusal);
  void OnSync(schema::TSyncResponse& reply);
  void RegisterServerEvents();

  void OnDisconnected();  // on any thread
  void HandleReceiveRpcException(schema::TRpcMethod method, const schema::TRpcException& refusal);
  std::string StatusAddress() const;
  Routine Reconnect();
  Routine Ping();
  void CheckIfConnectionIsAlive();
  Routine CheckAliveResponse();

  static constexpr float minutesInBackgroundToForceReconnect = 10;
  static constexpr float maintenanceRequestTimeoutInSeconds = 3;
  static constexpr float disconnectByPingTimeoutInSeconds = 5;
  static constexpr float pingIntervalInSeconds = 2;
  static constexpr float waitForAliveResponse = 1;  // seconds of game time

  bool _enabled = false;
  bool _loadPrefabsFromServer = false;
  Authenticator _authenticator;
  std::unique_ptr<Client> _client;
  bool _syncInProgress = false;
  bool _serverIsUnderMaintenance = false;  // stays once it was seen
  bool _disconnectWindowIsShown = false;   // since the last login
  bool _waitingForConnectionIsAliveResponse = false;
  // The device's clock: it goes on while the program is suspended, the program's own may not.
  std::chrono::system_clock::time_point _lostFocusTime = std::chrono::system_clock::now();
  std::atomic<bool> _isDisconnected = false;

  // A reconnect is under way or its window is up; nobody has logged in yet in this process.
  static inline bool _waitingForConnection = true;
  static inline std::atomic<bool> _firstConnection = true;

  static inline std::string _backendAddress = "127.0.0.1:8082";
  static Ref<NetworkServiceManager> _instance;
};

}  // namespace zr
