#pragma once

#include <array>

#include "graphics/car_look/car_compact_mesh.h"

namespace zr {

class CarVisualSettings;
class MaterialSetuper;
class MeshRenderer;

// A car's transparent windows. Instead of sorting their triangles, it swaps between four meshes that are sorted for a
// camera in front, behind, to the left and to the right.
class CarWindows : public Component {
 public:
  enum Sector { Front, Back, Left, Right, SectorCount };

  void Init();
  void ApplySettings();
  void Compress(const Bounds& box);  // prepares content
  void CopyFrom(const CarWindows& source);

  void OnCreated() override;
  void OnBeforeRender(Camera& camera) override;
  void OnDestroyed() override { _meshes = {}; }
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<CarVisualSettings> _settings;
  std::array<std::shared_ptr<Mesh>, SectorCount> _meshes;
  std::array<CarCompactMesh, SectorCount> _compactMeshes;  // go before the meshes
  float _k1 = 1, _k2 = -1, _k3 = -1, _k4 = 1;  // z over x of the edges of the front and the back sector

  Ref<MeshRenderer> _renderer;
  Ref<MaterialSetuper> _materialSetuper;
  Sector _selectedMesh = Front;
};

}  // namespace zr
