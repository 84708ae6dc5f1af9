#pragma once

#include <vector>

#include "race/net/transport/u_packet.h"

namespace zr {

// The inputs of a client's car that the server hasn't confirmed yet, packed into bits.
struct UPacketInputPull : UPacket {
  std::vector<uint8_t> buffer;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
};

}  // namespace zr
