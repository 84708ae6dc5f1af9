#pragma once

#include <array>
#include <deque>
#include <vector>

#include "platform/core/notification.h"
#include "platform/maths/maths.h"
#include "race/car/state/car_inputs.h"

namespace zr {

class CarController;
struct CarState;
struct StatistCarState;

// Applies the race server's corrections to one simulated car of a client. A full state moves the car at once and leaves
// the smoothing to its CarNetworkErrorCompensator. A corrected state is compared with the pose that the car had in its
// tick, and the difference is spread over several steps. Every car owns one.
class UNetworkCarReconciliation {
 public:
  static constexpr float DistanceInterpolationStep = 66.66667f;  // steps per metre
  static constexpr float AngleInterpolationStep = 1.3333334f;    // steps per degree
  static constexpr int MinInterpolationStep = 8, MaxInterpolationStep = 24;
  static constexpr size_t MaxCacheTPR = 30;

  Notification<> OnSynchronized;  // the state that SetSynchronizing waited for was applied

  void SaveState(const CarState& state);  // after each of the car's steps
  void ApplyFullState(const CarState& state, CarController& car);
  void ApplyState(const CarState& state, CarController& car);
  void ApplyStatistState(const StatistCarState& state, CarController& car);
  void InterpolatePositionAndRotation(CarController& car);  // one step

  // What speed-up pads, hit props and the like ask of the car between its steps isn't part of its state. A past tick that
  // runs again gets the requests that it really had.
  void SaveRequests(const CarServerInput& requests);  // before each of the car's steps
  CarServerInput RequestsOfTick(int tick) const;

  // Each step reads from the ground under the wheels of the step before how the road bends. That doesn't travel, so a state
  // of the server gets the ground that the car had here in its tick.
  void SaveGround(const CarState& state);  // before each of the car's steps
  void RestoreGround(CarState& state) const;

  // From now on only a state of exactly the present tick counts, and that one is applied without smoothing.
  void SetSynchronizing() { _isSynchronizing = true; }
  void Reset();

  static int InterpolationSteps(float metres, float degrees);

 private:
  struct TPR {
    int tick = 0;
    Vec3 position;
    Quat rotation;
  };

  struct Ground {
    int tick = -1;
    std::array<Vec3, 4> normals;  // by wheel
  };

  void Synchronize(const CarState& state, CarController& car);
  void StopInterpolation() { _interpolationStep = _maxInterpolationStep = MaxInterpolationStep; }
  // False, and nothing starts, when the two poses are too close for anybody to see.
  bool StartInterpolation(const TPR& from, const Vec3& position, const Quat& rotation);

  static constexpr size_t keptTicks = 64;  // a re-simulation never goes back farther

  std::vector<CarServerInput> _requests;  // by tick, round and round; only on a client
  std::vector<Ground> _grounds;           // likewise
  bool _isSynchronizing = false;
  Vec3 _interpolatePositionDelta;  // what is left of the last correction
  Quat _interpolateRotationDelta;
  int _maxInterpolationStep = MaxInterpolationStep;
  int _interpolationStep = MaxInterpolationStep;  // steps done
  std::deque<TPR> _cacheTPR;                      // the car's last poses, oldest first
};

}  // namespace zr
