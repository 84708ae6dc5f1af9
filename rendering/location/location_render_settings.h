#pragma once

#include <array>
#include <memory>

#include "platform/scene/object.h"
#include "rendering/spline_shading/color_settings.h"

namespace zr {

class Cubemap;
class Light;

// The light and fog of a location, which it hands to the shaders as global values. Only one is enabled at a time;
// enabling another suspends it.
class LocationRenderSettings : public Component {
 public:
  static Ref<LocationRenderSettings> Instance() { return _instance; }

  bool fogEnabled = false;
  Color fogColor;                                 // its alpha is the most that the fog hides
  float linearFogStart = 0, linearFogEnd = 1000;  // metres
  std::shared_ptr<Cubemap> precomputedMipmappedRadianceEnvironmentMap;  // what smooth surfaces mirror
  Ref<Light> lightSource1;                                              // the sun
  Ref<Light> lightSource2, lightSource3;                                // fill lights, which cast no shadows
  bool dynamicLightSources = false;                                     // the three may change during play
  Color ambient{0, 0, 0, 0};  // share of the colours of sky and ground that lights things from all sides
  Ref<Light> sunPathLightSource, waterSunPathLightSource;
  float roadSpecularIntensityMin = -0.3f, roadSpecularIntensityMax = 2;
  float specularBoost = 1;  // multiplies the highlights of cars
  bool splineBasedShadingEnabled = false;
  SplineShadingColorSettings splineShadingColorSettings;
  bool snowEnabled = false;

  // What is really sent. Volumes write these, so that the authored values stay. The fog is sent in every frame, the
  // ambient colour only by Init.
  Color cachedFogColor, cachedAmbient;
  float cachedLinearFogStart = 0, cachedLinearFogEnd = 0;

  void Init();

  static Color GetLightColor(Ref<Light> light);     // black for none
  static Vec3 GetLightDirection(Ref<Light> light);  // towards the light; zero for none
  static Matrix GetWorldToCubemap(const Vec3& lightDirection, float compressionFactor);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void SendFog() const;
  void SendLights() const;
  void SendSuns() const;

  static inline Ref<LocationRenderSettings> _instance;
};

}  // namespace zr
