/*
 * Burns cars by sweeping each flame's capsule through the physics scene in every frame of a
 * running ability. No contacts are remembered between frames, so damage ends as soon as the sweep
 * misses. Show only switches the visible flames.
 */
#include "race/gameplay/attack_abilities/car_ability_flamethrower.h"

#include <ranges>

#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_layers.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

void CarAbilityFlamethrower::Show(bool on) {
  for (const Flame& flame : flames) SetActiveSafe(flame.flameFx, on);
}

void CarAbilityFlamethrower::OnFrame() {
  if (!IsRunningInRace()) return;
  StopWithItsCar();
  // Every flame needs a volume, as it is dereferenced unchecked.
  for (const Flame& flame : flames) Burn(*flame.flameVolume);
}

// Sweeps a sphere from the capsule's lower end to its upper one.
void CarAbilityFlamethrower::Burn(const CapsuleCollider& volume) const {
  const SceneObject& place = volume.Object();
  // Distance from the capsule's centre to the centre of either end sphere. A height of 4 and a
  // radius of 0.5 give 1.5, so the sphere travels 3 m and covers the full 4. The height must be at
  // least twice the radius.
  const float halfWay = volume.height / 2 - volume.radius;
  const Ray sweep{place.Position() + place.Rotation() * (volume.center - Vec3::Up() * halfWay), place.Up()};
  std::array<RayHit, 16> hits;
  const int count = Object().InScene().Physics().SphereCastAll(sweep, volume.radius, 2 * halfWay,
                                                               CarLayers::LayerMask(), hits);
  for (const RayHit& hit : hits | std::views::take(count)) {
    const Ref<Collidable> victim = hit.collider ? VictimOf(*hit.collider) : nullptr;
    // The shield is asked about the point that was hit, so a partial shield protects only what it
    // covers. At 30 damage per second, a frame of 0.02 s costs 0.6.
    if (victim && !(victim->ShieldAbility() && victim->ShieldAbility()->IsPointShielded(hit.point)))
      DealDamage(*victim, damagePerSecond * Time::Delta());
  }
}

void CarAbilityFlamethrower::Flame::Describe(FieldTable& table) {
  table.Field("flameFx", &Flame::flameFx).Field("flameVolume", &Flame::flameVolume);
}

void CarAbilityFlamethrower::Describe(FieldTable& table) {
  using T = CarAbilityFlamethrower;
  ComponentAbility::Describe(table);
  table.Field("flamethrowerType", &T::flamethrowerType)
      .Field("flames", &T::flames)
      .Field("damagePerSecond", &T::damagePerSecond);
}
template struct Registered<CarAbilityFlamethrower>;

}  // namespace zr
