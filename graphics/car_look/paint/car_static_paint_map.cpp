/*
 * Draws the parts of a car into a render texture, one mesh section for each diffuse colour, and
 * hands the paint's decal map to the car's own material. Two screen materials, one of them for
 * decals painted beforehand, are made on first use and kept for the whole world. Since they are
 * shared, a bake sets each input anew, even where the car has no map of its own.
 */
#include "graphics/car_look/paint/car_static_paint_map.h"

#include "platform/core/world_state.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/quality/gpu_info.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<CarStaticPaintMap>;

namespace {

struct PaintMapMaterials {
  std::shared_ptr<Material> plain, withDecals;
};

// Skipping a missing map instead would leave the texture of the previous part or car in the shared
// material.
std::shared_ptr<Texture> OrWhite(const std::shared_ptr<Texture>& map) { return map ? map : Texture::White(); }

}  // namespace

void CarStaticPaintMap::ValidateGfxResources() const {
  auto& [plain, withDecals] = WorldState<PaintMapMaterials>();
  // Only an empty slot is filled, so the first car to bake decides the shader until Clear() is
  // called.
  if (!plain) plain = Material::ForScreen(_staticPaintMapShader);
  if (!withDecals) withDecals = Material::ForScreen(_staticPaintMapWithDecalsShader);
}

void CarStaticPaintMap::Clear() { WorldState<PaintMapMaterials>() = {}; }

void CarStaticPaintMap::ApplyForAllParts(Material& mainMaterial, std::shared_ptr<RenderTexture> paintMap,
                                         std::span<const SetupData> parts,
                                         std::shared_ptr<Texture> precomputedDecals) {
  const CarPaintDesc& paint = settings->Paint();
  ValidateGfxResources();
  const PaintMapMaterials& materials = WorldState<PaintMapMaterials>();
  // The ambient occlusion map and the precomputed decals are set only on the material that is
  // chosen when there are such decals.
  Material& material = precomputedDecals ? *materials.withDecals : *materials.plain;
  if (precomputedDecals) {
    material.Set("_PrecomputedDecalTexture", precomputedDecals);
    material.Set("_AoMap", OrWhite(settings->AmbientOcclusion()));
  }
  Immediate::SetTarget(std::move(paintMap));
  Immediate::Clear({0, 0, 0, 1});
  if (const auto decalsMap = paint.DecalsMap()) mainMaterial.Set("_DecalsMap", decalsMap);
  material.Set("_StaticDecalMap", OrWhite(paint.staticDecalMap));
  // Without a fixed layer the map above is plain white, and the zero colour goes with it to mark
  // the layer as absent.
  material.Set("_StaticDecalColor", paint.staticDecalMap ? paint.staticDecalColor : Color{0, 0, 0, 0});
  material.Set(Snid::Inst().texcoordScaleOffset, GpuInfo::Instance().GetTexScaleOffset());
  for (const auto& [data, fillMesh] : parts) {
    material.Set("_DiffuseMap", OrWhite(data.diffuseMap));
    material.Set("_SpecularMap", OrWhite(data.specularMap));
    material.Set("_DiffSpecTileCount", static_cast<float>(data.diffSpecTileCount));
    // The number of colours decides how many sections are drawn: three colours draw sections 0, 1
    // and 2, and a part without colours draws nothing.
    for (size_t i = 0; i < data.diffuseColor.size(); ++i) {
      material.Set(Snid::Inst().color, data.diffuseColor[i]);
      Immediate::Draw(*fillMesh, material, {.section = static_cast<int>(i)});
    }
  }
  // Lets go of the paint map, or later draws would still land in it.
  Immediate::SetTarget(nullptr);
}

void CarStaticPaintMap::CopyFrom(const CarStaticPaintMap& source) {
  _staticPaintMapShader = source._staticPaintMapShader;
  _staticPaintMapWithDecalsShader = source._staticPaintMapWithDecalsShader;
  // Settings that were assigned beforehand are kept; the shaders are taken over regardless.
  if (!settings) settings = source.settings;
}

void CarStaticPaintMap::Describe(FieldTable& table) {
  using T = CarStaticPaintMap;
  table.Field("settings", &T::settings).Field("staticPaintMapShader", &T::_staticPaintMapShader);
  table.Field("staticPaintMapWithDecalsShader", &T::_staticPaintMapWithDecalsShader);
}

}  // namespace zr
