/*
 * Holds the registry of race packets, with one object for each type. The constructor registers the
 * types in a fixed order and numbers them one after the other, so a packet's place in the list is
 * its id on the wire. Senders look up the shared object through Find, and the manager signs all of
 * them when a side starts and releases them when it stops.
 */
#include "race/net/transport/u_network_packet.h"

#include "race/net/packets/car_packets.h"
#include "race/net/packets/debug_packets.h"
#include "race/net/packets/start_packets.h"
#include "race/net/packets/state_packets.h"
#include "race/net/packets/u_packet_input_pull.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/u_network.h"
#include "schema/types/packets.h"

namespace zr {

// The fold over the comma runs from left to right, so the objects are stored in the order in which
// the types are written.
template <class... Packets>
void UNetworkPacket::RegisterPacket() {
  (_packetsTypes.emplace_back(typeid(Packets), std::make_unique<Packets>()), ...);
}

template <class... Records>
void UNetworkPacket::RegisterThriftPacket() {
  RegisterPacket<UPacketThrift<Records>...>();
}

UNetworkPacket::UNetworkPacket() {
  RegisterPackets();
  // The ids begin just above the range of the built-in messages, shifted by the offset.
  // SelectedCars comes out as 49, and the 55th and last packet as 49 + 54 = 103.
  uint16_t id = NetworkManager::MessageType::highest + UNetwork::baseOffsetPacketId;
  for (const auto& [type, packet] : _packetsTypes) packet->_packetId = id++;
}

// A new packet goes to the end, and needs a new version of the race server.
void UNetworkPacket::RegisterPackets() {
  using namespace schema;
  // The order is part of the protocol. One more record in this list would raise the id of each of
  // the 13 packets registered below it by one, and both sides would then read different types from
  // the same number.
  RegisterThriftPacket<
      SelectedCars, UPacketAIPlayer, UPacketAccelerateMiniGame, UPacketAcceptConnection, UPacketAddPlayer,
      UPacketAddQuadro, UPacketAttachCar, UPacketAuthSuccess, UPacketBeginRespawn, UPacketBoost,
      UPacketBreakObstacle, UPacketCollectCoin, UPacketCollectGate, UPacketCollectPowerUp, UPacketDamageCar,
      UPacketDamageObstacle, UPacketDelPlayer, UPacketDelQuadro, UPacketDespawnMine, UPacketDestroyCar,
      UPacketDestructCar, UPacketEmotion, UPacketEnergy, UPacketEnergyCapacity, UPacketFinish,
      UPacketFinishAll, UPacketGetTeams, UPacketInput, UPacketLoadingComplete, UPacketPitStop,
      UPacketRequestAuth, UPacketRequestSpawnCar, UPacketRespawnObstacle, UPacketResponseAuth,
      UPacketServerVersion, UPacketSetRaceParam, UPacketSpawnMine, UPacketTeamPlayer, UPacketTeams,
      UPacketUpdateNetState, UPacketUpdateScore, UPacketUpdateStats>();
  RegisterPacket<UDebugServerStatePacket, UPacketAllCarsState, UPacketDebugSimulationFrame, UPacketInputPull,
                 UPacketServerCheat, UPacketSpawnCar, UPacketSyncPlayerCar, UPacketCarReset,
                 UPacketCarDestructionEvent, UPacketStateAck, UPacketStateAckServerId, UPacketSkipStartTimer,
                 UPacketClientReadyToStart>();
}

// Compares the types one by one and returns the shared object itself, so its contents last only
// until the next use of that type. A type that was never registered throws, and asking creates the
// manager if there is none.
UPacket& UNetworkPacket::Find(std::type_index type) {
  for (const auto& [known, packet] : UNetwork::Instance().Packets()._packetsTypes)
    if (known == type) return *packet;
  throw std::logic_error(Format("{0} is no registered packet", type.name()));
}

// Runs at the start of a server and of a client, hence twice on a host.
void UNetworkPacket::ResignPackets() {
  for (const auto& [type, packet] : _packetsTypes) packet->Sign();
  NetworkLog::Add("ReSigned packets {0}", _packetsTypes.size());
}

// All packets are released before the first reference is cleared.
void UNetworkPacket::Release() {
  for (const auto& [type, packet] : _packetsTypes) packet->Release();
  ClearPacketReferences();
}

void UNetworkPacket::ClearPacketReferences() {
  for (const auto& [type, packet] : _packetsTypes) packet->ClearReferences();
}

}  // namespace zr
