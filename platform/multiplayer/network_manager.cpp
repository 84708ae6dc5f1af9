/*
 * Carries messages between the game and UdpHost for a server, a client, or both in one process.
 * OnFrame takes events from the hosts and from a queue that replaces the network between a host
 * and its own client; they pass through HandleServerEvent or HandleClientEvent, and data goes on
 * to Dispatch, which picks a handler by side and type. Outgoing messages are framed in one shared
 * buffer, then given to a UdpHost or to that queue. OnLateFrame adds the object changes and
 * flushes. Connections, handlers and queued events belong to a role, so the Stop functions clear
 * them.
 */
#include "platform/multiplayer/network_manager.h"

#include <utility>

#include "platform/core/log.h"
#include "platform/multiplayer/internet.h"

namespace zr {

namespace {

using UdpEventKind = UdpHost::Event::Kind;

// A flood of messages must not keep the frame from ending.
constexpr int mostEventsInAFrame = 4096;

}  // namespace

template struct Registered<NetworkIdentity>;

// --- roles ---

bool NetworkManager::StartServer() { return Listen(localConnectionId); }

// Remote clients are numbered from firstConnectionId: from 1 on a plain server, from 2 on a host,
// whose own client is 1. Returns false, with nothing registered or announced, when a server
// already runs or UdpHost can't listen.
bool NetworkManager::Listen(int firstConnectionId) {
  if (_server) return false;
  _server = UdpHost::Listen(networkPort, connectionConfig, firstConnectionId);
  if (!_server) return false;
  // Port 0 is replaced by the one really taken before OnRoleChanged and OnStartServer can look at
  // it. It stays after StopServer, so a restart asks for the same port.
  networkPort = _server->Port();
  // HandleServerEvent passes on data of listed connections only, so the connection is found here.
  // A repeated ready message is ignored, which keeps the client from being sent the objects twice.
  RegisterHandler(Side::Server, MessageType::ready, [this](NetworkMessage& message) {
    if (const Ref<NetworkConnection> connection = FindConnection(message.connectionId); !connection->isReady)
      OnServerReady(*connection);
  });
  OnRoleChanged();
  OnStartServer();
  return true;
}

bool NetworkManager::StartHost() {
  if (_isClientActive || !Listen(localConnectionId + 1)) return false;
  _isHost = true;
  // Nothing connects yet: the next OnFrame handles both events, the server's first, so connection
  // 1 is listed by the time OnClientConnect runs.
  for (const Side side : {Side::Server, Side::Client})
    _localEvents.push_back({side, {UdpEventKind::Connected, localConnectionId}});
  ActivateClient();
  return true;
}

// Connecting waits for the address, see ConnectWhenAddressIsKnown. The object handlers are
// registered here and not in ActivateClient because a host's client shares the server's objects
// and needs no copies.
void NetworkManager::StartClient() {
  if (_isClientActive) return;
  _lookup = HostLookup::Start(networkAddress);
  RegisterObjectHandlers();
  ActivateClient();
}

void NetworkManager::ActivateClient() {
  _isClientActive = true;
  RegisterHandler(Side::Client, MessageType::notReady, [this](NetworkMessage&) {
    _clientConnection->isReady = false;
    OnClientNotReady();
  });
  OnRoleChanged();
  OnStartClient();
}

// The lookup is taken out of _lookup before its answer is used, so the attempt is made once. A
// failure is reported as a disconnection of id 0, and the client ends the same way as one that
// lost its server.
void NetworkManager::ConnectWhenAddressIsKnown() {
  if (!_lookup || _lookup->KeepWaiting()) return;
  const std::string address = std::exchange(_lookup, nullptr)->Address();
  if (!address.empty()) _client = UdpHost::Connect(address, networkPort, connectionConfig);
  if (!_client)
    HandleClientEvent({UdpEventKind::Disconnected, 0,
                       address.empty() ? NetworkError::DNSFailure : NetworkError::WrongHost});
}

void NetworkManager::StopServer() {
  if (!_server) return;
  // This comes before the connections are cleared, because a host's StopClient still reports
  // connection 1 to OnServerDisconnect.
  if (_isHost) StopClient();
  _server = nullptr;
  _connections.clear();
  std::erase_if(_handlers, [](const auto& entry) { return entry.first.first == Side::Server; });
  DestroyObjects();
  OnRoleChanged();
  OnStopServer();
}

// The exchange makes a second call do nothing, also one that comes from a virtual function called
// further down.
void NetworkManager::StopClient() {
  if (!std::exchange(_isClientActive, false)) return;
  _client = nullptr;
  _lookup = nullptr;
  _clientConnection = nullptr;
  _localEvents.clear();
  std::erase_if(_handlers, [](const auto& entry) { return entry.first.first == Side::Client; });
  // _isHost is already false when OnServerDisconnect hears of connection 1. The objects of a host
  // stay, since they are the server's; a plain client destroys its copies.
  if (std::exchange(_isHost, false))
    HandleServerEvent({UdpEventKind::Disconnected, localConnectionId});
  else
    DestroyObjects();
  OnRoleChanged();
  OnStopClient();
}

// --- connections ---

Ref<NetworkConnection> NetworkManager::FindConnection(int connectionId) const {
  const auto found = _connections.find(connectionId);
  return found == _connections.end() ? nullptr : found->second.get();
}

void NetworkManager::Disconnect(int connectionId) {
  if (!_server || IsLocalConnection(connectionId)) return;
  _server->Disconnect(connectionId);
}

void NetworkManager::Trust(int connectionId) {
  if (_server) _server->Trust(connectionId);
}

// Turns back only those that were ready, and gives them the longer wait of a loading client until
// EndLoadingTimeout. Objects spawned meanwhile reach them when they report ready again.
void NetworkManager::SetAllClientsNotReady() {
  for (const auto& [id, connection] : _connections) {
    if (!std::exchange(connection->isReady, false)) continue;
    _server->SetTimeout(id, connectionConfig.loadingTimeout);
    SendToClient(id, MessageType::notReady, {});
  }
}

void NetworkManager::EndLoadingTimeout(int connectionId) {
  if (_server) _server->SetTimeout(connectionId, connectionConfig.disconnectTimeout);
}

// From here on Spawn and SendObjectChanges include this client; the loop makes up for what was
// spawned before. An override that doesn't call this version leaves the client without objects.
void NetworkManager::OnServerReady(NetworkConnection& connection) {
  connection.isReady = true;
  if (IsLocalConnection(connection.connectionId)) return;
  for (const auto& [netId, object] : _objects) SendSpawn(connection.connectionId, netId, object);
}

void NetworkManager::OnClientSceneChanged() {
  if (!_clientConnection) return;
  _clientConnection->isReady = true;
  SendToServer(MessageType::ready, {});
}

UdpHost::Figures NetworkManager::ClientFigures() const {
  return _client && _clientConnection ? _client->FiguresOf(_clientConnection->connectionId)
                                      : UdpHost::Figures();
}

UdpHost::Traffic NetworkManager::Traffic() const {
  return _server ? _server->TotalTraffic() : _client ? _client->TotalTraffic() : UdpHost::Traffic();
}

// --- sending ---

std::span<const uint8_t> NetworkManager::Frame(uint16_t type, std::span<const uint8_t> body) {
  // The length field has 16 bits, so 65535 bytes of body are the limit, or 65539 with the header.
  // A body of 10 bytes and type 50 begin as 10, 0, 50, 0.
  if (body.size() > MessageWriter::longestBlock) throw std::length_error("a network message is too long");
  _frame.Reset();
  _frame.WriteUInt16(static_cast<uint16_t>(body.size()));
  _frame.WriteUInt16(type);
  _frame.WriteBytes(body);
  // The span points into _frame and holds until the next call of Frame, which is why the local
  // queue gets its own copy of the bytes.
  return _frame.Bytes();
}

void NetworkManager::SendToServer(uint16_t type, std::span<const uint8_t> body, int channel) {
  if (!_clientConnection) return;
  const std::span<const uint8_t> data = Frame(type, body);
  if (_isHost)
    _localEvents.push_back(
        {Side::Server, {UdpEventKind::Data, localConnectionId, {}, {data.begin(), data.end()}}});
  else
    _client->Send(_clientConnection->connectionId, channel, data);
}

void NetworkManager::SendToClient(int connectionId, uint16_t type, std::span<const uint8_t> body,
                                  int channel) {
  if (!_connections.contains(connectionId)) return;
  const std::span<const uint8_t> data = Frame(type, body);
  if (IsLocalConnection(connectionId))
    _localEvents.push_back(
        {Side::Client, {UdpEventKind::Data, localConnectionId, {}, {data.begin(), data.end()}}});
  else
    _server->Send(connectionId, channel, data);
}

// Unlike SendToReadyClients this includes clients that are still loading. A message to the host's
// own client is queued and not handled at once, so no handler can change _connections during the
// loop.
void NetworkManager::SendToAll(uint16_t type, std::span<const uint8_t> body, int channel) {
  for (const auto& [id, connection] : _connections) SendToClient(id, type, body, channel);
}

void NetworkManager::SendScene(int connectionId) {
  MessageWriter body;
  body.WriteString(networkSceneName);
  SendToClient(connectionId, MessageType::scene, body.Bytes());
}

void NetworkManager::SendSceneToAll() {
  for (const auto& [id, connection] : _connections) SendScene(id);
}

// --- receiving ---

void NetworkManager::RegisterHandler(Side side, uint16_t type, Handler handler) {
  // Replaces an earlier handler of the same side and type.
  _handlers[{side, type}] = std::move(handler);
}

void NetworkManager::UnregisterHandler(Side side, uint16_t type) { _handlers.erase({side, type}); }

// Any handler may stop the role, so each loop looks for its host anew.
void NetworkManager::OnFrame() {
  ConnectWhenAddressIsKnown();
  std::optional<UdpHost::Event> event;
  for (int i = 0; i < mostEventsInAFrame && _server && (event = _server->Poll()); ++i)
    HandleServerEvent(*event);
  for (int i = 0; i < mostEventsInAFrame && _client && (event = _client->Poll()); ++i)
    HandleClientEvent(*event);
  // The count is taken beforehand, so answers that handlers queue wait for the next frame: with 3
  // events queued and 2 added meanwhile, 3 are handled and 2 remain. Otherwise a host and its
  // client that answer each other could go on for ever. The second condition is for a handler that
  // calls StopClient, which empties the queue.
  for (size_t count = _localEvents.size(); count > 0 && !_localEvents.empty(); --count) {
    // Moved out first, because the handler gets a reference to the event and may itself change the
    // queue.
    const LocalEvent local = std::move(_localEvents.front());
    _localEvents.pop_front();
    if (local.receiver == Side::Server)
      HandleServerEvent(local.event);
    else
      HandleClientEvent(local.event);
  }
}

void NetworkManager::OnLateFrame() {
  if (_client) _client->Flush();
  if (!_server) return;
  // Before the flush, so that the changes leave in this frame.
  SendObjectChanges();
  _server->Flush();
}

void NetworkManager::OnDestroyed() {
  _server = nullptr;
  _client = nullptr;
}

void NetworkManager::HandleServerEvent(const UdpHost::Event& event) {
  const int id = event.connectionId;
  if (event.kind == UdpEventKind::Connected) {
    // The local copy of the pointer keeps the connection alive should OnServerConnect stop the
    // server.
    const auto connection = _connections[id] = std::make_shared<NetworkConnection>();
    connection->connectionId = id;
    connection->address = IsLocalConnection(id) ? "localClient" : _server->Address(id);
    _server->SetTimeout(id, connectionConfig.loadingTimeout);
    if (!networkSceneName.empty()) SendScene(id);
    return OnServerConnect(*connection);
  }
  // Connection 1 may be unlisted too: when StopClient follows StartHost in the same frame, the
  // queued Connected event is gone before it was handled.
  if (!_connections.contains(id)) return;
  if (event.kind == UdpEventKind::Data) return Dispatch(Side::Server, id, event.data);
  if (event.error != NetworkError::Ok) OnServerError(event.error);
  // Extracting takes the connection off the list first; the temporary node keeps it alive until
  // OnServerDisconnect returns.
  OnServerDisconnect(*_connections.extract(id).mapped());
}

void NetworkManager::HandleClientEvent(const UdpHost::Event& event) {
  if (event.kind == UdpEventKind::Connected) {
    _clientConnection = std::make_unique<NetworkConnection>();
    _clientConnection->connectionId = event.connectionId;
    _clientConnection->address = networkAddress;
    OnRoleChanged();
    OnClientConnect(*_clientConnection);
  } else if (event.kind == UdpEventKind::Data) {
    Dispatch(Side::Client, event.connectionId, event.data);
  } else {
    if (event.error != NetworkError::Ok) OnClientError(event.error);
    // _clientConnection is still set here. The standard version calls StopClient, which clears it;
    // an override that doesn't leaves the client active.
    OnClientDisconnect(event.connectionId);
  }
}

// What a peer sends is never an error of this program, so a dropped message is only noted.
void NetworkManager::Dispatch(Side side, int connectionId, std::span<const uint8_t> data) {
  // Outside the try block so that the log can name it; it stays 0 when the data ends before the
  // type.
  uint16_t type = 0;
  try {
    MessageReader frame(data);
    const size_t length = frame.ReadUInt16();
    type = frame.ReadUInt16();
    // The handler's reader ends where the stated length ends. A length of 10 with 4 bytes behind
    // the header throws here, before a handler is looked up; bytes beyond the length are ignored.
    NetworkMessage message{connectionId, MessageReader(frame.ReadBytes(length))};
    const auto found = _handlers.find({side, type});
    if (found == _handlers.end())
      return LogInfo("Unknown message type {0} of connection {1}", type, connectionId);
    const Handler handler = found->second;  // it may unregister itself
    handler(message);
  } catch (const std::exception& error) {
    LogInfo("Dropped message {0} of connection {1}: {2}", type, connectionId, error.what());
    if (side == Side::Server)
      OnServerError(NetworkError::BadMessage);
    else
      OnClientError(NetworkError::BadMessage);
  }
}

void NetworkManager::Describe(FieldTable& table) {
  table.Field("connectionConfig", &NetworkManager::connectionConfig);
  table.Field("spawnableTemplates", &NetworkManager::spawnableTemplates);
  table.Priority(-900);  // messages arrive before anything else looks at the frame
}

}  // namespace zr
