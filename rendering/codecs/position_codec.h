#pragma once

#include "platform/maths/maths.h"
#include "rendering/codecs/byte_stream.h"

namespace zr {

class Mesh;

// The positions of a mesh's vertices: a format byte, and then one record for each vertex. The quantised formats refer
// to a box that the container stores beside the block. Positions are decoded first, because they fix the vertex count.
class PositionCodec {
 public:
  enum class Format : uint8_t {
    Uncompressed_96bit,
    Compressed_64bit,  // 23, 18 and 23 bits for x, y and z
    Compressed_48bit,  // 16 bits each
  };

  // Its bounds, with each axis patched to a power of two.
  static Bounds ComputeBoundingVolume(const Mesh& mesh);
  // Positions outside the box are moved onto it. Throws std::invalid_argument for a box that the format can't divide.
  static ByteBlock Encode(const Mesh& mesh, const Bounds& bounds, Format format);
  // An unknown format gives no vertices, and a partial record at the end is ignored. Throws DamagedBlock for an unusable
  // box.
  static void Decode(Mesh& mesh, std::span<const uint8_t> data, const Bounds& bounds);
};

}  // namespace zr
