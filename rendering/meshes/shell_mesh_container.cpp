/*
 * Generates a shell for each car paint slot of a renderer and keeps it in packed form. Init fills
 * one container per material slot, the field table stores them, and OnCreated unpacks them on the
 * created object.
 */
#include "rendering/meshes/shell_mesh_container.h"

#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "rendering/meshes/shell_builder.h"

namespace zr {

template struct Registered<ShellMeshContainer>;

bool ShellMeshContainer::IsCarPaint(const Material& material) {
  return material.shader && material.shader->Name().find("CarPaintExtended") != std::string_view::npos;
}

void ShellMeshContainer::Init() {
  const MeshRenderer& renderer = *Get<MeshRenderer>();
  // Slots without a shell keep an empty container, so positions in the list remain material slots.
  // Earlier shells are discarded.
  _meshContainers.assign(renderer.MaterialCount(), {});
  for (size_t slot = 0; renderer.mesh && slot < _meshContainers.size(); ++slot) {
    if (!IsCarPaint(*renderer.MaterialAt(slot))) continue;
    // The container's constructor throws if a shell has more than 65536 vertices.
    if (const auto shell = ShellBuilder::GenerateForMeshAndMaterialIndex(*renderer.mesh,
                                                                         static_cast<int>(slot), texelOffset))
      _meshContainers[slot] = {*shell, true};
  }
}

std::vector<std::shared_ptr<Mesh>> ShellMeshContainer::Meshes() {
  std::vector<std::shared_ptr<Mesh>> meshes;
  for (auto& container : _meshContainers) meshes.push_back(container.GetMesh());
  return meshes;
}

void ShellMeshContainer::OnCreated() {
  // Unpacking now spares the first call of Meshes the work; GetMesh would otherwise do it then.
  for (auto& container : _meshContainers) container.Deserialize();
}

void ShellMeshContainer::Describe(FieldTable& table) {
  table.Field("_meshContainers", &ShellMeshContainer::_meshContainers);
}

}  // namespace zr
