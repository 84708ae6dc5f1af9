#pragma once

#include <functional>
#include <vector>

#include "platform/drawing/meshes/mesh.h"

namespace zr {

enum class MeshDetail { Fine, Coarse };

// A smooth surface, given as the point for each pair of two parameters. It faces Cross(along u, along v).
using Sheet = std::function<Vec3(float u, float v)>;

// From `first` to `last`, both included.
std::vector<float> EvenSteps(float first, float last, int steps);

// Adds the quads between the given parameters, and returns the new vertices. Normals come from the surface itself, so
// that few triangles still mirror smoothly. `limit` cuts it: for each u, no v goes beyond it.
std::span<Vertex> AddSheet(Mesh& mesh, const Sheet& sheet, const std::vector<float>& us,
                           const std::vector<float>& vs, const std::function<float(float u)>& limit = {});

// Appends `part` to a mesh of one section, and returns the new vertices.
std::span<Vertex> AddPosed(Mesh& mesh, const Mesh& part, const Matrix& pose);

inline Matrix MirrorInX() { return Matrix::Pose({}, {}, {-1, 1, 1}); }

// Straight from each point to the next, one for each whole number.
template <class Points>
auto AlongPoints(const Points& points, float at) {
  const int first = std::clamp(ToInt(at), 0, static_cast<int>(std::size(points)) - 2);
  return LerpUnclamped(points[first], points[first + 1], at - static_cast<float>(first));
}

template <class V>
V Bezier(const V& from, const V& corner, const V& to, float t) {
  return LerpUnclamped(LerpUnclamped(from, corner, t), LerpUnclamped(corner, to, t), t);
}

}  // namespace zr
