/*
 * Builds the Bullet shape for a mesh, either a convex hull around its points or a search tree over
 * its triangles, and lists the collider's stored fields.
 */
#include "platform/drawing/mesh.h"
#include "platform/physics_native.h"

namespace zr {

std::shared_ptr<PhysicsShape> MeshCollider::BuildShape(const Vec3& scale) const {
  if (!mesh || mesh->indices.empty()) return nullptr;
  auto built = std::make_shared<PhysicsShape>();
  const btScalar* first = &mesh->vertices.front().position.x;
  const int count = static_cast<int>(mesh->vertices.size());
  if (convex) {
    // The hull copies the points, so it needs nothing from the mesh afterwards.
    built->shape = std::make_unique<btConvexHullShape>(first, count, static_cast<int>(sizeof(Vertex)));
  } else {
    // The shape reads the mesh's own triangles.
    struct Triangles {
      // Bullet keeps only pointers into the vertex and index arrays, so the mesh has to live as
      // long as the shape does.
      std::shared_ptr<Mesh> mesh;
      btTriangleIndexVertexArray array;
    };
    auto triangles = std::make_shared<Triangles>();
    triangles->mesh = mesh;
    btIndexedMesh part;
    part.m_numTriangles = static_cast<int>(mesh->indices.size() / 3);
    part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(mesh->indices.data());
    part.m_triangleIndexStride = 3 * sizeof(uint32_t);
    part.m_numVertices = count;
    part.m_vertexBase = reinterpret_cast<const unsigned char*>(first);
    part.m_vertexStride = sizeof(Vertex);
    part.m_vertexType = PHY_FLOAT;
    triangles->array.addIndexedMesh(part, PHY_INTEGER);
    built->shape = std::make_unique<btBvhTriangleMeshShape>(&triangles->array, true);
    // The shape holds a plain pointer to the array, so its owner travels with it in the result.
    built->data = std::move(triangles);
  }
  if (scale != Vec3::One()) built->shape->setLocalScaling(ToBullet(scale));
  return built;
}

void MeshCollider::Describe(FieldTable& table) {
  Collider::Describe(table);
  table.Field("mesh", &MeshCollider::mesh).Field("convex", &MeshCollider::convex);
}
template struct Registered<MeshCollider>;

}  // namespace zr
