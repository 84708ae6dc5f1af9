#pragma once

#include "race/net/codec/byte_stream.h"

namespace zr {

class StatesWithIds;

using MemoryWriter = ByteOutputStream;
using MemoryReader = ByteInputStream;

// The cars of a block: their number, then for each its id and its state, whole or as a delta against the state with the
// same id in a base. Reading damaged bytes throws, and leaves the holder half filled.
struct CarStatesPacker {
  static void PackMultiStates(const StatesWithIds& states, MemoryWriter& writer);
  static void PackMultiStatesWithDelta(const StatesWithIds& states, const StatesWithIds& baseStates,
                                       MemoryWriter& writer);
  static void UnpackMultiStates(StatesWithIds& holder, MemoryReader& reader);
  static void UnpackMultiStatesWithDelta(StatesWithIds& holder, const StatesWithIds& baseStates,
                                         MemoryReader& reader);
};

}  // namespace zr
