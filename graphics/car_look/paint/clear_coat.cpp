/*
 * Works out what a paint looks like for a given colour, either as setup data for a clear coat or
 * as a finished material. The library of clear coats is made on first request, by a custom factory
 * if one is set and otherwise from a resource, and is then kept in the world state. Setup data
 * starts as a copy of a type's description, whose second highlight and diffuse colour give way to
 * colours derived from the primaries. Materials are clones of a finish's template and follow the
 * same two colour rules: metallic turns the hue of the second highlight, pearl darkens the diffuse
 * colour.
 */
#include "graphics/car_look/paint/clear_coat.h"

#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/materials/color_maths.h"
#include "rendering/materials/colors.h"
#include "rendering/resources/resources_loader.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<ClearCoatDesc>;
template struct Registered<ClearCoatLibrary>;
template struct Registered<CarPaintMaterialLibrary>;
template struct Registered<CarCustomPaint>;

namespace {

// A pearl paint carries its full colour in the second highlight, so only a tenth is left for the
// diffuse part: a channel of 0.8 becomes 0.08.
constexpr float pearlDiffuseShare = 0.1f;

struct LoadedClearCoats {
  ClearCoatLibrary::Factory factory;
  std::shared_ptr<ClearCoatLibrary> instance;
};

Color TurnHueBySixth(const Color& color) {
  HSBColor turned = HSBColor::FromColor(color);
  turned.h += 1.0f / 6;
  if (turned.h >= 1) turned.h -= 1;
  return turned.ToColor();
}

}  // namespace

std::shared_ptr<ClearCoatLibrary> ClearCoatLibrary::Instance() {
  // The names are bound by reference, so the assignment below lands in the world state and later
  // calls find it.
  auto& [factory, instance] = WorldState<LoadedClearCoats>();
  if (!instance) instance = factory ? factory() : ResourcesLoader::Load<ClearCoatLibrary>("ClearCoatLibrary");
  return instance;
}

// Has to come before the first Instance() call: once an instance is kept, the factory isn't asked
// again.
void ClearCoatLibrary::SetCustomInstanceFactory(Factory factory) {
  WorldState<LoadedClearCoats>().factory = std::move(factory);
}

// Makes the list fit for Desc(), which indexes and dereferences without a test for null. A short
// list is padded, a long one is cut, and gaps get a default description. Count has to grow along
// with ClearCoatType.
void ClearCoatLibrary::OnRestored() {
  _data.resize(ClearCoatTypeHelper::Count);
  for (std::shared_ptr<ClearCoatDesc>& desc : _data)
    if (!desc) desc = std::make_shared<ClearCoatDesc>();
}

ClearCoatSetupData ClearCoatLibrary::CreateSetupData(const ClearCoatDesc& desc) {
  const ReflectionSettings reflection{desc.fresnelFactor, desc.reflectionFactor, desc.reflectionAmplifier};
  // The values are matched to the members of ClearCoatSetupData by position, so both orders must
  // change together. The inner braces make lists of one colour.
  return {reflection.FresnelConstants(), desc.reflectionType, desc.shininess1,
          desc.specularColor1,           desc.shininess2,     {desc.specularColor2},
          {desc.diffuseColor},           desc.diffuseMap,     desc.specularMap,
          desc.diffSpecMapTileCount};
}

ClearCoatSetupData ClearCoatLibrary::CreateSetupData(ClearCoatType type,
                                                     std::span<const Color> primaryColors) const {
  ClearCoatSetupData data = CreateSetupData(Desc(type));
  // The description's own single colours must go first, or they would take index 0 and shift those
  // of the primaries. Without primaries both lists stay empty.
  data.specularColor2.clear();
  data.diffuseColor.clear();
  for (const Color& primary : primaryColors) {
    data.specularColor2.push_back(GetSpecularColor2(type, primary));
    data.diffuseColor.push_back(GetDiffuseColor(type, primary));
  }
  return data;
}

Color ClearCoatLibrary::GetSpecularColor2(ClearCoatType type, const Color& primary) const {
  // These two types keep the highlight of their description, whatever the primary colour is.
  if (type == ClearCoatType::MATTE || type == ClearCoatType::NORMAL) return Desc(type).specularColor2;
  return type == ClearCoatType::METALLIC ? TurnHueBySixth(primary) : primary;
}

Color ClearCoatLibrary::GetDiffuseColor(ClearCoatType type, const Color& primary) {
  return type == ClearCoatType::PEARL ? primary * pearlDiffuseShare : primary;
}

std::shared_ptr<Material> CarPaintMaterialLibrary::CreateMaterial(std::optional<PaintFinishType> finish,
                                                                  const Color& color) const {
  using enum PaintFinishType;
  if (!finish) return nullptr;
  // Indexed by the value of PaintFinishType, so the order here must be that of the enum.
  const Material* const templates[] = {carbonGloss.get(), gloss.get(), matte.get(),
                                       metallic.get(),    pearl.get(), normal.get()};
  const Material* original = templates[static_cast<size_t>(*finish)];
  if (!original) return nullptr;
  // The colours are set on a clone, which leaves the template as it was for the next paint.
  std::shared_ptr<Material> material = original->Clone();
  material->Set(Snid::Inst().color, finish == PEARL ? color * pearlDiffuseShare : color);
  // The remaining finishes, carbon gloss, matte and normal, keep the second highlight of their
  // template.
  if (finish == GLOSS || finish == METALLIC || finish == PEARL)
    material->Set(Snid::Inst().specularColor2, finish == METALLIC ? TurnHueBySixth(color) : color);
  return material;
}

void CarCustomPaint::OnCreated() {
  if (const Ref<Renderer> renderer = Get<Renderer>()) material = renderer->MaterialAt(0);
}

void CarCustomPaint::CopyFrom(const CarCustomPaint& source) {
  // A description that is already here wins over the source's, while the mesh and the material are
  // replaced even by null.
  if (!clearCoatDesc) clearCoatDesc = source.clearCoatDesc;
  carPaintFillMesh = source.carPaintFillMesh;
  material = source.material;
}

void ClearCoatDesc::Describe(FieldTable& table) {
  using T = ClearCoatDesc;
  table.Field("fresnelFactor", &T::fresnelFactor).Field("reflectionFactor", &T::reflectionFactor);
  table.Field("reflectionAmplifier", &T::reflectionAmplifier).Field("reflectionType", &T::reflectionType);
  table.Field("shininess1", &T::shininess1).Field("specularColor1", &T::specularColor1);
  table.Field("shininess2", &T::shininess2).Field("specularColor2", &T::specularColor2);
  table.Field("diffuseColor", &T::diffuseColor).Field("diffuseMap", &T::diffuseMap);
  table.Field("specularMap", &T::specularMap).Field("diffSpecMapTileCount", &T::diffSpecMapTileCount);
}

void CarPaintMaterialLibrary::Describe(FieldTable& table) {
  using T = CarPaintMaterialLibrary;
  table.Field("carbonGloss", &T::carbonGloss).Field("gloss", &T::gloss).Field("matte", &T::matte);
  table.Field("metallic", &T::metallic).Field("pearl", &T::pearl).Field("normal", &T::normal);
}

void CarCustomPaint::Describe(FieldTable& table) {
  table.Field("clearCoatDesc", &CarCustomPaint::clearCoatDesc).Field("material", &CarCustomPaint::material);
  table.Field("carPaintFillMesh", &CarCustomPaint::carPaintFillMesh);
}

}  // namespace zr
