#include "race/car/controller/car_controller_utils.h"

#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/net/car_network_link.h"
#include "race/net/cars/car_network_error_compensator.h"
#include "race/net/network_simulator.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/traffic/ambient/statist_drive_processor.h"
#include "race/upward/car_visuals.h"
#include "race/upward/client_car_sync.h"
#include "race/upward/race_cameras.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

// The car starts as the server has spawned it, some ticks ago.
void ApplySpawnState(CarController& car, const CarControllerUtils::AnnouncedCar& announced,
                     bool resimulateAtOnce) {
  CarState state = car.State();
  state.physics.roadPosition = announced.roadPosition;
  CarController::SetSpeedAfterRespawn(car.Player(), state);
  ClientCarSync& sync = Upward<ClientCarSync>::Get();
  sync.ApplyFullState(car, state, UNetwork::ClientTick());

  CarSyncProtocolV2* protocol = NetworkLink().ProtocolOf(announced.serverId);
  if (!protocol) return;
  NetworkSimulator::RemoveCarFromSimulation(*protocol);
  sync.OnSpawn(car, state, announced.tick);
  if (resimulateAtOnce) NetworkSimulator::UpdateSimulationNow(*protocol, announced.tick);
}

void SetHiddenForRespawn(CarController& car, bool isHidden) {
  Upward<CarVisuals>::Get().HideVisual(car, isHidden);
  if (const auto compensator = car.NetworkErrorCompensator()) compensator->SetEnabled(!isHidden);
  Upward<RaceCameras>::Get().FreezeMainCamera(isHidden);
}

}  // namespace

CarController& CarControllerUtils::SpawnCarOnClient(const AnnouncedCar& announced, Participant& driver,
                                                    bool resimulateAtOnce) {
  CarController& car = CarSpawnManager::Network::ClientRespawnPlayer(
      driver, announced.position, announced.rotation,
      FillProfileCar(announced.serverId, announced.baseCarId, announced.isAlive), announced.bonuses);
  Upward<ClientCarSync>::Get().SetCar(car, announced.netId, announced.channel, announced.tick);
  car.ResetState(false);
  car.Destructible()->ResetMaxHP(announced.isAlive ? 1 : 0);
  car.Destructible()->destructionModifier.isOneHitDestruction = driver.isNotPlayable;
  if (car.IsStatist())
    car.Physics().SetStatistDriveProcessor(std::make_shared<StatistDriveProcessor>(
        driver, announced.roadPosition.segmentId, announced.roadPosition.splineParameter,
        announced.roadPosition.laneInterpolator, announced.tick));
  if (!driver.isNotPlayable && announced.tick > 0) ApplySpawnState(car, announced, resimulateAtOnce);

  const auto text = [](const Vec3& at) { return Format("({0:F1}, {1:F1}, {2:F1})", at.x, at.y, at.z); };
  LogInfo(
      "Client respawn car '{0}' for '{1}' participant '{2}', net id: {3}, channel: {4}, position: {5}, attach pos: {6}, name: {7}",
      announced.baseCarId, announced.serverId, driver.id, announced.netId, announced.channel,
      text(announced.position), text(car.RoadState().targetPosition), car.Name());
  return car;
}

std::shared_ptr<OwnedCar> CarControllerUtils::FillProfileCar(int serverId, schema::CarBaseId baseId,
                                                             bool isAlive) {
  const Ref<TeamCompetitionManager> lineUp = TeamCompetitionManager::Instance();
  const auto row = lineUp ? lineUp->GetTeamPlayerById(std::to_string(serverId)) : nullptr;
  const std::shared_ptr<OwnedCar> car =
      row && row->car ? row->car : CarSpawnManager::NewProfileCar(baseId, 0);
  car->SetAlive(isAlive);
  return car;
}

std::shared_ptr<OwnedCar> CarControllerUtils::FillProfileCar(const Participant& player,
                                                             std::string_view carId) {
  const std::shared_ptr<OwnedCar> car = PlayerContext::IsPlayer(player)
                                            ? Profile::GetCarById(carId)
                                            : Upward<ClientCarSync>::Get().GetCar(player, carId);
  if (car) car->SetAlive(car->IsAlive());  // so that the record carries the flag as set
  return car;
}

void CarControllerUtils::HideCarVisualOnRespawn(CarController& car) {
  if (RaceEndController::IsGameStarted()) SetHiddenForRespawn(car, true);
}

void CarControllerUtils::ShowCarVisualOnRespawn(CarController& car) { SetHiddenForRespawn(car, false); }

}  // namespace zr
