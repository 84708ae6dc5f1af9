#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/content/fields.h"

namespace zr {

class Mesh;

// The first section of a generated mesh as stored fields: positions and texture coordinates as they are, normals and
// indices in 16 bits. It turns into its mesh once, and then drops the stored form.
class SerializableCompactMeshContainer {
 public:
  static constexpr float normalMin = -1, normalMax = 1;

  SerializableCompactMeshContainer() = default;  // empty: it has no mesh
  // Throws std::invalid_argument for more vertices than 16 bits can name.
  SerializableCompactMeshContainer(const Mesh& mesh, bool serializeNormals);

  void Deserialize();  // damaged data is logged, and leaves the container empty
  const std::shared_ptr<Mesh>& GetMesh() { return Deserialize(), _mesh; }

  // Two values in each number, the earlier one in the low half.
  static std::vector<int32_t> PackUshortArray(std::span<const uint16_t> values);
  // Throws DamagedBlock when there are too few numbers.
  static std::vector<uint16_t> UnpackUshortArray(std::span<const int32_t> packed, size_t size);
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Mesh> Decode() const;

  int32_t _vtxCount = 0, _idxCount = 0;
  std::vector<Vec3> _vertices;
  std::vector<Vec2> _uvs;
  std::vector<int32_t> _normals;  // empty when they were not kept
  std::vector<int32_t> _triangles;

  std::shared_ptr<Mesh> _mesh;
};

}  // namespace zr
