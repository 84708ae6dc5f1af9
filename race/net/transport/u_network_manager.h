#pragma once

#include <string>

#include "platform/multiplayer/network_manager.h"
#include "race/net/transport/u_network_packet.h"

namespace zr {

class Scene;
enum class LoadMode;
enum class SceneName;

// The component behind UNetwork, which lives as long as the program. It loads the race scene through the network, owns
// the packet registry, keeps the RaceRole true and turns the transport's callbacks into UNetwork's notifications.
class UNetworkManager : public NetworkManager {
 public:
  bool statisticEnabled = false;          // UStatistic counts packets
  bool isLoading = false;                 // from LoadLevel until that scene is there
  std::string playerSessionId, playerId;  // what matchmaking has handed to this player

  static Ref<UNetworkManager> Existing() { return _instance; }
  UNetworkPacket& Packets() { return _packets; }
  // The client has stopped before the server named a scene, or by its own Shutdown.
  bool IsClientShutdownNormal() const { return networkSceneName.empty(); }

  void LoadLevel(SceneName scene);
  void StartLoadingScene();

  void OnCreated() override;
  void OnDestroyed() override;
  void OnStopServer() override;

 private:
  void OnRoleChanged() override;
  void OnStartServer() override;
  void OnServerConnect(NetworkConnection& connection) override;
  void OnServerDisconnect(NetworkConnection& connection) override;
  void OnServerReady(NetworkConnection& connection) override;
  void OnServerError(NetworkError error) override;
  void OnStartClient() override;
  void OnStopClient() override;
  void OnClientConnect(NetworkConnection& connection) override;
  void OnClientDisconnect(int connectionId) override;
  void OnClientNotReady() override;
  void OnClientSceneChanged() override;
  void OnClientError(NetworkError error) override;

  void OnSceneMessage(NetworkMessage& message);
  void LoadAndListen(SceneName scene);
  void OnSceneLoaded(Scene& scene, LoadMode mode);

  static inline Ref<UNetworkManager> _instance;
  UNetworkPacket _packets;
  bool _isAwaitingScene = false;
};

}  // namespace zr
