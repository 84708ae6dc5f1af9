/*
 * Packs the finish and the pose of car details into arrays that the shader indexes by detail.
 * Finish values depend on the highlight boost of the location, so without a location a coroutine
 * waits for one before it fills and sends them. Poses need no location and are sent separately.
 * The glass component uses the same path after turning its details into glass. The scratch arrays
 * are shared, so each fill is uploaded before another car can reuse them.
 */
#include "graphics/car_look/paint/car_paint_settings.h"

#include <utility>

#include "foundation/time/coroutine_starter.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "rendering/location/location_render_settings.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<CarPaintSettingsAsset>;
template struct Registered<CarPaintSettings>;
template struct Registered<CarGlass>;

namespace {

struct GlassScratch {
  CarPaintSettings::SetupScratch block{CarGlass::MaxDetailCount};
};

}  // namespace

void CarPaintSettings::FillMaterialProperties(float globalBoost, Vec4& p1, Vec4& p2, float& p3) {
  constexpr float roughnessLevels = 10;
  const CarPaintSettingsData& used = Data();
  // The last four values have two meanings. Glass sends its colour there, while other materials
  // send 1 or 0 in red as the glintcoat switch.
  const Color own =
      used.materialType == Type::Glass ? used.diffuseColor : Color{useGlintcoat ? 1.0f : 0.0f, 0, 0, 0};
  // Roughness goes out in tenths: 0.5 becomes 5.
  p1 = {used.reflectionFactor, used.fresnelFactor, used.roughness * roughnessLevels, used.shininess};
  // A specular boost of 2 in a location with 1.5 gives 3. The fourth component of the colour no
  // longer fits and goes into p3.
  p2 = {used.specularBoost * globalBoost, own.r, own.g, own.b};
  p3 = own.a;
}

void CarPaintSettings::FillMaterialProperties(const std::shared_ptr<Material>& material,
                                              SetupScratch& scratch, const Details& details) {
  if (details.empty()) return;
  if (LocationRenderSettings::Instance())
    Fill(*material, scratch, details);
  else
    CoroutineStarter::StartCoroutine(FillWhenLit(material, scratch, details));
}

// The material is held weakly so that waiting doesn't keep it alive, and the details are a copy
// because the caller's list may be gone by then. The loop ends with a location or with a dead
// material; in the second case lock() gives null and Fill, which needs the location, is not
// reached.
Routine CarPaintSettings::FillWhenLit(std::weak_ptr<Material> material, SetupScratch& scratch,
                                      Details details) {
  while (!LocationRenderSettings::Instance() && !material.expired()) co_await NextFrame();
  if (const std::shared_ptr<Material> alive = material.lock()) Fill(*alive, scratch, details);
}

void CarPaintSettings::Fill(Material& material, SetupScratch& scratch, const Details& details) {
  const float boost = LocationRenderSettings::Instance()->specularBoost;
  for (const Ref<CarPaintSettings>& detail : details) {
    // A skipped detail leaves its slot as it was. If two details have the same index, the later
    // one wins.
    if (!detail || !detail->Fits(scratch)) continue;
    const int i = detail->Index();
    detail->FillMaterialProperties(boost, scratch.props1[i], scratch.props2[i], scratch.props3[i]);
  }
  material.SetArray(Snid::Inst().carPaintConstants, scratch.props1);
  material.SetArray(Snid::Inst().carPaintConstants2, scratch.props2);
  material.SetArray(Snid::Inst().carPaintConstants3, scratch.props3);
}

void CarPaintSettings::FillTransforms(Material& material, SetupScratch& scratch, const Details& details) {
  for (const Ref<CarPaintSettings>& detail : details) {
    if (!detail || !detail->Fits(scratch)) continue;
    const SceneObject& node = detail->Object();
    const Quat rotation = node.Rotation();
    const Vec3 position = node.Position();
    scratch.rotations[detail->Index()] = {rotation.x, rotation.y, rotation.z, rotation.w};
    // The fourth component carries the scale along x alone, so a detail is expected to be scaled
    // evenly.
    scratch.translations[detail->Index()] = {position.x, position.y, position.z, node.WorldScale().x};
  }
  SendTransforms(material, scratch);
}

// Stands apart from the fill so that a second material can get the same poses without reading the
// nodes again.
void CarPaintSettings::SendTransforms(Material& material, const SetupScratch& scratch) {
  material.SetArray(Snid::Inst().carPaintRotate, scratch.rotations);
  material.SetArray(Snid::Inst().carPaintTranslate, scratch.translations);
}

bool CarPaintSettings::Fits(const SetupScratch& scratch) {
  // The default index of -1 becomes huge in the cast and is rejected here. Checking one array is
  // enough, since all five are made with the same count.
  if (static_cast<size_t>(instanceIndex) < scratch.props1.size()) return true;
  if (!std::exchange(_hasLoggedIndex, true))
    LogError("The paint detail {0} has the unusable index {1}", Name(), instanceIndex);
  return false;
}

void CarGlass::Validate() {
  if (const Ref<Renderer> renderer = Get<Renderer>(); renderer && !_material)
    _material = renderer->MaterialAt(0);
  // Must precede the fill, which looks at the type to decide whether the diffuse colour is sent.
  MakeDetailsGlass();
  if (_material)
    CarPaintSettings::FillMaterialProperties(_material, WorldState<GlassScratch>().block, _carPaintSettings);
}

void CarGlass::CopyFrom(const CarGlass&) {
  _carPaintSettings = Object().GetAllInChildren<CarPaintSettings>(true);
  MakeDetailsGlass();
}

void CarGlass::MakeDetailsGlass() {
  for (const Ref<CarPaintSettings>& detail : _carPaintSettings)
    detail->SetMaterialType(CarMaterialType::Glass);
}

void CarPaintSettingsData::Describe(FieldTable& table) {
  using T = CarPaintSettingsData;
  table.Field("fresnelFactor", &T::fresnelFactor).Field("reflectionFactor", &T::reflectionFactor);
  table.Field("roughness", &T::roughness)
      .Field("shininess", &T::shininess)
      .Field("specularBoost", &T::specularBoost);
  table.Field("materialType", &T::materialType).Field("diffuseColor", &T::diffuseColor);
}

void CarPaintSettings::Describe(FieldTable& table) {
  using T = CarPaintSettings;
  table.Field("data", &T::data).Field("asset", &T::asset);
  table.Field("instanceIndex", &T::instanceIndex).Field("useGlintcoat", &T::useGlintcoat);
}

}  // namespace zr
