/*
 * Carries debugging data between client and server: a named car state, a block of simulation bytes
 * with its base tick, and a cheat command with its values. Send fills and addresses the state
 * packet itself; the other two only have their byte form here. As nothing in the stream names the
 * fields, each reader follows its writer's order.
 */
#include "race/net/packets/debug_packets.h"

#include "race/car/state/car_network.h"
#include "race/net/packets/packet_fields.h"
#include "race/net/transport/u_network_packet.h"

namespace zr {

void UDebugServerStatePacket::Send(const CarState& state, int tick, std::string_view id, int connectionId) {
  if (!UNetwork::IsConnected()) return;
  auto& packet = UNetworkPacket::Call<UDebugServerStatePacket>();
  packet.state = state;
  // Comes after the copy, which would otherwise overwrite it with the state's own tick. Serialize
  // writes no separate tick.
  packet.state.tick = tick;
  packet.id = id;
  // A negative id means all clients; 0 is already a single connection.
  if (connectionId < 0)
    packet.SendToAllClientsByChannel(UNetwork::debugServerStateChannel);
  else
    packet.SendToClientByChannel(connectionId, UNetwork::debugServerStateChannel);
}

void UDebugServerStatePacket::Serialize(MessageWriter& writer) const {
  writer.WriteBytesAndSize(CarNetwork::Serialize(state));
  writer.WriteString(id);
}

void UDebugServerStatePacket::Deserialize(MessageReader& reader) {
  CarNetwork::Deserialize(state, reader.ReadBytesAndSize());
  id = reader.ReadString();
}

void UPacketDebugSimulationFrame::Serialize(MessageWriter& writer) const {
  writer.WriteInt32(baseTick);
  // One byte, so indices from 0 to 255 can be told apart.
  writer.WriteByte(simulationIndex);
  writer.WriteBytesAndSize(buffer);
}

void UPacketDebugSimulationFrame::Deserialize(MessageReader& reader) {
  baseTick = reader.ReadInt32();
  simulationIndex = reader.ReadByte();
  ReadBlock(reader, buffer);
}

void UPacketServerCheat::Serialize(MessageWriter& writer) const {
  // The type travels as its number, so renumbering the enum changes what the other side
  // understands. All six values follow whatever the type is.
  writer.WriteInt32(static_cast<int>(cheatType));
  writer.WriteInt32(iValue0);
  writer.WriteInt32(iValue1);
  writer.WriteInt32(iValue2);
  writer.WriteFloat(fValue0);
  writer.WriteFloat(fValue1);
  writer.WriteFloat(fValue2);
}

void UPacketServerCheat::Deserialize(MessageReader& reader) {
  cheatType = static_cast<CheatType>(reader.ReadInt32());
  iValue0 = reader.ReadInt32();
  iValue1 = reader.ReadInt32();
  iValue2 = reader.ReadInt32();
  fValue0 = reader.ReadFloat();
  fValue1 = reader.ReadFloat();
  fValue2 = reader.ReadFloat();
}

}  // namespace zr
