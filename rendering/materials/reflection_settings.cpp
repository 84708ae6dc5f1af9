/*
 * Works out the reflection constants of a material and looks up the environment map of the current
 * location, which is null when there is no location.
 */
#include "rendering/materials/reflection_settings.h"

#include "rendering/location/location_render_settings.h"

namespace zr {

Vec4 ReflectionSettings::FresnelConstants() const {
  const float strength = reflectionAmplifier * reflectionFactor;
  // The default values give (0.75, 0.25, 1, 0.25). Doubling the amplifier doubles x and y but
  // leaves z and w.
  return {strength * fresnelFactor, strength * (1 - fresnelFactor), 1, 1 - fresnelFactor};
}

std::shared_ptr<Cubemap> ReflectionSettings::Emap() {
  const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance();
  return location ? location->precomputedMipmappedRadianceEnvironmentMap : nullptr;
}

void ReflectionSettings::Describe(FieldTable& table) {
  using S = ReflectionSettings;
  table.Field("fresnelFactor", &S::fresnelFactor).Field("reflectionFactor", &S::reflectionFactor);
  table.Field("reflectionAmplifier", &S::reflectionAmplifier).Field("reflectionType", &S::reflectionType);
}

}  // namespace zr
