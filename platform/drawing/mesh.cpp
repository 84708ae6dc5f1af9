/*
 * Builds meshes from shapes, joins them and prepares what drawing needs: normals, bounds, sections
 * and materials. After loading, OnRestored hands the shapes to Build, which adds them, merges
 * their sections and ends with Changed. Append and ComputeNormals edit the lists without calling
 * Changed, so their caller does so when finished; otherwise bounds and the copy on the card stay
 * old.
 */
#include "platform/drawing/mesh.h"

#include "platform/core/log.h"
#include "platform/drawing/material.h"
#include "platform/drawing/mesh_shape.h"

namespace zr {

template struct Registered<Mesh>;

// Red lies in the lowest byte: (1, 0.5, 0, 1) becomes 0xFF0080FF. Parts outside 0 to 1 are
// clamped, so none spills into its neighbour.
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

Mesh::Mesh() = default;
Mesh::~Mesh() = default;

void Mesh::Changed() {
  // Gpu::Use compares this number and uploads the mesh again when it differs.
  ++_version;
  // Sections may have changed, so their materials are looked up anew.
  _materials.clear();
  if (vertices.empty()) {
    _bounds = {};
    return;
  }
  Vec3 low = vertices[0].position, high = low;
  for (const Vertex& vertex : vertices) low = Min(low, vertex.position), high = Max(high, vertex.position);
  _bounds = Bounds::Between(low, high);
}

// Gives each corner of a triangle the sum of the face normals at its point that lie within the
// angle of its own face, then shares vertices that came out alike. With a limit of 60 degrees, a
// cube with one colour and matching texture coordinates per face ends up with 24 vertices, three
// at each point.
void Mesh::ComputeNormals(float smoothingDegrees) {
  const size_t triangles = indices.size() / 3;
  std::vector<Vec3> faces(triangles);  // as long as twice the area, so that large triangles count more
  for (size_t i = 0; i < triangles; ++i) {
    const Vec3& a = vertices[indices[i * 3]].position;
    faces[i] = Cross(vertices[indices[i * 3 + 1]].position - a, vertices[indices[i * 3 + 2]].position - a);
  }
  // Corners at the same point, however many vertices stand there.
  std::vector<uint32_t> corners(triangles * 3);
  // A corner is a place in the index list, so corner / 3 is its triangle.
  for (uint32_t i = 0; i < corners.size(); ++i) corners[i] = i;
  auto point = [&](uint32_t corner) -> const Vec3& { return vertices[indices[corner]].position; };
  auto before = [&](uint32_t a, uint32_t b) {
    const Vec3 &p = point(a), &q = point(b);
    return std::tie(p.x, p.y, p.z) < std::tie(q.x, q.y, q.z);
  };
  // Brings corners at the same point next to each other, so that the loop below can take them as
  // one run.
  std::sort(corners.begin(), corners.end(), before);

  // A smaller angle has a larger cosine, so a dot product of at least this means within the limit:
  // 60 degrees gives 0.5.
  const float limit = std::cos(smoothingDegrees * radiansPerDegree);
  std::vector<Vertex> result;
  std::vector<uint32_t> resultIndices(corners.size());
  for (size_t first = 0, end; first < corners.size(); first = end) {
    for (end = first + 1; end < corners.size() && point(corners[end]) == point(corners[first]);) ++end;
    const size_t made = result.size();
    for (size_t i = first; i < end; ++i) {
      // Scaled up because small triangles have tiny products: two perpendicular edges of 0.001
      // give 0.000001, here raised to 0.01. The direction stays the same.
      const Vec3 own = Normalized(faces[corners[i] / 3] * 1e4f);
      Vec3 sum;
      for (size_t k = first; k < end; ++k)
        if (Dot(Normalized(faces[corners[k] / 3] * 1e4f), own) >= limit) sum += faces[corners[k] / 3];
      Vertex vertex = vertices[indices[corners[i]]];
      vertex.normal = Normalized(sum * 1e4f);
      // Searches only the vertices made for this point.
      const auto same = std::find_if(result.begin() + static_cast<std::ptrdiff_t>(made), result.end(),
                                     [&](const Vertex& old) {
                                       return old.uv == vertex.uv && old.color == vertex.color &&
                                              LengthSquared(old.normal - vertex.normal) < 1e-6f;
                                     });
      // When none matches, this is the size of the list, which is just where the next line puts
      // the vertex. It has to be computed first, as push_back may move the list.
      resultIndices[corners[i]] = static_cast<uint32_t>(same - result.begin());
      if (same == result.end()) result.push_back(vertex);
    }
  }
  vertices = std::move(result);
  // Triangles keep their order, so the sections still cover the same ones.
  indices = std::move(resultIndices);
}

// The other mesh must not be this one, since its lists are read while these grow.
void Mesh::Append(const Mesh& other, const Matrix& pose) {
  const auto firstVertex = static_cast<uint32_t>(vertices.size()),
             firstIndex = static_cast<uint32_t>(indices.size());
  // A mesh without sections counts as one whole. That has to be written down before another
  // section joins it.
  if (sections.empty() && firstIndex) sections.push_back({"", 0, firstIndex});
  const Matrix inverse = Inverse(pose);
  for (Vertex vertex : other.vertices) {
    const Vec3 n = vertex.normal;
    vertex.position = pose.Point(vertex.position);
    // Uneven scale would tilt a normal off its surface if it went through the pose, so the inverse
    // is used: with x doubled, (1, 1, 0) turns towards (0.5, 1, 0) before it is normalized.
    vertex.normal = Normalized(Vec3{Dot(Vec3{inverse.m[0][0], inverse.m[0][1], inverse.m[0][2]}, n),
                                    Dot(Vec3{inverse.m[1][0], inverse.m[1][1], inverse.m[1][2]}, n),
                                    Dot(Vec3{inverse.m[2][0], inverse.m[2][1], inverse.m[2][2]}, n)});
    vertices.push_back(vertex);
  }
  const Vec3 x = pose.Direction(Vec3::Right()), y = pose.Direction(Vec3::Up()),
             z = pose.Direction(Vec3::Forward());
  // A mirroring pose turns triangles inside out. With x negated the product is -1, and corners 0,
  // 1, 2 are added as 0, 2, 1 to face outwards again.
  const bool mirrors = Dot(Cross(x, y), z) < 0;
  for (size_t i = 0; i + 2 < other.indices.size(); i += 3)
    for (size_t k : {size_t(0), size_t(mirrors ? 2 : 1), size_t(mirrors ? 1 : 2)})
      indices.push_back(firstVertex + other.indices[i + k]);
  if (other.sections.empty())
    sections.push_back({"", firstIndex, static_cast<uint32_t>(other.indices.size())});
  for (const MeshSection& section : other.sections)
    sections.push_back({section.material, firstIndex + section.firstIndex, section.indexCount});
}

void Mesh::OnRestored() {
  std::vector<MeshShape> coarser = _shapes;
  bool isCoarser = false;
  // MakeCoarser stands first so that it runs for each shape, even after one has already become
  // coarser.
  for (MeshShape& shape : coarser) isCoarser = shape.MakeCoarser() || isCoarser;
  if (isCoarser) {
    _coarse = std::make_shared<Mesh>();
    _coarse->Build(std::move(coarser));
  }
  // The shapes aren't needed once built, so their memory is released.
  Build(std::exchange(_shapes, {}));
}

void Mesh::Build(std::vector<MeshShape> shapes) {
  // Shapes of one material lie together, so that they become one section.
  std::stable_sort(shapes.begin(), shapes.end(),
                   [](const MeshShape& a, const MeshShape& b) { return a.material < b.material; });
  for (const MeshShape& shape : shapes) {
    // A shape with invalid arguments is logged, and the ones after it are still added.
    try {
      shape.AddTo(*this);
    } catch (const std::invalid_argument& error) {
      LogError("{0}: {1}", path, error.what());
    }
  }
  // Neighbours of one material follow each other in the index list, so adding counts is enough: 36
  // and 12 indices become one section of 48.
  std::vector<MeshSection> merged;
  for (const MeshSection& section : sections) {
    if (!merged.empty() && merged.back().material == section.material)
      merged.back().indexCount += section.indexCount;
    else
      merged.push_back(section);
  }
  sections = std::move(merged);
  Changed();
}

// Loads a section's material at first use and keeps it until Changed. The reference points into a
// list that may move, so it shouldn't be held across Changed or a call for a higher section.
const std::shared_ptr<Material>& Mesh::MaterialOf(size_t section) const {
  if (_materials.size() <= section) _materials.resize(section + 1);
  std::shared_ptr<Material>& material = _materials[section];
  if (material) return material;
  if (section < sections.size() && !sections[section].material.empty())
    material = Resources::Load<Material>("materials/" + sections[section].material);
  // One plain material serves all meshes, so changing it would show on each that falls back to it.
  // It is also kept after a failed load, which is then not repeated with each draw.
  static const auto plain = std::make_shared<Material>();
  if (!material) material = plain;
  return material;
}

void Mesh::Describe(FieldTable& table) { table.Field("shapes", &Mesh::_shapes); }

}  // namespace zr
