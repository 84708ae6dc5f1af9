#pragma once

#include <string>
#include <vector>

#include "race/car/state/car_state.h"
#include "race/net/transport/u_packet.h"

namespace zr {

class CarController;

// One whole state of a car with a label, for the sync debuggers.
struct UDebugServerStatePacket : UPacket {
  CarState state;
  std::string id;

  // From the server; to all clients for a negative connection id.
  static void Send(const CarState& state, int tick, std::string_view id, int connectionId);
  void ApplyForCar(Ref<CarController> car) const;  // hands it to the car's debugger, if it has one

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
};

// A client's record of one re-simulation.
struct UPacketDebugSimulationFrame : UPacket {
  int baseTick = 0;
  uint8_t simulationIndex = 0;
  std::vector<uint8_t> buffer;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
};

// A developer's command. The race server reads it and does nothing.
struct UPacketServerCheat : UPacket {
  enum class CheatType { None, DestroyBots, MakePlayerFinish };

  CheatType cheatType = CheatType::None;
  int iValue0 = 0, iValue1 = 0, iValue2 = 0;
  float fValue0 = 0, fValue1 = 0, fValue2 = 0;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
};

}  // namespace zr
