/*
 * Turns a mesh into a collision shape: a convex hull of its own for each collider, or a triangle
 * shape over data that colliders share. SolidOf looks in the world's SolidMeshes for triangles
 * that still fit, and otherwise builds and prepares new ones. KeepOnlySolid empties a mesh whose
 * triangles a collider already uses, and from then on the entry itself holds them.
 */
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/physics/physics_native.h"
#include "platform/physics/solid_mesh.h"

namespace zr {
namespace {

std::vector<Vec3> ScaledPoints(const Mesh& mesh, const Vec3& scale) {
  std::vector<Vec3> points;
  points.reserve(mesh.vertices.size());
  for (const Vertex& vertex : mesh.vertices) points.push_back(Scale(vertex.position, scale));
  return points;
}

// What the colliders of each mesh have taken last.
struct SolidMeshes {
  struct Entry {
    Ref<const Mesh> mesh;
    std::weak_ptr<CollisionMesh> solid;
    std::shared_ptr<CollisionMesh> kept;  // once the mesh itself is empty
  };
  std::vector<Entry> entries;

  Entry& Find(const Mesh& mesh) {
    // Each call first drops entries without a mesh or a living solid, including new ones that
    // never got a solid. The returned reference is therefore good only until the next call.
    std::erase_if(entries, [](const Entry& entry) { return !entry.mesh || entry.solid.expired(); });
    const auto known = std::ranges::find(entries, &mesh, [](const Entry& entry) { return entry.mesh.Get(); });
    return known != entries.end() ? *known : entries.emplace_back(mesh);
  }
};

std::shared_ptr<CollisionMesh> SolidOf(const Mesh& mesh, const Vec3& scale) {
  SolidMeshes::Entry& entry = WorldState<SolidMeshes>().Find(mesh);
  // This must come first: once the mesh is emptied, building from it would give no triangles.
  if (entry.kept) return entry.kept;
  auto solid = std::make_shared<CollisionMesh>(mesh, scale);
  const std::shared_ptr<CollisionMesh> known = entry.solid.lock();
  // The points are compared as well as the scale, because the mesh may have changed since the last
  // solid was made.
  if (known && known->scale == scale && known->points == solid->points && known->indices == solid->indices)
    return known;
  solid->Prepare();
  entry.solid = solid;
  return solid;
}

}  // namespace

void KeepOnlySolid(Mesh& mesh) {
  SolidMeshes::Entry& entry = WorldState<SolidMeshes>().Find(mesh);
  // Without a solid in use there is nothing to keep, and the mesh stays as it is.
  entry.kept = entry.solid.lock();
  if (!entry.kept) return;
  mesh.vertices = std::vector<Vertex>();
  mesh.indices = std::vector<uint32_t>();
  mesh.Changed(mesh.LocalBounds());
}

CollisionMesh::CollisionMesh(const Mesh& mesh, const Vec3& scale)
    : scale(scale), points(ScaledPoints(mesh, scale)), indices(mesh.indices) {
  // Mirroring turns the winding round, so two corners are swapped back: with scale (-1, 1, 1),
  // triangle 0, 1, 2 becomes 1, 0, 2. Two negative axes give a positive product and need no swap.
  if (scale.x * scale.y * scale.z < 0)  // a mirrored mesh
    for (size_t i = 0; i + 2 < indices.size(); i += 3) std::swap(indices[i], indices[i + 1]);
}

void CollisionMesh::Prepare() {
  btIndexedMesh part;
  part.m_numVertices = static_cast<int>(points.size());
  // The library keeps these pointers instead of copying, so points and indices must not change
  // after this.
  part.m_vertexBase = reinterpret_cast<const unsigned char*>(points.data());
  part.m_vertexStride = sizeof(Vec3);
  part.m_numTriangles = static_cast<int>(indices.size() / 3);
  part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(indices.data());
  part.m_triangleIndexStride = 3 * sizeof(uint32_t);
  triangles.addIndexedMesh(part, PHY_INTEGER);
  shape = std::make_unique<btBvhTriangleMeshShape>(&triangles, true);
  btGenerateInternalEdgeInfo(shape.get(), &edges);

  std::vector<BoxTree::Box> boxes;
  // One box per triangle in index order, so a number from the tree is the triangle's number.
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    const Vec3 &a = points[indices[i]], &b = points[indices[i + 1]], &c = points[indices[i + 2]];
    boxes.push_back({Min(a, Min(b, c)), Max(a, Max(b, c))});
  }
  BoxTree grown;
  grown.Build(boxes);
  tree = grown;  // a copy takes only the memory that it needs
}

std::shared_ptr<PhysicsShape> MeshCollider::BuildShape(const Vec3& scale) const {
  const bool isEmpty = !mesh || mesh->indices.size() < 3;
  if (isEmpty && !(mesh && WorldState<SolidMeshes>().Find(*mesh).kept)) {
    LogWarning("The collider of {0} has no mesh", Name());
    return nullptr;
  }
  auto made = std::make_shared<PhysicsShape>();
  if (convex) {
    auto hull = std::make_unique<btConvexHullShape>();
    // False puts off the bounds, which are then worked out once for all points.
    for (const Vec3& point : ScaledPoints(*mesh, scale)) hull->addPoint(ToBullet(point), false);
    hull->recalcLocalAabb();
    hull->optimizeConvexHull();
    hull->setMargin(0.01f);
    made->shape = std::move(hull);
    return made;
  }
  made->mesh = SolidOf(*mesh, scale);
  // Built without a tree of its own, the shape borrows triangles, tree and edges, which made->mesh
  // keeps alive.
  auto shape = std::make_unique<btBvhTriangleMeshShape>(&made->mesh->triangles, true, false);
  shape->setOptimizedBvh(made->mesh->shape->getOptimizedBvh());
  shape->setTriangleInfoMap(&made->mesh->edges);
  made->shape = std::move(shape);
  return made;
}

void MeshCollider::Describe(FieldTable& table) {
  Collider::Describe(table);
  table.Field("mesh", &MeshCollider::mesh).Field("convex", &MeshCollider::convex);
}
template struct Registered<MeshCollider>;

}  // namespace zr
