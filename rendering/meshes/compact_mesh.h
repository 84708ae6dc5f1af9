#pragma once

#include <memory>
#include <vector>

#include "platform/content/resources.h"
#include "rendering/codecs/byte_stream.h"

namespace zr {

class Mesh;

// A mesh as the blocks of rendering/codecs/. Its sections lose the names of their materials, so the renderer has to list
// them.
struct MeshBlocks {
  ByteBlock positions, normals, uv, uv2, colors, indices;
  Bounds bounds;  // that the positions refer to

  // Throws std::invalid_argument for one that the codecs can't hold.
  static MeshBlocks Encode(const Mesh& mesh);
  // Damaged blocks are logged under the owner's name, and give no mesh.
  std::shared_ptr<Mesh> Decode(std::string_view owner) const;
};

// A compressed mesh that several objects can share.
class MeshCompressed : public Asset, public MeshBlocks {
 public:
  void Encode(const Mesh& mesh) { static_cast<MeshBlocks&>(*this) = MeshBlocks::Encode(mesh); }
  std::shared_ptr<Mesh> Decode() const { return MeshBlocks::Decode(path); }  // a new one each time
  static void Describe(FieldTable& table);
};

// Holds the compressed mesh of its own object, and rebuilds it when asked.
class CompactMesh : public Component, public MeshBlocks {
 public:
  // For tools; the game reads none of them.
  int32_t instanceId = -1;
  int32_t vertexCount = 0;
  int32_t originalSize = 0, compressedSize = 0;  // bytes

  void Compress(const Mesh& mesh);
  void Decompress();  // gives the mesh to the object's renderer
  void Clear() { static_cast<MeshBlocks&>(*this) = {.bounds = bounds}; }

  void OnDestroyed() override;  // takes its own mesh from the renderer, and no other
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Mesh> _decompressedMesh;
};

// Gives its object's renderer a mesh from a compressed asset when the object is created, and replaces attributes of that
// mesh or of the one that the renderer already has. Afterwards it lets go of the data.
class GeometryData : public Component {
 public:
  // Each is empty, or has an entry for every vertex.
  std::vector<Vec3> normals;
  std::vector<Vec2> uv, uv2;
  std::vector<uint32_t> colors;
  std::shared_ptr<MeshCompressed> meshCompressed;

  void OnCreated() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void Patch(Mesh& mesh) const;

  std::shared_ptr<Mesh> _decompressedMesh;
};

}  // namespace zr
