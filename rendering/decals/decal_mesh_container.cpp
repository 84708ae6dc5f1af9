/*
 * Cuts the painted part of a car body into one mesh for each view of the decals. Init gathers
 * loose triangles by their v coordinate, adds a shell made from them, and turns the result into an
 * indexed mesh in a compact container. Stored containers are made ready in OnCreated, and GetMesh
 * then serves them.
 */
#include "rendering/decals/decal_mesh_container.h"

#include <numeric>
#include <tuple>

#include "platform/core/log.h"
#include "platform/drawing/renderer.h"
#include "rendering/meshes/mesh_attributes.h"
#include "rendering/meshes/shell_builder.h"
#include "rendering/meshes/shell_mesh_container.h"

namespace zr {

template struct Registered<DecalMeshContainer>;

namespace {

// Vertices with the same key are merged, so a difference in colour alone doesn't keep them apart.
// Sorting and searching must use this same key.
auto SortKey(const Vertex& v) {
  return std::tuple(v.uv.x, v.uv.y, v.position.x, v.position.y, v.position.z, v.normal.x, v.normal.y,
                    v.normal.z);
}

// Works on a copy of the triangles, numbered 0, 1, 2 and so on because they share no vertices yet.
// Without a shell the list stays as it was.
void AppendShell(std::vector<Vertex>& triangles) {
  Mesh cutOut;
  cutOut.vertices = triangles;
  cutOut.indices.resize(triangles.size());
  std::iota(cutOut.indices.begin(), cutOut.indices.end(), 0);
  // The limits -1 and 2 leave a whole texture's height of room on both sides, so shell triangles
  // that reach past the edge of the band or the texture are kept.
  if (const auto shell =
          ShellBuilder::GenerateForMeshAndMaterialIndex(cutOut, 0, ShellMeshContainer::texelOffset))
    DecalMeshContainer::ExtractTriangles(triangles, *shell, 0, -1, 2);
}

}  // namespace

// The object must have a MeshRenderer. Without a mesh on it, every view ends up empty.
void DecalMeshContainer::Init() {
  // View i takes v from limit i up to, but not including, limit i + 1. A triangle that crosses a
  // limit goes into no view.
  constexpr float bandLimits[] = {0, 0.25f, 0.75f, 1};
  const MeshRenderer& renderer = *Get<MeshRenderer>();
  // Clears the result of an earlier run, as views without triangles are skipped below and would
  // otherwise keep their old mesh.
  _meshContainers = {};
  for (size_t view = 0; renderer.mesh && view < _meshContainers.size(); ++view) {
    std::vector<Vertex> triangles;
    for (size_t slot = 0; slot < renderer.MaterialCount(); ++slot)
      if (ShellMeshContainer::IsCarPaint(*renderer.MaterialAt(slot)))
        ExtractTriangles(triangles, *renderer.mesh, static_cast<int>(slot), bandLimits[view],
                         bandLimits[view + 1]);
    if (triangles.empty()) continue;
    // Has to come after the test for an empty list and before the indices are made, so that the
    // shell shares vertices with the triangles it surrounds.
    AppendShell(triangles);
    Mesh mesh;
    mesh.indices = ExtractIndices(triangles, mesh.vertices);
    _meshContainers[view] = {mesh, false};
  }
}

const std::shared_ptr<Mesh>& DecalMeshContainer::GetMesh(DecalView view) {
  return _meshContainers.at(static_cast<size_t>(view)).GetMesh();
}

void DecalMeshContainer::ExtractTriangles(std::vector<Vertex>& triangles, const Mesh& mesh, int section,
                                          float vFrom, float vTo) {
  if (mesh.vertices.empty()) return;
  const std::string& name = mesh.name.empty() ? mesh.path : mesh.name;
  if (!HasAttribute(mesh, &Vertex::uv)) return LogError("uv not found in mesh {0}", name);
  if (!HasAttribute(mesh, &Vertex::normal)) return LogError("normal not found in mesh {0}", name);
  const auto isInBand = [&](const Vertex& vertex) { return vertex.uv.y >= vFrom && vertex.uv.y < vTo; };
  const auto [first, count] = mesh.IndexRange(section);
  // The bound on i + 2 ignores one or two indices left over at the end of a section.
  for (size_t i = first; i + 2 < first + count; i += 3) {
    const auto corners = {mesh.vertices[mesh.indices[i]], mesh.vertices[mesh.indices[i + 1]],
                          mesh.vertices[mesh.indices[i + 2]]};
    // Corners at v 0.2, 0.2 and 0.3 fail for a band that ends at 0.25, because all three must lie
    // inside it.
    if (std::ranges::all_of(corners, isInBand)) triangles.insert(triangles.end(), corners);
  }
}

// Sorts a copy, drops repeats and looks up each vertex by binary search. For corners A B C C B D,
// in key order A to D, the indices are 0 1 2 2 1 3, so the triangles keep their order and winding.
// `unique` is overwritten first and must not be the storage behind `vertices`.
std::vector<uint32_t> DecalMeshContainer::ExtractIndices(std::span<const Vertex> vertices,
                                                         std::vector<Vertex>& unique) {
  unique.assign(vertices.begin(), vertices.end());
  std::ranges::sort(unique, {}, SortKey);
  unique.erase(std::ranges::unique(unique, {}, SortKey).begin(), unique.end());
  std::vector<uint32_t> indices;
  for (const Vertex& vertex : vertices)
    indices.push_back(static_cast<uint32_t>(std::ranges::lower_bound(unique, SortKey(vertex), {}, SortKey) -
                                            unique.begin()));
  return indices;
}

void DecalMeshContainer::OnCreated() {
  for (auto& container : _meshContainers) container.Deserialize();
}

void DecalMeshContainer::Describe(FieldTable& table) {
  table.Field("_meshContainers", &DecalMeshContainer::_meshContainers);
}

}  // namespace zr
