#pragma once

#include <span>

#include "graphics/car_look/paint/car_visual_settings.h"

namespace zr {

class RenderTexture;
class Shader;

// A tool that bakes a car's painted parts, its fixed decal layer and a layer of further decals into one texture, on the
// graphics card.
class CarStaticPaintMap : public Component {
 public:
  struct SetupData {
    ClearCoatSetupData data;
    std::shared_ptr<Mesh> fillMesh;  // in texture space; section i gets diffuse colour i
  };

  std::shared_ptr<CarVisualSettings> settings;

  void ApplyForAllParts(Material& mainMaterial, std::shared_ptr<RenderTexture> paintMap,
                        std::span<const SetupData> parts, std::shared_ptr<Texture> precomputedDecals = {});
  void ValidateGfxResources() const;
  static void Clear();  // forgets the materials that all cars share
  void CopyFrom(const CarStaticPaintMap& source);

  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Shader> _staticPaintMapShader, _staticPaintMapWithDecalsShader;
};

}  // namespace zr
