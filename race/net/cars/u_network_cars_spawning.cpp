/*
 * The server ties each racer's car to a sync object and announces the pair in a spawn message, and
 * clients build, move and remove their own copies from such messages. A client's respawn runs from
 * RequestSpawnCar through OnRequestSpawnCar, SetupServerCarSync and SendServerCarSync back to
 * OnClientSpawnCar, where TakeOverOurCar allows the next request. The player's carSync is the link
 * that both sides keep: it is set when a car is announced and emptied when the car goes. An old
 * car must therefore be destroyed before its successor's sync object is stored.
 */
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_utils.h"
#include "race/car/physics/car_physics.h"
#include "race/car/state/car_persistent_state.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/blocks/state_check.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/packets/car_packets.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_packet.h"
#include "race/net/u_network.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/upward/race_hud.h"
#include "schema/types/packets.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

// How cars come into an online race and leave it.
namespace zr {

namespace {

// The road position is converted back to its game form before the check, because that is the form
// the car will use. An empty list of bonuses passes.
bool NamesAUsableCar(const UPacketSpawnCar& packet) {
  RoadPosition road;
  packet.roadPosition.Convert(road);
  return packet.networkIdentityCar && packet.networkIdentityCar->Get<UNetworkCarSync>() &&
         IsUsablePose(packet.position, packet.rotation) && IsUsable(road) &&
         std::ranges::all_of(packet.bonuses, [](float value) { return std::isfinite(value); });
}

}  // namespace

// --- the race server ---

void UNetworkCars::ListenForSpawnsOnServer() {
  UNetworkPacket::AddListenThrift<schema::UPacketRequestSpawnCar>(
      UPacket::Side::Server, this, std::bind_front(&UNetworkCars::OnRequestSpawnCar, this));
}

// The opponent has to be registered first, since ServerUpdateCarRespawn looks the player up by
// participant id and gives up if there is none.
void UNetworkCars::ServerOpponentRespawn(Participant& participant) {
  UNetworkPlayers::AddOpponent(participant);
  ServerUpdateCarRespawn(participant);
}

// The participant must already have its new car. The profile is stored before the sync object is
// set up, because SendServerCarSync reads the car's id from it. The spawn message goes out before
// the one that ties the player to the car, so a client can find the car by then.
void UNetworkCars::ServerUpdateCarRespawn(Participant& participant) {
  if (!UNetwork::IsServer()) return;
  const auto player = UNetworkPlayers::GetPlayerByParticipantId(participant.id);
  if (!player)
    return NetworkLog::Add("Can't update opponent car '{0}' for participant id: '{1}'!",
                           participant.currentCarName, participant.id);
  CarController& car = *participant.currentCarController;
  player->carProfile = car.CarProfile();
  SetupServerCarSync(*player, car);
  UNetworkPlayers::SendSyncPlayerCar(*player);
  NetworkLog::Add("Update opponent car: {0}, id: {1}, net id: {2}, channel: {3}", car.carBaseId,
                  player->serverId, player->carSync->NetId(), player->carSync->GetNetworkChannel());
}

// The car is bound before the object is returned, because SendServerCarSync gets the car back from
// the sync object and sends nothing without one.
Ref<UNetworkCarSync> UNetworkCars::InstantiateCarSync(CarController& car) const {
  const Ref<UNetworkCarSync> sync = UNetwork::InstantiateNet<UNetworkCarSync>(carSync);
  sync->SetCar(car, 0);
  return sync;
}

// Overwrites the player's carSync without destroying what was there, so OnServerDestroyCar must
// have run for an earlier car.
void UNetworkCars::SetupServerCarSync(UPlayer& player, CarController& car) {
  player.carSync = InstantiateCarSync(car);
  // OnServerDestructCar measures reports against this tick: with a respawn at 500, a wreck
  // reported for tick 480 belongs to the former car and is ignored.
  player.carSync->respawnTick = UNetwork::ServerTick();
  // The participant outlives its cars, so this runs again for each respawn. Removing the handler
  // first keeps it registered once, however many cars there have been.
  player.participant->onDestroyCar.Remove(this, &UNetworkCars::OnServerDestroyCar);
  player.participant->onDestroyCar.Add(this, &UNetworkCars::OnServerDestroyCar);
  car.SetSpeedAfterRespawn();
  SendServerCarSync(player, -1);
}

// A negative connection id addresses all clients, any other just that one, which can thus be told
// of a car that is already driving. Without a sync object that has a car, nothing is sent.
void UNetworkCars::SendServerCarSync(const UPlayer& player, int connectionId) {
  const Ref<CarController> car = player.carSync ? player.carSync->GetCarController() : nullptr;
  if (!UNetwork::IsServer() || !car) return;
  auto& packet = UNetworkPacket::Call<UPacketSpawnCar>();
  packet.serverId = player.serverId;
  // A car without a profile travels with an empty id and, below, level 0; its base id still says
  // which model to build.
  packet.carId = player.carProfile ? player.carProfile->id : std::string();
  // Base id and level travel in 16 bits with a sign, so neither may exceed 32767.
  packet.baseCarId = static_cast<int16_t>(car->carBaseId);
  packet.carLevel = static_cast<int16_t>(car->CarProfile() ? car->CarProfile()->Level() : 0);
  packet.isAlive = car->Destructible()->IsAlive();
  packet.networkIdentityCar = player.carSync->NetIdentity();
  packet.position = car->Physics().Rigidbody()->Position();
  packet.rotation = car->Physics().Rigidbody()->Rotation();
  packet.roadPosition = UPacketSpawnCar::RoadPosition::Convert(car->RoadState());
  const auto bonuses =
      car->PersistentState().bonuses.GetValues();  // the same on both sides, or the car would drift apart
  packet.bonuses.assign(bonuses.begin(), bonuses.end());
  packet.channel = player.carSync->GetNetworkChannel();
  packet.tick = UNetwork::ServerTick();
  if (connectionId < 0)
    packet.SendToAllClients();
  else
    packet.SendToClient(connectionId);
}

// The key must belong to the player on this connection, and the car must be found for that player.
// If either fails, the current car stays untouched, because nothing is destroyed before the check.
void UNetworkCars::OnRequestSpawnCar(const schema::UPacketRequestSpawnCar& request, int connectionId) {
  const auto player = UNetworkPlayers::GetPlayerByConnectionId(connectionId);
  const auto profileCar = player && player->secretKey == request.key
                              ? CarControllerUtils::FillProfileCar(*player, *request.carId)
                              : nullptr;
  if (!profileCar) return NetworkLog::Add("Can't respawn the requested car '{0}'!", *request.carId);
  player->carProfile = profileCar;
  // The old car goes first: its onDestroyCar handler destroys whatever sync object the player has,
  // and after SetupServerCarSync that would be the new one.
  player->participant->DestroyCar();
  SetupServerCarSync(
      *player, CarSpawnManager::Network::ServerRespawnCar(static_cast<CarSpawnPoint::Type>(*request.type),
                                                          *player->participant, profileCar, true));
  if (NetworkLog::Verbose())
    NetworkLog::Add("Respawn car: {0}, base: {1}, remoteId: {2}", *request.carId, profileCar->BaseId(),
                    player->remoteId);
}

// Runs through onDestroyCar, where SetupServerCarSync put it. Without a sync object there is
// nothing to take down and nothing is announced.
void UNetworkCars::OnServerDestroyCar(Participant& participant) {
  const auto player = UNetworkPlayers::GetPlayerByParticipantId(participant.id);
  if (!player || !player->carSync) return;
  // The exchange empties the player's field before the object is destroyed, so a repeated call
  // returns at the check above and no one finds a dying object through the player.
  UNetwork::Destroy(std::exchange(player->carSync, {})->Object());
  NetworkLog::Add("Server destroy car for '{0}'!", player->serverId);
  if (UNetwork::IsServer())
    UNetworkPacket::CallThrift(
        schema::UPacketDestroyCar{.serverId = player->serverId, .tick = UNetwork::ServerTick()})
        .SendToAllClients();
}

// Goes only to the racer concerned, whose client keeps the tick as the destructTick of its own
// player context.
void UNetworkCars::ServerSendRespawnBegin(const Participant& participant, int tick) {
  if (const auto player = UNetworkPlayers::GetPlayerByParticipantId(participant.id))
    UNetworkPacket::CallThrift(schema::UPacketBeginRespawn{.tick = tick}).SendToClient(player->connectionId);
}

void UNetworkCars::ResetCar(const Participant& participant, const Vec3& position, const Quat& rotation,
                            int laneIndex) {
  const auto player = UNetworkPlayers::GetPlayerByParticipantId(participant.id);
  if (!player) return;
  NetworkLog::Add("Reset car for id: {0}", player->serverId);
  auto& packet = UNetworkPacket::Call<UPacketCarReset>();
  packet.serverId = player->serverId;
  packet.position = position;
  packet.rotation = rotation;
  packet.laneIndex = laneIndex;
  packet.SendToAllClients();
}

// The message is made before the car is destroyed, so isAlive tells the state in which the car
// came in, and the player is sent the pit stop ahead of the destruction. A player without a
// profile counts as not alive. The car is destroyed even if no network player belongs to the
// participant.
void UNetworkCars::CallPitStop(Participant& participant, bool spawnInBlob) {
  if (const auto player = UNetworkPlayers::GetPlayerByParticipantId(participant.id))
    UNetworkPacket::CallThrift(
        schema::UPacketPitStop{.serverId = player->serverId,
                               .spawnInBlob = static_cast<int8_t>(spawnInBlob),
                               .isAlive = player->carProfile && player->carProfile->IsAlive()})
        .SendToClient(player->connectionId);
  participant.DestroyCar();
}

// --- a client ---

void UNetworkCars::ListenForSpawnsOnClient() {
  constexpr auto side = UPacket::Side::Client;
  UNetworkPacket::AddListen<UPacketSyncPlayerCar>(
      side, this, std::bind_front(&UNetworkCars::OnClientSyncPlayerCar, this));
  UNetworkPacket::AddListenThrift<schema::UPacketBeginRespawn>(
      side, this, [](const auto& packet, int) { PlayerContext::Player().destructTick = packet.tick; });
  // A host that is server too already has the real cars. The messages below build, destroy and
  // move cars, and would do it to those.
  if (UNetwork::IsServer()) return;

  UNetworkPacket::AddListen<UPacketSpawnCar>(side, this,
                                             std::bind_front(&UNetworkCars::OnClientSpawnCar, this));
  UNetworkPacket::AddListenThrift<schema::UPacketDestroyCar>(
      side, this, [](const auto& packet, int) { OnClientDestroyCar(packet.serverId); });
  // Both the racer and the pose are checked before anything moves; a message that fails is dropped
  // and the car stays where it is.
  UNetworkPacket::AddListen<UPacketCarReset>(side, this, [this](const auto& packet) {
    const Ref<Participant> participant = ParticipantByServerId(packet.serverId);
    if (!participant || !IsUsablePose(packet.position, packet.rotation)) return;
    NetworkLog::Add("Reset car for id: {0}", packet.serverId);
    Race::ResetClientCar(*participant, packet.position, packet.rotation);
  });
}

// One request at a time: the flag is raised once a request has gone out and lowered by
// TakeOverOurCar. A call that is turned down here leaves it alone, so it can be repeated. The
// local player must be known by now, as its key goes into the request.
void UNetworkCars::RequestSpawnCar(CarSpawnPoint::Type type, const std::string& carId) {
  const auto car = Profile::GetCarById(carId);
  if (!UNetwork::IsClient() || _isSpawningCar || !car) return;
  UNetworkPacket::CallThrift(schema::UPacketRequestSpawnCar{.key = UNetworkPlayers::LocalPlayer()->secretKey,
                                                            .type = static_cast<int8_t>(type),
                                                            .carId = carId})
      .SendAsClient();
  if (NetworkLog::Verbose()) NetworkLog::Add("Request respawn car: {0}, base: {1}", carId, car->BaseId());
  _isSpawningCar = true;
}

// The old car is removed only after the message has passed its checks, so a bad or repeated one
// leaves the racer with the car it has.
void UNetworkCars::OnClientSpawnCar(const UPacketSpawnCar& packet) {
  const auto player = UNetworkPlayers::GetPlayerByServerId(packet.serverId);
  if (!player)
    return NetworkLog::Add("Can't respawn car '{0}': player with serverId '{1}' NOT found!", packet.baseCarId,
                           packet.serverId);
  // A sync object serves one car, so one that has had its car was announced before.
  if (!NamesAUsableCar(packet) || packet.networkIdentityCar->Get<UNetworkCarSync>()->WasBound()) return;
  if (player->carSync) player->carSync->ResetCar();
  player->participant->DestroyCar();  // a racer never has two

  // The player's own car stays hidden until the first correction; another's would be seen to jump then.
  const bool isOurs = PlayerContext::IsPlayer(*player->participant);
  CarController& car = CarControllerUtils::SpawnCarOnClient(packet, *player, !isOurs);
  // Another racer's car is finished here. Going on would lower the flag of our own pending
  // request.
  if (!isOurs) return;
  TakeOverOurCar();
  CarControllerUtils::HideCarVisualOnRespawn(car);
}

// May come before or after the spawn message. Without a car yet, the sync object is taken on all
// the same, and OnClientSpawnCar does the rest; a car that is there must be the player's own.
void UNetworkCars::OnClientSyncPlayerCar(const UPacketSyncPlayerCar& packet) {
  const auto player = UNetworkPlayers::GetPlayerByServerId(packet.serverId);
  if (!player) return NetworkLog::Add("Can't set car for player '{0}'!", packet.serverId);
  const Ref<UNetworkCarSync> sync =
      packet.networkIdentityCar ? packet.networkIdentityCar->Get<UNetworkCarSync>() : nullptr;
  // The line-up has told this client who it is, and the spawn message which car that racer has.
  const Ref<CarController> car = sync ? sync->GetCarController() : nullptr;
  if (UNetwork::IsServer() || !sync || !PlayerContext::IsPlayer(*player->participant) ||
      (car && !car->IsPlayer()))
    return;
  player->carSync = sync;
  player->participant->isBot = false;
  // RequestSpawnCar takes the secret key from the local player set here.
  UNetworkPlayers::SetLocalPlayer(player);
  TakeOverOurCar();
  NetworkLog::Add("Set car '{0}' for '{1}', net id: {2}",
                  car ? std::string(ToText(car->carBaseId)) : "UnknownCar", packet.serverId, sync->NetId());
}

// Called from both the spawn and the sync message, whichever comes first, so it must bear being
// run twice for one car. The car is looked up afresh each time, and the HUD is left alone while
// there is none.
void UNetworkCars::TakeOverOurCar() {
  _isSpawningCar = false;
  CarSpawnManager::SetupOurPlayer();
  if (const Ref<CarController> car = PlayerContext::Car()) Upward<RaceHud>::Get().SetCollisionFxCar(*car);
}

// The transport may have removed the sync object before this message comes.
void UNetworkCars::OnClientDestroyCar(int serverId) {
  // The field is emptied whether or not the sync object still exists, and only an existing one is
  // reset. Once the racer's race has ended, the car itself stays in the scene.
  const auto player = UNetworkPlayers::GetPlayerByServerId(serverId);
  if (!player) return;
  NetworkLog::Add("Client destroy car for '{0}'!", serverId);
  if (const Ref<UNetworkCarSync> sync = std::exchange(player->carSync, {})) sync->ResetCar();
  if (!player->participant->isRaceEnded) player->participant->DestroyCar();
}

}  // namespace zr
