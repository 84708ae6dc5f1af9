#pragma once

#include <cstdint>
#include <unordered_map>

#include "foundation/time/unbiased_time.h"
#include "schema/enumerations/rpc.h"

namespace zr {

struct NetworkTraffic {
  int64_t count = 0;
  int64_t size = 0;     // bytes
  int64_t sizeMax = 0;  // bytes of the largest frame

  void Add(int64_t bytes);
};

// Counts the frames that the game exchanges with its game server, for developers. Main thread only.
class NetworkStatistic {
 public:
  struct Counts {
    std::unordered_map<schema::TRpcMethod, NetworkTraffic> outRpcMethods, inRpcMethods;
    std::unordered_map<schema::TEventType, NetworkTraffic> serverEvents;
    NetworkTraffic totalIncoming, totalOutgoing;
  };

  static void HandleSendingRequest(schema::TRpcMethod method, int64_t bytes);
  static void HandleReceivingResponse(schema::TRpcMethod method, int64_t bytes);
  static void HandleReceivingEvent(schema::TEventType type, int64_t bytes);

  static double DeltaTime();  // real seconds of counting
  static TimeSpan TimeSinceLastResponse();
  static const Counts& Current();
};

}  // namespace zr
