/*
 * Connects the network packets of a race with the sync objects of its cars. Init registers for the
 * start of either role, and the role then registers the packet handlers, which find a player's
 * sync object and hand the data to its protocol. In each tick a client updates its sync objects,
 * while a dedicated server takes inputs, updates the states and then sends them in one block. The
 * acks that clients return for such a block go back into the same serializer. Leaving is only
 * noted at first and carried out in OnFrame.
 */
#include "race/net/cars/u_network_cars.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/pickup_abilities/mines_manager.h"
#include "race/net/blocks/car_network_serializer.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/packets/debug_packets.h"
#include "race/net/packets/state_packets.h"
#include "race/net/packets/u_packet_input_pull.h"
#include "race/net/resim/network_simulator.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/upward/race_hud.h"
#include "schema/types/packets.h"

namespace zr {

namespace {

// Players without a sync object, or whose car is gone, are passed over, so the action may use the
// car unchecked.
template <class Action>
void ForEachSyncWithACar(Action action) {
  for (const UNetworkPlayers::UPlayerPtr& player : UNetworkPlayers::Players())
    if (player->carSync && player->carSync->GetCarController()) action(*player->carSync);
}

void SendStateAckToServer(const BaseStateProcessorMultiCars::Ack& ack) {
  const auto player = UNetworkPlayers::GetPlayerByParticipantId(PlayerContext::PlayerId());
  // A host needs no ack to itself, and before the local player is known there is no id to send.
  if (UNetwork::IsServer() || !player) return;
  auto& packet = UNetworkPacket::Call<UPacketStateAckServerId>();
  packet.serverId = player->serverId;
  packet.stateIndex = ack.stateIndex;
  packet.keyIndex = ack.keyIndex;
  packet.flags = ack.flags;
  packet.SendToServer();
}

}  // namespace

// Constructor and destructor stand here because the header only declares CarNetworkSerializer, and
// unique_ptr needs the complete type to delete it.
UNetworkCars::UNetworkCars() : _netSerializer(std::make_unique<CarNetworkSerializer>()) {}
UNetworkCars::~UNetworkCars() = default;

// The role has usually started before the race scene was loaded.
void UNetworkCars::Init() {
  SingletonDestructible::Init();
  Upward<BotInputs>::Offer(this);
  Upward<DestructionNetwork>::Offer(this);
  Upward<MineNetwork>::Offer(this);
  _netSerializer->onAck.Add(this, SendStateAckToServer);
  UNetwork::onStartServer.Add(this, &UNetworkCars::OnStartServer);
  UNetwork::onStartClient.Add(this, &UNetworkCars::OnStartClient);
  UNetwork::onDisconnectFromServer.Add(
      this, [this](int connectionId, bool) { _netSerializer->OnClientDisconnected(connectionId); });
  // The callbacks above only catch later starts, so a role that is already running is started by
  // hand. On a host both run.
  if (UNetwork::IsServer()) OnStartServer();
  if (UNetwork::IsClient()) OnStartClient();
}

// --- who is who ---

Ref<CarController> UNetworkCars::CarOf(const UNetworkPlayers::UPlayerPtr& player) {
  return player && player->carSync ? player->carSync->GetCarController() : nullptr;
}

Ref<UNetworkCarSync> UNetworkCars::SyncOf(int serverId) {
  // Doesn't check who sent the id, so handlers for packets from clients use SyncOfSender instead.
  const auto player = UNetworkPlayers::GetPlayerByServerId(serverId);
  return player ? player->carSync : nullptr;
}

Ref<UNetworkCarSync> UNetworkCars::SyncOfSender(int serverId, int connectionId) {
  // The player is looked up by connection and the id only compared, so a packet that names another
  // player's car finds nothing.
  const auto player = UNetworkPlayers::GetPlayerByConnectionId(connectionId);
  return player && player->serverId == serverId ? player->carSync : nullptr;
}

Ref<CarSyncProtocolV2> UNetworkCars::GetCarProtocolByServerId(int serverId) {
  const Ref<UNetworkCarSync> sync = SyncOf(serverId);
  // The cast gives null while the sync object holds another kind of protocol, such as the empty
  // one of a wreck.
  return sync ? dynamic_cast<CarSyncProtocolV2*>(&sync->Protocol()) : nullptr;
}

std::optional<int> UNetworkCars::ServerIdOf(const CarController& car) const { return car.ServerId(); }

Ref<Participant> UNetworkCars::ParticipantByServerId(int serverId) const {
  const auto player = UNetworkPlayers::GetPlayerByServerId(serverId);
  return player ? player->participant.get() : nullptr;
}

Ref<CarController> UNetworkCars::CarByServerId(int serverId) const {
  return CarOf(UNetworkPlayers::GetPlayerByServerId(serverId));
}

// --- what arrives ---

void UNetworkCars::OnStartServer() {
  constexpr auto side = UPacket::Side::Server;
  _netSerializer->Init();
  ListenForSpawnsOnServer();
  UNetworkPacket::AddListenThrift<schema::UPacketDestructCar>(
      side, this, std::bind_front(&UNetworkCars::OnServerDestructCar, this));
  // One input for one tick; the handler below takes a packet with several inputs. Both reach the
  // protocol only through SyncOfSender.
  UNetworkPacket::AddListenThrift<schema::UPacketInput>(side, this, [](const auto& input, int connectionId) {
    if (const auto sync = SyncOfSender(input.serverId, connectionId))
      sync->Protocol().ApplyInput(input.tick, static_cast<uint32_t>(*input.inputFlags));
  });
  UNetworkPacket::AddListen<UPacketInputPull>(side, this, [](const auto& pull) {
    if (const auto sync = SyncOfSender(pull.serverId, pull.ConnectionId()))
      sync->Protocol().ApplyInputPull(pull.inputs);
  });
  UNetworkPacket::AddListenThrift<schema::UPacketAccelerateMiniGame>(
      side, this, [](const auto& launch, int connectionId) {
        ApplyLaunchZone(SyncOfSender(launch.serverId, connectionId), launch);
      });
  // An ack names the car whose state arrived, which needn't be the sender's own. So the lookup
  // goes by sync object, and the connection is passed along to tell the clients apart.
  UNetworkPacket::AddListen<UPacketStateAck>(side, this, [](const auto& ack) {
    if (const auto sync = UNetwork::IsClient() ? nullptr : UNetworkPlayers::GetPlayerByCarSyncId(ack.netId))
      sync->Protocol().ApplyStateAck(ack.stateIndex, ack.keyIndex, ack.flags, ack.ConnectionId());
  });
  // This ack is for the block of all cars, so it goes to the serializer by connection and no car
  // is looked up.
  UNetworkPacket::AddListen<UPacketStateAckServerId>(side, this, [this](const auto& ack) {
    if (!UNetwork::IsClient())
      _netSerializer->ApplyStatesAck(ack.ConnectionId(), {ack.stateIndex, ack.keyIndex, ack.flags});
  });
  UNetworkPacket::AddListen<UDebugServerStatePacket>(side, this, [](const auto& packet) {
    packet.ApplyForCar(CarOf(UNetworkPlayers::GetPlayerByConnectionId(packet.ConnectionId())));
  });
}

void UNetworkCars::OnStartClient() {
  constexpr auto side = UPacket::Side::Client;
  _netSerializer->Init();
  ListenForSpawnsOnClient();
  // This comes from the server and may concern any car, so the id alone finds the sync object.
  UNetworkPacket::AddListenThrift<schema::UPacketAccelerateMiniGame>(
      side, this, [](const auto& launch, int) { ApplyLaunchZone(SyncOf(launch.serverId), launch); });
  UNetworkPacket::AddListen<UDebugServerStatePacket>(
      side, this, [](const auto& packet) { packet.ApplyForCar(PlayerContext::Car()); });
  UNetworkPacket::AddListen<UPacketAllCarsState>(side, this,
                                                 std::bind_front(&UNetworkCars::OnAllCarsState, this));
  if (UNetwork::IsServer()) return;  // a host has done all the rest itself

  UNetworkPacket::AddListenThrift<schema::UPacketDestructCar>(
      side, this, [this](const auto& packet, int) { OnClientDestructCar(packet); });
  UNetworkPacket::AddListenThrift<schema::UPacketInput>(side, this, [](const auto& input, int) {
    if (const auto sync = SyncOf(input.serverId))
      sync->Protocol().ApplyInput(input.tick, static_cast<uint32_t>(*input.inputFlags));
  });
  UNetworkPacket::AddListenThrift<schema::UPacketSpawnMine>(side, this, [](const auto& mine, int) {
    if (MinesManager::Instance()) MinesManager::Instance()->ProcessSpawnMinePacket(mine);
  });
  UNetworkPacket::AddListenThrift<schema::UPacketDespawnMine>(side, this, [](const auto& mine, int) {
    if (MinesManager::Instance()) MinesManager::Instance()->ProcessDespawnMinePacket(mine);
  });
}

void UNetworkCars::ApplyLaunchZone(Ref<UNetworkCarSync> sync,
                                   const schema::UPacketAccelerateMiniGame& packet) {
  const int zone = packet.zone;
  // The number comes from the network, so it is checked against the range of LaunchZone before the
  // cast. Anything below 0 or above Overrev is ignored.
  if (sync && sync->GetCarController() && zone >= 0 && zone <= static_cast<int>(LaunchZone::Overrev))
    sync->GetCarController()->SynchronizeAccelerateMiniGame(static_cast<LaunchZone>(zone));
}

void UNetworkCars::OnAllCarsState(const UPacketAllCarsState& packet) {
  // Marks every sync object, even one whose car isn't in this block, and does so before unpacking,
  // whatever that returns.
  for (const UNetworkPlayers::UPlayerPtr& player : UNetworkPlayers::Players())
    if (player->carSync) player->carSync->SetServerStateReceived();
  // The re-simulation hears of the block only if unpacking succeeds, and then gets the
  // serializer's whole set of states.
  if (_netSerializer->UnpackAllCars(packet.stamp, packet.data))
    NetworkSimulator::OnNewServerStates(_netSerializer->GetAllStates());
}

// --- what leaves ---

void UNetworkCars::SendInputToClients(const CarController& car, const CarClientInput& input) {
  const std::optional<int> serverId = car.ServerId();
  if (!UNetwork::IsServer() || !serverId) return;
  // The same input goes out twice, on the packet's usual channel and on inputChannel, so a
  // receiver can meet a tick more than once.
  const UPacket& packet = UNetworkPacket::CallThrift(schema::UPacketInput{
      .serverId = *serverId, .tick = input.tick, .inputFlags = static_cast<int32_t>(input.Encode())});
  packet.SendToAllClients();
  // A lost reliable message holds back all that follow it. For that long the others would steer this car by old inputs.
  packet.SendToAllClientsByChannel(UNetwork::inputChannel);
}

void UNetworkCars::SendLaunchZone(const CarController& car, LaunchZone zone) {
  const std::optional<int> serverId = car.ServerId();
  if (!serverId) return;
  const UPacket& packet = UNetworkPacket::CallThrift(
      schema::UPacketAccelerateMiniGame{.serverId = *serverId, .zone = static_cast<int>(zone)});
  // The zone travels from the driving client to the server, or from the server to the clients;
  // both ends receive it in ApplyLaunchZone.
  if (UNetwork::IsServer())
    packet.SendToAllClients();
  else
    packet.SendToServer();
}

void UNetworkCars::SendToAllClients(const schema::UPacketSpawnMine& packet) {
  UNetworkPacket::CallThrift(packet).SendToAllClients();
}

void UNetworkCars::SendToAllClients(const schema::UPacketDespawnMine& packet) {
  UNetworkPacket::CallThrift(packet).SendToAllClients();
}

// --- the physics step ---

void UNetworkCars::UpdateTick(float dt) {
  // A host counts as a client here and returns too, so the part below runs only on a server that
  // doesn't play itself.
  if (UNetwork::IsClient()) return ForEachSyncWithACar([dt](UNetworkCarSync& sync) { sync.UpdateData(dt); });
  if (!UNetwork::IsServer()) return;
  ForEachSyncWithACar([dt](UNetworkCarSync& sync) {
    // Inputs come first, so that the state made in this tick already contains them. This runs even
    // before the game starts, while UpdateServerData checks that for itself.
    sync.Protocol().UpdateServerInput();
    sync.UpdateServerData(dt);
  });
  // After the loop, so that the block holds the states of the same tick for all cars.
  SendAllCarsIfDue();
}

// Racers come first, in case there are more cars than a block takes.
void UNetworkCars::SendAllCarsIfDue() {
  if (!_netSerializer->IsTimeToSerialize()) return;
  // Empties the block of the last sending before cars are added again.
  _netSerializer->Reset();
  for (const bool isNotPlayable : {false, true})
    for (const UNetworkPlayers::UPlayerPtr& player : UNetworkPlayers::Players()) {
      if (!player->carSync || !player->carSync->CarIsValidAndRaceIsOn() ||
          player->participant->isNotPlayable != isNotPlayable)
        continue;
      // A protocol that has no state to offer yet returns null, and its car is left out of this
      // block.
      if (const CarState* state = player->carSync->Protocol().GetServerState())
        _netSerializer->AddCarState(player->serverId, *state);
    }
  _netSerializer->SendAllCars();
}

// --- leaving, and the time in the background ---

void UNetworkCars::LeaveRace(std::string_view reason) {
  // Only the first call before the next OnFrame logs its reason. The connection is left alone
  // here, because the caller may still be in the middle of a step that uses it.
  if (!std::exchange(_isLeaving, true)) NetworkLog::Add("{0}", reason);
}

void UNetworkCars::OnFrame() {
  constexpr float longestHitch = 1;  // real seconds
  // A frame longer than a second counts as time in the background. Loading a scene can take as
  // long, so it is excluded.
  if (Time::RealDelta() > longestHitch && UNetwork::IsPureClient() && UNetwork::IsConnected() &&
      LoadingSceneManager::IsLoaded())
    OnBackFromStandstill(Time::RealDelta());
  // The flag is cleared before the connection is checked, so a request made without a connection
  // is dropped and can't end a later one. A request from OnBackFromStandstill just above is
  // carried out in this same frame.
  if (!std::exchange(_isLeaving, false) || !UNetwork::IsConnected()) return;
  UNetwork::Instance().StopClient();
  UNetwork::Shutdown();
}

void UNetworkCars::OnBackFromStandstill(float seconds) {
  LogInfo("UNetworkCars: no frame for {0} s", seconds);
  // After a gap of 15 s, a player still racing leaves, since the limit is 10 s, while one whose
  // race has ended stays, with a limit of 120 s.
  const float timeout = PlayerContext::Player().isRaceEnded ? timeoutInBackgroundInSecondsAfterRaceEnd
                                                            : timeoutInBackgroundInSeconds;
  // No return here: LeaveRace only sets a flag, and the cars are still refreshed before OnFrame
  // disconnects.
  if (seconds > timeout) LeaveRace("Disconnect after too long in the background!");
  RaceHud& hud = Upward<RaceHud>::Get();
  hud.ShowOffFocusScreen();
  // Nothing ran during the gap, so the loss of focus is reported only now, directly followed by
  // its return. The protocols get the two calls in their natural order.
  ForEachSyncWithACar([](UNetworkCarSync& sync) {
    sync.OnLostFocus();
    sync.OnRestoreFocus();
  });
  hud.OnGainedFocus();
}

void UNetworkCars::Describe(FieldTable& table) {
  table.Field("carSync", &UNetworkCars::carSync);
  table.Field("timeoutInBackgroundInSeconds", &UNetworkCars::timeoutInBackgroundInSeconds);
  table.Field("timeoutInBackgroundInSecondsAfterRaceEnd",
              &UNetworkCars::timeoutInBackgroundInSecondsAfterRaceEnd);
}

template struct Registered<UNetworkCars>;

}  // namespace zr
