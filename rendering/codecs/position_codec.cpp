/*
 * Stores vertex positions either as plain floats or as whole-number codes within a box. Encode and
 * Decode have to be given the same box, since the codes mean nothing without it;
 * ComputeBoundingVolume makes one to pass to both. Each side builds one quantizer per axis from
 * the same bit counts.
 */
#include "rendering/codecs/position_codec.h"

#include <array>

#include "platform/drawing/meshes/mesh.h"
#include "rendering/codecs/range_quantizer.h"

namespace zr {
namespace {

using AxisBits = std::array<int, 3>;
constexpr AxisBits wideBits{23, 18, 23}, narrowBits{16, 16, 16};
constexpr int halfOfY = 9;  // bits of y in each of the two words of a wide record
constexpr uint32_t LowBits(int count) { return (1u << count) - 1; }

const AxisBits& BitsOf(PositionCodec::Format format) {
  return format == PositionCodec::Format::Compressed_64bit ? wideBits : narrowBits;
}

template <class Quantizer>
std::array<Quantizer, 3> QuantizersOf(const Bounds& bounds, const AxisBits& bits) {
  const Vec3 min = bounds.Min(), max = bounds.Max();
  return {{{min.x, max.x, bits[0]}, {min.y, max.y, bits[1]}, {min.z, max.z, bits[2]}}};
}

}  // namespace

Bounds PositionCodec::ComputeBoundingVolume(const Mesh& mesh) {
  Vec3 min = mesh.LocalBounds().Min(), max = mesh.LocalBounds().Max();
  for (float Vec3::*axis : {&Vec3::x, &Vec3::y, &Vec3::z}) PatchToPotRange(min.*axis, max.*axis);
  return Bounds::Between(min, max);
}

ByteBlock PositionCodec::Encode(const Mesh& mesh, const Bounds& bounds, Format format) {
  BlockWriter writer;
  writer.WriteByte(static_cast<uint8_t>(format));
  if (format == Format::Uncompressed_96bit)
    for (const Vertex& vertex : mesh.vertices)
      for (float value : {vertex.position.x, vertex.position.y, vertex.position.z}) writer.WriteSingle(value);
  if (format != Format::Compressed_64bit && format != Format::Compressed_48bit) return writer.block;

  const AxisBits& bits = BitsOf(format);
  const auto encoders = QuantizersOf<RangeEncoder>(bounds, bits);
  // A factor of 0 means that the axis has no length or more units than codes, such as over 65536
  // units at 16 bits.
  if (std::ranges::count(encoders, 0.0f, &RangeEncoder::factor))
    throw std::invalid_argument("the bounds are empty, or too large for the position format");
  const auto code = [&](size_t axis, float value) {
    // At the upper face of the box rounding can reach one code too many: 65536 at 16 bits, which
    // would be written as 0 and land on the opposite face.
    return std::min(encoders[axis].Encode(value, 0.5f), LowBits(bits[axis]));
  };
  for (const Vertex& vertex : mesh.vertices) {
    // Without this a position below the box would give a negative code, which wraps to a huge one
    // and ends at the upper face.
    const Vec3 inside = bounds.ClosestPoint(vertex.position);
    const uint32_t x = code(0, inside.x), y = code(1, inside.y), z = code(2, inside.z);
    if (format == Format::Compressed_48bit) {
      for (uint32_t value : {x, y, z}) writer.WriteUInt16(value);
    } else {
      writer.WriteUInt32(x << halfOfY | y >> halfOfY);
      // The shift drops the upper half of y, which the first word already holds: a y of 513 is
      // split into 1 and 1.
      writer.WriteUInt32(y << bits[2] | z);
    }
  }
  return writer.block;
}

void PositionCodec::Decode(Mesh& mesh, std::span<const uint8_t> data, const Bounds& bounds) {
  if (data.empty()) return;
  ByteStream stream(data);
  const auto format = static_cast<Format>(stream.ReadByte());
  // Has to come first, because the format serves as an index into recordBytes below.
  if (format > Format::Compressed_48bit) return mesh.vertices.clear();
  const auto decoders = QuantizersOf<RangeDecoder>(bounds, BitsOf(format));
  // Plain floats make no use of the box, so an unusable one is no obstacle to them.
  if (format != Format::Uncompressed_96bit && !std::ranges::all_of(decoders, &RangeDecoder::IsUsable))
    throw DamagedBlock("the bounds don't suit the position format");
  const auto decode = [&](uint32_t x, uint32_t y, uint32_t z) {
    return Vec3{decoders[0].Decode(x), decoders[1].Decode(y), decoders[2].Decode(z)};
  };

  constexpr size_t recordBytes[] = {12, 8, 6};  // by format
  // With 20 bytes left, six-byte records give three vertices and two bytes are ignored. As the
  // count comes from the length, the reads below can't run past the end.
  mesh.vertices.resize(stream.Remaining() / recordBytes[static_cast<size_t>(format)]);
  for (Vertex& vertex : mesh.vertices) {
    if (format == Format::Uncompressed_96bit) {
      vertex.position = {stream.ReadSingle(), stream.ReadSingle(), stream.ReadSingle()};
    } else if (format == Format::Compressed_48bit) {
      const uint32_t x = stream.ReadUInt16(), y = stream.ReadUInt16(), z = stream.ReadUInt16();
      vertex.position = decode(x, y, z);
    } else {
      const uint32_t first = stream.ReadUInt32(), second = stream.ReadUInt32();
      const uint32_t y = (first & LowBits(halfOfY)) << halfOfY | second >> wideBits[2];
      vertex.position = decode(first >> halfOfY, y, second & LowBits(wideBits[2]));
    }
  }
}

}  // namespace zr
