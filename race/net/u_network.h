#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/scenes/race_role.h"
#include "platform/core/notification.h"
#include "platform/core/world_state.h"
#include "platform/scene/object.h"

namespace zr {

class NetworkConnection;
class NetworkIdentity;
class UNetworkManager;
class UNetworkTime;
enum class SceneName;

// The race network as the rest of the program sees it: the role of this program, the clock in ticks, which are physics
// steps, and the ways to start and stop a role. There is at most one race connection at a time. The component that
// does the work is UNetworkManager.
class UNetwork {
 public:
  struct TickCounts {
    int fixedTicks = 0;
    int startGameTick = 0;    // in which the race starts, as the server says; 0 until it has
    int simulationTick = -1;  // -1 outside a re-simulation
  };

  static constexpr int port = 7777;
  // The program's own message types lie this far above those of the transport.
  static constexpr uint16_t baseOffsetPacketTime = 1, baseOffsetPacketId = 2;

  // Channel 0 takes whatever names no other. How each one delivers stands in content/race/net/UNetwork.json.
  static constexpr int countCarsChannel = 8;  // the size of a block; its `max` is the first channel behind it
  static constexpr int carsSyncChannel = 2, inputChannel = 3, scoreChannel = 4;
  static constexpr int botInputChannel = 5, maxBotInputChannel = botInputChannel + countCarsChannel;
  static constexpr int carSyncChannel = 13, maxCarSyncChannel = carSyncChannel + countCarsChannel;
  static constexpr int timeChannel = 21, inputPoolChannel = 22, debugServerStateChannel = 23;

  static constexpr float serverTimeInPast = 0.22f;  // seconds by which the server's cars lag the clock
  static constexpr int serverTickOffsetAI = 25;  // ticks by which the inputs of AI drivers are planned ahead

  // The packet registry has dealt with a start or a stop before these are raised.
  static inline Notification<> onStartServer, onStartClient, onStopServer, onStopClient;
  static inline Notification<> onSceneLoaded;
  static inline Notification<int> onReady;  // on the server: the connection of a client that has the scene
  // The connection's id; true on the server about a client, false on a client about its server.
  static inline Notification<int, bool> onConnectToServer, onDisconnectFromServer;

  // --- the role ---
  static bool IsConnected() { return RaceRole::Current().isConnected; }
  static bool IsServer() { return RaceRole::Current().isServer; }
  static bool IsClient() { return RaceRole::Current().isClient; }
  static bool IsPureClient() { return RaceRole::Current().isClient && !RaceRole::Current().isServer; }
  // While a client runs past ticks again: steps go on, but effects, sounds, scores and notifications stay silent.
  static bool IsSimulation() { return Ticks().simulationTick >= 0; }
  static bool IsLoading();  // from LoadLevel until that scene is there

  static UNetworkManager& Instance();  // made on first use
  static bool CreateServer(int port);
  static bool CreateLocalServer(int port);  // a host
  static void JoinServer(const std::string& ip, int port, const std::string& playerSessionId,
                         const std::string& playerId);
  static void Shutdown();
  static void ReStartClient();
  static void LoadLevel(SceneName scene);  // on the server, which tells its clients
  static void StartLoadingScene();         // the one that the server has named

  // --- the clock ---
  static UNetworkTime& NetworkTime();
  static TickCounts& Ticks() { return WorldState<TickCounts>(); }
  static void TickPhysic();
  static int ClientTick() { return IsSimulation() ? Ticks().simulationTick : Ticks().fixedTicks; }
  static int ServerTick() { return Ticks().fixedTicks - ServerTickOffset(); }
  static int ServerTickOffset();  // serverTimeInPast in whole ticks

  // --- connections ---
  static Ref<NetworkConnection> GetConnectionById(int connectionId);  // on the server
  static int GetNumActiveConnections();
  static int RemoteConnId();  // of a client's connection; 0 without one
  static const std::string& PlayerSessionId();
  static const std::string& PlayerId();
  static int RTT();  // milliseconds
  static int PackageIncomingLossCount();
  static int PackageOutgoingLossPercent();
  static std::string IPAddress();
  static std::string HostName();

  // --- networked objects; the template's root has a NetworkIdentity, and the manager lists it as spawnable ---
  static Ref<SceneObject> InstantiateNet(std::string_view templatePath, const Vec3& position = {},
                                         const Quat& rotation = {});
  template <class T>
  static Ref<T> InstantiateNet(std::string_view templatePath, const Vec3& position = {},
                               const Quat& rotation = {}) {
    const Ref<SceneObject> object = InstantiateNet(templatePath, position, rotation);
    return object ? object->Get<T>() : nullptr;
  }
  static Ref<NetworkIdentity> FindNetworkInstance(uint32_t netId);
  static void Destroy(Ref<SceneObject> object);  // wakes an inactive one first, so that its hooks run
};

}  // namespace zr
