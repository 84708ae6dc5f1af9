#pragma once

#include <vector>

#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

class ParticleSystem;

// A pooled particle effect: all particle systems on its object and below it, played together. For a one-shot effect,
// take it from the pool, place it, and call Play and Deactivate: it stays until its particles have died out.
class VFXParticlesController : public PooledEffect {
 public:
  bool returnToPool = false;  // hands itself back once a deactivation has finished

  void Play();
  void Play(const Vec3& position, const Quat& rotation);
  void Stop();
  void SetTransform(const Vec3& position, const Quat& rotation) { Object().SetPose(position, rotation); }
  bool IsPlaying() const;
  void SetPlaying(bool playing) { playing ? Play() : Stop(); }
  const std::vector<Ref<ParticleSystem>>& ParticleSystems() const { return _particleSystems; }

  void Activate() override;
  void Deactivate() override;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Routine HideWhenFinished();
  void Hide();

  std::vector<Ref<ParticleSystem>> _particleSystems;
  Routine _wait;
};

}  // namespace zr
