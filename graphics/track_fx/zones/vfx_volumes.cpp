/*
 * Fires a timed effect when the player's car enters a trigger, and picks the explosion for cars
 * wrecked inside marked boxes. The trigger's path runs from OnTriggerEnter, which shows the effect
 * and starts the animations and the full-screen effect, to the HideLater routine, which ends the
 * run. The explosion boxes put themselves in a shared list while they are enabled, and the static
 * Check searches that list by position.
 */
#include "graphics/track_fx/zones/vfx_volumes.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "rendering/screen_effects/full_screen_fx.h"

namespace zr {

template struct Registered<VfxTriggerVolume>;
template struct Registered<OverrideCarDestructVfxVolume>;

namespace {

// Check is static and has no volume to ask, so the enabled ones are listed here, the one enabled
// first in front. The pointers own nothing: a volume has to take itself out before it goes away.
struct ExplosionVolumes {
  std::vector<OverrideCarDestructVfxVolume*> enabled;
};

}  // namespace

void VfxTriggerVolume::OnStarted() {
  if (_deactivateOnStart) SetActiveSafe(_effect, false);
  _collider = Get<Collider>();
  _collider->SetTrigger(true);
}

void VfxTriggerVolume::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (!car || !car->IsPlayerCar() || Time::Now() < _cooldownTimer || _isActive) return;
  _isActive = true;
  // With a duration of 1 and a cooldown of 1, an entry at 10 s hides the effect at 11 s and can
  // fire again from 12 s.
  _cooldownTimer = Time::Now() + _cooldown + _duration;
  SetActiveSafe(_effect, true);
  if (_effect && _showAtContactPosition) MoveEffectTowards(other.Object().Position());
  PlayRandomAnimation();
  for (const AnimatorTrigger& entry : animatorTriggers)
    if (entry.animator) entry.animator->SetTrigger(entry.trigger);
  if (_fullScreenFX) _fullScreenFX->Play();
  StartRoutine(HideLater());
}

// The caller has made sure that there is an effect. A frozen axis keeps the effect's own
// coordinate; the others take that of the point in the collider's bounds nearest the visitor.
void VfxTriggerVolume::MoveEffectTowards(const Vec3& visitor) const {
  const Vec3 own = _effect->Position(), contact = _collider->WorldBounds().ClosestPoint(visitor);
  _effect->SetPosition(
      {(_freezeX ? own : contact).x, (_freezeY ? own : contact).y, (_freezeZ ? own : contact).z});
}

void VfxTriggerVolume::PlayRandomAnimation() const {
  // Returns a reference into the list, which must not be empty. The test of `valid` below covers
  // one call, and IsValid, which refuses entries without names, the other.
  const auto anyOf = [](const auto& list) -> const auto& {
    return list[static_cast<size_t>(EffectsRandom().Range(0, static_cast<int>(list.size())))];
  };
  std::vector<const AnimationEntry*> valid;
  for (const AnimationEntry& entry : animations)
    if (entry.IsValid()) valid.push_back(&entry);
  if (valid.empty()) return;
  const AnimationEntry& entry = *anyOf(valid);
  entry.animation->Play(anyOf(entry.animationNames));
}

Routine VfxTriggerVolume::HideLater() {
  co_await Seconds(_duration);
  SetActiveSafe(_effect, false);
  _isActive = false;
}

CarExplosionEffect::ExplosionType OverrideCarDestructVfxVolume::Check(const Vec3& position) {
  for (const OverrideCarDestructVfxVolume* volume : WorldState<ExplosionVolumes>().enabled)
    if (volume->Get<BoxCollider>()->WorldBounds().Contains(position)) return volume->_type;
  return CarExplosionEffect::ExplosionType::Default;
}

void OverrideCarDestructVfxVolume::OnEnabled() { WorldState<ExplosionVolumes>().enabled.push_back(this); }

// Enabling it again puts it at the end of the list, so where boxes overlap it then yields to those
// that stayed enabled.
void OverrideCarDestructVfxVolume::OnDisabled() { std::erase(WorldState<ExplosionVolumes>().enabled, this); }

void VfxTriggerVolume::AnimationEntry::Describe(FieldTable& table) {
  using T = AnimationEntry;
  table.Field("enabled", &T::enabled);
  table.Field("animation", &T::animation);
  table.Field("animationNames", &T::animationNames);
}

void VfxTriggerVolume::AnimatorTrigger::Describe(FieldTable& table) {
  using T = AnimatorTrigger;
  table.Field("animator", &T::animator);
  table.Field("trigger", &T::trigger);
}

void VfxTriggerVolume::Describe(FieldTable& table) {
  using T = VfxTriggerVolume;
  table.Field("effect", &T::_effect);
  table.Field("deactivateOnStart", &T::_deactivateOnStart);
  table.Field("duration", &T::_duration);
  table.Field("cooldown", &T::_cooldown);
  table.Field("showAtContactPosition", &T::_showAtContactPosition);
  table.Field("freezeX", &T::_freezeX);
  table.Field("freezeY", &T::_freezeY);
  table.Field("freezeZ", &T::_freezeZ);
  table.Field("animations", &T::animations);
  table.Field("animatorTriggers", &T::animatorTriggers);
  table.Field("fullScreenFX", &T::_fullScreenFX);
}

void OverrideCarDestructVfxVolume::Describe(FieldTable& table) {
  table.Field("type", &OverrideCarDestructVfxVolume::_type);
}

}  // namespace zr
