/*
 * Collects the particle systems once at creation and passes play, stop and clear on to them.
 * Deactivate doesn't hide the effect at once: a routine waits until no system plays, then puts it
 * under the pool and, if so set, hands it back.
 */
#include "race/gameplay/effects/vfx_particles_controller.h"

#include <algorithm>

#include "platform/particles/particle_system.h"

namespace zr {

void VFXParticlesController::OnCreated() {
  _particleSystems = Object().GetAllInChildren<ParticleSystem>(true);
}

void VFXParticlesController::Play() {
  for (const Ref<ParticleSystem>& system : _particleSystems) system->Play();
}

void VFXParticlesController::Play(const Vec3& position, const Quat& rotation) {
  Play();
  SetTransform(position, rotation);
}

void VFXParticlesController::Stop() {
  for (const Ref<ParticleSystem>& system : _particleSystems) system->Stop();
}

bool VFXParticlesController::IsPlaying() const {
  return std::ranges::any_of(_particleSystems, [](const auto& system) { return system->IsPlaying(); });
}

void VFXParticlesController::Activate() {
  // Otherwise particles left from the last use could show up again.
  for (const Ref<ParticleSystem>& system : _particleSystems) system->Clear();
  PooledEffect::Activate();
}

void VFXParticlesController::Deactivate() {
  // A second call restarts the wait, so that the effect is hidden once and not twice.
  _wait.Stop();
  // A routine needs an active object; without one there is nothing to see, and it hides at once.
  if (Object().IsActiveInHierarchy())
    _wait = StartRoutine(HideWhenFinished());
  else
    Hide();
}

Routine VFXParticlesController::HideWhenFinished() {
  // Waits for a frame's end before the first check, even if nothing plays yet.
  do co_await EndOfFrame();
  while (IsPlaying());
  Hide();
}

void VFXParticlesController::Hide() {
  HideUnderPool();
  if (returnToPool) SceneObjectPool::Destroy(this);
}

void VFXParticlesController::Describe(FieldTable& table) {
  table.Field("returnToPool", &VFXParticlesController::returnToPool);
}
template struct Registered<VFXParticlesController>;

}  // namespace zr
