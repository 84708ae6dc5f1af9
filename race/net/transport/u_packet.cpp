/*
 * Turns a shared packet object into bytes and back. A sender sets the fields, then the chosen
 * route goes through Send, which serializes, transmits and counts. Sign ties the object to its id,
 * so that a message reaches Unpack, which refills the same fields and calls that side's listeners.
 * The fields therefore hold just the latest send or receipt.
 */
#include "race/net/transport/u_packet.h"

#include "race/net/transport/u_network_manager.h"
#include "race/net/transport/u_statistic.h"
#include "race/net/u_network.h"

namespace zr {

namespace {

void CheckRecordSize(size_t size) {
  if (size > UPacketRecord::bufferSize)
    throw std::length_error("Overflow buffer size for UPacketThrift::BUFFER_SIZE");
}

}  // namespace

template <class Transmit>
void UPacket::Send(Transmit transmit) const {
  struct Body : MessageWriter {};
  Body& body = WorldState<Body>();
  // The writer is reused from send to send, so the previous body has to go first.
  body.Reset();
  // A record that is too long throws here, before anything is transmitted or counted.
  Serialize(body);
  transmit(UNetwork::Instance(), body.Bytes());
  UStatistic::HandleSendingPacket(*this, NetworkManager::headerSize + body.Position());
}

void UPacket::SendToServerByChannel(int channel) const {
  if (UNetwork::IsServer()) return SendToAllClientsByChannel(channel);
  Send([&](NetworkManager& network, auto body) { network.SendToServer(_packetId, body, channel); });
  UNetworkStatistics::HandleSendingPacket(*this, false);
}

// Leaves out the IsServer test of SendToServerByChannel, which would turn a host's message into
// one to all clients.
void UPacket::SendAsClient() const {
  Send([&](NetworkManager& network, auto body) { network.SendToServer(_packetId, body); });
  UNetworkStatistics::HandleSendingPacket(*this, false);
}

void UPacket::SendToAllClientsByChannel(int channel) const {
  Send([&](NetworkManager& network, auto body) { network.SendToAll(_packetId, body, channel); });
  UNetworkStatistics::HandleSendingPacket(*this, true);
}

void UPacket::SendToClientByChannel(int connectionId, int channel) const {
  Send([&](NetworkManager& network, auto body) {
    network.SendToClient(connectionId, _packetId, body, channel);
  });
  UNetworkStatistics::HandleSendingPacket(*this, false);
}

// The handlers keep a pointer to this packet, so UnSign has to run before it is destroyed.
void UPacket::Sign() {
  NetworkManager& network = UNetwork::Instance();
  if (network.IsServerActive())
    network.RegisterHandler(NetworkManager::Side::Server, _packetId,
                            [this](NetworkMessage& message) { Unpack(Side::Server, message); });
  if (network.IsClientActive())
    network.RegisterHandler(NetworkManager::Side::Client, _packetId,
                            [this](NetworkMessage& message) { Unpack(Side::Client, message); });
}

void UPacket::UnSign() {
  for (const auto side : {NetworkManager::Side::Server, NetworkManager::Side::Client})
    UNetwork::Instance().UnregisterHandler(side, _packetId);
}

void UPacket::Release() {
  for (Notification<UPacket&>& listeners : _onReceivePacket) listeners.RemoveAll();
  UnSign();
}

void UPacket::Unpack(Side side, NetworkMessage& message) {
  // Taken first, because Deserialize uses up the bytes.
  const size_t size = message.reader.Remaining();
  _connectionId = message.connectionId;
  // If this throws, no listener runs and nothing is counted.
  Deserialize(message.reader);
  OnReceivePacket(side).SafetyInvoke(*this);
  UStatistic::HandleReceivingPacket(*this, size);
}

void UPacketRecord::WritePayload(MessageWriter& writer, std::string_view payload) {
  CheckRecordSize(payload.size());
  writer.WriteString(payload);
}

std::string_view UPacketRecord::ReadPayload(MessageReader& reader) {
  const std::span<const uint8_t> payload = reader.ReadBytesAndSize();
  CheckRecordSize(payload.size());
  // The view points at the message's own bytes, so it must be decoded while they last.
  return {reinterpret_cast<const char*>(payload.data()), payload.size()};
}

}  // namespace zr
