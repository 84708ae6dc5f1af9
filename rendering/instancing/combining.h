#pragma once

#include <memory>
#include <span>
#include <string_view>

namespace zr {

class Mesh;

// Builds batch meshes: copies of one mesh, all in the same place, whose vertices carry the number of their copy. The
// shader moves each copy to the instance of that number (content/shaders/common.glsl). Which attribute holds the number
// depends on the shader of the section.
class Combining {
 public:
  // Writes the copy number into the vertices that one section of a batch mesh uses.
  using MeshProcessor = void (*)(Mesh& batch, int batchSize, int section);
  static void AddIndexToUV0z(Mesh& batch, int batchSize, int section);
  static void SetIndexToUV0x(Mesh& batch, int batchSize, int section);  // the texture coordinates are lost
  static void AddIndexToColorA(Mesh& batch, int batchSize, int section);

  struct InstancedShader {
    std::string_view name;
    MeshProcessor processor;
    // Tells common.glsl where the number is, if not in the third texture coordinate.
    std::string_view keyword;
  };
  static const InstancedShader* FindShader(std::string_view name);  // null for one that can't be instanced
  static bool ValidateShader(std::string_view name) { return FindShader(name); }

  // As many copies as keep a batch within 16-bit indices; 0 when even one is too large.
  static int CalculateButchSize(int maxBatchSize, size_t vertexCount);
  // Lowers `batchSize` to what it has built. Null, with an error, when a shader can't be instanced.
  static std::shared_ptr<Mesh> CreateBatch(const Mesh& source, std::span<const std::string_view> shaderNames,
                                           int& batchSize);
  // Each section holds the triangles of all copies, one copy after the other.
  static std::shared_ptr<Mesh> CombineCompositeMeshes(const Mesh& source, int count);
};

}  // namespace zr
