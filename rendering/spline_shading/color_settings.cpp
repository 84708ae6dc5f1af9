/*
 * Turns the light and ground colour at a point of the road into the two ambient colours of a car,
 * and into a tint for road effects. Initialize must run before GetColors and GetRoadFXColor, and
 * again after a change to the colours it reads, because both use its derived values.
 */
#include "rendering/spline_shading/color_settings.h"

#include "platform/drawing/light.h"
#include "rendering/location/location_render_settings.h"
#include "rendering/materials/color_maths.h"

namespace zr {

void SplineShadingColorSettings::Initialize() {
  const auto ratio = [this](float Color::*channel) {
    // The underside is later computed as albedo times light, so this ratio leads from the top
    // colour to the bottom one: 0.4 above and 0.2 below give 0.5. A black top channel gives 0
    // instead of a division by zero.
    return onFlyTopColor.*channel != 0 ? onFlyBottomColor.*channel / onFlyTopColor.*channel : 0;
  };
  onFlyAlbedo = {ratio(&Color::r), ratio(&Color::g), ratio(&Color::b), 1};
  roadFxMul = roadFxColor * roadFxContrast;
  // Together with roadFxMul this scales the light's distance from 0.5: at contrast 2, a light of
  // 0.75 becomes 1 and 0.5 stays 0.5, each then times the colour.
  roadFxAdd = roadFxColor * (0.5f - 0.5f * roadFxContrast);
}

AmbientGradient SplineShadingColorSettings::GetColors(Color light, Color albedo, const Vec3& carUp,
                                                      float inTheAir) const {
  // This comes first because the bounce below must use the albedo already blended for the air.
  albedo = LerpUnclamped(albedo, onFlyAlbedo, inTheAir);
  light = LerpUnclamped(light, ligltLerp, ligltLerp.a) + addAmbient + albedo * bleedBounceToTop;
  const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance();
  if (location && location->sunPathLightSource)
    light = light +
            highlightShadows * std::max(Dot(carUp, location->sunPathLightSource->Object().Forward()), 0.0f);
  return {Saturate(light, saturation) * topMultyply, Saturate(albedo * light, saturation) * bottomMultyply};
}

Color SplineShadingColorSettings::GetRoadFXColor(const Color& light) const {
  Color color = light * roadFxMul + roadFxAdd;
  color.a = 1;
  return color;
}

void SplineShadingColorSettings::Describe(FieldTable& table) {
  using S = SplineShadingColorSettings;
  table.Field("LigltLerp", &S::ligltLerp).Field("AddAmbient", &S::addAmbient);
  table.Field("BleedBounceToTop", &S::bleedBounceToTop).Field("HighlightShadows", &S::highlightShadows);
  table.Field("Saturation", &S::saturation).Field("TopMultyply", &S::topMultyply);
  table.Field("BottomMultyply", &S::bottomMultyply).Field("OnFlyTopColor", &S::onFlyTopColor);
  table.Field("OnFlyBottomColor", &S::onFlyBottomColor).Field("_roadFXColor", &S::roadFxColor);
  table.Field("_roadFXContrast", &S::roadFxContrast)
      .Field("CarShadowMinIntencity", &S::carShadowMinIntencity);
  table.Field("CarShadowLightInfluence", &S::carShadowLightInfluence);
}

}  // namespace zr
