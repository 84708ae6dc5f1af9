#pragma once

#include <optional>

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

class CarController;
class Participant;

namespace schema {
struct UPacketDespawnMine;
struct UPacketSpawnMine;
}  // namespace schema

// How mines get from the race server to its clients, answered by the race network. It also hands the packets that a
// client receives to MinesManager.
class MineNetwork {
 public:
  class Absent;
  virtual ~MineNetwork() = default;

  virtual std::optional<int> ServerIdOf(const CarController& car) const = 0;  // none without a network player
  virtual Ref<Participant> ParticipantByServerId(int serverId) const = 0;
  virtual void SendToAllClients(const schema::UPacketSpawnMine& packet) = 0;
  virtual void SendToAllClients(const schema::UPacketDespawnMine& packet) = 0;
};

class MineNetwork::Absent : public MineNetwork {
  std::optional<int> ServerIdOf(const CarController&) const override { return {}; }
  Ref<Participant> ParticipantByServerId(int) const override { return {}; }
  void SendToAllClients(const schema::UPacketSpawnMine&) override {}
  void SendToAllClients(const schema::UPacketDespawnMine&) override {}
};

}  // namespace zr
