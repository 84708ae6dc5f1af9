#pragma once

#include "rendering/codecs/byte_stream.h"

namespace zr {

class Mesh;

// The triangles of all sections of a mesh: the vertex count (16 bits), the section count (8 bits), and for each section
// its index count (32 bits) and its indices, as narrow as the vertex count allows.
class IndexCodec {
 public:
  enum class Format { Compressed_8bit, Compressed_12bit, Compressed_16bit };
  static constexpr size_t mostVertices = UINT16_MAX, mostSections = UINT8_MAX;

  static Format GetFormat(size_t vertexCount);
  static ByteBlock Encode(const Mesh& mesh);  // throws std::invalid_argument for a mesh beyond the limits
  // Needs the mesh's vertices. Throws DamagedBlock when the block is short or names a vertex that isn't there; the
  // sections before the damaged one keep their triangles.
  static void Decode(Mesh& mesh, std::span<const uint8_t> data);
};

}  // namespace zr
