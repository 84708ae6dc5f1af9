#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "race/gameplay/obstacles/simple_obstacle.h"

namespace zr {

// Throws a pooled prop in place of every simple obstacle that a car hits near the player, takes it back after its
// lifetime, and brings the obstacle back at a moment when the player can't watch it appear.
class ObstacleManager : public SingletonDestructible<ObstacleManager> {
 public:
  struct PoolData {
    Ref<SimpleObstacleActive> prefab;
    int count = 1;
    static void Describe(FieldTable& table);
  };

  std::vector<PoolData> poolSettings;
  int maxObstaclesActive = 8;  // one more takes the oldest flying prop back

  static inline Notification<CarController&, SimpleObstacleTrigger&> onObstacleDestructByCar;

  void ActivateTrigger(SimpleObstacleTrigger& trigger, CarController& car);
  static bool IsRespawnEnabled(const SimpleObstacleTrigger& trigger);

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  // An obstacle that was hit, until it stands again.
  struct Spawn {
    Ref<SimpleObstacleTrigger> trigger;
    Ref<SimpleObstacleActive> obstacle;         // none once it is back in the pool
    float lifeTimeDelay = 0, respawnDelay = 0;  // seconds left; the second counts after the first
  };

  Ref<SimpleObstacleActive> Acquire(int uid);
  void Recycle(Spawn& spawn);
  bool UpdateSpawn(Spawn& spawn, float dt);  // true when its trigger is back

  std::vector<Ref<SimpleObstacleActive>> _available;
  std::vector<Spawn> _spawns;  // oldest first
};

}  // namespace zr
