#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <typeindex>

namespace zr {

class UPacket;

// Counts the packets of a running race by their class, if the network settings ask for it.
class UStatistic {
 public:
  struct Direction {
    std::map<std::type_index, int64_t> packetsCount, integralSize;
    int64_t totalCount = 0, totalSize = 0;
  };

  static const Direction& Incoming();  // sizes are those of the bodies
  static const Direction& Outgoing();  // sizes include the header; a packet that reached nobody counts too

  static void HandleSendingPacket(const UPacket& packet, size_t messageSize);
  static void HandleReceivingPacket(const UPacket& packet, size_t bodySize);
};

enum class SerializationEntity { Car, AllCar, Statist, Last };

// The points at which a profiling build can look at the race server's traffic. The shipped game records nothing.
struct UNetworkStatistics {
  static void Start() {}
  static void HandleSerialization(SerializationEntity, int /*bytes*/) {}
  static void HandleSendingPacket(const UPacket&, bool /*toAllClients*/) {}
  static void LogSendStatistics() {}
};

}  // namespace zr
