/*
 * Writes and reads the block of car states and the two kinds of acknowledgement. No field is
 * labelled in the bytes, so each Deserialize has to read the same fields in the same order as its
 * Serialize.
 */
#include "race/net/packets/state_packets.h"

#include "race/net/packets/packet_fields.h"

namespace zr {

void UPacketAllCarsState::Serialize(MessageWriter& writer) const {
  writer.WriteUInt16(stamp);
  writer.WriteBytesAndSize(data);
}

void UPacketAllCarsState::Deserialize(MessageReader& reader) {
  stamp = reader.ReadUInt16();
  ReadBlock(reader, data);
}

void UPacketStateAck::Serialize(MessageWriter& writer) const {
  writer.WritePacked(netId);
  writer.WritePacked(stateIndex);
  writer.WritePacked(keyIndex);
  writer.WritePacked(flags);
}

void UPacketStateAck::Deserialize(MessageReader& reader) {
  ReadPacked(reader, netId);
  // The number read is cast to 16 bits, so 65537 would arrive as 1 instead of failing.
  ReadPacked(reader, stateIndex);
  ReadPacked(reader, keyIndex);
  ReadPacked(reader, flags);
}

void UPacketStateAckServerId::Serialize(MessageWriter& writer) const {
  writer.WritePacked(serverId);
  writer.WritePacked(stateIndex);
  writer.WritePacked(keyIndex);
  writer.WritePacked(flags);
}

void UPacketStateAckServerId::Deserialize(MessageReader& reader) {
  ReadPacked(reader, serverId);
  ReadPacked(reader, stateIndex);
  ReadPacked(reader, keyIndex);
  ReadPacked(reader, flags);
}

}  // namespace zr
