/*
 * Holds the geometry of a mesh and keeps it ready to draw. A mesh from a file arrives as shapes,
 * which OnRestored hands to Build; there each shape appends its triangles, sections are merged,
 * and Changed sets the bounds and a new version. Code that fills the public vectors or calls
 * Clear, AddQuad, ComputeNormals or Append must call Changed itself, once after all edits.
 * MaterialOf loads materials at the first request and caches them until Changed finds that a
 * section names another one.
 */
#include "platform/drawing/meshes/mesh.h"

#include <utility>

#include "platform/content/pictures.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/backend/gpu.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh_shape.h"

namespace zr {

template struct Registered<Mesh>;

namespace {

struct SharedPlainMaterial {
  std::shared_ptr<Material> material = std::make_shared<Material>();
};

// For vertices that were split or merged: `origins` names the old vertex of each new one.
template <class T>
void FollowOrigins(std::vector<T>& stream, const std::vector<uint32_t>& origins) {
  if (stream.empty()) return;
  const std::vector<T> old = std::exchange(stream, {});
  for (uint32_t origin : origins) stream.push_back(old[origin]);
}

// A stream that only one of two meshes has is filled with zeros for the other.
template <class T>
void AppendStream(std::vector<T>& stream, const std::vector<T>& added, size_t first, size_t end) {
  if (stream.empty() && added.empty()) return;
  // With 4 old and 6 added vertices, a stream that only the other mesh has becomes 4 zeros and its
  // 6 entries.
  stream.resize(first);
  stream.insert(stream.end(), added.begin(), added.end());
  stream.resize(end);
}

}  // namespace

// Clamping keeps each part within its 8 bits, so that a value above 1 can't spill into the next
// channel. Opaque red {1, 0, 0, 1} becomes 0xFF0000FF.
uint32_t PackColor(const Color& color) {
  auto part = [](float value, int shift) {
    return static_cast<uint32_t>(RoundToInt(Clamp01(value) * 255)) << shift;
  };
  return part(color.r, 0) | part(color.g, 8) | part(color.b, 16) | part(color.a, 24);
}

Color UnpackColor(uint32_t color) {
  auto part = [color](int shift) { return static_cast<float>(color >> shift & 255) / 255; };
  return {part(0), part(8), part(16), part(24)};
}

Color Tinted(const Color& color, const Color& tint) {
  return {color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a};
}

Mesh::Mesh() : _version(Gpu::NewVersion()) {}
// These are defined here because the header only declares MeshShape, and copying or destroying a
// vector of it needs the whole type. A copy has its own geometry but the same version and coarse
// mesh.
Mesh::Mesh(const Mesh&) = default;
Mesh& Mesh::operator=(const Mesh&) = default;
Mesh::~Mesh() = default;

void Mesh::Changed() {
  Vec3 low = vertices.empty() ? Vec3() : vertices[0].position, high = low;
  for (const Vertex& vertex : vertices) low = Min(low, vertex.position), high = Max(high, vertex.position);
  Changed(Bounds::Between(low, high));
}

void Mesh::Changed(const Bounds& bounds) {
  _version = Gpu::NewVersion();
  _bounds = bounds;
  // A mesh that changes every frame must not load its materials again and again.
  for (size_t i = 0; i < _materials.size(); ++i)
    if (_materials[i] && (i >= sections.size() || _materials[i]->path != "materials/" + sections[i].material))
      _materials[i] = nullptr;
}

// The bounds, the version and the cached materials stay as they were until Changed.
void Mesh::Clear() {
  vertices.clear();
  indices.clear();
  sections.clear();
  uvZw.clear();
  uv2.clear();
  tangents.clear();
  _coarse = nullptr;
}

std::pair<uint32_t, uint32_t> Mesh::IndexRange(int section) const {
  const auto all = static_cast<uint32_t>(indices.size());
  if (section < 0 || (section == 0 && sections.empty())) return {0, all};
  if (static_cast<size_t>(section) >= sections.size()) return {0, 0};
  const MeshSection& part = sections[static_cast<size_t>(section)];
  // Clipping the start first keeps `all - first` from wrapping around. Of 12 indices, a section at
  // 9 with 6 indices yields {9, 3}, and one at 20 yields {12, 0}.
  const uint32_t first = std::min(part.firstIndex, all);
  return {first, std::min(part.indexCount, all - first)};
}

void Mesh::AddQuad(const Vec3& center, const Vec3& right, const Vec3& up, uint32_t color) {
  const auto first = static_cast<uint32_t>(vertices.size());
  const Vec3 normal = Normalized(Cross(Normalized(up), Normalized(right)));
  for (const Vec2 uv : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}})
    vertices.push_back({center + right * (2 * uv.x - 1) + up * (2 * uv.y - 1), normal, uv, color});
  for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
}

