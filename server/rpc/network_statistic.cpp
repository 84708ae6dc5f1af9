/*
 * Tallies request, reply and push frames by method or event type and in totals, all in one
 * TrafficLog kept as world state. The three handlers fetch it through StartCounting, so the first
 * frame starts the clock; the readers leave the clock alone. Replies and pushes share the incoming
 * total, but only replies move the time of the last response.
 */
#include "server/rpc/network_statistic.h"

#include <algorithm>

#include "platform/core/time.h"
#include "platform/core/world_state.h"

namespace zr {
namespace {

struct TrafficLog : NetworkStatistic::Counts {
  double countingSince = -1;  // real time
  DateTime lastResponseTime;
};

TrafficLog& StartCounting() {
  TrafficLog& traffic = WorldState<TrafficLog>();
  if (traffic.countingSince < 0) traffic.countingSince = Time::RealNow();
  return traffic;
}

}  // namespace

void NetworkTraffic::Add(int64_t bytes) {
  count++;
  size += bytes;
  // Frames of 10, 50 and 20 bytes leave count 3, size 80 and sizeMax 50.
  sizeMax = std::max(sizeMax, bytes);
}

void NetworkStatistic::HandleSendingRequest(schema::TRpcMethod method, int64_t bytes) {
  TrafficLog& traffic = StartCounting();
  traffic.outRpcMethods[method].Add(bytes);
  traffic.totalOutgoing.Add(bytes);
}

void NetworkStatistic::HandleReceivingResponse(schema::TRpcMethod method, int64_t bytes) {
  TrafficLog& traffic = StartCounting();
  traffic.inRpcMethods[method].Add(bytes);
  traffic.totalIncoming.Add(bytes);
  traffic.lastResponseTime = UnbiasedTime::Now();
}

void NetworkStatistic::HandleReceivingEvent(schema::TEventType type, int64_t bytes) {
  TrafficLog& traffic = StartCounting();
  traffic.serverEvents[type].Add(bytes);
  traffic.totalIncoming.Add(bytes);
}

double NetworkStatistic::DeltaTime() {
  const double since = WorldState<TrafficLog>().countingSince;
  // Negative means that no frame has been counted; subtracting that -1 would give a meaningless
  // span.
  return since < 0 ? 0 : Time::RealNow() - since;
}

TimeSpan NetworkStatistic::TimeSinceLastResponse() {
  return UnbiasedTime::Now() - WorldState<TrafficLog>().lastResponseTime;
}

const NetworkStatistic::Counts& NetworkStatistic::Current() { return WorldState<TrafficLog>(); }

}  // namespace zr
