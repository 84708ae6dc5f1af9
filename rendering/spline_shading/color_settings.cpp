#include "rendering/spline_shading/color_settings.h"

#include "platform/drawing/mesh.h"

namespace zr {

void SplineShadingColorSettings::Initialize() {
  const auto ratio = [this](float Color::*channel) {
    return onFlyTopColor.*channel != 0 ? onFlyBottomColor.*channel / onFlyTopColor.*channel : 0;
  };
  onFlyAlbedo = {ratio(&Color::r), ratio(&Color::g), ratio(&Color::b), 1};
  const auto scaled = [this](float factor) { return Tinted(roadFxColor, {factor, factor, factor, factor}); };
  roadFxMul = scaled(roadFxContrast);
  roadFxAdd = scaled(0.5f - 0.5f * roadFxContrast);
}

void SplineShadingColorSettings::Describe(FieldTable& table) {
  using S = SplineShadingColorSettings;
  table.Field("LigltLerp", &S::ligltLerp).Field("AddAmbient", &S::addAmbient);
  table.Field("BleedBounceToTop", &S::bleedBounceToTop).Field("HighlightShadows", &S::highlightShadows);
  table.Field("Saturation", &S::saturation).Field("TopMultyply", &S::topMultyply);
  table.Field("BottomMultyply", &S::bottomMultyply).Field("OnFlyTopColor", &S::onFlyTopColor);
  table.Field("OnFlyBottomColor", &S::onFlyBottomColor).Field("_roadFXColor", &S::roadFxColor);
  table.Field("_roadFXContrast", &S::roadFxContrast);
}

}  // namespace zr
