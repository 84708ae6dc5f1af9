#pragma once

#include <array>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Records, frame by frame, where a client and the race server see a car. A developer adds it to a car and calls the setters
// from the code in question; each writes into the newest frame. A full recording keeps overwriting its last frame.
class UNetworkCarSyncDebugger : public Component {
 public:
  static constexpr size_t maxFrames = 50'000;
  using Spline = std::array<Vec3, 4>;  // the control points of a cubic segment

  struct Frame {
    Vec3 clientPosition, clientVelocity;
    Vec3 serverPosition1, serverPosition2, serverPosition3;
    Vec3 serverV, serverA;
    float serverPredictionTime = 0;  // seconds
    Vec3 serverPredictionPosition;
    Spline clientToServerSpline;
    float clientToServerSplineTime = 0;  // seconds
    Vec3 filteredDesiredPosition, deltaPosition;
  };

  const std::vector<Frame>& Frames() const { return _frames; }
  void Clear() { _frames.clear(); }
  void StartNewFrame();

  void SetClientPosition(const Vec3& position, const Vec3& velocity);
  void SetServerPositions(const Vec3& first, const Vec3& second, const Vec3& third);
  void SetServerPrediction(const Vec3& velocity, const Vec3& acceleration, float predictionTime);
  void SetServerPredictionPosition(const Vec3& position) { Current().serverPredictionPosition = position; }
  void SetClientToServerSpline(const Spline& spline, float time);
  void SetFilteredDesiredPosition(const Vec3& position) { Current().filteredDesiredPosition = position; }
  void SetDeltaPosition(const Vec3& delta) { Current().deltaPosition = delta; }

  static void Describe(FieldTable&) {}

 private:
  Frame& Current() { return _frames.empty() ? _frames.emplace_back() : _frames.back(); }

  std::vector<Frame> _frames;
};

}  // namespace zr
