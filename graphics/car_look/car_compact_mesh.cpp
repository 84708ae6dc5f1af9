/*
 * Packs the meshes of a car while content is prepared and unpacks them when the car is created.
 * CreateForGameObject encodes a renderer's mesh, either into the component beside it or into an
 * asset that several components share. OnCreated picks one of the two, decodes it and gives the
 * result to the renderer. Components with the same asset end up with the same mesh, since the
 * first decode keeps its result for the others.
 */
#include "graphics/car_look/car_compact_mesh.h"

#include "foundation/text/text.h"
#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/shadow/car_projected_shadow.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/codecs/attribute_codecs.h"
#include "rendering/codecs/index_codec.h"
#include "rendering/codecs/position_codec.h"
#include "rendering/meshes/project_on_road.h"

namespace zr {

template struct Registered<CarCompactMeshData>;
template struct Registered<CarCompactMeshComponent>;

namespace {

// The colours of these meshes are indices, which must not be rounded.
bool NeedsExactColors(const SceneObject& object) {
  return object.name == "body" || object.name == "carglass";
}

// None for an object without a mesh.
Ref<CarCompactMeshComponent> GetOrAddCompactMesh(SceneObject& object) {
  const Ref<MeshRenderer> renderer = object.Get<MeshRenderer>();
  if (!renderer || !renderer->mesh) return {};
  const Ref<CarCompactMeshComponent> component = object.Get<CarCompactMeshComponent>();
  return component ? component : Ref(object.Add<CarCompactMeshComponent>());
}

}  // namespace

// The box is kept because positions can only be decoded with the one they were encoded over. The
// mesh's own bounds are kept apart, as the box may be larger, and go to the decoded mesh.
CarCompactMesh::CarCompactMesh(const Mesh& source, const Bounds& box, bool forceUncompressedColor)
    : _vertices(PositionCodec::Encode(source, box, PositionCodec::Format::Compressed_48bit)),
      _indices(IndexCodec::Encode(source)),
      _uv0(TexcoordCodec::Encode(source, 0)),
      _colors(ColorsCodec::Encode(source, forceUncompressedColor)),
      _normals(NormalsCodec::Encode(source)),
      _decompressBounds(box),
      _meshBounds(source.LocalBounds()) {}

const std::shared_ptr<Mesh>& CarCompactMesh::GetMesh() {
  Decode();
  return _runtimeMesh;
}

void CarCompactMesh::Decode() {
  // A second call does nothing, and an empty mesh stays null, which GetMesh then returns.
  if (_runtimeMesh || IsEmpty()) return;
  auto mesh = std::make_shared<Mesh>();
  mesh->name = _cacheName.empty() ? "decompressed" : _cacheName;
  PositionCodec::Decode(*mesh, _vertices, _decompressBounds);
  TexcoordCodec::Decode(*mesh, 0, _uv0);
  ColorsCodec::Decode(*mesh, _colors);
  NormalsCodec::Decode(*mesh, _normals);
  IndexCodec::Decode(*mesh, _indices);
  mesh->Changed(_meshBounds);
  _runtimeMesh = std::move(mesh);
  // The streams are freed only after the mesh is in place. From then on it is the only copy, so
  // after CleanUp there is nothing left to decode.
  for (ByteBlock* stream : {&_vertices, &_indices, &_uv0, &_colors, &_normals}) *stream = ByteBlock();
}

CarCompactMesh* CarCompactMeshComponent::CompactMesh() {
  // Shared data wins even when it is empty; the component's own mesh is not tried after it.
  CarCompactMesh& used = data ? data->compactMesh : compactMesh;
  return used.IsEmpty() ? nullptr : &used;
}

void CarCompactMeshComponent::OnCreated() {
  CarCompactMesh* compact = CompactMesh();
  if (!compact) return;
  // Must come before the first GetMesh, since decoding reads the name. For shared data the first
  // component to decode gives the mesh its name.
  compact->SetCacheName(GetCacheName());
  if (Get<ProjectOnRoad>() || Get<CarProjectedShadow>()) compact->PreserveMeshDataForRead();
  if (data) compact->GetMesh()->SetCoarse(data->coarseMesh.GetMesh());
  Get<MeshRenderer>()->mesh = compact->GetMesh();
}

// Joins the names from the object with the CarVisual, or from the root if there is none, down to
// this one. A "body" in "geometry" in "Car(Clone)" gives "car.geometry.body(decompressed)".
std::string CarCompactMeshComponent::GetCacheName() const {
  std::string path = Name();
  for (Ref<SceneObject> node = Object(); !node->Get<CarVisual>() && node->Parent();) {
    node = node->Parent();
    path = node->name + "." + path;
  }
  return ReplaceAll(ToLower(path), "(clone)", "") + "(decompressed)";
}

void CarCompactMeshComponent::CopyFrom(const CarCompactMeshComponent& source) {
  // The streams are copied, but a mesh that is already decoded is shared by both components.
  compactMesh = source.compactMesh;
  data = source.data;
}

void CarCompactMeshComponent::Compress(const Bounds& box) {
  std::shared_ptr<Mesh>& mesh = Get<MeshRenderer>()->mesh;
  compactMesh = CarCompactMesh(*mesh, box, NeedsExactColors(Object()));
  // `mesh` refers to the renderer's own pointer, so this empties the renderer and leaves just the
  // encoded form.
  mesh = nullptr;
}

void CarCompactMeshComponent::CreateForGameObject(SceneObject& object, const Bounds& box) {
  if (const Ref<CarCompactMeshComponent> component = GetOrAddCompactMesh(object)) component->Compress(box);
}

void CarCompactMeshComponent::CreateForGameObject(SceneObject& object, const Bounds& box,
                                                  std::shared_ptr<CarCompactMeshData>& shared) {
  const Ref<CarCompactMeshComponent> component = GetOrAddCompactMesh(object);
  if (!component) return;
  // The first object fills the asset, and its box and colour precision hold for all that follow.
  // Later objects are not compared with it, so a caller must pass the same `shared` only for equal
  // meshes. Unlike Compress, this leaves the mesh in the renderer.
  if (!shared) {
    shared = std::make_shared<CarCompactMeshData>();
    shared->compactMesh = CarCompactMesh(*object.Get<MeshRenderer>()->mesh, box, NeedsExactColors(object));
  }
  component->data = shared;
  component->compactMesh = {};
}

void CarCompactMesh::Describe(FieldTable& table) {
  using T = CarCompactMesh;
  table.Field("vertices", &T::_vertices).Field("indices", &T::_indices).Field("uv0", &T::_uv0);
  table.Field("colors", &T::_colors).Field("normals", &T::_normals);
  table.Field("decompressBounds", &T::_decompressBounds).Field("meshBounds", &T::_meshBounds);
}

void CarCompactMeshData::Describe(FieldTable& table) {
  table.Field("compactMesh", &CarCompactMeshData::compactMesh)
      .Field("coarseMesh", &CarCompactMeshData::coarseMesh);
}

void CarCompactMeshComponent::Describe(FieldTable& table) {
  table.Priority(-200);
  table.Field("data", &CarCompactMeshComponent::data)
      .Field("compactMesh", &CarCompactMeshComponent::compactMesh);
}

}  // namespace zr
