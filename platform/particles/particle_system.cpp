/*
 * Runs the emission and the motion of one system's particles. Each late frame leads to Simulate,
 * which first ages and moves the living particles and then, while the system emits, works out how
 * many new ones are due and spawns them. The run's clock, the fraction of a particle still owed
 * and the object's last position carry over from step to step, and Start resets all three.
 * Stopping only ends the emission, so later frames still carry the remaining particles to their
 * end.
 */
#include "platform/particles/particle_system.h"

#include <utility>

#include "platform/core/time.h"
#include "platform/drawing/device.h"
#include "platform/particles/particle_system_renderer.h"

namespace zr {

template struct Registered<ParticleSystem>;

namespace {

constexpr float earthGravity = 9.81f;  // metres per second squared
// RunEmission takes the remainder of a division by the run's length, which must therefore not be
// zero.
constexpr float shortestRun = 0.01f;   // seconds
constexpr int prewarmSteps = 20;

}  // namespace

template <class Action>
void ParticleSystem::ForSystems(Children children, Action action) {
  if (children == Children::Excluded) return action(*this);
  for (const Ref<ParticleSystem>& system : Object().GetAllInChildren<ParticleSystem>(true)) action(*system);
}

// Particles left from an earlier run stay, since Start doesn't remove them.
void ParticleSystem::Play(Children children) {
  ForSystems(children, [](ParticleSystem& system) {
    if (system.IsActiveAndEnabled() && !system._emitting) system.Start();
  });
}

void ParticleSystem::Stop(Children children) {
  ForSystems(children, [](ParticleSystem& system) { system._emitting = false; });
}

void ParticleSystem::Clear(Children children) {
  ForSystems(children, [](ParticleSystem& system) { system._particles.clear(); });
}

void ParticleSystem::StopAndClear(Children children) {
  Stop(children);
  Clear(children);
}

bool ParticleSystem::IsAlive(Children children) const {
  if (_emitting || !_particles.empty()) return true;
  // Each system found is asked for itself alone, or every level would search its own children
  // again.
  return children == Children::Included &&
         std::ranges::any_of(Object().GetAllInChildren<ParticleSystem>(),
                             [](const auto& system) { return system->IsAlive(Children::Excluded); });
}

void ParticleSystem::Start() {
  _emitting = true;
  _time = -startDelay;
  _owed = 0;
  _lastPosition.reset();
  if (!prewarm || !looping) return;
  // Steps of a twentieth of the run spread the particles' ages. The start delay counts here too:
  // with a duration of 1 and a delay of 0.4, the system has emitted for 0.6 seconds.
  for (int step = 0; step < prewarmSteps; ++step) Simulate(duration / prewarmSteps);
  // The object may be placed only after this, and that jump must not count as a way it has moved.
  _lastPosition.reset();
}

void ParticleSystem::Emit(int count) {
  if (IsActiveAndEnabled()) Spawn(count, 0, {});
}

// The living particles advance before new ones start, so a new one isn't aged by the step that
// made it. In the first step after a start there is no last position, and the object counts as
// unmoved.
void ParticleSystem::Simulate(float seconds) {
  if (seconds <= 0) return;
  Advance(seconds);
  if (!_emitting) return;
  const Vec3 position = Object().Position();
  RunEmission(seconds, position - _lastPosition.value_or(position));
  _lastPosition = position;
}

void ParticleSystem::Advance(float seconds) {
  for (Particle& particle : _particles) particle.age += seconds;
  // Whatever remains has an age below its lifetime, so age / lifetime stays below 1 for the curves
  // over life.
  std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (_particles.empty() || !Device::IsOpen()) return;

  Vec3 fall = Vec3::Up() * (-earthGravity * gravity * seconds);
  // Local velocities turn with the object, so the fall is turned back to point down in the world.
  if (space == Space::Local) fall = Inverse(Object().Rotation()) * fall;
  // The exponential makes drag independent of the frame rate: two steps of half the length keep as
  // much speed as one whole step.
  const float kept = std::exp(-drag * seconds);
  for (Particle& particle : _particles) {
    particle.velocity = particle.velocity * kept + fall;
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
  }
}

// Handles the stretch of the run from `from` to `to`. A run that doesn't loop is cut at its
// length, and the part within the start delay emits nothing.
void ParticleSystem::RunEmission(float seconds, const Vec3& moved) {
  const float length = std::max(duration, shortestRun), from = _time, to = from + seconds;
  const float end = looping ? to : std::min(to, length);
  if (emissionEnabled && end > 0) {
    // With a rate of 10, nothing owed and a step from -0.05 to 0.15, 1.5 particles are due: one
    // starts now and 0.5 stays owed. Without this remainder, low rates would never emit at high
    // frame rates.
    _owed += rateOverTime * (end - std::max(from, 0.0f)) + rateOverDistance * Length(moved);
    const int count = ToInt(_owed);
    _owed -= static_cast<float>(count);
    Spawn(count, seconds, moved);
    for (const ParticleBurst& burst : bursts) {
      // In a looping run, a burst that lies behind `from` is next due in the following round. With
      // a length of 1 and a step from 0.9 to 1.1, a burst at 0.05 is due at 1.05 and fires. As the
      // end is excluded, the next step doesn't fire it again.
      const float due = burst.time < from && looping ? burst.time + length : burst.time;
      if (due >= from && due < end) Spawn(burst.count, seconds, moved);
    }
  }
  _emitting = looping || to < length;
  _time = looping && to >= length ? std::fmod(to, length) : to;
}

// The particles of one frame are spread over the way that the object has moved in it, so that a fast emitter leaves an
// even trace instead of clumps.
void ParticleSystem::Spawn(int count, float seconds, const Vec3& moved) {
  // Particles beyond the limit are dropped, not postponed, as the caller has already taken them
  // off what is owed.
  count = std::min(count, maxParticles - ParticleCount());
  if (count <= 0) return;
  const Matrix& pose = Object().LocalToWorld();
  // The x axis stands for the scale in all directions.
  const float scale = Length(pose.Direction(Vec3::Right()));
  const Vec3 inherited = seconds > 0 ? moved * (inheritVelocity / seconds) : Vec3();
  for (int i = 0; i < count; ++i) {
    const Ray start = shape.Draw(_random);
    Particle particle{.position = start.origin,
                      .velocity = start.direction * startSpeed.Draw(_random),
                      .lifetime = startLifetime.Draw(_random),
                      .size = startSize.Draw(_random) * scale,
                      .rotation = startRotation.Draw(_random),
                      .spin = spin.Draw(_random),
                      .color = startColor.Draw(_random)};
    if (space == Space::World) {
      const float earlier = static_cast<float>(i) / static_cast<float>(count);  // share of the frame
      particle.velocity = pose.Direction(particle.velocity) + inherited;
      // Particle i is treated as if it had left earlier in the frame: it starts further back on
      // the object's way and has already flown for that time. With four particles and a way of 1
      // metre, they start 0, 0.25, 0.5 and 0.75 metres back, plus their own flight.
      particle.position = pose.Point(particle.position) + (particle.velocity * seconds - moved) * earlier;
    }
    // The renderer divides by the lifetime, so a particle without one must not get in.
    if (particle.lifetime > 0) _particles.push_back(particle);
  }
}

void ParticleSystem::OnCreated() {
  // Effects leave the shared generator alone, so that what is shown never changes how a race goes.
  _random = Random(static_cast<uint64_t>(Life().slot) << 32 | Life().generation);
  if (!Get<ParticleSystemRenderer>()) Object().Add<ParticleSystemRenderer>();
}

void ParticleSystem::OnEnabled() {
  if (playOnAwake && !_emitting) Start();
}

void ParticleSystem::OnDisabled() { StopAndClear(Children::Excluded); }

void ParticleSystem::OnLateFrame() {
  // An empty system goes on, because nothing of it could ever be seen otherwise.
  if (pauseWhenInvisible && !_particles.empty())
    if (const Ref<Renderer> renderer = Get<Renderer>(); renderer && !renderer->IsVisible()) return;
  // A paused system doesn't get here, so its ages and its run stand still as well.
  if (IsPlaying()) Simulate((useRealTime ? Time::RealDelta() : Time::Delta()) * simulationSpeed);
}

void ParticleSystem::Describe(FieldTable& table) {
  using P = ParticleSystem;
  table.Priority(Renderer::effectsPriority);
  table.Field("duration", &P::duration).Field("looping", &P::looping).Field("playOnAwake", &P::playOnAwake);
  table.Field("prewarm", &P::prewarm).Field("startDelay", &P::startDelay);
  table.Field("simulationSpeed", &P::simulationSpeed).Field("useRealTime", &P::useRealTime);
  table.Field("pauseWhenInvisible", &P::pauseWhenInvisible);
  table.Field("space", &P::space).Field("emissionEnabled", &P::emissionEnabled);
  table.Field("rateOverTime", &P::rateOverTime).Field("rateOverDistance", &P::rateOverDistance);
  table.Field("bursts", &P::bursts).Field("maxParticles", &P::maxParticles).Field("shape", &P::shape);
  table.Field("startLifetime", &P::startLifetime).Field("startSpeed", &P::startSpeed);
  table.Field("startSize", &P::startSize).Field("startRotation", &P::startRotation).Field("spin", &P::spin);
  table.Field("startColor", &P::startColor).Field("inheritVelocity", &P::inheritVelocity);
  table.Field("gravity", &P::gravity).Field("drag", &P::drag);
  table.Field("colorOverLife", &P::colorOverLife).Field("sizeOverLife", &P::sizeOverLife);
}

}  // namespace zr
