/*
 * Shows the destruction of a car as a particle effect plus a set of loose parts.
 * CarExplosionEffect picks the settings for the explosion type, and all its Apply methods end in
 * ApplyOnStartDestructCustom, which takes both from their pools and places them at the target.
 * Showing an ExplodeCarParts object starts its Explode routine, which releases the parts one by
 * one, waits and hides the object again. Hiding it, by whatever cause, ends the routine, hides the
 * parts and hands the object back to the pool.
 */
#include "graphics/car_fx/hits/car_explosion_effect.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "graphics/track_fx/one_shots/one_shot_effects.h"
#include "platform/core/log.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/renderer.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/gameplay/effects/active_camera.h"
#include "race/gameplay/effects/vfx_particles_controller.h"

namespace zr {

template struct Registered<ExplodeCarParts>;

// The poses are noted once, before the first flight moves the parts, so that each reuse can start
// from them.
void ExplodeCarParts::OnCreated() {
  for (const Ref<Body>& part : _parts) {
    _positions.push_back(part->Object().LocalPosition());
    _rotations.push_back(part->Object().LocalRotation());
  }
}

// The parts are hidden and gathered first, since showing the object starts Explode, which expects
// them as its children.
void ExplodeCarParts::Activate() {
  SetActiveSafe(_parts, false);
  SetParentsForParts();
  Object().SetActive(true);
}

Routine ExplodeCarParts::Explode() {
  // ApplyOnStartDestructCustom positions the object only after taking it from the pool; the wait
  // of a frame lets that happen before the first part leaves.
  co_await NextFrame();
  for (size_t i = 0; i < _parts.size(); ++i) {
    Body& part = *_parts[i];
    // The noted pose is local, so it must be set while the part is still a child. If the object
    // rides on a moving target, later parts leave from where it is by then.
    part.Object().SetLocalPose(_positions[i], _rotations[i]);
    part.Object().SetParent({});
    part.Object().SetActive(true);
    // The push grows with the distance from the shifted centre: a part 2 metres away with a power
    // of 3 to 5 gets an impulse of 6 to 10, outwards. A part exactly at the centre gets none.
    const Vec3 offset = part.Position() - (Object().Position() + _explodeCenterShift);
    part.Add(offset * EffectsRandom().Range(_power.x, _power.y), Body::Push::Impulse);
    part.AddTorque(offset * EffectsRandom().Range(_torquePower.x, _torquePower.y), Body::Push::Impulse);
    co_await Seconds(_partsDelay);
  }
  // The delay also follows the last part, so 4 parts with a delay of 0.1 and a life time of 3 are
  // hidden 3.4 seconds after the first has left.
  co_await Seconds(_lifeTime);
  Deactivate();
}

// A door that flies past the camera would cover a third of the picture.
void ExplodeCarParts::OnLateFrame() {
  constexpr float nearest = 8;  // metres
  const Ref<Camera> camera = ActiveRenderingCamera();
  if (!camera) return;
  // Checked anew in each frame, so a part shows again once it is more than 8 metres away. Only the
  // renderer is switched, and the body flies on.
  for (const Ref<Body>& part : _parts)
    if (const Ref<MeshRenderer> renderer = part->Get<MeshRenderer>())
      renderer->SetEnabled(Distance(part->Object().Position(), camera->Object().Position()) > nearest);
}

void ExplodeCarParts::OnDisabled() {
  StopAllRoutines();
  // Parts in flight are no longer children, so hiding the object does not hide them.
  SetActiveSafe(_parts, false);
  SceneObjectPool::Destroy(this);
}

void ExplodeCarParts::SetParentsForParts() const {
  for (const Ref<Body>& part : _parts) part->Object().SetParent(Object());
}

const CarExplosionEffect::ExplosionSettings* CarExplosionEffect::Find(ExplosionType type) const {
  const auto found = std::ranges::find(_settings, type, &ExplosionSettings::type);
  if (found != _settings.end()) return &*found;
  LogError("Destruct vfx settings nto found!");
  return nullptr;
}

void CarExplosionEffect::ApplyOnDestruct(SceneObject& sender, SceneObject& target, ExplosionType type) const {
  if (const ExplosionSettings* entry = Find(type))
    ApplyOnDestructCustom(sender, target, entry->prefab, entry->prefabExplodeParts,
                          entry->explodePartsAttachToCar);
}

void CarExplosionEffect::ApplyOnDestructCustom(SceneObject& sender, SceneObject& target,
                                               Ref<VFXParticlesController> prefab, Ref<ExplodeCarParts> parts,
                                               bool attachParts) const {
  // The effect of a completed destruction always hangs on the target. As the reason is None, the
  // parts do so too, whatever attachParts says.
  ApplyOnStartDestructCustom(sender, target, DestructReason::None, prefab, true, parts, attachParts);
}

void CarExplosionEffect::ApplyOnStartDestruct(SceneObject& sender, SceneObject& target, DestructReason reason,
                                              ExplosionType type) const {
  if (const ExplosionSettings* entry = Find(type))
    ApplyOnStartDestructCustom(sender, target, reason, entry->prefabBeforeDestruct,
                               entry->beforeDestructAttachToCar, entry->prefabExplodeParts,
                               entry->explodePartsAttachToCar);
}

void CarExplosionEffect::ApplyOnStartDestructCustom(SceneObject& sender, SceneObject& target,
                                                    DestructReason reason, Ref<VFXParticlesController> prefab,
                                                    bool attach, Ref<ExplodeCarParts> parts,
                                                    bool attachParts) const {
  // Without a main effect the loose parts are left out as well.
  if (!prefab)
    return LogError("Car '{0}' destrut effect can't create, prefab is null!", GetRoot(sender).name);
  const Ref<VFXParticlesController> effect = TakeFromPool(prefab);
  if (!effect) return;
  effect->Object().SetParent(attach ? &target : nullptr);
  effect->SetTransform(target.Position(), target.Rotation());
  // An effect that comes back from the pool may have this component already, so one is added only
  // where it is lacking.
  GetOrCreate<VFXAutoDestroy>(effect)->method = VFXAutoDestroy::DestructionMethod::VfxParticlesControllerPool;

  const Ref<ExplodeCarParts> flying = TakeFromPool(parts);
  if (!flying) return;
  flying->Object().SetPosition(target.Position());
  // attachParts matters only for TrapGator, where false leaves the parts free in the world. For
  // other reasons they hang on the target until each is released.
  flying->Object().SetParent(reason == DestructReason::TrapGator && !attachParts ? nullptr : &target);
}

void ExplodeCarParts::Describe(FieldTable& table) {
  using T = ExplodeCarParts;
  // The order of this list is the order in which the parts leave.
  table.Field("parts", &T::_parts);
  table.Field("power", &T::_power);
  table.Field("torquePower", &T::_torquePower);
  table.Field("explodeCenterShift", &T::_explodeCenterShift);
  table.Field("partsDelay", &T::_partsDelay);
  table.Field("lifeTime", &T::_lifeTime);
}

void CarExplosionEffect::ExplosionSettings::Describe(FieldTable& table) {
  using T = ExplosionSettings;
  table.Field("type", &T::type);
  table.Field("prefabExplodeParts", &T::prefabExplodeParts);
  table.Field("explodePartsAttachToCar", &T::explodePartsAttachToCar);
  table.Field("prefabBeforeDestruct", &T::prefabBeforeDestruct);
  table.Field("beforeDestructAttachToCar", &T::beforeDestructAttachToCar);
  table.Field("prefab", &T::prefab);
}

void CarExplosionEffect::Describe(FieldTable& table) {
  table.Field("settings", &CarExplosionEffect::_settings);
}

}  // namespace zr
