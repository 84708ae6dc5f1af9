/*
 * Turns the car into a phantom that damages the cars it overlaps and can't turn back while
 * something blocks it. Show changes the layer, the look and the damage volume together. The
 * volume's enter and leave events keep the list that Stop checks, while its stay events deal the
 * damage. As Stop may refuse, WaitAndStop repeats it until the ability has ended.
 */
#include "race/gameplay/attack_abilities/car_ability_phantom.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_layers.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"

namespace zr {

void CarAbilityPhantom::OnCreated() {
  // Saved by index, so the renderers' order must not change afterwards. This has to happen while
  // they still wear their normal materials.
  for (const Ref<MeshRenderer>& renderer : abilityAffectedMeshRenderers)
    _initialMaterials.push_back(renderer->materials);
  damageVolume->onDamageVolumeStay.Add(this, &CarAbilityPhantom::OnVolumeStay);
  damageVolume->onDamageVolumeEnter.Add(
      this, [this](Collider& other) { _objectsInDamageVolume.emplace_back(other); });
  damageVolume->onDamageVolumeLeave.Add(
      this, [this](Collider& other) { std::erase(_objectsInDamageVolume, Ref(other)); });
}

void CarAbilityPhantom::Show(bool on) {
  // A wreck stays on the wrecks' layer, on which it meets the road.
  if (!Car().IsDestroy()) Object().layer = on ? CarLayers::Phantom() : CarLayers::Car();
  ShowLook(on);
  damageVolume->Object().SetActive(on);
  // Old entries would otherwise block a later Stop, as a volume that is switched off may not
  // report who leaves.
  _objectsInDamageVolume.clear();
}

void CarAbilityPhantom::ShowLook(bool on) {
  // Counts the saved sets, so no renderer is touched before OnCreated. A renderer with three
  // materials gets the phantom material three times, one for each slot.
  for (size_t i = 0; i < _initialMaterials.size(); ++i) {
    const Ref<MeshRenderer>& renderer = abilityAffectedMeshRenderers[i];
    if (renderer)
      renderer->materials =
          on ? std::vector(renderer->MaterialCount(), phantomBodyMaterial) : _initialMaterials[i];
  }
  SetActiveSafe(phantomWheels, on);
  SetActiveSafe(wheels, !on);
  SetActiveSafe(shadows, !on);
  for (const Ref<ParticleSystem>& fog : {fogCover, fogTrail})
    if (fog) on ? fog->Play() : fog->Stop();
  if (!on || !fogActivation) return;
  // Stopped first so that the burst starts anew even if the last one is still playing.
  fogActivation->Stop();
  fogActivation->Play();
}

// A collider that is switched off or gone reports no exit, and blocks nothing.
void CarAbilityPhantom::Stop() {
  // Only cars and destructible obstacles block; other colliders in the volume don't. Callers must
  // check IsActive afterwards to learn whether the stop took place.
  const bool isBlocked = std::ranges::any_of(_objectsInDamageVolume, [](const Ref<Collider>& inside) {
    return inside && inside->IsActiveAndEnabled() &&
           (Collidable::GetCarCollidable(*inside) || inside->Object().layer == DestructibleObstacle::Layer());
  });
  if (!isBlocked) ComponentAbility::Stop();
}

// An inactive object gets a single attempt, which may be refused, instead of a routine.
void CarAbilityPhantom::WaitAndStop() {
  if (Object().IsActiveInHierarchy())
    StartRoutine(StopWhenFree());
  else
    Stop();
}

Routine CarAbilityPhantom::StopWhenFree() {
  // Tries at once and then once a frame. It also ends if something else stops the ability.
  for (Stop(); IsActive(); Stop()) co_await NextFrame();
}

void CarAbilityPhantom::OnVolumeStay(Collider& other) {
  const Ref<Collidable> victim = VictimOf(other);
  // A phantom whose own car is destroyed deals no damage.
  if (!victim || !Car().Destructible()->IsAlive() ||
      (victim->ShieldAbility() && victim->ShieldAbility()->IsUndamagable()))
    return;
  // Sparks appear halfway between the cars: for x at 10 and 14, at 12.
  damageEffect->Object().SetPosition((Object().Position() + victim->Object().Position()) / 2);
  damageEffect->Emit(damageEmissionCount);
  // Each stay event deals one step's share: 50 per second with a step of 0.02 s makes 1.
  DealDamage(*victim, damagePerSecond * Time::Step());
  // Left in the list, a destroyed car could keep Stop blocked for as long as its collider is
  // active.
  if (!victim->IsAlive())
    std::erase(_objectsInDamageVolume, Ref(other));  // the volume doesn't see wrecks leave
}

void CarAbilityPhantom::Describe(FieldTable& table) {
  using T = CarAbilityPhantom;
  ComponentAbility::Describe(table);
  table.Field("damagePerSecond", &T::damagePerSecond).Field("damageVolume", &T::damageVolume);
  table.Field("abilityAffectedMeshRenderers", &T::abilityAffectedMeshRenderers)
      .Field("phantomBodyMaterial", &T::phantomBodyMaterial);
  table.Field("phantomWheels", &T::phantomWheels).Field("wheels", &T::wheels).Field("shadows", &T::shadows);
  table.Field("fogActivation", &T::fogActivation)
      .Field("fogCover", &T::fogCover)
      .Field("fogTrail", &T::fogTrail);
  table.Field("damageEffect", &T::damageEffect).Field("damageEmissionCount", &T::damageEmissionCount);
}
template struct Registered<CarAbilityPhantom>;

}  // namespace zr
