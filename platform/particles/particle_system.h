#pragma once

#include <span>
#include <vector>

#include "platform/maths/curve.h"
#include "platform/maths/random.h"
#include "platform/particles/particle_values.h"
#include "platform/scene/object.h"

namespace zr {

// Emits and moves many small things: smoke, sparks, flames. The ParticleSystemRenderer on the same object draws
// them; one with default settings is added when there is none. Settings may be changed at any time and apply to the
// particles that start afterwards. A system loses its particles when it is switched off. Without a device particles
// only age, so that effects end at the same time everywhere.
//
//   "ParticleSystem": { "looping": false, "bursts": [{ "count": 30 }], "rateOverTime": 0, "startSpeed": [4, 9],
//                       "startColor": ["#FFD060", "#FF6010"], "sizeOverLife": [[0, 1], [1, 0]], "gravity": 1 },
//   "ParticleSystemRenderer": { "mode": "Stretched", "materials": ["materials/particles/glow"] }
class ParticleSystem : public Component {
 public:
  enum class Space { Local, World };  // local particles move with the object
  enum class Children { Included, Excluded };

  struct Particle {
    Vec3 position, velocity;      // in the system's space
    float age = 0, lifetime = 0;  // seconds
    float size = 0;               // metres, at the start
    float rotation = 0;           // degrees
    float spin = 0;               // degrees per second
    Color color;                  // at the start
  };

  // --- the run ---
  float duration = 1;  // seconds
  bool looping = true;
  bool playOnAwake = true;  // starts whenever it is switched on
  bool prewarm = false;     // a looping system starts as if it had already run once
  float startDelay = 0;     // seconds
  float simulationSpeed = 1;
  bool useRealTime = false;         // goes on while the game's time stands still
  bool pauseWhenInvisible = false;  // saves the simulation while no camera sees its particles
  Space space = Space::World;

  // --- emission ---
  bool emissionEnabled = true;
  float rateOverTime = 10;     // particles per second
  float rateOverDistance = 0;  // particles per metre that the object moves
  std::vector<ParticleBurst> bursts;
  int maxParticles = 200;
  ParticleShape shape;

  // --- a new particle; the object's world scale multiplies its lengths ---
  ParticleRange startLifetime = 1;  // seconds
  ParticleRange startSpeed = 1;     // metres per second
  ParticleRange startSize = 1;      // metres
  ParticleRange startRotation;      // degrees
  ParticleRange spin;               // degrees per second
  ParticleColor startColor;
  float inheritVelocity = 0;  // share of the object's velocity that a particle in world space starts with

  // --- over its life ---
  float gravity = 0;       // share of the earth's; negative rises
  float drag = 0;          // share of the speed lost per second
  Gradient colorOverLife;  // multiplies the start colour
  Curve sizeOverLife;      // multiplies the start size; without keys the size stays

  // Restarts the run unless it is emitting.
  void Play(Children children = Children::Included);
  void Stop(Children children = Children::Included);   // emits no more; the particles live on
  void Clear(Children children = Children::Included);  // removes the particles
  void StopAndClear(Children children = Children::Included);
  void Emit(int count);          // at once, also while stopped
  void Simulate(float seconds);  // advances this system by hand

  bool IsEmitting() const { return _emitting; }
  // Until its last particle ends.
  bool IsPlaying() const { return _emitting || !_particles.empty(); }
  bool IsStopped() const { return !_emitting; }                // particles may still be alive
  bool IsAlive(Children children = Children::Included) const;  // has particles or will emit some
  int ParticleCount() const { return static_cast<int>(_particles.size()); }
  std::span<const Particle> Particles() const { return _particles; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  template <class Action>
  void ForSystems(Children children, Action action);
  void Start();
  void Advance(float seconds);
  void RunEmission(float seconds, const Vec3& moved);
  void Spawn(int count, float seconds, const Vec3& moved);

  std::vector<Particle> _particles;
  Random _random{0};
  bool _emitting = false;
  float _time = 0;  // seconds; negative during the start delay
  float _owed = 0;  // the fraction of a particle that the rates have not yet emitted
  // None until the first frame after a start, for effects are placed after it.
  std::optional<Vec3> _lastPosition;
};

}  // namespace zr
