/*
 * Checks two debugging aids: a recorder that keeps a car's positions frame by frame, and a meter
 * that turns counted network calls into rows of text.
 */
#include "race/net/debug/u_network_car_sync_debugger.h"
#include "race/net/transport/net_stats_meter.h"
#include "server/rpc/network_statistic.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using Debuggers = WorldTest;

TEST_F(Debuggers, TheFrameRecorderWritesIntoItsNewestFrame) {
  auto& recorder = SceneObject::Create("car").Add<UNetworkCarSyncDebugger>();
  for (const float x : {1.0f, 2.0f}) {
    recorder.StartNewFrame();
    recorder.SetClientPosition({x, 0, 0}, {});
  }
  // Called after the loop, so it lands in frame 1, the one started last, while frame 0 still holds
  // x = 1.
  recorder.SetDeltaPosition({0, 3, 0});
  ASSERT_EQ(recorder.Frames().size(), 2u);
  EXPECT_EQ(recorder.Frames()[0].clientPosition.x, 1);
  EXPECT_EQ(recorder.Frames()[1].deltaPosition.y, 3);
}

TEST_F(Debuggers, TheTrafficMeterAddsUpTheCallsOfTheConnection) {
  NetworkStatistic::HandleSendingRequest(schema::TRpcMethod::sync, 2048);
  NetworkStatistic::HandleReceivingResponse(schema::TRpcMethod::sync, 1024);
  SceneObject::Create("meter").Add<NetStatsMeter>();
  Frames(2);
  const NetStatsMeter::Row totals = NetStatsMeter::TotalsRow();
  // Received comes before sent: the response of 1024 bytes reads 1.00 Kb, the request of 2048
  // bytes 2.00 Kb.
  EXPECT_EQ(totals[1] + ", " + totals[2], "1.00 Kb, 2.00 Kb");
  EXPECT_EQ(NetStatsMeter::MethodRows(),
            (std::vector<NetStatsMeter::Row>{{"sync", "1", "1", "1024", "2048", "1024", "2048"}}));
}

}  // namespace
}  // namespace zr
