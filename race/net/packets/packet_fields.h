#pragma once

#include <vector>

#include "platform/multiplayer/network_identity.h"
#include "race/net/u_network.h"

// Encodings that several packets with a layout of their own share.
namespace zr {

// A narrower field keeps the low bits.
template <class Number>
void ReadPacked(MessageReader& reader, Number& field) {
  field = static_cast<Number>(reader.ReadPacked());
}

inline void ReadBlock(MessageReader& reader, std::vector<uint8_t>& field) {
  const std::span<const uint8_t> bytes = reader.ReadBytesAndSize();
  field.assign(bytes.begin(), bytes.end());
}

// A networked object travels as its id, 0 for none. An id that no object has reads as none.
inline void WriteIdentity(MessageWriter& writer, Ref<NetworkIdentity> identity) {
  writer.WritePacked(identity ? identity->NetId() : 0);
}

inline Ref<NetworkIdentity> ReadIdentity(MessageReader& reader) {
  return UNetwork::FindNetworkInstance(reader.ReadPacked());
}

}  // namespace zr
