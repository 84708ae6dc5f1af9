/*
 * Keeps three copies of a mesh in a ring and writes either to all of them or to the current one.
 * Swap moves the ring on and then delivers texture coordinates that were set with a frame delay.
 * Attributes are written into existing vertices, so positions, which set the vertex count, have to
 * come first.
 */
#include "rendering/meshes/dynamic_mesh.h"

#include "platform/content/pictures.h"
#include "platform/core/world_state.h"

namespace zr {
namespace {

template <class T>
void SetAttribute(Mesh& mesh, T Vertex::*attribute, std::span<const T> values) {
  // Surplus values are dropped, and vertices beyond the end of a short array keep what they had.
  for (size_t i = 0; i < std::min(values.size(), mesh.vertices.size()); ++i)
    mesh.vertices[i].*attribute = values[i];
  mesh.Changed(Mesh::neverCulled);
}

void SetPositions(Mesh& mesh, std::span<const Vec3> positions) {
  if (WorldState<Pictures>().areLeftOut) return;
  // Vertices that remain keep their other attributes; added ones start with the defaults.
  mesh.vertices.resize(positions.size());
  SetAttribute(mesh, &Vertex::position, positions);
}

void SetSecondUv(Mesh& mesh, std::span<const Vec2> uv) {
  mesh.uv2.clear();
  for (Vec2 place : uv) mesh.uv2.push_back({place.x, place.y, 0, 0});
  mesh.Changed(Mesh::neverCulled);
}

}  // namespace

DynamicMesh::DynamicMesh(const std::string& name, Topology topology) : _topology(topology) {
  for (size_t i = 0; i < _meshes.size(); ++i) {
    _meshes[i] = std::make_shared<Mesh>();
    _meshes[i]->name = name + std::to_string(i);
    // Quads keep the mesh's default topology, because SetPersistentIndices splits them into
    // triangles.
    if (topology == Topology::Lines) _meshes[i]->topology = Mesh::Topology::Lines;
    if (topology == Topology::Points) _meshes[i]->topology = Mesh::Topology::Points;
  }
}

void DynamicMesh::Swap() {
  _meshIndex = (_meshIndex + 1) % bufferCount;
  // This must follow the step to the next mesh, which is the one still lacking the array. Dynamic
  // coordinates set after Swap overwrite it.
  if (_delayedUv.CanGet()) SetDynamicUv0(_delayedUv.Get());
  if (_delayedUv2.CanGet()) SetSecondUv(*Current(), _delayedUv2.Get());
}

void DynamicMesh::SetPersistentVertices(std::span<const Vec3> vertices) {
  for (const auto& mesh : _meshes) SetPositions(*mesh, vertices);
}

void DynamicMesh::SetPersistentUv0(std::span<const Vec2> uv, bool useFrameDelay) {
  // Drops an array that is still waiting; otherwise the next Swap would put the older coordinates
  // over these.
  _delayedUv = {};
  if (useFrameDelay) _delayedUv.Set(uv);
  for (const auto& mesh : _meshes)
    if (!useFrameDelay || mesh == Current()) SetAttribute(*mesh, &Vertex::uv, uv);
}

void DynamicMesh::SetPersistentUv1(std::span<const Vec2> uv, bool useFrameDelay) {
  _delayedUv2 = {};
  if (useFrameDelay) _delayedUv2.Set(uv);
  for (const auto& mesh : _meshes)
    if (!useFrameDelay || mesh == Current()) SetSecondUv(*mesh, uv);
}

void DynamicMesh::SetPersistentColors(std::span<const uint32_t> colors) {
  for (const auto& mesh : _meshes) SetAttribute(*mesh, &Vertex::color, colors);
}

void DynamicMesh::SetPersistentIndices(std::span<const uint32_t> indices) {
  if (WorldState<Pictures>().areLeftOut) return;
  std::vector<uint32_t> drawn(indices.begin(), indices.end());
  if (_topology == Topology::Quads) {
    drawn.clear();
    // A quad 0, 1, 2, 3 becomes the triangles 0, 1, 2 and 0, 2, 3. Up to three indices left over
    // at the end are ignored.
    for (size_t first = 0; first + 3 < indices.size(); first += 4)
      for (size_t corner : {0, 1, 2, 0, 2, 3}) drawn.push_back(indices[first + corner]);
  }
  for (const auto& mesh : _meshes) {
    mesh->indices = drawn;
    mesh->Changed(Mesh::neverCulled);
  }
}

void DynamicMesh::SetDynamicVertices(std::span<const Vec3> vertices) { SetPositions(*Current(), vertices); }
void DynamicMesh::SetDynamicUv0(std::span<const Vec2> uv) { SetAttribute(*Current(), &Vertex::uv, uv); }
void DynamicMesh::SetDynamicColors(std::span<const uint32_t> colors) {
  SetAttribute(*Current(), &Vertex::color, colors);
}

}  // namespace zr
