/*
 * Swaps a hit obstacle for a flying copy from a pool and later puts the obstacle back.
 * ActivateTrigger takes a copy out of _available and records the pair in _spawns. OnFrame counts
 * each record down in two stages: first the copy's flight, after which Recycle returns it to the
 * pool, then the wait until the obstacle may stand again. A copy is thus either in _available or
 * held by one record.
 */
#include "race/gameplay/obstacles/obstacle_manager.h"

#include <algorithm>
#include <utility>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "race/gameplay/effects/active_camera.h"
#include "rendering/instancing/dynamic_geometry_parent.h"
#include "rendering/instancing/instancing_renderer.h"

namespace zr {

void ObstacleManager::OnCreated() {
  for (const PoolData& kind : poolSettings) {
    for (int i = 0; i < kind.count; ++i) {
      SimpleObstacleActive& prop = *Copy(kind.prefab, Object());
      // Copies wait inactive in the pool until a hit needs them.
      prop.Object().SetActive(false);
      _available.emplace_back(prop);
    }
  }
  DynamicGeometryParent::AddToInitialize(Object());
}

void ObstacleManager::ActivateTrigger(SimpleObstacleTrigger& trigger, CarController& car) {
  auto isFlying = [](const Spawn& spawn) { return static_cast<bool>(spawn.obstacle); };
  // When no copy of this kind is free, the one that has flown longest is taken back, so that
  // Acquire finds it.
  if (std::ranges::none_of(_available, [&](const auto& prop) { return prop->uid == trigger.uid; })) {
    const auto oldest = std::ranges::find_if(
        _spawns, [&](const Spawn& spawn) { return isFlying(spawn) && spawn.obstacle->uid == trigger.uid; });
    if (oldest != _spawns.end()) Recycle(*oldest);
  }
  // Records whose copy has landed don't count. The limit is at least 1, so when it is reached
  // there is a flying copy to find; a limit of 0 would otherwise search an empty list.
  if (std::ranges::count_if(_spawns, isFlying) >= std::max(maxObstaclesActive, 1))
    Recycle(*std::ranges::find_if(_spawns, isFlying));

  const Ref<SimpleObstacleActive> prop = Acquire(trigger.uid);
  // Without a copy the obstacle simply stays standing.
  if (!prop) return;
  prop->Object().SetPose(trigger.Object().Position(), trigger.Object().Rotation());
  prop->OnSpawn(car);
  // The one on the track has been tinted by the light there.
  const Ref<InstancingRenderer> standing = trigger.Object().GetInChildren<InstancingRenderer>();
  const Ref<InstancingRenderer> flying = prop->Object().GetInChildren<InstancingRenderer>();
  if (standing && flying) flying->color = standing->color;
  trigger.Object().SetActive(false);
  _spawns.push_back({trigger, prop, prop->settings->lifeTime, prop->settings->respawnDelay});
  onObstacleDestructByCar.SafetyInvoke(car, trigger);
}

Ref<SimpleObstacleActive> ObstacleManager::Acquire(int uid) {
  const auto found = std::ranges::find_if(_available, [&](const auto& prop) { return prop->uid == uid; });
  if (found == _available.end()) {
    LogError("Obstacle pool for {0} is empty!", uid);
    return {};
  }
  const Ref<SimpleObstacleActive> prop = *found;
  _available.erase(found);
  return prop;
}

void ObstacleManager::Recycle(Spawn& spawn) {
  spawn.obstacle->OnDespawn();
  // Emptying the reference moves the record on to its second stage.
  _available.push_back(std::exchange(spawn.obstacle, {}));
}

void ObstacleManager::OnFrame() {
  // Goes backwards, so that erasing a record doesn't shift those still to be visited.
  for (size_t i = _spawns.size(); i-- > 0;)
    if (UpdateSpawn(_spawns[i], Time::Delta()))
      _spawns.erase(_spawns.begin() + static_cast<std::ptrdiff_t>(i));
}

bool ObstacleManager::UpdateSpawn(Spawn& spawn, float dt) {
  constexpr float retrySeconds = 2;
  if (spawn.obstacle) {
    // The respawn delay doesn't run yet: a lifetime of 5 and a delay of 10 seconds bring the
    // obstacle back after 15 at the earliest.
    if ((spawn.lifeTimeDelay -= dt) <= 0) Recycle(spawn);
    return false;
  }
  // The obstacle itself is gone, so the record is dropped.
  if (!spawn.trigger) return true;
  if ((spawn.respawnDelay -= dt) > 0) return false;
  if (!IsRespawnEnabled(*spawn.trigger)) {
    // Added rather than set, which keeps the overshoot: from -0.1 the next try is 1.9 seconds
    // away.
    spawn.respawnDelay += retrySeconds;
    return false;
  }
  spawn.trigger->Object().SetActive(true);
  return true;
}

// Behind the player's car, or far ahead and out of the camera's view.
bool ObstacleManager::IsRespawnEnabled(const SimpleObstacleTrigger& trigger) {
  if (trigger.ValidateOrientation()) return true;
  if (!trigger.ValidateDistance()) return false;
  const Ref<Camera> camera = ActiveRenderingCamera();
  // With no camera, nobody can see it appear.
  return !camera || !camera->Sees(trigger.GetBounds());
}

void ObstacleManager::PoolData::Describe(FieldTable& table) {
  table.Field("prefab", &PoolData::prefab).Field("count", &PoolData::count);
}

void ObstacleManager::Describe(FieldTable& table) {
  table.Field("poolSettings", &ObstacleManager::poolSettings)
      .Field("maxObstaclesActive", &ObstacleManager::maxObstaclesActive);
}
template struct Registered<ObstacleManager>;

}  // namespace zr
