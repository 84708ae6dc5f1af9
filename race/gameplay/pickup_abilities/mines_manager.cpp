/*
 * Keeps the list of mines lying on the road and holds it in step between server and clients. A
 * machine with authority lays mines in SpawnMine and removes them in DestroyMine, and a server
 * reports both to the clients. A client builds and removes its copies from those packets, using
 * the same index, so both sides mean the same mine.
 */
#include "race/gameplay/pickup_abilities/mines_manager.h"

#include <algorithm>
#include <bit>
#include <limits>

#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/net/codec/net_direction.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/upward/network/mine_network.h"
#include "schema/types/packets.h"

namespace zr {

namespace {

// Positions travel as the bits of their floats.
void SendSpawnMinePacket(int index, const RoadPositionStatic::Sample& road, const CarController& car) {
  MineNetwork& network = Upward<MineNetwork>::Get();
  const std::optional<int> playerId = network.ServerIdOf(car);
  // Clients need the id to find the owner, so a car without one gets no packet.
  if (!playerId) return;
  network.SendToAllClients(
      schema::UPacketSpawnMine{.mineIdx = index,
                               .playerId = *playerId,
                               .posX = std::bit_cast<int32_t>(road.position.x),
                               .posY = std::bit_cast<int32_t>(road.position.y),
                               .posZ = std::bit_cast<int32_t>(road.position.z),
                               .directionForward = NetPhysics::Direction::Compress(road.forward),
                               .directionUp = NetPhysics::Direction::Compress(road.up)});
}

}  // namespace

// A pure client lays nothing itself and waits for the packet. The mine takes its pose from the
// road sample, not from the car, so it lies flat even if the car is tilted or in the air.
void MinesManager::SpawnMine(const CarController& car) {
  if (UNetwork::IsPureClient() || !RoadPositionStatic::IsValid(car.RoadState())) return;
  const int index = _counter++;
  const RoadPositionStatic::Sample road = car.GetRoadSample();
  SpawnMineInternal(index, road.position, Quat::LookAlong(road.forward, road.up), car.Player());
  if (UNetwork::IsServer()) SendSpawnMinePacket(index, road, car);
}

void MinesManager::SpawnMineInternal(int index, const Vec3& position, const Quat& rotation,
                                     Ref<Participant> owner) {
  Mine& mine = *SceneObjectPool::Create(minePrefab);
  // Pooled mines are reused, so index and owner have to be written each time or the last ones
  // would remain.
  mine.index = index;
  mine.owner = owner;
  mine.Object().SetParent({});
  mine.Object().SetPose(position, rotation);
  _activeMines.emplace_back(mine);
}

void MinesManager::DestroyMine(int index) {
  const auto mine =
      std::ranges::find_if(_activeMines, [&](const Ref<Mine>& active) { return active->index == index; });
  // An index that isn't listed is ignored and sends no packet, so removing the same mine twice
  // does no harm.
  if (mine == _activeMines.end()) return;
  // The iterator is still needed here, so the mine goes back to the pool before its entry is
  // erased.
  SceneObjectPool::Destroy(*mine);
  _activeMines.erase(mine);
  if (!UNetwork::IsServer()) return;
  LogInfo("=== DESPAWN MINE PACKET SEND: idx = {0}", index);
  Upward<MineNetwork>::Get().SendToAllClients(schema::UPacketDespawnMine{.mineIdx = index});
}

// Mines behind the car or belonging to the driver's side are skipped. One 30 m ahead and 40 m to
// the side gives 2500; with none left the result is the largest float, which fails any distance
// test.
float MinesManager::DistanceToClosestSqr(const CarController& car) const {
  const Ref<Participant> driver = car.Player();
  float closest = std::numeric_limits<float>::max();
  for (const Ref<Mine>& mine : _activeMines) {
    const Vec3 way = mine->Object().Position() - car.Object().Position();
    const bool isFriendly =
        driver && mine->owner && (driver == mine->owner || AreTeamMates(driver->team, mine->owner->team));
    if (!isFriendly && Dot(way, car.Object().Forward()) > 0) closest = std::fmin(closest, LengthSquared(way));
  }
  return closest;
}

void MinesManager::ProcessSpawnMinePacket(const schema::UPacketSpawnMine& packet) {
  using NetPhysics::Direction;
  // Directions are checked before they are decompressed, and a packet with a bad one is dropped
  // without laying a mine.
  if (!Direction::IsValid(packet.directionForward) || !Direction::IsValid(packet.directionUp)) return;
  const Ref<Participant> owner = Upward<MineNetwork>::Get().ParticipantByServerId(packet.playerId);
  if (!owner) return LogError("Player not found!");
  // Reverses the bit copy made by the sender: 1065353216 becomes 1.0 again, with no rounding on
  // the way.
  const Vec3 position{std::bit_cast<float>(*packet.posX), std::bit_cast<float>(*packet.posY),
                      std::bit_cast<float>(*packet.posZ)};
  SpawnMineInternal(packet.mineIdx, position,
                    Quat::LookAlong(Direction::Decompress(packet.directionForward),
                                    Direction::Decompress(packet.directionUp)),
                    owner);
}

void MinesManager::ProcessDespawnMinePacket(const schema::UPacketDespawnMine& packet) {
  DestroyMine(packet.mineIdx);
}

void MinesManager::Describe(FieldTable& table) { table.Field("minePrefab", &MinesManager::minePrefab); }
template struct Registered<MinesManager>;

}  // namespace zr
