#pragma once

#include <memory>
#include <string_view>

#include "race/net/session/u_network_players.h"
#include "schema/enumerations/common.h"

namespace zr {

class CarController;
class OwnedCar;
struct UPacketSpawnCar;

// How a client of a race server makes the cars that the server announces.
struct CarControllerUtils {
  static CarController& SpawnCarOnClient(const UPacketSpawnCar& packet, UNetworkPlayers::UPlayer& player,
                                         bool resimulateAtOnce);

  // The car of the racer's row in the line-up, or a new one of the base id.
  static std::shared_ptr<OwnedCar> FillProfileCar(int serverId, schema::CarBaseId baseId, bool isAlive);
  // Null when unknown.
  static std::shared_ptr<OwnedCar> FillProfileCar(const UNetworkPlayers::UPlayer& player,
                                                  std::string_view carId);

  // The local car is hidden from its spawn until it is in step with the server.
  static void HideCarVisualOnRespawn(CarController& car);
  static void ShowCarVisualOnRespawn(CarController& car);
};

}  // namespace zr
