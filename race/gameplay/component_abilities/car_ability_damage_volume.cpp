/*
 * Gives a pooled sphere its radius and lifetime, counts the lifetime down frame by frame, and
 * tells the listeners of its end before the pooled effect is deactivated. A volume with
 * dontDestroy skips the countdown.
 */
#include "race/gameplay/component_abilities/car_ability_damage_volume.h"

#include <utility>

#include "platform/core/time.h"
#include "platform/physics/physics.h"

namespace zr {

void CarAbilityDamageVolume::Setup() {
  _timeToDeactivation = lifeTime;
  // The exchange stores the new radius and returns the old one, so the collider is rebuilt only on
  // a change: going from 1 to 3 rebuilds it, staying at 3 does not.
  if (const Ref<SphereCollider> sphere = Get<SphereCollider>();
      sphere && std::exchange(sphere->radius, radius) != radius)
    sphere->Rebuild();
  Object().SetActive(true);
}

void CarAbilityDamageVolume::Deactivate() {
  if (Object().IsActive()) onDamageVolumeDeactivate.SafetyInvoke(*this);
  PooledEffect::Deactivate();
}

void CarAbilityDamageVolume::OnFrame() {
  if (dontDestroy) return;
  if (IsActive())
    _timeToDeactivation -= Time::Delta();
  else
    Deactivate();
}

void CarAbilityDamageVolume::Describe(FieldTable& table) {
  using T = CarAbilityDamageVolume;
  table.Field("dontDestroy", &T::dontDestroy).Field("radius", &T::radius).Field("lifeTime", &T::lifeTime);
}
template struct Registered<CarAbilityDamageVolume>;

}  // namespace zr
