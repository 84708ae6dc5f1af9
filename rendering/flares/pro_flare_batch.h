#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "rendering/flares/pro_flare.h"
#include "rendering/meshes/dynamic_mesh.h"

namespace zr {

class Material;
struct ProFlareCommonData;

// Draws all enabled lens flares as one mesh of quads in clip space. Each quad reads its colour from the strip that the
// GpuVisibilityChecker fills, so a hidden source fades without the processor ever learning of it. Quads that don't
// show collapse to a point, so that texture coordinates change only when flares come or go.
class ProFlareBatch {
 public:
  static ProFlareBatch& Instance();

  void Initialize(std::shared_ptr<ProFlareCommonData> data);  // without an atlas the batch does nothing
  const std::shared_ptr<Material>& GetMaterial();             // none while the data is incomplete

  void AddFlare(ProFlare& flare);
  void RemoveFlare(ProFlare& flare);
  void SetDirty() { _dirty = true; }
  void Rebuild() { SetDirty(); }  // for another camera mode

  // Gives each of the post-processor's views its flare mesh. True when flares have come or gone, so that the colours drawn
  // for the last mesh belong to other quads.
  bool Update();

 private:
  void SetupFlares();
  void UpdateGeometry();
  void AddQuads(const ProFlare& flare, const ProFlareElement& element, const ProFlare::Factors& factors,
                Vec2 source);
  void AddQuad(Vec2 center, Vec2 halfSize, float degrees, const Color& color);

  std::shared_ptr<ProFlareCommonData> _data;
  std::shared_ptr<Material> _material;
  std::vector<ProFlare*> _flares;  // in the order of their coming
  bool _dirty = true;              // texture coordinates and ids have to be rebuilt
  bool _hasComplained = false;     // of faulty content, which is logged once

  std::optional<DynamicMesh> _dynamicMesh;
  size_t _quadCount = 0;  // that the mesh has room for
  std::vector<Vec3> _vertices;
  std::vector<uint32_t> _colorMapColors;  // of the quads written so far
};

}  // namespace zr
