/*
 * Turns cars that enter trigger volumes into trap effects and animations. On entry a trap resolves
 * the collider to a driven car through EffectsManager::CarOf and ignores everything else. Burners
 * and saws apply their effect at each entry, the launcher only after its cooldown, and the
 * fireball source repeatedly while a car stays. Timings come from the shared gameplay settings.
 */
#include "race/traps/devices/trap_devices.h"

#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"

namespace zr {

template struct Registered<TrapController>;
template struct Registered<SawController>;
template struct Registered<LauncherController>;
template struct Registered<FireballSourceController>;

void TrapController::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = EffectsManager::CarOf(other);
  if (!car) return;
  EffectsManager::ApplyEffect(*car, effectType);
  // The exchange returns the old value, so the animation starts once, while later cars still get
  // the effect.
  if (animator && !std::exchange(_isOpen, true)) animator->SetTrigger(EffectsManager::triggerOn);
  ActivateVFXs(true);
}

void TrapController::ActivateVFXs(bool state) const {
  for (const Ref<SceneObject>& effect : vfxList) effect->SetActive(state);
}

void TrapController::Describe(FieldTable& table) {
  table.Field("effectType", &TrapController::effectType)
      .Field("animator", &TrapController::animator)
      .Field("vfxList", &TrapController::vfxList);
}

void SawController::OnTriggerExit(Collider& other) {
  // The layer isn't tested here, so a car that changed its layer inside still loses the effect.
  // With the Saw type each entry adds an effect and each exit removes one, so a car in two saws
  // keeps one after leaving the other.
  if (const Ref<CarController> car = other.Get<CarController>())
    EffectsManager::TryRemoveEffect(*car, effectType);
}

// --- LauncherController ---

void LauncherController::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = EffectsManager::CarOf(other);
  // With a cooldown of 3 seconds, a launch at 10 makes the plate ignore all cars until 13.
  if (!car || Time::Now() < _timeReady) return;
  _carToLaunch = car;
  animator->SetTrigger(EffectsManager::triggerOn);
  _idle = false;
  _timeReady = Time::Now() + GameplaySettings::Traps().launcher.cooldownSec;
  EffectsManager::ApplyEffect(*_carToLaunch, EffectsManager::EffectType::Launcher);
}

void LauncherController::OnFrame() {
  // The time is tested first; otherwise the exchange would mark the plate idle during the cooldown
  // and the Idle trigger would be lost. Since _idle starts true, nothing is triggered before the
  // first launch.
  if (Time::Now() >= _timeReady && !std::exchange(_idle, true))
    animator->SetTrigger(EffectsManager::triggerIdle);
}

void LauncherController::Describe(FieldTable& table) {
  table.Field("animator", &LauncherController::animator);
}

// --- FireballSourceController ---

void FireballSourceController::OnStarted() {
  const TrapsSettings::FireballSettings& settings = GameplaySettings::Traps().fireball;
  // A lifetime of 6 seconds and 3 balls give one ball every 2 seconds. The count must be above
  // zero.
  _ballSpawnDelay = settings.lifeTimeSec / static_cast<float>(settings.maxActivatedBallsCountPerSource);
}

void FireballSourceController::OnTriggerEnter(Collider& other) {
  // This only animates; the balls come from OnTriggerStay.
  if (EffectsManager::CarOf(other) && !isOpened && animator) animator->SetTrigger(EffectsManager::triggerOn);
}

void FireballSourceController::OnTriggerStay(Collider& other) {
  const Ref<CarController> car = EffectsManager::CarOf(other);
  if (!car || Time::Now() < _nextBallTime ||
      spawnPoint->ChildCount() >= GameplaySettings::Traps().fireball.maxActivatedBallsCountPerSource)
    return;
  EffectsManager::ApplyEffect(*car, EffectsManager::EffectType::Fireball, spawnPoint);
  // The time belongs to the source and not to a car, so two cars inside don't double the rate.
  _nextBallTime = Time::Now() + _ballSpawnDelay;
}

void FireballSourceController::Describe(FieldTable& table) {
  table.Field("spawnPoint", &FireballSourceController::spawnPoint)
      .Field("animator", &FireballSourceController::animator)
      .Field("isOpened", &FireballSourceController::isOpened);
}

}  // namespace zr
