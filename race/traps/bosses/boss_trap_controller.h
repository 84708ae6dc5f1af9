#pragma once

#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/maths/curve.h"
#include "schema/enumerations/common.h"

namespace zr {

class CarController;
class CarSpawnPoint;
class ColliderTrigger;
class RoadSegment;

// Keeps a boss car running among the racers of an ordinary race. The boss escapes at the despawn zone unless they destroy
// it first, and the next one follows after a pause. Every peer runs the trap by itself.
class BossTrapController : public SingletonDestructible<BossTrapController> {
 public:
  struct RouteData {
    std::string segment;
    std::vector<int> lanes;  // indices; empty allows all
    static void Describe(FieldTable& table);
  };

  // --- settings ---
  schema::CarBaseId bossCar = schema::CarBaseId::BossCarNY;
  float hitPoints = 1;  // a racer has one
  Ref<CarSpawnPoint> spawnPoint;
  float spawnDelay = 0;  // seconds from a boss's end to the next one
  std::vector<RouteData> path;
  std::string exitSegment;
  int lapsCount = 1;  // after which the exit segment is open
  Ref<ColliderTrigger> lapCounter, despawnZone;
  Curve scoreVsDamagePercents;
  int lastAttackerScore = 0, maxAttackerScore = 0;

  static Ref<CarController> ActiveCar();  // none without a trap or a living boss

  bool IsActive() const;
  Ref<CarController> Car() const { return _activeBossCar; }  // may be a wreck

  // For whoever chooses the boss's way; its own driver follows the road's default. Asking for the open exit segment
  // shields the boss and takes it out of the other cars' way.
  bool IsSegmentAllowed(const RoadSegment& segment) const;
  bool IsLaneAllowed(const RoadSegment& segment, int laneIndex) const;

  void OnBossDestroyed();
  void OnLapComplete(Collider& other);
  void OnExit(Collider& other);

  void LateInit() override;
  void OnCreated() override;  // it comes with a track's objects, which no list of singletons names
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool IsBoss(const Collider& collider) const;
  bool LeavesThrough(const RoadSegment& segment) const;
  void SetLeaving(bool isLeaving) const;

  Ref<CarController> _activeBossCar;
  double _timeToSpawn = 0;  // game time
  int _lapsCurrent = 0;
};

}  // namespace zr
