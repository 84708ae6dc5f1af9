#pragma once

#include <vector>

#include "platform/scene/object.h"
#include "rendering/meshes/compact_mesh_container.h"

namespace zr {

class Material;

// Stores the shells (shell_builder.h) of the painted sections of its object's mesh.
class ShellMeshContainer : public Component {
 public:
  static constexpr float texelOffset = 1.0f / 256;

  static bool IsCarPaint(const Material& material);

  void Init();                                  // generates the shells; a step of preparing content
  std::vector<std::shared_ptr<Mesh>> Meshes();  // by material slot; null for one without a shell

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<SerializableCompactMeshContainer> _meshContainers;
};

}  // namespace zr
