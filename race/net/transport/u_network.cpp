/*
 * Gives the rest of the game static access to the race network. Nearly every call ends at the one
 * UNetworkManager, which Instance copies from a template on first use, or at the UNetworkTime kept
 * in WorldState. Servers and clients are started here by filling in the manager's address, port
 * and scene name and then calling its start method. Shutdown is the common way back to an idle
 * state: joining and restarting go through it first, and a failed local server ends in it.
 */
#include "race/net/u_network.h"

#include <cmath>

#include "foundation/time/coroutine_starter.h"
#include "platform/content/resources.h"
#include "platform/multiplayer/internet.h"
#include "race/net/session/u_network_time.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/session/flow/race_end_controller.h"

namespace zr {

namespace {

// The restart can't run on the manager, whose routines end when its client stops.
struct ClientRestart {
  Routine routine;
};

// Waits in real time, then connects with the address, port and player ids that the manager still
// holds from the last join.
Routine RestartClientLater() {
  co_await RealSeconds(1);
  NetworkLog::Add("Restart client...");
  UNetwork::Instance().networkSceneName.clear();
  UNetwork::Instance().StartClient();
}

}  // namespace

// --- the role ---

UNetworkManager& UNetwork::Instance() {
  // The next line relies on the copy's OnCreated having registered itself as the existing manager.
  if (!UNetworkManager::Existing()) Copy(Resources::LoadTemplate("race/net/UNetwork"));
  return *UNetworkManager::Existing();
}

// Asks for an existing manager first, so that a mere question doesn't create one.
bool UNetwork::IsLoading() { return UNetworkManager::Existing() && Instance().isLoading; }

bool UNetwork::CreateServer(int port) {
  UNetworkManager& manager = Instance();
  manager.networkSceneName.clear();
  manager.networkPort = port;
  const bool isStarted = manager.StartServer();
  if (isStarted) {
    NetworkTime().Reset();
    manager.SetAllClientsNotReady();
  } else {
    RaceEndController::SetTargetEvent(nullptr);
    // A failed start gets the same cleanup as a stopped server: packets are released, routines end
    // and the onStopServer listeners hear of it.
    manager.OnStopServer();
  }
  NetworkLog::Add("Create server: {0}", isStarted);
  return isStarted;
}

bool UNetwork::CreateLocalServer(int port) {
  Instance().networkPort = port;
  const bool isStarted = Instance().StartHost();
  if (!isStarted) Shutdown();
  NetworkLog::Add("Create local server: {0}", isStarted);
  return isStarted;
}

void UNetwork::JoinServer(const std::string& ip, int port, const std::string& playerSessionId,
                          const std::string& playerId) {
  // Has to come first, as it ends a running client or server and cancels a pending restart.
  // StartClient comes last, when the fields below are filled in.
  Shutdown();
  UNetworkManager& manager = Instance();
  manager.networkAddress = ip;
  manager.networkPort = port;
  manager.playerSessionId = playerSessionId;
  manager.playerId = playerId;
  NetworkLog::Add("Try join to server '{0}:{1}, session: {2}, playerId: {3}'", ip, port,
                  NetworkLog::Masked(playerSessionId), playerId);
  manager.StartClient();
}

void UNetwork::Shutdown() {
  // Without this, a restart still waiting for its second would bring the client back after the
  // shutdown.
  WorldState<ClientRestart>().routine.Stop();
  NetworkTime().Reset();
  const Ref<UNetworkManager> manager = UNetworkManager::Existing();
  if (!manager) return;
  // Cleared before the client stops, because IsClientShutdownNormal reads the empty name as a stop
  // that was asked for.
  manager->networkSceneName.clear();
  manager->isLoading = false;
  manager->StopClient();
  // A pure client leaves here and keeps its target event; only a server or host drops it.
  if (!manager->IsServerActive()) return;
  manager->StopServer();
  RaceEndController::SetTargetEvent(nullptr);
}

// Shutdown also stops an earlier restart, so repeated calls leave one waiting, and the second
// starts over.
void UNetwork::ReStartClient() {
  Shutdown();
  WorldState<ClientRestart>().routine = CoroutineStarter::StartCoroutine(RestartClientLater());
}

void UNetwork::LoadLevel(SceneName scene) { Instance().LoadLevel(scene); }
void UNetwork::StartLoadingScene() { Instance().StartLoadingScene(); }

// --- the clock ---

UNetworkTime& UNetwork::NetworkTime() { return WorldState<UNetworkTime>(); }
void UNetwork::TickPhysic() { NetworkTime().TickPhysic(); }
// Rounds up to whole ticks, so a span of 10.2 steps counts as 11 and the offset never covers less
// than serverTimeInPast.
int UNetwork::ServerTickOffset() { return ToInt(std::ceil(serverTimeInPast / Time::defaultStep)); }

// --- connections ---

Ref<NetworkConnection> UNetwork::GetConnectionById(int connectionId) {
  return Instance().FindConnection(connectionId);
}

int UNetwork::GetNumActiveConnections() { return Instance().ConnectionCount(); }

int UNetwork::RemoteConnId() {
  const Ref<NetworkConnection> connection = Instance().ClientConnection();
  // A result of 0 therefore also means that there is no connection.
  return connection ? connection->connectionId : 0;
}

const std::string& UNetwork::PlayerSessionId() { return Instance().playerSessionId; }
const std::string& UNetwork::PlayerId() { return Instance().playerId; }
int UNetwork::RTT() { return Instance().ClientFigures().roundTripTime; }
int UNetwork::PackageIncomingLossCount() { return Instance().ClientFigures().incomingLossCount; }
int UNetwork::PackageOutgoingLossPercent() { return Instance().ClientFigures().outgoingLossPercent; }
std::string UNetwork::IPAddress() { return LocalIPv4Address(); }
std::string UNetwork::HostName() { return LocalHostName(); }

// --- networked objects ---

Ref<SceneObject> UNetwork::InstantiateNet(std::string_view templatePath, const Vec3& position,
                                          const Quat& rotation) {
  if (templatePath.empty()) {
    NetworkLog::Add("Try instantiate null object for Unetwork.Instantiate!");
    return {};
  }
  const Ref<NetworkIdentity> original = Resources::LoadTemplate<NetworkIdentity>(templatePath);
  if (!original) {
    NetworkLog::Add("Can't instantiate object '{0}' for Unetwork.Instantiate!", templatePath);
    return {};
  }
  NetworkIdentity& identity = *Copy(original);
  // The pose is set before Spawn, so the object is already in place when it is announced. Without
  // an active server the copy stays local. An empty path or a template that isn't found gives an
  // empty reference and a log line.
  identity.Object().SetPose(position, rotation);
  if (Instance().IsServerActive()) Instance().Spawn(identity, templatePath);
  return identity.Object();
}

Ref<NetworkIdentity> UNetwork::FindNetworkInstance(uint32_t netId) { return Instance().FindObject(netId); }

void UNetwork::Destroy(Ref<SceneObject> object) {
  if (!object) return;
  object->SetActive(true);
  // The qualifier is needed: the plain name would find this method and call it without end.
  zr::Destroy(object);
}

}  // namespace zr
