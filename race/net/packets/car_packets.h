#pragma once

#include <string>
#include <vector>

#include "race/net/transport/u_packet.h"

namespace zr {

class NetworkIdentity;
struct RoadPosition;

// The server tells clients to create one player's car, or to create it again.
struct UPacketSpawnCar : UPacket {
  struct RoadPosition {
    int segmentId = 0, laneIndex = 0;
    float laneInterpolator = 0, splineParameter = 0;
    int laneIndexDesired = 0;
    Vec3 targetPosition, targetForward;

    static RoadPosition Convert(const zr::RoadPosition& from);
    void Convert(zr::RoadPosition& to) const;  // leaves its other fields alone
  };

  int serverId = 0;
  std::string carId;
  int16_t baseCarId = 0, carLevel = 0;
  bool isAlive = false;
  int boostCharges = 0;  // the server leaves this one and the next three at 0
  float boostUnits = 0;
  bool boostActive = false, abilityActive = false;
  Ref<NetworkIdentity> networkIdentityCar;  // of the car's sync object
  Vec3 position;
  Quat rotation;
  RoadPosition roadPosition;
  std::vector<float> bonuses;
  int channel = 0;  // of the sync object
  int tick = 0;     // the server tick in which it was sent

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
  void ClearReferences() override { networkIdentityCar = {}; }
};

// Binds a player to its car, on that player's client.
struct UPacketSyncPlayerCar : UPacket {
  int serverId = 0;
  Ref<NetworkIdentity> networkIdentityCar;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
  void ClearReferences() override { networkIdentityCar = {}; }
};

// Puts a player's car back on the road.
struct UPacketCarReset : UPacket {
  int serverId = 0;
  Vec3 position;
  Quat rotation;
  int laneIndex = 0;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
};

// Names the sync objects of a destroyed car and of the one that destroyed it.
struct UPacketCarDestructionEvent : UPacket {
  Ref<NetworkIdentity> victim, attacker;

  void Serialize(MessageWriter& writer) const override;
  void Deserialize(MessageReader& reader) override;
  void ClearReferences() override { victim = attacker = {}; }
};

}  // namespace zr
