/*
 * Ties members of one constant object to the names that shader values have in the shader sources.
 * Rendering code reaches them through Inst() and passes them on as keys, as PlainAlphaScope does
 * when it replaces a global value and later puts it back. The string alone decides which value is
 * meant: a member can be renamed freely in the C++ code, but a changed string addresses another
 * value.
 */
#pragma once

#include "platform/drawing/shader_values.h"

namespace zr {

// The ids of the shader values that the rendering code sets, looked up once for the process.
struct Snid {
  static const Snid& Inst() {
    // Built at the first call, and just once even when several threads arrive together. This also
    // lets initialisers of static objects elsewhere use the ids without depending on the order in
    // which files are initialised.
    static const Snid ids;
    return ids;
  }

  // The strings follow no single style: some start with an underscore, some with a capital and
  // some with a small letter. GLSL names are case-sensitive, so copy the spelling from the shader
  // and do not derive it from the member.
  const ShaderId distortionWaveParams{"DistortionWaveParams"};
  const ShaderId wobblingParams{"WobblingParams"};
  const ShaderId viewProjPrev{"ViewProjPrev"};
  const ShaderId viewProjCurr{"ViewProjCurr"};
  const ShaderId velocityScalePackConst{"VelocityScalePackConst"};
  const ShaderId luminanceConst{"_LuminanceConst"};
  const ShaderId radialBlurCenter{"radialBlurCenter"};
  const ShaderId radialBlurMaskIntensityConst{"radialBlurMaskIntensityConst"};
  const ShaderId radialBlurDistance{"radialBlurDistance"};
  const ShaderId radialBlurWeightsConst{"radialBlurWeightsConst"};
  const ShaderId velocityUnpackConst{"VelocityUnpackConst"};
  const ShaderId threshold{"threshold"};
  const ShaderId prevBrightPass{"prevBrightPass"};
  const ShaderId bloomIntensity{"bloomIntensity"};
  const ShaderId colorizeConst{"colorizeConst"};
  const ShaderId motionBlurAlpha{"motionBlurAlpha"};
  const ShaderId velocityGeometryScale{"VelocityGeometryScale"};
  const ShaderId vignetteIntensityConst{"vignetteIntensityConst"};
  const ShaderId vignetteColor{"vignetteColor"};
  const ShaderId lensTex{"_LensTex"};
  const ShaderId clipSpaceToTexcoord{"ClipSpaceToTexcoord"};
  const ShaderId mainTex{"_MainTex"};
  const ShaderId filterTex{"_FilterTex"};
  const ShaderId shadowOffset{"_ShadowOffset"};
  const ShaderId mask{"_Mask"};
  const ShaderId additiveLayerColor{"additiveLayerColor"};
  // The names with the "global_" prefix and the two without it below are separate values; setting
  // one leaves its counterpart as it was.
  const ShaderId gPlanarReflectionTex{"global_PlanarReflectionTex"};
  const ShaderId gPlanarReflectionMatrix{"global_PlanarReflectionMatrix"};
  const ShaderId planarReflectionTex{"PlanarReflectionTex"};
  const ShaderId planarReflectionMatrix{"PlanarReflectionMatrix"};
  const ShaderId markerAmp{"_MarkerAmp"};
  const ShaderId visibilityPassConst{"_VisibilityPassConst"};
  const ShaderId outlineColor{"_OutlineColor"};
  const ShaderId blurColor{"_BlurColor"};
  const ShaderId blurFilter{"blurFilter"};
  const ShaderId blurParams{"blurParams"};
  const ShaderId sdfFilter{"sdfFilter"};
  const ShaderId texcoordScaleOffset{"_TexcoordScaleOffset"};
  const ShaderId prevLayerTexture{"_prevLayerTexture"};
  const ShaderId nextLayerTexture{"_nextLayerTexture"};
  const ShaderId ambientOcclusion{"_ambientOcclusion"};
  const ShaderId objectToProjector{"_ObjectToProjector"};
  const ShaderId alphaMin{"_alphaMin"};
  const ShaderId alphaMax{"_alphaMax"};
  const ShaderId curLayerTexture{"_curLayerTexture"};
  const ShaderId curLayerTextureAlpha{"_curLayerTextureAlpha"};
  const ShaderId aaOffset{"_AAOffset"};
  const ShaderId globalFogColor{"global_FogColor"};
  const ShaderId globalFogParams{"global_FogParams"};
  const ShaderId vtxTransform{"vtxTransform"};
  const ShaderId colorTex{"_ColorTex"};
  const ShaderId color{"_Color"};
  const ShaderId batchData{"BatchData"};
  const ShaderId batchMatrix{"BatchMatrix"};
  const ShaderId specularColor2{"_SpecularColor2"};
  const ShaderId centerAmbientId{"_CenterAmbient"};
  const ShaderId topMinusCenterAmbientId{"_TopMinusCenterAmbient"};
  // The string has "UP" in capitals, unlike the member.
  const ShaderId carUpDirection{"_CarUPDirection"};
  const ShaderId splineFactors{"_SplineFactors"};
  const ShaderId shadow2World{"_Shadow2World"};
  const ShaderId zOffset{"_zOffset"};
  const ShaderId carShadowCenter{"_CarShadowCenter"};
  const ShaderId carShadowDown{"_CarShadowDown"};
  const ShaderId carShadowAttenuation{"_CarShadowAttenuation"};
  const ShaderId emap{"_Emap"};
  const ShaderId carPaintConstants{"_CarPaintConstants"};
  const ShaderId carPaintConstants2{"_CarPaintConstants2"};
  const ShaderId carPaintConstants3{"_CarPaintConstants3"};
  const ShaderId carPaintTranslate{"_CarPaintTranslate"};
  const ShaderId carPaintRotate{"_CarPaintRotate"};
  // The string is shorter than the member's name, so search the shaders for "_DamageBoxes".
  const ShaderId carVisualDamageBoxes{"_DamageBoxes"};
  const ShaderId visibilityFactor{"_VisibilityFactor"};
  // PlainAlphaScope overrides this one among the shader globals while it lives. It does not touch
  // the variant for cars below, so a material that reads that one is not affected by the scope.
  const ShaderId motionBlurDepthValues{"_MotionBlurDepthValues"};
  const ShaderId motionBlurDepthValuesCar{"_MotionBlurDepthValuesCar"};
  const ShaderId time0{"Time0"};
  const ShaderId time1{"Time1"};
  const ShaderId colorMultiplier{"ColorMultiplier"};
};

}  // namespace zr
