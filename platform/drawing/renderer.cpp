#include "platform/drawing/renderer.h"

#include "platform/drawing/material.h"
#include "platform/drawing/mesh.h"

namespace zr {

template struct Registered<MeshRenderer>;

namespace {

std::vector<Renderer*> renderers;

}  // namespace

const std::vector<Renderer*>& Renderer::All() { return renderers; }

void Renderer::OnEnabled() {
  _index = renderers.size();
  renderers.push_back(this);
}

void Renderer::OnDisabled() {
  renderers.back()->_index = _index;
  renderers[_index] = renderers.back();
  renderers.pop_back();
  _visible = false;
}

Bounds Renderer::LocalBounds() const {
  const Mesh* mesh = DrawnMesh();
  return mesh ? mesh->LocalBounds() : Bounds();
}

const Bounds& Renderer::WorldBounds() const {
  const Matrix& world = Object().LocalToWorld();
  const uint32_t version = Object().PoseVersion();
  const Bounds local = LocalBounds();
  if (version == _poseVersion && local == _localBounds) return _worldBounds;
  _poseVersion = version;
  _localBounds = local;
  const Vec3& e = local.extents;
  Vec3 extents;
  extents.x =
      std::fabs(world.m[0][0]) * e.x + std::fabs(world.m[1][0]) * e.y + std::fabs(world.m[2][0]) * e.z;
  extents.y =
      std::fabs(world.m[0][1]) * e.x + std::fabs(world.m[1][1]) * e.y + std::fabs(world.m[2][1]) * e.z;
  extents.z =
      std::fabs(world.m[0][2]) * e.x + std::fabs(world.m[1][2]) * e.y + std::fabs(world.m[2][2]) * e.z;
  return _worldBounds = {world.Point(local.center), extents};
}

void Renderer::Describe(FieldTable& table) {
  table.Field("materials", &Renderer::materials);
  table.Field("color", &Renderer::color);
  table.Field("castsShadow", &Renderer::castsShadow);
  table.Field("farthest", &Renderer::farthest);
}

void MeshRenderer::Describe(FieldTable& table) {
  Renderer::Describe(table);
  table.Field("mesh", &MeshRenderer::mesh);
}

}  // namespace zr
