/*
 * Turns the authored light, fog and sky reflection of a location into global shader values.
 * Enabling makes the component the current instance and runs Init, which copies the authored
 * values into the cached ones, lets the volumes change those and then sends everything. After that
 * each frame sends the fog again, and the three lights if they are dynamic. Disabling the current
 * instance takes the values back.
 */
#include "rendering/location/location_render_settings.h"

#include "platform/drawing/light.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/shader.h"
#include "platform/drawing/textures/cubemap.h"
#include "rendering/containers/singleton_stack.h"
#include "rendering/location/render_settings_volume_controller.h"
#include "rendering/materials/material_setuper.h"
#include "rendering/materials/specular_cubemap_generator.h"
#include "rendering/quality/quality_manager.h"
#include "rendering/quality/quality_profile.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<LocationRenderSettings>;

namespace {

struct LightIds {
  ShaderId direction, color;
};
// Counted from 0 here and from 1 in the shaders: entry 0 belongs to lightSource1.
const LightIds lightIds[] = {{"global_LightDirection1", "global_LightColor1"},
                             {"global_LightDirection2", "global_LightColor2"},
                             {"global_LightDirection3", "global_LightColor3"}};

void SendLight(const LightIds& ids, Ref<Light> light) {
  Shader::Globals().Set(ids.direction, LocationRenderSettings::GetLightDirection(light));
  Shader::Globals().Set(ids.color, LocationRenderSettings::GetLightColor(light));
}

}  // namespace

void LocationRenderSettings::OnEnabled() {
  // Needs the previous instance, so it has to run before _instance is overwritten.
  SingletonStack<LocationRenderSettings>::BeforeOnEnable(*this, _instance);
  _instance = this;
  Init();
  // Last, when the instance and the global values are already those of this location.
  MaterialSetuper::RevalidateAll();
}

void LocationRenderSettings::OnDisabled() {
  // Settings that have been replaced must not remove the values that their successor has sent.
  if (_instance != this) return;
  _instance = {};
  // A scene without a location must not keep the light of the last one.
  ShaderValues& globals = Shader::Globals();
  for (const char* name : {"global_FogParams", "global_FogColor", "global_Ambient", "global_PMREM",
                           "global_SunColor", "global_WaterSunColor"})
    globals.Remove(name);
  for (const LightIds& ids : lightIds) globals.Remove(ids.color);
  for (const char* keyword : {"SNOW", "ENVIRONMENT_MAP"}) globals.SetKeyword(keyword, false);
  // Comes after the removals, because the values of any settings enabled from here would otherwise
  // be wiped at once.
  SingletonStack<LocationRenderSettings>::AfterOnDisable();
}

void LocationRenderSettings::Init() {
  // The cached values are reset before the volumes are updated and sent only afterwards. In
  // another order the reset would undo the volumes' blend, or the shaders would get the values
  // from before it.
  cachedFogColor = fogColor;
  cachedLinearFogStart = linearFogStart;
  cachedLinearFogEnd = linearFogEnd;
  cachedAmbient = ambient;
  splineShadingColorSettings.Initialize();
  RenderSettingsVolumeController::Update();
  // The rest of Init also works without a device, but the cubemap generator is left alone then.
  if (Device::IsOpen()) {
    SpecularCubemapGenerator::Instance().SetCubemapSize(QualityManager::specularCubemapSize);
    SpecularCubemapGenerator::Instance().SetRenderSettings(*this, false);
  }

  ShaderValues& globals = Shader::Globals();
  const bool hasEffects = !ZRQualitySettings::Profile::TurnOffVFX();
  globals.Set("global_PMREM", precomputedMipmappedRadianceEnvironmentMap);
  // The cubemap is sent in either case. A profile without effects only switches off the keyword,
  // as it does for snow.
  globals.SetKeyword("ENVIRONMENT_MAP", precomputedMipmappedRadianceEnvironmentMap && hasEffects);
  SendLights();
  globals.Set("global_Ambient", cachedAmbient);
  SendSuns();
  globals.SetKeyword("SNOW", snowEnabled && hasEffects);
  SendFog();
}

// The volumes may change the cached fog at any time. The suns and the road's highlights are sent
// by Init alone, so a change to them during play needs another Init.
void LocationRenderSettings::OnFrame() {
  SendFog();
  if (dynamicLightSources) SendLights();
}

void LocationRenderSettings::SendFog() const {
  Shader::Globals().Set(
      Snid::Inst().globalFogParams,
      fogEnabled ? LinearFog(cachedLinearFogStart, cachedLinearFogEnd, cachedFogColor.a) : Vec4());
  // Without fog its parameters are all zero and its colour is an opaque black, so nothing of an
  // earlier fog remains in the shaders.
  Shader::Globals().Set(Snid::Inst().globalFogColor, fogEnabled ? cachedFogColor : Color{0, 0, 0, 1});
}

