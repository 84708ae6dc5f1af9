/*
 * Repeats a mesh into one large batch mesh and marks each vertex with the number of its copy, so
 * that one draw can show many instances. CreateBatch first limits the number of copies, then has
 * CombineCompositeMeshes lay them out, and last runs the processor that FindShader gives for each
 * named section. The processors work out the copy number from a corner's position in the index
 * list, so they need exactly that layout, made with the same count.
 */
#include "rendering/instancing/combining.h"

#include "platform/core/log.h"
#include "platform/drawing/meshes/mesh.h"

namespace zr {
namespace {

constexpr Combining::InstancedShader instancedShaders[] = {
    {"lit", &Combining::AddIndexToUV0z},
    {"unlit", &Combining::AddIndexToUV0z},
    {"lit_cutout", &Combining::AddIndexToColorA, "COPY_IN_ALPHA"},
    {"lit_glass", &Combining::SetIndexToUV0x, "COPY_IN_U"},
};

// Calls `write` with each vertex index of the section and the number of its copy.
template <class Write>
void ForEachCorner(const Mesh& batch, int batchSize, int section, Write write) {
  // Every copy takes an equal run of the section's indices. With 6 indices in the source and 4
  // copies, count is 24, a run is 24 / 4 = 6, and i = 13 belongs to copy 13 / 6 = 2. An empty
  // section never enters the loop, so nothing is divided by zero.
  const auto [first, count] = batch.IndexRange(section);
  for (uint32_t i = 0; i < count; ++i)
    write(batch.indices[first + i], i / (count / static_cast<uint32_t>(batchSize)));
}

template <class T>
std::vector<T> Repeated(const std::vector<T>& attribute, int count) {
  std::vector<T> repeated;
  repeated.reserve(attribute.size() * static_cast<size_t>(count));
  for (int i = 0; i < count; ++i) repeated.insert(repeated.end(), attribute.begin(), attribute.end());
  return repeated;
}

}  // namespace

void Combining::AddIndexToUV0z(Mesh& batch, int batchSize, int section) {
  batch.uvZw.resize(batch.vertices.size());
  ForEachCorner(batch, batchSize, section,
                [&](uint32_t vertex, uint32_t copy) { batch.uvZw[vertex].x = static_cast<float>(copy); });
}

void Combining::SetIndexToUV0x(Mesh& batch, int batchSize, int section) {
  ForEachCorner(batch, batchSize, section, [&](uint32_t vertex, uint32_t copy) {
    batch.vertices[vertex].uv = {static_cast<float>(copy), 0};
  });
}

void Combining::AddIndexToColorA(Mesh& batch, int batchSize, int section) {
  ForEachCorner(batch, batchSize, section, [&](uint32_t vertex, uint32_t copy) {
    uint32_t& color = batch.vertices[vertex].color;
    // Keeps the low 24 bits and puts the copy number in the top byte, so 0xFF336699 in copy 3
    // becomes 0x03336699. The number must stay below 256. Corners that share a vertex write the
    // same value again.
    color = (color & 0xFFFFFF) | copy << 24;
  });
}

const Combining::InstancedShader* Combining::FindShader(std::string_view name) {
  const auto found = std::ranges::find(instancedShaders, name, &InstancedShader::name);
  return found == std::end(instancedShaders) ? nullptr : found;
}

int Combining::CalculateButchSize(int maxBatchSize, size_t vertexCount) {
  constexpr float mostVertices = 65530;
  return std::min(maxBatchSize, ToInt(mostVertices / static_cast<float>(vertexCount)));
}

std::shared_ptr<Mesh> Combining::CreateBatch(const Mesh& source,
                                             std::span<const std::string_view> shaderNames, int& batchSize) {
  // The caller's value is lowered even if a shader is refused further down.
  batchSize = CalculateButchSize(batchSize, source.vertices.size());
  std::shared_ptr<Mesh> batch = CombineCompositeMeshes(source, batchSize);
  for (size_t section = 0; section < std::min(shaderNames.size(), source.SectionCount()); ++section) {
    const InstancedShader* shader = FindShader(shaderNames[section]);
    if (!shader) {
      LogError("there's no processor for '{0}' shader", shaderNames[section]);
      return nullptr;
    }
    shader->processor(*batch, batchSize, static_cast<int>(section));
  }
  batch->name = Format("{0}[{1}]", source.name.empty() ? source.path : source.name, batchSize);
  batch->Changed(Mesh::neverCulled);
  return batch;
}

std::shared_ptr<Mesh> Combining::CombineCompositeMeshes(const Mesh& source, int count) {
  auto batch = std::make_shared<Mesh>();
  batch->topology = source.topology;
  batch->vertices = Repeated(source.vertices, count);
  batch->tangents = Repeated(source.tangents, count);
  batch->uv2 = Repeated(source.uv2, count);
  batch->indices.reserve(source.indices.size() * static_cast<size_t>(count));
  const auto copies = static_cast<uint32_t>(count),
             vertexCount = static_cast<uint32_t>(source.vertices.size());
  for (size_t section = 0; section < source.SectionCount(); ++section) {
    const auto [first, length] = source.IndexRange(static_cast<int>(section));
    // The size is taken before the indices are added, so it is the section's start: sections of 6
    // and 3 indices with 2 copies start at 0 and 12 and have lengths 12 and 6. In a mesh of 4
    // vertices, index 2 of copy 3 becomes 2 + 3 * 4 = 14.
    batch->sections.push_back({"", static_cast<uint32_t>(batch->indices.size()), length * copies});
    for (uint32_t copy = 0; copy < copies; ++copy)
      for (uint32_t index : std::span(source.indices).subspan(first, length))
        batch->indices.push_back(index + copy * vertexCount);
  }
  return batch;
}

}  // namespace zr
