/*
 * Keeps what instanced drawing needs for one combination of mesh, materials and layer: batch
 * meshes that repeat the source, material copies with the instancing keywords, and a gapless list
 * of visible instances. An InstancingRenderer enters and leaves the list through Add and Remove.
 * Its listHandle has to equal its index there, so whatever moves entries also rewrites their
 * handles.
 */
#include "rendering/instancing/mesh_class.h"

#include <bit>

#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/instancing/combining.h"
#include "rendering/instancing/instancing_renderer.h"

namespace zr {

BatchCollection::BatchCollection(const Mesh& source, const MaterialSet& materials) : _source(source) {
  for (const auto& material : materials)
    _shaderNames.push_back(material->UsedShader() ? material->UsedShader()->Name() : "");
  // One shader that fails leaves the size at 0, which makes the whole collection invalid.
  if (std::ranges::all_of(_shaderNames, &Combining::ValidateShader))
    _batchSize = Combining::CalculateButchSize(maxBatchSize, source.vertices.size());
}

int BatchCollection::GetMeshIndex(int count) {
  // Rounds up to a power of two and takes its exponent: 5 copies need the mesh with 8, which has
  // index 3.
  return std::countr_zero(std::bit_ceil(static_cast<unsigned>(count)));
}

const std::shared_ptr<Mesh>& BatchCollection::GetMesh(int count) {
  const int level = std::min(GetMeshIndex(count), maxPower);
  std::shared_ptr<Mesh>& batch = _batches[static_cast<size_t>(level)];
  if (int copies = 1 << level; !batch) batch = Combining::CreateBatch(_source, _shaderNames, copies);
  return batch;
}

void DoubleLinkedFastList::Entry::ReadPose() {
  const SceneObject& object = instance->Object();
  const Vec3 place = object.Position(), scale = object.WorldScale();
  const Quat turn = object.Rotation();
  const auto packed = [](float part, float size) {
    // The turn's part, from -1 to 1, becomes a fraction from 0 to 0.5, so it can't spill into the
    // whole number that holds the scale. A part of 0 at scale 1 gives 0.25 + 192.
    return part * 0.25f + 0.25f + EncodeScaleComponent(size);
  };
  position = {place.x, place.y, place.z, 1};
  rotation = {packed(turn.x, scale.x), packed(turn.y, scale.y), packed(turn.z, scale.z), turn.w};
  poseVersion = object.PoseVersion();
}

void DoubleLinkedFastList::Add(InstancingRenderer& instance) {
  instance.listHandle = static_cast<int>(_entries.size());
  _entries.emplace_back(instance).ReadPose();
}

void DoubleLinkedFastList::Remove(int handle) {
  Entry& entry = _entries.at(static_cast<size_t>(handle));
  // The order matters when the last entry itself is removed: it first gets its own handle again
  // and then -1, so it ends up marked as not listed.
  _entries.back().instance->listHandle = handle;
  entry.instance->listHandle = -1;
  entry = _entries.back();
  _entries.pop_back();
}

void DoubleLinkedFastList::SortByDistance() {
  std::ranges::sort(_entries, {}, &Entry::squaredDistance);
  for (size_t i = 0; i < _entries.size(); ++i) _entries[i].instance->listHandle = static_cast<int>(i);
}

// The mesh and the materials come first because the batch collections are built from them. With 0
// in advance the pool clones no materials before its first Get.
MeshClass::MeshClass(std::shared_ptr<Mesh> mesh, MaterialSet materials, int objectLayer)
    : sourceMesh(std::move(mesh)),
      sourceMaterials(std::move(materials)),
      layer(objectLayer),
      batchCollection(*sourceMesh, sourceMaterials),
      coarseBatchCollection(sourceMesh->Coarse(), sourceMaterials),
      materialPool([this] { return GetMaterials(); }, 0) {}

bool MeshClass::HasCoarseMesh() const { return &sourceMesh->Coarse() != sourceMesh.get(); }

bool MeshClass::Fits(const MeshRenderer& renderer) const {
  // Pointers are compared, so an equal copy of the mesh or of a material doesn't fit.
  if (renderer.mesh != sourceMesh || !renderer.properties.IsEmpty()) return false;
  for (size_t i = 0; i < sourceMaterials.size(); ++i)
    if (renderer.MaterialAt(i) != sourceMaterials[i]) return false;
  return true;
}

MaterialSet MeshClass::GetMaterials() const {
  MaterialSet copies;
  for (const auto& source : sourceMaterials) {
    Material& copy = *copies.emplace_back(source->Clone());
    copy.SetKeyword("INSTANCING", true);
    const std::string_view keyword = Combining::FindShader(source->UsedShader()->Name())->keyword;
    if (!keyword.empty()) copy.SetKeyword(keyword, true);
  }
  return copies;
}

}  // namespace zr
