/*
 * Packs meshes into blocks of bytes, one per attribute, and unpacks them into the mesh renderer on
 * the same object. MeshBlocks does the coding through the codecs; CompactMesh and MeshCompressed
 * add the fields under which the blocks are described. CompactMesh unpacks when Decompress is
 * called, while GeometryData does so on creation and then lays its own normals, texture
 * coordinates and colours over the result. Both components remember the mesh they unpacked, to
 * take it from the renderer when they are destroyed.
 */
#include "rendering/meshes/compact_mesh.h"

#include "platform/core/log.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/codecs/attribute_codecs.h"
#include "rendering/codecs/index_codec.h"
#include "rendering/codecs/position_codec.h"

namespace zr {

template struct Registered<MeshCompressed>;
template struct Registered<CompactMesh>;
template struct Registered<GeometryData>;

namespace {

// Acts only while the renderer still shows this very mesh, so one assigned by somebody else in the
// meantime stays.
void TakeFromRenderer(const Component& owner, const std::shared_ptr<Mesh>& mesh) {
  if (const Ref<MeshRenderer> renderer = owner.Get<MeshRenderer>(); renderer && renderer->mesh == mesh)
    renderer->mesh = nullptr;
}

// Field tables need the members as those of the described class, whose first base is not MeshBlocks.
template <class Owner>
void DescribeBlocks(FieldTable& table, const std::array<std::string_view, 6>& names) {
  // Names are paired with members by place, so this order and that of the callers' lists must
  // change together.
  ByteBlock Owner::*const blocks[] = {&Owner::positions, &Owner::normals, &Owner::uv,
                                      &Owner::uv2,       &Owner::colors,  &Owner::indices};
  for (size_t i = 0; i < names.size(); ++i) table.Field(names[i], blocks[i]);
  table.Field("_bounds", static_cast<Bounds Owner::*>(&Owner::bounds));
}

}  // namespace

MeshBlocks MeshBlocks::Encode(const Mesh& mesh) {
  // Positions are coded relative to this volume, so it is stored with the blocks and handed to the
  // position decoder again.
  const Bounds volume = PositionCodec::ComputeBoundingVolume(mesh);
  return {.positions = PositionCodec::Encode(mesh, volume, PositionCodec::Format::Compressed_48bit),
          .normals = NormalsCodec::Encode(mesh),
          .uv = TexcoordCodec::Encode(mesh, 0),
          .uv2 = TexcoordCodec::Encode(mesh, 1),
          .colors = ColorsCodec::Encode(mesh, false),
          .indices = IndexCodec::Encode(mesh),
          .bounds = volume};
}

// A damaged block drops the partly filled mesh and yields null, with the owner's name in the log.
// Other exceptions pass through.
std::shared_ptr<Mesh> MeshBlocks::Decode(std::string_view owner) const {
  auto mesh = std::make_shared<Mesh>();
  mesh->name = "decompressed";
  try {
    PositionCodec::Decode(*mesh, positions, bounds);
    TexcoordCodec::Decode(*mesh, 0, uv);
    TexcoordCodec::Decode(*mesh, 1, uv2);
    ColorsCodec::Decode(*mesh, colors);
    NormalsCodec::Decode(*mesh, normals);
    IndexCodec::Decode(*mesh, indices);
  } catch (const DamagedBlock& error) {
    LogError("The compressed mesh of '{0}' is damaged: {1}", owner, error.what());
    return nullptr;
  }
  mesh->Changed();
  return mesh;
}

void MeshCompressed::Describe(FieldTable& table) {
  DescribeBlocks<MeshCompressed>(table, {"_positions", "_normals", "_uv", "_uv2", "_colors", "_indices"});
}

void CompactMesh::Compress(const Mesh& mesh) {
  // Assigns the base part alone, which leaves the component's other fields as they were.
  static_cast<MeshBlocks&>(*this) = Encode(mesh);
  const auto bytes = [](const auto&... lists) {
    return static_cast<int32_t>((std::span(lists).size_bytes() + ...));
  };
  vertexCount = static_cast<int32_t>(mesh.vertices.size());
  // Sizes are in bytes: element count times element size, added up over the lists. The bounds are
  // not counted in compressedSize.
  originalSize = bytes(mesh.vertices, mesh.uv2, mesh.indices);
  compressedSize = bytes(positions, normals, uv, uv2, colors, indices);
}

// Needs a MeshRenderer on the object. If decoding fails, the renderer is left without a mesh.
void CompactMesh::Decompress() { Get<MeshRenderer>()->mesh = _decompressedMesh = Decode(Name()); }

void CompactMesh::OnDestroyed() { TakeFromRenderer(*this, _decompressedMesh); }

void CompactMesh::Describe(FieldTable& table) {
  table.Field("instanceID", &CompactMesh::instanceId).Field("vertexCount", &CompactMesh::vertexCount);
  DescribeBlocks<CompactMesh>(table, {"vertices", "normals", "uv0", "uv1", "colors", "indices"});
  table.Field("originalSize", &CompactMesh::originalSize)
      .Field("compressedSize", &CompactMesh::compressedSize);
}

// Compressed data takes precedence over a mesh that the renderer already has. Needs a MeshRenderer
// on the object.
void GeometryData::OnCreated() {
  MeshRenderer& renderer = *Get<MeshRenderer>();
  if (meshCompressed)
    renderer.mesh = _decompressedMesh = meshCompressed->Decode();
  else if (renderer.mesh)  // which other objects may share
    renderer.mesh = std::make_shared<Mesh>(*renderer.mesh);
  if (renderer.mesh) Patch(*renderer.mesh);
  meshCompressed = nullptr;
  // Assigning a fresh vector gives the memory back, which clear() would not do.
  normals = std::vector<Vec3>();
  uv = std::vector<Vec2>();
  uv2 = std::vector<Vec2>();
  colors = std::vector<uint32_t>();
}

// A list replaces its attribute when it has one value per vertex. An empty list leaves the mesh's
// own values, and any other length is logged and ignored: 90 normals for 100 vertices change
// nothing.
void GeometryData::Patch(Mesh& mesh) const {
  const auto patch = [&](const auto& values, auto set) {
    if (values.size() == mesh.vertices.size())
      for (size_t i = 0; i < values.size(); ++i) set(i, values[i]);
    else if (!values.empty())
      LogError("'{0}' has {1} values for {2} vertices", Name(), values.size(), mesh.vertices.size());
  };
  patch(normals, [&](size_t i, const Vec3& normal) { mesh.vertices[i].normal = normal; });
  patch(uv, [&](size_t i, Vec2 place) { mesh.vertices[i].uv = place; });
  // The mesh may have no second set of coordinates yet, so room is made before set writes by
  // index. With a wrong count the mesh's own set keeps its length.
  if (uv2.size() == mesh.vertices.size()) mesh.uv2.resize(uv2.size());
  patch(uv2, [&](size_t i, Vec2 place) { mesh.uv2[i] = {place.x, place.y, 0, 0}; });
  patch(colors, [&](size_t i, uint32_t color) { mesh.vertices[i].color = color; });
  // Positions are untouched, so the bounds the mesh already has still hold and are passed on.
  mesh.Changed(mesh.LocalBounds());
}

void GeometryData::OnDestroyed() { TakeFromRenderer(*this, _decompressedMesh); }

void GeometryData::Describe(FieldTable& table) {
  table.Priority(-180);  // before anything looks at the mesh
  table.Field("_normals", &GeometryData::normals).Field("_uv", &GeometryData::uv);
  table.Field("_uv2", &GeometryData::uv2).Field("_colors", &GeometryData::colors);
  table.Field("_meshCompressed", &GeometryData::meshCompressed);
}

}  // namespace zr
