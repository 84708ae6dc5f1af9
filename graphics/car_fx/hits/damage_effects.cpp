/*
 * Shows on screen and on the cars that damage was done. The vignette subscribes to the player's
 * car and runs as a routine, while the hit and destruct components are called as listeners and
 * pass prototypes on to the pool or to the manager's explosion effect. The last component resets
 * predicted damage, working each frame from the list it made in the frame before.
 */
#include "graphics/car_fx/hits/damage_effects.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/registry/car_vfx_manager.h"
#include "graphics/track_fx/zones/vfx_volumes.h"
#include "platform/animation/animator.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/effects/vfx_particles_controller.h"
#include "race/session/participants/player_context.h"

namespace zr {

template struct Registered<VFXGetDamageEffect>;
template struct Registered<VFXOnCarHit>;
template struct Registered<VFXOnCarDestruct>;
template struct Registered<CarDamagePredictionVisualizer>;

// The player's car may not exist yet when this is enabled, so the subscription waits for it,
// looking once a frame.
Routine VFXGetDamageEffect::ListenToPlayer() {
  while (!PlayerContext::Car()) co_await NextFrame();
  _gameplayDestructible = PlayerContext::Car()->Destructible();
  _gameplayDestructible->onGetDamage.Add(this, &VFXGetDamageEffect::OnGetDamage);
}

void VFXGetDamageEffect::OnGetDamage(Collidable&) {
  // A new hit starts the flash afresh. With a duration of 0.5, a second hit after 0.3 seconds
  // keeps the vignette on until 0.8; without the stop, the first routine would hide it at 0.5.
  StopAllRoutines();
  StartRoutine(Flash());
}

Routine VFXGetDamageEffect::Flash() {
  _fxHolder->SetActive(true);
  _animator->Play("RedVignette");
  co_await Seconds(_fxDuration);
  _fxHolder->SetActive(false);
}

void VFXGetDamageEffect::OnDisabled() {
  // A stopped flash never reaches its own switching off, so the holder is hidden here. The
  // destructible is none if this is disabled before a car was found.
  StopAllRoutines();
  SetActiveSafe(_fxHolder, false);
  if (_gameplayDestructible)
    _gameplayDestructible->onGetDamage.Remove(this, &VFXGetDamageEffect::OnGetDamage);
}

void VFXOnCarHit::OnHit(Collidable& sender, float, DamageType) {
  const Ref<VFXParticlesController> effect = TakeFromPool(_prefab);
  // No prototype, or a scene without a pool, means no effect.
  if (!effect) return;
  effect->Object().SetPosition(Object().Position());
  effect->Object().SetParent(sender.Object());
  SceneObjectPool::Destroy(effect);
}

void VFXOnCarDestruct::OnStartDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer>,
                                       const Contact*) {
  if (!CarVfxManager::Instance()) return;
  const CarExplosionEffect& explosion = CarVfxManager::CarExplosionEffect();
  // The default way lets a volume at this object's position override the look. The custom way asks
  // no volume and uses the prototypes set here.
  if (_useDefaultSettings)
    explosion.ApplyOnStartDestruct(sender.Object(), Object(), reason,
                                   OverrideCarDestructVfxVolume::Check(Object().Position()));
  else
    explosion.ApplyOnStartDestructCustom(sender.Object(), Object(), reason, _prefabBeforeDestruct,
                                         _beforeDestructAttachToCar, _prefabExplodeParts,
                                         _explodePartsAttachToCar);
}

void VFXOnCarDestruct::OnCarDestruct(SceneObject& car) {
  if (!CarVfxManager::Instance()) return;
  const CarExplosionEffect& explosion = CarVfxManager::CarExplosionEffect();
  // The same choice as at the start of the destruction, but the custom way now takes _prefab in
  // place of _prefabBeforeDestruct.
  if (_useDefaultSettings)
    explosion.ApplyOnDestruct(car, Object(), OverrideCarDestructVfxVolume::Check(Object().Position()));
  else
    explosion.ApplyOnDestructCustom(car, Object(), _prefab, _prefabExplodeParts, _explodePartsAttachToCar);
}

void CarDamagePredictionVisualizer::OnFrame() {
  // Last frame's cars are settled before the player is looked up, so they are reset even if the
  // player's car has gone since. A listed car may itself have gone, hence the check.
  for (const Ref<CarController>& car : _processedCars)
    if (car) car->Destructible()->predictedDamage = 0;
  _processedCars.clear();
  const Ref<CarController> player = PlayerContext::Car();
  if (!player) return;
  for (CarController* car : CarController::Instances())
    if (car != player.Get() &&
        Distance(car->Object().Position(), player->Object().Position()) < distanceToTarget)
      _processedCars.emplace_back(car);
}

void VFXGetDamageEffect::Describe(FieldTable& table) {
  using T = VFXGetDamageEffect;
  table.Field("fxHolder", &T::_fxHolder);
  table.Field("animator", &T::_animator);
  table.Field("fxDuration", &T::_fxDuration);
}

void VFXOnCarHit::Describe(FieldTable& table) { table.Field("prefab", &VFXOnCarHit::_prefab); }

void VFXOnCarDestruct::Describe(FieldTable& table) {
  using T = VFXOnCarDestruct;
  table.Field("useDefaultSettings", &T::_useDefaultSettings);
  table.Field("prefab", &T::_prefab);
  table.Field("prefabBeforeDestruct", &T::_prefabBeforeDestruct);
  table.Field("beforeDestructAttachToCar", &T::_beforeDestructAttachToCar);
  table.Field("prefabExplodeParts", &T::_prefabExplodeParts);
  table.Field("explodePartsAttachToCar", &T::_explodePartsAttachToCar);
}

void CarDamagePredictionVisualizer::Describe(FieldTable& table) {
  table.Field("distanceToTarget", &CarDamagePredictionVisualizer::distanceToTarget);
}

}  // namespace zr
