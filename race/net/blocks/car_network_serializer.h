#pragma once

#include <optional>
#include <span>
#include <vector>

#include "platform/core/notification.h"
#include "race/net/blocks/base_state_processor.h"

namespace zr {

// The states of all racing cars in deflated blocks, which the race server sends in every fifth tick and its clients accept
// in the order of the stamps. Races use whole states. A block doesn't say which mode it is in, so the delta mode needs both
// ends to be initialised for it.
class CarNetworkSerializer {
 public:
  static constexpr int allCarsSendPeriodInTicks = 5;

  Notification<const BaseStateProcessorMultiCars::Ack&> onAck;  // a client's answer to a delta block

  void Init(bool useDelta = false);

  // --- the race server ---
  bool IsTimeToSerialize() const;
  void Reset() { _statesToSerialize.Clear(); }
  void AddCarState(int playerId, const CarState& state);  // a ninth car is left out
  void SendAllCars();                                     // nothing without a car
  std::vector<std::vector<uint8_t>> PackAllCars();
  void ApplyStatesAck(int connectionId, const BaseStateProcessorMultiCars::Ack& ack) {
    _baseStateProcessor.Server_ApplyStateAck(ack, connectionId);
  }
  void OnClientDisconnected(int connectionId) { _baseStateProcessor.OnClientDisconnected(connectionId); }

  // --- a client ---
  // False, and the states stay as they were, for a block that is damaged or older than the last one.
  bool UnpackAllCars(uint16_t stamp, std::span<const uint8_t> data);
  const StatesWithIds& GetAllStates() const { return _deserializedStates; }

 private:
  // A whole block of so many cars fits into one datagram. A bad link would lose a larger one far more often. A delta needs
  // all the cars of its base.
  int CarsInBlock() const { return _useDelta ? StatesWithIds::MaxCarsNumber : 3; }
  std::vector<uint8_t> Pack(const StatesWithIds& states);
  std::optional<StatesWithIds> ReadBlock(uint16_t stamp, std::span<const uint8_t> block);

  bool _useDelta = false;
  BaseStateProcessorMultiCars _baseStateProcessor;

  StatesWithIds _statesToSerialize;
  int _lastAllCarsSendTick = 0;  // a server tick
  bool _hasLeftOutACar = false;
  uint16_t _serializationIndex = 1;  // of the last delta block
  int _physicsTickOfLastSerializationUpdate = 0;

  StatesWithIds _deserializedStates;
  std::optional<uint16_t> _lastAllStatesTick;  // the stamp of those
};

}  // namespace zr
