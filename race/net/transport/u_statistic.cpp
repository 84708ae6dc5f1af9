/*
 * Adds up packets and bytes, per packet class and in total, with separate sums for each direction
 * in one PacketCounts of the world state.
 */
#include "race/net/transport/u_statistic.h"

#include "race/net/transport/u_network_manager.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"

namespace zr {

namespace {

struct PacketCounts {
  UStatistic::Direction incoming, outgoing;
};

void CountPacket(UStatistic::Direction& direction, const UPacket& packet, size_t size) {
  constexpr float firstCountedSecond = 1;
  // The first second of a race is left out: a packet at 0.9 s is skipped, one at 1.0 s counts.
  if (!UNetwork::Instance().statisticEnabled || !RaceEndController::IsGameStarted() ||
      RaceEndController::RaceTime() < firstCountedSecond)
    return;
  // typeid gives the packet's actual class, not UPacket, and a new class starts at 0. Two packets
  // of 10 and 30 bytes add 2 and 40.
  ++direction.packetsCount[typeid(packet)];
  ++direction.totalCount;
  direction.integralSize[typeid(packet)] += static_cast<int64_t>(size);
  direction.totalSize += static_cast<int64_t>(size);
}

}  // namespace

const UStatistic::Direction& UStatistic::Incoming() { return WorldState<PacketCounts>().incoming; }
const UStatistic::Direction& UStatistic::Outgoing() { return WorldState<PacketCounts>().outgoing; }

void UStatistic::HandleSendingPacket(const UPacket& packet, size_t messageSize) {
  CountPacket(WorldState<PacketCounts>().outgoing, packet, messageSize);
}

void UStatistic::HandleReceivingPacket(const UPacket& packet, size_t bodySize) {
  CountPacket(WorldState<PacketCounts>().incoming, packet, bodySize);
}

}  // namespace zr
