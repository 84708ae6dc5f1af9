/*
 * Fills the recorder's frames, with each setter going through Current(), which makes a first frame
 * when there is none.
 */
#include "race/net/debug/u_network_car_sync_debugger.h"

namespace zr {

// A setter called on an empty recording has already made a frame, so a start after it yields a
// second one.
void UNetworkCarSyncDebugger::StartNewFrame() {
  if (_frames.size() < maxFrames) _frames.emplace_back();
}

void UNetworkCarSyncDebugger::SetClientPosition(const Vec3& position, const Vec3& velocity) {
  // On an empty recording the first Current() appends the frame and the second finds it, so both
  // values land together.
  Current().clientPosition = position;
  Current().clientVelocity = velocity;
}

void UNetworkCarSyncDebugger::SetServerPositions(const Vec3& first, const Vec3& second, const Vec3& third) {
  Current().serverPosition1 = first;
  Current().serverPosition2 = second;
  Current().serverPosition3 = third;
}

void UNetworkCarSyncDebugger::SetServerPrediction(const Vec3& velocity, const Vec3& acceleration,
                                                  float predictionTime) {
  Current().serverV = velocity;
  Current().serverA = acceleration;
  Current().serverPredictionTime = predictionTime;
}

void UNetworkCarSyncDebugger::SetClientToServerSpline(const Spline& spline, float time) {
  Current().clientToServerSpline = spline;
  Current().clientToServerSplineTime = time;
}

template struct Registered<UNetworkCarSyncDebugger>;

}  // namespace zr