// Gives each triangle corner a normal summed from the faces that meet at its point and lie within
// the angle of its own face, then joins equal corners again. Triangles keep their order, so
// sections remain valid; vertices without a triangle disappear.
void Mesh::ComputeNormals(float smoothingDegrees) {
  const size_t triangles = indices.size() / 3;
  std::vector<Vec3> faces(triangles);  // as long as twice the area, so that large triangles count more
  for (size_t i = 0; i < triangles; ++i) {
    const Vec3& a = vertices[indices[i * 3]].position;
    faces[i] = Cross(vertices[indices[i * 3 + 1]].position - a, vertices[indices[i * 3 + 2]].position - a);
  }
  // Corners at the same point, however many vertices stand there.
  std::vector<uint32_t> corners(triangles * 3);
  for (uint32_t i = 0; i < corners.size(); ++i) corners[i] = i;
  auto point = [&](uint32_t corner) -> const Vec3& { return vertices[indices[corner]].position; };
  auto before = [&](uint32_t a, uint32_t b) {
    const Vec3 &p = point(a), &q = point(b);
    return std::tie(p.x, p.y, p.z) < std::tie(q.x, q.y, q.z);
  };
  // Sorting brings the corners at one point together. Only exactly equal coordinates count, so
  // points that differ by rounding are not smoothed.
  std::sort(corners.begin(), corners.end(), before);

  // At 40 degrees the limit is about 0.77: faces bent by 30 degrees (0.87) blend, the sides of a
  // cube (0) don't.
  const float limit = std::cos(smoothingDegrees * radiansPerDegree);
  std::vector<Vertex> result;
  std::vector<uint32_t> origins;
  std::vector<uint32_t> resultIndices(corners.size());
  for (size_t first = 0, end; first < corners.size(); first = end) {
    for (end = first + 1; end < corners.size() && point(corners[end]) == point(corners[first]);) ++end;
    const size_t made = result.size();
    for (size_t i = first; i < end; ++i) {
      const Vec3 own = Normalized(faces[corners[i] / 3] * 1e4f);
      Vec3 sum;
      for (size_t k = first; k < end; ++k)
        if (Dot(Normalized(faces[corners[k] / 3] * 1e4f), own) >= limit) sum += faces[corners[k] / 3];
      Vertex vertex = vertices[indices[corners[i]]];
      vertex.normal = Normalized(sum * 1e4f);
      // Only vertices made for this point are compared. Tangents aren't, so a joined vertex takes
      // those of its first corner.
      const auto same = std::find_if(
          result.begin() + static_cast<std::ptrdiff_t>(made), result.end(), [&](const Vertex& old) {
            const uint32_t own = indices[corners[i]], other = origins[&old - result.data()];
            return old.uv == vertex.uv && old.color == vertex.color &&
                   (uvZw.empty() || uvZw[own] == uvZw[other]) && (uv2.empty() || uv2[own] == uv2[other]) &&
                   LengthSquared(old.normal - vertex.normal) < 1e-6f;
          });
      // If none was found, this is already the index of the vertex pushed below.
      resultIndices[corners[i]] = static_cast<uint32_t>(same - result.begin());
      if (same != result.end()) continue;
      result.push_back(vertex);
      origins.push_back(indices[corners[i]]);
    }
  }
  vertices = std::move(result);
  indices = std::move(resultIndices);
  FollowOrigins(uvZw, origins);
  FollowOrigins(uv2, origins);
  FollowOrigins(tangents, origins);
}

