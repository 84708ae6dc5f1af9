/*
 * Turns car states into bytes and back, and keeps the pools that car records are drawn from. The
 * static writers fill the first shared buffer and return a view cut to the written length, so a
 * result must be used or copied before the next call. The compressing variants pack that view
 * straight into a vector of their own. Reading fills the caller's state first and checks its
 * numbers afterwards.
 */
#include "race/car/state/car_network.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "platform/core/world_state.h"
#include "race/net/blocks/data_packer.h"
#include "race/net/codec/network_stream.h"
#include "race/net/codec/state_serializer.h"

namespace zr {
namespace {

using StateBytes = std::array<uint8_t, 2048>;  // more than any state takes
// Two buffers, because StatesAreEqual needs both serialized states alive at once.
struct StateBuffers {
  StateBytes first, second;
};

StateBuffers& Buffers() { return WorldState<StateBuffers>(); }

// The returned view points into the caller's buffer and covers just the bytes written.
std::span<const uint8_t> SerializeTo(StateBytes& buffer, const CarState& state) {
  UNetworkWriter writer = UNetworkWriter::CreateCarStateWriter(buffer, false);
  StateSerializer::Serialize(state, writer);
  return std::span(buffer).first(writer.GetLength());
}

// A number that isn't finite would pass every later range check and end up in the physics.
void RequireFiniteFloats(const UNetworkReader& reader) {
  if (!reader.AreAllFloatsFinite()) throw std::out_of_range("a car state holds an impossible number");
}

}  // namespace

// AllocInput, FreeInput and their state twins go through these pointers without a check, so this
// has to run first.
void CarNetwork::LateInit() {
  _inputPool = std::make_unique<GenericPool<CarClientInput>>(inputPoolSize);
  _statePool = std::make_unique<GenericPool<CarState>>(statePoolSize);
}

std::span<const uint8_t> CarNetwork::Serialize(const CarState& state) {
  return SerializeTo(Buffers().first, state);
}

void CarNetwork::Deserialize(CarState& state, std::span<const uint8_t> bytes) {
  UNetworkReader reader = UNetworkReader::CreateCarStateReader(bytes);
  StateSerializer::Deserialize(state, reader);
  // The check asks the reader what it has read, so it comes last. When it throws, the state is
  // already overwritten and must be dropped.
  RequireFiniteFloats(reader);
}

std::span<const uint8_t> CarNetwork::DeltaSerialize(const CarState& base, const CarState& state) {
  UNetworkWriter writer = UNetworkWriter::CreateCarStateWriter(Buffers().first, true);
  StateSerializer::SerializeDelta(base, state, writer, FloatMatch::Close);
  return std::span(Buffers().first).first(writer.GetLength());
}

// Copying the base first gives the fields that the delta leaves out their values. The base must
// equal the sender's.
void CarNetwork::DeltaDeserialize(const CarState& base, CarState& state, std::span<const uint8_t> bytes) {
  state.CopyFrom(base);
  Deserialize(state, bytes);
}

std::vector<uint8_t> CarNetwork::SerializeAndCompress(const CarState& state) {
  return DataPacker::Pack(Serialize(state));
}

std::vector<uint8_t> CarNetwork::DeltaSerializeAndCompress(const CarState& base, const CarState& state) {
  return DataPacker::Pack(DeltaSerialize(base, state));
}

std::span<const uint8_t> CarNetwork::SerializeStatistState(const StatistCarState& state) {
  UNetworkWriter writer = UNetworkWriter::CreateStatistStateWriter(Buffers().first);
  StateSerializer::SerializeStatist(state, writer);
  return std::span(Buffers().first).first(writer.GetLength());
}

void CarNetwork::DeserializeStatistState(StatistCarState& state, std::span<const uint8_t> bytes) {
  UNetworkReader reader = UNetworkReader::CreateStatistStateReader(bytes);
  StateSerializer::DeserializeStatist(state, reader);
  RequireFiniteFloats(reader);
}

// Compares serialized bytes, so a difference in a local field doesn't count. It overwrites the
// first buffer, ending views from earlier calls. With one state missing the result is false.
bool CarNetwork::StatesAreEqual(const CarState* a, const CarState* b) {
  if (!a || !b) return a == b;
  return std::ranges::equal(SerializeTo(Buffers().first, *a), SerializeTo(Buffers().second, *b));
}

void CarNetwork::Describe(FieldTable& table) {
  table.Field("inputPoolSize", &CarNetwork::inputPoolSize).Field("statePoolSize", &CarNetwork::statePoolSize);
}
template struct Registered<CarNetwork>;

}  // namespace zr
