#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/multiplayer/network_identity.h"
#include "platform/multiplayer/udp_host.h"

namespace zr {

class HostLookup;

// A client as the server knows it, or the server as its client does.
class NetworkConnection : public Living {
 public:
  int connectionId = 0;  // from 1; a host's own client has the first
  std::string address;
  bool isReady = false;  // the client has loaded the server's scene, and gets its networked objects
};

struct NetworkMessage {
  int connectionId;
  MessageReader reader;  // of the body
};

// Runs this program as a server, as a client, or as a host, which is a server with a client in the same process. A
// message is a 16-bit length, a 16-bit type and a body. Messages arrive early in the frame and leave at its end, also
// between a host and its own client. One without a handler, or whose handler throws, is dropped.
//
// The server names a scene; a client that has loaded it says that it is ready, and from then on has copies of the
// server's networked objects. A derived class hears of everything through the virtual functions, whose own versions
// do the standard handling.
class NetworkManager : public Component {
 public:
  using Handler = std::function<void(NetworkMessage&)>;
  enum class Side { Client, Server };
  // The types up to `highest` are the manager's own.
  struct MessageType {
    static constexpr uint16_t objectDestroy = 1, objectSpawn = 3, objectUpdate = 8, ready = 35, notReady = 36,
                              scene = 39, highest = 47;
  };
  static constexpr size_t headerSize = 4;  // bytes

  // --- settings ---
  std::string networkAddress;  // that a client connects to
  int networkPort = 0;         // 0 lets a server take any free one, which then stands here
  ConnectionConfig connectionConfig;
  std::vector<std::string> spawnableTemplates;  // the same on both sides

  std::string networkSceneName;  // empty while there is none

  // --- roles ---
  bool StartServer();
  bool StartHost();
  void StartClient();
  void StopServer();
  void StopClient();
  bool IsServerActive() const { return _server != nullptr; }
  bool IsClientActive() const { return _isClientActive; }
  bool IsClientConnected() const { return _clientConnection != nullptr; }

  // --- connections ---
  Ref<NetworkConnection> ClientConnection() const { return _clientConnection.get(); }
  Ref<NetworkConnection> FindConnection(int connectionId) const;  // of the server
  int ConnectionCount() const { return static_cast<int>(_connections.size()); }
  bool IsLocalConnection(int connectionId) const { return _isHost && connectionId == localConnectionId; }
  void Disconnect(int connectionId);  // a remote client; nothing more of it is heard
  void Trust(int connectionId);       // others from its address may connect: see UdpHost
  void SetAllClientsNotReady();
  void EndLoadingTimeout(int connectionId);  // the client runs smoothly from now on
  UdpHost::Figures ClientFigures() const;
  UdpHost::Traffic Traffic() const;

  // --- messages; without the role or the connection nothing is sent ---
  void RegisterHandler(Side side, uint16_t type, Handler handler);  // until that side stops
  void UnregisterHandler(Side side, uint16_t type);
  void SendToServer(uint16_t type, std::span<const uint8_t> body, int channel = 0);
  void SendToClient(int connectionId, uint16_t type, std::span<const uint8_t> body, int channel = 0);
  void SendToAll(uint16_t type, std::span<const uint8_t> body, int channel = 0);
  void SendSceneToAll();

  // --- networked objects: network_objects.cpp ---
  void Spawn(NetworkIdentity& identity,
             std::string_view templatePath);  // throws for one that isn't spawnable
  Ref<NetworkIdentity> FindObject(uint32_t netId) const;

  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 protected:
  virtual void OnRoleChanged() {}  // one of the three questions above has a new answer
  virtual void OnStartServer() {}
  virtual void OnStopServer() {}
  virtual void OnServerConnect(NetworkConnection&) {}
  virtual void OnServerDisconnect(NetworkConnection&) {}  // it is no longer listed
  virtual void OnServerReady(NetworkConnection& connection);
  virtual void OnServerError(NetworkError) {}
  virtual void OnStartClient() {}
  virtual void OnStopClient() {}
  virtual void OnClientConnect(NetworkConnection&) {}
  virtual void OnClientDisconnect(int /*connectionId*/) { StopClient(); }  // also when it could not connect
  virtual void OnClientNotReady() {}
  virtual void OnClientSceneChanged();  // for the derived class to call; says that the client is ready
  virtual void OnClientError(NetworkError) {}

 private:
  static constexpr int localConnectionId = 1;
  struct SpawnedObject {
    Ref<NetworkIdentity> identity;
    size_t templateIndex;
  };
  struct LocalEvent {
    Side receiver;
    UdpHost::Event event;
  };

  bool Listen(int firstConnectionId);
  void ActivateClient();
  void ConnectWhenAddressIsKnown();
  void HandleServerEvent(const UdpHost::Event& event);
  void HandleClientEvent(const UdpHost::Event& event);
  void Dispatch(Side side, int connectionId, std::span<const uint8_t> data);
  std::span<const uint8_t> Frame(uint16_t type, std::span<const uint8_t> body);
  void SendScene(int connectionId);

  void RegisterObjectHandlers();
  void SendSpawn(int connectionId, uint32_t netId, const SpawnedObject& object);
  void SendToReadyClients(uint16_t type, const MessageWriter& body, int channel);
  void SendObjectChanges();
  void OnObjectSpawn(NetworkMessage& message);
  void DestroyObjects();

  std::unique_ptr<UdpHost> _server, _client;
  std::shared_ptr<HostLookup> _lookup;  // of the address, while the client waits for it
  bool _isClientActive = false, _isHost = false;
  std::map<int, std::shared_ptr<NetworkConnection>> _connections;
  std::unique_ptr<NetworkConnection> _clientConnection;
  std::deque<LocalEvent> _localEvents;  // between a host and its own client
  std::map<std::pair<Side, uint16_t>, Handler> _handlers;
  MessageWriter _frame;

  std::map<uint32_t, SpawnedObject> _objects;  // a host has only the server's
  uint32_t _lastNetId = 0;
};

}  // namespace zr
