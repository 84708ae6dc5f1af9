#pragma once

#include <array>
#include <span>
#include <vector>

#include "platform/scene/object.h"
#include "rendering/meshes/compact_mesh_container.h"

namespace zr {

struct Vertex;

enum class DecalView { LEFT, TOP, RIGHT, Count };

// The meshes through which decals are drawn into the paint texture of the car body on its object. The texture has a band
// for each view: the lowest quarter for the left side, the middle half for the top, and the rest for the right side. A
// view's mesh is the painted triangles of its band with a shell around them.
class DecalMeshContainer : public Component {
 public:
  void Init();                                           // cuts the meshes; a step of preparing content
  const std::shared_ptr<Mesh>& GetMesh(DecalView view);  // null for a view without painted triangles

  // Appends the corners of the section's triangles that lie wholly within vFrom <= v < vTo.
  static void ExtractTriangles(std::vector<Vertex>& triangles, const Mesh& mesh, int section, float vFrom,
                               float vTo);
  // The indices that draw the same triangles over the distinct vertices.
  static std::vector<uint32_t> ExtractIndices(std::span<const Vertex> vertices, std::vector<Vertex>& unique);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  std::array<SerializableCompactMeshContainer, static_cast<size_t>(DecalView::Count)> _meshContainers;
};

}  // namespace zr
