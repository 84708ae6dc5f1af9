/*
 * Keeps a list of running effects, measured in physics steps. Starting a velocity effect replaces
 * the target's running one and hands the whole speed change to the car's network processor at
 * once. UpdateTick ages the entries and drops those that are finished or whose car is dead or
 * gone.
 */
#include "race/gameplay/collisions/car_collision_effect_manager.h"

#include <algorithm>

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"
#include "rendering/post/post_processor.h"

namespace zr {

void CarCollisionEffectManager::StartForwardVelocityEffect(Collidable& target, const Collidable& other,
                                                           float speedDelta, const Vec3& /*contactPoint*/,
                                                           float duration) {
  if (target.IsPlayerCar() && other.IsCar())
    if (const Ref<PostProcessor> screen = PostProcessor::Instance())
      screen->PlayDistortionBlurEffect(std::fabs(speedDelta));

  TerminateAllEffects(target, EffectType::Velocity);
  // At least one step, so that a very short duration still leaves an entry. With steps of 0.02 s,
  // 0.5 s gives 25.
  _effects.push_back({target, EffectType::Velocity, std::max(RoundToInt(duration / Time::Step()), 1)});
  // The acceleration that yields the full change within one step: 3 m/s over 0.02 s is 150 m/s².
  target.GetCarController()->NetworkProcessor().CarPhysics_AddForwardAccel(speedDelta / Time::Step());
}

void CarCollisionEffectManager::TerminateAllEffects(const Collidable& target, EffectType type,
                                                    float timePassedRequirement) {
  std::erase_if(_effects, [&](const Effect& effect) {
    return effect.Is(target, type) && effect.time >= timePassedRequirement;
  });
}

bool CarCollisionEffectManager::EffectIsActive(const Collidable& target, EffectType type) const {
  return std::ranges::any_of(_effects, [&](const Effect& effect) { return effect.Is(target, type); });
}

void CarCollisionEffectManager::UpdateTick(float dt) {
  // The index is read before it is raised, so the first tick gives time 0. An effect of 25
  // iterations is erased in its 25th tick.
  for (Effect& effect : _effects) effect.time = dt * static_cast<float>(effect.iterationIndex++);
  std::erase_if(_effects, [](const Effect& effect) {
    return !effect.collidable || !effect.collidable->IsAlive() ||
           effect.iterationIndex >= effect.iterationsCount;
  });
}

template struct Registered<CarCollisionEffectManager>;

}  // namespace zr