// `other` must be a different mesh, since its vectors are read while these grow.
void Mesh::Append(const Mesh& other, const Matrix& pose) {
  const auto firstVertex = static_cast<uint32_t>(vertices.size()),
             firstIndex = static_cast<uint32_t>(indices.size());
  // Without sections, the old triangles belong to an implied one. It must be written down before
  // another is added, or they would lie in none.
  if (sections.empty() && firstIndex) sections.push_back({"", 0, firstIndex});
  // Normals need the transposed inverse to stay perpendicular to their surface under unequal
  // scale: with x doubled, (1, 1, 0) turns towards (0.5, 1, 0).
  const Matrix inverse = Inverse(pose);
  for (Vertex vertex : other.vertices) {
    const Vec3 n = vertex.normal;
    vertex.position = pose.Point(vertex.position);
    vertex.normal = Normalized(Vec3{Dot(Vec3{inverse.m[0][0], inverse.m[0][1], inverse.m[0][2]}, n),
                                    Dot(Vec3{inverse.m[1][0], inverse.m[1][1], inverse.m[1][2]}, n),
                                    Dot(Vec3{inverse.m[2][0], inverse.m[2][1], inverse.m[2][2]}, n)});
    vertices.push_back(vertex);
  }
  const Vec3 x = pose.Direction(Vec3::Right()), y = pose.Direction(Vec3::Up()),
             z = pose.Direction(Vec3::Forward());
  // A mirroring pose, such as a scale of {-1, 1, 1}, turns triangles inside out, so two corners of
  // each are swapped below and the w of tangents changes sign.
  const bool mirrors = Dot(Cross(x, y), z) < 0;
  AppendStream(uvZw, other.uvZw, firstVertex, vertices.size());
  AppendStream(uv2, other.uv2, firstVertex, vertices.size());
  AppendStream(tangents, other.tangents, firstVertex, vertices.size());
  for (size_t i = firstVertex; i < tangents.size(); ++i) {
    const Vec3 along = Normalized(pose.Direction({tangents[i].x, tangents[i].y, tangents[i].z}));
    tangents[i] = {along.x, along.y, along.z, mirrors ? -tangents[i].w : tangents[i].w};
  }
  for (size_t i = 0; i + 2 < other.indices.size(); i += 3)
    for (size_t k : {size_t(0), size_t(mirrors ? 2 : 1), size_t(mirrors ? 1 : 2)})
      indices.push_back(firstVertex + other.indices[i + k]);
  if (other.sections.empty())
    sections.push_back({"", firstIndex, static_cast<uint32_t>(other.indices.size())});
  for (const MeshSection& section : other.sections)
    sections.push_back({section.material, firstIndex + section.firstIndex, section.indexCount});
}

void Mesh::OnRestored() {
  const bool isSeen = !WorldState<Pictures>().areLeftOut;
  std::vector<MeshShape> coarser = _shapes;
  bool isCoarser = false;
  // MakeCoarser stands first so that it runs for every shape, even after one has returned true.
  for (MeshShape& shape : coarser) isCoarser = shape.MakeCoarser() || isCoarser;
  if (isCoarser && isSeen) {
    _coarse = std::make_shared<Mesh>();
    _coarse->Build(std::move(coarser));
  }
  Build(std::exchange(_shapes, {}));
  // Build has set the bounds by now. Assigning new vectors releases the memory, which clear()
  // would keep.
  if (isSeen) return;
  // Solid meshes are made by code. Of one from a file, the simulation needs only the bounds.
  vertices = std::vector<Vertex>();
  indices = std::vector<uint32_t>();
}

void Mesh::Build(std::vector<MeshShape> shapes) {
  // Shapes of one material lie together, so that they become one section.
  std::stable_sort(shapes.begin(), shapes.end(),
                   [](const MeshShape& a, const MeshShape& b) { return a.material < b.material; });
  for (const MeshShape& shape : shapes) {
    // A shape that throws is logged and skipped. AddTo throws before it touches this mesh, so no
    // half of the shape remains.
    try {
      shape.AddTo(*this);
    } catch (const std::invalid_argument& error) {
      LogError("{0}: {1}", path, error.what());
    }
  }
  std::vector<MeshSection> merged;
  // Adding the counts is enough because neighbouring sections have adjoining indices: 36 and 12 of
  // one material become one section of 48.
  for (const MeshSection& section : sections) {
    if (!merged.empty() && merged.back().material == section.material)
      merged.back().indexCount += section.indexCount;
    else
      merged.push_back(section);
  }
  sections = std::move(merged);
  Changed();
}

// The reference points into the cache and can dangle after a call for a higher section, so copy
// the pointer to keep it. A section without a name, or beyond the list, gets the plain material.
const std::shared_ptr<Material>& Mesh::MaterialOf(size_t section) const {
  if (_materials.size() <= section) _materials.resize(section + 1);
  std::shared_ptr<Material>& material = _materials[section];
  if (material) return material;
  if (section < sections.size() && !sections[section].material.empty())
    material = Resources::Load<Material>("materials/" + sections[section].material);
  if (!material) material = PlainMaterial();
  return material;
}

const std::shared_ptr<Material>& Mesh::PlainMaterial() { return WorldState<SharedPlainMaterial>().material; }

void Mesh::Describe(FieldTable& table) { table.Field("shapes", &Mesh::_shapes); }

}  // namespace zr
