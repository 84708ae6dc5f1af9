/*
 * Builds a client's copy of a car that the race server announces and brings it in step with the
 * server. SpawnCarOnClient leads the packet through the profile record, the spawned car, its
 * network sync and its reset state, each step using what the ones before have made. A playable
 * driver's car then gets a server state from which the simulator can catch up. The remaining
 * functions choose the profile record and hide a respawned car, together with its error
 * compensation and the camera's movement.
 */
#include "race/car/controller/car_controller_utils.h"

#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/cars/car_network_error_compensator.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/cars/u_network_car_reconciliation.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/packets/car_packets.h"
#include "race/net/resim/network_simulator.h"
#include "race/net/transport/network_log.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/traffic/ambient/statist_drive_processor.h"
#include "race/upward/looks/car_visuals.h"
#include "race/upward/looks/race_cameras.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

// The car starts as the server has spawned it, some ticks ago.
void ApplySpawnState(CarController& car, const UPacketSpawnCar& packet, bool resimulateAtOnce) {
  // One copy serves twice: stamped with the client's present tick it becomes the car's state now,
  // and stamped with the server's tick it becomes the state to simulate from.
  CarState state = car.State();
  state.tick = UNetwork::ClientTick();
  packet.roadPosition.Convert(state.physics.roadPosition);
  // Only after the road position is converted and before the state is applied, so that both uses
  // of the copy carry the starting speed.
  CarController::SetSpeedAfterRespawn(car.Player(), state);
  car.UNetReconciliation().ApplyFullState(state, car);
  // A packet of tick 100 therefore describes the car as tick 101 begins.
  state.tick = packet.tick + 1;  // the server spawns cars after the step of its tick
  const Ref<CarSyncProtocolV2> protocol = UNetworkCars::GetCarProtocolByServerId(packet.serverId);
  // Without a protocol for this id the car keeps the state applied above and is not re-simulated.
  if (!protocol) return;
  NetworkSimulator::RemoveCarFromSimulation(*protocol);
  protocol->OnSpawn(NetworkSimulator::NewestState(packet.serverId, state));
  if (resimulateAtOnce) NetworkSimulator::UpdateSimulationNow(*protocol, protocol->LastServerState().tick);
}

// Switches three things that belong together: the visuals, the error compensation, which is off
// while the car is hidden, and the main camera, which stands still meanwhile. A car without a
// compensator is fine.
void SetHiddenForRespawn(CarController& car, bool isHidden) {
  Upward<CarVisuals>::Get().HideVisual(car, isHidden);
  if (const auto compensator = car.NetworkErrorCompensator()) compensator->SetEnabled(!isHidden);
  Upward<RaceCameras>::Get().FreezeMainCamera(isHidden);
}

}  // namespace

// The player must have a participant, and the packet's network identity must carry a
// UNetworkCarSync; both are used unchecked.
CarController& CarControllerUtils::SpawnCarOnClient(const UPacketSpawnCar& packet,
                                                    UNetworkPlayers::UPlayer& player, bool resimulateAtOnce) {
  Participant& driver = *player.participant;
  const auto baseId = static_cast<schema::CarBaseId>(packet.baseCarId);
  // Comes first because the spawn below takes the record, with its alive flag already set.
  player.carProfile = FillProfileCar(packet.serverId, baseId, packet.isAlive);
  CarController& car = CarSpawnManager::Network::ClientRespawnPlayer(driver, packet.position, packet.rotation,
                                                                     player.carProfile, packet.bonuses);
  // Spawning has put it in the middle of the road.
  car.Physics().Rigidbody()->SetPose(packet.position, packet.rotation);

  player.carSync = packet.networkIdentityCar->Get<UNetworkCarSync>();
  player.carSync->SetCar(car, packet.channel);
  player.carSync->respawnTick = packet.tick;
  player.carSync->SetServerStateReceived();  // the announcement is the first
  // Without attaching, since the packet's pose has just been set and a new look at the road could
  // turn the car.
  car.ResetState(false);
  car.Destructible()->ResetMaxHP(packet.isAlive ? 1 : 0);
  car.Destructible()->destructionModifier.isOneHitDestruction = driver.isNotPlayable;
  // An ambient car is driven from the road position and tick of the packet, so its processor needs
  // no further state to start.
  if (car.IsStatist())
    car.Physics().SetStatistDriveProcessor(std::make_shared<StatistDriveProcessor>(
        driver, packet.roadPosition.segmentId, packet.roadPosition.splineParameter,
        packet.roadPosition.laneInterpolator, packet.tick));
  // Cars of drivers that are not playable, and packets without a positive tick, skip the catching
  // up.
  if (!driver.isNotPlayable && packet.tick > 0) ApplySpawnState(car, packet, resimulateAtOnce);

  const auto text = [](const Vec3& at) { return Format("({0:F1}, {1:F1}, {2:F1})", at.x, at.y, at.z); };
  NetworkLog::Add(
      "Client respawn car '{0}' for '{1}' participant '{2}', net id: {3}, channel: {4}, position: {5}, attach pos: {6}, name: {7}",
      baseId, packet.serverId, driver.id, player.carSync->NetId(), packet.channel, text(packet.position),
      text(car.RoadState().targetPosition), car.Name());
  return car;
}

// The row is found by the id as text, 7 as "7". A car found there is the line-up's own record, not
// a copy: the alive flag is set on it and baseId is ignored. The base id counts only when the
// manager, the row or its car is absent.
std::shared_ptr<OwnedCar> CarControllerUtils::FillProfileCar(int serverId, schema::CarBaseId baseId,
                                                             bool isAlive) {
  const Ref<TeamCompetitionManager> lineUp = TeamCompetitionManager::Instance();
  const auto row = lineUp ? lineUp->GetTeamPlayerById(std::to_string(serverId)) : nullptr;
  const std::shared_ptr<OwnedCar> car =
      row && row->car ? row->car : CarSpawnManager::NewProfileCar(baseId, 0);
  car->SetAlive(isAlive);
  return car;
}

// The local player's car comes from his profile, anyone else's from the cars held for that player.
std::shared_ptr<OwnedCar> CarControllerUtils::FillProfileCar(const UNetworkPlayers::UPlayer& player,
                                                             std::string_view carId) {
  const std::shared_ptr<OwnedCar> car =
      PlayerContext::IsPlayer(*player.participant) ? Profile::GetCarById(carId) : player.GetCar(carId);
  if (car) car->SetAlive(car->IsAlive());  // so that the record carries the flag as set
  return car;
}

// Before the game has started this does nothing, so cars stay visible for the countdown. Showing
// has no such condition and undoes all three changes.
void CarControllerUtils::HideCarVisualOnRespawn(CarController& car) {
  if (RaceEndController::IsGameStarted()) SetHiddenForRespawn(car, true);
}

void CarControllerUtils::ShowCarVisualOnRespawn(CarController& car) { SetHiddenForRespawn(car, false); }

}  // namespace zr
