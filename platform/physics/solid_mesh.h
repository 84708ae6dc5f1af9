#pragma once

namespace zr {

class Mesh;

// Frees the geometry of a mesh that is no longer drawn. Its colliders, and those that get it later, go on with the
// triangles that the first of them has taken.
void KeepOnlySolid(Mesh& mesh);

}  // namespace zr
