/*
 * Packs the first section of a mesh into number lists that the field table can store, and rebuilds
 * a mesh from them on demand. The constructor fills the lists; GetMesh goes through Deserialize,
 * which calls Decode and then swaps the lists for the result. Storing must come before the first
 * GetMesh, because the lists are empty from then on.
 */
#include "rendering/meshes/compact_mesh_container.h"

#include "platform/core/log.h"
#include "platform/drawing/meshes/mesh.h"
#include "rendering/codecs/byte_stream.h"

namespace zr {

SerializableCompactMeshContainer::SerializableCompactMeshContainer(const Mesh& mesh, bool serializeNormals) {
  // 65536 vertices still fit, since their indices run from 0 to 65535.
  if (mesh.vertices.size() > UINT16_MAX + 1) throw std::invalid_argument("the mesh has too many vertices");
  if (mesh.vertices.empty()) return;
  _vtxCount = static_cast<int32_t>(mesh.vertices.size());
  std::vector<uint16_t> codes;
  for (const Vertex& vertex : mesh.vertices) {
    _vertices.push_back(vertex.position);
    _uvs.push_back(vertex.uv);
    // Maps -1 to 0 and 1 to 65535. Zero falls between two codes, at 32767.5, so it comes back
    // about 0.000015 off.
    if (serializeNormals)
      for (float part : {vertex.normal.x, vertex.normal.y, vertex.normal.z})
        codes.push_back(ToInteger<uint16_t>((part - normalMin) / (normalMax - normalMin) * UINT16_MAX));
  }
  _normals = PackUshortArray(codes);
  // The vertices of all sections were copied above, so these indices need no renumbering.
  const auto [first, count] = mesh.IndexRange(0);
  codes.assign(mesh.indices.begin() + first, mesh.indices.begin() + first + count);
  _idxCount = static_cast<int32_t>(count);
  _triangles = PackUshortArray(codes);
}

void SerializableCompactMeshContainer::Deserialize() {
  if (_mesh || _vtxCount == 0) return;
  std::shared_ptr<Mesh> mesh;
  try {
    mesh = Decode();
  } catch (const DamagedBlock& error) {
    LogError("A compact mesh is damaged: {0}", error.what());
  }
  *this = {};
  // The reset clears _mesh as well, so the result can go in only after it. For damaged data it is
  // null, and the zeroed vertex count prevents a second attempt.
  _mesh = std::move(mesh);
}

std::shared_ptr<Mesh> SerializableCompactMeshContainer::Decode() const {
  const auto count = static_cast<size_t>(_vtxCount);
  if (_vertices.size() != count || (!_uvs.empty() && _uvs.size() != count))
    throw DamagedBlock("its lists don't have an entry for each vertex");
  const std::vector<uint16_t> codes = UnpackUshortArray(_normals, _normals.empty() ? 0 : 3 * count);
  const auto part = [&](size_t i) { return codes[i] * ((normalMax - normalMin) / UINT16_MAX) + normalMin; };
  auto mesh = std::make_shared<Mesh>();
  for (size_t i = 0; i < count; ++i)
    mesh->vertices.push_back({_vertices[i],
                              codes.empty() ? Vec3() : Vec3{part(3 * i), part(3 * i + 1), part(3 * i + 2)},
                              _uvs.empty() ? Vec2() : _uvs[i]});
  for (uint16_t index : UnpackUshortArray(_triangles, static_cast<size_t>(_idxCount))) {
    if (index >= count) throw DamagedBlock("an index names no vertex");
    mesh->indices.push_back(index);
  }
  mesh->Changed();
  return mesh;
}

std::vector<int32_t> SerializableCompactMeshContainer::PackUshortArray(std::span<const uint16_t> values) {
  std::vector<int32_t> packed((values.size() + 1) / 2);
  // The values 1, 2, 3 become 0x00020001 and 0x00000003: an odd count leaves the last high half
  // zero.
  for (size_t i = 0; i < values.size(); ++i) packed[i / 2] |= values[i] << 16 * (i % 2);
  return packed;
}

std::vector<uint16_t> SerializableCompactMeshContainer::UnpackUshortArray(std::span<const int32_t> packed,
                                                                          size_t size) {
  // A negative stored index count has become a huge size_t by now, and is caught here too.
  if (size > 2 * packed.size()) throw DamagedBlock("a packed list ends too early");
  std::vector<uint16_t> values(size);
  // Shifting a negative number copies its sign bit downwards; the cast cuts those bits off.
  for (size_t i = 0; i < size; ++i) values[i] = static_cast<uint16_t>(packed[i / 2] >> 16 * (i % 2));
  return values;
}

void SerializableCompactMeshContainer::Describe(FieldTable& table) {
  using C = SerializableCompactMeshContainer;
  table.Field("vtxCount", &C::_vtxCount).Field("idxCount", &C::_idxCount).Field("vertices", &C::_vertices);
  table.Field("uvs", &C::_uvs).Field("normals", &C::_normals).Field("triangles", &C::_triangles);
}

}  // namespace zr
