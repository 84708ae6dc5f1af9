/*
 * Hides idle particle renderers, plays or stops a system as a flag changes, and holds an object
 * level under a pitching parent.
 */
#include "rendering/particles/particle_switches.h"

#include <utility>

#include "platform/particles/particle_system.h"
#include "platform/particles/particle_system_renderer.h"

namespace zr {

template struct Registered<ParticleSystemOptimizer>;
template struct Registered<ParticleSystemPlayPauseController>;
template struct Registered<PreventRotation>;

void ParticleSystemOptimizer::OnCreated() {
  _particleSystem = Get<ParticleSystem>();
  _particleSystemRenderer = Get<ParticleSystemRenderer>();
  if (!_particleSystemRenderer) _particleSystemRenderer = Object().Add<ParticleSystemRenderer>();
  // Agrees with _isRenderingEnabled, which starts false, so the first frame with particles counts
  // as a change.
  _particleSystemRenderer->SetEnabled(false);
}

void ParticleSystemOptimizer::OnFrame() {
  const bool isNeeded = !_particleSystem->IsStopped() || _particleSystem->ParticleCount() > 0;
  if (std::exchange(_isRenderingEnabled, isNeeded) != isNeeded) _particleSystemRenderer->SetEnabled(isNeeded);
}

void ParticleSystemPlayPauseController::OnLateFrame() {
  if (play != _isPlay) Apply();
}

void ParticleSystemPlayPauseController::Apply() {
  _isPlay = play;
  if (play)
    Get<ParticleSystem>()->Play();
  else
    Get<ParticleSystem>()->Stop();
}

void PreventRotation::OnFrame() {
  const SceneObject& parent = *Object().Parent();
  const Vec3 levelForward = Normalized(Cross(parent.Right(), Vec3::Up()));
  // A parent whose up is (0, 0.5, 0.87) and right is (1, 0, 0) has a pitch of 60 degrees, so the
  // object gets -60 on top of its resting rotation. The object must have a parent.
  const float pitch = std::atan2(Dot(parent.Up(), levelForward), parent.Up().y) * degreesPerRadian;
  Object().SetLocalRotation(Quat::AngleAxis(-pitch, Vec3::Right()) * _localRotation);
}

}  // namespace zr
