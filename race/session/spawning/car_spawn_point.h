#pragma once

#include <optional>
#include <vector>

#include "platform/scene/object.h"
#include "race/car/controller/road_position.h"
#include "race/session/participants/participant.h"

namespace zr {

// A place where cars enter the race, looking the way they will drive.
class CarSpawnPoint : public Component {
 public:
  enum class Type {
    Base,                   // the start of the first car, and what every selection falls back to
    SpawnOpponentAtOnTime,  // the start of one opponent; switched off once used
    PitStopGarage,
    OneBlob,  // not supported
    Respawn,
    Debug_Reset,
    None,
  };

  // --- settings ---
  Type spawnType = Type::Base;
  float cooldownSeconds = 0;  // after each spawn

  static const std::vector<Ref<CarSpawnPoint>>&
  Instances();  // the enabled ones, in the order of switching on
  static const std::vector<Ref<CarSpawnPoint>>& UsedStartPoints();
  // The first within the distance (metres); a segment id of 0 or more, or a segment, narrows the search.
  static Ref<CarSpawnPoint> GetSpawnPoint(const Vec3& position, float distance, int segmentId);
  static Ref<CarSpawnPoint> GetPawnPoint(const Vec3& position, float distance,
                                         const RoadSegment* preferSegment);

  CarController& SpawnCar(const CarInfo::Data& car, bool usePool, CarPlacement placement);
  bool IsSpawnFirstTime() const { return _isSpawnFirstTime; }  // a car has been spawned here
  bool IsCooldown() const;

  // --- its place on the road, once CarSpawnManager has prepared it ---
  void SetTraceState(RoadSegmentRef segment, float splineParameter, float fLaneIndex);
  void SetRoadState(RoadSegmentRef segment, float splineParameter, float fLaneIndex,
                    const RoadPosition& state);
  int SegmentId() const { return _segment.segmentId; }
  const RoadSegment* Segment() const { return _segment.Segment(); }
  float SplinePosition() const { return _splinePosition; }  // metres
  float FLaneIndex() const { return _fLaneIndex; }
  const std::optional<RoadPosition>& RoadState() const { return _roadState; }  // only of a base point
  RoadPosition StatistRoadPosition() const;  // of an ambient car that starts here

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  RoadSegmentRef _segment;
  float _splinePosition = 0, _fLaneIndex = 0;
  std::optional<RoadPosition> _roadState;
  double _nextSpawnTime = 0;  // game time
  bool _isSpawnFirstTime = false;
};

// Switches the respawn points inside its box collider off and on, for a trap that blocks the road there.
class CarSpawnPointActivator : public Component {
 public:
  void SetSpawnPointsActive(bool active);
  void OnStarted() override;  // by then all points of the scene are listed

 private:
  std::optional<std::vector<Ref<CarSpawnPoint>>> _affectedSpawnPoints;  // none until they have been looked up
};

// Switches the respawn points inside its box collider off when the scene starts.
class CarSpawnPointDeactivator : public Component {
 public:
  void OnStarted() override;
};

}  // namespace zr
