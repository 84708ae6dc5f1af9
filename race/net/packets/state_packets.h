#pragma once

#include <vector>

#include "race/net/transport/u_packet.h"

namespace zr {

// The states of all racing cars as one deflated block.
struct UPacketAllCarsState : UPacket {
  uint16_t stamp = 0;  // the low bits of the sender's tick
  std::vector<uint8_t> data;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
};

// A client has received states of one car.
struct UPacketStateAck : UPacket {
  uint32_t netId = 0;  // of its sync object
  uint16_t stateIndex = 0, keyIndex = 0;
  uint32_t flags = 0;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
};

// A client has received a delta block.
struct UPacketStateAckServerId : UPacket {
  int serverId = 0;
  uint16_t stateIndex = 0, keyIndex = 0;
  uint32_t flags = 0;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
};

}  // namespace zr
