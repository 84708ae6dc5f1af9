#pragma once

#include <algorithm>

#include "platform/drawing/meshes/mesh.h"

namespace zr {

// Every vertex has room for a normal, texture coordinates and a colour. A mesh counts as having one of them when some
// vertex holds another value than the default.
template <class T>
bool HasAttribute(const Mesh& mesh, T Vertex::*attribute) {
  return std::ranges::any_of(mesh.vertices,
                             [&](const Vertex& vertex) { return vertex.*attribute != Vertex().*attribute; });
}

}  // namespace zr
