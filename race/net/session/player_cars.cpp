/*
 * Links the records of the network players with the cars they drive, through each player's
 * carSync, which may be empty. Some methods search the players for the owner of a car, others send
 * or reset what belongs to that car, and the respawn calls go straight on to UNetworkCars.
 */
#include "race/car/controller/car_controller.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/packets/car_packets.h"
#include "race/net/session/players_state.h"
#include "race/net/session/race_network_link.h"

// Where the network players meet the cars on the network.
namespace zr {

players::UPlayerPtr UNetworkPlayers::GetPlayerByCar(const CarController& car) {
  return GetPlayerByGameObject(car.Object());
}

players::UPlayerPtr UNetworkPlayers::GetPlayerByGameObject(const SceneObject& car) {
  for (const UPlayerPtr& player : Players()) {
    const Ref<CarController> own = player->carSync ? player->carSync->GetCarController() : nullptr;
    // Compares addresses, so it has to be the very object of the car and not a part of it.
    if (own && &own->Object() == &car) return player;
  }
  return nullptr;
}

// Gives back the car sync and not the player, or an empty reference if no player's car has this
// id.
Ref<UNetworkCarSync> UNetworkPlayers::GetPlayerByCarSyncId(uint32_t netId) {
  for (const UPlayerPtr& player : Players())
    if (player->carSync && player->carSync->NetId() == netId) return player->carSync;
  return {};
}

void players::ResetCarProtocols() {
  for (const UPlayerPtr& player : UNetworkPlayers::Players())
    if (player->carSync) player->carSync->Protocol().ResetData();
}

void players::SendServerCarSync(const UPlayer& src, const UPlayer& dst) {
  UNetworkCars::SendServerCarSync(src, dst.connectionId);
}

void UNetworkPlayers::SendSyncPlayerCar(const UPlayer& src) {
  // Tells a client which networked car is its own. Until it is ready and has a car, nothing is
  // sent.
  if (!src.IsConnectionReady() || !src.carSync) return;
  auto& packet = UNetworkPacket::Call<UPacketSyncPlayerCar>();
  packet.serverId = src.serverId;
  packet.networkIdentityCar = src.carSync->NetIdentity();
  packet.SendToClient(src.connectionId);
}

void RaceNetworkLink::ServerOpponentRespawn(Participant& participant) {
  UNetworkCars::Instance()->ServerOpponentRespawn(participant);
}

void RaceNetworkLink::ServerUpdateCarRespawn(Participant& participant) {
  UNetworkCars::Instance()->ServerUpdateCarRespawn(participant);
}

}  // namespace zr
