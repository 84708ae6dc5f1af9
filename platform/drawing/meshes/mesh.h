#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "platform/maths/maths.h"

namespace zr {

class Material;
struct MeshShape;

struct Vertex {
  Vec3 position;
  Vec3 normal;  // of unit length
  Vec2 uv;
  uint32_t color = 0xFFFFFFFF;  // 0xAABBGGRR, multiplied with the material's
  bool operator==(const Vertex&) const = default;
};
uint32_t PackColor(const Color& color);
Color UnpackColor(uint32_t color);
Color Tinted(const Color& color, const Color& tint);  // each channel multiplied

// Triangles of one material, clockwise seen from their front.
struct MeshSection {
  std::string material;  // content/materials/<name>; a renderer's own list goes first
  uint32_t firstIndex = 0, indexCount = 0;
};

// Triangles that can be drawn and collided with. Built by code, or from content/<path>.json, which lists shapes
// (mesh_shape.h). Always readable on the CPU. After changing the public data call Changed().
class Mesh : public Asset {
 public:
  enum class Topology { Triangles, Lines, Points };
  static constexpr Bounds neverCulled{{}, {500000, 500000, 500000}};

  std::string name;  // for people
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;      // three for each triangle
  std::vector<MeshSection> sections;  // empty: one section over all indices
  Topology topology = Topology::Triangles;
  // For a small mesh, or one that is rewritten for every camera: its geometry is copied into a common buffer for each
  // pass, where that of equal materials and poses is drawn in one call. It can't have optional streams.
  bool isPooled = false;

  // Optional streams: empty, which shaders read as zero, or one entry for each vertex.
  std::vector<Vec2> uvZw;      // the third and fourth component of the first texture coordinates
  std::vector<Vec4> uv2;       // the second texture coordinates
  std::vector<Vec4> tangents;  // along u; w is 1 or -1, the side of cross(normal, tangent) on which v grows

  const Bounds& LocalBounds() const { return _bounds; }
  size_t SectionCount() const { return std::max<size_t>(sections.size(), 1); }
  // First index and count, within the indices. Section -1 is the whole mesh.
  std::pair<uint32_t, uint32_t> IndexRange(int section) const;

  // Recomputes the bounds and uploads the mesh again before its next draw.
  void Changed();
  void Changed(const Bounds& bounds);  // the same with bounds that the caller knows
  void Clear();                        // keeps the memory
  // `right` and `up` lead from the centre to the edges, as seen from its front.
  void AddQuad(const Vec3& center, const Vec3& right, const Vec3& up, uint32_t color = 0xFFFFFFFF);
  void ComputeNormals(float smoothingDegrees = 40);  // splits vertices at sharper edges
  // Appends all triangles of another mesh as they lie under `pose`. Sections of the same material are not merged.
  void Append(const Mesh& other, const Matrix& pose);

  // A version with fewer triangles and the same sections, for distant objects and shadows. It is built from the file's
  // shapes; a mesh without shapes returns itself.
  const Mesh& Coarse() const { return _coarse ? *_coarse : *this; }
  void SetCoarse(std::shared_ptr<Mesh> coarse) { _coarse = std::move(coarse); }  // for one built by code
  // Returns the material that a section names, or a plain one.
  const std::shared_ptr<Material>& MaterialOf(size_t section) const;
  static const std::shared_ptr<Material>& PlainMaterial();

  Mesh();
  Mesh(const Mesh&);
  Mesh& operator=(const Mesh&);
  ~Mesh() override;
  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  friend struct Gpu;
  void Build(std::vector<MeshShape> shapes);

  std::vector<MeshShape> _shapes;  // until they are built
  std::shared_ptr<Mesh> _coarse;
  mutable std::vector<std::shared_ptr<Material>> _materials;  // of the sections, once they were asked for
  Bounds _bounds;
  uint32_t _version = 0;
  mutable std::shared_ptr<struct DeviceMesh> _device;
};

}  // namespace zr
