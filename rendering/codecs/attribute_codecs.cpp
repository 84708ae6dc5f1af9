/*
 * Packs texture coordinates, normals and colours into byte blocks and unpacks them again. Records
 * follow the order of the vertices and carry no count, so a decoder takes the number from the
 * mesh, where positions must already be in place. Each decoder checks or reads all it needs before
 * it changes the mesh.
 */
#include "rendering/codecs/attribute_codecs.h"

#include <array>
#include <ranges>

#include "platform/drawing/meshes/mesh.h"
#include "rendering/codecs/range_quantizer.h"
#include "rendering/meshes/mesh_attributes.h"
#include "rendering/meshes/scratch_buffers.h"

namespace zr {
namespace {

constexpr int texcoordBits = 16;

// The highest 12-bit code. Codes 0 and 4095 are the two ends of a range, so its middle falls
// between codes: latitude 0 becomes 2048 and comes back as about 0.0004 radians.
constexpr uint32_t lastNormalCode = 4095;
constexpr size_t normalBytes = 3;
using NormalTable = std::array<NormalsCodec::SinCos, lastNormalCode + 1>;

// Angles from `first` on, over that many half turns.
NormalTable MakeNormalTable(float first, float halfTurns) {
  NormalTable table;
  for (size_t i = 0; i < table.size(); ++i) {
    const float angle = halfTurns * (static_cast<float>(i) * (1.0f / lastNormalCode) * pi) + first;
    table[i] = {std::sin(angle), std::cos(angle)};
  }
  return table;
}

uint32_t NormalCode(float share) { return ToInteger<uint32_t>(share * lastNormalCode + 0.5f); }

enum ColorMode : uint8_t { sharedAlpha, ownAlpha, uncompressed };
constexpr int alphaShift = 24;

// For each 8-bit value the code that decodes closest to it; of two equally close ones the lower.
constexpr std::array<uint8_t, 256> MakeColorTable(uint8_t (*decode)(uint32_t), uint32_t codes) {
  std::array<uint8_t, 256> table{};
  uint32_t code = 0;
  for (int value = 0; value < 256; ++value) {
    // One step for each value is enough, because neighbouring codes decode at least 4 apart. With
    // DecodeRB, codes 0 and 1 give 0 and 8: the value 4 is a tie and stays at code 0, while 5
    // moves on to code 1.
    if (code + 1 < codes && decode(code + 1) - value < value - decode(code)) ++code;
    table[static_cast<size_t>(value)] = static_cast<uint8_t>(code);
  }
  return table;
}
constexpr auto rbTable = MakeColorTable(&ColorsCodec::DecodeRB, 32),
               gTable = MakeColorTable(&ColorsCodec::DecodeG, 64);

}  // namespace

ByteBlock TexcoordCodec::Encode(const Mesh& mesh, int streamIndex) {
  std::vector<Vec2>& coordinates = ScratchBuffers::Vector2();
  if (streamIndex != 0)
    for (const Vec4& uv : mesh.uv2) coordinates.push_back({uv.x, uv.y});
  else if (HasAttribute(mesh, &Vertex::uv))
    for (const Vertex& vertex : mesh.vertices) coordinates.push_back(vertex.uv);
  // Nothing is gathered for a first set that holds only defaults, so this covers it too, provided
  // that the scratch buffer arrives empty.
  if (coordinates.empty()) return {};

  auto [minU, maxU] = std::ranges::minmax(coordinates | std::views::transform(&Vec2::x));
  auto [minV, maxV] = std::ranges::minmax(coordinates | std::views::transform(&Vec2::y));
  // For u from 0 to 1 the patched range is 0 to 2, so the factor is 32768 and 0.5 becomes code
  // 16384. The spare unit at the top keeps the code of the largest coordinate within 16 bits.
  PatchToPotRange(minU, maxU);
  PatchToPotRange(minV, maxV);
  const RangeEncoder u(minU, maxU, texcoordBits), v(minV, maxV, texcoordBits);
  if (u.factor == 0 || v.factor == 0) throw std::invalid_argument("the texture coordinates span too much");
  BlockWriter writer;
  for (float limit : {minU, minV, maxU, maxV}) writer.WriteSingle(limit);
  for (Vec2 uv : coordinates) {
    writer.WriteUInt16(u.Encode(uv.x, 0));
    writer.WriteUInt16(v.Encode(uv.y, 0));
  }
  return writer.block;
}

void TexcoordCodec::Decode(Mesh& mesh, int streamIndex, std::span<const uint8_t> data) {
  if (data.empty()) return;
  ByteStream stream(data);
  // Braces guarantee that the reads run from left to right; the parentheses of a call would not.
  const Vec2 min{stream.ReadSingle(), stream.ReadSingle()}, max{stream.ReadSingle(), stream.ReadSingle()};
  const RangeDecoder u(min.x, max.x, texcoordBits), v(min.y, max.y, texcoordBits);
  if (!u.IsUsable() || !v.IsUsable()) throw DamagedBlock("the range of the texture coordinates is unusable");
  // Has to come before uv2 is cleared, or a short block would cost the mesh its old coordinates.
  stream.Require(mesh.vertices.size() * 2 * sizeof(uint16_t));
  if (streamIndex != 0) mesh.uv2.clear();
  for (Vertex& vertex : mesh.vertices) {
    const Vec2 uv{u.Decode(stream.ReadUInt16()), v.Decode(stream.ReadUInt16())};
    if (streamIndex == 0)
      vertex.uv = uv;
    else
      mesh.uv2.push_back({uv.x, uv.y, 0, 0});
  }
}

ByteBlock NormalsCodec::Encode(const Mesh& mesh) {
  if (!HasAttribute(mesh, &Vertex::normal)) return {};
  BlockWriter writer;
  for (const Vertex& vertex : mesh.vertices) {
    const Vec3 normal = Normalized(vertex.normal);
    // Clamped because rounding can push the y of a unit vector just past 1, where asin gives NaN.
    const uint32_t latitude = NormalCode(std::asin(Clamp(normal.y, -1, 1)) / pi + 0.5f);
    // At a pole every longitude means the same direction, so it is fixed at 0. Straight up has
    // latitude 4095 and is stored as the bytes 0x00, 0x0F, 0xFF.
    const bool atPole = latitude == 0 || latitude == lastNormalCode;
    const uint32_t longitude = atPole ? 0 : NormalCode(std::atan2(normal.x, normal.z) * 0.5f / pi + 0.5f);
    for (uint32_t byte : {longitude >> 4, longitude << 4 | latitude >> 8, latitude}) writer.WriteByte(byte);
  }
  return writer.block;
}

void NormalsCodec::Decode(Mesh& mesh, std::span<const uint8_t> data) {
  if (data.empty()) return;
  // Start and span mirror the shares in Encode: longitude runs from -pi over a full turn, latitude
  // from -pi / 2 over half a turn.
  static const NormalTable sinCosAlpha = MakeNormalTable(-pi, 2), sinCosBeta = MakeNormalTable(-pi / 2, 1);
  ByteStream stream(data);
  stream.Require(mesh.vertices.size() * normalBytes);
  for (Vertex& vertex : mesh.vertices) {
    const size_t high = stream.ReadByte(), middle = stream.ReadByte(), low = stream.ReadByte();
    vertex.normal = UnpackNormal(sinCosAlpha[high << 4 | middle >> 4], sinCosBeta[(middle & 0xF) << 8 | low]);
  }
}

ByteBlock ColorsCodec::Encode(const Mesh& mesh, bool forceUncompressed) {
  if (!HasAttribute(mesh, &Vertex::color)) return {};
  const uint32_t firstAlpha = mesh.vertices.front().color >> alphaShift;
  const bool sharesAlpha = std::ranges::all_of(
      mesh.vertices, [&](const Vertex& vertex) { return vertex.color >> alphaShift == firstAlpha; });
  const ColorMode mode = forceUncompressed ? uncompressed : sharesAlpha ? sharedAlpha : ownAlpha;
  BlockWriter writer;
  writer.WriteByte(mode);
  for (const Vertex& vertex : mesh.vertices) {
    const uint32_t color = vertex.color;
    // Red comes from the lowest byte but goes to the top five bits: 0xFF0000FF, opaque red, is
    // stored as 0xF800.
    if (mode == uncompressed)
      writer.WriteUInt32(color);
    else
      writer.WriteUInt16(rbTable[color & 0xFF] << 11 | gTable[color >> 8 & 0xFF] << 5 |
                         rbTable[color >> 16 & 0xFF]);
  }
  if (mode == sharedAlpha) writer.WriteByte(firstAlpha);
  if (mode == ownAlpha)
    for (const Vertex& vertex : mesh.vertices) writer.WriteByte(vertex.color >> alphaShift);
  return writer.block;
}

void ColorsCodec::Decode(Mesh& mesh, std::span<const uint8_t> data) {
  if (data.empty()) return;
  ByteStream stream(data);
  const uint8_t mode = stream.ReadByte();
  // Colours wait here because the alphas follow after all of them, and a block that ends early
  // must not leave some vertices changed.
  std::vector<uint32_t>& colors = ScratchBuffers::Color32();
  colors.resize(mesh.vertices.size());
  for (uint32_t& color : colors) {
    color = mode == uncompressed ? stream.ReadUInt32() : stream.ReadUInt16();
    if (mode != uncompressed)
      color = DecodeRB(color >> 11) | DecodeG(color >> 5 & 0x3F) << 8 | DecodeRB(color & 0x1F) << 16;
  }
  if (mode != uncompressed) {
    // A mode byte other than the three known ones is read as 16-bit colours with full alpha.
    const uint32_t shared = mode == sharedAlpha ? stream.ReadByte() : 0xFF;
    for (uint32_t& color : colors) color |= (mode == ownAlpha ? stream.ReadByte() : shared) << alphaShift;
  }
  for (size_t i = 0; i < colors.size(); ++i) mesh.vertices[i].color = colors[i];
}

}  // namespace zr
