#pragma once

#include "race/session/definitions/race_event.h"
#include "race/track/road_position_static.h"

namespace zr {

class CarController;
class CarSpawnPoint;

// Looks for a free stretch of lane ahead of a racer on which a car of the ambient traffic can appear.
class StatistSpawnPointProcessor {
 public:
  // The distances are metres to the nearest racer and to the nearest traffic car.
  StatistSpawnPointProcessor(CarSpawnPoint& spawnPoint, const StatistSpawnSettings& settings,
                             float spawnSpaceRequired, float spawnSpaceToNearestStatistRequired);

  void SetSettings(const StatistSpawnSettings& settings) { _settings = settings; }
  // Tries one random place. On success the spawn point stands there. `spawnIndex` is the racer's place, from 0.
  bool GetSpawnPoint(int spawnIndex, const CarController& targetCar);

 private:
  using Sample = RoadPositionStatic::Sample;

  Sample GetSpawnSample(int spawnIndex, const CarController& targetCar);
  bool IsLaneValid() const;
  bool IsTooCloseToAnotherCar(const Vec3& position, const CarController& targetCar) const;
  bool IsOverlappingWithImportantColliders(const Sample& sample) const;
  bool PlaceOnRoad(const Sample& sample) const;
  bool PlaceOnRoadCollider(const Vec3& up) const;
  bool IsSpawnTooCloseToCrossroad() const;
  bool IsSpawnPointAttachedToUnexpectedSegment(const CarController& targetCar) const;
  static bool IsFirstTutorialRace();

  Ref<CarSpawnPoint> _spawnPoint;
  StatistSpawnSettings _settings;
  float _spawnSpaceRequired, _spawnSpaceToNearestStatistRequired;
  uint32_t _checkSpawnLayerMask;
  RoadPositionStatic::TraceState _spawnTraceState;  // of the place that was tried last
};

}  // namespace zr
