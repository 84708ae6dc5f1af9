#pragma once

#include <string>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class QuadroCarController;
class RoadSegment;

// Keeps a number of quadro cars alive at its spawn points, except on a client of a race server.
class QuadroCarSpawner : public SingletonDestructible<QuadroCarSpawner> {
 public:
  Ref<QuadroCarController> quadroCar;  // a template
  int countDesired = 2;
  float spawnDelay = 2;  // seconds
  std::vector<Ref<SceneObject>> spawnPoints;
  std::vector<std::string> disabledSegments;  // names
  float landingDistance = 30;                 // metres behind a quadro car at which a racer makes it land

  bool IsSegmentAllowed(const RoadSegment& segment) const;
  QuadroCarController& SpawnClientQuadro(int rewardIndex) const;

  void Init() override;
  void OnCreated() override { Init(); }  // it comes with a track's objects, which no list of singletons names
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> SelectSpawnPoint();  // none when the drawn one isn't free
  static bool IsSpawnPointFree(const Vec3& position);
  bool SpawnQuadro(const SceneObject& point) const;

  int _previousSpawnPoint = -1;
  double _nextSpawnTime = 1;  // game time
};

// Switches on the spawner that fits the race's goal. No goal uses the one for tokens.
class QuadroCarSpawnersController : public Component {
 public:
  Ref<SceneObject> spawnerTokens, spawnerDestructions, spawnerPoints, spawnerDrift;

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
