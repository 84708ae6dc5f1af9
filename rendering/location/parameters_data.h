#pragma once

#include <vector>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"
#include "rendering/location/controllable_effect_base.h"

namespace zr {

class LocationRenderSettings;
class PostProcessor;

// The values of a scene's look that can be blended. Reading the scene takes the authored fog, ambient light and
// brightness; writing it sets their working values.
struct ParametersData {
  float hdrBrightness = 0;
  float bloomIntensity = 0;
  Color colorize{0, 0, 0, 0};
  float wobblingIntensity = 0;
  float flareVisibilityFactor = 0;
  Color fogColor{0, 0, 0, 0};
  float linearFogStart = 0, linearFogEnd = 0;  // metres
  Color ambientLight{0, 0, 0, 0};
  std::vector<Ref<ControllableEffectBase>> customEffects;  // as strong as this record's weight

  void CopyFrom(PostProcessor& postProcessor, LocationRenderSettings& location);
  void CopyTo(PostProcessor& postProcessor, LocationRenderSettings& location) const;
  void Clear();
  // Writes the blend into the scene; `t` is not clamped.
  static void Lerp(const ParametersData& a, const ParametersData& b, PostProcessor& postProcessor,
                   LocationRenderSettings& location, float t);
  static void Add(const ParametersData& from, ParametersData& to, float weight);
  void AddToCustomEffects(float weight) const;  // up to an intensity of 1

  static void Describe(FieldTable& table);
};

// A look that an event of the game blends in for a while.
struct CameraFXRenderSettings : Asset {
  Curve intensityCurve;  // its weight over seconds
  ParametersData data;

  float Duration() const { return intensityCurve.Duration(); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
