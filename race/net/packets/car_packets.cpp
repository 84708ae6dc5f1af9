/*
 * Turns the car messages into bytes and back. Each Serialize has a Deserialize that takes the same
 * fields in the same order with the matching call. The stream carries no field names, so a field
 * added, moved or given another encoding on one side has to change on the other too, or what
 * follows it is misread. RoadPosition is the packet's own copy of the road data, with a conversion
 * in both directions.
 */
#include "race/net/packets/car_packets.h"

#include "race/car/controller/road_position.h"
#include "race/net/packets/packet_fields.h"

namespace zr {

// The parameter needs zr:: because the nested struct hides the outer name. The values are matched
// by position, so their order has to follow the declaration; neighbours of one type, such as
// segmentId and laneIndex, could be swapped without a compile error.
UPacketSpawnCar::RoadPosition UPacketSpawnCar::RoadPosition::Convert(const zr::RoadPosition& from) {
  return {from.segmentId,        from.laneIndex,      from.laneInterpolator, from.splineParameter,
          from.laneIndexDesired, from.targetPosition, from.targetForward};
}

void UPacketSpawnCar::RoadPosition::Convert(zr::RoadPosition& to) const {
  to.segmentId = segmentId;
  to.laneIndex = laneIndex;
  to.laneInterpolator = laneInterpolator;
  to.splineParameter = splineParameter;
  to.laneIndexDesired = laneIndexDesired;
  to.targetPosition = targetPosition;
  to.targetForward = targetForward;
}

void UPacketSpawnCar::Serialize(MessageWriter& writer) const {
  writer.WritePacked(serverId);
  writer.WriteString(carId);
  writer.WritePacked(baseCarId);
  writer.WritePacked(carLevel);
  writer.WriteBool(isAlive);
  writer.WritePacked(boostCharges);
  writer.WriteFloat(boostUnits);
  // The two flags go out packed like the numbers, unlike isAlive, and Deserialize reads them back
  // with ReadPacked accordingly.
  writer.WritePacked(boostActive);
  writer.WritePacked(abilityActive);
  WriteIdentity(writer, networkIdentityCar);
  writer.WriteVector(position);
  writer.WriteQuaternion(rotation);
  // The road position is written out member by member here, so a member added to the struct also
  // needs a line here, in Deserialize and in both conversions.
  writer.WritePacked(roadPosition.segmentId);
  writer.WritePacked(roadPosition.laneIndex);
  writer.WriteFloat(roadPosition.laneInterpolator);
  writer.WriteFloat(roadPosition.splineParameter);
  writer.WritePacked(roadPosition.laneIndexDesired);
  writer.WriteVector(roadPosition.targetPosition);
  writer.WriteVector(roadPosition.targetForward);
  writer.WriteFloats(bonuses);
  writer.WritePacked(channel);
  writer.WritePacked(tick);
}

// Assigns every field of the packet, so nothing from an earlier use of the same object remains.
void UPacketSpawnCar::Deserialize(MessageReader& reader) {
  ReadPacked(reader, serverId);
  carId = reader.ReadString();
  ReadPacked(reader, baseCarId);
  ReadPacked(reader, carLevel);
  isAlive = reader.ReadBool();
  ReadPacked(reader, boostCharges);
  boostUnits = reader.ReadFloat();
  ReadPacked(reader, boostActive);
  ReadPacked(reader, abilityActive);
  networkIdentityCar = ReadIdentity(reader);
  position = reader.ReadVector();
  rotation = reader.ReadQuaternion();
  ReadPacked(reader, roadPosition.segmentId);
  ReadPacked(reader, roadPosition.laneIndex);
  roadPosition.laneInterpolator = reader.ReadFloat();
  roadPosition.splineParameter = reader.ReadFloat();
  ReadPacked(reader, roadPosition.laneIndexDesired);
  roadPosition.targetPosition = reader.ReadVector();
  roadPosition.targetForward = reader.ReadVector();
  bonuses = reader.ReadFloats();
  ReadPacked(reader, channel);
  ReadPacked(reader, tick);
}

void UPacketSyncPlayerCar::Serialize(MessageWriter& writer) const {
  writer.WritePacked(serverId);
  WriteIdentity(writer, networkIdentityCar);
}

void UPacketSyncPlayerCar::Deserialize(MessageReader& reader) {
  ReadPacked(reader, serverId);
  networkIdentityCar = ReadIdentity(reader);
}

void UPacketCarReset::Serialize(MessageWriter& writer) const {
  writer.WritePacked(serverId);
  writer.WriteVector(position);
  writer.WriteQuaternion(rotation);
  // The lane follows the pose, and the reader has to consume the whole position and rotation to
  // reach it.
  writer.WritePacked(laneIndex);
}

void UPacketCarReset::Deserialize(MessageReader& reader) {
  ReadPacked(reader, serverId);
  position = reader.ReadVector();
  rotation = reader.ReadQuaternion();
  ReadPacked(reader, laneIndex);
}

void UPacketCarDestructionEvent::Serialize(MessageWriter& writer) const {
  // Victim first. Both have the same type, so a different order in Deserialize would compile and
  // exchange the two roles.
  WriteIdentity(writer, victim);
  WriteIdentity(writer, attacker);
}

void UPacketCarDestructionEvent::Deserialize(MessageReader& reader) {
  victim = ReadIdentity(reader);
  attacker = ReadIdentity(reader);
}

}  // namespace zr
