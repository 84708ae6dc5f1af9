/*
 * Turns car states into the bytes of the network stream and back. WireFields resolves the
 * described fields of CarState once into a table of offsets and functions, and full states and
 * deltas alike walk that table in its order. The Write, Read and Differ overloads define how a
 * type travels and when it counts as changed, so a new type needs all three and a place in the
 * list of types in WireFields. The smaller statist state does without the table and names its
 * members directly, in the same order for both directions.
 */
#include "race/net/codec/state_serializer.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "race/car/state/car_state.h"
#include "race/net/codec/network_stream.h"

namespace zr {
namespace {

using Segments = RoadPosition::Preferred;

// --- how each type of field travels ---

void Write(UNetworkWriter& writer, bool value) { writer.WriteBoolean(value); }
void Write(UNetworkWriter& writer, uint8_t value) { writer.WriteByte(value); }
void Write(UNetworkWriter& writer, uint16_t value) { writer.WriteUInt16(value); }
void Write(UNetworkWriter& writer, int32_t value) { writer.WriteInt32(value); }
void Write(UNetworkWriter& writer, float value) { writer.WriteFloat(value); }
void Write(UNetworkWriter& writer, const Vec3& value) { writer.WriteVector3(value); }
void Write(UNetworkWriter& writer, const Quat& value) { writer.WriteQuaternion(value); }
// The trailing return type removes this template for types without a Serialize(writer), so it does
// not compete for the others.
template <class Filter>
auto Write(UNetworkWriter& writer, const Filter& value) -> decltype(value.Serialize(writer)) {
  value.Serialize(writer);
}

void Read(UNetworkReader& reader, bool& value) { value = reader.ReadBoolean(); }
void Read(UNetworkReader& reader, uint8_t& value) { value = reader.ReadByte(); }
void Read(UNetworkReader& reader, uint16_t& value) { value = reader.ReadUInt16(); }
void Read(UNetworkReader& reader, int32_t& value) { value = reader.ReadInt32(); }
void Read(UNetworkReader& reader, float& value) { value = reader.ReadFloat(); }
void Read(UNetworkReader& reader, Vec3& value) { value = reader.ReadVector3(); }
void Read(UNetworkReader& reader, Quat& value) { value = reader.ReadQuaternion(); }
template <class Filter>
auto Read(UNetworkReader& reader, Filter& value) -> decltype(value.Deserialize(reader)) {
  value.Deserialize(reader);
}

using zr::Differ;
// The fallback compares exactly and ignores the match; an overload that is no template wins over
// it when the arguments fit both equally well.
template <class T>
bool Differ(const T& a, const T& b, FloatMatch) {
  return a != b;
}
// This and the next overloads list the members whose change puts a filter into a delta. One
// differing member sends the whole filter.
bool Differ(const ExpFilter& a, const ExpFilter& b, FloatMatch match) {
  return Differ(a.t, b.t, match) || Differ(a.current, b.current, match) ||
         Differ(a.desired, b.desired, match) || Differ(a.prevDesired, b.prevDesired, match);
}

bool Differ(const ExpFilterLowFreq& a, const ExpFilterLowFreq& b, FloatMatch match) {
  return Differ(a.current, b.current, match) || Differ(a.desired, b.desired, match) ||
         Differ(a.lerpFactor, b.lerpFactor, match);
}

bool Differ(const ExpFilterLowFreqDirection& a, const ExpFilterLowFreqDirection& b, FloatMatch match) {
  return Differ(a.current, b.current, match) || Differ(a.desired, b.desired, match);
}

bool Differ(const ExpFilterLowFreqExternalForce& a, const ExpFilterLowFreqExternalForce& b,
            FloatMatch match) {
  return Differ(a.current, b.current, match) || Differ(a.lerpFactor, b.lerpFactor, match);
}

void Write(UNetworkWriter& writer, const JumpSimulation& jump) {
  writer.WriteBoolean(jump.active);
  // A jump that is not active costs one bit; an active one adds 4 + 3 * 12 = 40 bytes. Read has to
  // stop at the same point, and then leaves the other members as they were.
  if (!jump.active) return;
  writer.WriteFloat(jump.timeScale);
  for (const Vec3* part : {&jump.p0, &jump.v0, &jump.a}) writer.WriteVector3(*part);
}
void Read(UNetworkReader& reader, JumpSimulation& jump) {
  jump.active = reader.ReadBoolean();
  if (!jump.active) return;
  jump.timeScale = reader.ReadFloat();
  for (Vec3* part : {&jump.p0, &jump.v0, &jump.a}) *part = reader.ReadVector3();
}
bool Differ(const JumpSimulation& a, const JumpSimulation& b, FloatMatch match) {
  return a.DiffersFrom(b, match);
}

void Write(UNetworkWriter& writer, const CarTricksQueue& queue) {
  // The count goes first, as the reader needs it to know how many tricks follow. The queue takes
  // 20 bytes plus one for each trick, so 22 with two tricks.
  writer.WriteByte(static_cast<uint8_t>(queue.trickCount));
  for (int i = 0; i < queue.trickCount; ++i)
    writer.WriteByte(static_cast<uint8_t>(queue.tricks[static_cast<size_t>(i)]));
  writer.WriteByte(static_cast<uint8_t>(queue.currentTrick));
  for (float value : {queue.time, queue.duration, queue.startAngle, queue.targetAngle})
    writer.WriteFloat(value);
  writer.WriteByte(static_cast<uint8_t>(queue.numTricksPerformed));
  writer.WriteByte(static_cast<uint8_t>(queue.currentTrickIdx));
}
void Read(UNetworkReader& reader, CarTricksQueue& queue) {
  const int count = reader.ReadByte();
  // The count comes from the network, so it is checked before it is stored or used to index the
  // tricks.
  if (count > CarTricksQueue::maxCount) throw std::out_of_range("too many tricks in a car state");
  queue.trickCount = count;
  for (int i = 0; i < count; ++i)
    queue.tricks[static_cast<size_t>(i)] = static_cast<CarTrick>(reader.ReadByte());
  queue.currentTrick = static_cast<CarTrick>(reader.ReadByte());
  for (float* value : {&queue.time, &queue.duration, &queue.startAngle, &queue.targetAngle})
    *value = reader.ReadFloat();
  // The cast to int8_t brings the sign back: a byte of 255 becomes -1.
  queue.numTricksPerformed = static_cast<int8_t>(reader.ReadByte());
  queue.currentTrickIdx = static_cast<int8_t>(reader.ReadByte());
}
bool Differ(const CarTricksQueue& a, const CarTricksQueue& b, FloatMatch match) {
  return a.DiffersFrom(b, match);
}

// One word. A delta takes the base's for empty: what it leaves out is no segment.
void Write(UNetworkWriter& writer, const Segments& segments) {
  // The first id takes the lowest byte: ids 5 and 9 give 0x0905. A zero byte is read as no entry,
  // so only ids other than 0 survive the trip.
  uint32_t word = 0;
  for (size_t i = 0; i < segments.count; ++i) word |= uint32_t{segments.ids[i]} << (8 * i);
  writer.WriteUInt32(word);
}
void Read(UNetworkReader& reader, Segments& segments) {
  segments = {};
  for (uint32_t word = reader.ReadUInt32(); word != 0; word >>= 8)
    if (const auto id = static_cast<uint8_t>(word)) segments.ids[segments.count++] = id;
}
// The base is ignored on purpose of the format: segments equal to the base's are still sent, and
// only an empty list is left out.
bool Differ(const Segments&, const Segments& segments, FloatMatch) { return segments.count > 0; }

// --- the fields of a state ---

struct WireField {
  uint32_t offset;  // in CarState
  // The functions cast the untyped pointers back to the type that Resolve matched, so they may
  // only be given the member at this offset.
  void (*write)(UNetworkWriter& writer, const void* value);
  void (*read)(UNetworkReader& reader, void* value);
  bool (*differ)(const void* a, const void* b, FloatMatch match);
};

template <class T>
bool Resolve(const CarStateField& field, WireField& wire) {
  // Each enum has a type descriptor of its own, so enums are recognised by their kind. They travel
  // as uint8_t, which touches just the one byte at the offset.
  const bool isEnum = field.type->kind == ValueKind::Enum && std::is_same_v<T, uint8_t>;
  if (field.type != &ValueTypeOf<T>::value && !isEnum) return false;
  wire = {field.offset,
          [](UNetworkWriter& writer, const void* value) { Write(writer, *static_cast<const T*>(value)); },
          [](UNetworkReader& reader, void* value) { Read(reader, *static_cast<T*>(value)); },
          [](const void* a, const void* b, FloatMatch match) {
            return Differ(*static_cast<const T*>(a), *static_cast<const T*>(b), match);
          }};
  return true;
}

template <class... Types>
WireField ResolveAs(const CarStateField& field) {
  WireField wire{};
  // The fold stops at the first type that matches. A field that matches none throws while the
  // table is built, before any byte of the state is written or read.
  if (!(Resolve<Types>(field, wire) || ...))
    throw std::logic_error("no way to send " + std::string(field.path));
  return wire;
}

const std::vector<WireField>& WireFields() {
  // Built on the first call and kept. The order of CarStateWireFields is the order on the wire, so
  // both ends need the same list.
  static const auto fields = [] {
    std::vector<WireField> resolved;
    for (const CarStateField& field : CarStateWireFields())
      resolved.push_back(ResolveAs<bool, uint8_t, uint16_t, int32_t, float, Vec3, Quat, ExpFilter,
                                   ExpFilterLowFreq, ExpFilterLowFreqDirection, ExpFilterLowFreqExternalForce,
                                   JumpSimulation, CarTricksQueue, Segments>(field));
    return resolved;
  }();
  return fields;
}

const std::byte* Bytes(const CarState& state) { return reinterpret_cast<const std::byte*>(&state); }

// Gives a single member the Serialize(writer) that WriteNetSerialized expects, so that even a
// filter of several values counts as one field. It holds references and is meant to live only for
// that call.
struct FieldOfState {
  const WireField& field;
  const CarState& state;
  void Serialize(UNetworkWriter& writer) const { field.write(writer, Bytes(state) + field.offset); }
};

// In the order in which they travel.
template <class Position, class Function>
void ForEachRoadField(Position& position, Function function) {
  // One list serves both directions: SerializeStatist passes a const position and
  // DeserializeStatist a mutable one, so the two orders cannot drift apart.
  function(position.isInsideCrossroad);
  function(position.segmentId);
  function(position.laneIndex);
  function(position.laneInterpolator);
  function(position.splineParameter);
  function(position.laneIndexDesired);
  function(position.desiredCrossSegmentId);
  function(position.targetPosition);
  function(position.targetForward);
  function(position.preferredSegmentIds);
}

}  // namespace

void StateSerializer::Serialize(const CarState& state, UNetworkWriter& writer) {
  // No field is passed as skipped, so even a writer in delta form marks all of them as present.
  for (const WireField& field : WireFields()) writer.WriteNetSerialized(FieldOfState{field, state});
}

void StateSerializer::SerializeDelta(const CarState& base, const CarState& state, UNetworkWriter& writer,
                                     FloatMatch match) {
  for (const WireField& field : WireFields()) {
    // The base has to be the first argument, since the overload for segments looks only at the
    // second.
    const bool isPresent = field.differ(Bytes(base) + field.offset, Bytes(state) + field.offset, match);
    // A field that is left out still writes its 0 bit, which keeps the later bits in step with the
    // fields.
    writer.WriteNetSerialized(FieldOfState{field, state}, !isPresent);
  }
}

void StateSerializer::Deserialize(CarState& state, UNetworkReader& reader) {
  // This has to come before the loop: a delta without segments means an empty list, and otherwise
  // those of the base would remain.
  state.physics.roadPosition.preferredSegmentIds = {};
  auto* bytes = reinterpret_cast<std::byte*>(&state);
  // Asking consumes a bit in a delta, so it happens exactly once for each field. A skipped field
  // keeps what the state already held, hence the copy of the base.
  for (const WireField& field : WireFields())
    if (!reader.NextFieldIsSkipped()) field.read(reader, bytes + field.offset);
  // From here on values are derived from the fields just read, so these steps have to follow the
  // loop.
  state.PostDeserialize();
  // Every drift but the skid of a launch slows the car.
  state.drift.applyStartupSkidding = state.drift.isDrifting && !state.drift.applyAccel;
}

void StateSerializer::DeserializeDelta(CarState& state, UNetworkReader& reader) {
  // The first bit of the data tells the reader which form it has, so both forms share one path.
  Deserialize(state, reader);
}

void StateSerializer::SerializeStatist(const StatistCarState& state, UNetworkWriter& writer) {
  writer.WriteInt32(state.tick);
  writer.WriteFloat(state.forwardSpeed);
  writer.WriteBoolean(state.isInTheAir);
  writer.WriteVector3(state.position);
  ForEachRoadField(state.roadPosition, [&](const auto& field) { Write(writer, field); });
}

void StateSerializer::DeserializeStatist(StatistCarState& state, UNetworkReader& reader) {
  state.tick = reader.ReadInt32();
  state.forwardSpeed = reader.ReadFloat();
  state.isInTheAir = reader.ReadBoolean();
  state.position = reader.ReadVector3();
  ForEachRoadField(state.roadPosition, [&](auto& field) { Read(reader, field); });
}

}  // namespace zr
