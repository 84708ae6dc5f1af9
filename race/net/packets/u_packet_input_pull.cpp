/*
 * Turns a client's waiting inputs into a compact run of bits and back. Each tick travels as a
 * distance from the first, so its full 32 bits are spent once. Both directions must keep the same
 * order and widths.
 */
#include "race/net/packets/u_packet_input_pull.h"

#include <ranges>
#include <stdexcept>

#include "race/net/blocks/state_check.h"
#include "race/net/codec/bit_stream.h"
#include "race/net/transport/u_network_packet.h"
#include "race/net/u_network.h"

namespace zr {

void UPacketInputPull::SendToServer(int serverId, std::vector<CarClientInput> inputs) {
  if (inputs.empty()) return;
  auto& packet = UNetworkPacket::Call<UPacketInputPull>();
  packet.serverId = serverId;
  packet.inputs = std::move(inputs);
  packet.SendToServerByChannel(UNetwork::inputPoolChannel);
}

std::vector<uint8_t> UPacketInputPull::PackCompressed() const {
  constexpr size_t longest = 184;  // bytes
  if (inputs.empty()) return {};
  std::vector<uint8_t> bytes(longest);
  BitOutputStream bits(bytes);
  // Past maxInputs the later ones are dropped, and the count is taken from this view so that it
  // matches the loop.
  const auto sent = inputs | std::views::take(maxInputs);
  bits.WriteIntValue(serverId, 32);
  bits.WriteIntValue(static_cast<int32_t>(sent.size()), 8);
  bits.WriteIntValue(inputs.front().tick, 32);
  for (const CarClientInput& input : sent) {
    // Ticks 1000, 1001 and 1003 go out as 0, 1 and 3.
    bits.WriteIntValue(input.tick - inputs.front().tick, 8);
    input.PackToBits(bits);
  }
  bytes.resize(static_cast<size_t>(bits.GetUsedSizeInBytes()));
  return bytes;
}

void UPacketInputPull::UnpackCompressed(std::span<const uint8_t> bytes) {
  BitInputStream bits(bytes);
  serverId = bits.ReadIntValue(32);
  const auto count = static_cast<size_t>(std::max(bits.ReadIntValue(8), 0));
  const int firstTick = bits.ReadIntValue(32);
  if (count > maxInputs || !IsUsableTick(firstTick)) throw std::out_of_range("an impossible input pull");
  inputs.assign(count, {});
  for (CarClientInput& input : inputs) {
    input.tick = firstTick + bits.ReadIntValue(8);
    input.UnpackFromBits(bits);
  }
  // By now the list is already overwritten, so whoever catches this must not use it.
  if (bits.IsOverrun()) throw std::out_of_range("an input pull ends too early");
}

}  // namespace zr
