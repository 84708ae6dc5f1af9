#pragma once

#include "platform/maths/maths.h"
#include "rendering/codecs/byte_stream.h"

// The codecs for what a vertex has besides its position. A mesh counts as not having an attribute when all its vertices
// hold the default value; that encodes to an empty block, which decodes to nothing. Decoders fill the vertices that the
// mesh already has. For a block with too few entries they throw DamagedBlock and leave the mesh as it was.

namespace zr {

class Mesh;

// The patched range (four floats: both minima, both maxima), and then 16 bits each of u and v for every vertex.
// `streamIndex` 0 is the first set of texture coordinates, anything else the second.
class TexcoordCodec {
 public:
  // Throws std::invalid_argument for coordinates that span more units than there are codes.
  static ByteBlock Encode(const Mesh& mesh, int streamIndex);
  static void Decode(Mesh& mesh, int streamIndex, std::span<const uint8_t> data);
};

// Three bytes for each normal: 12 bits of longitude and 12 of latitude, highest bits first.
class NormalsCodec {
 public:
  struct SinCos {
    float sin, cos;
  };

  static ByteBlock Encode(const Mesh& mesh);
  static void Decode(Mesh& mesh, std::span<const uint8_t> data);
  static Vec3 UnpackNormal(SinCos alpha, SinCos beta) {  // longitude and latitude
    return {alpha.sin * beta.cos, beta.sin, alpha.cos * beta.cos};
  }
};

// A mode byte, and then either 5, 6 and 5 bits of red, green and blue for every vertex followed by one shared alpha or
// by one for each vertex, or the plain four bytes of every colour.
class ColorsCodec {
 public:
  static ByteBlock Encode(const Mesh& mesh, bool forceUncompressed);
  static void Decode(Mesh& mesh, std::span<const uint8_t> data);
  static constexpr uint8_t DecodeRB(uint32_t code) { return static_cast<uint8_t>(code << 3 | code >> 2); }
  static constexpr uint8_t DecodeG(uint32_t code) { return static_cast<uint8_t>(code << 2 | code >> 4); }
};

}  // namespace zr
