#pragma once

#include <cstdint>

#include "platform/core/notification.h"
#include "platform/multiplayer/message_buffer.h"
#include "schema/records.h"

namespace zr {

struct NetworkMessage;

// One kind of message between the race server and its clients. UNetworkPacket has one object of each kind, which is
// filled anew for every send and every receipt.
class UPacket {
 public:
  enum class Side { Client, Server };

  virtual ~UPacket() = default;

  // By the side that has received it, so that on a host nothing from a client can pass for the server's word.
  Notification<UPacket&>& OnReceivePacket(Side side) { return _onReceivePacket[static_cast<int>(side)]; }
  uint16_t PacketID() const { return _packetId; }
  int ConnectionId() const { return _connectionId; }  // from which the last one came

  // A packet without fields has its id as its body. Reading throws for a damaged one, which is then dropped.
  virtual void Serialize(MessageWriter& writer) const { writer.WritePacked(_packetId); }
  virtual void Deserialize(MessageReader& reader) { reader.ReadPacked(); }
  virtual void ClearReferences() {}

  // On a race server and on a host these two go to all clients.
  void SendToServer() const { SendToServerByChannel(0); }
  void SendToServerByChannel(int channel) const;
  void SendAsClient() const;  // to the server, also from a host's own client
  // These send nothing unless this program is the server.
  void SendToAllClients() const { SendToAllClientsByChannel(0); }
  void SendToAllClientsByChannel(int channel) const;
  void SendToClient(int connectionId) const { SendToClientByChannel(connectionId, 0); }
  void SendToClientByChannel(int connectionId, int channel) const;

  void Sign();  // as the handler of its id, on the sides that run
  void UnSign();
  void Release();  // also forgets the listeners

 private:
  friend class UNetworkPacket;

  template <class Transmit>
  void Send(Transmit transmit) const;
  void Unpack(Side side, NetworkMessage& message);

  Notification<UPacket&> _onReceivePacket[2];
  uint16_t _packetId = 0;
  int _connectionId = 0;
};

// A packet whose body is a 16-bit length and a record of schema/records/packets.thrift in the binary protocol.
class UPacketRecord : public UPacket {
 public:
  static constexpr size_t bufferSize = 2048;  // bytes; a longer record is neither written nor read

 protected:
  static void WritePayload(MessageWriter& writer, std::string_view payload);
  static std::string_view ReadPayload(MessageReader& reader);
};

template <class Record>
class UPacketThrift : public UPacketRecord {
 public:
  Record data;

  void Serialize(MessageWriter& writer) const override {
    WritePayload(writer, schema::Encode(data, schema::Protocol::Binary));
  }
  // Into a new record: a field that this sender has left out must not be the last sender's.
  void Deserialize(MessageReader& reader) override {
    data = schema::Decode<Record>(ReadPayload(reader), schema::Protocol::Binary);
  }
};

}  // namespace zr
