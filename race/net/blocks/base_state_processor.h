#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <utility>

#include "race/net/blocks/states_with_ids.h"

// What the delta mode of the state blocks needs: both ends number the blocks and keep a window of recent ones, clients
// acknowledge those that they hold, and the server takes the newest that all of them hold as the base of its deltas.
// Block numbers wrap at 65,536. Number 0 as a base means the default state for every car.
namespace zr {

// The blocks that follow a key block.
class StatesBufferMultiCars {
 public:
  static constexpr int MaxBufferSize = 32;

  void Init() { _bitMask = _keyStateIndex = 0; }
  const StatesWithIds* GetStates(uint16_t index) const;         // null when it isn't held
  void SetStates(uint16_t index, const StatesWithIds& states);  // nothing outside the window
  void SetKeyStates(uint16_t index, const StatesWithIds& states);
  void SetKeyIndex(uint16_t index);  // another key gives up all blocks
  bool Reaches(uint16_t index) const { return Offset(index) < MaxBufferSize; }

  uint16_t KeyStateIndex() const { return _keyStateIndex; }
  uint32_t BitMask() const { return _bitMask; }  // bit d: the block d after the key is held

 private:
  uint16_t Offset(uint16_t index) const { return static_cast<uint16_t>(index - _keyStateIndex); }

  uint16_t _keyStateIndex = 0;
  uint32_t _bitMask = 0;
  std::array<StatesWithIds, MaxBufferSize> _frames;
};

// The blocks of the window that each connection has acknowledged.
class ConnectionStatesFlags {
 public:
  void Reset() { _activeMap.clear(); }
  bool NewConnectionAdded() { return std::exchange(_newConnectionAdded, false); }  // since the last call
  void SetStatesFlags(int id, uint32_t bitMask);
  void RemoveStatesFlags(int id) { _activeMap.erase(id); }
  void ClearBitMasks();
  uint32_t CalculateCommonMask() const;
  int GetMaxCommonBit() const;  // 2..31, or -1

 private:
  std::map<int, uint32_t> _activeMap;  // by connection id
  bool _newConnectionAdded = false;
};

struct DeltaMultiStatesInfo {
  const StatesWithIds& states;  // the base
  uint16_t serializationIndex, baseStateIndex, keyIndex;
};

class BaseStateProcessorMultiCars {
 public:
  struct Ack {
    uint16_t stateIndex, keyIndex;
    uint32_t flags;
    bool operator==(const Ack&) const = default;
  };

  void Init() { Reset(); }
  void Reset();

  DeltaMultiStatesInfo Server_GetBaseStates(uint16_t serializationIndex);
  void Server_PostSerialize(const StatesWithIds& states, uint16_t serializationIndex);
  void Server_ApplyStateAck(const Ack& ack, int connectionId);
  void OnClientDisconnected(int connectionId) { _connectionsFlags.RemoveStatesFlags(connectionId); }

  bool Client_PreDeserialize(uint16_t baseIndex);  // false when this client doesn't hold that base
  const StatesWithIds& Client_GetBaseStates() const { return _baseStates; }
  // Gives what the server is to be told.
  Ack Client_PostDeserialize(uint16_t serializationIndex, uint16_t keyIndex, const StatesWithIds& states);

 private:
  void TryToChangeBaseState(uint16_t serializationIndex);
  void SetBaseState(uint16_t index, const StatesWithIds& states);

  ConnectionStatesFlags _connectionsFlags;
  StatesBufferMultiCars _baseStatesBuffer;
  StatesWithIds _baseStates;
  uint16_t _baseStatesIndex = 0;
};

}  // namespace zr
