/*
 * Chooses the base that blocks of car states are encoded against, so that server and clients use
 * the same one. The server keeps the blocks it sent in a window that starts at a key index, and
 * clients answer with a bit mask of those they hold. Once all known connections share a block, the
 * server makes it the new base and starts a new window there. A client follows by looking up the
 * named base among the blocks it has received, so both sides must store each block after handling
 * it.
 */
#include "race/net/blocks/base_state_processor.h"

#include <bit>

#include "platform/core/log.h"

namespace zr {

const StatesWithIds* StatesBufferMultiCars::GetStates(uint16_t index) const {
  // A frame counts only while its bit is set; otherwise it may hold states from an earlier window.
  return Reaches(index) && _bitMask >> Offset(index) & 1 ? &_frames[Offset(index)] : nullptr;
}

void StatesBufferMultiCars::SetStates(uint16_t index, const StatesWithIds& states) {
  // The key block is not stored this way, so a block that opens a window gets no bit and cannot be
  // picked as a base from it.
  if (index == _keyStateIndex || !Reaches(index)) return;
  _bitMask |= 1u << Offset(index);
  _frames[Offset(index)].CopyFrom(states);
}

void StatesBufferMultiCars::SetKeyStates(uint16_t index, const StatesWithIds& states) {
  if (index != _keyStateIndex) _frames[0].CopyFrom(states);
  SetKeyIndex(index);
}

void StatesBufferMultiCars::SetKeyIndex(uint16_t index) {
  // Bits count from the key, so they mean nothing once it moves. Setting the same key again keeps
  // them.
  if (std::exchange(_keyStateIndex, index) != index) _bitMask = 0;
}

void ConnectionStatesFlags::SetStatesFlags(int id, uint32_t bitMask) {
  // True only when the id was inserted, so later acks of a known connection just replace its mask.
  if (!_activeMap.insert_or_assign(id, bitMask).second) return;
  LogInfo("<b>--- New connection added: id = {0}</b>", id);
  _newConnectionAdded = true;
}

void ConnectionStatesFlags::ClearBitMasks() {
  // The ids stay with empty masks, so nothing is common until each connection has acknowledged the
  // new window.
  for (auto& [id, bitMask] : _activeMap) bitMask = 0;
}

uint32_t ConnectionStatesFlags::CalculateCommonMask() const {
  // Without connections the answer is 0, not all ones, or any block would seem to be held by
  // everybody. Masks 1110 and 0110 give 0110.
  uint32_t common = _activeMap.empty() ? 0 : ~0u;
  for (const auto& [id, bitMask] : _activeMap) common &= bitMask;
  return common;
}

int ConnectionStatesFlags::GetMaxCommonBit() const {
  constexpr int lowestBase = 2;
  // The highest set bit is the newest shared block: 1011 gives 3. An empty mask gives 31 - 32 =
  // -1, and bits 0 and 1 are too low to be worth a change, so both cases return -1.
  const int highest = 31 - std::countl_zero(CalculateCommonMask());
  return highest >= lowestBase ? highest : -1;
}

void BaseStateProcessorMultiCars::Reset() {
  _baseStatesBuffer.Init();
  _connectionsFlags.Reset();
  SetBaseState(0, {});
}

void BaseStateProcessorMultiCars::SetBaseState(uint16_t index, const StatesWithIds& states) {
  // The copy comes first because the states may lie in the buffer itself, whose first frame is
  // overwritten below.
  _baseStates.CopyFrom(states);
  _baseStatesIndex = index;
  _baseStatesBuffer.SetKeyStates(index, _baseStates);
  _connectionsFlags.ClearBitMasks();
}

DeltaMultiStatesInfo BaseStateProcessorMultiCars::Server_GetBaseStates(uint16_t serializationIndex) {
  // A newcomer holds none of the earlier blocks, so everybody goes back to the empty base, index
  // 0.
  if (_connectionsFlags.NewConnectionAdded()) SetBaseState(0, {});
  TryToChangeBaseState(serializationIndex);
  return {_baseStates, serializationIndex, _baseStatesIndex, _baseStatesBuffer.KeyStateIndex()};
}

// Without a block that everybody holds the base stays, and the window moves on once it is full.
void BaseStateProcessorMultiCars::TryToChangeBaseState(uint16_t serializationIndex) {
  const int bit = _connectionsFlags.GetMaxCommonBit();
  // Key 40 and bit 3 give block 43. The cast wraps as the indices do: 65534 and bit 2 give 0,
  // which is refused below because 0 stands for the empty base. With bit -1 the result is not
  // used.
  const auto common = static_cast<uint16_t>(_baseStatesBuffer.KeyStateIndex() + bit);
  if (const StatesWithIds* states = bit >= 0 && common != 0 ? _baseStatesBuffer.GetStates(common) : nullptr)
    return SetBaseState(common, *states);
  if (_baseStatesBuffer.Reaches(serializationIndex)) return;
  // Only the window moves; the base keeps its index, which is why the two are sent separately.
  _baseStatesBuffer.SetKeyIndex(serializationIndex);
  _connectionsFlags.ClearBitMasks();
}

void BaseStateProcessorMultiCars::Server_PostSerialize(const StatesWithIds& states,
                                                       uint16_t serializationIndex) {
  _baseStatesBuffer.SetStates(serializationIndex, states);
}

void BaseStateProcessorMultiCars::Server_ApplyStateAck(const Ack& ack, int connectionId) {
  // An ack for an earlier key is dropped, as its bits would point at the wrong blocks: bit 3 is 43
  // from key 40 but 53 from key 50.
  if (ack.keyIndex == _baseStatesBuffer.KeyStateIndex())
    _connectionsFlags.SetStatesFlags(connectionId, ack.flags);
}

bool BaseStateProcessorMultiCars::Client_PreDeserialize(uint16_t baseIndex) {
  if (baseIndex == _baseStatesIndex) return true;
  // The empty base needs no earlier block, so a client can always start over from it.
  if (baseIndex == 0) {
    Reset();
    return true;
  }
  const StatesWithIds* states = _baseStatesBuffer.GetStates(baseIndex);
  if (states) SetBaseState(baseIndex, *states);
  // False means that the base is not held here; the current one is left as it was.
  return states != nullptr;
}

BaseStateProcessorMultiCars::Ack BaseStateProcessorMultiCars::Client_PostDeserialize(
    uint16_t serializationIndex, uint16_t keyIndex, const StatesWithIds& states) {
  // The key goes first, since a change of key clears the mask and would wipe out the bit of the
  // block just received.
  _baseStatesBuffer.SetKeyIndex(keyIndex);
  _baseStatesBuffer.SetStates(serializationIndex, states);
  return {serializationIndex, keyIndex, _baseStatesBuffer.BitMask()};
}

}  // namespace zr
