#pragma once

#include "race/net/transport/u_packet.h"

namespace zr {

// A client has its scene, its clock and its car.
struct UPacketClientReadyToStart : UPacket {
  int serverId = 0;

  void Serialize(MessageWriter& writer) const override { writer.WritePacked(serverId); }
  void Deserialize(MessageReader& reader) override { serverId = static_cast<int>(reader.ReadPacked()); }
};

// From the server: the countdown may be skipped. From a client: skip it.
struct UPacketSkipStartTimer : UPacket {};

}  // namespace zr
