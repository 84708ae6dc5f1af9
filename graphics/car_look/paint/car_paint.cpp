/*
 * Brings a car's chosen looks to its body material in two steps. Validation sends what changes
 * rarely: the decal map, the finish of the details and the flake effect. Before each render the
 * poses of the details follow, for the body and, if there is one, for the outline. Both steps fill
 * one block of arrays that belongs to the world, not to the car.
 */
#include "graphics/car_look/paint/car_paint.h"

#include <utility>

#include "foundation/text/text.h"
#include "graphics/car_look/paint/car_visual_settings.h"
#include "graphics/car_look/paint/paint_textures.h"
#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"

namespace zr {

template struct Registered<CarPaint>;

namespace {

struct BodyScratch {
  CarPaintSettings::SetupScratch block{CarPaint::MaxDetailCount};
};

}  // namespace

const std::shared_ptr<CarVisualSettings>& CarPaint::Settings() {
  // The flag flips only once there are settings, so a read while they are null doesn't use up the
  // one clone.
  if (_settings && !std::exchange(_settingsCopied, true)) _settings = _settings->Clone();
  return _settings;
}

void CarPaint::Validate() {
  if (!_material) _material = Get<MeshRenderer>()->MaterialAt(0);
  // Textures have no bias of their own here, so the shader adds it when it reads them.
  _material->Set("_TextureMipMapBias", TextureMipMapBias);
  // Reads the member directly, because going through Settings() would make the clone just for
  // drawing.
  if (_settings) _material->Set("_DecalsMap", _settings->Paint().DecalsMap());
  CarPaintSettings::FillMaterialProperties(_material, WorldState<BodyScratch>().block, _carPaintSettings);
  SetupGlintcoat(*_material);
}

void CarPaint::SetupGlintcoat(Material& material) const {
  // Visits all three types so that the keyword of the earlier type is switched off as well.
  for (const GlintcoatType type :
       {GlintcoatType::None, GlintcoatType::Glintcoat, GlintcoatType::SuperGlintcoat})
    material.SetKeyword("_TYPE_" + ToUpper(ToText(type)), type == glintcoatType);
  material.Set("_Type", static_cast<float>(glintcoatType));
  material.Set("_SparklesUVScale", sparklesUVScale);
  material.Set("_SparklesIntensity", sparklesIntensity);
  if (sparkles) material.Set("_SparklesTexture", sparkles->texture);
  if (chameleon) material.Set("_ChameleonTexture", chameleon->texture);
}

void CarPaint::OnBeforeRender(Camera&) {
  if (!_material) Validate();  // a car that was made after this frame's hooks
  CarPaintSettings::SetupScratch& scratch = WorldState<BodyScratch>().block;
  CarPaintSettings::FillTransforms(*_material, scratch, _carPaintSettings);
  // Has to come right after the fill, as the next car overwrites the block.
  if (_outlineMaterial) CarPaintSettings::SendTransforms(*_outlineMaterial, scratch);
}

void CarPaint::CopyFrom(const CarPaint& source) {
  if (!_settings) _settings = source._settings;
  // The details come from this car's own children; those of the source would make the paint follow
  // the other car.
  _carPaintSettings = Object().GetAllInChildren<CarPaintSettings>(true);
}

void CarPaint::Describe(FieldTable& table) {
  using T = CarPaint;
  table.Field("settings", &T::_settings).Field("carPaintSettings", &T::_carPaintSettings);
  table.Field("glintcoatType", &T::glintcoatType)
      .Field("sparkles", &T::sparkles)
      .Field("chameleon", &T::chameleon);
  table.Field("sparklesUVScale", &T::sparklesUVScale).Field("sparklesIntensity", &T::sparklesIntensity);
}

}  // namespace zr
