/*
 * Turns the transport's callbacks into UNetwork's notifications and carries the race scene from
 * server to clients. LoadLevel on the server stores the scene name, sends it out and starts
 * loading; a client gets the name in OnSceneMessage and asks for the teams before it loads. Both
 * then wait in OnSceneLoaded for the scene of that name. Starting either side signs the shared
 * packets and stopping releases them, and in a host both sides use the same registry. The stored
 * scene name ties these steps together, so it must be set before a load begins.
 */
#include "race/net/transport/u_network_manager.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "race/net/session/u_network_players.h"
#include "race/net/session/u_network_time.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_statistic.h"
#include "race/net/u_network.h"
#include "server/calls/matchmaking_calls.h"

namespace zr {

template struct Registered<UNetworkManager>;

void UNetworkManager::OnCreated() {
  // A second instance is destroyed before it subscribes to anything, so the first one stays the
  // only listener.
  if (_instance) {
    LogError("Duplicate UNetwork instancing!");
    return UNetwork::Destroy(Object());
  }
  _instance = this;
  Object().SurviveSceneLoads();
  World::Current().onSceneLoaded.Add(this, &UNetworkManager::OnSceneLoaded);
  UNetworkPlayers::Subscribe(*this);
  // A default for connecting to this machine; JoinServer overwrites it.
  networkAddress = "localhost";
  statisticEnabled = NetworkSettings::Instance().unetworkStatistic;
  NetworkLog::Add("Create UNetwork instance!");
}

void UNetworkManager::OnDestroyed() {
  UNetworkStatistics::LogSendStatistics();
  NetworkManager::OnDestroyed();
}

void UNetworkManager::OnRoleChanged() {
  RaceRole& role = RaceRole::Current();
  role.isServer = IsServerActive();
  role.isClient = IsClientActive();
  // A server counts as connected even with no clients, whereas a client is isClient from its start
  // but connected only once the link is up.
  role.isConnected = IsServerActive() || IsClientConnected();
}

// --- the race scene ---

void UNetworkManager::LoadLevel(SceneName scene) {
  NetworkLog::Add("Loading level {0}...", scene);
  // The name comes first: the broadcast needs it, and OnSceneLoaded compares the loaded scene with
  // it.
  networkSceneName = GetName(scene);
  SetAllClientsNotReady();
  SendSceneToAll();
  isLoading = true;
  LoadAndListen(scene);
}

void UNetworkManager::OnSceneMessage(NetworkMessage& message) {
  const std::string name = message.reader.ReadString();
  // A repeated name is dropped, so the same scene isn't loaded twice. This is why the name is
  // cleared before a new connection.
  if (name == networkSceneName) return NetworkLog::Add("Scene already loading: {0}", name);
  // Checked before anything is stored, so an unknown name leaves the current scene as it was.
  if (!ParseEnum<SceneName>(name)) throw std::invalid_argument("there is no such scene");
  NetworkLog::Add("On scene change: {0}", name);
  networkSceneName = name;
  // A pure client doesn't load yet: it asks for the teams, and the load waits for a call of
  // StartLoadingScene.
  if (IsServerActive())
    StartLoadingScene();
  else
    UNetworkPlayers::SendGetTeams();
}

void UNetworkManager::StartLoadingScene() {
  NetworkLog::Add("Start loading scene: {0}", networkSceneName);
  LoadAndListen(GetSceneNameEnum(networkSceneName));
}

void UNetworkManager::LoadAndListen(SceneName scene) {
  // Raised before the load begins, so that even a load that finished at once would be noticed.
  _isAwaitingScene = true;
  LoadingSceneManager::StartLoading(scene, false, true);
}

void UNetworkManager::OnSceneLoaded(Scene& scene, LoadMode) {
  // Other scenes that load in the meantime, or a load that ends without a connection, are passed
  // over and leave the flag raised.
  if (!_isAwaitingScene || !UNetwork::IsConnected() || scene.Name() != networkSceneName) return;
  _isAwaitingScene = isLoading = false;
  NetworkLog::Add("Loaded level: {0}.", networkSceneName);
  if (IsServerActive()) {
    NetworkLog::Add("Spawning objects...");
    NetworkLog::Add("OnServerSceneChanged: {0}", networkSceneName);
  }
  // The client's own handling runs before the onSceneLoaded listeners, which can thus rely on it
  // being done.
  if (IsClientActive()) OnClientSceneChanged();
  UNetwork::onSceneLoaded.SafetyInvoke();
}

void UNetworkManager::OnClientSceneChanged() {
  NetworkLog::Add("OnClientSceneChanged: {0}", networkSceneName);
  NetworkManager::OnClientSceneChanged();
}

// --- the server ---

void UNetworkManager::OnStartServer() {
  NetworkLog::Add("Start server: {0}:{1}, time: {2}, version: {3}", UNetwork::IPAddress(), networkPort,
                  UNetwork::NetworkTime().Time(), server::raceServerVersion);
  RegisterHandler(Side::Server, UNetworkTime::msgSyncTime, [](NetworkMessage& message) {
    UNetwork::NetworkTime().OnServerRequestNetworkTime(message);
  });
  UNetworkStatistics::Start();
  // Comes before the onStartServer listeners, so that they find the packets signed.
  _packets.ResignPackets();
  UNetwork::onStartServer.SafetyInvoke();
}

// Also called directly by CreateServer when the start has failed, so it must cope with a server
// that never ran.
void UNetworkManager::OnStopServer() {
  NetworkLog::Add("Stop server");
  UNetworkStatistics::LogSendStatistics();
  _packets.Release();
  StopAllRoutines();
  UNetwork::onStopServer.SafetyInvoke();
}

void UNetworkManager::OnServerConnect(NetworkConnection& connection) {
  NetworkLog::Add("Add network connection: IP = {0}. ConnId = {1}", connection.address,
                  connection.connectionId);
  // The flag tells the listeners which side reports: true here on the server, false in the
  // client's callbacks. On a host they can hear both.
  UNetwork::onConnectToServer.SafetyInvoke(connection.connectionId, true);
}

void UNetworkManager::OnServerDisconnect(NetworkConnection& connection) {
  NetworkLog::Add("Remove network connection: IP = {0}. ConnId = {1}", connection.address,
                  connection.connectionId);
  // The statistics are written when the last connection has gone, not at each departure.
  if (ConnectionCount() == 0) UNetworkStatistics::LogSendStatistics();
  UNetwork::onDisconnectFromServer.SafetyInvoke(connection.connectionId, true);
}

void UNetworkManager::OnServerReady(NetworkConnection& connection) {
  NetworkLog::Add("Player {0} ready! ConnId: {1}", connection.address, connection.connectionId);
  // The base class handles the ready state first, and the listeners are told after that.
  NetworkManager::OnServerReady(connection);
  UNetwork::onReady.SafetyInvoke(connection.connectionId);
}

void UNetworkManager::OnServerError(NetworkError error) {
  NetworkLog::Add("Server error: {0} - {1}", static_cast<int>(error), error);
}

// --- the client ---

void UNetworkManager::OnStartClient() {
  NetworkLog::Add("Start client");
  // Scene messages go to OnSceneMessage, which decides by role whether to load or to ask for the
  // teams.
  RegisterHandler(Side::Client, MessageType::scene,
                  [this](NetworkMessage& message) { OnSceneMessage(message); });
  RegisterHandler(Side::Client, UNetworkTime::msgSyncTime, [](NetworkMessage& message) {
    UNetwork::NetworkTime().OnClientChangedNetworkTime(message);
  });
  _packets.ResignPackets();
  UNetwork::onStartClient.SafetyInvoke();
}

void UNetworkManager::OnStopClient() {
  NetworkLog::Add("Stop client");
  // On a host the server still uses the same packets, so they stay until OnStopServer releases
  // them.
  if (!IsServerActive()) _packets.Release();
  StopAllRoutines();
  UNetwork::onStopClient.SafetyInvoke();
}

void UNetworkManager::OnClientConnect(NetworkConnection& connection) {
  NetworkLog::Add("Client connected: [{0} to {1}]. ConnId: {2}", UNetwork::IPAddress(), connection.address,
                  connection.connectionId);
  UNetwork::onConnectToServer.SafetyInvoke(connection.connectionId, false);
}

void UNetworkManager::OnClientDisconnect(int connectionId) {
  NetworkLog::Add("Dissconected {0}", UNetwork::IPAddress());
  // The listeners come first: they tell a lost server from a stop that was asked for by the state of the client.
  UNetwork::onDisconnectFromServer.SafetyInvoke(connectionId, false);
  NetworkManager::OnClientDisconnect(connectionId);
}

void UNetworkManager::OnClientNotReady() {
  NetworkLog::Add("OnClientNotReady: {0}", UNetwork::NetworkTime().Time());
}

void UNetworkManager::OnClientError(NetworkError error) {
  NetworkLog::Add("Client error: {0} - {1}", static_cast<int>(error), error);
}

}  // namespace zr
