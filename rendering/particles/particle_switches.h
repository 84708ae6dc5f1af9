#pragma once

#include "platform/scene/object.h"

namespace zr {

class ParticleSystem;
class ParticleSystemRenderer;

// Switches the renderer of the particle system on its object off while the system is stopped and empty.
class ParticleSystemOptimizer : public Component {
 public:
  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable&) {}

 private:
  Ref<ParticleSystem> _particleSystem;
  Ref<ParticleSystemRenderer> _particleSystemRenderer;
  bool _isRenderingEnabled = false;
};

// Plays and stops the particle system on its object as a flag says, which an animation can key.
class ParticleSystemPlayPauseController : public Component {
 public:
  bool play = false;

  void OnCreated() override { Apply(); }
  // Once more: the system may have been enabled after this, and started by itself.
  void OnStarted() override { Apply(); }
  void OnLateFrame() override;
  static void Describe(FieldTable& table) { table.Field("_play", &ParticleSystemPlayPauseController::play); }

 private:
  void Apply();

  bool _isPlay = false;  // as last applied
};

// Keeps its object level however its parent pitches.
class PreventRotation : public Component {
 public:
  void OnCreated() override { _localRotation = Object().LocalRotation(); }
  void OnFrame() override;
  static void Describe(FieldTable&) {}

 private:
  Quat _localRotation;  // at rest
};

}  // namespace zr
