#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

#include "platform/core/log.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/physics/physics_native.h"

namespace zr {
namespace {

std::vector<Vec3> ScaledPoints(const Mesh& mesh, const Vec3& scale) {
  std::vector<Vec3> points;
  points.reserve(mesh.vertices.size());
  for (const Vertex& vertex : mesh.vertices) points.push_back(Scale(vertex.position, scale));
  return points;
}

}  // namespace

std::shared_ptr<PhysicsShape> MeshCollider::BuildShape(const Vec3& scale) const {
  if (!mesh || mesh->indices.size() < 3) {
    LogWarning("The collider of {0} has no mesh", Name());
    return nullptr;
  }
  auto made = std::make_shared<PhysicsShape>();
  if (convex) {
    auto hull = std::make_unique<btConvexHullShape>();
    for (const Vec3& point : ScaledPoints(*mesh, scale)) hull->addPoint(ToBullet(point), false);
    hull->recalcLocalAabb();
    hull->optimizeConvexHull();
    hull->setMargin(0.01f);
    made->shape = std::move(hull);
    return made;
  }
  auto data = std::make_shared<CollisionMesh>();
  data->points = ScaledPoints(*mesh, scale);
  data->indices = mesh->indices;
  if (scale.x * scale.y * scale.z < 0)  // a mirrored mesh
    for (size_t i = 0; i + 2 < data->indices.size(); i += 3)
      std::swap(data->indices[i], data->indices[i + 1]);
  btIndexedMesh part;
  part.m_numVertices = static_cast<int>(data->points.size());
  part.m_vertexBase = reinterpret_cast<const unsigned char*>(data->points.data());
  part.m_vertexStride = sizeof(Vec3);
  part.m_numTriangles = static_cast<int>(data->indices.size() / 3);
  part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(data->indices.data());
  part.m_triangleIndexStride = 3 * sizeof(uint32_t);
  data->triangles.addIndexedMesh(part, PHY_INTEGER);
  auto shape = std::make_unique<btBvhTriangleMeshShape>(&data->triangles, true);
  btGenerateInternalEdgeInfo(shape.get(), &data->edges);

  std::vector<BoxTree::Box> boxes;
  for (size_t i = 0; i + 2 < data->indices.size(); i += 3) {
    const Vec3 &a = data->points[data->indices[i]], &b = data->points[data->indices[i + 1]],
               &c = data->points[data->indices[i + 2]];
    boxes.push_back({Min(a, Min(b, c)), Max(a, Max(b, c))});
  }
  data->tree.Build(boxes);
  made->shape = std::move(shape);
  made->mesh = std::move(data);
  return made;
}

void MeshCollider::Describe(FieldTable& table) {
  Collider::Describe(table);
  table.Field("mesh", &MeshCollider::mesh).Field("convex", &MeshCollider::convex);
}
template struct Registered<MeshCollider>;

}  // namespace zr
