#pragma once

#include <span>
#include <vector>

#include "race/car/state/car_inputs.h"
#include "race/net/transport/u_packet.h"

namespace zr {

// The inputs of a client's car that the server hasn't confirmed yet, packed into bits: the player's server id, the number of
// inputs, the tick of the first, and for each its distance from that tick and its packed form.
struct UPacketInputPull : UPacket {
  static constexpr size_t maxInputs = 40;
  static constexpr int maxTickDelta = 127;  // between the first input and the last

  int serverId = 0;
  std::vector<CarClientInput> inputs;  // by rising tick

  static void SendToServer(int serverId, std::vector<CarClientInput> inputs);  // nothing without an input

  std::vector<uint8_t> PackCompressed() const;
  void UnpackCompressed(std::span<const uint8_t> bytes);  // throws std::out_of_range for damaged ones

  void Serialize(MessageWriter& writer) const override { writer.WriteBytesAndSize(PackCompressed()); }
  void Deserialize(MessageReader& reader) override { UnpackCompressed(reader.ReadBytesAndSize()); }
};

}  // namespace zr
