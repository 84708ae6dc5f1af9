#pragma once

#include <memory>
#include <span>

#include "platform/drawing/meshes/mesh.h"

namespace zr {

// Makes a shell: a band of triangles that lies, in texture space, just outside the borders of a mesh's islands. Its
// vertices keep the position and normal of the border, so painting the shell into a texture carries the values of each
// island's edge over the texels around it, and filtering shows no seams.
class ShellBuilder {
 public:
  // One directed edge of one triangle.
  struct Rib {
    Vertex start, end;
    Vec2 tcNormal;       // in texture space, away from the triangle
    Vec2 tcPrimaryAxis;  // the direction along u or v that is closest to it

    Rib(const Vertex& start, const Vertex& end, Vec2 opposite);
    void Swap() { std::swap(start, end); }
  };

  // `texelOffset` is the band's width in texture coordinates. Null for a mesh without texture coordinates.
  static std::shared_ptr<Mesh> GenerateForMeshAndMaterialIndex(const Mesh& mesh, int materialIndex,
                                                               float texelOffset);
  // False when a rib other than `ignored` runs from `tc1` to `tc2`. The ribs are sorted by the u of their start.
  static bool CheckEdge(Vec2 tc1, Vec2 tc2, std::span<const Rib> ribs, const Rib& ignored);
};

}  // namespace zr
