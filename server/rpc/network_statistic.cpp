#include "server/rpc/network_statistic.h"

#include <algorithm>

#include "platform/core/time.h"

namespace zr {
namespace {

double countingSince = -1;  // real time
DateTime lastResponseTime;

void StartCounting() {
  if (countingSince < 0) countingSince = Time::RealNow();
}

}  // namespace

void NetworkTraffic::Add(int64_t bytes) {
  count++;
  size += bytes;
  sizeMax = std::max(sizeMax, bytes);
}

void NetworkStatistic::HandleSendingRequest(schema::TRpcMethod method, int64_t bytes) {
  StartCounting();
  outRpcMethods[method].Add(bytes);
  totalOutgoing.Add(bytes);
}

void NetworkStatistic::HandleReceivingResponse(schema::TRpcMethod method, int64_t bytes) {
  StartCounting();
  inRpcMethods[method].Add(bytes);
  totalIncoming.Add(bytes);
  lastResponseTime = UnbiasedTime::Now();
}

void NetworkStatistic::HandleReceivingEvent(schema::TEventType type, int64_t bytes) {
  StartCounting();
  serverEvents[type].Add(bytes);
  totalIncoming.Add(bytes);
}

double NetworkStatistic::DeltaTime() { return countingSince < 0 ? 0 : Time::RealNow() - countingSince; }
TimeSpan NetworkStatistic::TimeSinceLastResponse() { return UnbiasedTime::Now() - lastResponseTime; }

}  // namespace zr
