/*
 * Writes and reads the triangles of a mesh section by section. The width of an index isn't stored:
 * Encode and Decode both derive it from the vertex count through GetFormat, so other limits there
 * would make existing blocks unreadable. Decode collects each section in a scratch buffer and adds
 * it to the mesh once its indices pass the check.
 */
#include "rendering/codecs/index_codec.h"

#include "platform/drawing/meshes/mesh.h"
#include "rendering/meshes/scratch_buffers.h"

namespace zr {

IndexCodec::Format IndexCodec::GetFormat(size_t vertexCount) {
  // The highest index is one below the count: 256 vertices end at index 255, which still fits a
  // byte, and 4096 end at 4095.
  if (vertexCount <= 1 << 8) return Format::Compressed_8bit;
  return vertexCount <= 1 << 12 ? Format::Compressed_12bit : Format::Compressed_16bit;
}

ByteBlock IndexCodec::Encode(const Mesh& mesh) {
  if (mesh.vertices.size() > mostVertices || mesh.SectionCount() > mostSections)
    throw std::invalid_argument("the mesh has too many vertices or sections for an index block");
  const Format format = GetFormat(mesh.vertices.size());
  BlockWriter writer;
  writer.WriteUInt16(static_cast<uint32_t>(mesh.vertices.size()));
  writer.WriteByte(static_cast<uint32_t>(mesh.SectionCount()));
  for (size_t section = 0; section < mesh.SectionCount(); ++section) {
    const auto [first, count] = mesh.IndexRange(static_cast<int>(section));
    const auto indices = std::span(mesh.indices).subspan(first, count);
    writer.WriteUInt32(count);
    for (size_t i = 0; i < count; ++i) {
      if (format == Format::Compressed_8bit) {
        writer.WriteByte(indices[i]);
      } else if (format == Format::Compressed_16bit) {
        writer.WriteUInt16(indices[i]);
      } else if (i % 2 == 0) {
        const uint32_t second = i + 1 < count ? indices[i + 1] : 0;
        // Two indices share three bytes: 0xABC and 0x123 become the word 0xABC1 and the byte 0x23.
        // Odd positions write nothing, since the step before has covered them.
        writer.WriteUInt16(indices[i] << 4 | second >> 8);
        writer.WriteByte(second);
      }
    }
  }
  return writer.block;
}

void IndexCodec::Decode(Mesh& mesh, std::span<const uint8_t> data) {
  if (data.empty()) return;
  ByteStream stream(data);
  const size_t vertexCount = stream.ReadUInt16();
  const Format format = GetFormat(vertexCount);
  const auto isMissing = [limit = std::min(vertexCount, mesh.vertices.size())](int32_t index) {
    return static_cast<size_t>(index) >= limit;
  };
  mesh.sections.assign(stream.ReadByte(), {});
  mesh.indices.clear();
  for (MeshSection& section : mesh.sections) {
    const uint32_t count = stream.ReadUInt32();
    std::vector<int32_t>& indices = ScratchBuffers::Int();
    // Relies on the buffer being empty for each section. It grows with what is read, so a damaged
    // count runs into the end of the block before memory is taken for all of it.
    while (indices.size() < count) {
      if (format == Format::Compressed_12bit) {
        const int32_t word = stream.ReadUInt16(), low = stream.ReadByte();
        indices.insert(indices.end(), {word >> 4, (word & 0xF) << 8 | low});
      } else {
        indices.push_back(format == Format::Compressed_8bit ? stream.ReadByte() : stream.ReadUInt16());
      }
    }
    indices.resize(count);  // an odd count ends with half a pair
    if (std::ranges::any_of(indices, isMissing)) throw DamagedBlock("an index names no vertex");
    section.firstIndex = static_cast<uint32_t>(mesh.indices.size());
    section.indexCount = count;
    mesh.indices.insert(mesh.indices.end(), indices.begin(), indices.end());
  }
}

}  // namespace zr
