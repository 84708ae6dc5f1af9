/*
 * Drops pooled damage volumes behind the moving car and collects the colliders they report.
 * OnFrame turns the collected colliders into damage and empties the list, so each frame starts
 * afresh. Volumes outlast the run that dropped them, and each is unsubscribed when it is
 * deactivated.
 */
#include "race/gameplay/attack_abilities/car_ability_flametrack.h"

#include <algorithm>

#include "foundation/maths/math_utils.h"
#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

void CarAbilityFlametrack::Apply() {
  // Applying again during a run must not reset the spacing or discard collected colliders.
  if (IsActive()) return;
  _previousDamageVolumePlace = Object().Position();
  // Volumes of an earlier run may have reported colliders since it stopped; these must not be
  // damaged at the start of the new one.
  _uniqueObjectsInDamageVolumes.clear();
  ComponentAbility::Apply();
}

void CarAbilityFlametrack::Show(bool on) {
  for (const Ref<ParticleSystem>& effect : effectsToPlay)
    if (effect) on ? effect->Play() : effect->Stop();
  SetActiveSafe(effectsToSwitch, on);
}

// Leaves the particle systems alone, unlike Show.
void CarAbilityFlametrack::ShowFailLook(bool on) { SetActiveSafe(effectsToSwitch, on); }

// Changes only the look: the damage volumes keep their own lifetime.
void CarAbilityFlametrack::SetTrailDuration(float velocity) const {
  for (const Ref<ParticleSystem>& effect : effectsToPlay)
    effect->startLifetime = durationOverSpeed.Evaluate(velocity);
}

void CarAbilityFlametrack::OnFrame() {
  if (!IsRunningInRace()) return;
  DropVolumeWhenDue();
  for (const Ref<Collider>& inside : _uniqueObjectsInDamageVolumes) {
    // A collider may have gone since it was reported.
    const Ref<Collidable> victim = inside ? VictimOf(*inside) : nullptr;
    if (victim && !(victim->ShieldAbility() && victim->ShieldAbility()->IsUndamagable()))
      DealDamage(*victim, damagePerSecond * Time::Step());
  }
  // Without this, a car that has left the trail would go on taking damage.
  _uniqueObjectsInDamageVolumes.clear();
  StopWithItsCar();
}

// A car that is held or carried leaves no trail.
void CarAbilityFlametrack::DropVolumeWhenDue() {
  const Vec3 place = Object().Position() + Object().Rotation() * damageVolumePlacementOffset;
  // Compares squares: with a spacing of 2, a distance of 1.9 gives 3.61, less than 4, and waits.
  // At most one volume is dropped per call, so a car covering 3 m in a frame leaves a 3 m gap.
  if (Distance2(place, _previousDamageVolumePlace) < damageVolumeSpacing * damageVolumeSpacing) return;
  const bool isHeld = Car().GetCollidable()->Rigidbody()->isKinematic;
  Show(!isHeld);
  // The previous place is kept while the car is held, so the check repeats each frame and a volume
  // can drop as soon as the car is free.
  if (isHeld) return;

  // Stored before the pool is asked; if it has no volume to give, the next try comes a full
  // spacing later.
  _previousDamageVolumePlace = place;
  const Ref<CarAbilityDamageVolume> volume = SceneObjectPool::Create(damageVolumePrefab);
  if (!volume) return;
  volume->Object().SetPose(place, Object().Rotation());
  volume->onDamageVolumeStay.Add(this, &CarAbilityFlametrack::OnVolumeStay);
  volume->onDamageVolumeDeactivate.Add(this, &CarAbilityFlametrack::OnVolumeDeactivate);
}

void CarAbilityFlametrack::OnVolumeStay(Collider& other) {
  if (std::ranges::count(_uniqueObjectsInDamageVolumes, Ref(other)) == 0)
    _uniqueObjectsInDamageVolumes.emplace_back(other);
}

void CarAbilityFlametrack::OnVolumeDeactivate(CarAbilityDamageVolume& volume) {
  // The volume returns to use through the pool, so a handler left on it would still report to this
  // ability.
  volume.onDamageVolumeStay.Remove(this, &CarAbilityFlametrack::OnVolumeStay);
  volume.onDamageVolumeDeactivate.Remove(this, &CarAbilityFlametrack::OnVolumeDeactivate);
}

void CarAbilityFlametrack::Describe(FieldTable& table) {
  using T = CarAbilityFlametrack;
  ComponentAbility::Describe(table);
  table.Field("damagePerSecond", &T::damagePerSecond).Field("damageVolumeSpacing", &T::damageVolumeSpacing);
  table.Field("damageVolumePlacementOffset", &T::damageVolumePlacementOffset)
      .Field("damageVolumePrefab", &T::damageVolumePrefab);
  table.Field("durationOverSpeed", &T::durationOverSpeed)
      .Field("effectsToPlay", &T::effectsToPlay)
      .Field("effectsToSwitch", &T::effectsToSwitch);
}
template struct Registered<CarAbilityFlametrack>;

}  // namespace zr