void LocationRenderSettings::SendLights() const {
  SendLight(lightIds[0], lightSource1);
  SendLight(lightIds[1], lightSource2);
  SendLight(lightIds[2], lightSource3);
}

void LocationRenderSettings::SendSuns() const {
  SendLight({"global_SunDirection", "global_SunColor"}, sunPathLightSource);
  // The road's shader takes the dot product with its texture: the range, weighed as the eye weighs the channels.
  const float range = roadSpecularIntensityMax - roadSpecularIntensityMin;
  // The three weights add up to 1, so a white texture gives the full range. With the default
  // limits of -0.3 and 2 the range is 2.3, which gives 0.69, 1.334 and 0.276, and -0.15 for the
  // last part.
  Shader::Globals().Set("global_RoadSpecularIntensityConst",
                        Vec4{range * 0.3f, range * 0.58f, range * 0.12f, roadSpecularIntensityMin * 0.5f});
  SendLight({"global_WaterSunDirection", "global_WaterSunColor"}, waterSunPathLightSource);
}

Color LocationRenderSettings::GetLightColor(Ref<Light> light) {
  if (!light) return {0, 0, 0, 1};
  const float brightness = light->brightness;
  // The brightness is applied to alpha as well, whereas a missing light has an alpha of 1.
  return Tinted(light->color, {brightness, brightness, brightness, brightness});
}

Vec3 LocationRenderSettings::GetLightDirection(Ref<Light> light) {
  // An object's forward axis is where its light shines, hence the minus: a lamp that points
  // straight down gives a direction straight up.
  return light ? -light->Object().Forward() : Vec3();
}

// Builds axes around the light direction after turning it by half a circle about the vertical.
// Only the two sideways axes are scaled by the factor; the middle one keeps the length of the
// light direction.
Matrix LocationRenderSettings::GetWorldToCubemap(const Vec3& lightDirection, float compressionFactor) {
  const Vec3 mirrored = Scale(lightDirection, {-1, 1, -1});
  // For a light direction of (0.6, 0.8, 0) the mirrored one is (-0.6, 0.8, 0), which gives (0, 0,
  // -1) across and (0.8, 0.6, 0) along. The direction must be neither vertical nor level, since
  // the two would then be parallel and their cross product zero.
  const Vec3 across = Normalized(Cross(mirrored, lightDirection)), along = Cross(across, mirrored);
  // The sum and the difference of the two sideways axes are again at right angles, turned by 45
  // degrees.
  const Vec3 rows[] = {Normalized(across + along) * compressionFactor, mirrored,
                       Normalized(across - along) * compressionFactor};
  Matrix matrix;
  for (int row = 0; row < 3; ++row) {
    // The first index of the matrix is the column, so each axis fills a row.
    matrix.m[0][row] = rows[row].x;
    matrix.m[1][row] = rows[row].y;
    matrix.m[2][row] = rows[row].z;
  }
  return matrix;
}

// The cached values are left out because Init derives them from the fields listed here.
void LocationRenderSettings::Describe(FieldTable& table) {
  table.Priority(-190);  // after the post-processor, before the materials that it sets up
  using S = LocationRenderSettings;
  table.Field("fogEnabled", &S::fogEnabled).Field("fogColor", &S::fogColor);
  table.Field("linearFogStart", &S::linearFogStart).Field("linearFogEnd", &S::linearFogEnd);
  table.Field("PrecomputedMipmappedRadianceEnvironmentMap", &S::precomputedMipmappedRadianceEnvironmentMap);
  table.Field("LightSource1", &S::lightSource1).Field("LightSource2", &S::lightSource2);
  table.Field("LightSource3", &S::lightSource3).Field("dynamicLightSources", &S::dynamicLightSources);
  table.Field("Ambient", &S::ambient).Field("SunPathLightSource", &S::sunPathLightSource);
  table.Field("WaterSunPathLightSource", &S::waterSunPathLightSource);
  table.Field("RoadSpecularIntensityMin", &S::roadSpecularIntensityMin);
  table.Field("RoadSpecularIntensityMax", &S::roadSpecularIntensityMax);
  table.Field("SpecularBoost", &S::specularBoost);
  table.Field("splineBasedShadingEnabled", &S::splineBasedShadingEnabled);
  table.Field("splineShadingColorSettings", &S::splineShadingColorSettings);
  table.Field("snowEnabled", &S::snowEnabled);
}

}  // namespace zr
