/*
 * Keeps the list of enabled renderers and answers what drawing asks of each: its materials, its
 * bounds in the world and whether a coarse mesh will do. The pose and the mesh's local bounds lead
 * to WorldBounds, which IsCoarseFor measures against a camera. Each renderer knows its own place
 * in the list, so OnEnabled and OnDisabled have to come in pairs.
 */
#include "platform/drawing/renderer.h"

#include <utility>

#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/physics/physics.h"

namespace zr {

template struct Registered<MeshRenderer>;

namespace {

struct EnabledRenderers {
  std::vector<Renderer*> all;
};

}  // namespace

const std::vector<Renderer*>& Renderer::All() { return WorldState<EnabledRenderers>().all; }

void Renderer::OnEnabled() {
  std::vector<Renderer*>& renderers = WorldState<EnabledRenderers>().all;
  _index = renderers.size();
  renderers.push_back(this);
}

void Renderer::OnDisabled() {
  std::vector<Renderer*>& renderers = WorldState<EnabledRenderers>().all;
  // Moves the last renderer into the gap, so removal takes the same time at any length but the
  // order changes. From A B C without B comes A C, with C's index now 1. For the last one itself
  // this changes nothing before the pop.
  renderers.back()->_index = _index;
  renderers[_index] = renderers.back();
  renderers.pop_back();
  _visible = false;
}

size_t Renderer::MaterialCount() const {
  const Mesh* mesh = DrawnMesh();
  return std::max(materials.size(), mesh ? mesh->SectionCount() : 0);
}

const std::shared_ptr<Material>& Renderer::MaterialAt(size_t section) const {
  // A missing or null entry falls back to the mesh's material, and without a mesh to the plain
  // one.
  if (section < materials.size() && materials[section]) return materials[section];
  return DrawnMesh() ? DrawnMesh()->MaterialOf(section) : Mesh::PlainMaterial();
}

const std::vector<std::shared_ptr<Material>>& Renderer::OwnMaterials() {
  // Only the first call clones; later ones return the same list, so changes made to its materials
  // last.
  if (std::exchange(_ownsMaterials, true)) return materials;
  materials.resize(MaterialCount());
  // MaterialAt still sees the old entry here, or the mesh's material where resizing left a null.
  for (size_t i = 0; i < materials.size(); ++i) materials[i] = MaterialAt(i)->Clone();
  return materials;
}

const Matrix& Renderer::Pose() const {
  static const Matrix identity;
  return IsInWorldSpace() ? identity : Object().LocalToWorld();
}

Bounds Renderer::LocalBounds() const {
  const Mesh* mesh = DrawnMesh();
  return mesh ? mesh->LocalBounds() : Bounds();
}

const Bounds& Renderer::WorldBounds() const {
  const Matrix& world = Pose();
  const uint32_t version = Object().PoseVersion();
  const Bounds local = LocalBounds();
  // Reuses the box while neither the pose nor the mesh's bounds have changed.
  if (version == _poseVersion && local == _localBounds) return _worldBounds;
  _poseVersion = version;
  _localBounds = local;
  // Absolute values give the upright box around the turned one: extents (3, 1, 2) turned by 90
  // degrees about y become (2, 1, 3).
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

bool Renderer::IsMoving() const {
  constexpr float slow = 1;  // metres per second
  const Ref<Body> body = Object().GetInParents<Body>();
  return body && Length(body->Velocity()) > slow;
}

bool Renderer::IsCoarseFor(const Camera& camera) const {
  // A mesh that is nearer than so many times its size shows all its triangles.
  const float fineness = detail * camera.PixelRect().height * camera.Projection().m[1][1] / 100;
  const Bounds& bounds = WorldBounds();
  const float distance = Dot(bounds.center - camera.Object().Position(), camera.Object().Forward());
  // A given `detailSize` replaces the mesh's size, and the distance runs to the nearest point of
  // the box instead of its centre.
  if (detailSize > 0)
    return Distance(bounds.ClosestPoint(camera.Object().Position()), camera.Object().Position()) >
           detailSize * fineness;
  return distance * distance > fineness * fineness * LengthSquared(bounds.extents);
}

void Renderer::Describe(FieldTable& table) {
  table.Field("materials", &Renderer::materials);
  table.Field("color", &Renderer::color);
  table.Field("castsShadow", &Renderer::castsShadow);
  table.Field("detail", &Renderer::detail);
  table.Field("farthest", &Renderer::farthest);
}

void MeshRenderer::Describe(FieldTable& table) {
  Renderer::Describe(table);
  table.Field("mesh", &MeshRenderer::mesh);
}

}  // namespace zr
