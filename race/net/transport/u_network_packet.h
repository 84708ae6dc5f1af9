#pragma once

#include <functional>
#include <memory>
#include <typeindex>
#include <vector>

#include "race/net/transport/u_packet.h"

namespace zr {

// The registry of all packets. Their order gives their ids, and is the same on every peer.
//
//   UNetworkPacket::CallThrift(schema::UPacketEmotion{.serverId = id, .emotion = 3}).SendToAllClients();
//   UNetworkPacket::AddListenThrift<schema::UPacketEmotion>(
//       UPacket::Side::Client, this, [](const schema::UPacketEmotion& emotion, int connectionId) { ... });
//
// Listeners last until their owner dies or the role stops, so they are added whenever a role starts.
class UNetworkPacket {
 public:
  using Side = UPacket::Side;

  UNetworkPacket();

  // The shared packet, whose fields the sender sets, all of them.
  template <class Packet>
  static Packet& Call() {
    return static_cast<Packet&>(Find(typeid(Packet)));
  }
  template <class Record>
  static UPacketThrift<Record>& CallThrift(Record data = {}) {
    auto& packet = Call<UPacketThrift<Record>>();
    packet.data = std::move(data);
    return packet;
  }

  template <class Packet>
  static void AddListen(Side side, const Living* owner, std::function<void(Packet&)> listener) {
    Call<Packet>().OnReceivePacket(side).Add(
        owner, [listener](UPacket& packet) { listener(static_cast<Packet&>(packet)); });
  }
  // The listener gets a copy of the record, so it may send a packet of the same kind.
  template <class Record>
  static void AddListenThrift(Side side, const Living* owner,
                              std::function<void(const Record&, int connectionId)> listener) {
    AddListen<UPacketThrift<Record>>(side, owner, [listener](UPacketThrift<Record>& packet) {
      listener(Record(packet.data), packet.ConnectionId());
    });
  }

  void ResignPackets();
  void Release();
  void ClearPacketReferences();

 private:
  static UPacket& Find(std::type_index type);  // throws std::logic_error for a type that is no packet
  void RegisterPackets();
  template <class... Packets>
  void RegisterPacket();
  template <class... Records>
  void RegisterThriftPacket();

  std::vector<std::pair<std::type_index, std::unique_ptr<UPacket>>> _packetsTypes;
};

}  // namespace zr
