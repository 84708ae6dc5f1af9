/*
 * The server lists what it spawns in _objects and sends it to clients that are ready: the whole
 * object through SendSpawn, later changes and the end through SendObjectChanges once a frame. On a
 * plain client the handlers from RegisterObjectHandlers build the same map from these messages,
 * under the server's ids. An object is made from a template that travels as its index in
 * spawnableTemplates, so both sides need the same list in the same order.
 */
#include <algorithm>
#include <utility>

#include "platform/content/resources.h"
#include "platform/core/time.h"
#include "platform/multiplayer/network_manager.h"

// How NetworkManager keeps the clients' copies of the server's networked objects. A message about an object begins with
// its id and ends with the state of its NetworkBehaviour.
namespace zr {

namespace {

// An exception from OnDeserialize goes up to Dispatch, which drops the message.
void ReadObjectState(NetworkIdentity& identity, MessageReader& reader, bool initialState) {
  if (const Ref<NetworkBehaviour> behaviour = identity.Get<NetworkBehaviour>();
      behaviour && reader.Remaining())
    behaviour->OnDeserialize(reader, initialState);
}

}  // namespace

// Null also for a listed object that has been destroyed, since its Ref is then empty.
Ref<NetworkIdentity> NetworkManager::FindObject(uint32_t netId) const {
  const auto found = _objects.find(netId);
  return found == _objects.end() ? nullptr : found->second.identity;
}

void NetworkManager::DestroyObjects() {
  // The map is emptied before the first object goes, so nothing finds a half-destroyed set in it.
  for (const auto& [netId, object] : std::exchange(_objects, {}))
    if (object.identity) Destroy(object.identity->Object());
}

// --- the server ---

void NetworkManager::Spawn(NetworkIdentity& identity, std::string_view templatePath) {
  const auto known = std::ranges::find(spawnableTemplates, templatePath);
  if (known == spawnableTemplates.end())
    throw std::logic_error(std::string(templatePath) + " is not among the spawnable templates");
  // The first id is 1, which leaves 0 for what isn't spawned. The counter goes on when a server is
  // stopped and started again.
  identity._netId = ++_lastNetId;
  const SpawnedObject& object =
      _objects[identity._netId] = {identity, static_cast<size_t>(known - spawnableTemplates.begin())};
  // Clients that are still loading are left out; OnServerReady sends them the object later.
  for (const auto& [id, connection] : _connections)
    if (connection->isReady && !IsLocalConnection(id)) SendSpawn(id, identity._netId, object);
}

void NetworkManager::SendSpawn(int connectionId, uint32_t netId, const SpawnedObject& object) {
  // Destroyed, but not yet removed by SendObjectChanges. The destroy message that follows finds
  // nothing on this client and does no harm.
  if (!object.identity) return;
  MessageWriter body, state;
  body.WritePacked(netId);
  body.WritePacked(static_cast<uint32_t>(object.templateIndex));
  // With a small id and index, 1 + 1 + 12 + 16 = 30 bytes come before the state. OnObjectSpawn
  // must read in this order.
  body.WriteVector(object.identity->Object().Position());
  body.WriteQuaternion(object.identity->Object().Rotation());
  // The state has its own writer, so that whatever a behaviour wrote before returning false stays
  // out of the message.
  if (const auto behaviour = object.identity->Get<NetworkBehaviour>();
      behaviour && behaviour->OnSerialize(state, true))
    body.WriteBytes(state.Bytes());
  SendToClient(connectionId, MessageType::objectSpawn, body.Bytes());
}

void NetworkManager::SendToReadyClients(uint16_t type, const MessageWriter& body, int channel) {
  for (const auto& [id, connection] : _connections)
    if (connection->isReady && !IsLocalConnection(id)) SendToClient(id, type, body.Bytes(), channel);
}

void NetworkManager::SendObjectChanges() {
  MessageWriter body;
  const auto begin = [&](uint32_t netId) {
    body.Reset();
    body.WritePacked(netId);
  };
  for (const auto& [netId, object] : _objects) {
    // The empty Ref is the only sign that an object is gone. Its entry is removed after the loop,
    // as erasing it here would break the iteration.
    if (!object.identity) {
      begin(netId);
      SendToReadyClients(MessageType::objectDestroy, body, 0);
      continue;
    }
    const Ref<NetworkBehaviour> behaviour = object.identity->Get<NetworkBehaviour>();
    // Changes within an interval travel together: after an update at 5.0 s with an interval of
    // 0.1, marks set at 5.02 and 5.07 lead to one update in the first frame from 5.1 on.
    if (!behaviour || !behaviour->_isChanged || Time::Now() < behaviour->_nextSendTime) continue;
    begin(netId);
    if (!behaviour->OnSerialize(body, false)) continue;
    // Cleared after OnSerialize, so a MarkChanged from inside it has no effect. It is cleared even
    // if no client is ready; a later one gets the whole state.
    behaviour->_isChanged = false;
    behaviour->_nextSendTime = Time::Now() + behaviour->GetNetworkSendInterval();
    SendToReadyClients(MessageType::objectUpdate, body, behaviour->GetNetworkChannel());
  }
  std::erase_if(_objects, [](const auto& entry) { return !entry.second.identity; });
}

// --- a client ---

void NetworkManager::RegisterObjectHandlers() {
  RegisterHandler(Side::Client, MessageType::objectSpawn,
                  [this](NetworkMessage& message) { OnObjectSpawn(message); });
  RegisterHandler(Side::Client, MessageType::objectUpdate, [this](NetworkMessage& message) {
    // An update for an unlisted id is ignored.
    if (const Ref<NetworkIdentity> identity = FindObject(message.reader.ReadPacked()))
      ReadObjectState(*identity, message.reader, false);
  });
  RegisterHandler(Side::Client, MessageType::objectDestroy, [this](NetworkMessage& message) {
    const uint32_t netId = message.reader.ReadPacked();
    if (const Ref<NetworkIdentity> identity = FindObject(netId)) Destroy(identity->Object());
    _objects.erase(netId);
  });
}

void NetworkManager::OnObjectSpawn(NetworkMessage& message) {
  MessageReader& reader = message.reader;
  const uint32_t netId = reader.ReadPacked();
  const size_t templateIndex = reader.ReadPacked();
  const Vec3 position = reader.ReadVector();
  const Quat rotation = reader.ReadQuaternion();
  // A client that reports ready a second time is sent everything again; it keeps the copies it
  // has, and the state in this message goes unread.
  if (FindObject(netId)) return;
  // An index beyond the list throws, and Dispatch drops the message before anything is created.
  NetworkIdentity& identity =
      *Copy(Resources::LoadTemplate<NetworkIdentity>(spawnableTemplates.at(templateIndex)));
  identity.Object().SetPose(position, rotation);
  identity._netId = netId;
  // Listed before its state is read, so that a copy whose OnDeserialize throws can still be
  // updated and destroyed by later messages.
  _objects[netId] = {identity, templateIndex};
  ReadObjectState(identity, reader, true);
}

}  // namespace zr
