/*
 * Writes the cars of a block as a count byte, then a four-byte id and a state for each, and reads
 * them back. PackStates serves both modes, and whole states are read through the delta path with
 * an empty base. Each state goes through a stream of its own laid over the rest of the block's
 * buffer, after which the outer cursor is moved past it.
 */
#include "race/net/blocks/car_states_packer.h"

#include "platform/core/log.h"
#include "race/net/blocks/states_with_ids.h"
#include "race/net/codec/network_stream.h"
#include "race/net/codec/state_serializer.h"

namespace zr {

namespace {

template <class Cursor>
auto Rest(const Cursor& cursor) {
  // A view of the same bytes and not a copy, so what the inner stream writes lands directly in the
  // block.
  return cursor.GetBuffer().subspan(cursor.GetBytePosition());
}

void PackStates(const StatesWithIds& states, const StatesWithIds* baseStates, MemoryWriter& writer) {
  writer.WriteUInt8(static_cast<uint8_t>(states.Count()));
  for (int i = 0; i < states.Count(); ++i) {
    writer.WriteUInt32(static_cast<uint32_t>(states.GetId(i)));
    UNetworkWriter stateWriter = UNetworkWriter::CreateCarStateWriter(Rest(writer), baseStates != nullptr);
    // A car that the base lacks is packed against the default state, and the reader's lookup by id
    // falls back in the same way.
    if (baseStates)
      StateSerializer::SerializeDelta(baseStates->GetStateForId(states.GetId(i)), states.GetState(i),
                                      stateWriter, FloatMatch::Bits);
    else
      StateSerializer::Serialize(states.GetState(i), stateWriter);
    // The outer writer doesn't notice what the inner stream wrote. Without the skip the next id
    // would overwrite this state.
    writer.SkipBytes(stateWriter.GetLength());
  }
}

}  // namespace

void CarStatesPacker::PackMultiStates(const StatesWithIds& states, MemoryWriter& writer) {
  PackStates(states, nullptr, writer);
}

void CarStatesPacker::PackMultiStatesWithDelta(const StatesWithIds& states, const StatesWithIds& baseStates,
                                               MemoryWriter& writer) {
  PackStates(states, &baseStates, writer);
}

// A whole state overwrites every field that travels, so it reads like a delta against any base.
void CarStatesPacker::UnpackMultiStates(StatesWithIds& holder, MemoryReader& reader) {
  UnpackMultiStatesWithDelta(holder, {}, reader);
}

void CarStatesPacker::UnpackMultiStatesWithDelta(StatesWithIds& holder, const StatesWithIds& baseStates,
                                                 MemoryReader& reader) {
  holder.Clear();
  const int count = reader.ReadUInt8();
  // Stopping at eight keeps Add from throwing: a block that claims nine cars yields its first
  // eight and an error in the log.
  for (int i = 0; i < std::min(count, StatesWithIds::MaxCarsNumber); ++i) {
    const auto id = static_cast<int32_t>(reader.ReadUInt32());
    UNetworkReader stateReader = UNetworkReader::CreateCarStateReader(Rest(reader));
    // Add stores a copy of the base state, and the delta then changes that copy in place, so the
    // base stays intact.
    StateSerializer::DeserializeDelta(holder.Add(id, baseStates.GetStateForId(id)), stateReader);
    if (!stateReader.AreAllFloatsFinite()) throw std::runtime_error("a car state holds an impossible number");
    reader.SkipBytes(stateReader.GetLength());
  }
  if (count > StatesWithIds::MaxCarsNumber)
    LogError("numCars in AllCars packet cannot be more than {0}!", StatesWithIds::MaxCarsNumber);
}

}  // namespace zr
