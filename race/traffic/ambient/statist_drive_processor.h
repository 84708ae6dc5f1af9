#pragma once

#include <cstdint>
#include <optional>

#include "race/car/state/car_state.h"
#include "race/track/car_drive_spline.h"

namespace zr {

class Participant;
class RoadSegment;

// Drives one car of the ambient traffic. It lays a short route with due times ahead of the car, and pushes the car towards
// the place that is due now. The race server and its clients lay the same route, so none has to be sent.
class StatistDriveProcessor {
 public:
  static constexpr float maxSpeedMps = 50,
                         predictionTime = 1;                 // seconds of route that are kept at that speed
  static constexpr float predictionPointsDistance = 10;      // metres
  static constexpr float predictionPointsCrossRoadGap = 30;  // metres before a segment's end
  static constexpr int predictionPointsCapacity =
      int(maxSpeedMps * predictionTime / predictionPointsDistance);

  // The route starts now, or on a client at the tick in which the race server spawned the car.
  StatistDriveProcessor(const Participant& participant, int segmentId, float splineParameter, float fLane,
                        std::optional<int> tick = {});

  void UpdateSpline();
  void ValidateSteering(CarState::Physics& physics) const;
  void ValidateSpeed(CarState& state) const;

  static float CurrentTime();  // seconds
  static float GetSpeedMps(const RoadSegment& /*segment*/, float /*splineParam*/, float /*fLane*/) {
    return routeSpeed;
  }
  const CarDriveSpline& Route() const { return _driveSpline; }

 private:
  static constexpr float routeSpeed = 25;  // metres per second

  struct Place {
    const RoadSegment* segment = nullptr;  // null where the road ends
    float splineParam = 0, fLane = 0;
  };

  Place PlaceAfter(const CarDriveSpline::SplinePoint& last) const;
  Place PlaceAcrossCrossRoad(const RoadSegment& segment, float fLane) const;

  CarDriveSpline _driveSpline{predictionPointsCapacity};
  uint32_t _seed;  // fixes the choices at crossroads
};

}  // namespace zr
