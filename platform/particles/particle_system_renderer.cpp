/*
 * Turns the particles of a system into one mesh in world space. Prepare builds it anew for the
 * given camera, because the quads face that camera and both fading and nearing depend on the
 * distance to it. LocalBounds works from the same positions and sizes but knows no camera, so it
 * allows for every direction. Without a system or particles the mesh stays empty.
 */
#include "platform/particles/particle_system_renderer.h"

#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/material.h"
#include "platform/particles/particle_system.h"

namespace zr {

template struct Registered<ParticleSystemRenderer>;

namespace {

Matrix ParticlesToWorld(const ParticleSystem& system) {
  return system.space == ParticleSystem::Space::Local ? system.Object().LocalToWorld() : Matrix();
}

// The division is sound because the system keeps only particles whose lifetime is above zero and
// not yet reached.
float CurrentSize(const ParticleSystem& system, const ParticleSystem::Particle& particle) {
  if (system.sizeOverLife.Keys().empty()) return particle.size;
  return particle.size * system.sizeOverLife.Evaluate(particle.age / particle.lifetime);
}

// How far a particle has to fade so that it doesn't take over the picture.
float Restrained(const Camera& camera, float distance, float size, float largestShare) {
  if (largestShare <= 0) return 1;
  // The picture's height in metres at the particle's distance. With a field of view of 60 degrees
  // and a distance of 10 it is 11.5; at a largest share of 0.5, a particle of 11.5 metres has room
  // for half its size and keeps a quarter of its alpha.
  const float height = 2 * std::max(distance, 0.1f) * std::tan(camera.fieldOfView * radiansPerDegree / 2);
  const float room = std::min(1.0f, largestShare * height / std::max(size, 1e-3f));
  return room * room;
}

void AddTumblingCopy(Mesh& geometry, const Mesh& mesh, const Matrix& pose, uint32_t color) {
  // Taken before the vertices are added, since the copy's indices count from here.
  const auto first = static_cast<uint32_t>(geometry.vertices.size());
  for (const Vertex& vertex : mesh.vertices)
    geometry.vertices.push_back(
        {pose.Point(vertex.position), Normalized(pose.Direction(vertex.normal)), vertex.uv, color});
  for (uint32_t index : mesh.indices) geometry.indices.push_back(first + index);
}

}  // namespace

void ParticleSystemRenderer::OnCreated() {
  _system = Get<ParticleSystem>();
  // Materials from the content stay, and without a device nothing is loaded.
  if (materials.empty() && Device::IsOpen())
    materials = {Resources::Load<Material>("materials/particles/soft")};
}

// These bounds are in world space, like the mesh. The largest reach of any particle widens the box
// on all sides. A whole size is enough for a quad at any angle, as its corners lie only 0.71 sizes
// from its centre.
Bounds ParticleSystemRenderer::LocalBounds() const {
  if (!_system || _system->Particles().empty()) return {Object().Position(), {}};
  const Matrix toWorld = ParticlesToWorld(*_system);
  Vec3 low = toWorld.Point(_system->Particles()[0].position), high = low;
  float reach = 0;
  for (const ParticleSystem::Particle& particle : _system->Particles()) {
    const Vec3 position = toWorld.Point(particle.position);
    low = Min(low, position);
    high = Max(high, position);
    const float size = CurrentSize(*_system, particle);
    const bool isStretched = mode == Mode::Stretched;
    reach = std::max(
        reach, isStretched ? size * (1 + lengthScale) + Length(particle.velocity) * velocityScale : size);
  }
  return Bounds::Between(low - Vec3::One() * reach, high + Vec3::One() * reach);
}

// The share of a billboard's distance at which it is drawn.
float ParticleSystemRenderer::Nearing(float distance, float size) const {
  constexpr float nearest = 0.3f;
  // With `nearer` 1, a size of 2 and a distance of 10, the result is 0.8: drawn at 8 metres and
  // 0.8 of its size, the particle looks as large as before. The lower limit keeps it from reaching
  // the eye.
  return mode == Mode::Billboard ? std::max(1 - nearer * size / std::max(distance, 0.1f), nearest) : 1;
}

void ParticleSystemRenderer::Prepare(const Camera& camera) {
  _geometry.vertices.clear();
  _geometry.indices.clear();
  if (!_system || _system->Particles().empty()) return;
  const Matrix toWorld = ParticlesToWorld(*_system);
  const Vec3 eye = camera.Object().Position();
  const bool liesFlat = mode == Mode::Horizontal;
  const Vec3 right = liesFlat ? Vec3::Right() : camera.Object().Right();
  const Vec3 up = liesFlat ? Vec3::Forward() : camera.Object().Up();

  for (const ParticleSystem::Particle& particle : _system->Particles()) {
    const Vec3 position = toWorld.Point(particle.position);
    const float size = CurrentSize(*_system, particle);
    Color color = Tinted(particle.color, _system->colorOverLife.Evaluate(particle.age / particle.lifetime));
    color.a *= Restrained(camera, Distance(position, eye), size, largestShare);
    const uint32_t tint = PackColor(color);
    if (mode == Mode::Mesh) {
      // The second axis turns more slowly, so the copy tumbles instead of spinning around one
      // fixed axis.
      const Quat tumble = Quat::Euler(particle.rotation, particle.rotation * 0.7f, 0);
      if (mesh) AddTumblingCopy(_geometry, *mesh, Matrix::Pose(position, tumble, Vec3::One() * size), tint);
    } else if (mode == Mode::Stretched) {
      const Vec3 velocity = toWorld.Direction(particle.velocity), heading = Normalized(velocity);
      // Half of the drawn length. At size 0.5, length scale 1, speed 10 and velocity scale 0.04,
      // the whole is 0.5 + 0.4 = 0.9 metres. The quad's centre lies this half behind the particle,
      // which puts its front end at the particle.
      const Vec3 along = (heading * (size * lengthScale) + velocity * velocityScale) / 2;
      // At right angles to both the flight and the line of sight, so the broad side is turned to
      // the eye.
      const Vec3 across = Normalized(Cross(heading, position - eye)) * (size / 2);
      _geometry.AddQuad(position - along, across, along, tint);
    } else {
      const float angle = particle.rotation * radiansPerDegree,
                  scale = Nearing(Distance(position, eye), size);
      // Half the edge, split over the two axes, turns the quad within its plane.
      const float cosine = std::cos(angle) * size * scale / 2, sine = std::sin(angle) * size * scale / 2;
      _geometry.AddQuad(Lerp(eye, position, scale), right * cosine + up * sine, up * cosine - right * sine,
                        tint);
    }
  }
  _geometry.Changed({});
}

void ParticleSystemRenderer::Describe(FieldTable& table) {
  using P = ParticleSystemRenderer;
  Renderer::Describe(table);
  table.Field("mode", &P::mode).Field("mesh", &P::mesh);
  table.Field("lengthScale", &P::lengthScale).Field("velocityScale", &P::velocityScale);
  table.Field("largestShare", &P::largestShare).Field("nearer", &P::nearer);
}

}  // namespace zr
