/*
 * Adds geometry to a Mesh, either as a grid of points on a surface or as a posed copy of another
 * mesh. Both ways append at the end and return a span of the new vertices for the caller to
 * finish; the span must not be used once the vertex list has grown again.
 */
#include "graphics/car_factory/mesh_sheet.h"

namespace zr {

// Gives one value more than `steps`: from 0 to 1 in 4 steps come 0, 0.25, 0.5, 0.75 and 1. `steps`
// must be at least 1, as it is the divisor.
std::vector<float> EvenSteps(float first, float last, int steps) {
  std::vector<float> values;
  for (int i = 0; i <= steps; ++i)
    values.push_back(Lerp(first, last, static_cast<float>(i) / static_cast<float>(steps)));
  return values;
}

std::span<Vertex> AddSheet(Mesh& mesh, const Sheet& sheet, const std::vector<float>& us,
                           const std::vector<float>& vs, const std::function<float(float)>& limit) {
  constexpr float nudge = 0.004f, smallestArea = 1e-12f;
  const auto first = static_cast<uint32_t>(mesh.vertices.size()), columns = static_cast<uint32_t>(vs.size());
  for (const float u : us)
    for (float v : vs) {
      if (limit) v = std::min(v, limit(u));
      // The slopes are measured from points on either side, so a sheet must also give sensible
      // points slightly beyond its range.
      const Vec3 alongU = sheet(u + nudge, v) - sheet(u - nudge, v),
                 alongV = sheet(u, v + nudge) - sheet(u, v - nudge);
      mesh.vertices.push_back(
          {sheet(u, v), Normalized(Cross(Normalized(alongU / nudge), Normalized(alongV / nudge)))});
    }
  const auto addTriangle = [&](uint32_t a, uint32_t b, uint32_t c) {
    const Vec3& corner = mesh.vertices[a].position;
    // Where the limit pushes neighbouring columns onto one line, triangles shrink to nothing. They
    // are left out, but their vertices stay, which keeps the index arithmetic below regular.
    if (LengthSquared(Cross(mesh.vertices[b].position - corner, mesh.vertices[c].position - corner)) >
        smallestArea)
      mesh.indices.insert(mesh.indices.end(), {a, b, c});
  };
  for (uint32_t row = 0; row + 1 < us.size(); ++row)
    for (uint32_t column = 0; column + 1 < columns; ++column) {
      const uint32_t corner = first + row * columns + column;
      addTriangle(corner, corner + columns, corner + columns + 1);
      addTriangle(corner, corner + columns + 1, corner + 1);
    }
  return std::span(mesh.vertices).subspan(first);
}

std::span<Vertex> AddPosed(Mesh& mesh, const Mesh& part, const Matrix& pose) {
  const size_t first = mesh.vertices.size();
  mesh.Append(part, pose);
  mesh.sections.clear();
  return std::span(mesh.vertices).subspan(first);
}

}  // namespace zr
