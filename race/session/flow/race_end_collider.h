#pragma once

#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/core/notification.h"
#include "race/car/controller/road_position.h"

namespace zr {

class CarController;
class RoadSegment;
class RoadSegmentEdge;

// A finish line: a trigger across the road that tells of the racers' cars that reach it. It knows its place on the road,
// to which standings and bots measure their distance.
class RaceEndCollider : public Component {
 public:
  std::vector<std::string> segmentsToAttach;  // names of the segments that it crosses; empty: the nearest one

  Notification<CarController&> onFinishColliderEnter;  // not on a client: there the race server decides

  void FinishForCar(CarController& car);

  std::vector<const RoadSegment*> RoadSegments() const;
  const RoadPosition& RoadState() const { return _roadState; }
  const RoadSegmentEdge* SegmentEdge() const;  // the start of its segment; null off the road
  float DistanceToSegmentEdge() const { return _distanceToSegmentEdge; }  // metres

  void OnCreated() override;
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  Routine SpeedUpFinish();

  RoadPosition _roadState;
  float _distanceToSegmentEdge = 0;
};

// The parent of a scene's finish lines, one for each track that the scene hosts.
class RaceEndCollidersCollection : public Component {
 public:
  static std::vector<Ref<RaceEndCollider>> Colliders();  // empty without a collection
  static void DestroyNotUsedFinishColliders(Ref<RaceEndCollider> inUse);

  void OnCreated() override;

 private:
  std::vector<Ref<RaceEndCollider>> _colliders;
};

// The parent of objects that belong to particular finish lines.
class RaceEndDependentStuff : public Component {
 public:
  static void DeleteUnused();  // its children that are inactive
};

}  // namespace zr
