/*
 * Sends the states of the racing cars from the server in deflated blocks and reads them on a
 * client. On the server AddCarState gathers cars after a Reset, PackAllCars splits them into
 * blocks and SendAllCars stamps each and sends it. On a client UnpackAllCars refuses stamps that
 * are too old, lets ReadBlock decode and check the rest, and replaces the kept states only when
 * the whole block passes. In the delta mode _baseStateProcessor supplies the base on both ends,
 * and onAck carries the client's answers back.
 */
#include "race/net/blocks/car_network_serializer.h"

#include <array>

#include "platform/core/log.h"
#include "race/net/blocks/car_states_packer.h"
#include "race/net/blocks/data_packer.h"
#include "race/net/blocks/state_check.h"
#include "race/net/packets/state_packets.h"
#include "race/net/transport/u_network_packet.h"
#include "race/net/transport/u_statistic.h"
#include "race/net/u_network.h"

namespace zr {

void CarNetworkSerializer::Init(bool useDelta) {
  _useDelta = useDelta;
  // Without a last stamp the next block is taken whatever its stamp is.
  _lastAllStatesTick.reset();
  _lastAllCarsSendTick = 0;
  _baseStateProcessor.Init();
}

// --- the race server ---

bool CarNetworkSerializer::IsTimeToSerialize() const {
  // The first condition keeps a second call in the same tick from sending again. SendAllCars
  // records the tick only when it has a block to send.
  return UNetwork::ServerTick() != _lastAllCarsSendTick &&
         UNetwork::ServerTick() % allCarsSendPeriodInTicks == 0;
}

void CarNetworkSerializer::AddCarState(int playerId, const CarState& state) {
  // The flag stays set through Reset, so the warning comes once in the life of the serializer and
  // not in every send.
  if (_statesToSerialize.Count() < StatesWithIds::MaxCarsNumber)
    _statesToSerialize.Add(playerId, state);
  else if (!std::exchange(_hasLeftOutACar, true))
    LogWarning("The block of states has no room for the car of {0}: clients get no corrections for it",
               playerId);
}

std::vector<std::vector<uint8_t>> CarNetworkSerializer::PackAllCars() {
  std::vector<std::vector<uint8_t>> blocks;
  // Eight whole states give blocks of 3, 3 and 2 cars, while the delta mode puts all eight into
  // one.
  for (int first = 0; first < _statesToSerialize.Count(); first += CarsInBlock()) {
    StatesWithIds cars;
    for (int i = first; i < std::min(first + CarsInBlock(), _statesToSerialize.Count()); ++i)
      cars.Add(_statesToSerialize.GetId(i), _statesToSerialize.GetState(i));
    blocks.push_back(Pack(cars));
  }
  return blocks;
}

std::vector<uint8_t> CarNetworkSerializer::Pack(const StatesWithIds& states) {
  std::array<uint8_t, DataPacker::maxUnpackedSize> block;
  MemoryWriter writer(block);
  if (_useDelta) {
    const int tick = UNetwork::Ticks().fixedTicks;
    // The exchange returns the previous tick, so the index moves once per physics tick however
    // often it packs. It starts at 1, so the first block of a later tick is number 2.
    if (std::exchange(_physicsTickOfLastSerializationUpdate, tick) != tick) ++_serializationIndex;
    const DeltaMultiStatesInfo info = _baseStateProcessor.Server_GetBaseStates(_serializationIndex);
    // ReadBlock reads these three in the same order: the block's own number, its base, its key.
    for (const uint16_t index : {info.serializationIndex, info.baseStateIndex, info.keyIndex})
      writer.WriteUInt16(index);
    CarStatesPacker::PackMultiStatesWithDelta(states, info.states, writer);
    _baseStateProcessor.Server_PostSerialize(states, _serializationIndex);
  } else {
    CarStatesPacker::PackMultiStates(states, writer);
  }
  // Only the written part is deflated, since the rest of the array is uninitialised.
  return DataPacker::Pack(std::span(block).first(writer.GetBytePosition()));
}

void CarNetworkSerializer::SendAllCars() {
  // The blocks of one tick may overtake each other, so each has a channel of its own.
  int channel = UNetwork::carSyncChannel;
  for (std::vector<uint8_t>& block : PackAllCars()) {
    auto& packet = UNetworkPacket::Call<UPacketAllCarsState>();
    packet.stamp = static_cast<uint16_t>(UNetwork::ClientTick());
    packet.data = std::move(block);
    packet.SendToAllClientsByChannel(channel++);
    UNetworkStatistics::HandleSerialization(SerializationEntity::AllCar,
                                            static_cast<int>(packet.data.size()));
    _lastAllCarsSendTick = UNetwork::ServerTick();
  }
}

// --- a client ---

bool CarNetworkSerializer::UnpackAllCars(uint16_t stamp, std::span<const uint8_t> data) {
  // The signed 16-bit difference survives the wrap: stamp 0 after 65,531 gives 5 and is taken,
  // 65,531 after 0 gives -5 and is refused. Equal stamps pass because the blocks of one tick share
  // theirs.
  if (_lastAllStatesTick && static_cast<int16_t>(stamp - *_lastAllStatesTick) < 0) return false;
  std::optional<StatesWithIds> states;
  try {
    states = ReadBlock(stamp, DataPacker::Unpack(data));
  } catch (const std::exception& error) {
    LogInfo("A block of car states is dropped: {0}", error.what());
  }
  if (!states) return false;
  // Only an accepted block moves the stamp, so a refused one can't shut out those that follow.
  _lastAllStatesTick = stamp;
  _deserializedStates = std::move(*states);
  return true;
}

// Every state was captured in the step that sent the block, so it knows the whole tick of which the stamp has the low bits.
// A stamp that disagrees is damaged, and would shut out the blocks that follow.
std::optional<StatesWithIds> CarNetworkSerializer::ReadBlock(uint16_t stamp, std::span<const uint8_t> block) {
  MemoryReader reader(block);
  StatesWithIds states;
  uint16_t index = 0, keyIndex = 0;
  if (_useDelta) {
    index = reader.ReadUInt16();
    const uint16_t baseIndex = reader.ReadUInt16();
    keyIndex = reader.ReadUInt16();
    if (!_baseStateProcessor.Client_PreDeserialize(baseIndex)) {
      onAck.SafetyInvoke({index, keyIndex, 0});  // the server starts over for a client that is new to it
      return {};
    }
    CarStatesPacker::UnpackMultiStatesWithDelta(states, _baseStateProcessor.Client_GetBaseStates(), reader);
  } else {
    CarStatesPacker::UnpackMultiStates(states, reader);
  }

  // For an empty block GetState gives the default state, so the tick can be read before the count
  // is checked.
  const int serverTick = states.GetState(0).tick;
  if (states.Count() == 0 || !IsUsableTick(serverTick)) return {};
  states.SetTick(serverTick + UNetwork::ServerTickOffset());
  if (static_cast<uint16_t>(states.GetTick()) != stamp) return {};
  // One car with another tick or an unusable state refuses the whole block.
  for (int i = 0; i < states.Count(); ++i)
    if (states.GetState(i).tick != serverTick || !IsUsable(states.GetState(i))) return {};
  // This comes after all checks, so a refused block is neither acknowledged nor handed over as a
  // possible base.
  if (_useDelta) onAck.SafetyInvoke(_baseStateProcessor.Client_PostDeserialize(index, keyIndex, states));
  return states;
}

}  // namespace zr
