#pragma once

#include <vector>

#include "platform/core/life.h"
#include "platform/maths/maths.h"
#include "race/gameplay/damage/damage_types.h"

namespace zr {

class Collidable;

namespace schema {
struct UPacketDestructCar;
}

// Keeps destructions that are due in a later tick, so that the race server and its clients destroy the car in the same
// one. The server announces each when it is added or changed.
class DestructionPredictionManager {
 public:
  struct ServerPrediction {
    int tick = -1;  // of the server, in which the car dies
    Ref<Collidable> attacker, victim;
    Vec3 impulse, contact;
    DestructReason reason = DestructReason::None;
    DamageType type = DamageType::Default;
  };

  // Replaces a prediction for the same two cars that isn't due earlier.
  void ServerAddPrediction(const ServerPrediction& prediction);
  void RegisterOnClient(const schema::UPacketDestructCar& packet);
  void Process(int tick);  // carries out what is due

 private:
  struct ClientInstruction {
    int tick = 0;
    int serverId = -1, dealerServerId = -1;
    Vec3 point, impulse;
    DestructReason reason = DestructReason::None;  // as received: it may be no member
  };

  void ServerProcess(int tick);
  void ClientProcess(int tick);
  static void ClientDestructCar(const ClientInstruction& instruction);

  std::vector<ServerPrediction> _serverPredictions;
  std::vector<ClientInstruction> _clientInstructions;
};

}  // namespace zr
