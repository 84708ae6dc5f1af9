#pragma once

#include <vector>

#include "race/gameplay/pickups/power_up_data.h"
#include "race/traffic/obstacles/moving_obstacle.h"

namespace zr {

// A breakable car that drifts from lane to lane, and rewards whoever smashes it.
class ObstacleCar : public MovingObstacleAbstract {
 public:
  PowerUpData powerUp;
  float movementSpeedMph = 50;
  float strafeSpeedMph = 5;                         // for each lane that it is off
  float strafePeriodMin = 1, strafePeriodMax = 10;  // seconds between two choices of a lane

  static const std::vector<Ref<ObstacleCar>>& Instances();  // those that are placed and whole

  using MovingObstacleAbstract::Init;
  void Init(const Vec3& position, const Quat& rotation) override;
  bool IsSegmentAllowed(const RoadSegment& segment) const override { return !segment.isImpassable; }

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void ProcessMovement(float seconds) override;
  void OnBeforeBroken(CarController& author) override;
  void UpdateStrafe();
  void DestroySelf() const { Destructible().DoDamage(Destructible().Hp()); }

  MovementSettings _movementSettings;
  double _nextStrafeUpdateTime = -1;  // step time
};

// Puts obstacle cars ahead of the racers, in races without a race server.
class ObstacleCarSpawner : public Component {
 public:
  Ref<ObstacleCar> obstacleCar;  // a template
  int countDesired = 3;
  float spawnDelayMin = 4, spawnDelayMax = 8;               // seconds
  float spawnForwardOffset = 150, spawnSpaceRequired = 40;  // metres
  float spawnRateFirst = 0.1f, spawnRateLast = 0.8f;        // weights of the first and the last place

  static int GetActiveParticipantsCount();
  void SpawnIfNeeded();

  void OnCreated() override;
  void OnFrame() override { SpawnIfNeeded(); }
  static void Describe(FieldTable& table);

 private:
  int DrawPlace(int racers) const;

  double _nextSpawnTime = -1;  // game time
};

}  // namespace zr
