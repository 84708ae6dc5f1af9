/*
 * Slows opponents near the car once, then hangs a shield on it whose trigger slows cars and
 * collects power-ups on contact. Wave and shield share ApplyEngineEffects, which decides who is
 * slowed and tells onShocked. The shield closes by its own timer, set to the ability's duration,
 * or sooner when Terminate asks it to. Either way its onDeactivate leads to OnShieldGone, which
 * clears the reference, so _shieldEffect stays set while the closing animation still plays.
 */
#include "race/gameplay/fill_abilities/car_ability_emp_blast.h"

#include "foundation/maths/math_utils.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/collider_trigger.h"
#include "race/gameplay/collisions/car_collision_effect_manager.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/session/participants/participant.h"

namespace zr {

void CarAbilityEmpBlast::SetupInternal() {
  if (settings) Car().onSpawn.Add(this, &CarAbilityEmpBlast::OnSpawn);
}

bool CarAbilityEmpBlast::ApplyInternal() {
  for (CarController* other : CarController::Instances()) {
    if (other == &Car() || !other->Player() || other->Player()->isNotPlayable) continue;
    // Both sides are squared, which spares the root. With a range of 20 the limit is 400: a car 4
    // m aside and 15 m ahead gives 241 and is hit, one 40 m ahead gives 1616 and is not.
    if (Distance2(other->Object().Position(), Object().Position()) <= Range() * Range())
      ApplyEngineEffects(*other);
  }
  if (settings->wavePrefab) SceneObjectPool::Create(settings->wavePrefab)->AttachTo(Object(), {}, Range());
  if (!settings->shieldPrefab) return true;

  // A shield from the last activation may still be closing. It has to go before the new one is
  // stored, because its OnShieldGone empties _shieldEffect.
  if (_shieldEffect) _shieldEffect->StopNow();
  _shieldEffect = SceneObjectPool::Create(settings->shieldPrefab);
  _shieldEffect->AttachTo(Object(), {}, settings->shieldRadius);
  _shieldEffect->Init(Duration());
  _shieldEffect->onDeactivate.Add(this, &CarAbilityEmpBlast::OnShieldGone);
  _shieldEffect->effectVolumeTrigger->onEnter.Add(this, &CarAbilityEmpBlast::OnShieldTouched);
  return true;
}

void CarAbilityEmpBlast::ApplyEngineEffects(CarController& victim) const {
  constexpr float slowestVictim = 10;  // m/s
  constexpr float shownSeconds = 5;
  // A car at exactly 10 m/s is left alone, and onShocked isn't told of it.
  if (IsTeamMate(victim) || victim.CurrentSpeedMs() <= slowestVictim) return;
  const float seconds = settings->engineEffectDuration;
  // The velocity is negative, against the victim's direction of travel. A deceleration of 3.6 km/h
  // per second over 10 seconds makes 36 km/h, passed as -10 m/s.
  CarCollisionEffectManager::Instance()->StartForwardVelocityEffect(
      *victim.GetCollidable(), *Car().GetCollidable(),
      -settings->victimDeccelerationKmphPerSecond * seconds * mpsPerKmh, {}, seconds);
  if (settings->engineDisableEffect) {
    EmpEngineDisableEffect& effect = *SceneObjectPool::Create(settings->engineDisableEffect);
    effect.AttachTo(victim.Object());
    effect.DeactivateAfter(shownSeconds);
  }
  onShocked.SafetyInvoke(victim, seconds);
}

void CarAbilityEmpBlast::OnShieldTouched(Collider& other) {
  if (const Ref<Collidable> car = Collidable::GetCarCollidable(other))
    ApplyEngineEffects(*car->GetCarController());
  else if (const Ref<PowerUp> powerUp = other.Get<PowerUp>();
           powerUp && other.Object().layer == PowerUp::Layer())
    powerUp->Collect(Car());
}

void CarAbilityEmpBlast::OnShieldGone(EmpShieldEffect& shield) {
  // The shield is pooled, so handlers left on it would still call this ability when another car
  // wears it.
  shield.onDeactivate.Remove(this, &CarAbilityEmpBlast::OnShieldGone);
  shield.effectVolumeTrigger->onEnter.Remove(this, &CarAbilityEmpBlast::OnShieldTouched);
  _shieldEffect = {};
}

void CarAbilityEmpBlast::OnSpawn() {
  // This comes first because Terminate would merely start the closing animation, and would return
  // early for an ability that has ended while its shield is still closing.
  if (_shieldEffect) _shieldEffect->StopNow();
  Terminate();
}

void CarAbilityEmpBlast::Terminate() {
  // Without this, a call after the end would reach Stop and start the shield's closing over again.
  if (!IsActive()) return;
  CarAbilityAbstract::Terminate();
  if (_shieldEffect) _shieldEffect->Stop();
}

// Returns true if the shield takes the hit, which also ends the ability. A refused hit, such as a
// trap or a collision from the front, leaves it running.
bool CarAbilityEmpBlast::ValidateShieldig(CarHitDirection hitDirection, DamageType damageType) {
  const bool isCollision = damageType == DamageType::Collision || damageType == DamageType::JamCollision ||
                           damageType == DamageType::BooostCollision;
  if (hitDirection != CarHitDirection::Rear || !isCollision || !IsActive()) return false;
  Terminate();
  return true;
}

void CarAbilitySettingsEmp::Describe(FieldTable& table) {
  using T = CarAbilitySettingsEmp;
  table.Field("waveRadius", &T::waveRadius).Field("engineEffectDuration", &T::engineEffectDuration);
  table.Field("victimDeccelerationKmphPerSecond", &T::victimDeccelerationKmphPerSecond)
      .Field("shieldRadius", &T::shieldRadius);
  table.Field("wavePrefab", &T::wavePrefab)
      .Field("engineDisableEffect", &T::engineDisableEffect)
      .Field("shieldPrefab", &T::shieldPrefab);
}
template struct Registered<CarAbilitySettingsEmp>;

void CarAbilityEmpBlast::Describe(FieldTable& table) {
  CarAbilityAbstract::Describe(table);
  table.Field("settings", &CarAbilityEmpBlast::settings);
}
template struct Registered<CarAbilityEmpBlast>;

}  // namespace zr
